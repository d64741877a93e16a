// The jumps of the BirdieController: single ones to a target, and the way over an answer.

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/context/tuner.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/play_clock.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/pieces/melody_object.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/bird/jump_curve.h"

namespace {

constexpr Vector2 AwayOffset{13, 2.5f};
constexpr float AwaySeconds = 1.5f;
constexpr float HeightForEachRestBeat = 0.4f;
constexpr float RiverPeakFactor = 1.25f, PeakFactor = 1.5f;
constexpr float SinkIn = 0.05f;  // into the block that it lands on, which gives way

// The x is the middle of the block's owner, while the y is that of its top side, so a block of any
// height is met on its upper edge.
Vector2 LandingPlace(const NoteObject& block) { return {block.Owner().Position().x, block.GetTopSidePosition().y - SinkIn}; }

// The beats from a phrase's beginning on which its notes fall, and its length.
struct PhraseBeats {
    std::vector<float> notes;
    float length = 0;

    explicit PhraseBeats(MelodyObject& phrase) {
        // The length is noted before the step is added, so a note gets the beat on which it
        // begins. Steps of 1, 0.5 and 0.5 with an invalid second one give notes on 0 and 1.5 and a
        // length of 2: a silent step takes its time but gets no landing.
        for (size_t step = 0; step < phrase.ListNoteLengthMultiplier().size(); ++step) {
            if (phrase.ListValidNotes().at(step)) notes.push_back(length);
            length += phrase.ListNoteLengthMultiplier()[step];
        }
    }
};

}  // namespace

// ---- Single jumps

Routine BirdieController::JumpToTarget(Ref<Object> target, float seconds) {
    // The position read here fixes the height and the shape of the arc. The object goes along as
    // well, so that Fly can follow it if it moves meanwhile.
    return Fly(PlanJump(target->Position().XY(), target, seconds));
}

Routine BirdieController::JumpToTarget(Vector2 target, float seconds) { return Fly(PlanJump(target, nullptr, seconds)); }

Routine BirdieController::OnPuzzleOutroJumpAway() {
    SetJumpAnimation(false);
    return Fly({.target = MyPosition().XY() + AwayOffset,
                .height = Tuner::Instance()->birdieNoteBlockJumpOffsetY,
                .duration = AwaySeconds});
}

// Gives the seconds of one beat, 0.5 for a tempo of 120. The argument counts only if neither the
// default tempo nor a forced one is set. The default wins over the forced one, which then stays
// stored for a later call.
float BirdieController::TakeBeatJumpTime(int beatsPerMinute) {
    if (m_IsDefaultJumpTempo) {
        beatsPerMinute = Tuner::Instance()->playerDefaultJumpTempo;
    } else if (m_ForcedJumpTempo) {
        // Taking the forced tempo also clears it, so it holds for a single jump and has to be set
        // again before the next.
        beatsPerMinute = *std::exchange(m_ForcedJumpTempo, std::nullopt);
    }
    return 60.f / beatsPerMinute;
}

// Uses up the extra peak offset, so whoever sets it has to do so before the jump is planned, and a
// second jump is back at the usual height. Outside the interval and chord puzzles a wider jump
// also goes higher.
BirdieController::SingleJump BirdieController::PlanJump(Vector2 target, Ref<Object> movingTarget, float duration) {
    const Tuner& tuner = *Tuner::Instance();
    float height = tuner.birdieNoteBlockJumpOffsetY;
    if (m_PuzzleType == ELevelType::Compose) height *= tuner.birdiePhraseBlockJumpMultiplierY;
    if (m_PuzzleType != ELevelType::Interval && m_PuzzleType != ELevelType::Chord) {
        height += std::abs(target.x - MyPosition().x) * tuner.birdieJumpCurveOffsetPerUnit;
    }
    return {.target = target,
            .movingTarget = movingTarget,
            .height = height + std::exchange(m_JumpPeakExtraOffset, 0),
            .duration = duration};
}

// By frames, not by physics steps: a body that is put somewhere isn't drawn between its steps, and would judder.
Routine BirdieController::Fly(SingleJump jump) {
    // The curve runs over the share of the jump from 0 to 1 instead of over seconds, which is why
    // its landing time is 1. The way in x is worked out apart from the curve, because the target
    // may move sideways.
    const float startX = MyPosition().x;
    JumpCurve curve(MyPosition().XY(), CurveShape());
    curve.Add({.target = jump.target, .landingTime = 1, .height = jump.height});
    // A late frame can carry the time past the duration, but the share is capped at 1, so the last
    // pass puts the bird exactly on the landing. With a duration of 0 the loop is skipped and the
    // bird stays where it is.
    for (float time = 0; time < jump.duration;) {
        co_await Frame();
        time += Time::Delta();
        const float share = std::min(time / jump.duration, 1.f);
        const Vector2 target = jump.movingTarget ? jump.movingTarget->Position().XY() : jump.target;
        // In x the bird heads for where the target is now. In y only a rise counts: a target
        // planned at 2 and now at 2.5 lifts the arc by 0.5, while one that sank to 1.5 changes
        // nothing, and the landing is at 2.
        PlaceAt({Lerp(startX, target.x, share), curve.At(share).y + std::max(target.y - jump.target.y, 0.f)});
    }
    ShowFlyingAnimation(false);
}

