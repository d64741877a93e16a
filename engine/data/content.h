#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/reflection.h"

// The files that ship with the game, by a path like "scenes/hub.json". The first content folder that has one wins.
namespace Content {
void SetFolders(std::vector<std::string> folders);

std::optional<std::string> Locate(std::string_view path);  // the file on the disk; a path can't leave the folders
std::optional<std::string> Read(std::string_view path);
std::optional<std::string> ReadLocated(const std::string& file);  // what Locate gave; from any thread
JsonDocument ReadJson(std::string_view path);                     // a missing or bad file is a fault, and gives no root
// The same for a text. Both put in the values that it refers to: "@ui/MessagePopUp/Close Button" stands for what Value gives,
// and an object's key "@" names one place or a list of them whose fields it takes, unless it has them itself.
// Fields with a capital first letter aren't taken. "@@" begins a text that really begins with "@".
JsonDocument ParseJson(std::string_view text, std::string_view source);
// The paths of all files below a folder that end so, sorted.
std::vector<std::string> List(std::string_view folder, std::string_view ending);

// What stands at a place: "ui/MessagePopUp/Close Button" is in values/ui.json under these two keys. Good for the whole run.
Json Value(std::string_view place);  // an unknown place is a fault, and absent
inline std::string Text(std::string_view place) { return std::string(Value(place).Text()); }

// Reads a file into a record, a list or a table; what is wrong in it is a fault.
template <class T>
bool ReadInto(T& value, std::string_view path) {
    const JsonDocument document = ReadJson(path);
    Reading reading(path, Reading::EKind::Content);
    if (document.Root()) Codec<T>::Read(value, document.Root(), reading);
    return static_cast<bool>(document.Root());
}
}  // namespace Content
