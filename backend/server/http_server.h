#pragma once

#include <chrono>

#include "backend/core/backend_core.h"

struct ListenSettings {
    std::string listenAddress = "127.0.0.1";
    uint16_t port = 8080;  // 0: any that is free
    int threads = 16;      // each may hold a connection to the database
    // What a proxy says. They are believed only of this machine and of the proxy's address.
    std::string countryHeader = "x-country", clientHeader = "x-forwarded-for", proxyAddress;
    std::chrono::milliseconds headerTime{10'000}, bodyTime{120'000}, idleTime{60'000};
    std::chrono::milliseconds longestWait{8'000};  // of a call for its turn; a game waits twice as long for its answer
    size_t largestBody = 12 << 20;                 // a screenshot as text
    size_t mostBytesHeld = 256 << 20;              // of all large bodies together
};

// HTTP around the core: POST /call, and the plain pages. It listens from its making; a std::runtime_error says why it can't.
class HttpServer {
public:
    explicit HttpServer(ListenSettings settings);
    ~HttpServer();  // stops

    uint16_t Port() const;
    void Start(BackendCore& core);
    void Stop();  // calls that are being served are finished and answered first

private:
    class Listener;
    std::unique_ptr<Listener> m_Listener;
};
