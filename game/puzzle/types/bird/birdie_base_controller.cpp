/*
 * Carries the bird through an answer: it derives the jump times from the tempo, gathers the row of
 * blocks and slots from the left, compares it with the solution and switches the screen between
 * waiting and jumping. Init has to come first, because nearly everything here reaches the puzzle
 * through m_PuzzleController. FindMelodyAnswerObjects fills m_AnswerObjects, which
 * CollectAnswerColliders and FinalJumpTime then read, so it has to run before them. Activate reads
 * the tempo again before a jump, and Ready holds the switch between the two states.
 */
#include "game/puzzle/types/bird/birdie_base_controller.h"

#include <algorithm>
#include <numeric>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/gift_instrument_pop_up.h"
#include "game/keyboards/keyboards.h"
#include "game/keyboards/midi_manager.h"
#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/button_puzzle_end_continue.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/screen/puzzle_zoom_parent_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/puzzle/types/river/water_physics.h"
#include "game/ui/behaviours/params.h"

COMPONENT(BirdieBaseController, Component)

namespace {

constexpr int WrongAnswerBursts = 4;
constexpr int UnstableChancesInTen = 7;

// A block that lies in the row, or a slot.
bool StandsInAnswer(const Object& object) {
    // A grabbable piece is settled here and never reaches the slot test below: a loose one is no
    // part of the answer.
    if (const auto piece = object.Get<Grabbable>()) return piece->isFixed || piece->snappedTo;
    return object.Get<SnapController>();
}

// Its block stands for such a slot.
bool IsFilledSlot(const Ref<Object>& object) {
    const auto slot = object->Get<SnapController>();
    return slot && slot->currentlySnapped;
}

// A practice run follows its own setting alone. A song puzzle needs its setting and also a
// tutorial that has reached SelectHubIsland, so beginners lose nothing before that.
bool AreHeartsAtStake() {
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    if (SongDataManager::IsCurrentlyPracticeMode()) return tuner.isLoseHeartsMistakePracticeRun;
    return tuner.isLoseHeartsMistakeSongPuzzle &&
           SaveManager::Instance()->TutorialState_FTUE() >= EFirstTimeUserExperience::SelectHubIsland;
}

}  // namespace

void BirdieBaseController::OnCreate() {
    m_BirdieController = Get<BirdieController>();
    m_Body = Get<RigidBody>();
    // Settled at creation, from the settings and the tutorial state of that moment.
    m_IsEnabledLoseHearts = AreHeartsAtStake();
}

void BirdieBaseController::Init(PuzzleBaseController& levelController) {
    // Has to be set before ReadTempo, which asks the controller for the melody.
    m_PuzzleController = &levelController;
    ReadTempo();
    if (const auto gift = GiftInstrumentPopUp::Instance()) gift->CheckPuzzleInstrument();
    JumpIntoScene();
}

BirdieController* BirdieBaseController::GetBirdieController() const { return m_BirdieController; }

BoxCollider* BirdieBaseController::GetAnswerCollider(int index) const {
    return index >= 0 && index < std::ssize(m_ListAnswerColliders) ? m_ListAnswerColliders[index].Get() : nullptr;
}

PuzzleCreature* BirdieBaseController::Creature() const { return m_PuzzleController->Creature(); }

// ---- Tempo

void BirdieBaseController::ReadTempo() {
    m_BeatsPerMinute = GameController::Instance()->currentPuzzleTempo;
    // Seconds of one beat: 60 / 120 = 0.5 at a tempo of 120. The tempo must not be 0, as the other
    // durations are built on this one.
    m_DefaultJumpDuration = 60.f / m_BeatsPerMinute;
    // Multiplying first keeps the division in floating point, whatever the type of the two counts.
    // With 16 columns and 4 of them to a beat, the bar would last 4 beats.
    m_EmptyBarJumpDuration = m_DefaultJumpDuration * SequencerManager::Instance()->EmptyBarGridCountX() / InstrumentManager::Beat;
    SetTotalSongScrollindDuration();
}

void BirdieBaseController::UpdatePuzzleTempo() {
    // The bird's own durations come first, then the blocks are told.
    ReadTempo();
    m_PuzzleController->UpdateNoteBlockTempo();
}

