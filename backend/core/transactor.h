#pragma once

#include "backend/core/name_rule.h"
#include "backend/core/visit.h"

namespace BackendParts {

// Runs work inside a transaction, and again where that collided with another. Any number of threads may use it.
class Transactor {
public:
    using Work = std::function<void(Visit&)>;

    explicit Transactor(BackendSettings settings);

    const BackendSettings& Settings() const { return m_Settings; }

    // All pass on a Refusal or a StorageError, and then have stored nothing.
    void Read(const Work& work) { Run(work, EAccess::Read); }
    void Write(const Work& work) { Run(work, EAccess::Write); }
    bool WouldChange(const Work& work) { return Run(work, EAccess::Try); }  // without making others wait
    void RemoveExpired();

private:
    bool Run(const Work& work, EAccess access);  // gives whether anything was changed

    BackendSettings m_Settings;
    NameRule m_Names;
    StoragePool m_Main, m_Europe;
};

}  // namespace BackendParts
