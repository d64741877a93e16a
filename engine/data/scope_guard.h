#pragma once

#include <utility>

// Runs an action when the scope is left in any way, also when its routine is stopped.
template <class Action>
class [[nodiscard]] ScopeGuard {
public:
    explicit ScopeGuard(Action action) : m_Action(std::move(action)) {}
    ScopeGuard(const ScopeGuard&) = delete;
    ~ScopeGuard() { m_Action(); }

private:
    Action m_Action;
};

// Holds a busy flag up for as long as it lives.
class [[nodiscard]] RaisedFlag {
public:
    explicit RaisedFlag(bool& flag) : m_Flag(flag) { m_Flag = true; }
    RaisedFlag(const RaisedFlag&) = delete;
    ~RaisedFlag() { m_Flag = false; }

private:
    bool& m_Flag;
};
