#pragma once

#include "game/backend/transport/answer.h"
#include "game/backend/transport/http_line.h"

// A player at a server, without a game or frames: any thread may have one.
class RemoteClient {
public:
    HttpLine line;
    std::string userId, token;

    explicit RemoteClient(const std::string& address, LinePatience patience = {}) : line({address}, std::move(patience)) {}

    BackendResponse Ask(BackendRequest request) {
        request.token = token;
        line.Send(0, request);
        return line.Receive(120).at(0).response;
    }

    // Anonymously, unless there is a name, whose account is made.
    RemoteClient& SignIn(const std::string& name = "") {
        const StoreValue proof(StoreChanges{{"address", name + "@example.org"}, {"password", "open sesame"}});
        const BackendResponse response = Ask({EBackendOperation::SignIn, name.empty() ? "anonymous" : "create", proof.AsJson()});
        if (response.outcome != Outcome::Done) throw std::runtime_error("not signed in: " + response.error);
        const JsonDocument session(response.value);
        userId = session.Root()["userId"].Text();
        token = session.Root()["accessToken"].Text();
        return *this;
    }
};
