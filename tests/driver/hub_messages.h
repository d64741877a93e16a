#pragma once

// A test's hub greets with no message, unless the test keeps one of these.
class HubMessages {
public:
    HubMessages() { s_AreWanted = true; }
    HubMessages(const HubMessages&) = delete;
    ~HubMessages() { s_AreWanted = false; }

    static bool AreWanted() { return s_AreWanted; }

private:
    static inline bool s_AreWanted = false;
};
