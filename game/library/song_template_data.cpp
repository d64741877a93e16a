/*
 * Parses a template's two texts into its song part, then derives its key; where parsing fails,
 * song and key stay unchanged.
 */
#include "game/library/song_template_data.h"

#include "game/library/shared/server_song_template_manager.h"
#include "game/music/song/song_json.h"

bool SongTemplateData::Load() {
    std::optional<SequencerSong> song = SongJson::Read(jsonMainData, jsonTracksData);
    if (!song || song->songTracksData.empty()) return false;
    SequencerSong::operator=(std::move(*song));
    serverPath = ServerSongTemplateManager::GetServerPath(name, category);
    return true;
}
