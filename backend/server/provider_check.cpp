/*
 * Finds out whom a sign-in token from Google, Apple or Facebook names. Google's and Apple's tokens
 * are signed, so they are checked here against the provider's published keys, which are cached by
 * address under a mutex; Facebook is asked about its token over the web. A token that doesn't hold
 * gives no identity, while a provider that can't be reached throws Busy, so callers can tell a
 * refusal from an outage. Every web request goes through the fetch function in the settings.
 */
#include "backend/server/provider_check.h"

#include <curl/curl.h>
#include <rhonabwy.h>

#include "backend/core/codes.h"
#include "backend/core/refusal.h"
#include "backend/core/value.h"

using namespace BackendParts;

// What differs between the providers of signed tokens: the accepted "iss" values, where the keys
// are, our id that "aud" must equal, and whether a nonce is required.
struct ProviderCheck::Issuer {
    std::vector<std::string> names;
    std::string keysAddress, clientId;
    bool needsNonce = false;
};

namespace {
constexpr size_t LongestToken = 8 << 10, LargestAnswer = 1 << 20;
constexpr long FetchSeconds = 5;
// Keys serve for an hour, but when a token names an unknown key, a set that is at least a minute
// old is fetched again.
constexpr int64_t KeysLife = Ticks::Hour, PauseBetweenFetches = Ticks::Minute;

// Returning another number than count makes libcurl abort the transfer, so a body over 1 MiB
// counts as a failed fetch.
size_t Append(char* bytes, size_t, size_t count, void* body) {
    return static_cast<std::string*>(body)->append(bytes, count).size() <= LargestAnswer ? count : 0;
}

std::optional<std::string> FetchFromTheWeb(const std::string& address, const std::string& bearer) {
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle(curl_easy_init(), curl_easy_cleanup);
    // libcurl reads its options as variadic arguments, so each value must already have the exact
    // type: a long, not an int.
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(handle.get(), option, value); };
    std::string body;
    set(CURLOPT_URL, address.c_str());
    set(CURLOPT_TIMEOUT, FetchSeconds);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_WRITEFUNCTION, Append);
    set(CURLOPT_WRITEDATA, &body);
    if (!bearer.empty()) {
        set(CURLOPT_HTTPAUTH, CURLAUTH_BEARER);
        set(CURLOPT_XOAUTH2_BEARER, bearer.c_str());
    }
    long status = 0;
    if (curl_easy_perform(handle.get()) == CURLE_OK) curl_easy_getinfo(handle.get(), CURLINFO_RESPONSE_CODE, &status);
    // A status of 0 means that the transfer failed. A 400 still gives its body, since the provider
    // has answered; a 503 gives none, and the caller reports Busy.
    return status > 0 && status < 500 ? std::optional(body) : std::nullopt;
}

// These letters suffice for base64url parts joined by dots. AskFacebook puts the token into a
// query unescaped, so a "&" or "%" must not get through.
bool IsPlainToken(std::string_view token) {
    const auto isPlain = [](unsigned char letter) {
        return std::isalnum(letter) || letter == '-' || letter == '_' || letter == '.';
    };
    return !token.empty() && token.size() <= LongestToken && std::ranges::all_of(token, isPlain);
}

bool IsAhead(const Value& unixSeconds, int64_t now) {
    // Both sides are whole seconds, with now rounded down: an expiry of 100 is ahead at 99.9 and
    // no longer at 100. A missing expiry counts as 0, which has passed.
    return Values::Whole(unixSeconds).value_or(0) > (now - Ticks::UnixEpoch) / Ticks::Second;
}

using Key = std::unique_ptr<jwk_t, decltype(&r_jwk_free)>;

Key KeyNamed(const char* name, const std::string& publishedKeys) {
    jwks_t* keys = nullptr;
    r_jwks_init(&keys);
    r_jwks_import_from_json_str(keys, publishedKeys.c_str());
    // The key is owned apart from the set, so the set can be freed before it is returned.
    Key key(r_jwks_get_by_kid(keys, name), r_jwk_free);
    r_jwks_free(keys);
    return key;
}
}  // namespace

ProviderCheck::ProviderCheck(ProviderSettings settings) : m_Settings(std::move(settings)) {
    if (!m_Settings.fetch) m_Settings.fetch = FetchFromTheWeb;
}

std::optional<ProviderIdentity> ProviderCheck::Check(const ProviderProof& proof, int64_t now) {
    if (!IsPlainToken(proof.token)) return {};
    if (proof.provider == SignInWay::Facebook) return AskFacebook(proof.token, now);
    if (proof.provider == SignInWay::Google) {
        return CheckIdToken({.names = {"https://accounts.google.com", "accounts.google.com"},
                             .keysAddress = "https://www.googleapis.com/oauth2/v3/certs",
                             .clientId = m_Settings.googleClientId},
                            proof, now);
    }
    if (proof.provider != SignInWay::Apple) return {};
    return CheckIdToken({.names = {"https://appleid.apple.com"},
                         .keysAddress = "https://appleid.apple.com/auth/keys",
                         .clientId = m_Settings.appleClientId,
                         .needsNonce = true},
                        proof, now);
}

