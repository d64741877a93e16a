#pragma once

#include <map>
#include <vector>

#include "game/backend/transport/answer.h"
#include "game/core/stand_in.h"

struct BackendCall {
    enum class EOperation {
        Headers,  // answers {"country": "FI"}
        SignIn,   // with the device's session; answers {"userId": "…", "isAnonymous": false}
        Read,
        Update,  // all of its changes or none
    };
    using Changes = std::map<std::string, std::optional<std::string>, std::less<>>;  // by child; none removes it

    EOperation operation;
    std::string path;
    Changes changes;
    std::string userId;  // the account that makes it
    int64_t id = 0;
};

// The line to a backend. Instance() is the one that is alive, also over a restart of the game; without one, it is offline.
class BackendTransport : public StandIn<BackendTransport> {
public:
    struct Arrival {
        int64_t callId;
        Answer answer;
    };

    virtual bool IsReachable() const = 0;
    virtual void Open() = 0;                         // a run begins: answers to an earlier one must not arrive
    virtual void Send(const BackendCall& call) = 0;  // calls take effect in the order in which they are sent
    // What has come since the last time. Blocks for at most so many seconds while calls are still open.
    virtual std::vector<Arrival> Receive(float waitSeconds) = 0;
};
