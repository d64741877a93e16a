/*
 * Keeps the renewal token and the id proofs of a session, in Secrets or only in memory, as
 * m_IsOnDisk says. Begin and End build on what Get returns and store through Set, which both
 * follow that flag. The keys contain a hash of the backend's name, which keeps the sessions of
 * different backends apart.
 */
#include "game/backend/transport/kept_session.h"

#include "backend/core/codes.h"
#include "engine/data/crypto.h"
#include "engine/data/log.h"
#include "engine/data/reflection.h"
#include "engine/device/secrets.h"

RECORD(SessionMemory, renewalToken, isAnonymous, idProofs)

namespace {
constexpr size_t MostProofs = 16, DeviceNameLength = 32;

std::string KeyFor(std::string_view what, const std::string& backendName) {
    return Join(what, ".", Crypto::Sha256(backendName).substr(0, 16));
}
}  // namespace

KeptSession::KeptSession(const std::string& backendName, const bool& isOnDisk)
    : m_Key(KeyFor("BackendSession", backendName)), m_DeviceKey(KeyFor("BackendDevice", backendName)), m_IsOnDisk(isOnDisk) {}

SessionMemory KeptSession::Get() const { return m_IsOnDisk ? OnDisk() : m_InMemory; }

// Made at the first call and then kept. Its key is its own, so the end of a session doesn't change
// it.
std::string KeptSession::DeviceName() const {
    if (Secrets::Get(m_DeviceKey).empty()) Secrets::Set(m_DeviceKey, Codes::Random(DeviceNameLength));
    return Secrets::Get(m_DeviceKey);
}

SessionMemory KeptSession::OnDisk() const {
    const std::string kept = Secrets::Get(m_Key);
    // Text that can't be read counts as no session.
    return kept.empty() ? SessionMemory() : FromJson<SessionMemory>(kept, m_Key).value_or(SessionMemory());
}

void KeptSession::Begin(std::string renewalToken, bool isAnonymous, const std::string& idProof) {
    std::vector<std::string> proofs = Get().idProofs;
    if (m_IsOnDisk && std::ranges::count(proofs, idProof) == 0) proofs.push_back(idProof);
    // A 17th proof pushes out the one at index 1, so the first and the newest 15 remain.
    if (proofs.size() > MostProofs) proofs.erase(proofs.begin() + 1);  // a guest's likes bear the very first id
    Set({std::move(renewalToken), isAnonymous, std::move(proofs)});
}

void KeptSession::End() { Set({.idProofs = Get().idProofs}); }

// Goes to the disk whatever m_IsOnDisk says. An anonymous session stays as it is, and an account's
// loses its token but not its proofs.
void KeptSession::EndAccountOnDisk() {
    const SessionMemory kept = OnDisk();
    if (!kept.isAnonymous && !kept.renewalToken.empty()) Secrets::Set(m_Key, ToJson(SessionMemory{.idProofs = kept.idProofs}));
}

void KeptSession::Set(SessionMemory memory) {
    if (!m_IsOnDisk) {
        m_InMemory = std::move(memory);
    } else if (memory != Get()) {
        Secrets::Set(m_Key, ToJson(memory));
    }
}
