#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "backend/core/protocol.h"

struct LineSettings {
    std::string address;        // of the server; empty for the embedded backend
    std::string europeAddress;  // where another server holds Europe's players
    std::string answersFolder;  // for copies of what the server gives to all players
    // Of the embedded backend; a server has its own.
    std::string country = "US";
    std::vector<std::string> allowedSites;  // to which a short link may lead
};

// A transport. Writes take effect in the order in which they are sent, and a read sees all writes before it. Each request
// gets one arrival; one that the network leaves unanswered for 16 seconds gets TimedOut.
class BackendLine {
public:
    struct Arrival {
        int64_t number;
        BackendResponse response;
    };
    using Opener = std::function<std::unique_ptr<BackendLine>()>;

    // To the server of ./play --server, else to that of the setting, else to the embedded backend in the data folder.
    static std::unique_ptr<BackendLine> Open(LineSettings settings);
    static std::unique_ptr<BackendLine> Open(const std::string& address) { return Open(LineSettings{address}); }
    static void SetAddressOption(std::string address);
    static void SetOpener(Opener opener);  // a test's own lines, also over a restart of the game; none takes it back

    virtual ~BackendLine() = default;

    virtual std::string Name() const = 0;  // under which the session is kept: no backend gets another one's token
    virtual bool IsReachable() const = 0;
    virtual bool IsOnThisDevice() const { return false; }  // then no other device finds what is kept there
    virtual void Send(int64_t number, const BackendRequest& request) = 0;
    // What has come since the last time; called in every frame. Blocks for at most so many seconds while requests are open.
    virtual std::vector<Arrival> Receive(float waitSeconds) = 0;
};
