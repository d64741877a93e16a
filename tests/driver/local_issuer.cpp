/*
 * Makes sign-in tokens and answers the questions that a check of them asks, without a network.
 * Token signs the claims with a key pair of this process, or for Facebook stores an answer under a
 * random token. Settings hands out Fetch, which gives the public key or that stored answer, so
 * both sides share the keys and the map of facts.
 */
#include "tests/driver/local_issuer.h"

#include <rhonabwy.h>

#include "backend/core/codes.h"
#include "backend/core/protocol.h"
#include "backend/core/value.h"

using namespace BackendParts;

namespace {
constexpr const char* KeyName = "local-key";

// Copies a string that the library allocated and gives it back through r_free. The text must not
// be null.
std::string Taken(char* text) { return std::unique_ptr<char, decltype(&r_free)>(text, r_free).get(); }

// Owns both keys and frees them, so it is passed by reference: a copy would free them a second
// time.
struct KeyPair {
    jwk_t *secret = nullptr, *published = nullptr;

    KeyPair() {
        r_jwk_init(&secret);
        r_jwk_init(&published);
        r_jwk_generate_key_pair(secret, published, R_KEY_TYPE_RSA, 2048, KeyName);
    }
    ~KeyPair() {
        r_jwk_free(secret);
        r_jwk_free(published);
    }
};

const KeyPair& OwnKeys() {
    static const KeyPair keys;
    return keys;
}

// Has the same key name as the published pair, so a forged token leads a check to the published
// key, and its signature doesn't fit.
const KeyPair& ForgersKeys() {
    static const KeyPair keys;
    return keys;
}

std::mutex factsMutex;
std::map<std::string, std::string> factsOfToken;  // Facebook's tokens say nothing by themselves

std::optional<std::string> Fetch(const std::string& address, const std::string& bearer) {
    if (bearer.empty()) return "{\"keys\":[" + Taken(r_jwk_export_to_json_str(OwnKeys().published, 0)) + "]}";
    const std::lock_guard lock(factsMutex);
    // Asked with the app's id and secret, the token is what follows the first "=" of the address,
    // so it has to be the sole parameter. With another bearer, that is the token itself. An
    // unknown token gets an empty answer.
    return factsOfToken[bearer == LocalIssuer::ClientId + "|secret" ? address.substr(address.find('=') + 1) : bearer];
}
}  // namespace

std::string LocalIssuer::Token(const Claims& claims) {
    // From ticks to seconds since 1970: an hour after the epoch becomes 3600.
    const int64_t expires = (claims.expires - Ticks::UnixEpoch) / Ticks::Second;
    if (claims.provider == SignInWay::Facebook) {
        const Values::Object facts{
            {"is_valid", !claims.isForged}, {"app_id", claims.audience}, {"user_id", claims.subject}, {"expires_at", expires}};
        const std::string token = Codes::Random(40);
        const std::lock_guard lock(factsMutex);
        // One answer serves both questions: "data" for the token's validity, "name" for the
        // person.
        factsOfToken[token] = boost::json::serialize(Values::Object{{"data", facts}, {"name", claims.name}});
        return token;
    }
    const std::string usualIssuer =
        claims.provider == SignInWay::Apple ? "https://appleid.apple.com" : "https://accounts.google.com";
    Values::Object fields{{"iss", claims.issuer.empty() ? usualIssuer : claims.issuer},
                          {"aud", claims.audience},
                          {"sub", claims.subject},
                          {"name", claims.name},
                          {"exp", expires}};
    if (!claims.nonceHash.empty()) fields["nonce"] = claims.nonceHash;
    // Comes second, so a raw nonce wins where both are given. Without either, the token has no
    // nonce.
    if (!claims.rawNonce.empty()) fields["nonce"] = Codes::Hash(claims.rawNonce);

    jwt_t* token = nullptr;
    r_jwt_init(&token);
    r_jwt_set_sign_alg(token, R_JWA_ALG_RS256);
    r_jwt_set_header_str_value(token, "kid", KeyName);
    r_jwt_set_full_claims_json_str(token, boost::json::serialize(fields).c_str());
    const std::string text = Taken(r_jwt_serialize_signed(token, (claims.isForged ? ForgersKeys() : OwnKeys()).secret, 0));
    r_jwt_free(token);
    return text;
}

ProviderSettings LocalIssuer::Settings() {
    return {.googleClientId = ClientId,
            .appleClientId = ClientId,
            .facebookAppId = ClientId,
            .facebookAppSecret = "secret",
            .fetch = Fetch};
}
