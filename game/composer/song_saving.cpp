// How the SequencerScreenMain keeps its song.

#include "game/analytics/analytics_manager.h"
#include "game/composer/desk_draft.h"
#include "game/composer/editor/sequencer_screen_track_editor.h"
#include "game/composer/pop_ups/sequencer_save_song_pop_up.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/save/waiting_saves.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/song_stores.h"

namespace {
constexpr float DraftSeconds = 2;  // between two drafts of a song that is being edited

UserSongManager& Library() { return *UserSongManager::Instance(); }
}  // namespace

// ---- The draft

bool SequencerScreenMain::TakeUpDraft() {
    SequencerManager& song = *SequencerManager::Instance();
    const auto draft = DeskDraft::Find();
    if (!draft || !song.IsMySong()) return false;
    const std::string wanted = SaveManager::Instance()->MySequencerSong(), wantedId = Library().GetMySongId(wanted);
    if (wantedId != draft->songId || (wantedId.empty() && wanted != draft->songName)) return false;
    song.LoadFromData(&draft->song, EUnplayable::Keep);
    song.SetSongLength(std::clamp(draft->shownBars, 1, song.SongLength()));  // notes beyond it wait, as before
    song.markedScale = draft->markedScale;
    song.mySongToLoad = wanted;
    m_SongBefore = draft->songId.empty() ? draft->songBefore : wanted;  // under the name that it bears by now
    m_IsSongSaved = false;
    return true;
}

void SequencerScreenMain::BeginSaving() {
    const SequencerManager& song = *SequencerManager::Instance();
    m_Name = song.GetCurrentAutoSaveSongName();
    if (m_Name.empty()) m_Name = song.GetTemplateSongName();
    m_StoredId = song.IsMySong() ? Library().GetMySongId(m_Name) : "";
    if (m_IsSongSaved) m_SongBefore = SaveManager::Instance()->MySequencerSong();
    m_IsDesk = !GameController::Instance()->IsStudyTaskActive();
    m_Turn = WaitingSaves::Turn();
    // A reconnection may end the scene without asking.
    SceneLauncher::OnStartLoading().Add(this, [this] { OnPausedAction(); });
}

void SequencerScreenMain::SetSongChanged() {
    m_IsSongSaved = false;
    m_IsDraftDue = true;
}

void SequencerScreenMain::KeepDraftIfDue() {
    m_SecondsToDraft -= Time::UnscaledDelta();
    if (m_IsDraftDue && m_SecondsToDraft <= 0) KeepDraft(false);
}

void SequencerScreenMain::KeepDraft(bool isPutAway) {
    // A change of scale that is under way comes with the next draft.
    const bool hasChanged = std::exchange(m_IsDraftDue, SequencerManager::Instance()->IsTransposingTracks());
    m_SecondsToDraft = DraftSeconds;
    if (m_IsSongSaved || m_Turn != WaitingSaves::Turn()) return;
    if (GameController::Instance()->IsStudyTaskActive()) {
        const RaisedFlag unhurried(SaveStore::IsUnhurried());  // the record needn't follow each note
        return SongStores::Get().keepCollaboration();
    }
    if (!m_IsDesk) return;
    // Another device's song of its name may have cost it that.
    if (const UserSongData* stored = Library().GetMySongDataWithId(m_StoredId)) m_Name = stored->songName;
    if (isPutAway && IsUnnamed()) {
        // What is stored stays as it is: another device may have gone on with it, or brought a draft that is on the desk now.
        const bool isStored = !hasChanged && !m_StoredId.empty() && SaveManager::Instance()->NewSequencerSong().empty();
        if (!isStored) StoreUnnamed();
        return;
    }
    const SequencerManager& song = *SequencerManager::Instance();
    DeskDraft{m_StoredId, m_Name, m_SongBefore, song.markedScale, song.Song()}.Keep();
}

void SequencerScreenMain::OnPausedAction() {
    SequencerScreenTrackEditor::Instance()->ReleaseNoteBlockTouches();
    KeepDraft(true);
}

// A song that the child has stored itself stays as it is. One that is published does so, too.
bool SequencerScreenMain::IsUnnamed() const {
    const bool isPractice = SequencerManager::Instance()->IsPracticeSong();
    return !isPractice && DeskDraft::IsUnnamed(m_StoredId) && !Library().IsMySongPublishedWithId(m_StoredId);
}

// Another device may have brought a song of its name meanwhile.
void SequencerScreenMain::StoreUnnamed() {
    const SequencerManager& song = *SequencerManager::Instance();
    const bool isNameFree = !Library().IsExistsMySong(m_Name) || Library().GetMySongId(m_Name) == m_StoredId;
    Store(isNameFree ? m_Name : SongSource::GetTemplateSongName(m_Name), song.Song());
    SaveManager::Instance()->SetUnnamedSequencerSong(m_StoredId);
    m_IsSongSaved = song.Song() == song.SongToItsEnd();  // only the child cuts a song, so leaving asks
}

// What is unsaved now is so by the child's choice.
void SequencerScreenMain::LeaveDesk() {
    if (!std::exchange(m_IsDesk, false)) return;
    DeskDraft::Drop();
    SaveManager::Instance()->SetMySequencerSong(m_SongBefore);
}

// ---- The library

void SequencerScreenMain::OnSaveSong() {
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, EButtonType::SaveSong);
    StopPlaying();
    SequencerSaveSongPopUp::Instance()->ShowPopUp(false);
}

void SequencerScreenMain::OnSaveBeforeExit() { SequencerSaveSongPopUp::Instance()->ShowPopUp(true); }

void SequencerScreenMain::SaveToLibrary(const std::string& songName) {
    Store(songName, SequencerManager::Instance()->SongToItsEnd());
}

void SequencerScreenMain::Store(const std::string& songName, const SequencerSong& song) {
    SongPreviewManager::Instance()->RemoveMySongWithName(songName);
    DeskDraft::NoteStored(m_StoredId);
    if (IsUnnamed() && songName != m_Name) Library().RemoveMySongWithId(m_StoredId);
    if (m_IsSongSaved && Library().GetMySongId(songName) == m_StoredId) {
        Library().UpdateMySong(songName, song);
    } else {
        Library().ReplaceMySong(songName, song);
    }
    m_Name = m_SongBefore = SequencerManager::Instance()->mySongToLoad = songName;
    m_StoredId = Library().GetMySongId(songName);
    m_IsSongSaved = true;
    if (!m_IsDesk) return;  // of a task: another song lies there
    DeskDraft::Drop();
    SaveManager::Instance()->SetUnnamedSequencerSong("");
    SaveManager::Instance()->SetMySequencerSong(songName);
}
