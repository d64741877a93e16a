/*
 * Turns the touches found in a step into begin, stay and end hooks. Found gathers them in m_Found,
 * once per pair and kind; Report then ends the listed pairs that were not found again, begins the
 * new ones and lets triggers stay. Both lists must remain sorted by key, since the binary searches
 * and the set difference rely on it. Hooks may change m_Pairs while they run, so pairs are copied,
 * or looked up again by key, instead of being held across a call.
 */
#include "engine/physics/touching_pairs.h"

#include <ranges>

#include "engine/objects/hooks.h"
#include "engine/physics/collision_filter.h"
#include "engine/physics/rigid_body.h"

namespace {
enum class ESide { First, Second };
enum class EPhase { Begin, Stay, End };

void Tell(Object& object, const Meeting& meeting, ESide side, EPhase phase) {
    const bool isFirst = side == ESide::First;
    Collider &own = isFirst ? *meeting.a : *meeting.b, &other = isFirst ? *meeting.b : *meeting.a;
    if (meeting.isTrigger) {
        constexpr std::array hooks{EHook::TriggerEnter, EHook::TriggerStay, EHook::TriggerExit};
        return Hooks::Trigger(object, hooks[static_cast<int>(phase)], other);
    }
    if (phase == EPhase::End) return Hooks::Contact(object, EHook::ContactEnd, {own, other});
    const float sign = isFirst ? 1 : -1;
    const std::span points(meeting.points.data(), meeting.pointCount);
    Hooks::Contact(object, EHook::ContactBegin, {own, other, points, meeting.normal * sign, meeting.relativeVelocity * sign});
}

// The collider's object, and that of its body where this lies further up.
void Tell(const Meeting& meeting, ESide side, EPhase phase) {
    const Collider& own = side == ESide::First ? *meeting.a : *meeting.b;
    const RigidBody* body = own.Body();
    Tell(own.Owner(), meeting, side, phase);
    if (body && &body->Owner() != &own.Owner()) Tell(body->Owner(), meeting, side, phase);
}
}  // namespace

void TouchingPairs::Found(Meeting meeting) {
    // With the lower age first, a pair has the same key whichever way round it was found. Normal
    // and velocity are as `a` is told, so they turn round with the swap.
    if (meeting.a->m_Age > meeting.b->m_Age) {
        std::swap(meeting.a, meeting.b);
        meeting.normal = -meeting.normal;
        meeting.relativeVelocity = -meeting.relativeVelocity;
    }
    // Sorts by the first age, then the second, then solid before trigger: a trigger pair of ages 3
    // and 5 gets 3 * 2^33 + 5 * 2 + 1 = 25769803787. The first age must stay below 2^31 to fit.
    const Key key = Key{meeting.a->m_Age} << 33 | Key{meeting.b->m_Age} << 1 | meeting.isTrigger;
    const auto place = std::ranges::lower_bound(m_Found, key, {}, &Pair::key);
    if (place == m_Found.end() || place->key != key) m_Found.insert(place, {key, meeting});
}

void TouchingPairs::Report(const CollisionFilter& filter) {
    m_Ended.clear();
    std::ranges::set_difference(m_Pairs | std::views::transform(&Pair::key), m_Found | std::views::transform(&Pair::key),
                                std::back_inserter(m_Ended));
    for (const Key key : m_Ended) End(key);

    for (const Pair& found : m_Found) {
        const Meeting& meeting = found.meeting;
        // An earlier hook in this report may have disabled a collider or changed what the filter
        // allows. A pair refused here is not listed, so Stay tells nobody about it either.
        if (!Find(found.key) && meeting.a->IsEnabled() && meeting.b->IsEnabled() && filter.Allows(*meeting.a, *meeting.b))
            Begin(found);
        if (meeting.isTrigger) Stay(found);
    }
    m_Found.clear();
}

void TouchingPairs::EndAllOf(const Collider& collider) {
    const auto involves = [&collider](const Pair& pair) { return pair.Involves(collider); };
    // The search starts over each time because End runs hooks that may change the list. End takes
    // its pair off before it tells anyone, so the same entry isn't met again.
    for (auto pair = m_Pairs.begin(); (pair = std::ranges::find_if(m_Pairs, involves)) != m_Pairs.end();) End(pair->key);
}

void TouchingPairs::Forget(const Collider& collider) {
    std::erase_if(m_Pairs, [&collider](const Pair& pair) { return pair.Involves(collider); });
}

TouchingPairs::Pair* TouchingPairs::Find(Key key) {
    const auto place = std::ranges::lower_bound(m_Pairs, key, {}, &Pair::key);
    return place != m_Pairs.end() && place->key == key ? &*place : nullptr;
}

void TouchingPairs::Begin(const Pair& found) {
    // Listed before anyone is told, so a hook of the first side that ends the pair finds it. Find
    // then returns null, and the second side isn't told from here.
    m_Pairs.insert(std::ranges::lower_bound(m_Pairs, found.key, {}, &Pair::key), found);
    Tell(found.meeting, ESide::First, EPhase::Begin);
    if (Pair* pair = Find(found.key)) {
        pair->isSecondTold = true;
        Tell(found.meeting, ESide::Second, EPhase::Begin);
    }
}

void TouchingPairs::Stay(const Pair& found) {
    for (const ESide side : {ESide::First, ESide::Second}) {
        if (Find(found.key)) Tell(found.meeting, side, EPhase::Stay);
    }
}

void TouchingPairs::End(Key key) {
    const Pair* listed = Find(key);
    if (!listed) return;
    // Copied because the erase and the hooks below may move or overwrite the entry.
    const Pair pair = *listed;
    m_Pairs.erase(m_Pairs.begin() + (listed - m_Pairs.data()));
    // Where the first one's hook has ended it already, the second hears of both now, or of neither if it was deactivated.
    const bool doesSecondHear = pair.isSecondTold || pair.meeting.b->Owner().IsActiveInTree();
    if (!pair.isSecondTold) Tell(pair.meeting, ESide::Second, EPhase::Begin);
    Tell(pair.meeting, ESide::First, EPhase::End);
    // Decided before the late Begin above, so a hook that deactivates its own object there doesn't
    // keep this call from being made.
    if (doesSecondHear) Tell(pair.meeting, ESide::Second, EPhase::End);
}
