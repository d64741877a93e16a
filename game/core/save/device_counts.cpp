#include "game/core/save/device_counts.h"

#include "engine/data/crypto.h"
#include "engine/data/files.h"
#include "engine/data/reflection.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/save/saved.h"
#include "game/core/util/random_code_manager.h"

namespace {
constexpr int LettersOfCopy = 8;
constexpr int64_t MostCounted = 1'000'000'000'000;  // a damaged text must not overflow the sums

// Not the device's id: a guest may have begun anew here before the account comes back whose save has counted on this device, too.
// Where the data folder was copied, each copy counts apart. Others see only the hash, and its secret half stays on the device.
std::string ThisCopy() {
    const Saved secret("CopyID");
    if (secret.Text().empty()) secret.Set(RandomCodeManager::Instance()->GetRandomCharacters(LettersOfCopy));
    return Crypto::Sha256(secret.Text() + Files::FolderMark()).substr(0, LettersOfCopy);
}
}  // namespace

DeviceCounts::DeviceCounts(std::string_view stored) {
    if (stored.empty()) return;
    if (auto counts = FromJson<decltype(m_Counts)>(stored, "counts by device")) m_Counts = std::move(*counts);
    for (auto& [name, devices] : m_Counts) {
        for (auto& [device, count] : devices) count = std::clamp<int64_t>(count, 0, MostCounted);
    }
}

DeviceCounts DeviceCounts::Beside(std::string_view key) {
    return DeviceCounts(SaveManager::Instance()->FetchData(Join(key, Ending)));
}

void DeviceCounts::KeepBeside(std::string_view key, bool isOnlyLocalSave) const {
    SaveManager& save = *SaveManager::Instance();
    const std::string place = Join(key, Ending), text = Text();
    // Unsent counts go along with their value, which may set out now.
    if (save.FetchData(place) != text || SaveStore::IsUnsent(place)) save.SaveData(place, text, isOnlyLocalSave);
}

std::string DeviceCounts::Text() const { return m_Counts.empty() ? "" : ToJson(m_Counts); }

void DeviceCounts::Add(std::string_view name, int64_t amount) { m_Counts[std::string(name)][ThisCopy()] += amount; }

void DeviceCounts::AddOnce(std::string_view name, std::string_view gift, int64_t amount) {
    m_Counts[std::string(name)][std::string(gift)] = amount;
}

void DeviceCounts::Unite(const DeviceCounts& other) {
    for (const auto& [name, counts] : other.m_Counts) {
        Counts& own = m_Counts[name];
        for (const auto& [device, count] : counts) own[device] = std::max(own[device], count);
    }
}

int64_t DeviceCounts::Sum(std::string_view name) const {
    int64_t sum = 0;
    const auto counts = m_Counts.find(name);
    if (counts == m_Counts.end()) return 0;
    for (const auto& [device, count] : counts->second) sum += count;
    return sum;
}

DeviceCounts::EAge DeviceCounts::AgeBeside(const DeviceCounts& other, std::string_view name) const {
    DeviceCounts united = *this;
    united.Unite(other);
    const bool knowsAll = united.Sum(name) == Sum(name), otherKnowsAll = united.Sum(name) == other.Sum(name);
    if (knowsAll) return otherKnowsAll ? EAge::Same : EAge::Newer;
    return otherKnowsAll ? EAge::Older : EAge::Apart;
}
