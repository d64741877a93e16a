/*
 * Runs HTTP calls through engine frames and compares how they end. A test starts a OneAnswerServer
 * with prepared bytes on the loopback address, Ask runs frames until the call is done, and Request
 * afterwards gives what the server has read. Shipped content, an in-process handler and forced
 * troubles go through the same Ask.
 */
#include "engine/data/http.h"

#include <arpa/inet.h>
#include <unistd.h>

#include <thread>

#include "tests/driver/engine_test.h"

using testing::HasSubstr;

namespace {
// Answers one request on this machine with the given bytes; without any it keeps silent until the caller hangs up.
class OneAnswerServer {
public:
    // Port 0 lets the system choose a free port, which getsockname writes back into `address`. The
    // thread starts last because Serve needs the listening socket.
    explicit OneAnswerServer(std::string answer) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* generic = reinterpret_cast<sockaddr*>(&address);
        EXPECT_TRUE(bind(m_Socket, generic, size) == 0 && listen(m_Socket, 1) == 0 && getsockname(m_Socket, generic, &size) == 0);
        m_Address = Join("http://127.0.0.1:", ntohs(address.sin_port), "/songs");
        m_Thread = std::jthread([this, answer] { Serve(answer); });
    }
    // The shutdown ends an accept that nobody has answered; joining before the close keeps the
    // socket open while Serve uses it.
    ~OneAnswerServer() {
        shutdown(m_Socket, SHUT_RDWR);
        Request();
        close(m_Socket);
    }

    const std::string& Address() const { return m_Address; }
    // Blocks until the caller has hung up; after the join m_Request is read without a lock.
    const std::string& Request() {
        if (m_Thread.joinable()) m_Thread.join();
        return m_Request;
    }

private:
    void Serve(const std::string& answer) {
        const int client = accept(m_Socket, nullptr, nullptr);
        char piece[4096];
        for (ssize_t count; (count = read(client, piece, sizeof piece)) > 0;) {
            // m_Request is empty just at the first piece, so the answer goes out once. Closing the
            // writing side marks its end while the rest of the request can still come in.
            if (m_Request.empty() && !answer.empty()) {
                send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
                shutdown(client, SHUT_WR);
            }
            m_Request.append(piece, count);
        }
        close(client);
    }

    int m_Socket = socket(AF_INET, SOCK_STREAM, 0);
    std::string m_Address, m_Request;
    std::jthread m_Thread;
};

std::string Reply(int status, std::string_view body, std::string_view header = "") {
    return Join("HTTP/1.1 ", status, " X\r\nConnection: close\r\n", header, "Content-Length: ", body.size(), "\r\n\r\n", body);
}

class HttpTest : public EngineTest {
protected:
    void SetUp() override { setenv("no_proxy", "127.0.0.1", true); }

    HttpAnswer Ask(HttpRequest request) {
        const HttpCall call(std::move(request));
        // Even a call that fails at once must wait for a frame to be done.
        EXPECT_FALSE(call.IsDone());
        for (player.Frames(); !call.IsDone(); player.Frames()) usleep(200);
        return call.Answer();
    }
};
}  // namespace

TEST_F(HttpTest, SendsHeadersAndBodyAndBringsTheAnswer) {
    OneAnswerServer server(Reply(200, "la la"));
    const HttpAnswer answer = Ask({server.Address(), {{"X-Player", "7"}}, "do re"});
    EXPECT_TRUE(answer.IsSuccess());
    EXPECT_EQ(answer.body, "la la");
    EXPECT_THAT(server.Request(), AllOf(HasSubstr("POST /songs"), HasSubstr("X-Player: 7\r\n"), HasSubstr("\r\n\r\ndo re")));
}

TEST_F(HttpTest, AnErrorOfTheServerDiffersFromOneOfTheNetwork) {
    // The second body has 19 bytes against a limit of 10, the third brings 3 of 9 promised bytes,
    // the redirect leads to a file, and the last server stays silent until the deadline of 0.1
    // seconds.
    const std::pair<std::string, EHttpOutcome> cases[] = {
        {Reply(404, "gone"), EHttpOutcome::HttpError},
        {Reply(200, "more than the limit"), EHttpOutcome::NetworkError},
        {"HTTP/1.1 200 X\r\nContent-Length: 9\r\n\r\ncut", EHttpOutcome::NetworkError},
        {Reply(302, "", "Location: file:///dev/null\r\n"), EHttpOutcome::NetworkError},
        {"", EHttpOutcome::NetworkError},
    };
    for (const auto& [reply, outcome] : cases) {
        const OneAnswerServer server(reply);
        const HttpAnswer answer =
            Ask({.address = server.Address(), .deadlineSeconds = reply.empty() ? 0.1f : 16, .sizeLimit = 10});
        EXPECT_EQ(answer.Outcome(), outcome) << reply;
        EXPECT_NE(answer.error, "");
    }
}

TEST_F(HttpTest, ShippedFilesComeByTheSameCallButNoOtherFilesAndNoSmuggledHeaders) {
    player.WriteContent("tables/a.json", "[]");
    EXPECT_EQ(Ask({"content:tables/a.json"}).body, "[]");
    EXPECT_EQ(Ask({"content:tables/b.json"}).status, 404);
    // The first path leaves the content folder and comes back to a file that exists, and is
    // refused all the same.
    for (const char* address : {"content:../content/tables/a.json", "file:///dev/null", ""}) {
        EXPECT_FALSE(Ask({address}).IsSuccess()) << address;
    }
    const OneAnswerServer server(Reply(200, ""));
    EXPECT_FALSE(Ask({server.Address(), {{"X-Name", "a\r\nX-Admin: 1"}}}).IsSuccess());
}

TEST_F(HttpTest, ATestMakesTheNextRequestFailStallOrDrop) {
    int arrived = 0;
    Http::Serve("backend:", [&](const HttpRequest&) { return ++arrived, HttpAnswer{200}; });
    Time::Pause();
    using enum EHttpTrouble;
    // The numbers are the total of arrivals and the frames taken. Fail ends before the handler,
    // Stall after 16 * 60 = 960 frames although Time is paused, and Drop reaches the handler but
    // loses its answer.
    for (const auto& [trouble, arrivals, frames] : {std::tuple(Fail, 0, 1), {Stall, 0, 16 * 60}, {Drop, 1, 1}}) {
        const int64_t start = Time::FrameCount();
        Http::TroubleNextRequest(trouble);
        EXPECT_EQ(Ask({"backend:/health"}).Outcome(), EHttpOutcome::NetworkError);
        EXPECT_EQ(arrived, arrivals);
        EXPECT_EQ(Time::FrameCount() - start, frames);
    }
    EXPECT_TRUE(Ask({"backend:/health"}).IsSuccess());
}

TEST_F(HttpTest, ARunMayEndWithARequestOnItsWay) {
    // Declared before the call and so destroyed after it, since its destructor waits for the
    // connection to end.
    const OneAnswerServer server("");
    const HttpCall call = Http::Get(server.Address());
    player.Frames(5);
    player.StartEngine();
    EXPECT_FALSE(call.IsDone());
}
