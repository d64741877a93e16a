/*
 * Keeps a running total of the bytes in large bodies and, when Grow takes it past the limit, drops
 * entries until it fits or none can be dropped. One mutex guards the list and the total. A place
 * is valid from Enter until Leave erases it.
 */
#include "backend/server/body_room.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

BodyRoom::Place BodyRoom::Enter(std::string network, std::function<void()> giveUp) {
    const std::lock_guard lock(m_Mutex);
    return m_Bodies.insert(m_Bodies.end(), {.network = std::move(network), .giveUp = std::move(giveUp)});
}

void BodyRoom::Grow(Place place, size_t bytes) {
    std::unique_lock lock(m_Mutex);
    if (!place->giveUp) return;  // it is about to leave
    // The size is the new total, not an addition: going from 100 to 160 adds 60.
    m_Held += bytes - std::exchange(place->bytes, bytes);
    std::vector<std::function<void()>> leaving;
    while (m_Held > m_Most) {
        auto giveUp = MakeRoom();
        if (!giveUp) break;
        leaving.push_back(std::move(giveUp));
    }
    lock.unlock();  // what they call may end in Leave
    for (const auto& giveUp : leaving) giveUp();
}

void BodyRoom::Arrive(Place place) {
    const std::lock_guard lock(m_Mutex);
    place->hasArrived = true;
}

void BodyRoom::Leave(Place place) {
    const std::lock_guard lock(m_Mutex);
    m_Held -= place->bytes;
    m_Bodies.erase(place);
}

std::function<void()> BodyRoom::MakeRoom() {
    std::map<std::string_view, size_t> held;
    for (const Body& body : m_Bodies) held[body.network] += body.bytes;
    Body* chosen = nullptr;
    for (Body& body : m_Bodies) {
        const bool helps = body.bytes > 0 && !body.hasArrived;
        // Strictly more, so of one network's entries the oldest stays chosen.
        if (helps && (!chosen || held[body.network] > held[chosen->network])) chosen = &body;
    }
    if (!chosen) return {};
    // Zeroed here, so that Leave doesn't subtract these bytes a second time.
    m_Held -= std::exchange(chosen->bytes, 0);
    return std::exchange(chosen->giveUp, nullptr);
}
