/*
 * Holds the player's songs in one list and writes that list as a whole into the save. Init fills
 * it from the current store and then adds the songs of the old format. Changes find a record by
 * name or id, alter it and end in SaveMySongs, which also raises onSongsChanged. Ids marked as
 * replaced in the SaveManager keep deleted songs from coming back when the store is read again.
 */
#include "game/library/songs/user_song_manager.h"

#include "engine/data/unicode.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/random_code_manager.h"
#include "game/library/songs/stored_songs.h"
#include "game/music/song/song_json.h"
#include "game/music/song/song_source.h"

COMPONENT(UserSongManager, Component)

namespace {
constexpr std::string_view UserSongDivider = "..";

const LoadingStepRow loadSongs({.state = ELoadingState::UserSongs, .start = [] { UserSongManager::Instance()->Init(); }});

// The field to compare is passed as a member pointer, so names and ids share one search. The first
// match answers, and the pointer leads into the vector itself.
UserSongData* Find(std::vector<UserSongData>& songs, std::string UserSongData::*field, std::string_view value) {
    const auto song = std::ranges::find(songs, value, field);
    return song == songs.end() ? nullptr : &*song;
}
}  // namespace

// ---- Reading and writing

void UserSongManager::Init() {
    StoreSongOnDesk();  // where a kill has left it
    // Comes before the old songs: it clears the list, and they choose their names by what is in
    // it.
    LoadMyNewSongs();
    LoadMyOldSongs();
    SaveManager::Instance()->LoadMySequencerSong();
    m_IsReady = true;
}

bool UserSongManager::ReloadMyNewSongs() {
    // SaveMySongs sets m_StoredText to what it wrote, so the player's own changes don't count as
    // news here.
    if (SaveManager::Instance()->GetUserSongDataNew() == m_StoredText) return false;
    LoadMyNewSongs();
    return true;
}

void UserSongManager::LoadMyNewSongs() {
    SaveManager& save = *SaveManager::Instance();
    m_StoredText = save.GetUserSongDataNew();
    m_UserSongs.clear();
    for (const std::string_view piece : SplitSongs(m_StoredText)) {
        if (auto song = UserSongData::FromText(piece)) {
            if (!save.IsUserSongReplaced(song->uniqueId)) m_UserSongs.push_back(std::move(*song));
        } else {
            Log::Warning("own songs: one is unreadable, and is kept aside");
            save.KeepUnreadableUserSong(piece);
        }
    }
    onSongsChanged.Raise();
}

// An earlier version stored name, settings and tracks of each song in a row.
void UserSongManager::LoadMyOldSongs() {
    SaveManager& save = *SaveManager::Instance();
    if (!save.IsTransferOldSongs()) return;
    const std::vector<std::string> texts = Unicode::Split(save.GetUserSongData(), UserSongDivider);
    const size_t countBefore = m_UserSongs.size();
    // Three texts make one song, and an incomplete rest is passed over: of seven texts the songs
    // at 0 and 3 are read, while 6 + 2 is past the end.
    for (size_t first = 0; first + 2 < texts.size(); first += 3) {
        const auto song = SongJson::Read(texts[first + 1], texts[first + 2], EUnplayable::Keep);
        if (!song) continue;
        std::string name = texts[first];
        for (const char* ending : {"_OLD", "OLD_2", "OLD_3"}) {
            // Where Tune is taken it becomes Tune_OLD, then TuneOLD_2, then TuneOLD_3. The last is
            // not tested, so a name may still repeat.
            if (IsExistsMySong(name)) name = texts[first] + ending;
        }
        AddMySongToList(name, *song);
    }
    save.SetTransferOldSongs(false);
    if (m_UserSongs.size() > countBefore) SaveMySongs();
}

void UserSongManager::SaveMySongs() {
    m_StoredText.clear();
    for (const UserSongData& song : m_UserSongs) {
        if (!m_StoredText.empty()) m_StoredText += UserSongDivider;
        m_StoredText += song.Text();
    }
    SaveManager::Instance()->SetUserSongDataNew(m_StoredText);
    onSongsChanged.Raise();
}

// ---- Changes

void UserSongManager::UpdateMySong(std::string_view songName, const SequencerSong& song) {
    if (UserSongData* record = GetMySongDataWithName(songName)) {
        Stamp(*record, song, {});
        // From Unasked, which is -1, this gives 0: the song now counts as saved by the child.
        ++record->changes;
        // Who saves it once more wants it, though another device may have deleted it meanwhile: this is a turn later.
        SaveManager& save = *SaveManager::Instance();
        save.SetUserSongReplaced(record->uniqueId, true), save.SetUserSongReplaced(record->uniqueId, false);
    } else {
        AddMySongToList(songName, song);
    }
    SaveMySongs();
}

void UserSongManager::ReplaceMySong(std::string_view songName, const SequencerSong& song) {
    // A copy, since the record that holds this id is overwritten below.
    const std::string oldId = GetMySongId(songName);
    const bool exists = IsExistsMySong(songName);
    // For a moment two songs bear the name, the new one last. The lookup finds the old one first:
    // with Tune second of three, the fourth is copied over the second and then popped. The name is
    // taken from the new record because songName may view a string in the list, which adding can
    // move.
    AddMySongToList(songName, song);
    if (exists) {
        // In the old one's place, so that the name still leads to it.
        *GetMySongDataWithName(m_UserSongs.back().songName) = m_UserSongs.back();
        m_UserSongs.pop_back();
        SaveManager::Instance()->SetUserSongReplaced(oldId, true);
    }
    SaveMySongs();
}

