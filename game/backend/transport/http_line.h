#pragma once

#include "game/backend/transport/backend_line.h"
#include "game/backend/transport/kept_answers.h"

// In seconds of the machine's clock.
struct LinePatience {
    double silence = 16;  // without a byte, repeats included; pauses that a busy server has asked for are none
    double inAll = 120;
    double untilOutdated = 600;  // since it was sent, also while the machine sleeps. Then a server forgets a write's id, too
    std::vector<double> pausesBeforeRepeats{1, 3};
    double healthWhileUp = 10, healthWhileDown = 3;  // since the last word from the server, and the last try
};

// To a server, through libcurl on a thread of its own, so that writes also go out while the game is in the background.
// Each write travels after the answer to the last, reads side by side. When a call can't get through, the line counts as
// down, and all that wait end Offline, until the server's health address answers again.
class HttpLine : public BackendLine {
public:
    explicit HttpLine(const LineSettings& settings, LinePatience patience = {});
    ~HttpLine() override;

    static bool IsSafeAddress(const std::string& address);  // https, or http to this machine

    std::string Name() const override;
    bool IsReachable() const override;
    void Send(int64_t number, const BackendRequest& request) override;
    std::vector<Arrival> Receive(float waitSeconds) override;

private:
    class Courier;
    std::unique_ptr<Courier> m_Courier;
    KeptAnswers m_Kept;
};
