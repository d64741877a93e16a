/*
 * Keeps each call open until an answer is found for it, then replies once. Send enters the call in
 * m_OpenCalls; its answer is filled in there by Receive, by the time limit, by a cancellation, or
 * at once when there is no line. DeliverReplies takes the answered ones out and runs their
 * replies. Merged writes gather in m_Merged until their second is over, or until another call,
 * another path, a full update or the end of the session sends them. m_NewestWrite tells which open
 * update carries the last value of a child.
 */
#include "game/backend/backend_client.h"

namespace {
constexpr float TimeOutSeconds = 16, MergeSeconds = 1, QuitWaitSeconds = 2;
constexpr size_t MostChangesInAnUpdate = 1000;
}  // namespace

bool BackendClient::IsReachable() const { return BackendTransport::Instance() && BackendTransport::Instance()->IsReachable(); }

void BackendClient::Call(BackendCall call, Component& owner, Reply reply) {
    // Otherwise a read could overtake a write that was made just before it.
    SendMergedWrites();
    Send(std::move(call), [owner = Ref<Component>(&owner), reply = std::move(reply)](const Answer& answer) {
        if (owner) reply(answer);
    });
}

void BackendClient::MergeWrite(std::string_view path, std::string child, std::optional<std::string> value) {
    if (path != m_MergedPath || m_Merged.size() == MostChangesInAnUpdate) SendMergedWrites();
    // Only the first value sets the deadline, so steady writing can't put the update off: values
    // from second 10.0 and 10.9 go together at about 11.0.
    if (m_Merged.empty()) {
        m_MergedPath = path;
        m_MergedDeadline = Time::RealUnits() + Time::ToUnits(MergeSeconds);
    }
    m_Merged.insert_or_assign(std::move(child), std::move(value));
}

void BackendClient::SendMergedWrites() {
    if (!m_Merged.empty()) SendWrites(m_MergedPath, std::exchange(m_Merged, {}));
}

bool BackendClient::HasOpenWrites() const {
    return !m_Merged.empty() || std::ranges::any_of(m_OpenCalls, [](const auto& open) { return open.second.isWrite; });
}

void BackendClient::BeginFrame() {
    if (!m_OpenCalls.empty()) {
        // Comes before the time check, so an answer that is already here wins over a deadline that
        // has just passed.
        Receive(0);
        for (auto& [id, open] : m_OpenCalls) {
            if (!open.answer && Time::RealUnits() >= open.deadline) open.answer = {Outcome::TimedOut};
        }
        DeliverReplies();
    }
    if (Time::RealUnits() >= m_MergedDeadline) SendMergedWrites();
}

void BackendClient::SignOut() {
    // These must go while m_UserId still names the account that wrote them.
    SendMergedWrites();
    CancelOpenCalls();
    m_UserId.clear();
}

void BackendClient::Quit() {
    SendMergedWrites();
    Receive(QuitWaitSeconds);
    DeliverReplies();  // there is no later frame
    // This also ends the calls that the replies have just made.
    CancelOpenCalls();
    DeliverReplies();
}

void BackendClient::Send(BackendCall call, Reply reply) {
    call.id = ++m_LastCallId;
    call.userId = m_UserId;
    OpenCall& open = m_OpenCalls[call.id];
    open = {std::move(reply), Time::RealUnits() + Time::ToUnits(TimeOutSeconds),
            call.operation == BackendCall::EOperation::Update};
    if (IsReachable()) {
        BackendTransport::Instance()->Send(call);
    } else {
        // The reply still waits for DeliverReplies, so no caller gets it from within its own call.
        open.answer = {Outcome::Offline};
    }
}

void BackendClient::SendWrites(const std::string& path, BackendCall::Changes changes) {
    // The number is the one that Send is about to give, as nothing is sent in between.
    const BackendCall call{BackendCall::EOperation::Update, path, std::move(changes), m_UserId, m_LastCallId + 1};
    for (const auto& [child, value] : call.changes) m_NewestWrite[Join(path, "/", child)] = call.id;
    Send(call, [this, call](const Answer& answer) { OnWritesAnswered(call, answer.outcome); });
}

// A refused update goes again value by value, so that a bad one costs only itself; but no value after a newer one.
void BackendClient::OnWritesAnswered(const BackendCall& call, Outcome outcome) {
    const bool isRefused = outcome == Outcome::Failed || outcome == Outcome::Denied;
    for (const auto& [child, value] : call.changes) {
        const auto newest = m_NewestWrite.find(Join(call.path, "/", child));
        if (newest == m_NewestWrite.end() || newest->second != call.id) continue;
        m_NewestWrite.erase(newest);
        // After a change of account, or with a newer value waiting, this one is neither announced
        // nor sent again.
        if (call.userId != m_UserId || m_Merged.contains(child)) continue;

        if (outcome == Outcome::Done && value) onStored.Raise(child, *value);
        // A refused update of three values becomes three updates of one, which aren't split again.
        // One that timed out or found no line isn't repeated.
        if (isRefused && call.changes.size() > 1) SendWrites(call.path, {{child, value}});
        if (isRefused && call.changes.size() == 1) Log::Warning("The backend refused the value of ", child);
    }
}

void BackendClient::Receive(float waitSeconds) {
    if (!BackendTransport::Instance()) return;
    for (auto& [callId, answer] : BackendTransport::Instance()->Receive(waitSeconds)) {
        const auto open = m_OpenCalls.find(callId);
        if (open == m_OpenCalls.end() || open->second.answer) continue;  // too late
        // An answer that can't be read must not pass for a node that doesn't exist.
        open->second.answer = answer.value.Error().empty() ? std::move(answer) : Answer{Outcome::Failed, {}, "unreadable answer"};
    }
}

void BackendClient::CancelOpenCalls() {
    // Replaces an answer that still waits for its delivery, too.
    for (auto& [id, open] : m_OpenCalls) open.answer = {Outcome::Cancelled};
}

void BackendClient::DeliverReplies() {
    std::vector<OpenCall> answered;  // taken out first, since replies make new calls
    for (auto open = m_OpenCalls.begin(); open != m_OpenCalls.end();) {
        if (open->second.answer) answered.push_back(std::move(open->second));
        // A moved-from optional still counts as filled, so this test holds after the move above.
        open = open->second.answer ? m_OpenCalls.erase(open) : std::next(open);
    }
    for (const OpenCall& open : answered) open.reply(*open.answer);
}
