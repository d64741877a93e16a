#pragma once

#include <functional>

#include "game/backend/backend_transport.h"

// A backend inside the game's process, which keeps the players' records in memory. The game is online while one is alive.
class MemoryBackend : public BackendTransport {
public:
    using Record = std::map<std::string, std::string>;

    std::map<std::string, Record> records;  // by path: "users/anna"
    std::string userId = "anna";            // whom the device's session signs in
    bool isAnonymous = false;
    std::string country = "US";
    std::vector<BackendCall> calls;  // all that have reached it

    // ---- Trouble
    bool isReachable = true;
    bool isSilent = false;   // calls get lost
    float delaySeconds = 0;  // of an answer; the call itself takes effect at once
    // Where it gives an answer, the call gets that one and has no effect.
    std::function<std::optional<Answer>(const BackendCall&)> intercept;

    bool IsReachable() const override { return isReachable; }
    void Open() override { m_OnTheirWay.clear(); }
    void Send(const BackendCall& call) override;
    std::vector<Arrival> Receive(float waitSeconds) override;

private:
    Answer Serve(const BackendCall& call);
    Answer ReadRecord(const std::string& path) const;
    Answer UpdateRecord(const std::string& path, const BackendCall::Changes& changes);

    std::multimap<int64_t, Arrival> m_OnTheirWay;  // by the real time at which they arrive
};
