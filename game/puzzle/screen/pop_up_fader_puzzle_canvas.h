#pragma once

#include "engine/objects/component.h"

class PopUpFaderSingle;

// Darkens the puzzle's screen as a level ends.
class PopUpFaderPuzzleCanvas : public SingletonComponent<PopUpFaderPuzzleCanvas> {
public:
    Ref<PopUpFaderSingle> faderSingle;

    void Show();
    bool IsShowing() const;
};
