#include "game/backend/transport/call_queue.h"

namespace {
constexpr double MinutesToRenewal = 55, MinutesToSend = 10;

bool NeedsSession(const BackendRequest& request) {
    return request.operation != EBackendOperation::SignIn && request.operation != EBackendOperation::Get;
}

// The backend has ended the session, as with a new password. The call ends as at a sign-out: no rule has refused it.
Answer Unheard(Answer answer) {
    if (answer.error == BackendError::NoSession) answer.outcome = Outcome::Cancelled;
    return answer;
}

Answer AnswerOf(const BackendResponse& response) {
    Answer answer{response.outcome, response.value.empty() ? JsonDocument() : JsonDocument(response.value), response.error};
    // An answer that can't be read must not pass for a node that doesn't exist.
    return answer.value.Error().empty() ? answer : Answer{.error = "the answer can't be read"};
}
}  // namespace

void CallQueue::Add(BackendRequest request, Reply reply) {
    const int64_t number = ++m_LastNumber;
    Call& call = m_Calls[number] = {
        .request = std::move(request), .reply = std::move(reply), .frame = Time::FrameCount(), .madeAt = Clock::UtcNow()};
    if (!IsReachable()) {
        call.answer = {Outcome::Offline};
    } else if (!NeedsSession(call.request) || !call.request.token.empty()) {
        Send(number, call);
    } else if (m_AccessToken.empty()) {
        call.answer = {.outcome = Outcome::Denied, .error = std::string(BackendError::NoSession)};
    } else {
        SendWaitingCalls();
    }
}

void CallQueue::Receive(float waitSeconds) {
    for (const auto& [number, response] : m_Line->Receive(waitSeconds)) OnArrival(number, response);
    SendWaitingCalls();
}

// One at a time, since a reply may make new calls or cancel the others.
void CallQueue::DeliverReplies(int64_t madeBeforeFrame) {
    const int64_t last = m_LastNumber;
    for (auto open = m_Calls.begin(); open != m_Calls.end() && open->first <= last;) {
        const int64_t number = open->first;
        if (open->second.answer && open->second.frame < madeBeforeFrame) {
            const auto taken = m_Calls.extract(open);
            taken.mapped().reply(*taken.mapped().answer);
        }
        open = m_Calls.upper_bound(number);
    }
}

void CallQueue::BeginSession(Json session) {
    m_AccessToken = session["accessToken"].Text();
    m_RenewalToken = session["renewalToken"].Text();
    m_RenewAt = ServerNow() + TimeSpan::FromMinutes(MinutesToRenewal);
}

void CallQueue::EndSession() {
    for (auto& [number, call] : m_Calls) {
        if (call.IsWaiting() && call.request.IsWrite()) Send(number, call);
        call.answer = {Outcome::Cancelled};
    }
    m_AccessToken.clear();
    m_RenewalToken.clear();
    m_RenewalNumber = 0;
}

void CallQueue::SendWaitingCalls() {
    if (m_RenewalNumber || std::ranges::none_of(m_Calls, [](const auto& open) { return open.second.IsWaiting(); })) return;
    if (ServerNow() < m_RenewAt) {
        for (auto& [number, call] : m_Calls) {
            if (call.IsWaiting()) Send(number, call);
        }
        return;
    }
    // It travels behind the writes that are on their way, so those that come back for a new token are here before it.
    m_RenewalNumber = ++m_LastNumber;
    m_Line->Send(m_RenewalNumber, {.operation = EBackendOperation::SignIn,
                                   .path = std::string(SignInWay::Renew),
                                   .value = StoreValue(StoreChanges{{"renewalToken", m_RenewalToken}}).AsJson()});
}

// What has waited for a new token while the device slept would write over what others have stored since.
void CallQueue::Send(int64_t number, Call& call) {
    if (Clock::UtcNow() - call.madeAt > TimeSpan::FromMinutes(MinutesToSend)) {
        call.answer = {Outcome::TimedOut};
        return;
    }
    if (NeedsSession(call.request) && !m_AccessToken.empty()) call.request.token = m_AccessToken;
    call.isSent = true;
    m_Line->Send(number, call.request);
}

void CallQueue::OnArrival(int64_t number, const BackendResponse& response) {
    if (response.ticks) m_ServerAhead = DateTime{response.ticks} - Clock::UtcNow();
    if (number == m_RenewalNumber) return OnRenewal(AnswerOf(response));
    const auto open = m_Calls.find(number);
    if (open == m_Calls.end() || open->second.answer) return;  // it was cancelled

    Call& call = open->second;
    if (response.error == BackendError::TokenExpired && !m_AccessToken.empty() && !std::exchange(call.hasMetOldToken, true)) {
        call.isSent = false;
        if (call.request.token == m_AccessToken) m_RenewAt = {};
        return;
    }
    call.answer = NeedsSession(call.request) ? Unheard(AnswerOf(response)) : AnswerOf(response);
}

void CallQueue::OnRenewal(const Answer& answer) {
    m_RenewalNumber = 0;
    if (answer.IsDone() && !answer.value.Root()["accessToken"].Text().empty()) return BeginSession(answer.value.Root());
    for (auto& [number, call] : m_Calls) {
        if (call.IsWaiting())
            call.answer = Unheard({.outcome = answer.IsDone() ? Outcome::Failed : answer.outcome, .error = answer.error});
    }
}
