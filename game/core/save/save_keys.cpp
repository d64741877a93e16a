/*
 * Finds the table row that a stored key belongs to, by the fixed text before any "%U", and tells
 * whether a stored text can be parsed as that row's kind.
 */
#include "game/core/save/save_keys.h"

#include <algorithm>
#include <array>

#include "game/core/save/saved.h"

bool SaveKey::CanRead(std::string_view value) const {
    switch (kind) {
        case Integer: return Saved::Parse<int>(value).has_value();
        case Flag:
        case CapitalFlag: return Saved::Parse<bool>(value).has_value();
        case Float: return Saved::Parse<float>(value).has_value();
        case Ticks: return Saved::Parse<DateTime>(value).has_value();
        // Names and texts pass unchecked: whether a name is still a member of its enumeration
        // shows only when it is read.
        default: return true;
    }
}

const SaveKey* SaveKey::Of(std::string_view storedKey) {
    // A save may hold ten thousand keys, and each is looked up several times where two copies meet.
    static constexpr auto Stems = [] {
        std::array<std::string_view, std::size(SaveKeys::All)> stems;
        // "LevelStars.%U1.%U2" gives "LevelStars."; without "%U" the whole name stays, which is
        // how a family is told from a single key below.
        std::ranges::transform(SaveKeys::All, stems.begin(),
                               [](const SaveKey& key) { return key.name.substr(0, key.name.find("%U")); });
        return stems;
    }();
    for (size_t index = 0; index < Stems.size(); ++index) {
        const std::string_view stem = Stems[index];
        if (storedKey.empty() || stem.front() != storedKey.front() || !storedKey.starts_with(stem)) continue;
        const SaveKey& key = SaveKeys::All[index];
        const bool isFamily = stem.size() < key.name.size();
        // A single key must match in full: "PlayerLogInDateCount" also starts with
        // "PlayerLogInDate", but goes on to its own row.
        if (isFamily || storedKey.size() == stem.size()) return &key;
    }
    return nullptr;
}
