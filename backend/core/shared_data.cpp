/*
 * Keeps one answer per path and gives it out as long as the database still names the same version
 * for it.
 */
#include "backend/core/shared_data.h"

#include "backend/core/codes.h"

namespace BackendParts {

std::shared_ptr<const SharedData::Copy> SharedData::Get(const Visit& visit, PathView path,
                                                        const std::function<std::string()>& read) {
    const std::string key = Paths::Joined(path), version = visit.Nodes().VersionOf(path);
    std::unique_lock lock(m_Mutex);
    if (const auto known = m_Copies.find(key); known != m_Copies.end() && known->second->version == version) return known->second;
    // `read` may take long, so others go on meanwhile. Two threads may then make the same copy,
    // and the later one stays.
    lock.unlock();

    const std::string json = read();
    if (json.empty()) return std::make_shared<const Copy>();  // not kept, or made-up paths would fill the memory
    const auto copy = std::make_shared<const Copy>(Copy{.version = version, .json = json, .tag = Codes::Hash(json)});
    lock.lock();
    return m_Copies[key] = copy;
}

}  // namespace BackendParts
