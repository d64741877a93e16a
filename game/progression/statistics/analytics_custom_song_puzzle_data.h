#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/types/analytics_types.h"
#include "game/types/level_type.h"

// The best result in one puzzle of a song pack, as it is stored.
struct AnalyticsCustomSongPuzzleData {
    using List = std::vector<AnalyticsCustomSongPuzzleData>;
    static constexpr std::string_view SaveKeyPrefix = "AnalyticsCustomSongPuzzles_";  // and the map song id

    std::string mapSongId, levelNumber, puzzleNumber, mistakes, isPillars, theme, result;

    static std::optional<List> ReadList(std::string_view json, std::string_view source);
    static bool Unite(List& list, const List& others);  // the better result of each puzzle; true where that changed the list

    int MapSongId() const;
    int LevelNumber() const;   // from 1
    int PuzzleNumber() const;  // from 1
    float Mistakes() const;
    bool IsPillars() const;
    ELevelType Theme() const;
    EPuzzleResult Result() const;
};
