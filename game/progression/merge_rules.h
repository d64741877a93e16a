#pragma once

#include <optional>
#include <string>
#include <string_view>

// Two devices' versions of the trophy road, the missions or a song's puzzle results, as one that lacks nothing of either.
// It is `own`, letter for letter, where `other` adds nothing. None for any other key of the save.
std::optional<std::string> UniteProgress(std::string_view key, const std::string& own, const std::string& other);
