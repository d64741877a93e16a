/*
 * Translates requests and responses to JSON bodies and back, and answers a few questions about
 * requests and keys. The value of a call is JSON text already: encoding splices it into the body,
 * decoding takes it out of the parsed body and serializes it again. Operations and outcomes travel
 * by name, through tables that both directions share. A body without a known operation or outcome
 * decodes to nothing.
 */
#include "backend/core/protocol.h"

#include <unicode/utf8.h>

#include <algorithm>
#include <array>

#include "backend/core/value.h"

using namespace BackendParts;

namespace {
constexpr size_t LongestKey = 768, MostValues = 25'000;
// In the order of the enum: Name takes the enum's number as index, and Named turns the position
// found back into the enum.
constexpr std::array<std::string_view, 6> OutcomeNames{"Done", "Failed", "Denied", "TimedOut", "Offline", "Cancelled"};
// The same order as in EBackendOperation. A new operation needs its name at the same place, as the
// compiler would fill a missing last one with an empty text.
constexpr std::array<std::string_view, size_t(EBackendOperation::Max)> OperationNames{
    "Read", "Exists", "Update", "Set", "Remove", "Swap", "Add", "Call", "Upload", "Address", "Get", "SignIn", "SignOut"};

template <class Enum>
std::optional<Enum> Named(const auto& names, std::string_view name) {
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? std::nullopt : std::optional(Enum(found - names.begin()));
}

// The value is JSON already, and may be large.
std::string WithValue(const Values::Object& fields, std::string_view value) {
    std::string body = boost::json::serialize(fields);
    if (value.empty()) return body;
    constexpr std::string_view Name = ",\"value\":";
    // Takes off the closing brace and puts it back behind the value: {"id":"7"} with the value 5
    // becomes {"id":"7","value":5}. The leading comma needs at least one field before it, which
    // both callers give.
    body.pop_back();
    body.reserve(body.size() + Name.size() + value.size() + 1);
    return body.append(Name).append(value).append("}");
}

// More than any call has. Once read, each would take many times its bytes, and a few such calls the memory. Before each value but
// the outermost stands one of these signs.
bool HasTooManyValues(std::string_view json) {
    // {"a":[1,2]} counts 3: the brace stands for the array, the bracket for 1 and the comma for 2.
    // The scan allocates nothing, so it can run before the parser does.
    size_t values = 0;
    bool isInText = false;
    for (size_t index = 0; index < json.size(); ++index) {
        const char sign = json[index];
        if (sign == '"') isInText = !isInText;
        // Otherwise the quote in \" would seem to end the text, and from there on commas within
        // texts would count and real ones would not.
        if (sign == '\\') ++index;  // with what it stands for
        if (!isInText && (sign == ',' || sign == '[' || sign == '{')) ++values;
    }
    return values > MostValues;
}

std::string ValueIn(const Value& body) {
    const Value& value = Values::Child(body, "value");
    // A null value comes out as the empty text, which means "none" in requests and responses.
    return value.is_null() ? "" : boost::json::serialize(value);
}
}  // namespace

bool BackendRequest::IsWrite() const {
    using enum EBackendOperation;
    return operation == Update || operation == Set || operation == Remove || operation == Swap || operation == Add ||
           operation == Upload || operation == SignOut;
}

bool BackendRequest::HashesPassword() const {
    return operation == EBackendOperation::SignIn && (path == SignInWay::Password || path == SignInWay::Create);
}

// Leading slashes don't matter: in "/studyGroups/a" both searches give 1. In "users/studyGroups"
// they give 6 and 0, so a later part of that name doesn't count.
bool BackendRequest::IsOnGroups() const { return path.find("studyGroups") == path.find_first_not_of('/'); }

bool IsValidBackendKey(std::string_view key) {
    // Counted in bytes, not letters. An empty key has no character other than a blank either, and
    // is refused here.
    if (key.size() > LongestKey || key.find_first_not_of(' ') == key.npos) return false;
    for (size_t offset = 0; offset < key.size();) {
        UChar32 letter = 0;
        // Moves offset behind the whole letter, and gives a negative one for broken UTF-8, which
        // the next test refuses along with the control characters.
        U8_NEXT(key.data(), offset, key.size(), letter);
        const bool isControl = letter < ' ' || (letter >= 0x7f && letter < 0xa0);  // a broken letter is below 0
        // The bound must be tested before the cast: cut to a char, U+012E would be 0x2E and be
        // refused as a dot.
        if (isControl || (letter < 0x7f && std::string_view(".$#[]/").find(char(letter)) != key.npos)) return false;
    }
    return true;
}

// Throws for Max, which has no name.
std::string_view Wire::Name(EBackendOperation operation) { return OperationNames.at(size_t(operation)); }
std::string_view Wire::Name(Outcome outcome) { return OutcomeNames.at(size_t(outcome)); }

std::string Wire::Encode(const BackendRequest& request) {
    return WithValue({{"id", request.id},
                      {"operation", Name(request.operation)},
                      {"database", request.database == EDatabase::Europe ? "E" : "D"},
                      {"path", request.path},
                      {"token", request.token},
                      {"tag", request.tag}},
                     request.value);
}

std::string Wire::Encode(const BackendResponse& response) {
    return WithValue({{"outcome", Name(response.outcome)},
                      {"error", response.error},
                      {"ticks", std::to_string(response.ticks)},
                      {"tag", response.tag}},
                     response.value);
}

std::optional<BackendRequest> Wire::DecodeRequest(std::string_view body) {
    // Too many values and broken JSON both end as null, which names no operation, so the caller
    // gets nothing in either case. The count has to come before the parsing, whose memory it
    // limits.
    const Value fields = HasTooManyValues(body) ? Value() : Values::Parse(body).value_or(nullptr);
    const auto operation = Named<EBackendOperation>(OperationNames, Values::Text(fields, "operation"));
    if (!operation) return {};
    // Only the operation decides whether this is a request. Any database but "E" means the default
    // one.
    return BackendRequest{.operation = *operation,
                          .path = Values::Text(fields, "path"),
                          .value = ValueIn(fields),
                          .database = Values::Text(fields, "database") == "E" ? EDatabase::Europe : EDatabase::Default,
                          .token = Values::Text(fields, "token"),
                          .id = Values::Text(fields, "id"),
                          .tag = Values::Text(fields, "tag")};
}

std::optional<BackendResponse> Wire::DecodeResponse(std::string_view body) {
    // Responses aren't counted first; MostValues binds requests alone.
    const Value fields = Values::Parse(body).value_or(nullptr);
    const auto outcome = Named<Outcome>(OutcomeNames, Values::Text(fields, "outcome"));
    if (!outcome) return {};
    // Ticks are sent as text and read back as a whole number, or 0 where there is none.
    return BackendResponse{.outcome = *outcome,
                           .value = ValueIn(fields),
                           .error = Values::Text(fields, "error"),
                           .ticks = Values::Whole(Values::Child(fields, "ticks")).value_or(0),
                           .tag = Values::Text(fields, "tag")};
}
