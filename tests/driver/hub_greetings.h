#pragma once

// What greets a player in the hub stays away in a test, unless the test keeps one of these from before the start.
template <typename What>
class HubGreeting {
public:
    HubGreeting() { s_IsWanted = true; }
    HubGreeting(const HubGreeting&) = delete;
    ~HubGreeting() { s_IsWanted = false; }

    static bool AreWanted() { return s_IsWanted; }

private:
    static inline bool s_IsWanted = false;
};

using DailyPresents = HubGreeting<struct DailyPresent>;
using HubMessages = HubGreeting<struct HubMessage>;
