#pragma once

#include "engine/objects/component.h"
#include "game/types/instrument_type.h"
#include "game/types/music_types.h"

class BeatAnimationController;
class SequencerTrackAudioController;

// A musician on a stage, a map or in a pop-up, dressed by the NpcAccessories on its object. It only breathes unless it is given
// a track: then it plays that, and strikes with each of its notes.
class Musician : public Component {
public:
    Ref<Object> parentPlayEffect;  // where its notes rise; may be none

    Musician() { SetOn(false); }

    static Musician& CreateOnMap(std::string_view instrumentId, Object& place);
    void SetCharacterValues(std::string_view instrumentId);  // dressed for the current world
    void SetCharacterValues(std::string_view instrumentId, EWorldType world);
    EInstrumentType InstrumentType() const { return m_InstrumentType; }
    BeatAnimationController& BeatAnimation() const;

    // ---- With a track, which its owner keeps alive
    void SetAudioController(SequencerTrackAudioController& audioController);
    void TrackPlay();  // from where the screen's clock stands
    void TrackPause();
    void TrackStop(float fadeOutDuration);
    void UpdateMuted();  // sends it to sleep, or wakes it; its track keeps time in silence
    bool IsMuted() const { return m_IsMuted; }

protected:
    void OnFrame() override;

private:
    void ShowPlaying(bool isPlaying);

    SequencerTrackAudioController* m_AudioController = nullptr;
    EInstrumentType m_InstrumentType = EInstrumentType::Max;
    float m_DefaultVolume = 1;
    bool m_IsMuted = false;
};
