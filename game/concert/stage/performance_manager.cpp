/*
 * Runs the concert: sets up song, stage and band, drives playback, changes the player's instrument
 * and handles the way out. The scene's arrival row calls SetUp and then StartPerformance, which
 * needs the tracks and musicians that SetUp made. MusicPlay and MusicStop drive the progress clock
 * and the musicians, and both end up in SetPlaying, which keeps lights, decor, soloist and
 * listeners in step. Everything that leaves the scene passes through Leave, which lets only the
 * first caller on.
 */
#include "game/concert/stage/performance_manager.h"

#include "engine/objects/fault_guard.h"
#include "game/analytics/analytics_manager.h"
#include "game/concert/band/musician.h"
#include "game/concert/band/npc_stage.h"
#include "game/concert/band/solo_stage.h"
#include "game/concert/band/stage_group.h"
#include "game/concert/stage/concert_instrument_top_panel.h"
#include "game/concert/stage/performance_buttons.h"
#include "game/concert/stage/performance_info_bubble_manager.h"
#include "game/concert/stage/performance_intro.h"
#include "game/concert/stage/performance_play_progress.h"
#include "game/concert/stage/stage_decor.h"
#include "game/concert/stage/stage_slot_light.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/loading_time_utils.h"
#include "game/core/scenes/scene_arrival.h"
#include "game/keyboards/button_piano_keyboard.h"
#include "game/keyboards/keyboards.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/profile/profile_manager.h"
#include "game/progression/statistics/user_analytics_concert_manager.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/types/instrument_type.h"

COMPONENT(PerformanceManager, Component, decor, stageGroups, podium, stageSlots, solo, positionLeadInstrument, buttonObjects,
          intro, OnButtonStop, OnButtonInfo, OnButtonExit)

namespace {
constexpr float ExitFadeSeconds = 0.5f;

PerformancePlayProgress& PlayProgress() { return *PerformancePlayProgress::Instance(); }

Routine Prepare() {
    PerformanceManager::Instance()->SetUp();
    co_return;
}

Routine Arrive() {
    PerformanceManager::Instance()->StartPerformance();
    co_return;
}

// Prepare builds the stage and Arrive starts the music; both are routines that finish at once.
const SceneArrivalRow concert({.scene = ESceneType::Concert, .prepare = Prepare, .arrive = Arrive});
}  // namespace

// ---- Setting up

void PerformanceManager::SetUp() {
    // Kept as a copy, because the intro's GoToMap changes the controller's mode while the exit
    // must still be reported under the old one.
    m_PerformanceMode = GameController::Instance()->performanceMode;
    m_Song = StageSong::CreateTracks();
    PlayProgress().Init(m_Song.gridSlotCount, m_Song.barGridSlotCount);
    PerformanceTempoButton::Instance()->RefreshSliderValue();
    // Has to come before the musicians and the lights, which take their look from the decor.
    decor->Init();
    CreateNpc();
    for (const Ref<StageSlotLight>& light : stageSlots) light->Init(decor->Look().lamps);

    if (m_PerformanceMode == EPerformanceMode::Intro) {
        for (const Ref<Object>& button : buttonObjects) button->SetActive(false);
        // The intro ends here: musicians can't be tapped, and the player gets no keyboard.
        return intro->SetUp();
    }
    if (const auto statistics = UserAnalyticsConcertManager::Instance()) statistics->IncreaseConcertVisited();
    solo->PlaceAt(*positionLeadInstrument, true);
    for (const Ref<NpcStage>& musician : m_NpcScripts) musician->EnableInteraction(true);
    // The bubble tells of tapping a musician, so without a band it stays out.
    if (!m_NpcScripts.empty()) PerformanceInfoBubbleManager::Instance()->Activate();
    PerformanceExportSong::Instance()->Refresh();
    // Every ordinary concert starts with the upright piano as the player's instrument.
    ChangeVirtualPianoInstrument(InstrumentManager::GetInstrumentId(EInstrumentType::Piano_Upright));
    if (Tuner::Instance()->enableConcertPianoAndroid) ButtonPianoKeyboard::Instance()->Show(true);
}

