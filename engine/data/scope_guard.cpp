#include "engine/data/scope_guard.h"

namespace {
std::vector<bool*>& raised = *new std::vector<bool*>;  // once for each guard; never freed, so a guard may end at any time
}

void ReportFailedGuard() {
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Fault("a scope guard failed: ", error.what());
    } catch (...) {
        Log::Fault("a scope guard failed");
    }
}

RaisedFlag::RaisedFlag(bool& flag) : m_Flag(flag) {
    raised.push_back(&m_Flag);
    m_Flag = true;
}

RaisedFlag::~RaisedFlag() {
    raised.erase(std::ranges::find(raised, &m_Flag));
    if (std::ranges::count(raised, &m_Flag) == 0) m_Flag = false;
}
