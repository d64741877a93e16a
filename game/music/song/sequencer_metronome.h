#pragma once

#include "engine/objects/component.h"

class MetronomeClicks;

// Clicks on the beats of the composer's clock, and stronger on the first of a bar. It follows that clock by itself,
// through every start, pause, jump, loop and change of tempo.
class SequencerMetronome : public SingletonComponent<SequencerMetronome> {
public:
    float gain = 0.5f;  // the peak of a click; that of a bar's first is twice as high

    SequencerMetronome();
    ~SequencerMetronome() override;

    void Activate(bool enable);
    bool IsWaiting() const;  // activated, but the song doesn't play

protected:
    void OnCreate() override { SetOn(false); }
    void OnLateFrame() override;
    void OnDisable() override;

private:
    std::unique_ptr<MetronomeClicks> m_Clicks;  // only while it is activated
};