// Covers the way to the last note plus that note and the rests behind it. Take lengths 1, 1, 2, 1
// where the last step is a rest: the last note is step 2, its landing comes after 3 beats, 2 + 1
// beats follow, and the total is 6 beats, or 3 seconds at 0.5 each. Without a melody the old value
// stays.
void BirdieBaseController::SetTotalSongScrollindDuration() {
    const MelodyData* melody = m_PuzzleController->SolutionMelody();
    if (!melody) return;
    const std::vector<NoteGroup>& steps = melody->Notes();
    const std::vector<float>& lengths = melody->LengthMultiplier();
    // The shorter list sets the limit. Two empty lists give 0 rather than -1, so the sum below
    // still starts at a valid position.
    int last = std::max<int>(std::min(steps.size(), lengths.size()), 1) - 1;
    while (last > 0 && steps[last].IsRest()) --last;
    const float beatsAfterwards = std::accumulate(lengths.begin() + last, lengths.end(), 0.f);
    m_TotalSongScrollingDuration = CalculatePuzzleScrollingDuration(steps, lengths, last, m_DefaultJumpDuration) +
                                   std::max(beatsAfterwards, 1.f) * m_DefaultJumpDuration;
}

// Adds up the steps and takes the last note off again, since the bird lands where that note
// begins. For notes of 1, 1 and 2 beats and a last index of 2, beats reaches 5, lastNote is 2, and
// the landing comes after 3 beats. Rests in between count towards the time. With a last index of
// -1 just the lead-in beat remains.
float BirdieBaseController::CalculatePuzzleScrollingDuration(std::span<const NoteGroup> solutionNotes,
                                                             std::span<const float> solutionLengthMultipliers, int lastValidIndex,
                                                             float defaultJumpTime) {
    const int count = std::min<int>({int(solutionNotes.size()), int(solutionLengthMultipliers.size()), lastValidIndex + 1});
    float beats = 1, lastNote = 0;
    for (int step = 0; step < count; ++step) {
        beats += solutionLengthMultipliers[step];
        if (!solutionNotes[step].IsRest()) lastNote = solutionLengthMultipliers[step];
    }
    return (beats - lastNote) * defaultJumpTime;
}

// ---- The answer

const BirdieBaseController::Objects& BirdieBaseController::FindMelodyAnswerObjects() {
    // The result is a reference to this member, so the next search overwrites what an earlier
    // caller still holds.
    m_AnswerObjects.clear();
    // On any layer: the jump takes a block from a finger that holds it in its slot, and the slot keeps it.
    for (const Ref<Object>& block : m_PuzzleController->NoteObjects()) {
        if (block && StandsInAnswer(*block)) m_AnswerObjects.push_back(block);
    }
    for (const Ref<Object>& step : m_PuzzleController->SongNoteStepObjects()) {
        if (step && step->Name() != "Snap Z" && StandsInAnswer(*step)) m_AnswerObjects.push_back(step);
    }
    // A filled slot would count its step twice, as the block in it was gathered above. An empty
    // slot stays and keeps the place of its step.
    std::erase_if(m_AnswerObjects, IsFilledSlot);
    SortFromLeft(m_AnswerObjects);
    return m_AnswerObjects;
}

// A block counts where its slot is, even while it is still on its way in.
void BirdieBaseController::SortFromLeft(Objects& objects) {
    // Being stable, the sort leaves objects at the same x in the order in which they were
    // gathered.
    std::ranges::stable_sort(objects, {}, [](const Ref<Object>& object) {
        const auto piece = object->Get<Grabbable>();
        return (piece && piece->snappedTo ? piece->snappedTo : object)->Position().x;
    });
}

// True means that no block is wrong, not that the row is complete. The position in the answer is
// also the step in the solution, which is why empty slots have to be in the list: with a right
// block, an empty slot and a wrong block, m_FirstWrongStepIndex becomes 2. A free puzzle, or one
// without solution notes, accepts everything and leaves the index at -1.
bool BirdieBaseController::AnswerEqualsSolution(const Objects& answer) {
    m_FirstWrongStepIndex = -1;
    if (m_PuzzleController->isFreeSolution || m_PuzzleController->SolutionNotes().empty()) return true;
    for (int step = 0; step < std::ssize(answer); ++step) {
        const auto block = answer[step]->Get<NoteObject>();
        if (!block || FitsStep(*block, step)) continue;
        m_FirstWrongStepIndex = step;
        return false;
    }
    return true;
}

