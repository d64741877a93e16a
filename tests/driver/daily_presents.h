#pragma once

// No daily reward is due in a test, unless it keeps one of these from before the start.
class DailyPresents {
public:
    DailyPresents() { s_AreWanted = true; }
    DailyPresents(const DailyPresents&) = delete;
    ~DailyPresents() { s_AreWanted = false; }

    static bool AreWanted() { return s_AreWanted; }

private:
    static inline bool s_AreWanted = false;
};
