#pragma once

#include <array>

#include "engine/objects/component.h"

// Counts the fingers on the screen that have swiped, by direction. A finger keeps the first direction that it had.
class SwipeRecognition : public SingletonComponent<SwipeRecognition> {
public:
    float swipeTreshold = 0.5f;  // inches

    int GetSwipeUp() const { return Count(EState::Up); }
    int GetSwipeLeft() const { return Count(EState::Left); }
    int GetSwipeRight() const { return Count(EState::Right); }
    void Clear() { m_Fingers = {}; }  // fingers that are down count again only when they come down anew
    bool IsOverSwipeTreshold(float pixels) const;

protected:
    void OnFrame() override;
    void OnDisable() override { Clear(); }

private:
    enum class EState { Lifted, Pressed, Up, Down, Left, Right };
    struct Finger {
        Vector2 startPos;
        EState state = EState::Lifted;
    };

    void Follow(Finger& finger, Vector2 position) const;
    int Count(EState state) const;

    std::array<Finger, 20> m_Fingers;  // by id
};
