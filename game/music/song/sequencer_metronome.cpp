#include "game/music/song/sequencer_metronome.h"

#include "engine/sound/audio.h"
#include "engine/sound/audio_callback.h"
#include "engine/sound/ring_queue.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/sequencer_play_progress.h"

COMPONENT(SequencerMetronome, Component, gain)

namespace {

constexpr float AccentAmplitude = 2;
constexpr float PhaseStep = 0.3f;   // radians a frame at amplitude 1, so a click sinks as it fades
constexpr float Decay = 0.993f;     // a frame
constexpr float Inaudible = 1e-5f;  // of the amplitude
constexpr double LeastGap = 0.1;    // seconds: a beat that has clicked doesn't again under a new plan
constexpr double Rounding = 1e-6;   // frames
constexpr size_t PlansUnderWay = 16;

struct ClickPlan {
    bool isPlaying = false;
    StepTimeline timeline = {};
    int stepsPerBeat = 1, stepsPerBar = 1;
    int endStep = 0;
    float gain = 0;

    bool operator==(const ClickPlan&) const = default;
};

bool IsSongPlaying() { return SequencerPlayProgress::Instance() && SequencerPlayProgress::Instance()->IsPlaying(); }

}  // namespace

// The sound. Follow belongs to the main thread, all else to the audio thread.
class MetronomeClicks {
public:
    void Follow(const ClickPlan& plan) {
        const Order order{plan, Audio::Time()};
        if (plan != m_Sent && m_Orders.Push({&order, 1}) > 0) m_Sent = plan;
    }

private:
    struct Order {
        ClickPlan plan;
        double from;
    };

    void Take(const Order& order) {
        m_Plan = order.plan;
        const int step = std::max(m_Plan.timeline.FirstStepFrom(std::max(order.from, m_LastClickTime + LeastGap)), 0);
        AwaitStep((step + m_Plan.stepsPerBeat - 1) / m_Plan.stepsPerBeat * m_Plan.stepsPerBeat);
    }

    void AwaitStep(int step) {
        m_NextStep = step;
        m_NextTick = m_Plan.isPlaying && step < m_Plan.endStep ? m_Plan.timeline.TimeOf(step) * AudioRate - Rounding : INFINITY;
    }

    void Click() {
        m_Amplitude = m_NextStep % m_Plan.stepsPerBar == 0 ? AccentAmplitude : 1;
        m_Phase = 0;
        m_Gain = m_Plan.gain;
        m_LastClickTime = m_NextTick / AudioRate;
        AwaitStep(m_NextStep + m_Plan.stepsPerBeat);
    }

    void AddTo(const AudioBuffer& buffer) {
        m_Orders.PopAll([this](const Order& order) { Take(order); });
        double frame = std::round(buffer.time * AudioRate);
        for (size_t at = 0; at < buffer.samples.size(); at += buffer.channels, ++frame) {
            while (frame >= m_NextTick) Click();
            if (m_Amplitude < Inaudible) continue;
            m_Phase += m_Amplitude * PhaseStep;
            const float click = m_Gain * m_Amplitude * std::sin(m_Phase);
            m_Amplitude *= Decay;
            // The music has passed the limiter already, so it gives way by as much as the click needs.
            for (float& value : buffer.samples.subspan(at, buffer.channels)) value = value * (1 - std::abs(click)) + click;
        }
    }

    ClickPlan m_Sent, m_Plan;
    RingQueue<Order> m_Orders{PlansUnderWay};
    int m_NextStep = 0;
    double m_NextTick = INFINITY;  // frames
    double m_LastClickTime = -LeastGap;
    float m_Amplitude = 0, m_Phase = 0, m_Gain = 0;
    AudioCallback m_Callback{EAudioStage::Add, [this](const AudioBuffer& buffer) { AddTo(buffer); }};
};

SequencerMetronome::SequencerMetronome() = default;
SequencerMetronome::~SequencerMetronome() = default;

// Late, so that whatever this frame has done to the clock is heard from its first sample on.
void SequencerMetronome::OnLateFrame() {
    if (!m_Clicks) m_Clicks = std::make_unique<MetronomeClicks>();
    if (!IsSongPlaying()) return m_Clicks->Follow({});
    const SequencerManager& song = *SequencerManager::Instance();
    const PlayClock& clock = *SequencerPlayProgress::Instance();
    m_Clicks->Follow({.isPlaying = true,
                      .timeline = clock.Timeline(),
                      .stepsPerBeat = song.gridNoteLengthSteps,
                      .stepsPerBar = std::max(song.GetGridCountPerBar(), 1),
                      .endStep = clock.isLoopToggled ? std::numeric_limits<int>::max() : clock.GridSlotCount(),
                      .gain = gain});
}

void SequencerMetronome::OnDisable() { m_Clicks.reset(); }

void SequencerMetronome::Activate(bool enable) { SetOn(enable); }

bool SequencerMetronome::IsWaiting() const { return IsOn() && !IsSongPlaying(); }
