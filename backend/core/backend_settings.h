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
    int64_t count;
    int64_t ticks;

    RateLimit Times(int64_t unit) const { return {count * unit, ticks}; }
};

struct BackendLimits {
    // Of one account
    RateLimit wrongPasswords{10, 15 * Ticks::Minute};
    RateLimit wrongCodes{20, Ticks::Hour};
    RateLimit errorReports{10, Ticks::Day};
    RateLimit screenshots{20, Ticks::Day};
    RateLimit newSongs{20, Ticks::Day};
    RateLimit newNames{10, Ticks::Day};         // as an artist
    RateLimit megabytesStored{64, Ticks::Day};  // beyond what was there before
    int64_t songsOfAuthor = 50;
    int64_t megabytesOfGroups = 64;  // of a teacher, whose game reads them all

    // Of one network address, since guests' accounts cost nothing; but a whole school sits behind one
    RateLimit signIns{300, 10 * Ticks::Minute};       // that were refused
    RateLimit newAccounts{1000, 10 * Ticks::Minute};  // a new tablet is a guest first, then a pupil's
    RateLimit wrongCodesOfAddress{200, Ticks::Hour};
    RateLimit screenshotsOfAddress{200, Ticks::Day};
    RateLimit newNamesOfAddress{500, Ticks::Day};
    RateLimit megabytesOfSongs{4, Ticks::Day};  // published ones: all players share 10
    RateLimit megabytesStoredOfAddress{2000, Ticks::Day};

    // Of all together
    int64_t megabytesOfFiles = 10'000;
    int songsForAll = 2000;  // above it, players get the most liked half, the newest, their own and those they like
    int songBytesForAll = 10 << 20;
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
    std::string networkAddress;  // of IPv6 only the network, since one household has all of it; empty inside the game's process
    std::string country;
    std::string userAgent;
};
