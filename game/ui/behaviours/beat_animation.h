#pragma once

#include <array>

#include "game/core/util/random_bag.h"
#include "game/types/instrument_type.h"
#include "game/types/music_types.h"
#include "game/ui/behaviours/timed_behaviour.h"

class SpriteRenderer;

// Moves a musician, through the Animator on its object, at the moments at which its notes sound.
class BeatAnimationController : public Component {
public:
    int playAnimationCount = 2;
    std::string animationParamRest = "isRest";
    std::string animationParamPlay = "isPlay_%U";     // filled with 1 to the count
    std::vector<std::string> animationParamInterval;  // in turn, for intervals
    bool isSupportAnimationInterval = false;
    Ref<Object> parentEffectDrumKick;    // a kick shows an effect there instead of a move
    bool isFirstBeatAnimRandom = false;  // once; else the first move after a rest is always the first of the list

    void SetInstrument(std::string_view instrumentName);
    void SetPlay() { m_IsPlaying = true; }
    void SetRest();  // drops the notes that wait
    // At a time of the audio clock, 0 for now. One move a column; ignored in a rest, and while ten notes wait.
    void SchedulePlay(int noteGridX, int noteGridY, double scheduleTime, int noteLength, int noteAmount = 1);
    void TakeBackFrom(double time);  // the moves that wait for then or later

    bool IsPlaying() const { return m_IsPlaying; }
    bool IsNoteDrumKick(int noteGridY) const { return m_InstrumentType == EInstrumentType::Drum_Pop && noteGridY == 0; }
    float GetAnimationSpeed(int noteLength) const;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    struct WaitingNote {
        bool isWaiting = false;  // the slot is taken
        double time = 0;         // of the audio clock, so a late frame doesn't part the move from its sound
        int column = 0, length = 0;
        bool isKick = false, isInterval = false;
    };

    void ShowPlayAnimation(const WaitingNote& note);
    int NextPlayIndex();
    void ShowParameter(const std::string& name, float speed);

    std::array<WaitingNote, 10> m_Notes;
    std::vector<std::string> m_ParamNamesPlay;
    RandomBag m_PlayIndexes{0};
    EInstrumentCategory m_InstrumentCategory = EInstrumentCategory::Max;
    EInstrumentType m_InstrumentType = EInstrumentType::Max;
    int m_PreviousParamPlayIndex = -1;
    size_t m_IndexAnimationInterval = 0;
    bool m_IsPlaying = false, m_IsResting = true;  // it rests until the first note has moved it
};

// Turns a body that is drawn facing right.
class BodyAnimationController : public Component {
public:
    void FaceLeft() { SetRotationY(180); }
    void FaceRight() { SetRotationY(0); }
    void SetRotationY(float rotationY);
};

// For a character without an Animator; one that has it blinks by its animation's "blink".
class AnimationEyeBlinker : public TimedBehaviour {
public:
    Ref<SpriteRenderer> spriteClosed;
    float blinkDuration = 0.1f, blinkWaitMin = 2, blinkWaitMax = 5;

    void SetBlink(bool isBlink);

protected:
    void OnStart() override { SetBlink(false); }
    void OnFinished() override { SetBlink(!m_IsBlink); }

private:
    bool m_IsBlink = false;
};
