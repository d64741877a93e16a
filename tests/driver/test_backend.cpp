/*
 * Runs a backend for tests, in memory, embedded or behind a local HTTP server, and stands between
 * it and the game. The constructor builds the core and sets an opener, so that the lines the game
 * opens come from OpenLine, wrapped in Line. Line gets the true answer at once but hands it over
 * by frame number, and puts in troubles, delays and intercepted answers on the way. The test's own
 * reads, writes and accounts go straight to the core, past all that. Parts holds the clock, log
 * and settings they share.
 */
#include "tests/driver/test_backend.h"

#include "backend/core/codes.h"
#include "backend/server/server_options.h"
#include "backend/storage/storage.h"
#include "game/backend/transport/embedded_line.h"
#include "game/backend/transport/http_line.h"
#include "game/folders.h"
#include "tests/driver/child_process.h"
#include "tests/driver/local_issuer.h"

namespace {
// 960 frames, which are 16 seconds at 60 frames a second.
constexpr int64_t TimeOutFrames = 16 * 60;
constexpr float LongestWait = 60;  // of the machine's time, for a real answer

// For one connection at a time.
class MemoryStorage : public RowStorage {
public:
    using Table = std::map<std::string, StoredRow>;
    // The table is shared, so the rows outlive a storage and are seen by the next one.
    explicit MemoryStorage(std::shared_ptr<Table> table) : m_Table(std::move(table)) {}

    // Nothing is needed here, since changes arrive together in Commit.
    void Begin(bool) override {}
    // Both kinds of paths are read alike. A path without a row is left out, so there may be fewer
    // rows than paths.
    std::vector<StoredRow> Get(std::span<const std::string> held, std::span<const std::string> peeked) override {
        std::vector<StoredRow> rows;
        for (const auto paths : {held, peeked}) {
            for (const std::string& path : paths) {
                if (const auto row = m_Table->find(path); row != m_Table->end()) rows.push_back(row->second);
            }
        }
        return rows;
    }
    std::vector<StoredRow> WithPrefix(const std::string& prefix, int64_t limit) override {
        std::vector<StoredRow> rows;
        // The map is sorted, so paths with the same prefix stand side by side: "a/b", "a/b/1" and
        // "a/bc" for "a/b".
        for (auto row = m_Table->lower_bound(prefix); row != m_Table->end() && row->first.starts_with(prefix); ++row) {
            if (std::ssize(rows) < limit) rows.push_back(row->second);
        }
        return rows;
    }
    void Commit(std::span<const StoredRow> changes) override {
        for (const StoredRow& row : changes) {
            // A row without data stands for a deletion.
            if (row.data.empty()) m_Table->erase(row.path);
            if (!row.data.empty()) m_Table->insert_or_assign(row.path, row);
        }
    }
    std::vector<StoredRow> After(const std::string& path, int64_t limit) override {
        std::vector<StoredRow> rows;
        // The given path is left out, so the last path of one batch fetches the next: of a, b and
        // c, only c comes after b.
        for (auto row = m_Table->upper_bound(path); row != m_Table->end() && std::ssize(rows) < limit; ++row) {
            rows.push_back(row->second);
        }
        return rows;
    }
    int64_t RemoveExpired(int64_t now, int64_t) override {
        // A row without a time above 0 stays for ever; one that expires exactly now goes.
        return std::erase_if(*m_Table, [now](const auto& row) { return row.second.expires > 0 && row.second.expires <= now; });
    }

private:
    std::shared_ptr<Table> m_Table;
};

// A call of the test's own that is refused throws at once, with the backend's reason, instead of
// letting the test go on with missing data.
BackendResponse Succeeded(BackendResponse response) {
    if (response.outcome != Outcome::Done) throw std::runtime_error("TestBackend: " + response.error);
    return response;
}
}  // namespace

// Members are destroyed from the last to the first: the server before the core it serves, the core
// before its database, and the folder after all of them. Keep this order.
struct TestBackend::Parts {
    TemporaryFolder folder;
    // Atomic, because the core may read it on the server's threads while the test sets it.
    std::atomic<int64_t> now = Clock::UtcNow().ticks;
    std::mutex logMutex;
    std::string log, address;
    BackendSettings settings;
    ListenSettings http;
    std::unique_ptr<TestPostgres> postgres;
    std::unique_ptr<BackendCore> core;
    std::unique_ptr<HttpServer> server;
    int devices = 0;
};

// A real line, with trouble and with the game's clock: a frame waits for the true answers, so tests don't race.
class TestBackend::Line : public BackendLine {
public:
    Line(TestBackend& backend, std::string device, std::unique_ptr<BackendLine> real)
        : m_Backend(backend), m_IsAlive(backend.m_IsAlive), m_Device(std::move(device)), m_Real(std::move(real)) {}

    std::string Name() const override { return m_Device; }
    // The order matters: once the backend is gone, the first half stops this before m_Backend is
    // read.
    bool IsReachable() const override { return !m_IsAlive.expired() && m_Backend.isReachable; }

