/*
 * Wraps libsodium for random codes, digests, signed texts, password hashes and Base64. Verified
 * signs the text again and compares, so both sides need the same key. Bad input to Verified or
 * FromBase64 gives an empty optional; a password hash that cannot be made throws.
 */
#include "backend/core/codes.h"

#include <sodium.h>

#include <array>

#include "backend/core/refusal.h"

using namespace BackendParts;

namespace {
constexpr std::string_view Letters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
constexpr int Base64Kind = sodium_base64_VARIANT_ORIGINAL;
using Digest = std::array<unsigned char, 32>;

// Runs before main, since libsodium has to be initialized before its other functions are used.
[[maybe_unused]] const int started = sodium_init();

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string Hex(const Digest& digest) {
    char text[2 * sizeof digest + 1];
    return sodium_bin2hex(text, sizeof text, digest.data(), digest.size());
}
}  // namespace

std::string Codes::Random(size_t length) {
    std::string code;
    while (code.size() < length) {
        Digest bytes;
        randombytes_buf(bytes.data(), bytes.size());
        for (const size_t byte : bytes) {
            // 256 is a multiple of 64, so the remainders are equally likely, and dropping 62 and
            // 63 keeps the letters so. With % 62, the first eight would come up more often.
            if (byte % 64 < Letters.size() && code.size() < length) code += Letters[byte % 64];
        }
    }
    return code;
}

std::string Codes::Hash(std::string_view text) {
    Digest digest;
    crypto_hash_sha256(digest.data(), Bytes(text), text.size());
    return Hex(digest);
}

std::string Codes::Signed(std::string_view text, std::string_view key) {
    Digest signature;
    crypto_generichash(signature.data(), signature.size(), Bytes(text), text.size(), Bytes(key), key.size());
    return std::string(text).append(".").append(Hex(signature));
}

std::optional<std::string> Codes::Verified(std::string_view signedText, std::string_view key) {
    // The signature has no dot, so the last one divides: "a.b.<signature>" gives "a.b". Without a
    // dot the whole counts as text, and the sizes below differ.
    const std::string_view text = signedText.substr(0, signedText.rfind('.'));
    const std::string expected = Signed(text, key);
    // The sizes are compared first, since sodium_memcmp reads as many bytes of both. Its time does
    // not tell where they differ.
    if (expected.size() != signedText.size() || sodium_memcmp(expected.data(), signedText.data(), expected.size())) return {};
    return std::string(text);
}

std::string Codes::HashPassword(std::string_view password, bool isCheap) {
    char hash[crypto_pwhash_STRBYTES];
    const size_t passes = isCheap ? crypto_pwhash_OPSLIMIT_MIN : crypto_pwhash_OPSLIMIT_INTERACTIVE;
    const size_t memory = isCheap ? crypto_pwhash_MEMLIMIT_MIN : crypto_pwhash_MEMLIMIT_INTERACTIVE;
    // Hashing fails when its memory cannot be had. The result contains salt and limits, so
    // IsPassword need not know whether it was cheap.
    Require(crypto_pwhash_str(hash, password.data(), password.size(), passes, memory) == 0, BackendError::Busy);
    return hash;
}

bool Codes::IsPassword(std::string_view password, const std::string& hash) {
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

std::string Codes::ToBase64(std::string_view bytes) {
    std::string text(sodium_base64_encoded_len(bytes.size(), Base64Kind), '\0');
    sodium_bin2base64(text.data(), text.size(), Bytes(bytes), bytes.size(), Base64Kind);
    // The encoded length includes a terminating zero.
    text.pop_back();
    return text;
}

std::optional<std::string> Codes::FromBase64(std::string_view text) {
    std::string bytes(text.size(), '\0');
    size_t size = 0;
    // With no characters to ignore and no end pointer, a space or anything behind the Base64 text
    // makes it fail.
    if (sodium_base642bin(reinterpret_cast<unsigned char*>(bytes.data()), bytes.size(), text.data(), text.size(), nullptr, &size,
                          nullptr, Base64Kind)) {
        return {};
    }
    bytes.resize(size);
    return bytes;
}
