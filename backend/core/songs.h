#pragma once

#include "backend/core/visit.h"

namespace BackendParts {

// Published songs, their likes and their rankings.
namespace Songs {
// What all players get of a great many songs is built once in ten minutes.
class CommonPart {
public:
    Value Get(const Visit& visit);

private:
    std::mutex m_Mutex;
    std::shared_ptr<const std::string> m_Json;
    int64_t m_BuiltAt = 0;
};

// As the caller sees them, with its own likes only.
Value ReadAll(const Visit& visit, CommonPart& common);
Value Read(const Visit& visit, const std::string& song);

std::vector<std::pair<std::string /*song*/, int64_t /*likes*/>> Top(const Visit& visit, int64_t count);
// Counts one of the caller's entries that isn't counted yet (+1), or is counted but gone (-1). Gives the likes.
int64_t CountLike(const Visit& visit, const std::string& song, int64_t amount);
std::vector<std::string> Unliked(const Visit& visit);  // for three days
}  // namespace Songs

}  // namespace BackendParts
