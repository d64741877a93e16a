/*
 * Mixes the voices by orders that the game queues, so that neither side touches the other's data.
 * Start lends a slot and Submit sends the orders; PlayVoices carries them out, plays, and returns
 * the slots of voices that are over; Collect frees these and lets go of their sounds. Loans, free
 * slots and unsent orders belong to the game's side, voices, group gains and limiter to the side
 * that mixes. Two queues and a few atomics join them.
 */
#include "engine/sound/mixing/mixer.h"

#include <algorithm>
#include <thread>

#include "engine/data/log.h"
#include "engine/sound/audio_callback.h"
#include "engine/sound/mixing/sound_frames.h"

Mixer::Mixer() {
    for (int slot = MaxVoices - 1; slot >= 0; --slot) m_Free.push_back(slot);
    // Room for every slot, so that the audio thread never has to allocate when a voice starts.
    m_Playing.reserve(MaxVoices);
    m_GroupGains.fill(1);
}

VoiceId Mixer::Start(std::shared_ptr<SoundFrames> sound, VoiceStart start, const VoiceSettings& settings) {
    if (m_Free.empty()) return {};
    const int slot = m_Free.back();
    m_Free.pop_back();
    m_Lent.push_back(slot);
    if (m_Free.empty()) Log::Warning("too many sounds at once: further ones stay silent");

    Loan& loan = m_Loans[slot];
    // The order carries a bare pointer. The loan owns the sound until Collect, when no voice uses
    // it any more.
    start.sound = sound.get();
    loan.sound = std::move(sound);
    loan.isStopped = false;
    m_Unsent.push_back({Order::EKind::Start, slot, start, settings});
    return {slot, loan.use};
}

void Mixer::Change(VoiceId voice, const VoiceSettings& settings) {
    if (IsLent(voice)) m_Unsent.push_back({.kind = Order::EKind::Change, .slot = voice.slot, .settings = settings});
}

void Mixer::Stop(VoiceId voice) {
    if (!IsLent(voice)) return;
    // The slot isn't free yet: the voice has to end and come back through m_Returned first.
    m_Loans[voice.slot].isStopped = true;
    m_Unsent.push_back({.kind = Order::EKind::Stop, .slot = voice.slot});
}

void Mixer::SetGroupGain(int group, float gain) {
    m_Unsent.push_back({.kind = Order::EKind::GroupGain, .settings = {.volume = gain, .group = group}});
}

// What the queue has no room for stays here in its order, for the next Submit.
void Mixer::Submit() { m_Unsent.erase(m_Unsent.begin(), m_Unsent.begin() + m_Orders.Push(m_Unsent)); }

void Mixer::PrepareSounds() {
    for (int slot : m_Lent) {
        if (!m_Loans[slot].isStopped) m_Loans[slot].sound->Prepare();
    }
}

void Mixer::Collect() {
    m_Returned.PopAll([this](int slot) {
        m_Loans[slot].sound.reset();
        // A VoiceId from the loan that ended now has an outdated number, and can't be taken for
        // the slot's next voice.
        ++m_Loans[slot].use;
        std::erase(m_Lent, slot);
        m_Free.push_back(slot);
    });
}

// Needs the device closed, as Skip does here what the audio thread does otherwise. It repeats
// until each voice has ended and its slot has come back.
void Mixer::Reset() {
    for (int slot : m_Lent) Stop({slot, m_Loans[slot].use});
    do {  // at least once, for orders that were sent and not yet taken
        Submit();
        Skip(AudioBufferFrames);
        Collect();
    } while (!m_Lent.empty() || !m_Unsent.empty());
    m_GroupGains.fill(1);
    m_Limiter = {};
    m_FramesPlayed = 0;
}

void Mixer::AddCallback(const AudioCallback& callback) {
    const auto free = std::ranges::find(m_Callbacks, nullptr, [](auto& place) { return place.load(); });
    if (free == m_Callbacks.end()) return Log::Fault("more than ", MaxCallbacks, " audio callbacks");
    free->store(&callback);
}

