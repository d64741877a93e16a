#include "engine/data/crypto.h"

#include <sodium.h>

namespace {
void StartSodium() {
    static const bool isReady = sodium_init() >= 0;
    if (!isReady) throw std::runtime_error("the system has no source of randomness");
}
}  // namespace

std::string Crypto::RandomBytes(size_t count) {
    StartSodium();
    std::string bytes(count, '\0');
    randombytes_buf(bytes.data(), count);
    return bytes;
}

uint32_t Crypto::RandomBelow(uint32_t limit) {
    StartSodium();
    return randombytes_uniform(limit);
}

std::string Crypto::Sha256(std::string_view bytes) {
    std::string hash(crypto_hash_sha256_BYTES, '\0');
    crypto_hash_sha256(reinterpret_cast<uint8_t*>(hash.data()), reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
    return Hex(hash);
}

std::string Crypto::PasswordHash(std::string_view password) {
    StartSodium();
    char hash[crypto_pwhash_STRBYTES];
    const int result = crypto_pwhash_str(hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                                         crypto_pwhash_MEMLIMIT_INTERACTIVE);
    return result == 0 ? hash : "";
}

std::string Crypto::Hex(std::string_view bytes) {
    std::string text(2 * bytes.size(), '\0');
    sodium_bin2hex(text.data(), text.size() + 1, reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
    return text;
}