// A song may have more tracks than the largest stage has podiums. The drums come last, and a band needs them most.
void PerformanceManager::CreateNpc() {
    // Each turn drops the track just before the first drum. With three stage groups, the tracks A,
    // B, C, drum become A, B, drum. If there is no drum, or the first track is already one, the
    // last track goes.
    while (m_Song.tracks.size() > stageGroups.size()) {
        const auto firstDrum = std::ranges::find_if(m_Song.tracks, [](const StageTrack& track) {
            return InstrumentManager::IsDrumInstrument(track.audioController.InstrumentName());
        });
        m_Song.tracks.erase(std::prev(firstDrum == m_Song.tracks.begin() ? m_Song.tracks.end() : firstDrum));
    }
    // Without tracks, the size minus one below would wrap round to a huge index.
    if (m_Song.tracks.empty()) return;
    std::vector<std::string> instruments;
    for (const StageTrack& track : m_Song.tracks) instruments.push_back(track.audioController.InstrumentName());

    // The groups are ordered by size, starting with one podium: three instruments take
    // stageGroups[2].
    const std::vector<Object*> places = stageGroups.at(instruments.size() - 1)->PlacesOf(instruments);
    for (size_t index = 0; StageTrack & track : m_Song.tracks) {
        InstrumentManager::Instance()->EnableAudioSources(instruments[index], true);
        // The index moves on only here, after the instrument's name has been used, so name and
        // place belong to the same track.
        NpcStage& musician = *Instantiate(*podium, {places[index++]}).Get<NpcStage>();
        musician.Init(track.audioController, decor->Look().podium);
        m_NpcScripts.emplace_back(&musician);
    }
}

void PerformanceManager::StartPerformance() {
    if (Tuner::Instance()->outputScenePreloadDuration) LoadingTimeUtils::OutputLoadingTime("PERFORMANCE PRELOAD");
    // MusicPlay toggles, so calling it on a playing band would pause it.
    if (!m_CurrentlyPlaying) MusicPlay();
    // Comes after the music has started, as the intro's wait follows the song's progress.
    if (m_PerformanceMode == EPerformanceMode::Intro) intro->Run();
}

// ---- The music

void PerformanceManager::MusicPlay() {
    // A toggle: callers that want a certain state must check the present one first. Pausing halts
    // the clock and the tracks before the stage is told; starting goes the other way, with the
    // stage first.
    if (m_CurrentlyPlaying) {
        PlayProgress().Pause();
        for (const Ref<NpcStage>& npc : m_NpcScripts) npc->musician->TrackPause();
        return SetPlaying(false);
    }
    SetPlaying(true);
    PlayProgress().Play();
    for (const Ref<NpcStage>& npc : m_NpcScripts) npc->musician->TrackPlay();
}

// The fade applies to the musicians' tracks; the clock and the stage change at once.
void PerformanceManager::MusicStop(float fadeOutDuration) {
    PlayProgress().Stop();
    for (const Ref<NpcStage>& npc : m_NpcScripts) npc->musician->TrackStop(fadeOutDuration);
    SetPlaying(false);
}

void PerformanceManager::SetPlaying(bool isPlaying) {
    m_CurrentlyPlaying = isPlaying;
    for (const Ref<StageSlotLight>& light : stageSlots) light->SetPlaying(isPlaying);
    decor->SetPlaying(isPlaying);
    solo->SetMusic(isPlaying);
    // Raised last, when the flag and the stage already have the new state.
    onPlayingChanged.Raise(isPlaying);
}

void PerformanceManager::SetTempo(float tempo) {
    // The sequencer takes the value first, because the progress and the tracks are only told that
    // it has changed.
    SequencerManager::Instance()->SetTempo(tempo);
    PlayProgress().OnTempoChange();
    for (StageTrack& track : m_Song.tracks) track.audioController.OnTempoChange();
}

// ---- The player's instrument

