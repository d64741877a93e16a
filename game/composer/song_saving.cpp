// How the SequencerScreenMain keeps its song.

#include "game/analytics/analytics_manager.h"
#include "game/composer/editor/sequencer_screen_track_editor.h"
#include "game/composer/pop_ups/sequencer_save_song_pop_up.h"
#include "game/composer/pop_ups/sequencer_settings_pop_up.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"

void SequencerScreenMain::BeginSaving() {
    const SequencerManager& song = *SequencerManager::Instance();
    m_AutoSaveName = song.GetCurrentAutoSaveSongName();
    if (m_AutoSaveName.empty()) m_AutoSaveName = song.GetTemplateSongName();
    m_StoredId = song.IsMySong() ? UserSongManager::Instance()->GetMySongId(m_AutoSaveName) : "";
    m_IsAutoSaved = !GameController::Instance()->IsStudyTaskActive();
    // A reconnection may end the scene without asking.
    SceneLauncher::OnStartLoading().Add(this, [this] { OnPausedAction(); });
}

void SequencerScreenMain::OnSaveSong() {
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, EButtonType::SaveSong);
    StopPlaying();
    SequencerSaveSongPopUp::Instance()->ShowPopUp(false);
}

void SequencerScreenMain::OnSaveBeforeExit() { SequencerSaveSongPopUp::Instance()->ShowPopUp(true); }

void SequencerScreenMain::SaveToLibrary(const std::string& songName) {
    SequencerManager& song = *SequencerManager::Instance();
    UserSongManager& library = *UserSongManager::Instance();
    // A length that the player is only passing through costs no notes.
    if (!IsAnyShowing<SequencerSettingsPopUp>()) song.DropNotesBeyondEnd();
    SongPreviewManager::Instance()->RemoveMySongWithName(songName);
    if (m_IsSongSaved && library.GetMySongId(songName) == m_StoredId) {
        library.UpdateMySong(songName, song.Song());
    } else {
        library.ReplaceMySong(songName, song.Song());
    }
    m_AutoSaveName = song.mySongToLoad = songName;
    m_StoredId = library.GetMySongId(songName);
    m_IsSongSaved = true;
    SaveManager::Instance()->SetMySequencerSong(songName);
}

void SequencerScreenMain::OnPausedAction() {
    SequencerScreenTrackEditor::Instance()->ReleaseNoteBlockTouches();
    UserSongManager& library = *UserSongManager::Instance();
    if (m_IsSongSaved || !m_IsAutoSaved) return;
    // A published song stays as it is, and another device may have brought a song of this name meanwhile.
    const bool isOther = library.IsExistsMySong(m_AutoSaveName) && library.GetMySongId(m_AutoSaveName) != m_StoredId;
    const bool isTaken = isOther || library.IsMySongPublishedWithName(m_AutoSaveName);
    SaveToLibrary(isTaken ? SongSource::GetTemplateSongName(m_AutoSaveName) : m_AutoSaveName);
}
