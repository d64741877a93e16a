#pragma once

#include "game/puzzle/engine/builder/puzzle_base_controller.h"

// A builder without a puzzle, for tests of those who only ask how far the puzzle is.
class BareBuilder : public PuzzleBaseController {
public:
    static BareBuilder& Make();

    using PuzzleBaseController::m_IsPuzzleEndScenario;
    using PuzzleBaseController::m_IsPuzzleStarted;
};
