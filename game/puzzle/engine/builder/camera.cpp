// How a PuzzleBaseController shows its puzzle with the camera; the views come from the PuzzleFraming.

#include <algorithm>

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/builder/puzzle_framing.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/screen/puzzle_colliders.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"

namespace {
constexpr float ChordSizeFactor = 1.07f, IntervalSizeFactor = 0.93f, IntervalBoxAddition = 0.8f;
constexpr float IntervalPhoneFactor = 1.09f;  // the words over the mole leave the interval's name free

// Intervals and chords stand on a ground that is laid out by hand, for one size.
float StageSize(PuzzleCameraHandler& camera) {
    // For chords and intervals this sets the camera's size as well as working one out, so calling
    // Framing changes the camera although it is const. Other kinds get 0 and leave the camera as
    // it is.
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    if (IsPuzzleKind(ELevelType::Chord)) {
        camera.SetOrthoSize(tuner.CameraDefaultSizeChord());
        return camera.GetCameraSize(ChordSizeFactor, 0);
    }
    if (!IsPuzzleKind(ELevelType::Interval)) return 0;
    camera.SetOrthoSize(tuner.CameraDefaultSizeInterval());
    return camera.GetCameraSize(Screen::IsPhone() ? IntervalPhoneFactor : IntervalSizeFactor, IntervalBoxAddition);
}
}  // namespace

// Gathers what the framing needs from the puzzle as it stands now, so the steps, pillars, hints
// and free blocks must be made before.
PuzzleFraming PuzzleBaseController::Framing() const {
    PuzzleFraming::Subject subject{.firstStep = m_FirstNoteBlockPos,
                                   .lastStep = m_LastNoteBlockPos,
                                   .highestStep = m_HighestNoteBlockPos,
                                   .lengths = m_SolutionNoteLengthMultiplier,
                                   .start = StartPosition(),
                                   .end = EndPosition(),
                                   .pile = PileBeforeStart(),
                                   .stageSize = StageSize(*m_PuzzleCameraHandler),
                                   .isOnPillars = !m_PillarControllers.empty(),
                                   .hasHints = !m_Hints.empty()};
    for (const Ref<Object>& step : m_SongNoteStepObjects) subject.steps.push_back(step->Position().XY());
    // Blocks are inactive until ShootNote switches them on, so this counts those still to come: of
    // five blocks with two already shot, 3.
    subject.blocksToFall = std::ranges::count_if(m_NoteObjects, [](const Object* block) { return block && !block->IsActive(); });
    if (IsPuzzleKind(ELevelType::Chord)) subject.stageBottom = PuzzleColliders::Instance()->cameraBottomPos->Position().y;
    return PuzzleFraming(std::move(subject), PuzzleControls::Places());
}

void PuzzleBaseController::InitPuzzleCamera() {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    const PuzzleFraming framing = Framing();
    const Rect whole = framing.WholePuzzle();
    // The camera's size is half the height it shows, so a puzzle 10 high needs 5.
    camera.SetCameraSize(whole.Height() / 2);
    camera.Owner().SetPositionXY(whole.Center());
    camera.Get<PuzzleCloseUp>()->SetViews(framing.CloserViews(whole));
    // Has to be set before the default position, which reads this end back and keeps its x.
    camera.SetCameraEndPos(EndPosition());
    SetPuzzleCameraDefaultPosition();
}

void PuzzleBaseController::SetPuzzleCameraDefaultPosition() {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    const EWorldType world = GameController::Instance()->currentWorldType;
    // The offset is added to where the camera stands, so each call shifts an interval or a chord
    // once more.
    if (IsPuzzleKind(ELevelType::Interval))
        camera.Owner().Translate({TunerPuzzles::Instance()->GetCameraIntervalOffsetX(world), 0});
    if (IsPuzzleKind(ELevelType::Chord)) camera.Owner().Translate({TunerPuzzles::Instance()->GetCameraChordOffsetX(world), 0});
    camera.SetSwipeScreenBounds();
    // Taken after the offsets, so that the start is where the camera really stands. The end then
    // gets the same height, which keeps the way between them level.
    camera.SetCameraStartPos(camera.Owner().Position().XY());
    camera.SetCameraEndPos({camera.CameraEndPos().x, camera.CameraStartPosY()});
}

