#include "game/puzzle/engine/generator/my_song_analyze_manager.h"

#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"

COMPONENT(MySongAnalyzeManager, PuzzleSongAnalyzeManager)

void MySongAnalyzeManager::Analyze(std::string_view mySongId) {
    const SequencerSong* song = UserSongManager::Instance()->GetMySongDataWithId(mySongId);
    if (!song) song = ServerPublishedSongsManager::Instance()->GetPublishedSongData(mySongId);
    AnalyzeSong(song, mySongId);
}

void MySongAnalyzeManager::AnalyzeCustomSongPack(int songPackId) {
    AnalyzeSong(ServerCustomSongPackManager::Instance()->GetSongPack(songPackId), NoSongId);
}
