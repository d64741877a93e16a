#include "game/backend/known_players.h"

#include "backend/core/name_rule.h"
#include "engine/data/crypto.h"
#include "engine/data/reflection.h"
#include "engine/device/secrets.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/waiting_saves.h"

namespace {
struct StoredPlayers {
    std::string salt;
    std::map<std::string, KnownPlayers::Ids> ids;  // by the hash
};

constexpr std::string_view SecretKey = "KnownPlayers";
}  // namespace

RECORD(StoredPlayers, salt, ids)

namespace {
StoredPlayers Stored() {
    const std::string text = Secrets::Get(SecretKey);
    StoredPlayers players =
        text.empty() ? StoredPlayers() : FromJson<StoredPlayers>(text, "known players").value_or(StoredPlayers());
    if (players.salt.empty()) players.salt = Crypto::Hex(Crypto::RandomBytes(Crypto::SaltBytes));
    return players;
}

std::string HashOf(const StoredPlayers& players, std::string_view address, std::string_view password) {
    return Crypto::KeyFromPassword(Join(BackendParts::NameRule::AddressKey(address), "\n", password), players.salt);
}

bool HasSaveHere(const std::string& userId) {
    return userId == SaveManager::Instance()->GetPreviousServerUserId() || WaitingSaves::Has(userId);
}
}  // namespace

KnownPlayers::Ids KnownPlayers::IdsOf(std::string_view address, std::string_view password) {
    const StoredPlayers players = Stored();
    const auto known = players.ids.empty() ? players.ids.end() : players.ids.find(HashOf(players, address, password));
    return known == players.ids.end() ? Ids() : known->second;
}

void KnownPlayers::Remember(std::string_view address, std::string_view password, std::string_view userId) {
    StoredPlayers players = Stored();
    Ids& ids = players.ids[HashOf(players, address, password)];
    if (std::ranges::count(ids, userId) == 0) ids.emplace_back(userId);
    std::erase_if(players.ids, [](const auto& player) { return std::ranges::none_of(player.second, HasSaveHere); });
    if (const std::string text = ToJson(players); text != Secrets::Get(SecretKey)) Secrets::Set(SecretKey, text);
}
