#pragma once

#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <boost/json/value.hpp>
#include <optional>
#include <span>
#include <string>
#include <tuple>
#include <vector>

namespace BackendParts {

// A node of the tree with all below it. Null is absent.
using Value = boost::json::value;

using Path = std::vector<std::string>;
using PathView = std::span<const std::string>;

namespace Paths {
Path Split(std::string_view text);  // skips empty parts
std::string Joined(PathView path);
Path Below(PathView path, std::string_view key);
}  // namespace Paths

namespace Values {
using Object = boost::json::object;

std::optional<Value> Parse(std::string_view json);  // none for a bad or too deeply nested text; null for an empty one

const Value& Child(const Value& parent, std::string_view key);
const Value& At(const Value& root, PathView path);
const Object& Children(const Value& parent);  // none of a leaf
// Null removes, and takes along the parents that it leaves without children.
void Put(Value& root, PathView path, Value value);

std::string Text(const Value& leaf);  // 3 and "3" are both "3"; empty for an object
std::string Text(const Value& parent, std::string_view key);
std::optional<int64_t> Whole(std::string_view text);
std::optional<int64_t> Whole(const Value& leaf);
inline std::optional<int64_t> Whole(const std::string& text) { return Whole(std::string_view(text)); }

// Whole-number keys come first and ascending, then the others by their bytes.
using KeyPlace = std::tuple<bool /*is no number*/, int64_t, std::string_view>;
KeyPlace PlaceOf(std::string_view key);

// As JSON, with its keys in that order. Empty for null.
std::string InOrder(const Value& value);
}  // namespace Values

}  // namespace BackendParts
