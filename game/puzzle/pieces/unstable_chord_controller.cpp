/*
 * Makes a wrong answer shake, wobble and sound for a while, then ends it. Both Init methods lead
 * to Begin, which starts three routines side by side: Shake moves the object, Wobble turns it or
 * its look, and CountDown calls OnFinishCountdown. What happens then depends on
 * m_SnakebroController: with one, new notes are spawned and the chord is destroyed; without one,
 * the block becomes usable and floats off.
 */
#include "game/puzzle/pieces/unstable_chord_controller.h"

#include "engine/physics/rigid_body.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/pieces/chord_object.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_block_look.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/types/chord/snakebro_controller.h"

COMPONENT(UnstableChordController, Component, lifeTimeDefault, lifeTimeChord, shakeStrengthDefault, shakeStrengthChord)

namespace {
constexpr float Life = 2, WaitInALine = 0.5f;  // a block in a line of notes stays still for a moment
constexpr float ShakeShare = 0.1f, WobbleShare = 0.1f;
constexpr int FewestShakeSteps = 12, MostShakeSteps = 24;
constexpr int LeastTurn = 45, MostTurn = 110, TurnReached = 5;  // degrees
constexpr float SoftVolume = 0.2f;
constexpr int EffectCount = 3;
}  // namespace

void UnstableChordController::Init(std::string_view instrumentName, const NoteGroup& noteGroup, float noteLengthMultiplier) {
    Get<NoteObject>()->SetNoteLength(noteLengthMultiplier);
    // Floating is off while it shakes, so that only the shake steers it. OnFinishCountdown turns
    // it on again.
    Get<FloatingBirdBehaviour>()->Enable(false);
    Begin(instrumentName, noteGroup, Owner());
}

void UnstableChordController::Init(SnakebroController* snakebroController, std::string_view instrumentName,
                                   const NoteGroup& noteGroup) {
    m_SnakebroController = snakebroController;
    ChordObject& chord = *Get<ChordObject>();
    chord.SetColors(noteGroup);
    // Only the chord's look wobbles, while the shake moves the whole object.
    Begin(instrumentName, noteGroup, chord.look->Owner());
}

void UnstableChordController::Begin(std::string_view instrumentName, const NoteGroup& noteGroup, Object& wobbling) {
    const ELevelType type = GameController::Instance()->currentLevelType;
    // On stairs and in melodies the wait is added to the life: 2.5 s in all, of which the last 2
    // are spent shaking.
    const float wait = type == ELevelType::Stairs || type == ELevelType::Melody ? WaitInALine : 0;
    m_InstrumentName = instrumentName;
    m_NoteGroup = noteGroup;
    m_IsChord = type == ELevelType::Chord;
    m_IsActive = true;
    lifeTimeDefault = Life + wait;
    // A second Begin would otherwise run beside the first one's routines, and the old countdown
    // would cut the new life short.
    StopRoutines();
    Shake(wait);
    Wobble(&wobbling);
    CountDown(m_IsChord ? lifeTimeChord : lifeTimeDefault);
}

void UnstableChordController::OnFinishCountdown() {
    // The end happens once per Begin, however often this is called. Clearing the flag also lets
    // slots take the piece again.
    if (!std::exchange(m_IsActive, false)) return;
    // Shake and Wobble loop forever and stop only here or at the next Begin.
    StopRoutines();
    if (m_SnakebroController) {
        m_SnakebroController->SpawnWrongAnswerNotes(Owner());
        return Owner().Destroy();
    }
    NoteObject& block = *Get<NoteObject>();
    block.SetIsDisabled(false);
    block.GetGrabbable()->SetIsDisabled(false);
    FloatingBirdBehaviour& floater = *Get<FloatingBirdBehaviour>();
    floater.Enable(true);
    floater.SetFloatingTarget();
}

Routine UnstableChordController::CountDown(float seconds) {
    co_await Seconds(seconds);
    OnFinishCountdown();
}

Routine UnstableChordController::Shake(float wait) {
    if (wait > 0) co_await Seconds(wait);
    Get<RigidBody>()->velocity = {};
    const Tuner& tuner = *Tuner::Instance();
    const bool maySound = tuner.enablePuzzleWrongNoteUnstableRandom && tuner.enablePuzzleWrongNoteUnstableAudio;
    // Drawn once, before the loop, so a block is silent or sounding for its whole life. Chords
    // always sound.
    const bool isSounding = m_IsChord || (maySound && Random::Int(0, 2) == 0);
    for (bool isLoud = true;; isLoud = !isLoud) {
        if (isSounding) PlayDetune(isLoud ? 1 : SoftVolume);
        const Vector3 target = GetShakeTargetPos();
        // The limit is drawn anew before each step: at least 12 steps run, and longer runs get
        // rarer.
        for (int step = 0; step < Random::Int(FewestShakeSteps, MostShakeSteps + 1); ++step) {
            // Each step covers a tenth of what is left, so after 12 steps about 72 percent of the
            // way is done.
            Owner().SetPosition(Lerp(Owner().Position(), target, ShakeShare));
            co_await Step();
        }
        co_await EndOfFrame();
    }
}

Routine UnstableChordController::Wobble(Ref<Object> wobbling) {
    for (int side = 1;; side = -side) {
        const Quaternion target = Quaternion::AboutZ(static_cast<float>(side * Random::Int(LeastTurn, MostTurn)));
        // Waits before it looks, so each round gives up at least one frame. During a pause the
        // loop goes on without turning anything. A turn of 60 degrees takes about 24 frames to
        // come within 5.
        do {
            co_await EndOfFrame();
            if (!Time::IsPaused()) wobbling->SetRotation(Quaternion::Blend(wobbling->Rotation(), target, WobbleShare));
        } while (wobbling->Rotation().DegreesTo(target) > TurnReached);
    }
}

Vector3 UnstableChordController::GetShakeTargetPos() const {
    const Vector2 position = Owner().Position().XY();
    // A chord jitters in any direction. Other blocks always aim upward, by 0.2 to 1 of the
    // strength, with a sideways part that tends to be small. Each target starts from the current
    // position, so they climb bit by bit.
    if (m_IsChord) return position + Random::InUnitSphere().XY() * shakeStrengthChord;
    const float side = Random::Float(0.2f, 1) * Random::Float(-1, 1);
    return position + Vector2{side, Random::Float(0.2f, 1)} * shakeStrengthDefault;
}

void UnstableChordController::PlayDetune(float volume) {
    // The volume affects only the notes, so soft rounds show the same effects as loud ones.
    for (int count = 0; count < EffectCount; ++count)
        CachePuzzleEffects::Instance()->ShowEffect(EffectType::WrongAnswer, Owner().Position());
    for (const Note note : m_NoteGroup.notes)
        InstrumentManager::Instance()->PlayUnstable(m_InstrumentName, note, InstrumentManager::Beat, volume);
}
