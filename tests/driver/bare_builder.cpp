/*
 * Registers the component and puts one on a new object named Puzzle.
 */
#include "tests/driver/bare_builder.h"

COMPONENT(BareBuilder, PuzzleBaseController)

BareBuilder& BareBuilder::Make() { return Object::Create("Puzzle").AddComponent<BareBuilder>(); }
