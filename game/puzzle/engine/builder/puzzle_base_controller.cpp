/*
 * Takes a puzzle from its building to its end. Init prepares the shared managers and finds the
 * bird and the creature; a derived builder then lays steps and blocks, and InitAsLastThing sets up
 * what depends on them, such as camera, hints and keyboard. ShootNotes waits for the bird's
 * entrance before it gives the player control. The solved state, the end scene and the clearing
 * follow as separate calls, each leaving its mark in flags of this object.
 */
#include "game/puzzle/engine/builder/puzzle_base_controller.h"

#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/tuner.h"
#include "game/keyboards/button_piano_keyboard.h"
#include "game/keyboards/keyboards.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_melody_pool.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/screen/button_puzzle_end_continue.h"
#include "game/puzzle/screen/button_puzzle_exit.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_swipe.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/bird/birdie_spawner.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/puzzle/types/interval/interval_animal_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

COMPONENT(PuzzleBaseController, Component, isFreeSolution)

namespace {
// Its blocks stand for pitches, and the piano goes with it.
bool IsPitchPuzzle() { return IsPuzzleKind(ELevelType::Stairs, ELevelType::Melody, ELevelType::Interval, ELevelType::Chord); }

// The tutorial pack is tested first, so its puzzles have no keyboard whatever their kind. Starting
// the keyboard and asking whether it is closing both go through here, so they always mean the same
// one.
VirtualInstrumentManager* KeyboardOfPuzzle() {
    if (SongDataManager::IsCurrentlyTutorialSongPack()) return nullptr;
    if (IsPitchPuzzle()) return PuzzlePianoKeyboardManager::Instance();
    if (IsRiverPuzzleKind()) return PuzzleDrumKeyboardManager::Instance();
    return nullptr;
}
}  // namespace

PuzzleBaseController::PuzzleBaseController() = default;
PuzzleBaseController::~PuzzleBaseController() = default;

void PuzzleBaseController::OnStart() {
    // The count is shared by all grabbables and not held by this puzzle, so grabs from an earlier
    // one would otherwise still be in it.
    Grabbable::PlayerGrabCount() = 0;
    m_IsStartFinished = true;
}

void PuzzleBaseController::OnFrame() { UpdateForegroundClouds(); }

// ---- Building

void PuzzleBaseController::Init() {
    AddTutorials();
    PuzzleScreenController& screen = *PuzzleScreenController::Instance();
    // A prefab that has been set already is kept; the one of the screen is only the fallback.
    if (!m_SnapPrefab) m_SnapPrefab = screen.prefabSnap;
    PuzzleMelodyPool::Instance()->Clear();
    CachePuzzleEffects::Instance()->Clear();

    m_PuzzleCameraHandler = PuzzleCameraHandler::Instance();
    PuzzleCameraSwipe& swipe = m_PuzzleCameraHandler->GetPuzzleCameraSwipe();
    swipe.SetHorizontalSwipeEnabled(true);
    // River puzzles can be swiped sideways only.
    swipe.SetVerticalSwipeEnabled(!IsRiverPuzzleKind());

    GridManager::Instance()->Init();
    BuildGround();
    // Must come before InitPauseMenu, which passes on the creature found here.
    FindParticipants();
    NoteManager::Instance()->ResetScaleNotesPool();
    GridManager::Instance()->SetPuzzlePianoRollNotes();
    // Virtual, so the derived builder supplies the solution. MelodyPuzzleController reads it as
    // soon as Init returns.
    InitMelody();
    InitPauseMenu();
    ButtonOneByOneMode::Instance()->SetButtonVisibleState(true);
}

// The bird is required, and later code uses it without a check. The two creatures are optional and
// stay null where the puzzle has none, so each use of them has to be guarded.
void PuzzleBaseController::FindParticipants() {
    m_Avatar = NotNone(m_AvatarSpawner->AvatarObject())->Get<BirdieBaseController>();
    m_DictationCreatureController = Owner().GetInChildren<DictationCreatureController>();
    m_IntervalAnimalController = Owner().GetInChildren<IntervalAnimalController>();
    if (const auto hints = PuzzleTutorialManager::Instance()) hints->SetPuzzleNpcController(Creature());
}

void PuzzleBaseController::InitPauseMenu() {
    PuzzlePauseMenuController::Instance()->SetDictationController(m_DictationCreatureController);
    if (const auto exit = ButtonPuzzleExit::Instance()) exit->UpdateVisuals();
}

// To be called by the derived builder once all steps and free blocks exist. The shuffling, the
// hints and the keyboard are handed the lists as they stand at this moment.
void PuzzleBaseController::InitAsLastThing() {
    // Gives a builder that has no melody yet a second chance to set one; MelodyPuzzleController
    // returns at once if it has its own.
    InitMelody();
    SetAvatarPositions();
    InitPuzzleCamera();
    BuildWater();
    BuildBackground();
    SetScreenBorderPosition();
    CollectNoteBlockColliders();
    PuzzleScreenController::Instance()->SetupSky();
    PuzzleNoteShuffleManager::Instance()->SetNoteObjects(m_NoteObjects);
    GridManager::Instance()->RefreshPuzzleGridVisuals(m_FirstNoteBlockPos.x);
    InitTutorials();
    if (!Tuner::Instance()->showPuzzleGrid) GridManager::Instance()->HidePuzzleGrid();
    SetPuzzleTracks();
    SetVirtualInstrument();
}

