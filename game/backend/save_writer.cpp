#include "game/backend/save_writer.h"

#include "engine/data/crypto.h"
#include "game/backend/player_record.h"
#include "game/backend/server_manager.h"
#include "game/backend/transport/backend.h"
#include "game/core/save/device_counts.h"
#include "game/core/save/save_store.h"

namespace {
constexpr float CollectSeconds = 1;
constexpr size_t MostValuesInAnUpdate = 998;  // and the last one's counts, and the writer
constexpr int BytesOfWriter = 8;

// None for the counts themselves, which go with their value.
template <class Values>
Values WithItsCounts(std::string_view key, const Values& values) {
    Values part;
    const bool isCounts = key.ends_with(DeviceCounts::Ending);
    if (isCounts && values.contains(key.substr(0, key.size() - DeviceCounts::Ending.size()))) return part;
    part.insert(*values.find(key));
    if (const auto counts = values.find(Join(key, DeviceCounts::Ending)); counts != values.end()) part.insert(*counts);
    return part;
}
}  // namespace

void SaveWriter::Bind(DatabaseReference record, std::string_view lastWriting) {
    Send();
    m_NewestUpdate.clear();
    m_Record = std::move(record);
    m_Writer = Crypto::Hex(Crypto::RandomBytes(BytesOfWriter));
    m_LastWriting = lastWriting.substr(0, lastWriting.find('/'));
}

void SaveWriter::Write(std::string_view key, std::optional<std::string> value) {
    // A balance and what each device has moved in it travel together.
    if (m_Collected.size() >= MostValuesInAnUpdate && !key.ends_with(DeviceCounts::Ending)) Send();
    if (m_Collected.empty()) m_Deadline = Time::RealUnits() + Time::ToUnits(CollectSeconds);
    m_Collected.insert_or_assign(std::string(key), std::move(value));
}

void SaveWriter::Send() {
    if (!m_Collected.empty()) SendUpdate(std::exchange(m_Collected, {}));
}

void SaveWriter::SendIfDue() {
    if (Time::RealUnits() >= m_Deadline) Send();
}

void SaveWriter::SendUpdate(Values values) {
    const int64_t update = ++m_LastUpdate;
    StoreChanges changes;
    for (const auto& [key, value] : values) {
        const std::string name = ServerManager::ValidateDatabaseKey(key);
        if (!IsValidBackendKey(name)) {  // with a "/" it would even be another place
            Log::Warning("The backend can't take the key ", key);
            continue;
        }
        changes[name] = value;
        m_NewestUpdate[key] = update;
    }
    if (changes.empty()) return;
    changes[std::string(WriterKey)] = Join(m_Writer, ".", update, "/", m_LastWriting);
    const auto onAnswer = [this, update, values = std::move(values)](const Answer& answer) { OnAnswer(values, update, answer); };
    m_Record.store->Update(m_Record.path, changes, Reply(onAnswer));
}

// A refused update goes again value by value, so that a bad one costs only itself; but no value after a newer one, and a balance
// never without what each device has moved in it.
// What isn't confirmed stays marked in the save, for the next catching up.
void SaveWriter::OnAnswer(const Values& values, int64_t update, const Answer& answer) {
    const bool isRefused =
        answer.outcome == Outcome::Denied || (answer.outcome == Outcome::Failed && answer.error != BackendError::Busy);
    for (const auto& [key, value] : values) {
        const auto newest = m_NewestUpdate.find(key);
        if (newest == m_NewestUpdate.end() || newest->second != update) continue;
        if (answer.error == BackendError::Outdated) return onOutdated();
        m_NewestUpdate.erase(newest);
        if (m_Collected.contains(key)) continue;

        if (answer.IsDone() && value) SaveStore::Confirm(key, *value);
        if (!isRefused) continue;
        const Values part = WithItsCounts(key, values);
        if (part.size() == values.size()) Log::Warning("The backend refused the value of ", key);
        if (part.size() < values.size()) SendUpdate(part);
    }
}