void BirdieController::PlaceAt(Vector2 position) {
    Owner().SetPosition(position);
    // Without this, speed gathered in the physics steps would carry the body away from the place
    // just set.
    m_Body->velocity = {};
}

JumpCurve::Shape BirdieController::CurveShape() const {
    return {.steepEnough = soloJumpCurveKeyTangentCheckY,
            .nearlySteep = soloJumpCurveKeyTangentMinY,
            .smallFactor = soloJumpCurveKeyTangentSmallMultiY,
            .bigFactor = soloJumpCurveKeyTangentBigMultiY};
}

// ---- The way over an answer

float BirdieController::GetNoteBlockJumpPeakOffset() const {
    // In the Compose puzzle this value is the height itself and the tuner's offset plays no part.
    // CreatePhraseBlockJumpCurve scales it again for each note.
    if (m_PuzzleType == ELevelType::Compose) return phraseBlockJumpOffsetMultiplier;
    const bool isRiver = IsRiver(m_PuzzleType);
    return Tuner::Instance()->birdieNoteBlockJumpOffsetY * (isRiver ? RiverPeakFactor : PeakFactor);
}

// The new curve begins where the bird is now, so it must stand on its starting place before a
// curve is created. An index of -1 means that no jump has been approached or landed yet.
void BirdieController::BeginCurve() {
    m_JumpCurve = JumpCurve(MyPosition().XY(), CurveShape());
    m_SoloJumpCurveTimer = m_SoloJumpCurveDuration = 0;
    m_CurrentNoteApproachArrayIndex = m_CurrentNoteLandingArrayIndex = -1;
    m_IsSoloJumpCurveFinished = false;
}

// Makes one jump for each sounding block up to and including the last valid index. The first
// landing is on beat 1, one beat after the start. For lengths 1, 1 (a rest) and 2 at 0.5 seconds a
// beat, the landings are at 0.5 and 1.5 seconds. The second jump is 0.4 higher for the rest, and
// its approach begins at 1.25, half of the preceding length before the landing.
void BirdieController::CreateJumpCurve(const Objects& answerObjects, int lastValidObjectIndex, float defaultJumpTime) {
    BeginCurve();
    float beat = 1, previousLength = 1, restBeats = 0;
    for (int index = 0; index <= lastValidObjectIndex && index < std::ssize(answerObjects); ++index) {
        const auto block = answerObjects[index]->Get<NoteObject>();
        if (!block) continue;
        if (block->GetNote() == Note::Z) {
            restBeats += block->NoteLengthMultiplier();
            // The next landing overwrites this sum, so it matters for rests at the end: they keep
            // the curve running after the last landing.
            m_SoloJumpCurveDuration += block->NoteLengthMultiplier() * defaultJumpTime;
        } else {
            m_SoloJumpCurveDuration = beat * defaultJumpTime;
            m_JumpCurve.Add({.target = LandingPlace(*block),
                             .landingTime = m_SoloJumpCurveDuration,
                             .height = GetNoteBlockJumpPeakOffset() + HeightForEachRestBeat * std::exchange(restBeats, 0),
                             .answerIndex = index,
                             .approachTime = (beat - previousLength / 2) * defaultJumpTime});
        }
        previousLength = block->NoteLengthMultiplier();
        beat += previousLength;
    }
}

// Makes a jump for each sounding note of a phrase, so one block can have several landings with the
// same answer index. Unlike in CreateJumpCurve, an object without a NoteObject ends the curve.
void BirdieController::CreatePhraseBlockJumpCurve(const Objects& answerObjects, int lastValidObjectIndex, float defaultJumpTime) {
    BeginCurve();
    m_SecondPhraseBlockLandingStep = 0;
    m_PhrasePuzzleGoalJumpDuration = 0;
    const float beatsInBar = SequencerManager::Instance()->EmptyBarGridCountX() / float{InstrumentManager::Beat};
    float beat = 1, previousLanding = 0, restBeats = 0;
    int phraseCount = 0;
    for (int index = 0; index <= lastValidObjectIndex && index < std::ssize(answerObjects); ++index) {
        const auto block = answerObjects[index]->Get<NoteObject>();
        if (!block) break;
        MelodyObject* phrase = As<MelodyObject>(block);
        if (!phrase) {
            // A block that is no phrase takes a whole bar of time; its own length only adds to the
            // height of the next jump.
            restBeats += block->NoteLengthMultiplier();
            beat += beatsInBar;
            continue;
        }
        // Counted from 1: if the first phrase has three landings, the second one begins with step
        // 4. It stays 0 when there are fewer than two phrases.
        if (++phraseCount == 2) m_SecondPhraseBlockLandingStep = std::ssize(m_JumpCurve.Jumps()) + 1;

        const PhraseBeats beats(*phrase);
        const float width = phrase->GetNoteBlockWidth() * phraseBlockJumpWidthMultiplier;
        for (size_t note = 0; note < beats.notes.size(); ++note) {
            const float landing = beat + beats.notes[note];
            // The height depends on the beats since the landing before, and gaps of more than one
            // beat count as one. The first note of a later block gets at least the gap factor,
            // since the bird has to cross from block to block there.
            float factor = jumpCurvePhraseStepHeightMultiplier.Evaluate(std::min(landing - previousLanding, 1.f));
            if (note == 0 && index > 0) factor = std::max(factor, phraseBlockGapJumpMultiplierMin);
            m_SoloJumpCurveDuration = landing * defaultJumpTime;
            // The landings are spread evenly around the middle of the block. Four notes on a width
            // of 2 lie at -0.75, -0.25, 0.25 and 0.75 from it.
            m_JumpCurve.Add(
                {.target = LandingPlace(*phrase) + Vector2{width * ((note + 0.5f) / beats.notes.size() - 0.5f), 0},
                 .landingTime = m_SoloJumpCurveDuration,
                 .height = GetNoteBlockJumpPeakOffset() * factor + HeightForEachRestBeat * std::exchange(restBeats, 0),
                 .answerIndex = index});
            previousLanding = landing;
        }
        // The time from the last landing to the end of the phrase, without its tail. Each phrase
        // overwrites it, so the last one counts. A phrase that begins on beat 1, is 4 long and has
        // its last note on 3 leaves one beat.
        m_PhrasePuzzleGoalJumpDuration = (beat + beats.length - previousLanding) * defaultJumpTime;
        beat += beats.length + phrase->MelodyTailLengthMultiplier();  // the track waits for the tail too
    }
}

