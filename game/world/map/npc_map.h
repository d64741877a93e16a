#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class SequencerTrackAudioController;

// A musician on a map, dressed for its world. It takes no touch, and only breathes unless it is given a track.
class NpcMap : public Component {
public:
    enum class EState { StopTrack, PlayTrack, PauseTrack, MuteTrack };

    bool isLooping = true;  // else it rests when its track has ended

    static NpcMap& Create(std::string_view instrumentId, Object& place);
    EInstrumentType InstrumentType() const { return m_InstrumentType; }
    ENpcInstrument InstrumentNpc() const;

    void SetAudioController(SequencerTrackAudioController* audioController);  // its owner keeps it alive; may be none
    void SwitchState(EState nextState);
    void UpdateMuted();  // mutes it, or brings it back
    bool IsPlaying() const;
    bool IsMuted() const { return m_IsMuted; }

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;

private:
    void SetCharacterValues(EInstrumentType instrumentType);
    void ShowPlaying(bool isPlaying);

    SequencerTrackAudioController* m_AudioController = nullptr;
    Ref<Object> m_Body;
    EInstrumentType m_InstrumentType = EInstrumentType::Max;
    float m_DefaultVolume = 1;
    bool m_IsMuted = false;
};
