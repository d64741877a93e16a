#pragma once

#include "engine/data/reflection.h"

// Lists of records as they are stored and sent: {"array":[…]}.
namespace JsonUtils {
// Takes a bare list too. None for a text that is neither, with a warning that names `source`.
template <class T>
std::optional<std::vector<T>> FromJson(std::string_view json, std::string_view source = "JSON") {
    return ::FromJson<std::vector<T>>(json, source);
}

template <class T>
std::string ToJson(const std::vector<T>& array) {
    return "{\"array\":" + ::ToJson(array) + "}";
}
}  // namespace JsonUtils
