#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "backend/core/ticks.h"

class RowStorage;

// Whom a provider's token names.
struct ProviderIdentity {
    std::string subject, displayName;
};

struct ProviderProof {
    std::string provider, token, rawNonce;
};

// How often something may happen.
struct RateLimit {
    int count;
    int64_t ticks;
};

struct BackendLimits {
    RateLimit wrongPasswords{10, 15 * Ticks::Minute};  // of one account
    RateLimit signIns{300, 10 * Ticks::Minute};        // from one network address: a whole school sits behind one
    RateLimit wrongCodes{20, Ticks::Hour};             // of one account
    RateLimit wrongCodesOfAddress{200, Ticks::Hour};   // since anonymous accounts cost nothing
    RateLimit errorReports{10, Ticks::Day};
    RateLimit screenshots{20, Ticks::Day};
    int songsForAll = 2000;  // above it, players get the most liked half, the newest, their own and those they like
};

// Any of the functions may be called from several threads at once.
struct BackendSettings {
    std::function<std::unique_ptr<RowStorage>()> openStorage, openEuropeStorage;  // without the second, one holds both trees
    std::vector<std::string> contentFolders;  // with the seeds in backend/, and the word lists; the first that has a file wins
    std::string filesFolder;
    std::string fileAddress, linkAddress;   // in front of a file's and a short link's random name
    std::vector<std::string> allowedSites;  // to which a short link may lead: "https://example.org"
    bool removesUnlikedSongs = false;
    bool hashesCheaply = false;  // for tests only
    BackendLimits limits;

    std::function<int64_t()> now = Ticks::OfSystem;
    std::function<std::optional<ProviderIdentity>(const ProviderProof&, int64_t now)> checkProvider;  // none: all are refused
    std::function<void(const std::string& line)> log;
};

// What the transport knows of a request.
struct RequestOrigin {
    std::string networkAddress;  // empty inside the game's process
    std::string country;
    std::string userAgent;
};
