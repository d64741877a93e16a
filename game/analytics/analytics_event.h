#pragma once

#include <string>
#include <variant>
#include <vector>

#include "engine/data/enums.h"

// A text, a whole number or a decimal one. Flags and members of enumerations go as texts.
struct AnalyticsValue : std::variant<std::monostate, std::string, int64_t, double> {
    AnalyticsValue() = default;  // leaves its parameter out
    AnalyticsValue(std::string text) : variant(std::move(text)) {}
    AnalyticsValue(std::string_view text) : variant(std::string(text)) {}
    AnalyticsValue(const char* text) : variant(std::string(text)) {}
    AnalyticsValue(bool flag) : variant(flag ? "True" : "False") {}
    AnalyticsValue(int number) : variant(int64_t{number}) {}
    AnalyticsValue(float number) : variant(double{number}) {}
    template <class E>
    requires std::is_enum_v<E> AnalyticsValue(E member) : variant(std::string(Enum::Name(member))) {}

    AnalyticsValue If(bool isSent) const { return isSent ? *this : AnalyticsValue(); }
};

struct AnalyticsParameter {
    std::string_view name;
    AnalyticsValue value;
};

struct AnalyticsEvent {
    std::string name;
    std::vector<AnalyticsParameter> parameters;  // in their order
};
