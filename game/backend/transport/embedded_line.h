#pragma once

#include <atomic>
#include <future>
#include <list>

#include "backend/core/backend_core.h"
#include "game/backend/transport/backend_line.h"

// The backend's core inside the game, on one SQLite file that is opened at the first call. A request is served as it is
// sent; only a password is hashed, and a class read, on a thread. A damaged file is set aside, and a new one seeded.
class EmbeddedLine : public BackendLine {
public:
    static BackendSettings CoreIn(const std::string& folder);

    EmbeddedLine(std::string folder, BackendSettings settings, std::string country);

    std::string Name() const override { return "embedded"; }
    bool IsOnThisDevice() const override { return true; }
    bool IsReachable() const override { return true; }
    void Send(int64_t number, const BackendRequest& request) override;
    std::vector<Arrival> Receive(float waitSeconds) override;

private:
    BackendCore* Core();  // none where the file can't be opened
    void SetFileAsideIfDamaged();

    std::string m_Folder;
    BackendSettings m_Settings;
    RequestOrigin m_Origin;
    std::atomic<int64_t> m_Now = 0;  // the game's wall clock
    std::shared_ptr<BackendCore> m_Core;
    std::vector<Arrival> m_Arrivals;
    std::list<std::future<Arrival>> m_OnThreads;  // last: its end waits for the threads
};
