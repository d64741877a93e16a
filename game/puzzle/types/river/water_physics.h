#pragma once

#include "engine/objects/component.h"

class SpriteWater;

// The river: what enters its trigger swims.
class WaterPhysics : public SingletonComponent<WaterPhysics> {
public:
    float splashOffsetY = -0.5f;

    void OnWaterCollision(Object& object);     // takes it into the water
    void ColliderTriggerExit(Object& object);  // and out of it
    SpriteWater* GetWaterSprite();             // each in turn, and none twice in a row

    int SubmergedObjectCount() const { return static_cast<int>(SubmergedObjects().size()); }
    std::vector<Object*> SubmergedObjects() const;  // from left to right
    float WaterTopY() const { return Owner().Position().y; }
    float WaterSurfaceY() const { return WaterTopY() + 0.5f; }
    void SetWidth(float width);
    void EnableWaterEffect(bool enable) { m_EnableWaterEffect = enable; }

protected:
    bool NewestWins() const override { return true; }  // each puzzle brings its own
    void OnTriggerEnter(Collider& other) override;

private:
    void Splash(const Object& object);
    Routine UpdatePositions();

    std::vector<Ref<Object>> m_SubmergedObjects;
    std::vector<Ref<SpriteWater>> m_WaterSprites, m_UnusedWaterSprites;
    bool m_EnableWaterEffect = false;
};

// A second trigger, a little higher than the river's: what leaves it upwards has left the water.
class WaterColliderTriggerExit : public Component {
public:
    Ref<WaterPhysics> waterPhysics;

protected:
    void OnTriggerExit(Collider& other) override;
};
