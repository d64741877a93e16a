/*
 * Turns scheduled notes into animator moves in time with the audio clock. SetPlay opens the gate,
 * SchedulePlay puts a note in one of ten slots, and OnFrame shows the move once the clock has
 * reached its time. ShowPlayAnimation picks the animator parameter and ShowParameter makes it the
 * one that is set. SetRest empties the slots and closes the gate, so SetPlay must come again
 * before further notes count. Turning a body and blinking are small separate components.
 */
#include "game/ui/behaviours/beat_animation.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/sound/audio.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/util/text_utils.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/types/instrument_type.h"

COMPONENT(BeatAnimationController, Component, playAnimationCount, animationParamRest, animationParamPlay, animationParamInterval,
          isSupportAnimationInterval, parentEffectDrumKick, isFirstBeatAnimRandom, SetPlay, SetRest)
COMPONENT(BodyAnimationController, Component, FaceLeft, FaceRight, SetRotationY)
COMPONENT(AnimationEyeBlinker, TimedBehaviour, spriteClosed, blinkDuration, blinkWaitMin, blinkWaitMax)

// The animator's speed: for drums that are hit with sticks, and else by the note's length in steps.
constexpr float DrumSpeed = 3, OneStepSpeed = 2.5f, TwoStepsSpeed = 2, LongNoteSpeed = 1.2f;
// Exactly two: a chord of three notes moves the musician like a single note.
constexpr int NotesOfAnInterval = 2;

void BeatAnimationController::OnCreate() {
    // A count of 0 or less still gives one name, so ShowPlayAnimation has an entry to fall back
    // on.
    for (int number = 1; number <= std::max(playAnimationCount, 1); ++number) {
        m_ParamNamesPlay.push_back(TextUtils::SetParameter(animationParamPlay, number));
    }
    // Made after the list is full, because the bag deals indexes into it.
    m_PlayIndexes = RandomBag(std::ssize(m_ParamNamesPlay));
    ShowParameter(animationParamRest, 1);
}

void BeatAnimationController::OnFrame() {
    for (WaitingNote& note : m_Notes) {
        if (!note.isWaiting || note.time > Audio::Time()) continue;
        note.isWaiting = false;
        ShowPlayAnimation(note);
    }
    // With nothing left to wait for, it switches itself off; SchedulePlay switches it on again.
    SetOn(std::ranges::any_of(m_Notes, &WaitingNote::isWaiting));
}

void BeatAnimationController::SetInstrument(std::string_view instrumentName) {
    m_InstrumentCategory = InstrumentManager::GetInstrumentCategory(instrumentName);
    m_InstrumentType = InstrumentManager::GetInstrumentType(instrumentName);
}

void BeatAnimationController::SetRest() {
    m_Notes = {};
    m_IsPlaying = false;
    m_IsResting = true;
    ShowParameter(animationParamRest, 1);
}

void BeatAnimationController::SchedulePlay(int noteGridX, int noteGridY, double scheduleTime, int noteLength, int noteAmount) {
    if (!m_IsPlaying) return;
    const bool isKick = IsNoteDrumKick(noteGridY);
    // Kicks stand outside the rule in both directions: of two ordinary notes in column 4 the
    // second is dropped, but a kick and another note there both get a slot.
    const auto movesInColumn = [&](const WaitingNote& note) {
        return note.isWaiting && note.column == noteGridX && !note.isKick;
    };
    if (!isKick && std::ranges::any_of(m_Notes, movesInColumn)) return;

    const auto slot = std::ranges::find(m_Notes, false, &WaitingNote::isWaiting);
    if (slot == m_Notes.end()) return;
    *slot = {.isWaiting = true,
             .time = scheduleTime,
             .column = noteGridX,
             .length = noteLength,
             .isKick = isKick,
             .isInterval = noteAmount == NotesOfAnInterval};
    SetOn(true);
}

void BeatAnimationController::TakeBackFrom(double time) {
    for (WaitingNote& note : m_Notes) {
        // A note due exactly at the given time goes too. Free slots keep their old time, and
        // clearing them again changes nothing.
        if (note.time >= time) note.isWaiting = false;
    }
}

float BeatAnimationController::GetAnimationSpeed(int noteLength) const {
    // Such a drum gets 3 whatever the length. Otherwise 1 step gives 2.5, 2 steps give 2, and
    // other lengths give 1.2.
    if (m_InstrumentCategory == EInstrumentCategory::Drums && m_InstrumentType != EInstrumentType::Drum_Djembe) return DrumSpeed;
    if (noteLength == 1) return OneStepSpeed;
    return noteLength == 2 ? TwoStepsSpeed : LongNoteSpeed;
}

void BeatAnimationController::ShowPlayAnimation(const WaitingNote& note) {
    const std::string* parameter = nullptr;
    // The test for an empty list also keeps the modulo below from dividing by zero. With two
    // entries the index runs 0, 1, 0, 1.
    if (note.isInterval && isSupportAnimationInterval && !animationParamInterval.empty()) {
        parameter = &animationParamInterval[m_IndexAnimationInterval++ % animationParamInterval.size()];
    }
    // Also reached by an interval whose entry in the list is an empty name.
    if (!parameter || parameter->empty()) {
        if (note.isKick && parentEffectDrumKick) {
            const auto effects = CachePuzzleEffects::Instance();
            if (effects) effects->ShowEffect(EffectType::InstrumentDrumPopKick, parentEffectDrumKick->Position());
            // Leaves m_IsResting as it was, so the first real move after a rest is still chosen as
            // a first move.
            return;
        }
        m_PreviousParamPlayIndex = NextPlayIndex();
        parameter = &m_ParamNamesPlay.at(m_PreviousParamPlayIndex);
    }
    ShowParameter(*parameter, GetAnimationSpeed(note.length));
    m_IsResting = false;
}

// Never the same one twice running: the animator would see no change, and not move.
int BeatAnimationController::NextPlayIndex() {
    const int count = std::ssize(m_ParamNamesPlay);
    // The flag is used up by the first call that gets here; later rests begin with index 0 again.
    if (m_IsResting || count < 2) return std::exchange(isFirstBeatAnimRandom, false) ? Random::Int(0, count) : 0;
    // Can end because at least two indexes exist here, so one differs from the previous.
    while (true) {
        const int index = m_PlayIndexes.Draw();
        if (index != m_PreviousParamPlayIndex) return index;
    }
}

void BeatAnimationController::ShowParameter(const std::string& name, float speed) {
    const auto animator = Get<Animator>();
    if (!animator) return;
    // Everything is cleared before the wanted parameter is set, since that one is among those
    // cleared; set first, it would be lost.
    animator->SetBool(animationParamRest, false);
    for (const std::string& play : m_ParamNamesPlay) animator->SetBool(play, false);
    for (const std::string& interval : animationParamInterval) animator->SetBool(interval, false);
    animator->speed = speed;
    animator->SetBool(name, true);
}

void BodyAnimationController::SetRotationY(float rotationY) {
    const Vector3 angles = Owner().LocalRotation().Angles();
    // Only the turn about y is replaced; a tilt in x or z stays.
    Owner().SetLocalRotation(Quaternion::FromAngles({angles.x, rotationY, angles.z}));
}

void AnimationEyeBlinker::SetBlink(bool isBlink) {
    m_IsBlink = isBlink;
    if (spriteClosed) spriteClosed->SetOn(isBlink);
    Run(isBlink ? blinkDuration : Random::Float(blinkWaitMin, blinkWaitMax));
}
