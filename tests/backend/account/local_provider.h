/*
 * Plays a sign-in provider for the tests: it keeps each request, makes an account according to the
 * outcome set by the test, and answers through a short coroutine. The account stays until the next
 * attempt or the sign-out.
 */
#pragma once

#include "game/backend/account/identity_provider.h"
#include "game/core/context/tuner.h"
#include "tests/driver/local_issuer.h"

// A provider's kit whose tokens come from the local issuer. It answers a frame later, as the test says.
class LocalProvider : public IdentityProvider {
public:
    // Silence never answers; ForgedToken answers like a success, but with a token the issuer
    // didn't make.
    enum class EOutcome { Success, Cancel, Fail, Silence, ForgedToken };

    EOutcome outcome = EOutcome::Success;
    std::string email = "parent@example.org";
    std::vector<ProviderRequest> requests;

    explicit LocalProvider(ESocialLogin provider) : IdentityProvider(provider), m_Name(Enum::Name(provider)) {}

    void Activate(std::function<void(bool)> answer) override {
        Later([answer] { answer(true); });
    }
    void SignIn(const ProviderRequest& request, std::function<void(const ProviderAnswer&)> answer) override {
        requests.push_back(request);
        // The request is already recorded, so a test can still count it.
        if (outcome == EOutcome::Silence) return;
        // An attempt that fails or is cancelled leaves no account from an earlier one.
        m_Account.reset();
        if (outcome == EOutcome::Success) m_Account = {"subject", Token(request), email};
        if (outcome == EOutcome::ForgedToken) m_Account = {"subject", "forged", email};
        // The answer is put together now, so a sign-out before the next frame doesn't alter it.
        Later([answer, result = ProviderAnswer{m_Account, outcome == EOutcome::Cancel, "Failed"}] { answer(result); });
    }
    void AskIfAuthorized(const std::string&, std::function<void(bool)> answer) override { answer(true); }
    std::optional<ProviderAccount> CurrentAccount() const override { return m_Account; }
    void SignOut() override { m_Account.reset(); }

private:
    std::string Token(const ProviderRequest& request) const {
        // The token lasts an hour, which a test can outstay.
        const DateTime expiry = Clock::UtcNow() + TimeSpan::FromMinutes(60);
        return LocalIssuer::Token(
            {.provider = m_Name, .subject = "subject", .expires = expiry.ticks, .nonceHash = request.nonce});
    }
    // The action is taken by value because it must outlive the caller while the coroutine waits.
    static Routine AfterAFrame(Component&, std::function<void()> action) {
        co_await Frame();
        action();
    }
    static void Later(std::function<void()> action) { AfterAFrame(*Tuner::Instance(), std::move(action)); }

    std::string m_Name;
    std::optional<ProviderAccount> m_Account;
};
