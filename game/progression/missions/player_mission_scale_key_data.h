#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/music/theory/note.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

// A mission: one theme in one scale and key, and how often it was completed at each difficulty.
struct PlayerMissionScaleKeyData {
    using List = std::vector<PlayerMissionScaleKeyData>;
    static constexpr std::string_view SaveKey = "PlayerMissionScaleKey";

    int th = 0, st = 0, sk = 0;  // theme, scale type and key
    int ce = 0, cm = 0, ch = 0;  // completions at Easy, Medium and Hard

    static PlayerMissionScaleKeyData Of(ELevelType theme, ScaleType scaleType, Note scaleKey);  // all rhythm is one mission
    static std::optional<List> ReadList(std::string_view json, std::string_view source);        // without impossible ones
    static bool Unite(List& list, const List& others);  // the higher of each count; true where that changed the list

    ELevelType Theme() const { return static_cast<ELevelType>(th); }
    ::ScaleType ScaleType() const { return static_cast<::ScaleType>(st); }
    Note ScaleKey() const { return static_cast<Note>(sk); }
    bool IsValid() const;
    bool IsListed() const;  // scales, intervals and chords are missions in major and minor only
    bool IsSameMission(const PlayerMissionScaleKeyData& other) const {
        return th == other.th && st == other.st && sk == other.sk;
    }

    int* Completions(ESongDifficulty difficulty);  // none but for Easy, Medium and Hard
    int CompletionsTotal() const { return ce + cm + ch; }
    ESongDifficulty GetCurrentMissionDifficulty() const;          // Max once it is mastered
    int CompareTo(const PlayerMissionScaleKeyData& other) const;  // below 0: this one is listed first

    bool operator==(const PlayerMissionScaleKeyData&) const = default;
};
