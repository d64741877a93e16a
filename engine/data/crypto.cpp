/*
 * Wraps libsodium for random numbers, hashes and keys made from passwords. What draws randomness
 * or works on a password calls StartSodium first; Sha256 and Hex do without. Hashes and keys leave
 * as text, never as raw bytes.
 */
#include "engine/data/crypto.h"

#include <sodium.h>

namespace {
void StartSodium() {
    // Runs once, even with several threads. sodium_init gives 1 when the library is already set
    // up, which is fine too.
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

std::string Crypto::KeyFromPassword(std::string_view password, std::string_view salt) {
    constexpr size_t Memory = 8 << 20;
    StartSodium();
    uint8_t key[32], saltBytes[crypto_pwhash_SALTBYTES];
    // crypto_pwhash wants a salt of one fixed length, and the hash brings a text of any length to
    // it. Changing this step, the memory or the limits changes every key, so earlier ones would no
    // longer be found.
    crypto_generichash(saltBytes, sizeof saltBytes, reinterpret_cast<const uint8_t*>(salt.data()), salt.size(), nullptr, 0);
    const int result = crypto_pwhash(key, sizeof key, password.data(), password.size(), saltBytes,
                                     crypto_pwhash_OPSLIMIT_INTERACTIVE, Memory, crypto_pwhash_ALG_DEFAULT);
    if (result != 0) throw std::runtime_error("no memory for a password's key");
    return Hex({reinterpret_cast<const char*>(key), sizeof key});
}

std::string Crypto::Hex(std::string_view bytes) {
    std::string text(2 * bytes.size(), '\0');
    // The extra byte is the closing zero, which falls on the string's own: 3 bytes take 6 digits
    // and a zero.
    sodium_bin2hex(text.data(), text.size() + 1, reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
    return text;
}