bool BirdieBaseController::FitsStep(const NoteObject& block, int step) const {
    const std::vector<float>& lengths = m_PuzzleController->SolutionLength();
    // The checked access throws if the row has more steps than the solution. Lengths have to match
    // exactly, and an empty list of lengths means that the note alone decides.
    return block.noteGroup == m_PuzzleController->SolutionNotes().at(step) &&
           (lengths.empty() || block.NoteLengthMultiplier() == lengths.at(step));
}

void BirdieBaseController::PrepareNoteMovementForJumping() {
    if (IsPuzzleKind(ELevelType::Interval, ELevelType::Chord)) return;
    // The jump takes blocks out of the player's fingers, so no grab may stay counted.
    Grabbable::PlayerGrabCount() = 0;
    for (const auto& slot : m_PuzzleController->SongSnapControllers()) {
        if (slot && slot->currentlySnapped && slot->CurrentNoteObject()) slot->CurrentNoteObject()->PrepareMovementForSoloJumps();
    }
    // The loop above reaches a block through the slot that it is snapped to, so fixed blocks are
    // looked up separately.
    for (const Objects* objects : {&m_PuzzleController->NoteObjects(), &m_PuzzleController->SongNoteStepObjects()}) {
        for (const Ref<Object>& object : *objects) {
            NoteObject* block = object ? object->Get<NoteObject>().Get() : nullptr;
            if (block && block->IsFixed()) block->PrepareMovementForSoloJumps();
        }
    }
}

void BirdieBaseController::SetNoteMovementForJumping(const Objects& answerObjects, bool enable) {
    for (const Ref<Object>& object : answerObjects) {
        // Empty slots carry no NoteObject and are passed over, so the whole answer can be handed
        // in.
        if (object && object->Get<NoteObject>()) object->Get<NoteObject>()->SetMovementForSoloJumps(enable);
    }
}

void BirdieBaseController::UpdatePuzzleTrackNotes() { m_PuzzleController->UpdatePuzzleTrackNotes(); }
void BirdieBaseController::UpdatePuzzleTrackNotes(int lastValidIndex) {
    m_PuzzleController->UpdatePuzzleTrackNotes(lastValidIndex);
}

// A wrong answer changes nothing here. A right one confirms the current note in one-by-one mode,
// and in either mode the shuffle learns that the puzzle is finished.
void BirdieBaseController::FinalNoteBlockJump(bool isCorrect) {
    if (!isCorrect) return;
    if (m_PuzzleController->IsOneByOneModeActivated())
        m_PuzzleController->ConfirmAnsweredNote(m_PuzzleController->NoteToSolveIndex());
    if (const auto shuffle = PuzzleNoteShuffleManager::Instance()) shuffle->PuzzleFinished();
}

// Stops at the first empty slot but merely skips a Z. For a note, a Z, a note, an empty slot and a
// note, the list gets two colliders and m_LastSolutionNoteBlockIndex becomes 2: it counts in
// m_AnswerObjects, not in the colliders. On a false result that index still has its former value.
bool BirdieBaseController::CollectAnswerColliders() {
    m_ListAnswerColliders.clear();
    for (int index = 0; index < std::ssize(m_AnswerObjects); ++index) {
        const auto block = m_AnswerObjects[index]->Get<NoteObject>();
        if (!block) break;
        if (block->GetNote() == Note::Z) continue;
        m_ListAnswerColliders.push_back(block->Get<BoxCollider>());
        m_LastSolutionNoteBlockIndex = index;
    }
    return !m_ListAnswerColliders.empty();
}

// The curve must already be set on the BirdieController; if it is finished at the start, no
// landing is reported. Landings go to LandOn, where the subclass reacts to them.
Routine BirdieBaseController::HopOverAnswer() {
    while (!m_BirdieController->IsSoloJumpCurveFinished()) {
        co_await Frame();
        if (m_BirdieController->UpdateSoloJumpCurvePosition()) LandOn(m_BirdieController->GetCurrentNoteLandingIndex());
    }
    co_await Step();
}

