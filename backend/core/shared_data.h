#pragma once

#include "backend/core/visit.h"

namespace BackendParts {

// What all players read at every start is kept in memory as a ready answer. A read asks the database only for the version,
// so a change shows at once, whichever process has made it.
class SharedData {
public:
    struct Copy {
        std::string version, json;
        std::string tag;  // the hash of the JSON
    };

    // `read` gives the JSON where memory has none of this version.
    std::shared_ptr<const Copy> Get(const Visit& visit, PathView path, const std::function<std::string()>& read);

private:
    std::mutex m_Mutex;
    std::map<std::string, std::shared_ptr<const Copy>> m_Copies;  // by path
};

}  // namespace BackendParts
