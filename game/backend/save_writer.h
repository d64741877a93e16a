#pragma once

#include "game/backend/database_reference.h"
#include "game/backend/transport/answer.h"

// Brings to the player's record what the save has marked as unsent: the changes of a second as one update.
class SaveWriter {
public:
    // Sends what is unsent to the record before, and heeds no more answers from there.
    void Bind(DatabaseReference record, std::string_view lastWriting = "");
    void Write(std::string_view key, std::optional<std::string> value);  // what the save doesn't hold; none removes it
    void SendIfDue();                                                    // each second
    void Send(bool alsoWaiting);                                         // with what was changed for later
    void Ask() { m_IsAsking = true, m_NextLook = 0; }  // whether others have written, also where nothing is to be sent
    std::function<void()> onOutdated;  // they have, since the record was read: nothing more is taken before it is read again
    bool IsWaiting() const { return m_OpenUpdates > 0; }

private:
    using Values = std::map<std::string, std::optional<std::string>, std::less<>>;  // by the save's keys
    struct Sent {
        std::optional<std::string> value;
        int writing;
    };

    void SendUpdate(const Values& values);
    void OnAnswer(const Values& values, int writing, const Answer& answer);

    DatabaseReference m_Record;
    std::string m_Writer;       // this device until the next binding
    std::string m_LastWriting;  // that it has read
    int m_Writings = 0, m_OpenUpdates = 0, m_Failures = 0;
    int64_t m_NextLook = 0;  // in real time
    bool m_IsAsking = false;
    Values m_Others;                                  // from Write
    std::map<std::string, Sent, std::less<>> m_Sent;  // on their way, or refused: none goes twice
};
