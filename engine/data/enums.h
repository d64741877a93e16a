#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/data/for_each.h"

struct EnumMember {
    std::string_view name;
    int value;
};

struct EnumMembers : std::vector<EnumMember> {
    using vector::vector;

    std::string_view NameOf(int value) const;
    std::optional<int> ValueOf(std::string_view name) const;
    int Sentinel() const;

    // Whether none is missing before MaxCount or Max.
    static constexpr bool AreAll(std::initializer_list<EnumMember> members) {
        const EnumMember &first = *members.begin(), &last = *(members.end() - 1);
        return !last.name.starts_with("Max") || last.value - first.value + 1 == std::ssize(members);
    }
};

template <class E>
const EnumMembers& MembersOf();

// In one .cpp, outside any namespace and above its first use:  ENUM(EMood, Happy, Sad, MaxCount)
#define ENUM(Type, ...)                                                                                       \
    template <>                                                                                               \
    const EnumMembers& MembersOf<Type>() {                                                                    \
        using Self = Type;                                                                                    \
        static_assert(EnumMembers::AreAll({FOR_EACH(ENUM_MEMBER, __VA_ARGS__)}), "ENUM leaves a member out"); \
        static const EnumMembers members{FOR_EACH(ENUM_MEMBER, __VA_ARGS__)};                                 \
        return members;                                                                                       \
    }
#define ENUM_MEMBER(name) EnumMember{#name, static_cast<int>(Self::name)},

namespace Enum {
// Empty for a value that is no member.
template <class E>
std::string_view Name(E value) {
    return MembersOf<E>().NameOf(static_cast<int>(value));
}

template <class E>
std::optional<E> Find(std::string_view name) {
    const auto value = MembersOf<E>().ValueOf(name);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

// An unknown name gives the member MaxCount or Max; where there is none, the first.
template <class E>
E Parse(std::string_view name) {
    const auto value = Find<E>(name);
    return value ? *value : static_cast<E>(MembersOf<E>().Sentinel());
}

// Without MaxCount and Max.
template <class E>
std::vector<E> Values() {
    std::vector<E> values;
    for (const auto& [name, value] : MembersOf<E>()) {
        if (name != "MaxCount" && name != "Max") values.push_back(static_cast<E>(value));
    }
    return values;
}
}  // namespace Enum
