/*
 * Searches the published songs by name or author, and asks the backend for the best-liked ones. A
 * search walks the whole list and returns places in it, which are good only until the list is
 * sorted again.
 */
#include "game/library/shared/published_song_items_manager.h"

#include "engine/data/unicode.h"
#include "game/backend/server_manager.h"
#include "game/core/startup/loading_step.h"
#include "game/library/shared/server_published_songs_manager.h"

COMPONENT(PublishedSongItemsManager, Component, newSongListMax)
COMPONENT(LeaderboardPublishedSongRank, Component, scoresToRetrieve)

namespace {
const LoadingStepRow retrieve({.state = ELoadingState::PublishedSongItems,
                               .start = [] { LeaderboardPublishedSongRank::Instance()->Retrieve(); }});
}  // namespace

std::vector<int> PublishedSongItemsManager::SearchSongItems(std::string_view text, ESongSearchType type) {
    if (type == ESongSearchType::None) return {};
    const auto name = type == ESongSearchType::SongName ? &UserSongData::songName : &UserSongData::userName;
    const std::span<const UserSongData> songs = ServerPublishedSongsManager::Instance()->PublishedSongs();
    // An empty text is the beginning of every name, so it finds all songs.
    const std::string beginning = Unicode::Lower(text);
    std::vector<int> found;
    for (const UserSongData& song : songs) {
        // sortedListIndex is the song's own index in this list, on which the sorting below relies:
        // place 4 is songs[4].
        if (Unicode::Lower(song.*name).starts_with(beginning)) found.push_back(song.sortedListIndex);
    }
    // One author's songs stay in the order of their likes.
    std::ranges::stable_sort(found, Unicode::IsBefore, [&](int place) -> const std::string& { return songs[place].*name; });
    return found;
}

void LeaderboardPublishedSongRank::Retrieve() {
    const ServerManager& server = *ServerManager::Instance();
    // Without a valid connection nothing is asked.
    if (server.IsValidConnection()) server.Client().Call("topSongs", {{"count", scoresToRetrieve}}, {});
}
