#pragma once

#include "tests/driver/player.h"

class HintHand;

// A child who can't read and doesn't listen: it watches a hand press and let go, and then does the same with its finger.
// It throws where no hand comes, or where one presses beside the screen or on nothing.
class Imitator {
public:
    explicit Imitator(Player& player) : m_Player(player) {}

    std::function<void()> onPress;  // when it has just seen a hand come down

    bool WaitForPress(const std::function<bool()>& isThere = {});  // false where it is there before that
    void ImitateUntil(const std::function<bool()>& isThere, int mostGestures = 40);
    static std::vector<HintHand*> SeenHands();

private:
    struct Gesture {
        Ref<HintHand> hand;
        Ref<Object> thing;  // a block under the finger, which may drift before the child gets to it
        Vector2 thingWas;
        std::vector<Vector2> way;  // in the world
    };

    static Gesture Begin(HintHand& hand);
    void WatchAndRepeat();
    void Repeat(const Gesture& gesture);

    Player& m_Player;
};
