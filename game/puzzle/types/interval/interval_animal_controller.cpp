/*
 * Rings the two notes of an interval, together or one at a time, and moves hands, piano keys and
 * particles along with the sound. A tap counts up, picks the hands and runs PlayHeldNotes, which
 * goes through Ring; Play enters the same routine with both notes, and the repeat loop calls Ring
 * directly. The answer must be set before any of these, since they read its first two notes. The
 * ready effect shows when the hands may be tapped, and depends on the bird and on the puzzle
 * having started.
 */
#include "game/puzzle/types/interval/interval_animal_controller.h"

#include "engine/drawing/particles/particle_system.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/keyboards/keyboards.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/pieces/snap_guide_controller.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/creatures/creature_visuals.h"
#include "game/puzzle/types/interval/interval_animal_hand_controller.h"
#include "game/types/instrument_type.h"
#include "game/ui/behaviours/beat_animation.h"

COMPONENT(IntervalAnimalController, PuzzleCreature, answer, leftHand, rightHand, head, tail, myBeatAnimation, isClapAnimation)

namespace {

constexpr int LowerNoteTouch = 6, UpperNoteTouch = 7;  // after that the count begins again
constexpr float SoundingSeconds = 0.25f, RingingOutSeconds = 0.25f;
constexpr int WrongAnswerBursts = 4;

// Takes null and blocks without a guide, so callers can pass whatever they hold.
void PulseGuideOf(const NoteObject* block) {
    if (block && block->snapGuideController) block->snapGuideController->Play();
}

}  // namespace

// The instrument's name is copied once, so a later change in GameController does not reach the
// notes rung here.
void IntervalAnimalController::OnStart() {
    m_CurrentInstrument = GameController::Instance()->currentPuzzleInstrument;
    ShowIdle();
    SetupCharacter();
}

// Expects the lower note first and the upper second, the order NotesOf relies on. Fewer than two
// notes make at() throw.
void IntervalAnimalController::SetAnswer(std::span<const Note> newAnswer) {
    answer.assign(newAnswer.begin(), newAnswer.end());
    leftHand->SetNote(answer.at(0));
    rightHand->SetNote(answer.at(1));
}

void IntervalAnimalController::SetFixedNote(NoteObject* fixedNote) { m_FixedNoteObject = fixedNote; }
void IntervalAnimalController::SetSnapController(SnapController* slot) { m_SnapController = slot; }
void IntervalAnimalController::SetBirdie(BirdieController* birdie) { m_BirdieController = birdie; }

// ---- Playing

void IntervalAnimalController::OnColliderTouchDown(Object*) {
    if (!m_IsClickable) return;
    // The count runs from 1 to 7: 5 % 7 + 1 gives 6 for the lower note, 6 % 7 + 1 gives 7 for the
    // upper, and 7 % 7 + 1 is 1 again.
    m_Touches = m_Touches % UpperNoteTouch + 1;
    PuzzleControls::ClearZoom();
    // Stops first and starts afterwards, or the new playback would be stopped with the old one. No
    // name is given, so a running repeat loop ends too.
    StopRoutines();
    PlayHeldNotes(HandsByTouches(), true);
    if (tail) tail->Wiggle();
}

void IntervalAnimalController::Play() {
    // Named, so that just an earlier playback is cut off and the other routines go on.
    StopRoutines("PlayHeldNotes");
    PlayHeldNotes(EHands::Both, false);
}

IntervalAnimalController::EHands IntervalAnimalController::HandsByTouches() const {
    if (m_Touches == LowerNoteTouch) return EHands::Lower;
    return m_Touches == UpperNoteTouch ? EHands::Upper : EHands::Both;
}

// The result is a view into answer, not a copy, so it must not be kept across SetAnswer. A single
// hand gives a span of one note.
std::span<const Note> IntervalAnimalController::NotesOf(EHands hands) const {
    if (hands == EHands::Both) return answer;
    return {&answer.at(hands == EHands::Lower ? 0 : 1), 1};
}

// Runs for half a second in two halves. In the first the flag is up and StopDictation can cut it
// short; in the second the animation goes on but the flag is down, so StopDictation returns false.
Routine IntervalAnimalController::PlayHeldNotes(EHands hands, bool isDictationGuideEffect) {
    StartPlayAnimation();
    m_IsPlayingDictation = true;
    // The ready effect goes out first and comes back only if the bird is ready and the puzzle has
    // started.
    ShowAction();
    ShowIdle();
    if (isDictationGuideEffect) PulseGuides(hands);
    if (head && hands == EHands::Both && Random::Int(0, 2) == 0) head->Squint();
    Ring(hands);
    if (const auto piano = PuzzlePianoKeyboardManager::Instance()) {
        for (const Note note : NotesOf(hands)) piano->ShowDictationNoteKey(note, InstrumentManager::Beat);
    }

    co_await Seconds(SoundingSeconds);
    m_IsPlayingDictation = false;
    co_await Seconds(RingingOutSeconds);
    EnablePlayingAnimation(false);
    co_await ReleasePianoKeys();
}

// Leaves m_IsPlayingDictation alone, so notes rung by the repeat loop do not count as a dictation.
void IntervalAnimalController::Ring(EHands hands) {
    const std::span<const Note> notes = NotesOf(hands);
    const bool isTogether = hands == EHands::Both;
    if (isTogether) {
        InstrumentManager::Instance()->PlayMultiple(m_CurrentInstrument, notes);
    } else {
        InstrumentManager::Instance()->PlayNote(m_CurrentInstrument, notes.front());
    }
    // Both passes this test and the next one, so both hands move; a single note moves its own
    // hand. The argument picks which of the two clap positions the hand swings to.
    if (isClapAnimation && hands != EHands::Upper) leftHand->Play(isTogether);
    if (isClapAnimation && hands != EHands::Lower) rightHand->Play(isTogether);
    if (BeatAnimationController* beat = BeatInPlaceOfClaps()) beat->SchedulePlay(0, 0, 0, 1, std::ssize(notes));
    ShowNextDictationPlayEffect();
}

