/*
 * Joins the keyboard to the running puzzle. OnShow clears the screen around the panel and moves
 * the camera back, OnHide brings both back, and OnHidden sees to the clouds once the panel is
 * gone. In between, a sounding key is matched with the blocks that AddInteractiveNoteObjects
 * collected, and questions about dictation go on to the puzzle's creature. SetPuzzleStarted has to
 * come before the camera moves at all, and Clear takes that back and drops the blocks.
 */
#include "game/puzzle/screen/puzzle_keyboard_host.h"

#include "game/analytics/analytics_manager.h"
#include "game/keyboards/button_piano_keyboard.h"
#include "game/keyboards/key_look.h"
#include "game/keyboards/piano_keyboard_stream_effect_manager.h"
#include "game/keyboards/virtual_instrument_key.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/snap_guide_controller.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_tempo_slider.h"
#include "game/puzzle/screen/puzzle_zoom_parent_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/interval/interval_animal_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/behaviours/transparent_scale.h"

COMPONENT(PuzzleKeyboardHost, KeyboardHost, linearTransformPuzzleInfoMessage, coverPauseButton, chordPuzzleExtraZoomOut)

namespace {
constexpr float ExtraSize = 0.24f;  // of the camera's, half of which goes below

PuzzleCameraHandler& View() { return *PuzzleCameraHandler::Instance(); }
}  // namespace

// ---- Room for the panel

void PuzzleKeyboardHost::OnShow(const KeyboardSlide& slide) {
    ButtonPianoKeyboard::Instance()->Hide(false);
    // Before the puzzle has started, only the keyboard's button goes; the camera and the other
    // controls are left alone.
    if (!m_IsPuzzleStarted) return;
    if (const auto bubbles = PuzzleInfoBubbleManager::Instance()) bubbles->HideBubbles();
    if (const auto puzzle = PuzzleBaseController::Instance()) puzzle->SetIsUpdateForegroundClouds(true);
    if (const auto zoom = PuzzleZoomParentController::Instance(); zoom && zoom->IsActive()) {
        zoom->Clear();
        zoom->SetZoomIn(false);
    }
    linearTransformPuzzleInfoMessage->MoveToEndPoint();
    PuzzleTempoSlider::Instance()->HideSlider();
    // An open menu keeps its pause button uncovered, as that button also closes it.
    if (const auto menu = PuzzlePauseMenuController::Instance(); !menu->IsOpen()) {
        menu->DisableButton();
        coverPauseButton->ScaleUp(false, slide.immediate);
    }
    StepBack(slide);
}

void PuzzleKeyboardHost::StepBack(const KeyboardSlide& slide) {
    PuzzleCameraZoom& zoom = View().GetPuzzleCameraZoom();
    // The orthographic size is half the view's height, so height is the part of the world behind
    // the panel: size 5 and a share of 0.4 give 4.
    const float size = zoom.DefaultZoomValue(), height = 2 * size * slide.shareOfView;
    // A view that was zoomed in goes back to the puzzle's default x; else the camera keeps the x
    // it has.
    const bool isZoomedIn = View().CameraOrthographicSize() < size && zoom.IsCurrentlyZoomDifference();
    // The camera goes down by half the panel and half the extra size: with size 5 and height 4
    // that is 2 + 0.6 = 2.6 below its start.
    const Vector2 target{isZoomedIn ? zoom.DefaultPuzzleCameraPosition().x : View().Owner().Position().x,
                         View().CameraStartPosY() - height / 2 - size * ExtraSize / 2};
    // For the same numbers, 5 * 1.24 + 4 / 4 = 7.2, and a chord puzzle adds its own extra on top.
    const float targetSize =
        size * (1 + ExtraSize) + height / 4 + (IsPuzzleKind(ELevelType::Chord) ? chordPuzzleExtraZoomOut : 0);
    zoom.ShowPuzzleZoom(
        {.target = target, .size = targetSize, .duration = slide.duration, .curve = slide.curve, .isImmediate = slide.immediate});
    EnableInputAfterZoom();
}

// Gives the player's input back only when the camera's own movement is over, so that the two don't
// pull at the camera together.
Routine PuzzleKeyboardHost::EnableInputAfterZoom() {
    while (View().GetPuzzleCameraZoom().IsAutoZooming()) co_await Frame();
    View().EnablePlayerInput();
}

void PuzzleKeyboardHost::OnHide(const KeyboardSlide& slide) {
    // Ends the wait of EnableInputAfterZoom. From here the closing zoom decides through
    // enableInputAfterDone whether input comes back.
    StopRoutines();
    linearTransformPuzzleInfoMessage->MoveToStartPoint();
    PuzzlePauseMenuController::Instance()->EnableButton();
    coverPauseButton->ScaleDown(slide.immediate);
    // The pause button and the message return in any case; the camera and the keyboard's button
    // only matter in a started puzzle.
    if (!m_IsPuzzleStarted) return;
    ButtonPianoKeyboard::Instance()->Show(false);
    PuzzleCameraZoom& zoom = View().GetPuzzleCameraZoom();
    // Height and size go back to the start's, but x only if the slide asks for it, so that a
    // player far along the puzzle can stay there.
    const Vector2 target{slide.isBackToStartPosition ? View().CameraStartPosX() : View().Owner().Position().x,
                         View().CameraStartPosY()};
    zoom.ShowPuzzleZoom({.target = target,
                         .size = zoom.DefaultZoomValue(),
                         .duration = slide.duration,
                         .curve = slide.curve,
                         .enableInputAfterDone = slide.isEnableInputAfterDone,
                         .isImmediate = slide.immediate});
}

