#pragma once

#include "engine/objects/component.h"
#include "game/concert/stage/stage_tracks.h"
#include "game/types/core_types.h"

class ConcertEvents;
class NpcStage;
class PerformanceIntro;
class SoloStage;
class StageDecor;
class StageGroup;
class StageSlotLight;

// Conducts the concert: it sets the stage up behind the cover, and starts, pauses and stops all that moves with the music.
class PerformanceManager : public SingletonComponent<PerformanceManager> {
public:
    using StageEvent = void (ConcertEvents::*)(EPerformanceMode);

    Ref<StageDecor> decor;
    std::vector<Ref<StageGroup>> stageGroups;  // one for each size of a band
    Asset<Template> podium;
    std::vector<Ref<StageSlotLight>> stageSlots;
    Ref<SoloStage> solo;
    Ref<Object> positionLeadInstrument;
    std::vector<Ref<Object>> buttonObjects;  // an intro has none of them
    Ref<PerformanceIntro> intro;
    Event<bool> onPlayingChanged;

    // ---- From the scene's launcher
    void SetUp();
    void StartPerformance();

    // ---- The music
    void MusicPlay();  // or pauses it
    void MusicStop(float fadeOutDuration = 0);
    void SetTempo(float tempo);
    bool IsCurrentlyPlaying() const { return m_CurrentlyPlaying; }
    const std::list<StageTrack>& Tracks() const { return m_Song.tracks; }
    const std::vector<Ref<NpcStage>>& Musicians() const { return m_NpcScripts; }  // in the order of the tracks

    void ChangeVirtualPianoInstrument(const std::string& instrumentName);
    bool IsBandInstrument(std::string_view instrument) const;

    // ---- Buttons
    void OnButtonStop();
    void OnButtonInfo();
    void OnButtonExit();
    void OnHideTempoSlider();
    bool Leave();  // false where the scene is being left already
    bool IsExitScreen() const { return m_IsExitScreen; }

    EPerformanceMode PerformanceMode() const { return m_PerformanceMode; }
    void Report(StageEvent event) const;
    void CountSongPackPlay() const;  // in the profile

private:
    void CreateNpc();
    void SetPlaying(bool isPlaying);

    StageSong m_Song;
    std::vector<Ref<NpcStage>> m_NpcScripts;
    EPerformanceMode m_PerformanceMode = EPerformanceMode::Concert;
    bool m_CurrentlyPlaying = false, m_IsExitScreen = false;
};
