#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/objects/event.h"

// The save as texts by key: when they reach the disk, and which of them the backend has yet to confirm.
namespace SaveStore {
enum class EMirror { Never, Later, Now };
constexpr std::string_view RunModeKey = "GameRunMode";

const std::string* Find(std::string_view key);  // good until the next write
// It is on the disk at the end of the frame, or within a second where that can wait.
void Write(std::string_view key, std::string_view value, EMirror mirror, bool canDiskWait = false);
bool Flush();
void FlushIfDue();
bool IsStuck();      // the disk has refused everything for half a minute
Event<>& OnStuck();  // raised at each further refusal

// ---- Each change of a save that belongs to an account is marked as unsent, in the same file, until the backend confirms it.
bool IsUnsent(std::string_view key);
void MarkUnsent(std::string_view key);
void Confirm(std::string_view key, std::string_view sentValue);  // a newer value keeps its mark
void SendUnsent();

// ---- When another account takes the device, the unsent values wait under the id of their own, in the same file.
void ParkUnsent(std::string_view userId);
std::map<std::string, std::string> TakeParked(std::string_view userId);
bool IsParked(std::string_view key);

// ---- While a class shares the device, the save of its own player waits there too, whole.
void ParkOwnSave();       // nothing where it waits already: then this is a pupil's
void BringBackOwnSave();  // at the start after the sharing has ended

bool IsBookkeeping(std::string_view key);  // a mark, a parked value, or the run mode
}  // namespace SaveStore
