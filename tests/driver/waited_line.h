#pragma once

#include "game/backend/transport/embedded_line.h"

// A real line. A test's frames take no time, so each waits for the answers that are due.
template <class Line>
class WaitedFor : public Line {
public:
    using Line::Line;

    void Send(int64_t number, const BackendRequest& request) override {
        ++m_OpenCalls;
        Line::Send(number, request);
    }
    std::vector<BackendLine::Arrival> Receive(float waitSeconds) override {
        std::vector<BackendLine::Arrival> arrivals = Line::Receive(m_OpenCalls > 0 ? 30 : waitSeconds);
        m_OpenCalls -= std::ssize(arrivals);
        return arrivals;
    }

private:
    int64_t m_OpenCalls = 0;
};

// While it lives, the game's own backend is such a line.
class WaitedBackend {
public:
    explicit WaitedBackend(std::string folder) {
        BackendLine::SetOpener([folder = std::move(folder)] {
            return std::make_unique<WaitedFor<EmbeddedLine>>(folder, EmbeddedLine::CoreIn(folder), "US");
        });
    }
    WaitedBackend(const WaitedBackend&) = delete;
    ~WaitedBackend() { BackendLine::SetOpener(nullptr); }
};
