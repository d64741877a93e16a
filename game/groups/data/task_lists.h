#pragma once

#include <string>
#include <string_view>

#include "game/core/save/device_counts.h"

// The lists of tasks that wait in the save, each {"array":[…]} under its key. Beside a list stands how often each device has
// changed or removed a task, which tells the newer of two versions.
namespace TaskLists {
constexpr std::string_view Keys[] = {"SavedCollaborations", "CreatedCollaborations", "SavedTeacherTasksCompleteSong",
                                     "SavedTeacherTasksPractice", "UnsentTaskResults"};

void CountChanges(std::string_view key, std::string_view before, std::string_view after);

// Takes over what another copy of the save knows of its list, and what it alone knows. Where two devices have gone on with one
// compose task, this one's stays, and the other's becomes an own song.
void UniteWith(std::string_view key, std::string_view list, const DeviceCounts& counts);
}  // namespace TaskLists
