#include "game/backend/save_writer.h"

#include "engine/data/crypto.h"
#include "game/backend/player_record.h"
#include "game/backend/retry_pause.h"
#include "game/backend/server_manager.h"
#include "game/backend/transport/backend.h"
#include "game/core/save/device_counts.h"
#include "game/core/save/save_store.h"

namespace {
constexpr float CollectSeconds = 1;
constexpr size_t MostValuesInAnUpdate = 998;  // and the last one's counts, and the writer
constexpr int BytesOfWriter = 8;

// A balance and what each device has moved in it travel together.
std::string_view KeyWithCounts(std::string_view key) {
    return key.ends_with(DeviceCounts::Ending) ? key.substr(0, key.size() - DeviceCounts::Ending.size()) : key;
}
}  // namespace

void SaveWriter::Bind(DatabaseReference record, std::string_view lastWriting) {
    Send(true);
    m_Record = std::move(record);
    m_Writer = Crypto::Hex(Crypto::RandomBytes(BytesOfWriter));
    m_LastWriting = lastWriting.substr(0, lastWriting.find('/'));
    m_OpenUpdates = m_Failures = 0;
    m_Others.clear(), m_Sent.clear();
}

void SaveWriter::Write(std::string_view key, std::optional<std::string> value) {
    m_Others.insert_or_assign(std::string(key), std::move(value));
}

void SaveWriter::SendIfDue() {
    if (Time::RealUnits() < m_NextLook) return;
    m_NextLook = Time::RealUnits() + Time::ToUnits(CollectSeconds);
    Send(false);
}

void SaveWriter::Send(bool alsoWaiting) {
    if (!m_Record) return;
    // Once all answers to earlier updates are here: what was refused is tried once more, since the server may have had no room.
    const bool isAsking = m_OpenUpdates == 0 && std::exchange(m_IsAsking, false);
    if (isAsking) m_Sent.clear();
    Values values = std::exchange(m_Others, {});
    for (const std::string& key : SaveStore::UnsentKeys(alsoWaiting)) {
        const std::string* value = SaveStore::Find(key);
        const auto sent = m_Sent.find(key);
        if (!value || (sent != m_Sent.end() && sent->second.value == *value)) continue;
        if (values.size() >= MostValuesInAnUpdate && KeyWithCounts(key) == key) SendUpdate(std::exchange(values, {}));
        values[key] = *value;
    }
    if (isAsking || !values.empty()) SendUpdate(values);
}

void SaveWriter::SendUpdate(const Values& values) {
    const int writing = ++m_Writings;
    ++m_OpenUpdates;
    StoreChanges changes{{std::string(WriterKey), Join(m_Writer, ".", writing, "/", m_LastWriting)}};
    for (const auto& [key, value] : values) {
        m_Sent[key] = {value, writing};
        const std::string name = ServerManager::ValidateDatabaseKey(key);
        if (IsValidBackendKey(name)) {
            changes[name] = value;
        } else {  // with a "/" it would even be another place
            Log::Warning("The backend can't take the key ", key);
        }
    }
    const auto onAnswer = [this, writer = m_Writer, writing, values](const Answer& answer) {
        if (writer == m_Writer) OnAnswer(values, writing, answer);
    };
    m_Record.store->Update(m_Record.path, changes, Reply(onAnswer));
}

// A refused update goes again in parts, so that a bad value costs only itself; but no value after a newer one. One that is
// refused by itself stays marked in the save, and here until the next question. What got no answer goes again.
void SaveWriter::OnAnswer(const Values& values, int writing, const Answer& answer) {
    --m_OpenUpdates;
    if (answer.error == BackendError::Outdated) {
        m_Record = {};
        m_Writer.clear();  // the answers that are still to come tell the same
        return onOutdated();
    }
    const bool isRefused =
        answer.outcome == Outcome::Denied || (answer.outcome == Outcome::Failed && answer.error != BackendError::Busy);
    if (answer.IsDone() || isRefused) m_Failures = 0;
    if (!answer.IsDone() && !isRefused) {
        m_NextLook = Time::RealUnits() + Time::ToUnits(RetryPauseSeconds(m_Failures++));
        m_IsAsking |= values.empty();
    }

    std::map<std::string_view, Values> parts;
    for (const auto& [key, value] : values) {
        const auto sent = m_Sent.find(key);
        if (sent == m_Sent.end() || sent->second.writing != writing) continue;
        if (answer.IsDone() && value) SaveStore::Confirm(key, *value);
        if (isRefused) parts[KeyWithCounts(key)].emplace(key, value);
        if (!isRefused) m_Sent.erase(sent);
    }
    for (const auto& [key, part] : parts) {
        if (part.size() < values.size()) {
            SendUpdate(part);
        } else {
            Log::Warning("The backend refused the value of ", key);
        }
    }
}
