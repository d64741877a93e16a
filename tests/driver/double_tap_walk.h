#pragma once

#include <atomic>

#include "tests/driver/player.h"

// Walks through all screens and pop-ups that taps lead to, and tries each control there with one tap and, from the same
// moment, with two: what the first has brought must not take the second. Everything runs in copies of the process, so the
// game stands afterwards where it stood. It needs a TestBackend in memory, or none.
class DoubleTapWalk {
public:
    explicit DoubleTapWalk(Player& player, int mostTries = INT32_MAX);
    DoubleTapWalk(const DoubleTapWalk&) = delete;
    ~DoubleTapWalk();

    std::vector<std::string> Explore();  // from the present screen; a line for each control that acted unasked
    int Tries() const;                   // so far, in all copies

private:
    struct Known;

    std::string ExploreFrom(const std::string& way);
    bool Try(Vector2 pixel, const std::string& step, std::string& faults);
    bool IsKnown(const Object& object) const;  // or another of its kind
    void Learn(const Object& object);

    Player& m_Player;
    int m_MostTries;
    Known* m_Known;  // shared by the copies
};
