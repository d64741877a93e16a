#pragma once

#include "game/backend/transport/answer.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/music/song/song_json.h"

// Another player's song as the backend holds it, under the key `name`.
inline StoreChanges PublishedRecord(const std::string& id, const std::string& name, const SequencerSong& song, int likes = 0) {
    return {{"uniqueId", id},
            {"userId", "somebody"},
            {"userName", "Mila"},
            {"songName", name},
            {"songGenre", "Pop"},
            {"likes", Join(likes)},
            {"jsonMainData", SongJson::SettingsText(song.songMainData)},
            {"jsonTracksData", SongJson::TracksText(song.songTracksData)},
            {"mapLevelCount", "-1"},
            {"publishedTimestamp", "1"},
            {"serverPath", name}};
}

// Makes it the only published song that the game knows, without a backend.
inline void ListPublishedSong(const std::string& id, const std::string& name, const SequencerSong& song) {
    const StoreChanges all{{name, StoreValue(PublishedRecord(id, name, song))}};
    ServerPublishedSongsManager::Instance()->TakeIn(JsonDocument(StoreValue(all).AsJson()).Root());
}
