#include "backend/server/http_server.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/ip/network_v6.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/strand.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <mutex>
#include <set>
#include <thread>

#include "backend/core/codes.h"
#include "backend/core/name_filter.h"
#include "backend/core/value.h"
#include "backend/server/body_room.h"
#include "backend/server/fair_queue.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using namespace std::chrono_literals;
using Tcp = asio::ip::tcp;

namespace {
constexpr size_t SmallBody = 64 << 10, SmallestCompressed = 1 << 10;
constexpr int HashesAtOnce = 4, LongCallsAtOnce = 2, SurplusAtOnce = 2;
constexpr auto LingerTime = 2s, StopTime = 5s;

using Strand = asio::strand<asio::io_context::executor_type>;
using Socket = asio::basic_stream_socket<Tcp, Strand>;
using Timer = asio::steady_timer::rebind_executor<Strand>::other;

bool IsSlowSignIn(const BackendRequest& call) {
    return call.operation == EBackendOperation::SignIn && call.path != SignInWay::Renew && call.path != SignInWay::Anonymous;
}

// Whose turn it is: an account's, and before its sign-in that of the address which it gives. Whoever has no account, or only
// claims one, takes the turn of the own network.
std::string AskerOf(const BackendCore& core, const BackendRequest& call, const RequestOrigin& origin) {
    if (call.operation != EBackendOperation::SignIn) {
        const std::string userId = core.UserIdIn(call.token);
        return userId.empty() ? origin.networkAddress : userId;
    }
    const auto proof = BackendParts::Values::Parse(call.value);
    const std::string address = proof ? BackendParts::Values::Text(*proof, "address") : "";
    return Codes::Hash(address.empty() ? call.value : NameFilter::Lower(address));
}

// Whose calls the threads are serving.
class CallsInHand {
public:
    bool Begin(const std::string& asker, size_t mostOfOne) {
        const std::lock_guard lock(m_Mutex);
        if (m_Askers.count(asker) >= mostOfOne) return false;
        m_Askers.insert(asker);
        return true;
    }
    void End(const std::string& asker) {
        const std::lock_guard lock(m_Mutex);
        m_Askers.erase(m_Askers.find(asker));
    }

private:
    std::mutex m_Mutex;
    std::multiset<std::string> m_Askers;
};

// What all connections have in common.
struct Shared {
    ListenSettings settings;
    BackendCore* core = nullptr;
    // These must not hold up the others: a password or a provider takes long, a class's songs take much memory, too, and some ask
    // for far more at once than the game does. Each start reads the player's own record, which shall wait for no class.
    FairQueue signIns{HashesAtOnce}, ofGroups{LongCallsAtOnce}, ofPlayers{LongCallsAtOnce}, surplus{SurplusAtOnce};
    CallsInHand calls;
    BodyRoom room{settings.mostBytesHeld};
    std::atomic<size_t> unanswered = 0;
    std::atomic<bool> isStopping = false;

    FairQueue* QueueFor(const BackendRequest& call, bool isLarge) {
        if (IsSlowSignIn(call)) return &signIns;
        const bool bringsMuch = isLarge && call.IsWrite();
        if (bringsMuch || !BackendCore::MayTakeLong(call)) return nullptr;
        return call.IsOnGroups() ? &ofGroups : &ofPlayers;
    }
};

// An answer's bytes in pieces, of which some may belong to other answers, too.
struct PiecesBody {
    using value_type = PackedText;
    static uint64_t size(const value_type& text) {
        uint64_t size = 0;
        for (const PackedText::Piece& piece : text.Pieces()) size += piece.bytes.size();
        return size;
    }

    struct writer {
        using const_buffers_type = std::vector<asio::const_buffer>;
        template <bool IsRequest, class Fields>
        writer(const http::header<IsRequest, Fields>&, const value_type& text) : m_Text(text) {}
        void init(beast::error_code& error) { error = {}; }
        boost::optional<std::pair<const_buffers_type, bool>> get(beast::error_code& error) {
            error = {};
            const_buffers_type buffers;
            for (const PackedText::Piece& piece : m_Text.Pieces()) buffers.emplace_back(piece.bytes.data(), piece.bytes.size());
            return {{std::move(buffers), false}};
        }

    private:
        const value_type& m_Text;
    };
};

// A socket for both kinds of addresses shows IPv4 as IPv6.
asio::ip::address WithoutMapping(const asio::ip::address& address) {
    if (!address.is_v6() || !address.to_v6().is_v4_mapped()) return address;
    return asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6());
}

// As some proxies write it: 203.0.113.7:51234, [2001:db8::1] or [2001:db8::1]:51234.
std::string WithoutPort(std::string text) {
    if (text.starts_with('[')) return text.substr(1, text.find(']') - 1);
    return text.substr(0, text.find(':') == text.rfind(':') ? text.find(':') : text.npos);
}

