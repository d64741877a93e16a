#pragma once

#include <deque>
#include <map>

#include "game/backend/transport/backend.h"
#include "game/backend/transport/backend_line.h"

class BackendCore;
struct ServerOptions;

inline void PrintTo(Outcome outcome, std::ostream* out) {
    constexpr const char* Names[] = {"Done", "Failed", "Denied", "TimedOut", "Offline", "Cancelled"};
    *out << Names[static_cast<int>(outcome)];
}

enum class EBackendKind {
    Embedded,
    InMemory,  // the same without a file, so that a copy of the process has its own
    ServerOnSqlite,
    ServerOnPostgres,
};

enum class ELineTrouble {
    None,
    Fail,        // never arrives, and says so in the next frame
    Stall,       // never arrives, and times out after 16 seconds of the game's clock
    LoseAnswer,  // has its effect, and times out
    Garble,      // has its effect, and says Done with a value that can't be read
};

// A real backend of a test's own, seeded, in a temporary folder. While it lives, the game's lines lead to it, also over a
// restart and from another Player's data folder (a second device). Its clock is the game's; answers come in the next frame.
class TestBackend {
public:
    using Record = std::map<std::string, std::string>;

    explicit TestBackend(EBackendKind kind = EBackendKind::Embedded, const std::function<void(ServerOptions&)>& adjust = {});
    ~TestBackend();

    std::string country = "US";
    std::vector<BackendRequest> calls;  // all that were sent while it was reachable

    // ---- Trouble
    bool isReachable = true;
    bool isSilent = false;                                                           // a wait takes real time, in vain
    int delayFrames = 0;                                                             // of answers; the effect is at once
    std::deque<ELineTrouble> nextCalls;                                              // used up in their order
    std::function<ELineTrouble(const BackendRequest&)> trouble;                      // for all others
    std::function<std::optional<BackendResponse>(const BackendRequest&)> intercept;  // an answer in place of the effect

    // ---- Behind the players' backs, at once and past all rights. They need no running engine.
    JsonDocument Read(std::string_view path, EDatabase database = EDatabase::Default);
    Record ReadRecord(std::string_view path, EDatabase database = EDatabase::Default);  // the children as texts
    void Write(std::string_view path, const StoreChanges& changes, EDatabase database = EDatabase::Default);
    std::string CreateAccount(std::string_view address, std::string_view password);  // gives its user id
    std::string UserIdOf(std::string_view address);                                  // empty where there is none
    void MakeAdministrator(std::string_view address);

    // The server is down while its data folder is changed, as for a backup. Its address stays.
    void ChangeData(const std::function<void(const std::string& folder)>& change);

    // ---- The providers: a local issuer, whose keys the backend trusts. The token is valid for an hour.
    ProviderCredential Issue(std::string_view provider, std::string_view subject, std::string_view displayName = "");

    // For a further player:  Backend ben(backend.OpenLine());  Lines of one device share their kept session.
    std::unique_ptr<BackendLine> OpenLine(std::string device = "");

    BackendCore& Core();
    const std::string& Address() const;  // of the server
    void SetClock(DateTime utc);         // where no line of its own brings the game's
    std::string LogText() const;

private:
    class Line;
    struct Parts;
    std::unique_ptr<Parts> m_Parts;
    std::shared_ptr<bool> m_IsAlive = std::make_shared<bool>();
};