void PuzzleKeyboardHost::OnHidden() {
    const auto puzzle = PuzzleBaseController::Instance();
    const auto bird = BirdieController::Instance();
    // OnShow has set the clouds going. They stop only after the slide, and not while the bird's
    // intro is still unfinished.
    if (puzzle && bird && bird->IsIntroFinished()) puzzle->SetIsUpdateForegroundClouds(false);
}

// ---- Keys

float PuzzleKeyboardHost::Tempo() const { return PuzzleTempoSlider::Instance()->Tempo(); }

// Where there is a dictation creature its answer stands, and the interval animal isn't asked.
bool PuzzleKeyboardHost::IsPlayingDictation() const {
    const auto puzzle = PuzzleBaseController::Instance();
    if (!puzzle) return false;
    if (puzzle->DictationAnimalController()) return puzzle->DictationAnimalController()->IsPlayingDictation();
    return puzzle->GetIntervalAnimalController() && puzzle->GetIntervalAnimalController()->IsPlayingDictation();
}

// True only if a dictation creature was playing and has now been stopped. An interval animal is
// left alone, even while IsPlayingDictation answers true for it.
bool PuzzleKeyboardHost::StopDictation() {
    const auto puzzle = PuzzleBaseController::Instance();
    DictationCreatureController* creature = puzzle ? puzzle->DictationAnimalController() : nullptr;
    if (!creature || !creature->IsPlayingDictation()) return false;
    creature->StopDictation();
    PuzzleTempoSlider::Instance()->EnableButtonInteraction(true, true);
    return true;
}

void PuzzleKeyboardHost::FadeOutKeyNotes(const std::string& instrument) {
    InstrumentManager::Instance()->FadeOutNotes(instrument);
    InstrumentManager::Instance()->FadeOutJokerNotes();
}

void PuzzleKeyboardHost::OnKeySounds(const VirtualInstrumentKey& key, bool isEffects) {
    const auto streams = PianoKeyboardStreamEffectManager::Instance();
    for (const Ref<NoteObject>& block : m_AllNoteObjects) {
        // Only blocks of a single note answer: a key C reaches a block with just C, but not a
        // chord of C, E and G. Blocks that are gone since they were collected are passed over here
        // as well.
        if (!block || block->IsJokerNote() || block->noteGroup.notes.size() != 1 || block->GetNote() != key.note) continue;
        if (block->snapGuideController) block->snapGuideController->Play();
        // The guide plays for each match, the stream only with effects on and for a block that is
        // active in the tree.
        if (isEffects && streams && block->Owner().IsActiveInTree())
            streams->AddEffect(*key.look, block->Owner(), key.colorEffectSelected);
    }
}

// ---- Events

void PuzzleKeyboardHost::SendOpenEvent() { AnalyticsManager::Instance()->SendPuzzlePianoKeyboardOpenEvent(); }

void PuzzleKeyboardHost::SendCloseEvent() { AnalyticsManager::Instance()->SendPuzzlePianoKeyboardCloseEvent(); }

void PuzzleKeyboardHost::SendKeyEvent(const VirtualInstrumentKey& key, const std::string&) {
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    if (key.touchType == EPianoKeyTouchType::Midi)
        return analytics.SendPuzzleMidiKeyboardPressKeyEvent(Enum::Name(key.note), key.isScaleNote);
    analytics.SendPuzzlePianoKeyboardPressKeyEvent(Enum::Name(key.note), key.isScaleNote);
}

// ---- From puzzle to puzzle

void PuzzleKeyboardHost::AddInteractiveNoteObjects(std::span<const Ref<Object>> blocks) {
    for (const Ref<Object>& object : blocks) {
        NoteObject* block = object ? object->Get<NoteObject>() : nullptr;
        // The list only grows here, so Clear has to run between puzzles or the earlier blocks stay
        // in it.
        if (block && block->GetNote() != Note::Z) m_AllNoteObjects.emplace_back(block);
    }
}

void PuzzleKeyboardHost::SetPuzzleStarted() {
    m_IsPuzzleStarted = true;
    ButtonPianoKeyboard::Instance()->Show(false);
}

// Also makes OnShow and OnHide leave the camera alone until the next SetPuzzleStarted.
void PuzzleKeyboardHost::Clear() {
    m_IsPuzzleStarted = false;
    m_AllNoteObjects.clear();
    ButtonPianoKeyboard::Instance()->Hide(true);
}