void PerformanceManager::ChangeVirtualPianoInstrument(const std::string& instrumentName) {
    InstrumentManager& instruments = *InstrumentManager::Instance();
    // There may be no keyboard to put away, and then nothing is switched off.
    if (VirtualInstrumentManager* before = ActiveKeyboard()) {
        before->Deactivate();
        // A musician may play the same instrument. Its sources must stay on then, or the band
        // would lose that part.
        if (!IsBandInstrument(before->InstrumentName())) instruments.EnableAudioSources(before->InstrumentName(), false);
    }
    GameController::Instance()->currentPuzzleInstrument = instrumentName;
    // Enabled after the old one is switched off, so choosing the same instrument again leaves it
    // on.
    instruments.EnableAudioSources(instrumentName, true);
    if (InstrumentManager::IsDrumInstrument(instrumentName)) {
        ConcertDrumKeyboardManager::Instance()->Activate(instrumentName);
    } else {
        ConcertPianoKeyboardManager::Instance()->Activate(instrumentName);
    }
    VirtualInstrumentTopPanel::Instance()->Get<ConcertInstrumentTopPanel>()->RefreshContent(instrumentName);
}

bool PerformanceManager::IsBandInstrument(std::string_view instrument) const {
    // Looks through the tracks left after CreateNpc, so an instrument whose only track was dropped
    // doesn't count as the band's.
    return std::ranges::any_of(m_Song.tracks,
                               [&](const StageTrack& track) { return track.audioController.InstrumentName() == instrument; });
}

// ---- Buttons

void PerformanceManager::OnButtonStop() {
    OnHideTempoSlider();
    MusicStop();
    // After leaving, a press still stops the music but is neither counted nor reported.
    if (m_IsExitScreen) return;
    CountSongPackPlay();
    Report(&ConcertEvents::SendPerformanceStopButtonEvent);
}

void PerformanceManager::OnButtonInfo() {
    if (m_IsExitScreen) return;
    Report(&ConcertEvents::SendPerformanceInfoButtonEvent);
    OnHideTempoSlider();
    PuzzleSongInfoPopUp::Instance()->RefreshContentOnSceneLoad();
    PuzzleSongInfoPopUp::Instance()->ShowPopUp(false);
}

void PerformanceManager::OnButtonExit() {
    // Leave has to come first, so that a double press can't start two scene changes.
    if (!Leave()) return;
    if (m_PerformanceMode == EPerformanceMode::Intro) {
        intro->GoToMap();
    } else {
        GUIController::Instance()->Hub();
    }
    if (!SongDataManager::IsCurrentlyPracticeMode()) Report(&ConcertEvents::SendPerformanceExitButtonEvent);
}

void PerformanceManager::OnHideTempoSlider() { PerformanceTempoButton::Instance()->Hide(); }

bool PerformanceManager::Leave() {
    // The first call sets the flag and gets true; later ones get false, whichever button they come
    // from.
    if (std::exchange(m_IsExitScreen, true)) return false;
    // The flag is set by now, so an error that escaped here would block each later try to leave.
    // The guard lets the caller go on to change the scene.
    FaultGuard::Run(this, [this] {  // the way out stays open
        MusicStop(ExitFadeSeconds);
        // MusicStop reaches only the band's tracks; this also takes in what the player has
        // sounding.
        InstrumentManager::Instance()->FadeOutAllInstruments(ExitFadeSeconds);
    });
    return true;
}

// Callers name just the event's method; the mode it needs is added here.
void PerformanceManager::Report(StageEvent event) const { std::invoke(event, *AnalyticsManager::Instance(), m_PerformanceMode); }

void PerformanceManager::CountSongPackPlay() const {
    // Own songs and practice runs aren't packs, so the current pack's count must not rise for
    // them. Callers needn't check this themselves.
    if (SongDataManager::IsCurrentlyMySongPack() || SongDataManager::IsCurrentlyPracticeMode()) return;
    ProfileManager::Instance()->IncrementSongPack(GameController::Instance()->currentSongPackID);
}
