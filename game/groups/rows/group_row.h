#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/types/music_types.h"

// What a button of the study groups does. Each has its icon, words and width in templates/groups/buttons.json.
enum class EGroupAction {
    Open,
    Edit,
    Delete,
    Play,
    Results,
    View,
    Listen,
    Pause,
    Composer,
    Add,
    Count,
    Assign,
    Select,
    Selected,
    Submitted,
    CreateGroup,
    JoinGroup,
    NewTask,
    Templates,
    HandOut
};

struct GroupAction {
    EGroupAction kind = EGroupAction::Open;
    std::function<void()> onTap;  // without: it lies flat
    std::string label;            // in place of its kind's
};
using GroupActions = std::vector<GroupAction>;

struct GroupMedal {
    ESongDifficulty difficulty = ESongDifficulty::Easy;  // bronze, silver or gold
    int stars = 0;

    bool operator==(const GroupMedal&) const = default;
};

// What a row says in one column.
struct GroupCell {
    enum class ELook { Plain, Waiting, Done, Code };

    std::string text;
    ELook look = ELook::Plain;
    std::optional<float> share;  // a bar below the text, from 0 to 1
    std::optional<GroupMedal> medal;
};

// Every row of the study groups, from left to right.
struct GroupRow {
    enum class EKind { Strip, Heading };

    EKind kind = EKind::Strip;
    std::string picture;  // one of the page's `pictures`; or "Student" for a portrait
    int songId = 0;       // above 0: the song's own picture instead
    std::string name, detail;
    std::vector<GroupCell> cells;  // one for each column of the page; the last ones may be missing
    GroupActions actions;
};
using GroupRows = std::vector<GroupRow>;
