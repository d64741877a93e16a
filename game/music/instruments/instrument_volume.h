#pragma once

struct InstrumentData;

// The volume of an instrument's mixer group, in decibels: where it rests, and its fades.
class InstrumentVolume {
public:
    explicit InstrumentVolume(const InstrumentData& data) : m_Data(&data) {}

    float GetCurrentVolume() const;
    void Set(float decibels);

    // A frame after it has ended the group is back at rest: whoever fades out must have stopped the notes by then.
    void SoundFadeOut(float duration);
    bool Update();  // once a frame; false when there is nothing more to do

private:
    enum class EState { Idle, Fading, Ended };

    void FadeTo(float decibels, float duration);
    float RestingVolume() const;

    const InstrumentData* m_Data;
    EState m_State = EState::Idle;
    float m_Start = 0, m_End = 0, m_Timer = 0, m_Duration = 0;
};
