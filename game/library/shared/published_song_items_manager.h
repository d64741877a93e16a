#pragma once

#include "engine/objects/component.h"
#include "game/types/library_types.h"

// The search through the published songs.
class PublishedSongItemsManager : public SingletonComponent<PublishedSongItemsManager> {
public:
    int newSongListMax = 30;

    // The places of the published songs whose name, or whose author's, begins so in any letter case; ordered by that name.
    static std::vector<int> SearchSongItems(std::string_view text, ESongSearchType type);
};

// Asks for the best-liked songs once, at the start.
class LeaderboardPublishedSongRank : public SingletonComponent<LeaderboardPublishedSongRank> {
public:
    int scoresToRetrieve = 100;

    void Retrieve();
};
