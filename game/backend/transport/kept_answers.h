#pragma once

#include <map>

#include "backend/core/protocol.h"

// The server's last answers about what all players share, as files, so that a start fetches only what has changed. A tag is
// the hash of its text: a damaged file is simply not the server's version.
class KeptAnswers {
public:
    explicit KeptAnswers(std::string folder) : m_Folder(std::move(folder)) {}  // without one, nothing is kept

    void OnRequest(int64_t number, BackendRequest& request);     // adds the tag
    void OnResponse(int64_t number, BackendResponse& response);  // keeps a new value, or fills in an unchanged one

private:
    struct Read {
        std::string file, json, tag;
    };

    std::string m_Folder;
    std::map<int64_t, Read> m_Open;
};
