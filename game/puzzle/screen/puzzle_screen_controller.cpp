/*
 * Sets up the puzzle scene, then switches its parts when the game asks. OnCreate finds the world
 * input and turns input off; OnStart clears the texts, fills the phrase pictures for the current
 * world and lets StartLevel pick level number and tempo for a new PuzzleController. The later
 * methods show or hide canvases, texts and hints, and stop the stopwatch. World, level and song
 * pack are read from GameController, so they must be set there before this component starts.
 */
#include "game/puzzle/screen/puzzle_screen_controller.h"

#include "engine/data/content.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/pieces/puzzle_sky_stars.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/tutorials/taps/tutorial_tap_swipe.h"
#include "game/world/sky/sky_manager.h"

RECORD(WorldPhraseBlockSprite, worldTypes, spriteIndex)
RECORD(PuzzleTutorialTemplate, tutorialType, hint)
COMPONENT(PuzzleScreenController, Component, puzzleSkyStars, inputBlocker, parentGamePaused, parentPuzzleInfo,
          textTutorialPuzzleLeft, textTutorialPuzzleRight, textPuzzleInfo, puzzleInfoFontSizeDefault, puzzleInfoFontSizeEmpty,
          transformMainCanvas, canvasGroupPuzzleBackground, canvasGroupPuzzleForeground, phraseBlockGetTargetLocation,
          spritePhraseBlock, prefabPuzzlePieceAcquired, prefabSnap, prefabPillar, prefabNoteEmpty, prefabMelody,
          prefabIntervalResult, prefabChordResult, prefabUnstableChord, puzzleTutorials, tutorialPuzzleEndSwipe,
          puzzleEndSwipeStartPosOffset, puzzleEndSwipeEndPosOffset)

namespace {
// Alpha and the active flag change together: a group that someone else faded out comes back fully
// opaque when it is shown here.
void ShowGroup(CanvasGroup& group, bool isShown) {
    group.alpha = isShown ? 1 : 0;
    group.Owner().SetActive(isShown);
}
}  // namespace

void PuzzleScreenController::OnCreate() {
    GameController::Instance()->currentMistakes = 0;
    // The search includes inactive objects because EnableWorldInput deactivates the very object
    // that carries this component.
    m_WorldInput = Object::FindFirst<PuzzleScreenInput>(EFind::AlsoInactive);
    EnableInputControllers(false);
}

void PuzzleScreenController::OnStart() {
    EnableGamePausedInfo(false);
    textPuzzleInfo->color = TunerPuzzles::Instance()->GetPuzzleInfoMessageColor(GameController::Instance()->currentWorldType);
    textTutorialPuzzleLeft->SetOn(false);
    textTutorialPuzzleRight->SetOn(false);
    // The pool is filled before StartLevel, so a puzzle built there can already draw pictures that
    // suit the world.
    ResetValidPhraseBlockPool();
    StartLevel();
}

// Picks the tempo by the kind of song, and the first branch that matches wins. Practice mode
// forces level 1 and keeps the tempo already in GameController, as does a song pack that can't be
// found. Background tracks are asked for only with an ordinary pack that has them.
void PuzzleScreenController::StartLevel() {
    GameController& game = *GameController::Instance();
    int level = game.currentLevelNumber;
    bool isBackgroundTracks = false;
    if (SongDataManager::IsCurrentlyMySongPack()) {
        game.currentPuzzleTempo = UserSongManager::Instance()->GetMyOrSharedSongTempoWithId(game.currentMySondID);
    } else if (SongDataManager::IsCurrentlyPracticeMode()) {
        level = 1;
    } else if (game.isNewCustomSongPack) {
        game.currentPuzzleTempo = SongDataManager::Instance()->GetSongPackTempo(game.currentSongPackID);
    } else if (const SongData* pack = SongDataManager::Instance()->GetSongPack(game.currentSongPackID)) {
        game.currentPuzzleTempo = pack->tempo;
        isBackgroundTracks = pack->IsBackgroundTracks();
    }
    // The tempo has to be in GameController by now, since Create is handed the pack, the level and
    // the track flag but no tempo.
    PuzzleController& runner = Object::Create("PuzzleController", &Owner()).AddComponent<PuzzleController>();
    runner.Create(game.currentSongPackID, level, isBackgroundTracks);
}

// ---- Input

void PuzzleScreenController::EnableInputControllers(bool enable) {
    EnableWorldInput(enable);
    EnableHudInput(enable);
}

void PuzzleScreenController::EnableWorldInput(bool enable) {
    // Swiping is reset when input goes off or wakes from a pause. Enabling input that already runs
    // skips this, so a swipe in progress survives a repeated call.
    if (!enable || m_WorldInput->IsPaused()) m_WorldInput->ResetSwiping();
    if (!enable) {
        m_WorldInput->Pause();
    } else if (m_WorldInput->IsPaused()) {
        // Continue is called only out of a pause, because it also restarts the note shuffle and
        // drops a half-finished end swipe.
        m_WorldInput->Continue();
    }
    m_WorldInput->Owner().SetActive(enable);
}

void PuzzleScreenController::EnableHudInput(bool enable) { GUIController::Instance()->EnableEventSystem(enable); }

PuzzleScreenInput& PuzzleScreenController::GetWorldInput() const { return *m_WorldInput; }

// ---- Texts

