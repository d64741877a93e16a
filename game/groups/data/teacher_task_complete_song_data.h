#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "game/types/music_types.h"

// The task to play a song pack to its end.
class TeacherTaskCompleteSongData {
public:
    std::string groupId;
    int songId = 0;
    std::string description;
    int64_t timestamp = 0;

    // Of the pack, in the catalogue or on the backend. One that is in neither has no name.
    std::string SongName() const;
    ESongDifficulty Difficulty() const;

    int CompareTo(const TeacherTaskCompleteSongData& other) const {  // newer first
        return (timestamp < other.timestamp) - (timestamp > other.timestamp);
    }
};

using SongTaskPtr = std::shared_ptr<TeacherTaskCompleteSongData>;
