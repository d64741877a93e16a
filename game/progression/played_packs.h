#pragma once

#include <vector>

#include "game/music/catalogue/catalogue_sources.h"

// A song pack in one of its two modes, as progress is counted.
struct PlayedPack {
    SongPackFacts pack;
    ESongMode mode = ESongMode::Default;
    bool isHidden = false;  // never listed

    static std::vector<PlayedPack> All();  // the catalogue's, then the backend's; also those not begun

    bool IsTutorial() const;
    int MapSongId() const;
    int Medal() const;  // 0 to 3
    bool IsCompleted() const;
    int LevelsInARow() const;  // with stars, from the first on
    int HighestLevel() const;  // with stars; 0 for none

private:
    bool HasStars(int level) const;
};
