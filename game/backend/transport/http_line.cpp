/*
 * Carries requests to a server as POSTs on the Courier's thread. Send encodes a request and posts
 * it as a Trip; the thread's loop takes over what was posted, starts the trips whose turn it is,
 * lets libcurl work, and turns answers and exceeded limits into arrivals, which Receive collects.
 * The mutex guards only this hand-over, while trips under way belong to the thread alone.
 * KeptAnswers sees a request before it is encoded and a response before the caller does.
 */
#include "game/backend/transport/http_line.h"

#include <condition_variable>
#include <list>
#include <thread>
#include <utility>

#include "backend/core/codes.h"
#include "engine/data/log.h"
#include "engine/time/date_time.h"
#include "game/backend/transport/http_exchange.h"

namespace {
constexpr size_t WriteIdLength = 16;
constexpr int MostReadsAtOnce = 4, BusyPollMilliseconds = 50, IdlePollMilliseconds = 250;

// Paths such as "/call" are added behind it. For an address of slashes alone nothing is found,
// npos + 1 is 0, and the whole text is erased.
std::string WithoutLastSlash(std::string address) { return address.erase(address.find_last_not_of('/') + 1); }

// libcurl allocates the text, so it is copied before it is freed. A part that is missing comes
// back empty.
std::string PartOf(CURLU* address, CURLUPart which) {
    char* text = nullptr;
    const std::string part = curl_url_get(address, which, &text, 0) == CURLUE_OK ? text : "";
    curl_free(text);
    return part;
}

// Steady, too, but goes on while the machine sleeps.
double SecondsAwakeOrAsleep() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// beganAt and movedAt are steady seconds and stay 0 until the first start, so time in the queue
// counts only against sentAt, which runs on through sleep. The exchange points into body, so a
// trip must not move in memory once it has begun; the list sees to that.
struct Trip {
    int64_t number;
    std::string address, body;
    bool isOrdered;  // it may change something
    double sentAt = SecondsAwakeOrAsleep();

    std::unique_ptr<HttpExchange> exchange;
    size_t repeats = 0;
    double beganAt = 0, movedAt = 0, resumeAt = 0;
    int64_t mostBytesMoved = 0;
};
}  // namespace

class HttpLine::Courier {
public:
    const std::string address, europeAddress;
    std::atomic<bool> isReachable = true;

    Courier(const LineSettings& settings, LinePatience patience)
        : address(WithoutLastSlash(settings.address)),
          europeAddress(settings.europeAddress.empty() ? address : WithoutLastSlash(settings.europeAddress)),
          m_Patience(std::move(patience)) {
        isReachable = IsSafeAddress(address) && IsSafeAddress(europeAddress);
        if (isReachable) {
            m_Thread = std::jthread(std::bind_front(&Courier::Run, this));
        } else {
            Log::Warning("The server's address must begin with https://, unless it is this machine's: playing offline");
        }
    }

    void Post(Trip trip) {
        const std::lock_guard lock(m_Mutex);
        // The constructor starts no thread for an address that it refuses, so nobody would take
        // the trip over and it is answered here.
        if (!m_Thread.joinable()) return m_Arrivals.push_back({trip.number, {Outcome::Offline}});
        m_Posted.push_back(std::move(trip));
        ++m_Open;
        curl_multi_wakeup(m_Connections.get());
    }

    std::vector<Arrival> Collect(float waitSeconds) {
        std::unique_lock lock(m_Mutex);
        // It wakes early only when the last open trip has ended, not at the first arrival. When
        // the time is up, it returns what has come so far.
        if (waitSeconds > 0) m_Arrived.wait_for(lock, std::chrono::duration<float>(waitSeconds), [this] { return m_Open == 0; });
        return std::exchange(m_Arrivals, {});
    }

private:
    void Run(std::stop_token stop) {
        // Without this, the end of the line would wait until the current poll runs out.
        const std::stop_callback wake(stop, [this] { curl_multi_wakeup(m_Connections.get()); });
        m_HeardAt = Clock::SteadySeconds();
        while (!stop.stop_requested()) {
            {
                const std::lock_guard lock(m_Mutex);
                m_Trips.splice(m_Trips.end(), m_Posted);
            }
            StartTrips();
            HttpExchange::AdvanceAll(m_Connections.get());
            WatchHealth();
            // The next trip may have waited for one that has just ended, so the loop starts over
            // without a pause.
            if (EndTrips()) continue;
            curl_multi_poll(m_Connections.get(), nullptr, 0, m_Trips.empty() ? IdlePollMilliseconds : BusyPollMilliseconds,
                            nullptr);
        }
    }