void PuzzleScreenController::EnablePuzzleBackgroundCanvas(bool enable) { ShowGroup(*canvasGroupPuzzleBackground, enable); }

// Both sides are cleared first, so at most one text is on. The background canvas follows the same
// flag: hiding one side hides the canvas for both.
void PuzzleScreenController::EnableTutorialCanvas(const Ref<Text>& side, bool enable) {
    textTutorialPuzzleLeft->SetOn(false);
    textTutorialPuzzleRight->SetOn(false);
    side->SetOn(enable);
    EnablePuzzleBackgroundCanvas(enable);
}

// Gives the hint's corners as fractions of the background canvas. On a canvas from 0 to 1000, a
// hint from 100 to 400 spans 0.1 to 0.4. A hint that is off, or inactive anywhere up its tree,
// gives an empty Rect.
Rect PuzzleScreenController::HintPlace() const {
    const Object& hint = textTutorialPuzzleLeft->Owner();
    if (!textTutorialPuzzleLeft->IsOn() || !hint.IsActiveInTree()) return {};
    const Rect screen = RectTransform::WorldRectOf(canvasGroupPuzzleBackground->Owner()),
               place = RectTransform::WorldRectOf(hint);
    const auto share = [&](Vector2 corner) {
        return Vector2{(corner.x - screen.min.x) / screen.Width(), (corner.y - screen.min.y) / screen.Height()};
    };
    return {share(place.min), share(place.max)};
}

void PuzzleScreenController::EnablePuzzleInfoText(bool enable, const std::optional<std::string>& message) {
    parentPuzzleInfo->SetActive(enable);
    // Text and size stay as they were while hidden; each showing sets both anew.
    if (!enable) return;
    textPuzzleInfo->SetText(message ? *message : Content::Text("puzzle/PuzzleScreenController/textPuzzleInfo"));
    textPuzzleInfo->SetFontSize(message ? puzzleInfoFontSizeDefault : puzzleInfoFontSizeEmpty);
}

void PuzzleScreenController::EnableGamePausedInfo(bool enable) {
    parentGamePaused->SetActive(enable);
    EnableGamePausedInfoCanvas(enable);
}

// Toggles the foreground canvas alone, leaving parentGamePaused as it is, whereas
// EnableGamePausedInfo switches both.
void PuzzleScreenController::EnableGamePausedInfoCanvas(bool enable) { ShowGroup(*canvasGroupPuzzleForeground, enable); }

// ---- The level and its puzzle

void PuzzleScreenController::OnNextPuzzle() {
    if (inputBlocker) inputBlocker->SetActive(false);
}

void PuzzleScreenController::SetupSky() {
    if (const auto sky = SkyManager::Instance()) sky->SetLevelColor();
    if (puzzleSkyStars) puzzleSkyStars->Init(GameController::Instance()->currentWorldType);
}

void PuzzleScreenController::PuzzleTimeEnd() {
    // Outside the puzzle scene nothing is stopped, neither the note shuffle nor the stopwatch.
    if (!SceneLauncher::IsPuzzle()) return;
    if (const auto shuffle = PuzzleNoteShuffleManager::Instance()) shuffle->Pause();
    m_Stopwatch.Stop();
}

// ---- Hints

Asset<Template> PuzzleScreenController::GetPuzzleTutorial(EPuzzleTutorialType tutorialType) const {
    // The first row of a type wins if the table holds several; a type without a row gives an empty
    // asset, which callers must expect.
    const auto row = std::ranges::find(puzzleTutorials, tutorialType, &PuzzleTutorialTemplate::tutorialType);
    return row == puzzleTutorials.end() ? Asset<Template>() : row->hint;
}

// The end offset counts from the start of the swipe, not from the player. With the player at x 2
// and offsets of 1 and 4, the swipe runs from 3 to 7 before conversion to the canvas.
void PuzzleScreenController::SetPuzzleEndSwipeTutorial(Vector3 playerPos) {
    if (!tutorialPuzzleEndSwipe) return;
    const Vector3 start = playerPos + puzzleEndSwipeStartPosOffset;
    tutorialPuzzleEndSwipe->Owner().SetPositionXY(start.XY());
    // The swipe wants points local to the main canvas, while the object itself was placed with the
    // unconverted position.
    tutorialPuzzleEndSwipe->SetSwipeAnchoredPositions(transformMainCanvas->ToLocal(start).XY(),
                                                      transformMainCanvas->ToLocal(start + puzzleEndSwipeEndPosOffset).XY());
}

void PuzzleScreenController::EnablePuzzleEndSwipeTutorial(bool enable) {
    if (!tutorialPuzzleEndSwipe) return;
    if (enable) return tutorialPuzzleEndSwipe->Activate();
    tutorialPuzzleEndSwipe->ManualDeactivate();
}

// ---- Pictures of phrase blocks

void PuzzleScreenController::ResetValidPhraseBlockPool() {
    m_PhrasePictures.FillForWorld(GameController::Instance()->currentWorldType, spritePhraseBlock);
}

int PuzzleScreenController::GetValidPhraseBlockSprite() {
    const auto picture = m_PhrasePictures.DrawForWorld();
    // Once the world's pool has nothing to give, a random picture steps in, so callers get a
    // number in any case, though perhaps one that doesn't suit the world or is already in use.
    return picture ? *picture : GetSecurePhraseBlockSprite();
}
