/*
 * Carries each request from its HttpCall to an answer. The constructor queues a Pending in the
 * run's state, and BeginFrame advances what is queued and writes into the optional that the call
 * shares. A server with a matching prefix is tried first, then the shipped content, then the
 * network. Since only BeginFrame answers, a call is never done straight after it is made.
 */
#include "engine/data/http.h"

#include <deque>

#include "engine/data/content.h"
#include "engine/data/http_transfer.h"

namespace {
constexpr std::string_view ContentPrefix = "content:";
constexpr float LongestDeadline = 3600;

struct Pending {
    HttpRequest request;
    std::optional<EHttpTrouble> trouble;
    int64_t deadlineUnits;  // for a stall; the network's deadline is by the system's clock, which headless frames outrun
    // Shared with the HttpCall, so the request can still finish after its caller has dropped it.
    std::shared_ptr<std::optional<HttpAnswer>> answer;
    std::unique_ptr<HttpTransfer> transfer;
};

struct State {
    std::vector<Pending> pending;
    std::deque<EHttpTrouble> troubles;
    std::map<std::string, std::function<HttpAnswer(const HttpRequest&)>, std::greater<>> servers;  // longer prefixes first
};
PerRun<State> http;

std::optional<HttpAnswer> AnswerInProcess(const HttpRequest& request) {
    for (const auto& [prefix, server] : http->servers) {
        if (request.address.starts_with(prefix)) return server(request);
    }
    if (!request.address.starts_with(ContentPrefix)) return {};
    auto bytes = Content::Read(request.address.substr(ContentPrefix.size()));
    return bytes ? HttpAnswer{200, std::move(*bytes)} : HttpAnswer{404};
}

std::optional<HttpAnswer> Deliver(Pending& call) {
    // The in-process answers are tried once, at the first advance, so a server registered after
    // the call but before that frame still gets it.
    if (!call.transfer) {
        if (auto answer = AnswerInProcess(call.request)) return answer;
        call.transfer = std::make_unique<HttpTransfer>(call.request);
    }
    return call.transfer->Advance();
}

std::optional<HttpAnswer> Advance(Pending& call) {
    if (call.trouble == EHttpTrouble::Fail) return HttpAnswer{.error = "no connection"};
    if (call.trouble == EHttpTrouble::Stall) {
        return Time::RealUnits() < call.deadlineUnits ? std::nullopt : std::optional(HttpAnswer{.error = "no answer in time"});
    }
    auto answer = Deliver(call);
    if (!answer) return {};
    // Tested after Deliver, so the server has already acted when its answer is thrown away.
    if (call.trouble == EHttpTrouble::Drop) return HttpAnswer{.error = "the connection was lost"};
    if (answer->body.size() > call.request.sizeLimit) return HttpAnswer{.error = "the answer is too large"};
    if (answer->Outcome() == EHttpOutcome::HttpError) answer->error = Join("status ", answer->status);
    return answer;
}
}  // namespace

EHttpOutcome HttpAnswer::Outcome() const {
    if (status == 0) return EHttpOutcome::NetworkError;
    return status / 100 == 2 ? EHttpOutcome::Success : EHttpOutcome::HttpError;
}

HttpCall::HttpCall(HttpRequest request) : m_Answer(std::make_shared<std::optional<HttpAnswer>>()) {
    float& seconds = request.deadlineSeconds;
    // Zero, a negative number and NaN all fail the test and become the 16 seconds of a fresh
    // request; 7200 is cut to 3600.
    seconds = seconds > 0 ? std::min(seconds, LongestDeadline) : HttpRequest().deadlineSeconds;
    // Computed before the request is moved away, since seconds refers into it.
    const int64_t deadline = Time::RealUnits() + Time::ToUnits(seconds);
    http->pending.push_back({std::move(request), {}, deadline, m_Answer});
    if (http->troubles.empty()) return;
    http->pending.back().trouble = http->troubles.front();
    http->troubles.pop_front();
}

void Http::Serve(std::string prefix, std::function<HttpAnswer(const HttpRequest&)> server) {
    http->servers[std::move(prefix)] = std::move(server);
}

void Http::TroubleNextRequest(EHttpTrouble trouble) { http->troubles.push_back(trouble); }

void Http::BeginFrame() {
    for (Pending& call : std::exchange(http->pending, {})) {  // a server may send requests of its own
        *call.answer = Advance(call);
        // Requests that a server sent during this loop are in the new list too, and wait for the
        // next frame.
        if (!*call.answer) http->pending.push_back(std::move(call));
    }
}