    void Send(int64_t number, const BackendRequest& request) override {
        // A call made offline is not added to `calls`, and its answer is due in this very frame.
        if (!IsReachable()) return Arrive(number, {Outcome::Offline}, 0);
        // The backend takes over the game's time with each call, so both agree on what has
        // expired.
        m_Backend.m_Parts->now = Clock::UtcNow().ticks;
        m_Backend.calls.push_back(request);
        const ELineTrouble trouble = TroubleFor(request);
        // Fail and Stall end here, before the backend is asked, so nothing is changed there.
        if (trouble == ELineTrouble::Fail) return Arrive(number, {.error = "no connection"}, 0);
        if (trouble == ELineTrouble::Stall) return Arrive(number, {Outcome::TimedOut}, TimeOutFrames);

        const auto intercepted = m_Backend.intercept ? m_Backend.intercept(request) : std::nullopt;
        BackendResponse response = intercepted ? *intercepted : Served(number, request);
        // Garble and LoseAnswer come after the call was served: the backend has made the change
        // and only the answer is spoiled, so a repeated call meets the effect of the first.
        if (trouble == ELineTrouble::Garble) response = {Outcome::Done, "<html>"};
        // A delay beyond the limit counts as a lost answer: with 1000 frames the time-out arrives
        // after 960.
        if (trouble == ELineTrouble::LoseAnswer || m_Backend.delayFrames > TimeOutFrames) {
            return Arrive(number, {Outcome::TimedOut}, TimeOutFrames);
        }
        Arrive(number, std::move(response), m_Backend.delayFrames);
    }

    std::vector<Arrival> Receive(float waitSeconds) override {
        std::vector<Arrival> arrivals;
        // Here the wait is real and brings nothing, even if answers are due.
        if (m_Backend.isSilent) return std::this_thread::sleep_for(std::chrono::duration<float>(waitSeconds)), arrivals;
        // Otherwise the wait is not slept through but counted in frames: at frame 100, a wait
        // worth 30 frames hands over at once what is due up to frame 130.
        const int64_t latest = Time::FrameCount() + std::lround(waitSeconds / Time::FrameSeconds);
        while (!m_OnTheirWay.empty() && m_OnTheirWay.begin()->first <= latest) {
            arrivals.push_back(std::move(m_OnTheirWay.extract(m_OnTheirWay.begin()).mapped()));
        }
        return arrivals;
    }

private:
    ELineTrouble TroubleFor(const BackendRequest& request) {
        // The queue goes before the `trouble` function, and a None in it uses up one call as well.
        if (m_Backend.nextCalls.empty()) return m_Backend.trouble ? m_Backend.trouble(request) : ELineTrouble::None;
        const ELineTrouble next = m_Backend.nextCalls.front();
        m_Backend.nextCalls.pop_front();
        return next;
    }

    BackendResponse Served(int64_t number, const BackendRequest& request) {
        if (request.operation == EBackendOperation::Get && request.path == "/headers") {  // as behind a proxy
            return m_Backend.Core().Serve(request, {.country = m_Backend.country});
        }
        m_Real->Send(number, request);
        // One call is under way at a time, so the first arrival is its answer. If none comes in
        // time, at(0) throws instead of letting the test hang.
        return m_Real->Receive(LongestWait).at(0).response;
    }

    void Arrive(int64_t number, BackendResponse response, int64_t frames) {
        // Answers due in the same frame keep the order of their calls, but a call with a shorter
        // delay can overtake an earlier one.
        m_OnTheirWay.emplace(Time::FrameCount() + frames, Arrival{number, std::move(response)});
    }

    TestBackend& m_Backend;
    std::weak_ptr<bool> m_IsAlive;  // a game may outlive it, and is offline then
    std::string m_Device;
    std::unique_ptr<BackendLine> m_Real;
    std::multimap<int64_t, Arrival> m_OnTheirWay;  // by frame
};

TestBackend::TestBackend(EBackendKind kind, const std::function<void(ServerOptions&)>& adjust)
    : m_Parts(std::make_unique<Parts>()) {
    Parts& parts = *m_Parts;
    ServerOptions options{
        .dataFolder = parts.folder.Path(), .http = {.port = 0, .threads = 4}, .providers = LocalIssuer::Settings()};
    options.core = {.contentFolders = ContentFolders(), .hashesCheaply = true, .now = [&parts] { return parts.now.load(); }};
    options.core.log = [&parts](const std::string& line) {
        const std::lock_guard lock(parts.logMutex);
        parts.log += line + "\n";
    };
    if (kind == EBackendKind::ServerOnPostgres) options.database = (parts.postgres = std::make_unique<TestPostgres>())->Address();
    // After the defaults and before anything is built, so a test can change any of them.
    if (adjust) adjust(options);

    if (kind == EBackendKind::ServerOnSqlite || kind == EBackendKind::ServerOnPostgres) {
        parts.server = std::make_unique<HttpServer>(options.http);
        // Port 0 lets the system choose a free one, so the address is known only once the server
        // exists. The chosen port is kept, so that ChangeData can open the same one again.
        parts.address = Join("http://127.0.0.1:", parts.server->Port());
        parts.http = options.http;
        parts.http.port = parts.server->Port();
    }
    parts.settings = options.CoreFor(parts.address);
    if (!parts.server) {
        // Without a server, storage, files and links work as in the game's embedded backend.
        const BackendSettings embedded = EmbeddedLine::CoreIn(parts.folder.Path());
        parts.settings.openStorage = embedded.openStorage;
        if (kind == EBackendKind::InMemory) {
            // The table is made once, together with this function, so the rows are still there
            // when ChangeData builds a new core from the same settings.
            parts.settings.openStorage = [table = std::make_shared<MemoryStorage::Table>()] {
                return std::make_unique<MemoryStorage>(table);
            };
        }
        parts.settings.filesFolder = embedded.filesFolder;
        parts.settings.fileAddress = embedded.fileAddress;
        parts.settings.linkAddress = embedded.linkAddress;
    }
    parts.core = std::make_unique<BackendCore>(parts.settings);
    // Only now, since requests may come in as soon as it starts.
    if (parts.server) parts.server->Start(*parts.core);
    BackendLine::SetOpener([this] { return OpenLine("the game's own"); });
}

