/*
 * Measures each finger from where it came down, and gives it a direction once it is far enough
 * away; the getters count those directions.
 */
#include "game/core/input/swipe_recognition.h"

#include "engine/input/input.h"
#include "game/core/context/tuner.h"

COMPONENT(SwipeRecognition, Component, swipeTreshold)

void SwipeRecognition::OnFrame() {
    for (const Touch& touch : Input::Touches()) {
        if (touch.id >= std::ssize(m_Fingers)) continue;
        Finger& finger = m_Fingers[touch.id];
        if (touch.phase == ETouchPhase::Began) finger = {touch.position, EState::Pressed};
        if (touch.phase == ETouchPhase::Moved) Follow(finger, touch.position);
        if (touch.IsOver()) finger = {};
    }
}

bool SwipeRecognition::IsOverSwipeTreshold(float pixels) const {
    // At 160 dots per inch the default of 0.5 inches is 80 pixels.
    return std::abs(pixels) >= swipeTreshold * Tuner::Instance()->GetScreenDPI();
}

void SwipeRecognition::Follow(Finger& finger, Vector2 position) const {
    const Vector2 way = position - finger.startPos;
    // The straight way counts, not the longer axis: (60, 60) is about 85 pixels long and passes
    // 80. A finger that has its direction, or was cleared, stops here.
    if (finger.state != EState::Pressed || !IsOverSwipeTreshold(way.Length())) return;
    if (std::abs(way.y) > std::abs(way.x)) {
        finger.state = way.y > 0 ? EState::Up : EState::Down;
    } else {
        finger.state = way.x > 0 ? EState::Right : EState::Left;
    }
}

int SwipeRecognition::Count(EState state) const { return std::ranges::count(m_Fingers, state, &Finger::state); }
