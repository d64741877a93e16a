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

// Holds a busy flag up for as long as it lives; of several on one flag, the last lowers it. On the main thread only.
class [[nodiscard]] RaisedFlag {
public:
    explicit RaisedFlag(bool& flag);
    RaisedFlag(const RaisedFlag&) = delete;
    ~RaisedFlag();

private:
    bool& m_Flag;
};
