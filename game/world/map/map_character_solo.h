#pragma once

#include "engine/objects/component.h"

class Animator;
class OffsetTransform;
class PlayerAccessories;

// The player's bird on the map. It stands on the current level under a play sign, and hops on to what has opened.
// Beside a LinearTransform.
class MapCharacterSolo : public Component {
public:
    Ref<Animator> animator;
    Ref<PlayerAccessories> playerAccessories;
    Ref<OffsetTransform> offsetTransform;  // one hop
    Ref<Object> parentPlaySign;

    void MoveToPoint(const Object& targetPoint, float duration, Vector2 offset = {});
    void ShowPlaySign(bool enable) { parentPlaySign->SetActive(enable); }
    bool IsWalking() const { return m_Walk.IsRunning(); }

protected:
    void OnStart() override { LightHat(); }

private:
    Routine LightHat();
    Routine ShowMovementToPoint();

    RoutineHandle m_Walk;
};
