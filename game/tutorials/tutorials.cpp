/*
 * Holds the COMPONENT entry for PuzzleTutorialController, whose own code is inline.
 */
#include "game/tutorials/tutorials.h"

#include "game/tutorials/puzzle_hints.h"

COMPONENT(PuzzleTutorialController, Component)