// Sums the lengths from the last landing to the end of the row, so a note of 2 beats and a rest of
// 1 give 3 beats. An empty slot adds nothing. A shorter ending, or an index outside the row, still
// gives one beat.
float BirdieBaseController::FinalJumpTime(int lastJumpIndex) const {
    float beats = 0;
    for (size_t index = lastJumpIndex; index < m_AnswerObjects.size(); ++index) {
        if (const auto block = m_AnswerObjects[index]->Get<NoteObject>()) beats += block->NoteLengthMultiplier();
    }
    return std::max(beats, 1.f) * m_DefaultJumpDuration;
}

bool BirdieBaseController::DrawsUnstable(bool isAlways) {
    // The draw is made only if isAlways is false and the setting is on.
    return isAlways || (Tuner::Instance()->enablePuzzleWrongNoteUnstableRandom && Random::Int(0, 10) < UnstableChancesInTen);
}

void BirdieBaseController::StopSoloJumpTracks() {
    m_PuzzleController->StopBackgroundTracks();
    m_PuzzleController->StopMainTrack();
}

// ---- Between waiting and jumping

void BirdieBaseController::Activate(bool isJumping) {
    m_BirdieController->SetDefaultJumpTempo(false);
    if (isJumping) {
        // The tempo may have changed since Init, so the durations are refreshed before the jump
        // uses them.
        UpdatePuzzleTempo();
        MidiManager::Instance()->ResetPianoKeys();
    }
    m_Active = true;
    Ready(false, isJumping);
    m_BirdieController->ResetCollisions();
    SoloTapPreparations(isJumping);
}

// Knows three states: waiting for the tap (true, false), jumping (false, true), and neither
// (false, false), as during the walk-in or after a tap without a jump.
void BirdieBaseController::Ready(bool isReady, bool isBirdieJumping) {
    m_IsJumpingOnBlocks = isBirdieJumping;
    m_BirdieController->Ready(isReady);
    m_PuzzleController->EnablePlayerCameraInput(isReady);
    if (PuzzleCreature* creature = Creature()) {
        creature->StopDictation();
        // In the state that is neither, the creature's dictation is stopped but it gets no news of
        // the bird.
        if (isReady || isBirdieJumping) creature->OnBirdieReady(isReady);
    }
    if (const auto water = WaterPhysics::Instance()) water->EnableWaterEffect(isReady);
    if (isBirdieJumping) InstrumentManager::Instance()->FadeOutAllInstruments();
    m_PuzzleController->SetNoteDrawOrderVersusPlayer(!isBirdieJumping);
}

void BirdieBaseController::SoloTapPreparations(bool isJumping) {
    if (VirtualInstrumentManager* keyboard = ActiveKeyboard()) keyboard->HidePianoKeyEffects();
    PuzzleControls::EnableTempoButton(!isJumping);
    // A tap without a jump leaves the zoom and the collision sounds as they are.
    if (!isJumping) return;
    PuzzleControls::ClearZoom();
    DeactivateNoteCollisionSounds();
    SoloJumpZoomPreparations();
}

// Ends in one of three ways. A keyboard that shows is hidden, and no default zoom is asked for
// here. In the end scenario without one, the camera is left alone. Otherwise the camera goes to
// its default zoom.
void BirdieBaseController::SoloJumpZoomPreparations() {
    PuzzleControls::EnableZoomButtons(false);
    // PuzzleZoomParentController resets its toggle when it is enabled, not when it is disabled, so
    // the zoomed-in state is dropped here.
    if (IsAnyActive<PuzzleZoomParentController>()) PuzzleZoomParentController::Instance()->SetZoomIn(false);
    const bool isEndScenario = m_PuzzleController->IsPuzzleEndScenario();
    VirtualInstrumentManager* keyboard = ActiveKeyboard();
    if (keyboard && keyboard->IsShowing()) {
        keyboard->Hide(false, false, !isEndScenario);
        return PuzzleControls::HideKeyboardButton(true);
    }
    if (isEndScenario) return;
    m_PuzzleController->ShowDefaultZoom(false, Tuner::Instance()->puzzleZoomOutDuration_SoloJumpStart_Default);
    if (keyboard) PuzzleControls::HideKeyboardButton(false);
}

