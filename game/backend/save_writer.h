#pragma once

#include "game/backend/database_reference.h"
#include "game/backend/transport/answer.h"

// Collects the changes of the save for a second, the last value of each, and sends them as one update of the player's record.
class SaveWriter {
public:
    void Bind(DatabaseReference record);  // sends what is collected for the one before, and heeds no more answers to that
    void Write(std::string_view key, std::optional<std::string> value);  // none removes it
    void Send();
    void Forget() { m_Collected.clear(); }
    void SendIfDue();
    bool HasOpenWrites() const { return !m_Collected.empty() || !m_NewestUpdate.empty(); }

private:
    using Values = std::map<std::string, std::optional<std::string>, std::less<>>;  // by the save's keys

    void SendUpdate(Values values);
    void OnAnswer(const Values& values, int64_t update, const Answer& answer);

    DatabaseReference m_Record;
    Values m_Collected;
    int64_t m_Deadline = 0;  // in real time
    int64_t m_LastUpdate = 0;
    std::map<std::string, int64_t, std::less<>> m_NewestUpdate;  // by key: the open update that carries its last value
};