// The track's clock is the audio clock: the landings stay on the notes after a late frame or a pause.
float BirdieController::NextCurveTime() const {
    const auto tracks = PuzzleTrackController::Instance();
    const PlayClock* clock = tracks ? tracks->GetPuzzleTrackProgress(0) : nullptr;
    if (!clock || !clock->IsPlaying()) return m_SoloJumpCurveTimer + Time::Delta();
    constexpr float Rounding = 1e-4f;  // a note on a frame's very beginning belongs to that frame
    // The larger of the two is taken so that the bird can't move backwards when the clock is
    // behind the time reached by counting frames.
    return std::max<float>(m_SoloJumpCurveTimer, clock->CurrentGridSlotValue() * clock->Timeline().StepDuration() + Rounding);
}

// Returns true just in the frame of a landing. One call handles at most one landing, so if a long
// frame passes two of them, the second follows in the next call and neither is lost.
bool BirdieController::UpdateSoloJumpCurvePosition() {
    if (m_IsSoloJumpCurveFinished || Time::IsPaused()) return false;
    m_SoloJumpCurveTimer = std::min(NextCurveTime(), m_SoloJumpCurveDuration);
    ApproachDueBlock();

    const std::vector<JumpCurve::Jump>& jumps = m_JumpCurve.Jumps();
    const int next = m_CurrentNoteLandingArrayIndex + 1;
    const bool hasLanded = next < std::ssize(jumps) && m_SoloJumpCurveTimer >= jumps[next].landingTime;
    // The frame of a landing shows the feet on the block, though the jump is steep there and the frame a little late.
    PlaceAt(hasLanded ? jumps[next].target : m_JumpCurve.At(m_SoloJumpCurveTimer));
    if (hasLanded) m_CurrentNoteLandingArrayIndex = next;

    // With no jumps at all this holds at once, as -1 + 1 equals 0, and the curve is finished by
    // the first update. Otherwise both conditions are needed: the last landing has been shown, and
    // rests after it have run out.
    const bool isLastLanding = m_CurrentNoteLandingArrayIndex + 1 == std::ssize(jumps);
    m_IsSoloJumpCurveFinished = isLastLanding && m_SoloJumpCurveTimer >= m_SoloJumpCurveDuration;
    if (hasLanded) ShowHop();
    return hasLanded;
}

// Hands the collision on from the block before to the one that is due, ahead of the landing. It
// advances by one jump a call.
void BirdieController::ApproachDueBlock() {
    const int next = m_CurrentNoteApproachArrayIndex + 1;
    if (next >= std::ssize(m_JumpCurve.Jumps()) || m_SoloJumpCurveTimer < m_JumpCurve.Jumps()[next].approachTime) return;
    m_CurrentNoteApproachArrayIndex = next;
    const BirdieBaseController& logic = *NotNone(GetBirdieBaseController());
    EnableCollision(logic.GetAnswerCollider(next - 1), false);
    EnableCollision(logic.GetAnswerCollider(next), true);
}

// Turns the number of the jump into the index of the answer object. With a rest in the second
// place, the second landing gives 2, not 1. Before the first landing it is -1.
int BirdieController::GetCurrentNoteLandingIndex() const {
    return m_CurrentNoteLandingArrayIndex < 0 ? -1 : m_JumpCurve.Jumps().at(m_CurrentNoteLandingArrayIndex).answerIndex;
}

int BirdieController::GetLastNoteLandingIndex() const {
    return m_JumpCurve.Jumps().empty() ? -1 : m_JumpCurve.Jumps().back().answerIndex;
}
