#pragma once

#include "game/backend/database_reference.h"
#include "game/backend/transport/answer.h"

// Collects the changes of the save for a second, the last value of each, and sends them as one update of the player's record.
class SaveWriter {
public:
    // Sends what is collected for the one before, and heeds no more answers to that.
    void Bind(DatabaseReference record, std::string_view lastWriting = "");
    void Write(std::string_view key, std::optional<std::string> value);  // none removes it
    void Send();
    void SendIfDue();
    std::function<void()> onOutdated;  // another device has written to the record since it was read; nothing more is sent to it
    bool HasOpenWrites() const { return !m_Collected.empty() || !m_NewestUpdate.empty(); }

private:
    using Values = std::map<std::string, std::optional<std::string>, std::less<>>;  // by the save's keys

    void SendUpdate(Values values);
    void OnAnswer(const Values& values, int64_t update, const Answer& answer);

    DatabaseReference m_Record;
    std::string m_Writer;       // this device until the next binding
    std::string m_LastWriting;  // that it has read
    Values m_Collected;
    int64_t m_Deadline = 0;  // in real time
    int64_t m_LastUpdate = 0;
    std::map<std::string, int64_t, std::less<>> m_NewestUpdate;  // by key: the open update that carries its last value
};
