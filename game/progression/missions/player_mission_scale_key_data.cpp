/*
 * Builds, merges, checks and orders mission records. Stored text goes through ReadList, which
 * drops invalid entries and hands the rest to Unite, so the resulting list holds one entry per
 * mission with its counts in range. The stage of a mission is never stored: it follows from the
 * three counts and the repeat number of PlayerMissionManager, whose instance must exist before a
 * stage is asked for or two missions are compared.
 */
#include "game/progression/missions/player_mission_scale_key_data.h"

#include "game/core/util/json_utils.h"
#include "game/practice/options/practice_preset.h"
#include "game/progression/missions/player_mission_manager.h"

RECORD(PlayerMissionScaleKeyData, th, st, sk, ce, cm, ch)

namespace {
using Mission = PlayerMissionScaleKeyData;
using enum ELevelType;

constexpr int MostCompletions = 1'000'000;

int Repeats() { return PlayerMissionManager::Instance()->missionDifficultyRepeatScaleKey; }

// Counts are negated so that the higher ones come first. With 5 repeats, 5/5/2 gives a total of
// -12 and precedes 5/5/0 with -10, while a mastered 5/5/5 gives 0 and falls behind both.
auto PlaceInList(const Mission& mission) {
    const int total = mission.GetCurrentMissionDifficulty() == ESongDifficulty::Max ? 0 : mission.CompletionsTotal();
    return std::tuple(-mission.ce, -mission.cm, -total, PlaceOfTheme(mission.Theme()), mission.st, mission.sk);
}
}  // namespace

Mission Mission::Of(ELevelType theme, ::ScaleType scaleType, Note scaleKey) {
    // Scale and key stay 0 here, so IsSameMission matches whatever scale was played.
    if (theme == RiverBasic || theme == RiverMelody) return {.th = static_cast<int>(RiverMelody)};
    return {.th = static_cast<int>(theme), .st = static_cast<int>(scaleType), .sk = static_cast<int>(scaleKey)};
}

std::optional<Mission::List> Mission::ReadList(std::string_view json, std::string_view source) {
    if (json.empty()) return {};
    auto stored = JsonUtils::FromJson<Mission>(json, source);
    // Unreadable text gives no list, as empty text does, whereas readable text with nothing valid
    // in it gives an empty list.
    if (!stored) return {};
    std::erase_if(*stored, [](const Mission& mission) { return !mission.IsValid(); });
    List list;
    Unite(list, *stored);
    return list;
}

bool Mission::Unite(List& list, const List& others) {
    const List before = list;
    for (const Mission& other : others) {
        auto own = std::ranges::find_if(list, [&](const Mission& mission) { return mission.IsSameMission(other); });
        // The iterator now points at the new entry, so its counts are clamped below like those of
        // a known one.
        if (own == list.end()) own = list.insert(own, other);
        for (const auto count : {&Mission::ce, &Mission::cm, &Mission::ch}) {
            (*own).*count = std::clamp(std::max((*own).*count, other.*count), 0, MostCompletions);
        }
    }
    return list != before;
}

bool Mission::IsValid() const {
    const bool hasScale = st >= 0 && ScaleType() < ScaleType::MaxCount;
    return std::ranges::count(PracticeThemes, Theme()) > 0 && hasScale && sk >= 0 && sk < SemitonesPerOctave;
}

bool Mission::IsListed() const {
    return Theme() == Melody || Theme() == RiverMelody || ScaleType() == ScaleType::Major || ScaleType() == ScaleType::Minor;
}

int* Mission::Completions(ESongDifficulty difficulty) {
    switch (difficulty) {
        case ESongDifficulty::Easy: return &ce;
        case ESongDifficulty::Medium: return &cm;
        case ESongDifficulty::Hard: return &ch;
        default: return nullptr;
    }
}

ESongDifficulty Mission::GetCurrentMissionDifficulty() const {
    // Stages are strictly in order: with 5 repeats, 4/9/9 is still at Easy.
    if (ce < Repeats()) return ESongDifficulty::Easy;
    if (cm < Repeats()) return ESongDifficulty::Medium;
    return ch < Repeats() ? ESongDifficulty::Hard : ESongDifficulty::Max;
}

int Mission::CompareTo(const Mission& other) const {
    const auto own = PlaceInList(*this), others = PlaceInList(other);
    return (own > others) - (own < others);
}
