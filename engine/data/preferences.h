#pragma once

#include <future>
#include <map>
#include <ranges>
#include <string>
#include <string_view>
#include <variant>

// Texts and whole numbers by key: the player's progress and settings. Changes stay in memory until Flush.
// A damaged file is kept aside, and the flush before the last takes its place; where there is none, the store starts empty.
namespace Preferences {
using Value = std::variant<std::string, int>;
using Table = std::map<std::string, Value, std::less<>>;

bool IsReadable();  // false where their file couldn't be read: it is then left alone
bool Has(std::string_view key);
// An entry of the other type gives the default.
std::string GetString(std::string_view key, std::string_view otherwise = "");
int GetInt(std::string_view key, int otherwise = 0);
void SetString(std::string_view key, std::string_view value);
void SetInt(std::string_view key, int value);
void Delete(std::string_view key);
void DeleteAll();

// Sorted by key. Delete nothing while you walk them.
const Table& All();
std::ranges::subrange<Table::const_iterator> WithPrefix(std::string_view prefix);

// Costs nothing where nothing has changed. False, with a log line, on a full disk: the old file stays, and so do the changes
// in memory, for the next flush.
bool Flush();
// The same on a thread, for what is set by now. None where there is no disk to wait for: then Flush.
std::shared_future<bool> FlushAside();
void AwaitThread();  // until it has written that
}  // namespace Preferences
