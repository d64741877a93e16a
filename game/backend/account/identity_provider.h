#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/objects/component.h"
#include "game/types/backend_types.h"

struct ProviderAccount {
    std::string userId;
    std::string token;  // what the backend checks: an id token, or an access token
    std::string email;  // empty where the player keeps it back
};

struct ProviderRequest {
    std::string clientId;
    bool isSilent = false;  // renews an earlier sign-in, and shows nothing
    std::string nonce;      // to be signed into the token
    bool wantsFullName = false;
};

struct ProviderAnswer {
    std::optional<ProviderAccount> account;  // none: cancelled or failed
    bool isCancelled = false;
    std::string error;  // the name of the kit's error code
};

// The sign-in kit of one provider. The game brings none: a platform's port, or a test, keeps one alive for each provider
// that it has. It answers on the main thread.
class IdentityProvider {
public:
    // None without a client id, or without a kit: then no button is shown either.
    static IdentityProvider* Of(ESocialLogin provider, std::string_view clientId);

    Event<> onRevoked;  // the player has taken the sign-in back, outside the game

    IdentityProvider(const IdentityProvider&) = delete;
    virtual ~IdentityProvider();

    virtual void Activate(std::function<void(bool isReady)> answer) = 0;
    virtual void SignIn(const ProviderRequest& request, std::function<void(const ProviderAnswer&)> answer) = 0;
    virtual void AskIfAuthorized(const std::string& userId, std::function<void(bool isAuthorized)> answer) = 0;
    virtual std::optional<ProviderAccount> CurrentAccount() const = 0;  // a kit may remember one from an earlier run
    virtual void SignOut() = 0;

protected:
    explicit IdentityProvider(ESocialLogin provider);

private:
    ESocialLogin m_Provider;
};

// A kit's answer as an operation of a component, which hears nothing once it is gone.
template <class T, class Argument>
std::function<void(Argument)> AnswerTo(T& owner, void (T::*operation)(Argument)) {
    return [owner = Ref<T>(&owner), operation](Argument argument) {
        if (owner) (*owner.*operation)(argument);
    };
}
