#pragma once

#include "engine/time/date_time.h"
#include "game/backend/transport/answer.h"
#include "game/backend/transport/backend_line.h"

// The open calls of a Backend, from their making to their one reply. It gives them the session's access token, and renews
// that when its hour is over; meanwhile the calls wait in their order.
class CallQueue {
public:
    explicit CallQueue(std::unique_ptr<BackendLine> line) : m_Line(std::move(line)) {}

    void Add(BackendRequest request, Reply reply);
    void Receive(float waitSeconds);
    void DeliverReplies(int64_t madeBeforeFrame);

    void BeginSession(Json session);  // a sign-in's answer
    void EndSession();                // cancels all open calls

    bool IsReachable() const { return m_Line->IsReachable(); }
    bool HasOpenCalls() const { return !m_Calls.empty(); }
    const std::string& AccessToken() const { return m_AccessToken; }

private:
    struct Call {
        BackendRequest request;
        Reply reply;
        int64_t frame;
        DateTime madeAt;  // by the device's clock
        bool isSent = false, hasMetOldToken = false;
        std::optional<Answer> answer;

        bool IsWaiting() const { return !isSent && !answer; }
    };

    DateTime ServerNow() const { return Clock::UtcNow() + m_ServerAhead; }  // the device's own before the first answer
    void SendWaitingCalls();
    void Send(int64_t number, Call& call);
    void OnArrival(int64_t number, const BackendResponse& response);
    void OnRenewal(const Answer& answer);

    std::unique_ptr<BackendLine> m_Line;
    std::map<int64_t, Call> m_Calls;
    int64_t m_LastNumber = 0, m_RenewalNumber = 0;
    std::string m_AccessToken, m_RenewalToken;
    DateTime m_RenewAt;
    TimeSpan m_ServerAhead;
};
