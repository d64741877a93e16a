/*
 * Gives developers two helpers in a puzzle: a tap counter that asks the bird to skip the puzzle,
 * and a label that shows a text or measured seconds. Each touch that ends goes through OnTouchUp,
 * which compares it in place and time with the one before. Both components switch their own object
 * off at the start when the Tuner does not enable them.
 */
#include "game/puzzle/engine/level/debug_puzzle_commands.h"

#include "engine/data/numbers.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"

COMPONENT(Debug_PuzzleCommands, Component, puzzleSkipTapsCount, CheatSkipPuzzle, CheatSkipLevel)
COMPONENT(Debug_PuzzleCommon, Component, textOutput)

namespace {
constexpr float SameSpot = 3, LongestGap = 0.5f;  // units of the world, and seconds
}  // namespace

void Debug_PuzzleCommands::OnCreate() {
    if (!Tuner::Instance()->enableCheats) Owner().SetActive(false);
}

void Debug_PuzzleCommands::OnStart() {
    PuzzleScreenInput::Instance()->onTouchUp.Add(this, [this](Object* touch) { OnTouchUp(touch); });
}

void Debug_PuzzleCommands::OnTouchUp(Object* inputController) {
    if (!Tuner::Instance()->enableCheatSkipLevel) return;
    const Vector2 position = inputController->Position().XY();
    const bool isNear = (position - std::exchange(m_PreviousPosition, position)).Length() < SameSpot;
    const bool isSoon = Time::Real() - std::exchange(m_PreviousTime, Time::Real()) < LongestGap;
    // A late tap on the same spot counts as the first of a new run, while a tap elsewhere leaves
    // the count at 0. With 15 needed, 14 more must follow a late tap and 15 more a far one.
    if (!isNear || !isSoon) m_TapsCount = 0;
    if (!isNear || ++m_TapsCount < puzzleSkipTapsCount) return;
    m_TapsCount = 0;
    CheatSkipPuzzle();
}

void Debug_PuzzleCommands::CheatSkipPuzzle() {
    const auto bird = BirdieBaseController::Instance();
    if (bird && Tuner::Instance()->enableCheatSkipPuzzle) bird->CheatSkipPuzzle();
}

void Debug_PuzzleCommands::CheatSkipLevel() {
    const auto bird = BirdieBaseController::Instance();
    if (bird && Tuner::Instance()->enableCheatSkipLevel) bird->CheatSkipLevel();
}

void Debug_PuzzleCommon::OnStart() {
    SetOutput("");
    if (!Tuner::Instance()->debugPuzzleCommonMessage) Owner().SetActive(false);
}

void Debug_PuzzleCommon::StartTimeCount() { m_StartTime = Time::Real(); }

void Debug_PuzzleCommon::EndTimeCount() { SetOutput(Numbers::Shortest(Time::Real() - m_StartTime)); }

void Debug_PuzzleCommon::SetOutput(std::string_view output) { textOutput->SetText(std::string(output)); }
