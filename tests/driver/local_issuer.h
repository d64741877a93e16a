#pragma once

#include "backend/server/provider_check.h"

// Stands in for the three providers: it signs tokens, publishes its keys, and answers the questions about Facebook's.
namespace LocalIssuer {
inline const std::string ClientId = "our-client-id";

struct Claims {
    std::string provider, subject, name, rawNonce;
    int64_t expires = 0;  // ticks
    std::string audience = ClientId;
    std::string issuer;     // in place of the provider's own
    std::string nonceHash;  // as a provider is given it, in place of the raw one
    bool isForged = false;  // by another key of the same name
};

std::string Token(const Claims& claims);
ProviderSettings Settings();
}  // namespace LocalIssuer
