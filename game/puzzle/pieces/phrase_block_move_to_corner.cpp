/*
 * Reads the target from the puzzle screen at each launch, then leaves the flight to
 * LinearTransform.
 */
#include "game/puzzle/pieces/phrase_block_move_to_corner.h"

#include "game/puzzle/screen/puzzle_screen_controller.h"

COMPONENT(PhraseBlockMoveToCorner, LinearTransform)

void PhraseBlockMoveToCorner::MoveToEndPoint() {
    endPoint = PuzzleScreenController::Instance()->phraseBlockGetTargetLocation;
    LinearTransform::MoveToEndPoint();
}
