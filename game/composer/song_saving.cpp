// How the SequencerScreenMain keeps its song.

#include "game/analytics/analytics_manager.h"
#include "game/composer/editor/sequencer_screen_track_editor.h"
#include "game/composer/pop_ups/sequencer_save_song_pop_up.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/save/waiting_saves.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/songs/stored_songs.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/song_json.h"
#include "game/music/song/song_stores.h"

namespace {
constexpr float DraftSeconds = 2;  // between two versions on the desk, while the song is being edited

SaveManager& Save() { return *SaveManager::Instance(); }
UserSongManager& Library() { return *UserSongManager::Instance(); }
SequencerManager& Song() { return *SequencerManager::Instance(); }
}  // namespace

// ---- What is unsaved

// Whoever opens a song goes on with what is unsaved of it.
void SequencerScreenMain::LoadOwnSong() {
    const UserSongData* unsaved = Unsaved();
    const UserSongData* wanted = Song().IsMySong() ? Library().GetMySongDataWithName(Save().MySequencerSong()) : nullptr;
    if (unsaved && wanted && wanted->uniqueId == unsaved->madeFrom) Save().SetMySequencerSong(unsaved->songName);
    Song().LoadCurrentSong();
}

void SequencerScreenMain::BeginSaving() {
    m_Name = Song().GetCurrentAutoSaveSongName();
    if (m_Name.empty()) m_Name = Song().GetTemplateSongName();
    m_SavedId = Song().IsMySong() ? Library().GetMySongId(m_Name) : "";
    // A reconnection may end the scene without asking.
    SceneLauncher::OnStartLoading().Add(this, [this] {
        SequencerScreenTrackEditor::Instance()->ReleaseNoteBlockTouches();
        PutAway();
    });
    if (!m_IsDesk) return;
    Library().onSongsChanged.Add(this, &SequencerScreenMain::FollowName);
    const bool isOfAnother = m_SavedId == Save().UnnamedSequencerSong();
    Save().SetUnnamedSequencerSong(m_SavedId);
    const UserSongData* unsaved = Unsaved();
    if (!unsaved) return Save().SetUnnamedSequencerSong("");
    // One that was left for another song is a song of its own by now. It is still kept up to date, until the child saves it.
    if (!isOfAnother && !unsaved->madeFrom.empty()) {
        Library().GetMySongDataWithId(m_SavedId)->madeFrom.clear();
        Library().SaveMySongs();
    }

    const auto shownBars = JsonDocument(unsaved->jsonMainData).Root()["songLengthBars"].AsInteger();
    Song().SetSongLength(std::clamp<int>(shownBars.value_or(0), 1, Song().SongLength()));  // notes beyond it wait, as before
    m_SavedId = unsaved->madeFrom;
    m_IsSongSaved = IsWhole();
}

// What a pause has stored is a saved song once the child gives it a name, perhaps on another device.
void SequencerScreenMain::FollowName() {
    const std::string id = m_Turn == WaitingSaves::Turn() && !Saved() ? Save().UnnamedSequencerSong() : "";
    const UserSongData* song = id.empty() ? nullptr : Library().GetMySongDataWithId(id);
    if (!song || song->changes == UserSongData::Unasked) return;
    m_SavedId = id;
    m_IsDraftDue = true;  // or what lies on the desk wouldn't know whose changes it holds
    Save().SetUnnamedSequencerSong("");
}

const UserSongData* SequencerScreenMain::Saved() const {
    return m_SavedId.empty() ? nullptr : Library().GetMySongDataWithId(m_SavedId);
}

// One that is published stays as it is, and so does one that the child has named or saved since, perhaps on another device.
const UserSongData* SequencerScreenMain::Unsaved() const {
    const std::string id = m_IsDesk && m_Turn == WaitingSaves::Turn() ? Save().UnnamedSequencerSong() : "";
    const UserSongData* song = id.empty() ? nullptr : Library().GetMySongDataWithId(id);
    return song && song->changes == UserSongData::Unasked && !Library().IsMySongPublishedWithId(id) ? song : nullptr;
}

// Only the child changes a song that it has saved, and cuts one at its end: leaving asks.
bool SequencerScreenMain::IsWhole() const { return !Saved() && Song().Song() == Song().SongToItsEnd(); }

std::string SequencerScreenMain::StoredName() const {
    const UserSongData* stored = Saved() ? Saved() : Unsaved();
    return stored ? stored->songName : "";
}

std::string SequencerScreenMain::UnsavedName() const {
    if (const UserSongData* unsaved = Unsaved()) return unsaved->songName;
    const std::string name = Name();
    return Library().IsExistsMySong(name) ? SongSource::GetTemplateSongName(name) : name;
}

