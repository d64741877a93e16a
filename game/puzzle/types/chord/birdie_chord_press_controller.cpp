/*
 * Runs one attempt of the bird on the chord snake. Activate starts a jump onto the head, the snake
 * is pressed and judges the slots, and then the bird either jumps back or goes on to the success
 * jump. While it rides the press, a flag makes the late frame pin it to the snake's jump position.
 * Init has to come first, since the other steps use the snake controller that it looks up.
 */
#include "game/puzzle/types/chord/birdie_chord_press_controller.h"

#include <algorithm>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/context/game_controller.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/content_get.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/chord/chord_press_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "game/puzzle/types/chord/snakebro_grabbable_head_controller.h"

COMPONENT(BirdieChordPressController, BirdieBaseController)

namespace {

constexpr int PressTempo = 110;
constexpr float SuccessJumpSeconds = 0.5217391f, CatapultSpeed = 20;

// How much higher the jump off the snake is.
struct ExtraHeight {
    EWorldType world;
    float success, wrongAnswer;
};
constexpr ExtraHeight ExtraHeights[] = {{EWorldType::Natural, 1.3f, 1.3f},
                                        {EWorldType::Pop, 2, 1.6f},
                                        {EWorldType::Classic, 1.5f, 0.8f},
                                        {EWorldType::Rock, 0.8f, 0.8f},
                                        {EWorldType::Electronic, 2, 1.5f}};

// A world without a row gets zeros, so the jump off the snake has its usual height there.
ExtraHeight ExtraHeightHere() {
    const auto row = std::ranges::find(ExtraHeights, GameController::Instance()->currentWorldType, &ExtraHeight::world);
    return row == std::end(ExtraHeights) ? ExtraHeight{} : *row;
}

}  // namespace

void BirdieChordPressController::Init(PuzzleBaseController& levelController) {
    m_SnakeController = &NotNone(As<ChordPressController>(&levelController))->SnakeController();
    BirdieBaseController::Init(levelController);
    // Set after the base class has been initialised, so that this tempo is the one that stays.
    m_BeatsPerMinute = PressTempo;
}

// The head is moved by a spring of frames, which no contact could follow smoothly.
void BirdieChordPressController::OnLateFrame() {
    if (!m_IsRiding) return;
    Owner().SetPositionXY(m_SnakeController->birdieJumpPosition->Position().XY());
    m_Body->velocity = {};
}

Routine BirdieChordPressController::JumpIntoScene() {
    co_await BirdieBaseController::JumpIntoScene();
    m_SnakeController->EnableReferenceSound(true);
}

void BirdieChordPressController::Activate() {
    // From the press of a wrong answer until its blocks are back, the snake can't be pressed
    // again; an activation in that time is treated like an empty first note.
    const bool isPressing = !m_SnakeController->IsActiveWrongAnswer();
    BirdieBaseController::Activate(isPressing);
    if (isPressing) {
        JumpOnSnakebro();
    } else {
        OnFirstNoteEmpty();
    }
}

Routine BirdieChordPressController::JumpOnSnakebro() {
    m_SnakeController->SetMovementForSoloJumps(true);
    co_await WaitForAutoZoom();
    ShowJumpStartEffects();
    // Both are read before the jump, because the press empties slots: afterwards a full but wrong
    // answer would look like a partial one, and JumpBack would choose the wrong way.
    const bool isFilled = m_SnakeController->AllSnapsContainNotes(), isCorrect = m_SnakeController->AnswerIsCorrect();
    if (isCorrect) LockSolvedPuzzle();
    co_await JumpOnChordPress();
    if (!isCorrect) {
        co_await JumpBack(isFilled);
        m_SnakeController->SetMovementForSoloJumps(false);
        co_return;
    }
    // The next planned jump uses this offset up, so it is set directly before the success jump.
    m_BirdieController->SetJumpPeakExtraOffset(ExtraHeightHere().success);
    m_SnakeController->HideSnapGrids();
    co_await OnJumpingOnCorrectAnswer(SuccessJumpSeconds);
}

Routine BirdieChordPressController::JumpOnChordPress() {
    m_SnakeController->ReleaseSpringDrag();
    m_BirdieController->SetForcedJumpTempo(PressTempo);
    co_await JumpTowardsPosition(m_SnakeController->birdieJumpPosition);
    // The flag belongs to this scope, which lasts through the press. It is raised after the
    // landing, as OnLateFrame would otherwise drag the bird to the head in the middle of its jump.
    const RaisedFlag riding(m_IsRiding);
    m_BirdieController->ShowLanding();
    m_PuzzleController->PlayPuzzleTracks();
    m_PuzzleController->UpdateSongNoteColors();
    m_SnakeController->Press(*this);
    // PressCoroutine counts down the same duration, so the ride ends about when the neck rebounds
    // and JumpOffPress is called.
    co_await Seconds(m_SnakeController->pressDuration);
}

Routine BirdieChordPressController::JumpBack(bool isWrong) {
    ShowDictationCreatureFrustrated();
    StopSoloJumpTracks();
    if (isWrong) {
        m_BirdieController->SetJumpPeakExtraOffset(ExtraHeightHere().wrongAnswer);
        co_await OnJumpingOnWrongAnswer();
    } else {
        co_await OnJumpingOnPartialAnswer();
    }
}

void BirdieChordPressController::JumpOffPress(bool answerIsCorrect) {
    // A wrong answer needs no push, since JumpBack then moves the bird.
    if (answerIsCorrect) m_Body->velocity.y += CatapultSpeed;
}

void BirdieChordPressController::OpenEndScenario() {
    BirdieBaseController::OpenEndScenario();
    // SetPuzzleSolved switched the collision of the handle off. It comes back here for the end,
    // except with the bird, which may pass through the head.
    m_SnakeController->Head().EnableHandleCollision(true);
    m_BirdieController->EnableCollision(m_SnakeController->Head().GetCollider(), false);
}

void BirdieChordPressController::PuzzleVictoryFlyAway() {
    if (ContentGetNoteBlock* reward = m_SnakeController->NoteBlockGetEffect()) reward->Deactivate();
    BirdieBaseController::PuzzleVictoryFlyAway();
}

void BirdieChordPressController::RefreshNoteFaces() { m_SnakeController->RefreshNoteFaces(); }
