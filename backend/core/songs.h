#pragma once

#include "backend/core/common_songs.h"

namespace BackendParts {

// Published songs, their likes and their rankings.
namespace Songs {
// As the caller sees them, with its own likes only.
PersonalSongs Personal(const Visit& visit, const CommonSongs::Copy& common);
Value Read(const Visit& visit, const std::string& song);

// As everybody sees them.
Value ReadEach(const Visit& visit, std::span<const std::string> songs);
std::map<std::string, std::string> VersionsOf(const Visit& visit, const Value& songs);  // a new one with each change
std::vector<std::string> Ranked(const Visit& visit, std::string_view ranking, int64_t count);
std::vector<std::pair<std::string /*song*/, int64_t /*likes*/>> Top(const Visit& visit, int64_t count);
// Counts one of the caller's entries that isn't counted yet (+1), or is counted but gone (-1). Gives the likes.
int64_t CountLike(const Visit& visit, const std::string& song, int64_t amount);
std::vector<std::string> Unliked(const Visit& visit);  // for three days
}  // namespace Songs

}  // namespace BackendParts