void SequencerScreenMain::SetSongChanged() {
    m_IsSongSaved = false;
    m_IsDraftDue = true;
}

void SequencerScreenMain::KeepDraftIfDue() {
    m_SecondsToDraft -= Time::UnscaledDelta();
    if (m_IsDraftDue && m_SecondsToDraft <= 0) KeepDraft();
}

void SequencerScreenMain::KeepDraft() {
    // A change of scale that is under way comes with the next draft.
    const bool hasChanged = std::exchange(m_IsDraftDue, Song().IsTransposingTracks());
    m_SecondsToDraft = DraftSeconds;
    if (m_IsSongSaved || m_Turn != WaitingSaves::Turn()) return;
    if (GameController::Instance()->IsStudyTaskActive()) {
        const RaisedFlag unhurried(SaveStore::IsUnhurried());  // the record needn't follow each note
        return SongStores::Get().keepCollaboration();
    }
    if (!m_IsDesk || !hasChanged) return;
    if (Saved() && Saved()->WholeSong() == Song().Song()) return DropChanges();  // each was taken back
    const UserSongData* unsaved = Unsaved();
    if (!unsaved) Save().SetUnnamedSequencerSong("");
    UserSongData draft = Library().MakeMySong(UnsavedName(), Song().Song());
    draft.jsonMainData = SongJson::SettingsText(*Song().MainData());  // with the length that the child has chosen
    draft.madeFrom = m_SavedId;
    // The same once more would only cost the stars that the child has won with it.
    const bool isStored =
        unsaved && unsaved->jsonMainData == draft.jsonMainData && unsaved->jsonTracksData == draft.jsonTracksData;
    Save().SetNewSequencerSong(isStored ? "" : draft.Text());
}

// What was played in practice is no song of the child's before it comes back to it.
void SequencerScreenMain::OnPausedAction() {
    SequencerScreenTrackEditor::Instance()->ReleaseNoteBlockTouches();
    if (Song().IsPracticeSong()) return KeepDraft();
    PutAway();
}

void SequencerScreenMain::PutAway() {
    KeepDraft();
    if (!m_IsDesk) return;
    StoreSongOnDesk();
    Library().ReloadMyNewSongs();
    m_IsSongSaved = m_IsSongSaved || IsWhole();
}

// A song that the child has never saved stays as it was last put away, and so does one that it has chosen on another device.
void SequencerScreenMain::DropChanges() {
    Save().SetNewSequencerSong("");
    const UserSongData *saved = Saved(), *unsaved = Unsaved();
    if (!saved || !unsaved) return;
    Save().SetMySequencerSong(saved->songName);
    if (!unsaved->madeFrom.empty()) Library().RemoveMySongWithId(unsaved->uniqueId);
}

// What is unsaved now is so by the child's choice.
void SequencerScreenMain::LeaveDesk() {
    if (m_IsDesk) DropChanges();
    m_IsDesk = false;
}

// ---- The library

void SequencerScreenMain::OnSaveSong() {
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, EButtonType::SaveSong);
    StopPlaying();
    SequencerSaveSongPopUp::Instance()->ShowPopUp(false);
}

void SequencerScreenMain::OnSaveBeforeExit() { SequencerSaveSongPopUp::Instance()->ShowPopUp(true); }

void SequencerScreenMain::SaveToLibrary(const std::string& songName) {
    const UserSongData* unsaved = Unsaved();
    const std::string unsavedId = unsaved ? unsaved->uniqueId : "";
    // Whoever names a song, or has taken each change back, keeps the stars that were won with it.
    if (unsaved && !Saved() && !Library().IsExistsMySong(songName)) Library().RenameMySongWithId(unsavedId, songName);
    const UserSongData* stored = Library().GetMySongDataWithName(songName);
    const bool isSame = stored && (stored->uniqueId == m_SavedId || stored->uniqueId == unsavedId);
    const bool isUnchanged = isSame && (m_IsSongSaved || stored->WholeSong() == Song().SongToItsEnd());
    SongPreviewManager::Instance()->RemoveMySongWithName(songName);
    if (isUnchanged) {
        Library().UpdateMySong(songName, Song().SongToItsEnd());
    } else {
        Library().ReplaceMySong(songName, Song().SongToItsEnd());
    }
    m_SavedId = Library().GetMySongId(songName);
    m_IsSongSaved = true;
    if (!m_IsDesk) return;  // of a task: another song lies there
    if (!unsavedId.empty() && unsavedId != m_SavedId) Library().RemoveMySongWithId(unsavedId);
    Save().SetNewSequencerSong("");
    Save().SetUnnamedSequencerSong("");
    Save().SetMySequencerSong(songName);
}
