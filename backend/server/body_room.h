#pragma once

#include <functional>
#include <list>
#include <mutex>
#include <string>

// The memory for large requests and answers that are on their way. Where it runs out, the network that holds the most gives up
// its oldest, so nobody can take the room of all others.
class BodyRoom {
public:
    struct Body {
        std::string network;
        std::function<void()> giveUp;  // called on any thread, once
        size_t bytes = 0;              // that have arrived, or are to be taken
        bool hasArrived = false;       // and is being served
    };
    using Place = std::list<Body>::iterator;

    explicit BodyRoom(size_t most) : m_Most(most) {}

    Place Enter(std::string network, std::function<void()> giveUp);
    void Grow(Place place, size_t bytes);
    void Arrive(Place place);
    void Leave(Place place);

private:
    std::function<void()> MakeRoom();  // gives what the chosen one is to be told

    std::mutex m_Mutex;
    std::list<Body> m_Bodies;  // the oldest first
    size_t m_Most, m_Held = 0;
};