// What the limits count. Of IPv6 it is the network, since whoever has one address there has all of them.
std::string NetworkOf(const asio::ip::address& address) {
    if (address.is_v4()) return address.to_string();
    constexpr int PrefixLength = 64;
    return asio::ip::network_v6(asio::ip::address_v6(address.to_v6().to_bytes()), PrefixLength).canonical().to_string();
}

BackendPage Refused(int status, std::string_view reason) {
    return {status, Wire::Encode(BackendResponse{.error = std::string(reason)}), "application/json"};
}

// No thread waits for the client, so a slow one costs nothing but its socket.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    Connection(Socket socket, Shared& shared) : m_Socket(std::move(socket)), m_Shared(shared) {
        beast::error_code ignored;
        m_Socket.set_option(Tcp::no_delay(true), ignored);
        m_Peer = WithoutMapping(m_Socket.remote_endpoint(ignored).address());
    }
    ~Connection() { LeaveRoom(); }

    void Begin() {
        asio::dispatch(m_Socket.get_executor(), [self = shared_from_this()] {
            self->ReadHeader(self->m_Shared.settings.headerTime);
            self->Watch();
        });
    }

private:
    using Step = void (Connection::*)(beast::error_code);
    struct Continuation {
        std::shared_ptr<Connection> connection;
        Step step;
        void operator()(beast::error_code error, size_t = 0) const { (*connection.*step)(error); }
    };
    Continuation Then(Step step) { return {shared_from_this(), step}; }
    const http::request<http::string_body>& Request() const { return m_Parser->get(); }

    void Allow(std::chrono::milliseconds time) { m_Deadline = std::chrono::steady_clock::now() + time; }

    // Past its deadline a step is cancelled; the socket stays open for the refusal.
    void Watch() {
        m_Watch.expires_after(std::min<std::chrono::milliseconds>(m_Shared.settings.headerTime, LingerTime));
        m_Watch.async_wait([weak = weak_from_this()](beast::error_code error) {
            const auto self = weak.lock();
            if (error || !self) return;
            if (std::chrono::steady_clock::now() > self->m_Deadline) self->m_Socket.cancel(error);
            self->Watch();
        });
    }

    void ReadHeader(std::chrono::milliseconds time) {
        m_Parser.emplace();
        m_Parser->body_limit(m_Shared.settings.largestBody);
        Allow(time);
        http::async_read_header(m_Socket, m_Buffer, *m_Parser, Then(&Connection::OnHeader));
    }

    void OnHeader(beast::error_code error) {
        if (error) return RefuseBroken(error);
        const size_t size = m_Parser->is_done() ? 0 : m_Parser->content_length().value_or(m_Shared.settings.largestBody);
        if (size <= SmallBody) {
            Allow(m_Shared.settings.headerTime);
            return http::async_read(m_Socket, m_Buffer, *m_Parser, Then(&Connection::OnBody));
        }
        Allow(m_Shared.settings.bodyTime);
        m_Place = m_Shared.room.Enter(OriginOfRequest().networkAddress, [weak = weak_from_this()] {
            const auto self = weak.lock();
            if (self) asio::post(self->m_Socket.get_executor(), [self] { self->GiveUpBody(); });
        });
        m_Parser->eager(true);
        ReadBody();
    }

    void ReadBody() { http::async_read_some(m_Socket, m_Buffer, *m_Parser, Then(&Connection::OnPartOfBody)); }

    void OnPartOfBody(beast::error_code error) {
        if (m_HasGivenUp) return RefuseAndClose(503, BackendError::Busy);
        if (error) return RefuseBroken(error);
        m_Shared.room.Grow(*m_Place, Request().body().size());
        if (!m_Parser->is_done()) return ReadBody();
        m_Shared.room.Arrive(*m_Place);
        OnBody(error);
    }

    void GiveUpAnswer() {
        if (!m_Place || m_Parser) return;
        beast::error_code ignored;
        m_Socket.cancel(ignored);
    }

    void GiveUpBody() {
        if (!m_Place || !m_Parser || m_Parser->is_done()) return;
        m_HasGivenUp = true;
        beast::error_code ignored;
        m_Socket.cancel(ignored);
    }

    void LeaveRoom() {
        if (m_Place) m_Shared.room.Leave(*std::exchange(m_Place, std::nullopt));
    }

    void RefuseBroken(beast::error_code error) {
        if (!m_Parser->got_some()) return;  // it was idle
        if (error == http::error::body_limit) return RefuseAndClose(413, "the request is too large");
        if (error == asio::error::operation_aborted) return RefuseAndClose(408, "the request came too slowly");
        RefuseAndClose(400, "the request is cut off or malformed");
    }

    void OnBody(beast::error_code error) {
        if (error) return RefuseBroken(error);
        if (m_Shared.isStopping) return RefuseAndClose(503, BackendError::Busy);
        if (Request().method() == http::verb::get) return Answer(m_Shared.core->Get(Request().target(), OriginOfRequest()));
        if (Request().method() != http::verb::post || Request().target() != "/call")
            return Answer(Refused(404, "there is no such page"));
        auto call = Wire::DecodeRequest(Request().body());
        if (!call) return Answer(Refused(400, "the request is no call, or nested too deeply"));

        m_IsUnanswered = true;
        ++m_Shared.unanswered;
        const RequestOrigin origin = OriginOfRequest();
        m_Asker = AskerOf(*m_Shared.core, *call, origin);
        // So that others are served, too. A large one can't wait, since it would fill the memory; a game sends one at a time.
        const bool isLarge = Request().body().size() > SmallBody;
        FairQueue* queue = m_Shared.QueueFor(*call, isLarge);
        const std::string turn = m_Asker + (isLarge ? " large" : "");
        if (!queue && m_Shared.calls.Begin(turn, isLarge ? 1 : (m_Shared.settings.threads + 1) / 2)) {
            BackendPage page = m_Shared.core->Post(*call, origin);
            m_Shared.calls.End(turn);
            return Answer(std::move(page));
        }
        if (!queue) queue = &m_Shared.surplus;
        if (isLarge) return Answer(Refused(503, BackendError::Busy));
        const auto answer = [self = shared_from_this()](BackendPage page) {
            asio::post(self->m_Socket.get_executor(),
                       [self, page = std::move(page)]() mutable { self->Answer(std::move(page)); });
        };
        const auto refuse = [answer] { answer(Refused(503, BackendError::Busy)); };
        // Where too many ask, one that comes too late for its game would take the time of the next one.
        auto run = [answer, refuse, core = m_Shared.core, call = std::move(*call), origin,
                    latest = std::chrono::steady_clock::now() + m_Shared.settings.longestWait] {
            if (std::chrono::steady_clock::now() > latest) return refuse();
            answer(core->Post(call, origin));
        };
        queue->Add(m_Asker, {.run = std::move(run), .refuse = refuse}, origin.networkAddress);
    }

    RequestOrigin OriginOfRequest() const {
        RequestOrigin origin{.networkAddress = NetworkOf(m_Peer), .userAgent = Request()[http::field::user_agent]};
        if (m_Peer.is_loopback() || m_Peer.to_string() == m_Shared.settings.proxyAddress) TakeProxysWord(origin);
        return origin;
    }

    void TakeProxysWord(RequestOrigin& origin) const {
        origin.country = Request()[m_Shared.settings.countryHeader].substr(0, 2);
        // The last one is what the proxy saw; those before it are the client's own word.
        std::string_view last;
        for (auto [field, end] = Request().equal_range(m_Shared.settings.clientHeader); field != end; ++field) {
            const std::string_view clients = field->value(), client = clients.substr(clients.find_last_of(", ") + 1);
            if (!client.empty()) last = client;
        }
        beast::error_code error;
        const asio::ip::address client = asio::ip::make_address(WithoutPort(std::string(last)), error);
        if (!error) origin.networkAddress = NetworkOf(WithoutMapping(client));
    }

    // For a request that wasn't read to its end, and for the last one.
    void RefuseAndClose(int status, std::string_view reason) { Answer(Refused(status, reason), false); }

    void Answer(BackendPage page, bool mayGoOn = true) {
        m_Response = {};
        m_Response.result(page.status);
        m_Response.keep_alive(mayGoOn && Request().keep_alive());
        m_Response.set(http::field::content_type, page.type);
        m_Response.set("X-Content-Type-Options", "nosniff");
        if (page.status == 302) m_Response.set(http::field::location, page.body);
        const bool takesGzip = mayGoOn && Request()[http::field::accept_encoding].find("gzip") != std::string_view::npos;
        if (takesGzip && page.packed.IsEmpty() && page.body.size() >= SmallestCompressed && page.type != "image/png") {
            page.packed.Add(page.body);
        }
        size_t ownBytes = page.packed.IsEmpty() ? page.body.size() : 0;
        for (const PackedText::Piece& piece : page.packed.Pieces()) {
            if (piece.owner.use_count() == 1) ownBytes += piece.bytes.size();  // the others belong to all
        }
        if (page.packed.IsEmpty()) {
            m_Response.body().AddPlain(std::move(page.body));
        } else {  // also for a client that hasn't asked for it: unpacking 10 MB for each would stop the server
            m_Response.body() = page.packed.AsGzip();
            m_Response.set(http::field::content_encoding, "gzip");
        }
        m_Response.prepare_payload();
        LeaveRoom();
        if (ownBytes > SmallBody) TakeRoomForAnswer(ownBytes);
        m_Parser.reset();
        Allow(m_Shared.settings.bodyTime);
        http::async_write(m_Socket, m_Response, Then(&Connection::OnAnswered));
    }

    // Or a client that asks much and takes nothing would fill the memory.
    void TakeRoomForAnswer(size_t bytes) {
        m_Place = m_Shared.room.Enter(OriginOfRequest().networkAddress + " " + m_Asker, [weak = weak_from_this()] {
            const auto self = weak.lock();
            if (self) asio::post(self->m_Socket.get_executor(), [self] { self->GiveUpAnswer(); });
        });
        m_Shared.room.Grow(*m_Place, bytes);
    }

    void OnAnswered(beast::error_code error) {
        LeaveRoom();
        if (std::exchange(m_IsUnanswered, false)) --m_Shared.unanswered;
        if (error) return;
        if (m_Response.keep_alive()) return ReadHeader(m_Shared.settings.idleTime);
        m_Socket.shutdown(Tcp::socket::shutdown_send, error);
        Allow(LingerTime);
        Drain(error);
    }

    // Closing while bytes are unread would reset the connection, and take the refusal along.
    void Drain(beast::error_code error) {
        if (error || std::chrono::steady_clock::now() > m_Deadline) return;
        m_Buffer.clear();
        m_Socket.async_read_some(m_Buffer.prepare(SmallBody), Then(&Connection::Drain));
    }

    Socket m_Socket;
    Shared& m_Shared;
    asio::ip::address m_Peer;
    Timer m_Watch{m_Socket.get_executor()};
    std::chrono::steady_clock::time_point m_Deadline;
    beast::flat_buffer m_Buffer;
    std::optional<http::request_parser<http::string_body>> m_Parser;
    http::response<PiecesBody> m_Response;
    std::string m_Asker;                     // of the last call
    std::optional<BodyRoom::Place> m_Place;  // of a large request, then of its large answer
    bool m_HasGivenUp = false, m_IsUnanswered = false;
};
}  // namespace

