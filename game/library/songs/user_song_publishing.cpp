// The side of the UserSongManager that faces the published songs.

#include "game/backend/data/backend_data.h"
#include "game/library/songs/user_song_manager.h"

int UserSongManager::GetMyOrSharedSongTempoWithId(std::string_view songId) {
    const UserSongData* song = GetMySongDataWithId(songId);
    if (!song) song = ServerPublishedSongsManager::Instance()->GetPublishedSongData(songId);
    return song ? song->GetSongTempo() : 120;
}

std::string UserSongManager::GetMyOrSharedSongNameWithId(std::string_view songId) {
    const UserSongData* song = GetMySongDataWithId(songId);
    if (!song) song = ServerPublishedSongsManager::Instance()->GetPublishedSongData(songId);
    return song ? song->songName : "";
}

std::vector<std::string> UserSongManager::GetSharedSongInstruments(std::string_view songId) const {
    const UserSongData* song = ServerPublishedSongsManager::Instance()->GetPublishedSongData(songId);
    return song ? song->InstrumentNames() : std::vector<std::string>();
}

void UserSongManager::UpdateUserName(bool, bool) {}
void UserSongManager::CheckLostPublishedSongs() {}