// The opener holds `this`, so it must go before the backend does.
TestBackend::~TestBackend() { BackendLine::SetOpener({}); }

JsonDocument TestBackend::Read(std::string_view path, EDatabase database) {
    const std::string json = Succeeded(Core().ServeUnchecked({.path = std::string(path), .database = database})).value;
    return json.empty() ? JsonDocument() : JsonDocument(json);
}

TestBackend::Record TestBackend::ReadRecord(std::string_view path, EDatabase database) {
    Record record;
    const JsonDocument node = Read(path, database);
    // Texts are taken without quotes and other values as JSON, so the text "5" and the number 5
    // read the same.
    for (const auto [key, value] : node.Root()) record.emplace(key, value.AsText().value_or(value.Serialized()));
    return record;
}

void TestBackend::Write(std::string_view path, const StoreChanges& changes, EDatabase database) {
    Succeeded(Core().ServeUnchecked({EBackendOperation::Update, std::string(path), StoreValue(changes).AsJson(), database}));
}

std::string TestBackend::CreateAccount(std::string_view address, std::string_view password) {
    const StoreValue proof(StoreChanges{{"address", address}, {"password", password}});
    // Unlike Write, this takes the way of a real sign-in, with its checks.
    Succeeded(Core().Serve({EBackendOperation::SignIn, std::string(SignInWay::Create), proof.AsJson()}, {}));
    return UserIdOf(address);
}

// It holds until the next call over a Line, which sets the game's time again.
void TestBackend::SetClock(DateTime utc) { m_Parts->now = utc.ticks; }

std::string TestBackend::UserIdOf(std::string_view address) { return Core().UserIdOf(address); }
void TestBackend::MakeAdministrator(std::string_view address) { Core().SetAdministrator(address, "Head of Music"); }

void TestBackend::ChangeData(const std::function<void(const std::string& folder)>& change) {
    // Noted before the reset, which would make the answer false.
    const bool isServer = m_Parts->server != nullptr;
    // The server goes before the core it uses, and both before `change` works on the folder, so
    // that neither holds its files.
    m_Parts->server.reset();
    m_Parts->core.reset();
    change(m_Parts->folder.Path());
    m_Parts->core = std::make_unique<BackendCore>(m_Parts->settings);
    if (!isServer) return;
    // With the port of the first server, so lines that are already open still have the right
    // address.
    m_Parts->server = std::make_unique<HttpServer>(m_Parts->http);
    m_Parts->server->Start(*m_Parts->core);
}

ProviderCredential TestBackend::Issue(std::string_view provider, std::string_view subject, std::string_view displayName) {
    // The nonce goes into the token and also beside it, so that the backend can compare the two.
    // For other providers it stays empty.
    const std::string nonce = provider == SignInWay::Apple ? Codes::Random(32) : "";
    return {provider,
            LocalIssuer::Token({.provider = std::string(provider),
                                .subject = std::string(subject),
                                .name = std::string(displayName),
                                .rawNonce = nonce,
                                .expires = Clock::UtcNow().ticks + Ticks::Hour}),
            nonce};
}

std::unique_ptr<BackendLine> TestBackend::OpenLine(std::string device) {
    // Lines without a name become "device 1", "device 2" and so on, so each counts as a device of
    // its own.
    if (device.empty()) device = Join("device ", ++m_Parts->devices);
    if (m_Parts->server) return std::make_unique<Line>(*this, device, std::make_unique<HttpLine>(LineSettings{Address()}));
    // The embedded line gets the same folder and settings as the core, so both work on the same
    // data.
    return std::make_unique<Line>(*this, device,
                                  std::make_unique<EmbeddedLine>(m_Parts->folder.Path(), m_Parts->settings, country));
}

BackendCore& TestBackend::Core() { return *m_Parts->core; }
const std::string& TestBackend::Address() const { return m_Parts->address; }

std::string TestBackend::LogText() const {
    // The server's threads may be adding lines, so the copy is made under the lock.
    const std::lock_guard lock(m_Parts->logMutex);
    return m_Parts->log;
}
