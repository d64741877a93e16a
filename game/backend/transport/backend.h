#pragma once

#include "engine/time/date_time.h"
#include "game/backend/transport/answer.h"

class Backend;
class BackendLine;
class CallQueue;
class KeptSession;

// One of the two trees. Empty parts of a path are skipped.
class Store {
public:
    Store(Backend& backend, EDatabase database) : m_Backend(backend), m_Database(database) {}

    void Read(std::string_view path, Reply reply);    // the part of the node that this player may see
    void Exists(std::string_view path, Reply reply);  // answers true or false
    void Update(std::string_view path, const StoreChanges& changes, Reply reply);  // all of them or none
    // These two fail where the path ends in an empty or blank part, as when the name that belongs there is missing.
    void Set(std::string_view path, const StoreValue& value, Reply reply);
    void Remove(std::string_view path, Reply reply);
    // Writes what `change` makes of the node, which runs again whenever somebody else was faster. Answers the new value.
    void Transact(std::string_view path, std::function<StoreValue(Json present)> change, Reply reply);
    void Add(std::string_view path, int amount, Reply reply);  // never below 0; answers the new value

private:
    void Send(EBackendOperation operation, std::string_view path, std::string value, Reply reply);
    void TryTransaction(std::string path, std::function<StoreValue(Json)> change, Reply reply, int triesLeft);

    Backend& m_Backend;
    EDatabase m_Database;
};

struct BackendUser {
    std::string userId;
    bool isAnonymous = true;
    std::string displayName;
    std::vector<std::string> ownIds;  // this one, and those that the device has proven to have used before
};

struct ProviderCredential {
    std::string_view provider;  // SignInWay::Google, Facebook or Apple
    std::string token;          // the id token; Facebook's access token
    std::string rawNonce;       // the token holds its SHA-256; Apple always has one
};

// The game's end of the backend. Each call gets exactly one reply, on the main thread, in the BeginFrame of a later frame,
// also while the game's time stands still. Writes take effect in the order of the calls. Nothing throws.
class Backend {
public:
    // Runs before every call, sign-out and quit, but not before those that it makes itself: for writes that are collected.
    std::function<void()> beforeEachCall;
    std::function<void()> afterTimeOut;  // once the call's own reply has heard of it
    // The same, where the backend has ended the session, as with a new password: only a new sign-in helps.
    std::function<void()> afterSessionEnd;
    // Off on a classroom device: then neither the session nor proofs of earlier accounts are kept in the Secrets, or used.
    bool keepsSession = true;

    explicit Backend(std::unique_ptr<BackendLine> line);  // BackendLine::Open(address)
    ~Backend();

    void BeginFrame();    // its owner calls it in Application::OnFrameBegin
    void AwaitReplies();  // to open calls, where no frame may follow: all such waits since the last frame take 2 seconds at most
    void Quit();          // the same, and ends the session

    // A server's health address is asked in the background, so this turns false and true again by itself. While it is
    // false, calls are answered Offline.
    bool IsReachable() const;
    bool IsOnThisDevice() const { return m_IsOnThisDevice; }  // it runs inside the game
    bool HasOpenCalls() const;

    // ---- Accounts. A sign-in begins with Disconnect. When its reply says Done, User() is there; a refusal is
    // Denied, while Failed is trouble of the server or too many tries. The texts: BackendError.
    void SignInAnonymously(Reply reply);  // as the device's kept anonymous account, else as a new one
    void SignInWithEmail(std::string_view address, std::string_view password, Reply reply);
    void CreateUserWithEmail(std::string_view address, std::string_view password, Reply reply);
    void SignInWithCredential(const ProviderCredential& credential, Reply reply);
    void SignInAgain(Reply reply);  // with the kept session, of whatever kind; Denied where there is none
    const std::optional<BackendUser>& User() const { return m_User; }
    // Open calls end as Cancelled, though writes among them still go out under their account. The kept session stays.
    void Disconnect();
    void SignOut();            // the same, and the session ends for good
    void ForgetKeptAccount();  // whose session the device has kept, whoever is signed in now; a guest's goes on

    // ---- Data
    Store& Default() { return m_Default; }
    Store& Europe() { return m_Europe; }

    // ---- Functions: backend/README.md lists them
    void Call(std::string_view function, const StoreChanges& arguments, Reply reply);
    void Get(std::string_view page, Reply reply);  // "/headers", "/time" or "/health", without sign-in; answers a text

    // ---- Files, by "gs://bucket/path"
    void Upload(std::string_view path, std::string_view bytes, std::string_view type, Reply reply);
    void Address(std::string_view path, Reply reply);  // answers a text that Http::Get takes

private:
    friend class Store;
    void Send(BackendRequest request, Reply reply);
    void SendCollectedWrites();
    void SignIn(std::string_view way, StoreChanges proof, Reply reply);
    bool TakeSession(Json session);

    const bool m_IsOnThisDevice;
    std::unique_ptr<KeptSession> m_Kept;
    std::unique_ptr<CallQueue> m_Calls;
    std::optional<BackendUser> m_User;
    Store m_Default{*this, EDatabase::Default}, m_Europe{*this, EDatabase::Europe};
    bool m_IsSendingCollected = false;
    float m_SecondsToWait = 0;  // until the next frame
};