// The token chooses neither its algorithm nor a key of its own.
std::optional<ProviderIdentity> ProviderCheck::CheckIdToken(const Issuer& issuer, const ProviderProof& proof, int64_t now) {
    jwt_t* made = nullptr;
    // Without a client id nothing may pass, since an empty "aud" would equal it.
    if (issuer.clientId.empty() || r_jwt_init(&made) != RHN_OK) return {};
    const std::unique_ptr<jwt_t, decltype(&r_jwt_free)> token(made, r_jwt_free);
    // Two dots make the three parts of a signed token; an encrypted one has five. The flag keeps
    // the library from loading keys from addresses that the token's header gives.
    const bool isSigned = std::ranges::count(proof.token, '.') == 2 &&
                          r_jwt_advanced_parse(made, proof.token.c_str(), R_PARSE_NONE, R_FLAG_IGNORE_REMOTE) == RHN_OK;
    const char* keyName = isSigned ? r_jwt_get_header_str_value(made, "kid") : nullptr;
    // Pinning RS256 rules out unsigned tokens and those signed with a shared secret.
    if (!keyName || r_jwt_get_sign_alg(made) != R_JWA_ALG_RS256) return {};

    Key key = KeyNamed(keyName, KeysAt(issuer.keysAddress, now, KeysLife));
    // Say the keys were fetched at 12:00 and a token at 12:20 names a new one: the cached set
    // misses, is older than a minute and is fetched again. Made-up key names can't force a
    // successful fetch more than once a minute.
    if (!key) key = KeyNamed(keyName, KeysAt(issuer.keysAddress, now, PauseBetweenFetches));  // it may be a new one
    if (!key || r_jwt_verify_signature(made, key.get(), R_FLAG_IGNORE_REMOTE) != RHN_OK) return {};

    const std::unique_ptr<char, decltype(&r_free)> text(r_jwt_get_full_claims_str(made), r_free);
    const Value claims = Values::Parse(text ? text.get() : "").value_or(nullptr);
    // Where a raw nonce is sent along, it must match for Google too; for Apple, its absence is a
    // refusal. The token carries the nonce's hash, not the nonce itself.
    const bool hasNonce = issuer.needsNonce || !proof.rawNonce.empty();
    const bool holds = std::ranges::count(issuer.names, Values::Text(claims, "iss")) > 0 &&
                       Values::Text(claims, "aud") == issuer.clientId && IsAhead(Values::Child(claims, "exp"), now) &&
                       (!hasNonce || (!proof.rawNonce.empty() && Values::Text(claims, "nonce") == Codes::Hash(proof.rawNonce)));
    if (!holds) return {};
    return ProviderIdentity{Values::Text(claims, "sub"), Values::Text(claims, "name")};
}

std::optional<ProviderIdentity> ProviderCheck::AskFacebook(const std::string& token, int64_t now) const {
    if (m_Settings.facebookAppId.empty()) return {};
    const auto ask = [this](const std::string& question, const std::string& bearer) {
        const auto body = m_Settings.fetch("https://graph.facebook.com/" + question, bearer);
        Require(body.has_value(), BackendError::Busy);
        // A body that isn't JSON becomes null and then fails the checks below, rather than
        // counting as an outage.
        return Values::Parse(*body).value_or(nullptr);
    };
    // The app's id and secret authorise this question about the user's token.
    const Value answer = ask("debug_token?input_token=" + token, m_Settings.facebookAppId + "|" + m_Settings.facebookAppSecret);
    const Value &facts = Values::Child(answer, "data"), &expiry = Values::Child(facts, "expires_at");
    // Comparing the app id refuses valid tokens that were issued to another app. An expiry of 0
    // stands for a token that doesn't expire.
    const bool holds = Values::Child(facts, "is_valid") == true && Values::Text(facts, "app_id") == m_Settings.facebookAppId &&
                       (expiry == 0 || IsAhead(expiry, now));
    if (!holds) return {};
    // The name needs a second request, made with the user's own token and only after that has
    // held.
    return ProviderIdentity{Values::Text(facts, "user_id"), Values::Text(ask("me?fields=name", token), "name")};
}

std::string ProviderCheck::KeysAt(const std::string& address, int64_t now, int64_t oldest) {
    // Held during the fetch as well, so that callers who arrive together wait for one request and
    // then share its keys. Callers for another address wait too.
    const std::lock_guard lock(m_Mutex);
    PublishedKeys& keys = m_Keys[address];
    // A new entry has fetchedAt 0, so the first call fetches. If a fetch fails, Require throws
    // before the entry is replaced, and the older keys remain.
    if (now >= keys.fetchedAt + oldest) {
        const auto fetched = m_Settings.fetch(address, "");
        Require(fetched.has_value(), BackendError::Busy);
        keys = {*fetched, now};
    }
    return keys.json;
}