Routine BirdieBaseController::WaitForAutoZoom() {
    while (PuzzleCameraHandler::Instance()->GetPuzzleCameraZoom().IsAutoZooming()) co_await Step();
}

void BirdieBaseController::ScrollBackToStart() {
    PuzzleCameraHandler& camera = *PuzzleCameraHandler::Instance();
    camera.SetToInvalid();
    // One beat at the default jump tempo, not at the puzzle's: a value of 100 would give 0.6
    // seconds.
    camera.SetAutoScrollToStartPointWithDuration(60.f / Tuner::Instance()->playerDefaultJumpTempo);
}

void BirdieBaseController::EnableGameContent(bool enable, bool immediate) {
    if (VirtualInstrumentManager* keyboard = ActiveKeyboard()) keyboard->EnableGameContent(enable, immediate);
}

void BirdieBaseController::ResetGameContent() {
    if (const auto button = ButtonPuzzleEndContinue::Instance()) button->Hide();
    EnableGameContent(true, true);
}

// ---- Single jumps

Routine BirdieBaseController::JumpTowardsPosition(Ref<Object> target) {
    // The direction is chosen from where the bird stands now, so this has to precede the jump.
    TakeOffTowards(target->Position().x);
    co_await m_BirdieController->JumpToTarget(target, m_BirdieController->TakeBeatJumpTime(m_BeatsPerMinute));
}

Routine BirdieBaseController::JumpTowardsPosition(Vector2 target, std::optional<float> seconds) {
    TakeOffTowards(target.x);
    if (!seconds) seconds = m_BirdieController->TakeBeatJumpTime(m_BeatsPerMinute);
    co_await m_BirdieController->JumpToTarget(target, *seconds);
}

// True stands for a target to the left; one straight above or below counts as not left.
void BirdieBaseController::TakeOffTowards(float x) { m_BirdieController->SetJumpAnimation(x < Owner().Position().x); }

Routine BirdieBaseController::DoIdleHops(int hopCount, bool isRandomFlyAnimation) {
    for (int hop = 0; hop < hopCount; ++hop) {
        const bool isFlying = isRandomFlyAnimation && Random::Int(0, 2) == 0;
        if (isFlying) m_BirdieController->ShowFlyingAnimation(true);
        // This push is the whole hop. The wait below ends once the vertical speed is exactly 0, so
        // a drawn force of 0 would end the hop at once.
        m_Body->velocity = {0, Random::Float(m_BirdieController->idleHopForceMin, m_BirdieController->idleHopForceMax)};
        while (m_Body->velocity.y != 0) co_await Step();
        if (isFlying) m_BirdieController->ShowFlyingAnimation(false);
        m_BirdieController->PlayLandindSound();
    }
}

// ---- Effects

void BirdieBaseController::ShowEffect(EffectType type) { m_BirdieController->ShowParticleEffect(type, Owner().Position()); }

void BirdieBaseController::ShowJumpStartEffects() {
    m_BirdieController->ShortTweet();
    m_BirdieController->SpawnFeathers();
    // Outside chord puzzles this effect depends on Ready having announced the jump.
    if (m_IsJumpingOnBlocks || IsPuzzleKind(ELevelType::Chord)) ShowEffect(EffectType::BirdJump);
}

void BirdieBaseController::ShowWrongNoteBlockEffect() { ShowWrongNoteBlockEffect(Owner().Position()); }

void BirdieBaseController::ShowWrongNoteBlockEffect(Vector3 position) {
    // The bursts start in the same call and at the same position, so they overlap.
    for (int burst = 0; burst < WrongAnswerBursts; ++burst)
        m_BirdieController->ShowParticleEffect(EffectType::WrongAnswer, position);
}

void BirdieBaseController::ShowDictationCreatureFrustrated() {
    if (const auto musician = m_PuzzleController->DictationAnimalController()) musician->ShowFrustrated();
}
