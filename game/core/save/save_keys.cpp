#include "game/core/save/save_keys.h"

#include "game/core/save/saved.h"

bool SaveKey::CanRead(std::string_view value) const {
    switch (kind) {
        case Integer: return Saved::Parse<int>(value).has_value();
        case Flag:
        case CapitalFlag: return Saved::Parse<bool>(value).has_value();
        case Float: return Saved::Parse<float>(value).has_value();
        case Ticks: return Saved::Parse<DateTime>(value).has_value();
        default: return true;
    }
}

const SaveKey* SaveKey::Of(std::string_view storedKey) {
    for (const SaveKey& key : SaveKeys::All) {
        const size_t parameter = key.name.find("%U");
        if (parameter == key.name.npos ? storedKey == key.name : storedKey.starts_with(key.name.substr(0, parameter)))
            return &key;
    }
    return nullptr;
}
