#pragma once

#include <string>

#include "game/groups/rows/group_row.h"

enum class ELevelType;

// The words and numbers that several kinds of row have in common.
namespace RowTexts {
std::string Of(std::string_view place);                               // below "groups/"
std::string OfScreen(std::string_view field);                         // below "groups/UserGroupsScreen/"
std::string GetThemeName(ELevelType theme);                           // empty for what is no theme of practice
std::string Playtime(float seconds, bool isAlwaysWithHours = false);  // to the nearest second, and within a day

float Share(int part, int whole);  // 0 of nothing
GroupCell Number(int value);
GroupCell Rate(int percent);
GroupCell Runs(int done, int required);
GroupCell Levels(int completed, int total);
GroupCell Pending();
}  // namespace RowTexts