class HttpServer::Listener {
public:
    explicit Listener(ListenSettings settings)
        : m_Shared{std::move(settings)},
          m_Acceptor(m_Doorway, {asio::ip::make_address(m_Shared.settings.listenAddress), m_Shared.settings.port}) {}

    uint16_t Port() const { return m_Acceptor.local_endpoint().port(); }

    // The threads that watch the sockets also serve the calls: handing each to another would cost more than most calls do.
    void Start(BackendCore& core) {
        m_Shared.core = &core;
        Accept();
        m_Threads.emplace_back([this] { m_Doorway.run(); });
        while (std::ssize(m_Threads) <= m_Shared.settings.threads) m_Threads.emplace_back([this] { m_Context.run(); });
    }

    void Stop() {
        if (m_Shared.isStopping.exchange(true)) return;
        const auto deadline = std::chrono::steady_clock::now() + StopTime;
        while (m_Shared.unanswered && std::chrono::steady_clock::now() < deadline) std::this_thread::sleep_for(5ms);
        m_Doorway.stop();
        m_Context.stop();
        m_Threads.clear();
        m_Shared.signIns.Stop();
        m_Shared.ofGroups.Stop();
        m_Shared.ofPlayers.Stop();
        m_Shared.surplus.Stop();
    }

private:
    void Accept() {
        m_Acceptor.async_accept(asio::make_strand(m_Context), [this](beast::error_code error, Socket socket) {
            if (error) {
                std::this_thread::sleep_for(50ms);  // out of sockets, until some time out
            } else {
                std::make_shared<Connection>(std::move(socket), m_Shared)->Begin();
            }
            Accept();
        });
    }

    Shared m_Shared;
    asio::io_context m_Context;
    asio::executor_work_guard<asio::io_context::executor_type> m_Open{m_Context.get_executor()};  // also while nobody calls
    asio::io_context m_Doorway;  // on a thread of its own, or a newcomer would wait behind all calls of the others
    Tcp::acceptor m_Acceptor;
    std::vector<std::jthread> m_Threads;
};

HttpServer::HttpServer(ListenSettings settings) {
    const std::string place = settings.listenAddress + ":" + std::to_string(settings.port);
    try {
        m_Listener = std::make_unique<Listener>(std::move(settings));
    } catch (const boost::system::system_error& error) {  // its own text goes on with places in the library
        throw std::runtime_error("can't listen at " + place + ": " + error.code().message());
    }
}
HttpServer::~HttpServer() { Stop(); }

uint16_t HttpServer::Port() const { return m_Listener->Port(); }
void HttpServer::Start(BackendCore& core) { m_Listener->Start(core); }
void HttpServer::Stop() { m_Listener->Stop(); }
