/*
 * Finds a song by its id, or a pack by its number, and passes it to the base class's AnalyzeSong,
 * which copies it.
 */
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"

#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"

COMPONENT(MySongAnalyzeManager, PuzzleSongAnalyzeManager)

const SequencerSong* MySongAnalyzeManager::FindSong(std::string_view mySongId) {
    if (const SequencerSong* song = UserSongManager::Instance()->GetMySongDataWithId(mySongId)) return song;
    // The result may be null; AnalyzeSong accepts that and reports an error.
    return ServerPublishedSongsManager::Instance()->GetPublishedSongData(mySongId);
}

void MySongAnalyzeManager::Analyze(std::string_view mySongId) { AnalyzeSong(FindSong(mySongId), mySongId); }

void MySongAnalyzeManager::AnalyzeCustomSongPack(int songPackId) {
    // A pack goes in without a song's id.
    AnalyzeSong(ServerCustomSongPackManager::Instance()->GetSongPack(songPackId), NoSongId);
}
