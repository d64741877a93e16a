#pragma once

#include <mutex>

#include "backend/core/backend_settings.h"

struct ProviderSettings {
    // A provider without a client id is refused.
    std::string googleClientId, appleClientId, facebookAppId, facebookAppSecret;

    // The body of a GET, or none. Without it, the real providers are asked.
    std::function<std::optional<std::string>(const std::string& address, const std::string& bearer)> fetch;
};

// Tells whom a provider's token names. Where the provider can't be asked, it throws a Refusal that says "busy".
class ProviderCheck {
public:
    explicit ProviderCheck(ProviderSettings settings);

    std::optional<ProviderIdentity> Check(const ProviderProof& proof, int64_t now);

private:
    struct Issuer;
    struct PublishedKeys {
        std::string json;
        int64_t fetchedAt = 0;
    };

    std::optional<ProviderIdentity> CheckIdToken(const Issuer& issuer, const ProviderProof& proof, int64_t now);
    std::optional<ProviderIdentity> AskFacebook(const std::string& token, int64_t now) const;
    std::string KeysAt(const std::string& address, int64_t now, int64_t oldest);

    ProviderSettings m_Settings;
    std::mutex m_Mutex;
    std::map<std::string, PublishedKeys> m_Keys;  // by address
};
