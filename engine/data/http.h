#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct HttpRequest {
    std::string address;  // http or https; "content:tables/hats.json" is a file that ships with the game
    std::vector<std::pair<std::string, std::string>> headers;
    std::optional<std::string> body;  // makes it a POST
    float deadlineSeconds = 16;       // of real time; none or less is the default
    size_t sizeLimit = 16 << 20;      // bytes of the answer; more is a network error
};

enum class EHttpOutcome { Success, NetworkError, HttpError };

struct HttpAnswer {
    int status = 0;  // 0 where no whole answer came
    std::string body;
    std::string error;  // for the log; it never holds the address, which may hold a key

    EHttpOutcome Outcome() const;
    bool IsSuccess() const { return Outcome() == EHttpOutcome::Success; }
};

// A request on its way:  co_await Finished(call);  It ends at the beginning of a later frame, by its deadline at the latest,
// and goes on when nobody keeps it.
class HttpCall {
public:
    explicit HttpCall(HttpRequest request);

    bool IsDone() const { return m_Answer->has_value(); }
    const HttpAnswer& Answer() const { return m_Answer->value(); }  // throws before it is done

private:
    std::shared_ptr<std::optional<HttpAnswer>> m_Answer;
};

enum class EHttpTrouble {
    Fail,   // never arrives, and says so at once
    Stall,  // never arrives, and waits for its deadline
    Drop,   // arrives and has its effect, but the answer is lost
};

namespace Http {
inline HttpCall Get(std::string address) { return HttpCall({std::move(address)}); }

// Answers the addresses that begin so inside this process: an embedded backend, or a test in place of the web.
void Serve(std::string prefix, std::function<HttpAnswer(const HttpRequest&)> server);
void TroubleNextRequest(EHttpTrouble trouble);  // for tests; several are used up in their order

void BeginFrame();
}  // namespace Http