void Mixer::RemoveCallback(const AudioCallback& callback) {
    for (auto& place : m_Callbacks) {
        if (place == &callback) place = nullptr;
    }
    // The turn is odd while callbacks run. At 7 this waits for the change to 8, after which the
    // callback may be destroyed; at 8 it returns at once, and a later run finds the place empty. A
    // callback that removed itself would wait for its own end.
    const unsigned turn = m_CallbackTurn;
    while (turn % 2 == 1 && m_CallbackTurn == turn) std::this_thread::yield();
}

bool Mixer::HasCallbacks() const {
    return std::ranges::any_of(m_Callbacks, [](auto& place) { return place.load() != nullptr; });
}

void Mixer::Mix(std::span<float> stereo) {
    while (!stereo.empty()) {
        // A request for 600 frames is mixed as 256, 256 and 88.
        const size_t size = std::min<size_t>(stereo.size(), AudioBufferFrames * AudioChannels);
        MixBuffer(stereo.first(size));
        stereo = stereo.subspan(size);
    }
}

void Mixer::Skip(int frames) {
    // Without sums nothing is mixed, but orders are carried out and voices move on.
    PlayVoices(frames, nullptr);
    m_FramesPlayed += frames;
}

void Mixer::MixBuffer(std::span<float> stereo) {
    const int frames = int(stereo.size()) / AudioChannels;
    MixSums sums{};
    PlayVoices(frames, &sums);
    for (int i = 0; i < frames; ++i) {
        stereo[2 * i] = sums.middle[i] + sums.left[i];
        stereo[2 * i + 1] = sums.middle[i] + sums.right[i];
    }
    m_Limiter.Apply(stereo);
    RunCallbacks(stereo);
    // Counted last, so that voices and callbacks see the number of this buffer's first frame.
    m_FramesPlayed += frames;
}

void Mixer::PlayVoices(int frames, MixSums* sums) {
    m_Orders.PopAll([this](const Order& order) { CarryOut(order); });
    const int64_t first = FramesPlayed();
    for (int slot : m_Playing) m_Voices[slot].Play(first, frames, m_GroupGains[m_Voices[slot].Group()], sums);
    // A voice leaves the list only once its slot is in the queue. If that is full, it tries again
    // with the next buffer.
    std::erase_if(m_Playing, [this](int slot) { return m_Voices[slot].IsOver() && m_Returned.Push({&slot, 1}); });
}

void Mixer::CarryOut(const Order& order) {
    MixerVoice& voice = m_Voices[order.slot];
    switch (order.kind) {
        case Order::EKind::Start:
            voice.Start(order.start, order.settings);
            m_Playing.push_back(order.slot);
            break;
        case Order::EKind::Change: voice.Change(order.settings); break;
        case Order::EKind::Stop: voice.Stop(); break;
        case Order::EKind::GroupGain: m_GroupGains[order.settings.group] = order.settings.volume; break;
    }
}

void Mixer::RunCallbacks(std::span<float> stereo) {
    const auto run = [&](EAudioStage stage) {
        for (auto& place : m_Callbacks) {
            // Read once, since RemoveCallback may empty the place between the check and the call.
            const AudioCallback* callback = place;
            if (callback && callback->Stage() == stage) (*callback)({stereo, AudioChannels, double(FramesPlayed()) / AudioRate});
        }
    };
    ++m_CallbackTurn;
    run(EAudioStage::Add);
    // Callbacks that add come after the limiter and may pass full scale: 0.9 and 0.3 make 1.2,
    // which is cut to 1. Those that listen get the result.
    for (float& value : stereo) value = std::clamp(value, -1.f, 1.f);
    run(EAudioStage::Listen);
    ++m_CallbackTurn;
}