void PuzzleBaseController::SetPillarPuzzleCameraPosition() {
    // A scrolling puzzle keeps the start and end that SetCameraDefaultZoomLimits gave it.
    // Otherwise both are taken anew after the move, or they would stay at the old height.
    if (m_IsScrollingPuzzle) return;
    m_PuzzleCameraHandler->Owner().Translate({0, TunerPuzzles::Instance()->PillarsCameraOffsetPosY()});
    SetPuzzleCameraDefaultPosition();
}

// A long melody is first shown whole, and then played from its left end.
void PuzzleBaseController::SetCameraDefaultZoomLimits() {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    // This is what the camera shows at the moment, so InitPuzzleCamera must have framed the whole
    // puzzle before.
    const Rect whole = camera.GetCamera().View();
    const auto view = Framing().ScrollingView(whole);
    m_IsPuzzleStartZoomIn = view.has_value();
    if (view) {
        m_IsScrollingPuzzle = true;
        camera.GetPuzzleCameraZoom().SetDefaultZoomValue(view->Height() / 2);
        camera.SetCameraStartPos(view->Center());
        // The camera stops where the right edge of the narrower view meets that of the whole: with
        // the whole ending at x 30 and a view 12 wide, its centre goes as far as 24.
        camera.SetCameraEndPos({whole.max.x - view->Width() / 2, view->Center().y});
        // Replaces the closer views that InitPuzzleCamera handed over, as a scrolling puzzle works
        // without them.
        camera.Get<PuzzleCloseUp>()->SetViews({});
    } else {
        // Without scrolling, the end follows the ground: a start at y 1 and an end at y 3 raise it
        // by 2. In a straight puzzle it stays level with the start.
        const float rise = m_EndGroundTransform->Position().y - m_StartGroundTransform->Position().y;
        camera.SetCameraEndPos(
            {camera.CameraEndPos().x, camera.CameraStartPosY() + (m_Direction == Direction::straight ? 0 : rise)});
    }
    camera.EnablePuzzleCameraInput();
}

void PuzzleBaseController::ShowCameraZoomIntro() {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    PuzzleCameraZoom& zoom = camera.GetPuzzleCameraZoom();
    camera.SetPuzzleIntroZoomEnabled(m_IsPuzzleStartZoomIn);
    // The exchange clears the flag while reading it, so the intro zoom is shown once and a later
    // call takes the other way. The line above still needs the old value and must stay before it.
    if (std::exchange(m_IsPuzzleStartZoomIn, false)) {
        return zoom.ShowIntroZoom(*this, camera.CameraStartPos().XY(), Tuner::Instance()->puzzleZoomIntroDuration,
                                  m_DictationPos.x);
    }
    zoom.SetDefaultPuzzleCameraPosition(camera.Owner().Position());
    // Only the way without an intro zoom starts the bird here; the other hands this controller to
    // ShowIntroZoom.
    m_Avatar->OnPuzzleStarted();
}

// ---- For the others

void PuzzleBaseController::EnablePlayerCameraInput(bool isEnabled) {
    // Once the puzzle is solved or cleared, the input is neither enabled nor disabled from here,
    // except during the end scenario.
    if (!m_PuzzleCameraHandler || (!m_IsPuzzleEndScenario && (m_IsPuzzleSolved || m_IsPuzzleCleared))) return;
    if (isEnabled) {
        m_PuzzleCameraHandler->EnablePlayerInput();
    } else {
        m_PuzzleCameraHandler->DisablePlayerInput();
    }
}

void PuzzleBaseController::ShowDefaultZoom(bool enableInputAfterDone, std::optional<float> duration) {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    // The target is the camera's start position, which in a scrolling puzzle is the left end and
    // not the middle of the whole.
    camera.GetPuzzleCameraZoom().ShowDefaultZoomToTarget(camera.CameraStartPos().XY(), duration, enableInputAfterDone);
}

void PuzzleBaseController::ShowPuzzleOutroZoom(Vector2 position, float duration) {
    m_PuzzleCameraHandler->GetPuzzleCameraZoom().ShowPuzzleOutroZoom(position, duration);
}

// Turns a width into a camera size: with an aspect of 2, a width of 16 gives 16 / 4 = 4, half the
// height of a view 16 by 8.
float PuzzleBaseController::GetCameraZoomValue(float viewWidth) { return viewWidth / (2 * Screen::Aspect()); }
