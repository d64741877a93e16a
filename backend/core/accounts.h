#pragma once

#include <set>

#include "backend/core/transactor.h"

namespace BackendParts {

// Accounts and their sessions. A renewal token is a random secret, of which only the hash is stored: it names the session.
// An access token is that name, the user id and its own end, signed. An id proof is a user id, signed.
class Accounts {
public:
    static constexpr std::string_view SigningKeyRow = "signingKey";  // drawn once for each database

    explicit Accounts(Transactor& transactor);

    Value SignIn(const BackendRequest& request, const Value& proof, const RequestOrigin& origin);
    // Its row; denied for a forged or an expired token. To sign out, an expired one will do.
    std::string SessionOf(const BackendRequest& request) const;
    std::string UserIdIn(std::string_view accessToken) const;        // also in one whose time is over; empty where it is forged
    static Caller CallerOf(Rows& rows, const std::string& session);  // denied where it has ended
    static void EndSession(Rows& rows, const std::string& session);
    Value AddIdProofs(Rows& rows, const std::string& session, const Value& proofs) const;  // gives the own ids

    // ---- For the command line; false where no account has the address
    std::string UserIdOf(std::string_view address);                            // empty where there is none
    bool SetAdministrator(std::string_view address, const std::string& name);  // an empty name takes the role away
    bool SetPassword(std::string_view address, const std::string& password);

private:
    // One on its way.
    struct Entry {
        const Value& proof;
        std::string network, device;  // hashes
        std::set<std::string> spent;  // the tries that it has cost, which are given back where it was honest
        std::string passwordHash;     // that the password was checked against
    };

    static bool IsAtHome(Rows& rows, const Entry& entry);
    static void CountTry(const Visit& visit, std::string_view way, Entry& entry);  // against the limits of its network
    std::string CheckPassword(Entry& entry);
    std::string Create(Entry& entry, const std::string& requestId);
    std::string CheckProvider(std::string_view provider, const Entry& entry);
    Value BeginSession(const std::string& userId, const Entry& entry);
    std::string KeyOfProof(Rows& rows, const std::string& userId) const;
    Value Renew(Rows& rows, const std::string& renewalToken, const Value& proof) const;
    bool ChangeAccount(std::string_view address, const Values::Object& changes);

    Transactor& m_Transactor;
    std::string m_Key;  // for signing
};

}  // namespace BackendParts
