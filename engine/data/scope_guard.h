#pragma once

#include <utility>

void ReportFailedGuard();  // within a catch

// Runs an action when the scope is left in any way, also by a fault or when its routine is stopped. What the action throws is
// logged.
template <class Action>
class [[nodiscard]] ScopeGuard {
public:
    explicit ScopeGuard(Action action) : m_Action(std::move(action)) {}
    ScopeGuard(const ScopeGuard&) = delete;
    ~ScopeGuard() {
        try {
            m_Action();
        } catch (...) {
            ReportFailedGuard();
        }
    }

private:
    Action m_Action;
};

// Holds a busy flag up for as long as it lives; of several on one flag, the last lowers it. On the main thread only.
class [[nodiscard]] RaisedFlag {
public:
    explicit RaisedFlag(bool& flag);
    RaisedFlag(const RaisedFlag&) = delete;
    ~RaisedFlag();

private:
    bool& m_Flag;
};
