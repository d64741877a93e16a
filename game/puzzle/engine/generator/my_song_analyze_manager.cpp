#include "game/puzzle/engine/generator/my_song_analyze_manager.h"

#include "game/backend/data/backend_data.h"
#include "game/library/library.h"

COMPONENT(MySongAnalyzeManager, PuzzleSongAnalyzeManager)

void MySongAnalyzeManager::Analyze(std::string_view mySongId) {
    const SequencerSong* song = UserSongManager::Instance()->GetMySongDataWithId(mySongId);
    if (!song) song = ServerPublishedSongsManager::Instance()->GetPublishedSongData(mySongId);
    AnalyzeSong(song, mySongId);
}

void MySongAnalyzeManager::AnalyzeCustomSongPack(int songPackId) {
    AnalyzeSong(ServerCustomSongPackManager::Instance()->GetSongPack(songPackId), NoSongId);
}
