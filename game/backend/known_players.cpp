#include "game/backend/known_players.h"

#include "backend/core/name_rule.h"
#include "engine/data/crypto.h"
#include "engine/data/reflection.h"
#include "engine/data/unicode.h"
#include "engine/device/secrets.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/waiting_saves.h"

namespace {
using IdsByHash = std::map<std::string, KnownPlayers::Ids>;

struct StoredPlayers {
    std::string salt;
    IdsByHash ids;         // as earlier builds kept them, which left the vowel signs out of names
    IdsByHash idsOfWhole;  // the same name, however a keyboard puts its marks together
};

constexpr std::string_view SecretKey = "KnownPlayers";
}  // namespace

RECORD(StoredPlayers, salt, ids, idsOfWhole)

namespace {
StoredPlayers Stored() {
    const std::string text = Secrets::Get(SecretKey);
    StoredPlayers players =
        text.empty() ? StoredPlayers() : FromJson<StoredPlayers>(text, "known players").value_or(StoredPlayers());
    if (players.salt.empty()) players.salt = Crypto::Hex(Crypto::RandomBytes(Crypto::SaltBytes));
    return players;
}

std::string HashOf(const StoredPlayers& players, std::string_view address, std::string_view password) {
    return Crypto::KeyFromPassword(Join(Unicode::Lower(address), "\n", password), players.salt);
}

bool HasSaveHere(const std::string& userId) {
    return userId == SaveManager::Instance()->GetPreviousServerUserId() || WaitingSaves::Has(userId);
}
}  // namespace

KnownPlayers::Ids KnownPlayers::IdsOf(std::string_view address, std::string_view password) {
    const StoredPlayers players = Stored();
    const auto find = [&](const IdsByHash& ids, std::string_view name) {
        const auto known = ids.empty() ? ids.end() : ids.find(HashOf(players, name, password));
        return known == ids.end() ? Ids() : known->second;
    };
    Ids found = find(players.idsOfWhole, BackendParts::NameRule::ComposedAddress(address));
    for (const std::string& id : find(players.ids, BackendParts::NameRule::EarlierAddress(address))) {
        if (std::ranges::count(found, id) == 0) found.push_back(id);
    }
    return found;
}

void KnownPlayers::Remember(std::string_view address, std::string_view password, std::string_view userId) {
    StoredPlayers players = Stored();
    Ids& ids = players.idsOfWhole[HashOf(players, BackendParts::NameRule::ComposedAddress(address), password)];
    if (std::ranges::count(ids, userId) == 0) ids.emplace_back(userId);
    for (IdsByHash* known : {&players.ids, &players.idsOfWhole}) {
        std::erase_if(*known, [](const auto& player) { return std::ranges::none_of(player.second, HasSaveHere); });
    }
    if (const std::string text = ToJson(players); text != Secrets::Get(SecretKey)) Secrets::Set(SecretKey, text);
}

bool KnownPlayers::IsKnown(std::string_view userId) {
    const StoredPlayers players = Stored();
    const auto isHis = [&](const auto& player) { return std::ranges::count(player.second, userId) > 0; };
    return std::ranges::any_of(players.ids, isHis) || std::ranges::any_of(players.idsOfWhole, isHis);
}