// The lower note pulses the fixed block. The upper one pulses the block in the slot or, while the
// slot is empty, the guide of the slot itself.
void IntervalAnimalController::PulseGuides(EHands hands) {
    if (hands != EHands::Upper) PulseGuideOf(m_FixedNoteObject);
    if (hands == EHands::Lower || !m_SnapController) return;
    if (const Object* held = m_SnapController->currentlySnapped) return PulseGuideOf(held->Get<NoteObject>());
    if (m_SnapController->snapGuideEffect) m_SnapController->snapGuideEffect->Play();
}

void IntervalAnimalController::EnableRepeatPlay(bool enable) {
    // Ending the old loop first means that enabling twice still leaves a single loop.
    StopRoutines("RepeatPlayHeldNotes");
    if (!enable) return StopPlayAnimation();
    StartPlayAnimation();
    RepeatPlayHeldNotes();
}

// Has no end of its own: it rings at once, then after each wait, until its routine is stopped. The
// wait is read anew each time round.
Routine IntervalAnimalController::RepeatPlayHeldNotes() {
    while (true) {
        Ring(EHands::Both);
        co_await Seconds(Tuner::Instance()->intervalPuzzleIntroPlayWait);
    }
}

// Needs the fixed note and the slot to be set, as neither is checked. With an empty slot the fixed
// note sounds alone and no effect is shown.
void IntervalAnimalController::PlaySnappedNotes(EffectType effect) {
    InstrumentManager& instruments = *InstrumentManager::Instance();
    instruments.PlayNote(m_CurrentInstrument, m_FixedNoteObject->GetNote());
    const Object* held = m_SnapController->currentlySnapped;
    if (!held) return;
    const NoteObject& placed = *held->Get<NoteObject>();
    // A joker sounds its own value on the joker instrument, not a pitch on the puzzle's
    // instrument.
    if (placed.IsJokerNote()) {
        instruments.PlayNote(InstrumentManager::GetInstrumentId(EInstrumentType::Special_Joker_Notes),
                             Note(placed.JokerNoteValue()));
    } else {
        instruments.PlayNote(m_CurrentInstrument, placed.GetNote());
    }

    // Takes x and z from the fixed block and puts y halfway: heights 2 and 6 give 4. A wrong
    // answer shows its effect four times on that spot, others once.
    Vector3 between = m_FixedNoteObject->Owner().Position();
    between.y = (between.y + held->Position().y) / 2;
    const int bursts = effect == EffectType::WrongAnswer ? WrongAnswerBursts : 1;
    for (int burst = 0; burst < bursts; ++burst) CachePuzzleEffects::Instance()->ShowEffect(effect, between);
}

// Returns false and changes nothing when no held notes are sounding, which is also the case while
// just the repeat loop runs.
bool IntervalAnimalController::StopDictation() {
    if (!m_IsPlayingDictation) return false;
    StopAll();
    ShowIdle();
    return true;
}

// The playback that is stopped can no longer lower what it has raised.
void IntervalAnimalController::StopAll() {
    StopRoutines();
    m_IsPlayingDictation = false;
    StopPlayAnimation();
}

// ---- Looks

BeatAnimationController* IntervalAnimalController::BeatInPlaceOfClaps() const {
    // Null tells callers to leave the beat animation alone, either because the hands clap or
    // because there is none.
    return isClapAnimation ? nullptr : myBeatAnimation.Get();
}

void IntervalAnimalController::StartPlayAnimation() {
    EnablePlayingAnimation(true);
    if (BeatAnimationController* beat = BeatInPlaceOfClaps()) beat->SetPlay();
}

void IntervalAnimalController::StopPlayAnimation() {
    EnablePlayingAnimation(false);
    if (BeatAnimationController* beat = BeatInPlaceOfClaps()) beat->SetRest();
}

// Before the start, a bird that is not ready changes nothing, because ShowIdle tests the bird
// itself. After the start it silences all playback, the loop included, and puts out the ready
// effect.
void IntervalAnimalController::OnBirdieReady(bool ready) {
    if (ready || !m_PuzzleStarted) return ShowIdle();
    StopAll();
    ShowAction();
}

void IntervalAnimalController::ShowIdle() {
    if (m_BirdieController && m_BirdieController->IsReady()) EnableDictationReadyEffect(true);
}

void IntervalAnimalController::ClearDictationEffects() {
    ShowAction();
    StopAllDictationPlayEffects();
}

void IntervalAnimalController::StopAllDictationPlayEffects() {
    for (ParticleSystem* effect : parentDictationPlayEffect->GetAllInChildren<ParticleSystem>()) effect->Stop();
}

// Starts the first particle system that is at rest, so rings in quick succession can overlap. If
// all are busy, this ring gets none.
void IntervalAnimalController::ShowNextDictationPlayEffect() {
    for (ParticleSystem* effect : parentDictationPlayEffect->GetAllInChildren<ParticleSystem>()) {
        if (effect->IsStopped()) return effect->Play();
    }
}

// Turning off passes at any time; turning on waits for the start of the puzzle.
void IntervalAnimalController::EnableDictationReadyEffect(bool enable) {
    if (!enable || m_PuzzleStarted) PlayDictationReadyEffect(enable);
}