void PuzzleBaseController::SetVirtualInstrument() {
    VirtualInstrumentManager* keyboard = KeyboardOfPuzzle();
    // Needs the finished lists of blocks and steps, hence its place at the end of InitAsLastThing.
    if (keyboard) keyboard->ActivateForPuzzle(m_SolutionNotes, m_NoteObjects, m_SongNoteStepObjects);
}

// ---- From the walk-in to the end

Routine PuzzleBaseController::ShootNotes() {
    // Puzzles about pitch go on without this pause.
    if (!IsPitchPuzzle()) co_await Seconds(Tuner::Instance()->puzzleStartDelayAfterNotes);
    // Set before the bird has arrived: the notes can be ready while the puzzle itself has not
    // started.
    m_IsPuzzleNotesReady = true;
    while (!m_Avatar->IsDoneIntroWalk()) co_await Step();
    // Everything below waits for the hops to end, so camera input, hints and the bird's controls
    // are not switched on during the entrance, nor is PuzzleTimeStart called.
    co_await m_Avatar->ShowBirdAppearHops();

    m_IsPuzzleStarted = true;
    EnablePlayerCameraInput(true);
    if (const auto hints = PuzzleTutorialManager::Instance()) hints->BootUpPuzzleTutorials();
    m_Avatar->GetBirdieController()->EnableGameControls(true);
    PuzzleScreenController::Instance()->PuzzleTimeStart();
    ShowCameraZoomIntro();
}

// Only a dictation creature is told; with an interval animal, or with nobody, this does nothing.
void PuzzleBaseController::OnBirdieReady() {
    if (m_DictationCreatureController) m_DictationCreatureController->SetReady(true);
}

// Records the solved state but does not begin the end scene, which needs its own call to
// ActivatePuzzleEndScenario.
void PuzzleBaseController::SetPuzzleSolved() {
    if (IsOneByOneLevelType()) ButtonOneByOneMode::Instance()->PuzzleSolved();
    m_IsUpdateForegroundClouds = true;
    m_IsPuzzleSolved = true;
}

void PuzzleBaseController::ActivatePuzzleEndScenario() {
    if (Tuner::Instance()->enablePuzzleEndContinueButton) ButtonPuzzleEndContinue::Instance()->Show();
    SetNoteDrawOrderVersusPlayer(true);
    m_PuzzleCameraHandler->EnablePlayerInput();
    const auto keyboardButton = ButtonPianoKeyboard::Instance();
    // When composing, the button is left as it is.
    if (keyboardButton && !IsPuzzleKind(ELevelType::Compose)) keyboardButton->Show(false);
    // River puzzles go without zoom buttons here, in line with Init, which also denies them the
    // vertical swipe.
    if (!IsRiverPuzzleKind()) PuzzleControls::EnableZoomButtons(true);
    if (const auto input = PuzzleScreenInput::Instance()) {
        input->onTouchDown.Add(this, [this](Object*) { OnPuzzleEndScenarioScreenTap(); });
    }
    RevealFloatingNoteValues();
    // Arms the tap handler added above. Until this flag is set, a tap leaves the bubbles alone.
    m_IsHidePuzzleEndBubble = m_IsPuzzleEndScenario = m_IsPuzzleEndRightSideReached = true;
}

void PuzzleBaseController::RevealFloatingNoteValues() {
    if (!IsPitchPuzzle()) return;
    for (const Ref<NoteObject>& block : m_NoteObjectScripts) {
        // Jokers are left out and keep their look, as do blocks that are switched off. Entries
        // that have become null are skipped.
        if (block && block->Owner().IsActive() && !block->IsJokerNote()) block->SetCorrectColor();
    }
}

void PuzzleBaseController::OnPuzzleEndScenarioScreenTap() {
    // Reads the flag and clears it in one go, so only the first tap hides the bubbles and later
    // ones find it false.
    if (std::exchange(m_IsHidePuzzleEndBubble, false)) PuzzleInfoBubbleManager::Instance()->HideBubbles();
}

void PuzzleBaseController::FinishPuzzleEndScenario() {
    StopNoteBlockMelodies();
    EnablePlayerCameraInput(false);
    // Also disarms the tap handler, in case nobody has tapped yet. The flag for the right side
    // being reached stays set.
    m_IsHidePuzzleEndBubble = m_IsPuzzleEndScenario = false;
}

// Empties only the list of fixed colliders; the lists of blocks, slots and steps are not touched
// here.
void PuzzleBaseController::Clear() {
    m_IsPuzzleCleared = true;
    m_FixedNoteCollider.clear();
    if (const auto hints = PuzzleTutorialManager::Instance()) hints->DisableActiveTutorials();
}

bool PuzzleBaseController::IsVirtualInstrumentClosing() const {
    const VirtualInstrumentManager* keyboard = KeyboardOfPuzzle();
    // A puzzle without a keyboard answers false, so nobody has to wait for one.
    return keyboard && keyboard->IsClosing();
}

// ---- Who takes part

DictationCreatureController* PuzzleBaseController::DictationAnimalController() const { return m_DictationCreatureController; }
IntervalAnimalController* PuzzleBaseController::GetIntervalAnimalController() const { return m_IntervalAnimalController; }

// The dictation creature goes first if both are present. Null means that the puzzle has neither.
PuzzleCreature* PuzzleBaseController::Creature() const {
    if (m_DictationCreatureController) return m_DictationCreatureController;
    return m_IntervalAnimalController;
}

void PuzzleBaseController::StopDictation() {
    // Does nothing if there is no creature or if it is silent, so it may be called at any time
    // once the participants are known.
    if (PuzzleCreature* creature = Creature(); creature && creature->IsPlayingDictation()) creature->StopDictation();
}
