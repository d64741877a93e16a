#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <span>
#include <vector>

#include "engine/sound/mixing/limiter.h"
#include "engine/sound/mixing/voice.h"
#include "engine/sound/ring_queue.h"

class AudioCallback;

// Sums the voices. The main thread gives orders, the thread that plays carries them out; neither locks, and the
// second never waits, allocates or frees.
class Mixer {
public:
    static constexpr int MaxVoices = 1024;  // that sound, fade or wait for their start
    static constexpr int MaxGroups = 128;
    static constexpr int MaxCallbacks = 8;

    Mixer();

    // On the main thread.
    VoiceId Start(std::shared_ptr<SoundFrames> sound, VoiceStart start, const VoiceSettings& settings);
    void Change(VoiceId voice, const VoiceSettings& settings);
    void Stop(VoiceId voice);
    void SetGroupGain(int group, float gain);
    // Hands the orders over, all in one: what a frame starts together is heard together.
    void Submit();
    // Lets the streams decode ahead.
    void PrepareSounds();
    // Takes back the voices that are over, and lets go of their sounds.
    void Collect();
    int VoiceCount() const { return int(m_Lent.size()); }
    // Only while no thread plays: no voices, no time played. Callbacks stay.
    void Reset();

    void AddCallback(const AudioCallback& callback);
    // Waits for a running call to end.
    void RemoveCallback(const AudioCallback& callback);
    bool HasCallbacks() const;

    // On the thread that plays.
    void Mix(std::span<float> stereo);
    // Moves on as Mix does, without working out the sound.
    void Skip(int frames);

    // On any thread.
    int64_t FramesPlayed() const { return m_FramesPlayed.load(std::memory_order_acquire); }

private:
    struct Order {
        enum class EKind { Start, Change, Stop, GroupGain } kind = EKind::Stop;
        int slot = 0;
        VoiceStart start = {};
        VoiceSettings settings = {};  // for GroupGain: the group, and its gain as the volume
    };
    struct Loan {
        std::shared_ptr<SoundFrames> sound;  // keeps it alive while the other thread reads it
        unsigned use = 0;
        bool isStopped = false;
    };

    bool IsLent(VoiceId voice) const { return voice.slot >= 0 && m_Loans[voice.slot].use == voice.use; }
    void CarryOut(const Order& order);
    void PlayVoices(int frames, MixSums* sums);
    void MixBuffer(std::span<float> stereo);
    void RunCallbacks(std::span<float> stereo);

    // The main thread's.
    std::array<Loan, MaxVoices> m_Loans;
    std::vector<int> m_Free, m_Lent;
    std::vector<Order> m_Unsent;

    // Shared.
    RingQueue<Order> m_Orders{4 * MaxVoices};
    RingQueue<int> m_Returned{MaxVoices};
    std::array<std::atomic<const AudioCallback*>, MaxCallbacks> m_Callbacks{};
    std::atomic<unsigned> m_CallbackTurn = 0;  // odd while the callbacks run
    std::atomic<int64_t> m_FramesPlayed = 0;

    // The playing thread's.
    std::array<MixerVoice, MaxVoices> m_Voices;
    std::vector<int> m_Playing;
    std::array<float, MaxGroups> m_GroupGains;
    SoftLimiter m_Limiter;
};