    // Goes through the queue in order and passes no ordered trip. With read, write, read, the
    // first two travel together, and the last read starts only after the write has ended. An
    // ordered trip that pauses before a repeat still holds up those behind it. A fifth read ends
    // the walk as well, so a write behind it waits.
    void StartTrips() {
        int reads = 0;
        for (Trip& trip : m_Trips) {
            if (!isReachable || (!trip.isOrdered && ++reads > MostReadsAtOnce)) return;
            const double now = Clock::SteadySeconds();
            // Set once, so that repeats don't extend the limit for the whole call.
            if (!trip.beganAt) trip.beganAt = trip.movedAt = now;
            if (!trip.exchange && now >= trip.resumeAt) {
                trip.exchange = std::make_unique<HttpExchange>(m_Connections.get(), trip.address, &trip.body);
            }
            if (trip.isOrdered) return;
        }
    }

    bool EndTrips() {
        return std::erase_if(m_Trips, [this](Trip& trip) {
            auto response = ResponseTo(trip);
            if (!response) return false;
            // The arrival and the count change under one lock, so whoever sees a count of 0 also
            // finds the last arrival.
            const std::lock_guard lock(m_Mutex);
            m_Arrivals.push_back({trip.number, std::move(*response)});
            if (--m_Open == 0) m_Arrived.notify_all();
            return true;
        });
    }

    std::optional<BackendResponse> ResponseTo(Trip& trip) {
        const double now = Clock::SteadySeconds();
        // This comes before the limits, so an answer that is already here counts even when the
        // time is over. Taking the exchange out of the trip lets StartTrips make a new one for a
        // repeat.
        if (trip.exchange && trip.exchange->result) return OnExchangeEnded(trip, *std::exchange(trip.exchange, nullptr));
        // The machine has slept, which says nothing of the line. What others have written since must not be written over.
        if (SecondsAwakeOrAsleep() > trip.sentAt + m_Patience.untilOutdated) return BackendResponse{Outcome::TimedOut};
        // Only bytes beyond the highest count so far are progress. If one try got 300 bytes
        // through, a repeat that breaks off at 300 again doesn't put off the end by silence.
        if (trip.exchange && trip.exchange->BytesMoved() > trip.mostBytesMoved) {
            trip.mostBytesMoved = trip.exchange->BytesMoved();
            trip.movedAt = now;
        }
        if (trip.beganAt && (now > trip.movedAt + m_Patience.silence || now > trip.beganAt + m_Patience.inAll)) {
            return GiveUp(Outcome::TimedOut);
        }
        return isReachable ? std::nullopt : std::optional(BackendResponse{Outcome::Offline});
    }

    // Whatever isn't the backend's own answer, like a proxy's error page or a hotel's greeting, is a broken connection.
    std::optional<BackendResponse> OnExchangeEnded(Trip& trip, const HttpExchange& ended) {
        const auto response = ended.result == CURLE_OK ? Wire::DecodeResponse(ended.received) : std::nullopt;
        if (response) {
            m_HeardAt = Clock::SteadySeconds();
            m_HasEverHeard = true;
            if (response->error != BackendError::Busy) return response;
        }
        // As long as the server has never been heard and no byte has moved, the first failure is
        // final. Otherwise pauses of 1 and 3 seconds make three tries in all. A server still busy
        // at the last one has its own answer passed on, and the line stays up.
        const bool isNobodyThere = !m_HasEverHeard && trip.mostBytesMoved == 0 && ended.BytesMoved() == 0;
        if (isNobodyThere || trip.repeats == m_Patience.pausesBeforeRepeats.size())
            return response ? *response : GiveUp(Outcome::Offline);
        trip.resumeAt = Clock::SteadySeconds() + m_Patience.pausesBeforeRepeats[trip.repeats++];
        if (response) trip.movedAt = trip.resumeAt;  // a busy server isn't a silent one
        return {};
    }

