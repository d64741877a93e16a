/*
 * Helps with JSON values used as trees and with the paths through them. Lookups don't fail: a
 * child that is absent or would lie below a leaf is null, so At can follow any path. They give
 * references into the value passed in, which has to outlive them. Put builds and prunes parents on
 * its way, and InOrder sorts keys by PlaceOf, which relies on Whole.
 */
#include "backend/core/value.h"

#include <algorithm>
#include <charconv>
#include <ranges>

namespace BackendParts {

namespace {
constexpr size_t DeepestJson = 32;

void WriteInOrder(const Value& value, std::string& json) {
    if (!value.is_object()) return void(json += boost::json::serialize(value));
    std::vector<std::pair<Values::KeyPlace, const Value*>> entries;
    for (const auto& [key, child] : value.get_object()) entries.emplace_back(Values::PlaceOf(key), &child);
    // The place holds the key itself, and keys differ within an object, so the pointers are never
    // compared.
    std::ranges::sort(entries);
    json += '{';
    for (const auto& [place, child] : entries) {
        // An opening brace is last just after the object was begun, since no written value ends
        // with one.
        if (json.back() != '{') json += ',';
        json.append(boost::json::serialize(boost::json::string_view(std::get<std::string_view>(place)))).append(":");
        WriteInOrder(*child, json);
    }
    json += '}';
}
}  // namespace

Path Paths::Split(std::string_view text) {
    Path path;
    for (const auto part : std::views::split(text, '/')) {
        if (!part.empty()) path.emplace_back(part.begin(), part.end());
    }
    return path;
}

std::string Paths::Joined(PathView path) {
    std::string text;
    for (const std::string& key : path) text.append(text.empty() ? "" : "/").append(key);
    return text;
}

Path Paths::Below(PathView path, std::string_view key) {
    Path below(path.begin(), path.end());
    below.emplace_back(key);
    return below;
}

std::optional<Value> Values::Parse(std::string_view json) {
    if (json.empty()) return Value();
    boost::json::parse_options options;
    options.max_depth = DeepestJson;
    boost::json::error_code error;
    Value value = boost::json::parse(json, error, {}, options);
    if (error) return {};
    return value;
}

const Value& Values::Child(const Value& parent, std::string_view key) {
    // Static, because the reference has to stay valid after the call.
    static const Value absent;
    const Value* child = Children(parent).if_contains(key);
    return child ? *child : absent;
}

const Value& Values::At(const Value& root, PathView path) {
    return path.empty() ? root : At(Child(root, path.front()), path.subspan(1));
}

const Values::Object& Values::Children(const Value& parent) {
    static const Object none;
    return parent.is_object() ? parent.get_object() : none;
}

// Removing x/y from {"x": {"y": 1}} empties x, which is erased, and so the root becomes null.
// Below a leaf, null changes nothing, while a value replaces the leaf with an object.
void Values::Put(Value& root, PathView path, Value value) {
    if (path.empty()) return void(root = std::move(value));
    if (!root.is_object() && value.is_null()) return;
    Object& children = root.is_object() ? root.get_object() : root.emplace_object();
    // Adds a null child where there was none; if it is still null after the step down, it is
    // erased again.
    Value& child = children[path.front()];
    Put(child, path.subspan(1), std::move(value));
    if (child.is_null()) children.erase(path.front());
    if (children.empty()) root = nullptr;
}

std::string Values::Text(const Value& leaf) {
    if (leaf.is_string()) return std::string(leaf.get_string());
    return leaf.is_null() || leaf.is_structured() ? "" : boost::json::serialize(leaf);
}

std::string Values::Text(const Value& parent, std::string_view key) { return Text(Child(parent, key)); }

std::optional<int64_t> Values::Whole(std::string_view text) {
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be a number that fits: "12a", an empty text and one beyond 64 bits
    // give none.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::optional<int64_t> Values::Whole(const Value& leaf) { return Whole(Text(leaf)); }

Values::KeyPlace Values::PlaceOf(std::string_view key) {
    const auto number = Whole(key);
    // 9 gives (false, 9), 10 gives (false, 10) and a gives (true, 0), which is also their order.
    // 07 and 7 tie as numbers and go by their text.
    return {!number, number.value_or(0), key};
}

std::string Values::InOrder(const Value& value) {
    std::string json;
    if (!value.is_null()) WriteInOrder(value, json);
    return json;
}

}  // namespace BackendParts
