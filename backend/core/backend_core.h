#pragma once

#include "backend/core/backend_settings.h"
#include "backend/core/packed_text.h"
#include "backend/core/protocol.h"

// What goes over the network.
struct BackendPage {
    int status = 200;
    std::string body;  // of a redirect: where it leads
    std::string type = "text/plain; charset=utf-8";
    PackedText packed;  // in place of the body, where answers share most of it
};

// The whole backend: one request in, one answer out. It has no thread and no network of its own; any number of threads, and
// of processes on one database, may use it at once.
class BackendCore {
public:
    explicit BackendCore(BackendSettings settings);  // seeds what is new; throws a std::runtime_error, as a StorageError is
    ~BackendCore();

    // These never throw.
    BackendResponse Serve(const BackendRequest& request, const RequestOrigin& origin);
    BackendPage Post(const BackendRequest& call, const RequestOrigin& origin);  // the encoded answer
    BackendPage Get(std::string_view target, const RequestOrigin& origin);
    std::string UserIdIn(std::string_view accessToken) const;  // empty where it is forged
    bool IsDamaged() const;                                    // a call has met a broken database file
    static bool MayTakeLong(const BackendRequest& request);    // since it goes through all that a player or a class has

    void TidyUp();  // now and then: removes what has expired, and moves the daily challenges on

    // ---- For the command line. They throw a std::runtime_error.
    BackendResponse ServeUnchecked(const BackendRequest& request);             // a read or write of the tree, past all rights
    std::string UserIdOf(std::string_view address);                            // empty where there is none
    void SetAdministrator(std::string_view address, const std::string& name);  // the log's name for it; empty takes the role
    void SetPassword(std::string_view address, const std::string& password);
    std::string CollectedAddresses();  // each once, sorted, joined by ","

private:
    BackendResponse Serve(const BackendRequest& request, const RequestOrigin& origin, PackedText& packedValue);

    struct Parts;
    std::unique_ptr<Parts> m_Parts;
};
