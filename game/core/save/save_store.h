#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/event.h"

// The save as texts by key: when they reach the disk, and which of them the backend has yet to confirm.
namespace SaveStore {
enum class EMirror { Never, Later, Now };           // later: when a screen or the game is left
constexpr std::string_view ParkedMark = "Parked:";  // of values of a save that waits: then the account's id, "/" and the key

const std::string* Find(std::string_view key);  // good until the next write
// It goes to the disk at the end of the frame, or within a second where that can wait.
void Write(std::string_view key, std::string_view value, EMirror mirror, bool canDiskWait = false);
bool& IsUnhurried();  // while it is raised, each change is one for later
bool Flush();         // waits until all is there
void FlushIfDue();
bool IsStuck();      // the disk has refused everything for half a minute
Event<>& OnStuck();  // raised at each further refusal

// ---- Each change of a save that belongs to an account is marked as unsent, in the same file, until the backend confirms it.
// The marks alone tell what the record lacks: the SaveWriter goes by them.
bool IsUnsent(std::string_view key);
bool WasSent(std::string_view key);  // the value that the save holds there; never a guest's
void MarkUnsent(std::string_view key, bool canWait = false);
void Confirm(std::string_view key, std::string_view sentValue);  // a newer value keeps its mark
std::vector<std::string> UnsentKeys(bool alsoWaiting);

bool IsBookkeeping(std::string_view key);  // a mark, or a value of a save that waits
}  // namespace SaveStore