    BackendResponse GiveUp(Outcome outcome) {
        isReachable = false;
        // The wait for the next health check counts from here, 3 seconds by default.
        m_HeardAt = Clock::SteadySeconds();
        m_Health.reset();
        return {outcome};
    }

    // Only while no call is on its way: that would tell it better.
    void WatchHealth() {
        const double now = Clock::SteadySeconds();
        if (isReachable && !m_Trips.empty()) return m_Health.reset();
        // m_HeardAt also marks the start and the end of a check, so failed ones keep their
        // distance too.
        if (!m_Health && now >= m_HeardAt + (isReachable ? m_Patience.healthWhileUp : m_Patience.healthWhileDown)) {
            m_Health = std::make_unique<HttpExchange>(m_Connections.get(), address + "/health", nullptr);
            m_HeardAt = now;
        } else if (m_Health && (m_Health->result || now > m_HeardAt + m_Patience.silence)) {
            // A check that has run out of time has no result, which equals no code, so the line
            // counts as down. Some other page than the plain "ok" does the same.
            isReachable = m_Health->result == CURLE_OK && m_Health->received == "ok";
            m_HeardAt = now;
            m_Health.reset();
        }
    }

    const LinePatience m_Patience;
    // Declared before the trips and the health check, since their exchanges take their handles out
    // of it when they are destroyed.
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> m_Connections{curl_multi_init(), curl_multi_cleanup};

    std::mutex m_Mutex;  // for the next four
    std::condition_variable m_Arrived;
    std::list<Trip> m_Posted;
    std::vector<Arrival> m_Arrivals;
    int m_Open = 0;

    // The thread's own
    std::list<Trip> m_Trips;
    std::unique_ptr<HttpExchange> m_Health;
    double m_HeardAt = 0;
    bool m_HasEverHeard = false;

    // Last, so it is destroyed first: its end stops the loop and waits for it while all that the
    // loop uses still exists.
    std::jthread m_Thread;
};

HttpLine::HttpLine(const LineSettings& settings, LinePatience patience)
    : m_Courier(std::make_unique<Courier>(settings, std::move(patience))), m_Kept(settings.answersFolder) {}

HttpLine::~HttpLine() = default;

// The host comes from libcurl's own parser, so "localhost" as a user name before an @ doesn't pass
// for it. An address without a scheme can't be parsed here and is refused.
bool HttpLine::IsSafeAddress(const std::string& address) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), curl_url_cleanup);
    if (curl_url_set(parsed.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return false;
    const std::string scheme = PartOf(parsed.get(), CURLUPART_SCHEME), host = PartOf(parsed.get(), CURLUPART_HOST);
    return scheme == "https" || (scheme == "http" && (host == "localhost" || host == "127.0.0.1" || host == "[::1]"));
}

std::string HttpLine::Name() const { return m_Courier->address; }
bool HttpLine::IsReachable() const { return m_Courier->isReachable; }

void HttpLine::Send(int64_t number, const BackendRequest& request) {
    using enum EBackendOperation;
    const bool isOrdered = request.IsWrite() || request.operation == SignIn || request.operation == Call;
    BackendRequest sent = request;
    // The id becomes part of the body, which repeats send unchanged, so the server sees the same
    // id again.
    if (isOrdered && sent.id.empty()) sent.id = Codes::Random(WriteIdLength);
    m_Kept.OnRequest(number, sent);
    const std::string& server = request.database == EDatabase::Europe ? m_Courier->europeAddress : m_Courier->address;
    m_Courier->Post({.number = number, .address = server + "/call", .body = Wire::Encode(sent), .isOrdered = isOrdered});
}

std::vector<BackendLine::Arrival> HttpLine::Receive(float waitSeconds) {
    std::vector<Arrival> arrivals = m_Courier->Collect(waitSeconds);
    for (auto& [number, response] : arrivals) m_Kept.OnResponse(number, response);
    return arrivals;
}
