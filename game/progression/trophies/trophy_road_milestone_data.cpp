/*
 * Interprets stored milestones, whose fields are all text, and merges lists of them. The accessors
 * parse at each call and fall back to 0 or default data when the text is unusable. Unite() matches
 * entries by Identity(), and both it and ReadList() leave the list sorted by Timestamp().
 */
#include "game/progression/trophies/trophy_road_milestone_data.h"

#include <map>

#include "engine/data/log.h"
#include "engine/data/numbers.h"
#include "engine/time/date_time.h"
#include "game/core/util/json_utils.h"

ENUM(ETrophyRoadMilestone, Invalid, PlayerLevelUp, AcquireInstrument, AcquireGems, OpenCustomSongPack, CompleteCustomSongPack,
     PublishedSong, SongLikes, PlayerMissionScaleKey)
RECORD(TrophyRoadMilestoneData, time, type, description, value_1, value_2)

namespace {
using Milestone = TrophyRoadMilestoneData;

void SortByTime(Milestone::List& list) {
    // The stable sort keeps the stored order of milestones with equal times.
    if (!std::ranges::is_sorted(list, {}, &Milestone::Timestamp)) std::ranges::stable_sort(list, {}, &Milestone::Timestamp);
}
}  // namespace

std::optional<Milestone::List> Milestone::ReadList(std::string_view json, std::string_view source) {
    // No text gives no list rather than an empty one, which is how TrophyRoadManager knows to make
    // up a road.
    if (json.empty()) return {};
    auto list = JsonUtils::FromJson<Milestone>(json, source);
    if (list) SortByTime(*list);
    return list;
}

// Each stands for one other, since two equal gifts of gems may come in one frame. The earlier date holds: a second device
// begins with the same first instruments.
bool Milestone::Unite(List& list, const List& others) {
    // Holds places and not pointers, because push_back may move the list. If the list has one gift
    // of gems and the others have two equal ones, the first uses up the match and the second is
    // added.
    std::multimap<std::string, size_t> known;
    for (size_t place = 0; place < list.size(); ++place) known.emplace(list[place].Identity(), place);
    bool hasChanged = false;
    for (const Milestone& other : others) {
        const auto same = known.find(other.Identity());
        if (same == known.end()) {
            list.push_back(other);
        } else {
            Milestone& own = list[same->second];
            known.erase(same);
            // A made-up place never replaces anything, while a real date replaces a made-up place.
            // Of two real dates the earlier stays: day 9 gives way to day 7.
            if (!other.IsDated() || (own.IsDated() && own.Timestamp() <= other.Timestamp())) continue;
            own.time = other.time;
        }
        hasChanged = true;
    }
    SortByTime(list);
    return hasChanged;
}

int64_t Milestone::Timestamp() const { return Numbers::ParseInt64(time).value_or(0); }
// Places in a made-up road, such as 0, 1 and 2, lie far below a day's ticks, and so does the 0 for
// unreadable text.
bool Milestone::IsDated() const { return Timestamp() >= TimeSpan::TicksPerDay; }
ETrophyRoadMilestone Milestone::Type() const { return Enum::Parse<ETrophyRoadMilestone>(type); }
int Milestone::Value_1() const { return Numbers::ParseInt(value_1).value_or(0); }
int Milestone::Value_2() const { return Numbers::ParseInt(value_2).value_or(0); }

PlayerMissionScaleKeyData Milestone::Mission() const {
    return FromJson<PlayerMissionScaleKeyData>(value_1, SaveKey).value_or(PlayerMissionScaleKeyData());
}

std::string Milestone::Identity() const {
    switch (Type()) {
        // The date tells equal gifts apart. Without a real date it is left out, since a mere place
        // may differ between two roads.
        case ETrophyRoadMilestone::AcquireGems: return Join(type, "|", value_1, "|", IsDated() ? time : "");
        // The mode is left out, so opening a pack in the other mode is no new event.
        case ETrophyRoadMilestone::OpenCustomSongPack: return Join(type, "|", value_1);
        case ETrophyRoadMilestone::PlayerMissionScaleKey: {
            // Compares the parsed fields, so the same mission matches even if its JSON is written
            // differently.
            const PlayerMissionScaleKeyData mission = Mission();
            return Join(type, "|", mission.th, "|", mission.st, "|", mission.sk);
        }
        // For a completed pack this reads like "CompleteCustomSongPack|12|3|extreme", so another
        // medal or mode makes another event.
        default: return Join(type, "|", value_1, "|", value_2, "|", description);
    }
}