UserSongData UserSongManager::MakeMySong(std::string_view songName, const SequencerSong& song, std::string_view username) const {
    UserSongData record;
    record.uniqueId = RandomCodeManager::Instance()->GetRandomUserSongId();
    record.songName = songName;
    Stamp(record, song, username);
    record.ResetLikes();
    record.ResetMapLevelCount();
    record.CreateServerPath();
    return record;
}

UserSongData& UserSongManager::AddMySongToList(std::string_view songName, const SequencerSong& song, std::string_view username) {
    return m_UserSongs.emplace_back(MakeMySong(songName, song, username));
}

void UserSongManager::Stamp(UserSongData& record, const SequencerSong& song, std::string_view username) const {
    record.userName = username.empty() ? FindPlayerArtistName() : username;
    if (const auto userId = ServerManager::Instance()->GetUserId()) record.userId = *userId;
    // The two calls after this read the tracks and settings that it sets, so it must precede them.
    record.SaveSong(song);
    record.UpdateSongGenre();
    record.SaveSongInfoScaleType();
}

void UserSongManager::CopySongDataToMyList(const UserSongData& originalData) {
    UserSongData copy;
    // The id is shared with the published song; IsMySongPublishedWithId matches the two by it.
    copy.uniqueId = originalData.uniqueId;
    copy.userName = originalData.userName;
    const std::string& name = originalData.songName;
    copy.songName = IsExistsMySong(name) ? SongSource::GetTemplateSongName(name) : name;
    copy.serverPath = originalData.serverPath;
    // WholeSong and not the base, so that parts this build can't play reach the copy's texts too.
    copy.SaveSong(originalData.WholeSong());
    copy.SetGenre(originalData.Genre());
    copy.SetSongInfoScaleType(originalData.SongInfoScaleType());
    copy.SetLikes(originalData.Likes());
    copy.SetMapLevelCount(originalData.MapLevelCount());
    // Without this, LoadMyNewSongs would skip the song if an earlier deletion had marked its id.
    SaveManager::Instance()->SetUserSongReplaced(copy.uniqueId, false);
    m_UserSongs.push_back(std::move(copy));
}

void UserSongManager::UpdateMySongLevelCount(std::string_view songId, int mapLevelCount) {
    UserSongData* song = GetMySongDataWithId(songId);
    if (!song || song->MapLevelCount() == mapLevelCount) return;
    song->SetMapLevelCount(mapLevelCount);
    SaveMySongs();
}

void UserSongManager::RemoveMySong(std::string_view songName) { Remove(GetMySongDataWithName(songName)); }
void UserSongManager::RemoveMySongWithId(std::string_view songId) { Remove(GetMySongDataWithId(songId)); }

void UserSongManager::Remove(const UserSongData* song) {
    if (!song) return;
    SaveManager::Instance()->SetUserSongReplaced(song->uniqueId, true);  // or the record would bring it back
    // The pointer must lead into m_UserSongs, as its distance from the start is the index: the
    // third song gives 2. After the erase it would no longer point at this song, so the id is
    // marked before.
    m_UserSongs.erase(m_UserSongs.begin() + (song - m_UserSongs.data()));
    SaveMySongs();
}

void UserSongManager::RenameMySong(std::string_view oldSongName, std::string_view newSongName) {
    Rename(GetMySongDataWithName(oldSongName), newSongName);
}

void UserSongManager::RenameMySongWithId(std::string_view songId, std::string_view newSongName) {
    Rename(GetMySongDataWithId(songId), newSongName);
}

void UserSongManager::Rename(UserSongData* song, std::string_view newSongName) {
    if (!song) return;
    SaveManager& save = *SaveManager::Instance();
    // Must run before the name changes. The desk knows its song by name and the first of a name
    // answers, so renaming a later namesake leaves the desk alone.
    if (GetMySongDataWithName(save.MySequencerSong()) == song) save.SetMySequencerSong(newSongName);  // it stays on the desk
    song->songName = newSongName;
    song->CreateServerPath();
    ++song->changes;
    SaveMySongs();
}

// ---- Looking up

std::vector<std::string> UserSongManager::GetMySongNames() const {
    std::vector<std::string> names;
    for (const UserSongData& song : m_UserSongs) names.push_back(song.songName);
    return names;
}

UserSongData* UserSongManager::GetMySongDataWithName(std::string_view songName) {
    return Find(m_UserSongs, &UserSongData::songName, songName);
}

UserSongData* UserSongManager::GetMySongDataWithId(std::string_view songId) {
    return Find(m_UserSongs, &UserSongData::uniqueId, songId);
}

std::string UserSongManager::GetMySongId(std::string_view songName) {
    const UserSongData* song = GetMySongDataWithName(songName);
    return song ? song->uniqueId : "";
}

bool UserSongManager::IsMySongEmpty(std::string_view songId) {
    const UserSongData* song = GetMySongDataWithId(songId);
    // An unknown id counts as empty.
    return !song || song->IsEmpty();
}
