/*
 * Holds the concert's play, tempo and composer buttons. They act through PerformanceManager, which
 * keeps the playing state, and the play button redraws itself from its onPlayingChanged event. The
 * composer button first leaves the concert, then loads the song in one of three ways, for a
 * practice run, a player's own song or a pack, and opens the sequencer.
 */
#include "game/concert/stage/performance_buttons.h"

#include "engine/drawing/sprite.h"
#include "game/analytics/analytics_manager.h"
#include "game/concert/stage/performance_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/library/songs/sequencer_import_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(PerformancePlayButton, Component, iconPlay, iconPause, OnClick)
COMPONENT(PerformanceTempoButton, TempoButton)
COMPONENT(PerformanceExportSong, Component, OnClick)

namespace {
PerformanceManager& Concert() { return *PerformanceManager::Instance(); }
GameController& Game() { return *GameController::Instance(); }
SequencerManager& Song() { return *SequencerManager::Instance(); }

void ExportPack() {
    const int id = Game().currentSongPackID;
    const SongDataManager& packs = *SongDataManager::Instance();
    // A new custom pack carries its own difficulty; for the others it is the one chosen on the
    // map.
    const ESongDifficulty difficulty = Game().isNewCustomSongPack ? packs.GetSongPackDifficulty(id) : Game().mapSongDifficulty;
    // The name gets the difficulty in brackets, as in "Name [Difficulty]".
    Song().SetImportedSongName(Join(packs.GetSongPackName(id), " [", Enum::Name(difficulty), "]"));
    // These packs are handed over to the import manager by id; the custom ones below set the
    // song's fields and open the sequencer directly.
    if (!Game().isNewCustomSongPack) return SequencerImportSongManager::Instance()->OnImportSong(id);
    Song().isCustomSongPack = true;
    Song().customSongPackId = id;
    GUIController::Instance()->Sequencer();
}

// Another player's song is opened as a copy, so it can't take the place of an own one of its name.
void ExportMySong() {
    if (Game().isCurrentMySongShared) {
        Song().SetLoadingSharedSong(Game().currentMySondID, Game().currentMySongName);
    } else {
        SaveManager::Instance()->SetMySequencerSong(Game().currentMySongName);
    }
    GUIController::Instance()->Sequencer();
}
}  // namespace

// ---- Play

void PerformancePlayButton::OnStart() {
    Concert().onPlayingChanged.Add(this, &PerformancePlayButton::Show);
    // The event tells only of changes, so the state at the start has to be fetched once.
    Show(Concert().IsCurrentlyPlaying());
}

void PerformancePlayButton::OnClick() {
    if (Concert().IsExitScreen()) return;
    Concert().CountSongPackPlay();
    // Must come before MusicPlay, which flips the state: a press while playing is reported as a
    // pause.
    Concert().Report(Concert().IsCurrentlyPlaying() ? &ConcertEvents::SendPerformancePauseButtonEvent
                                                    : &ConcertEvents::SendPerformancePlayButtonEvent);
    Concert().MusicPlay();
    Concert().OnHideTempoSlider();
}

void PerformancePlayButton::Show(bool isPlaying) {
    // The icon shows what a press would do, not what is going on.
    Get<PaperButton>()->SetIcon(isPlaying ? iconPause : iconPlay);
    Get<PaperButton>()->SetButtonStyle(isPlaying ? EGuiButtonType::Yes : EGuiButtonType::Action);
}

// ---- Tempo

void PerformanceTempoButton::ReportOpening() {
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Concert, EButtonType::PerformanceTempo);
}

// Goes through the manager, which also tells the progress and the tracks; setting the sequencer
// alone would leave them out.
void PerformanceTempoButton::RefreshTempo(float tempo) { Concert().SetTempo(tempo); }

// ---- To the composer

void PerformanceExportSong::Refresh() {
    const bool isPack = !SongDataManager::IsCurrentlyPracticeMode() && !SongDataManager::IsCurrentlyMySongPack();
    // Practice runs and own songs can always be taken along. A pack needs this very difficulty and
    // mode completed.
    Owner().SetActive(!isPack || SongDataManager::Instance()->IsSongCompleted(Game().currentSongPackID, Game().mapSongDifficulty,
                                                                              Game().mapSongMode));
}

void PerformanceExportSong::OnClick() {
    // False if the concert is already being left, by this button or by the exit, so only one scene
    // change starts.
    if (!Concert().Leave()) return;
    Concert().CountSongPackPlay();
    Concert().Report(&ConcertEvents::SendPerformanceSequencerButtonEvent);
    // Comes before the branches, since they mark how the new song is to be loaded.
    Song().ResetSongLoadTypes();
    if (SongDataManager::IsCurrentlyPracticeMode()) {
        // Without a practice song nothing is imported, but the sequencer opens all the same.
        if (const SequencerSong* run = PracticeModeManager::Instance()->PracticeSong()) Song().ImportPracticeData(*run);
        GUIController::Instance()->Sequencer();
    } else if (SongDataManager::IsCurrentlyMySongPack()) {
        ExportMySong();
    } else {
        ExportPack();
    }
}
