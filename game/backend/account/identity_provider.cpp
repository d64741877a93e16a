#include "game/backend/account/identity_provider.h"

#include <array>

namespace {
// Kits belong to the process, so they outlast a run.
constinit std::array<IdentityProvider*, size_t(ESocialLogin::MaxCount)> kits{};
}  // namespace

IdentityProvider* IdentityProvider::Of(ESocialLogin provider, std::string_view clientId) {
    return clientId.empty() ? nullptr : kits.at(size_t(provider));
}

IdentityProvider::IdentityProvider(ESocialLogin provider) : m_Provider(provider) { kits.at(size_t(provider)) = this; }

IdentityProvider::~IdentityProvider() { kits[size_t(m_Provider)] = nullptr; }
