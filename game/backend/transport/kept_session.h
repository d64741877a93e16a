#pragma once

#include <string>
#include <vector>

// What a device remembers of its sign-ins at one backend.
struct SessionMemory {
    std::string renewalToken;
    bool isAnonymous = false;
    std::vector<std::string> idProofs;  // the oldest first

    bool operator==(const SessionMemory&) const = default;
};

// In the Secrets; on a classroom device in memory only, and without proofs. The device's own name tells nothing of a player.
class KeptSession {
public:
    KeptSession(const std::string& backendName, const bool& isOnDisk);

    SessionMemory Get() const;
    std::string DeviceName() const;  // random; where it is known, nobody who guesses elsewhere locks a player out
    void Begin(std::string renewalToken, bool isAnonymous, const std::string& idProof);
    void End();               // the proofs stay
    void EndAccountOnDisk();  // also from a classroom device; a guest's goes on

private:
    SessionMemory OnDisk() const;
    void Set(SessionMemory memory);

    std::string m_Key, m_DeviceKey;
    const bool& m_IsOnDisk;
    SessionMemory m_InMemory;
};
