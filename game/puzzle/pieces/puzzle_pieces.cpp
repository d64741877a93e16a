/*
 * Registers two components that list no fields of their own.
 */
#include "game/puzzle/pieces/puzzle_pieces.h"

COMPONENT(PuzzleCameraHandler, Component)
COMPONENT(ContentGetPuzzlePiece, Component)
