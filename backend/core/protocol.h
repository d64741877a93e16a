#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// What passes between a client and the backend, in the game's process as over the network.

enum class Outcome { Done, Failed, Denied, TimedOut, Offline, Cancelled };

enum class EDatabase { Default, Europe };  // the two trees

enum class EBackendOperation {
    Read,
    Exists,
    Update,  // value: child paths and their values; null removes
    Set,
    Remove,
    Swap,  // value: {"from", "to"}; answers whether the node still was "from"
    Add,
    Call,    // path: the function's name
    Upload,  // path: "gs://bucket/name"; value: {"type", "base64"}
    Address,
    Get,     // path: "/headers", "/time" or "/health"; needs no sign-in, and answers a text
    SignIn,  // path: one of SignInWay
    SignOut,
    Max
};

namespace SignInWay {
inline constexpr std::string_view Anonymous = "anonymous", Password = "password", Create = "create", Renew = "renew",
                                  Google = "Google", Facebook = "Facebook", Apple = "Apple";
}

// The errors that callers tell apart.
namespace BackendError {
inline constexpr std::string_view AddressInUse = "email address is already in use", NoUser = "no user record",
                                  WrongPassword = "password is invalid", BadAddress = "the address is badly formed",
                                  BadPassword = "a password has 6 to 128 characters", TooManyTries = "too many tries",
                                  Outdated = "others have written since", Busy = "busy", NoSession = "not signed in",
                                  TokenExpired = "the token has expired";
}

struct BackendRequest {
    EBackendOperation operation = EBackendOperation::Read;
    std::string path;
    std::string value;  // JSON; empty for none
    EDatabase database = EDatabase::Default;
    std::string token;  // of the session
    std::string id;     // random, on writes: a repeated one gets its first answer
    std::string tag;    // of a read: the hash of the value that the client has kept from an earlier one

    bool IsWrite() const;
    bool HashesPassword() const;  // which takes far longer than a frame
    bool IsOnGroups() const;
};

struct BackendResponse {
    Outcome outcome = Outcome::Failed;
    std::string value;  // JSON; empty where the node doesn't exist
    std::string error;
    int64_t ticks = 0;  // the server's clock; 0 where it never answered
    std::string tag;    // of a value that is worth keeping; where it is the request's, the value is unchanged and left out
};

// Whether it may name a node: 1 to 768 bytes of UTF-8, not only blanks, without . $ # [ ] / and control characters.
bool IsValidBackendKey(std::string_view key);

// The bodies of POST /call. Decoding gives none for whatever is not one.
namespace Wire {
std::string Encode(const BackendRequest& request);
std::string Encode(const BackendResponse& response);
std::optional<BackendRequest> DecodeRequest(std::string_view body);
std::optional<BackendResponse> DecodeResponse(std::string_view body);

std::string_view Name(EBackendOperation operation);
std::string_view Name(Outcome outcome);
}  // namespace Wire
