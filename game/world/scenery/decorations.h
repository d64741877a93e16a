#pragma once
// Small behaviours of the things in a landscape.

#include "engine/drawing/material.h"
#include "game/types/music_types.h"
#include "game/ui/behaviours/random_looks.h"

// Has an Animator, out of step with its copies.
class AnimatedDecoration : public RandomAnimStartTime {};

// Answers a tap on its collider: with the clip that its animation has for "ShowActive", and with its AudioSource if it has one.
class AnimatedDecorationInteractive : public AnimatedDecoration {
public:
    std::string activeAnimation = "active";  // the name of that clip
    int cycles = 1;
    float soundVolume = 2;       // single notes of instruments need that much to be heard over the music
    bool isHiddenByTap = false;  // as a building that opens a page: its note must ring on

    void OnColliderTouchUp();  // does nothing while it still answers

protected:
    void OnDisable() override;

private:
    Routine ShowActive();

    bool m_IsActive = false;
};

// What drifts out on one side comes in again on the other. Both lie out of sight.
class WrapAround : public Component {
public:
    float left = -16, right = 16;  // local x

protected:
    void OnLateFrame() override;
};

struct SpriteByWorldType {
    EWorldType worldType = EWorldType::Natural;
    Asset<Sprite> sprite;
};

struct SpriteColorByWorldType {
    EWorldType worldType = EWorldType::Natural;
    Color color;
};

struct MaterialByWorldType {
    EWorldType worldType = EWorldType::Natural;
    Material material;
};

struct TransformPosByWorldType {
    EWorldType worldType = EWorldType::Natural;
    Vector2 position;
};

// Dresses its object for the world that is played; outside all worlds, as for the first.
// What has no entry for that world stays as it is.
class SetLookByWorldType : public Component {
public:
    std::vector<SpriteByWorldType> sprites;
    std::vector<SpriteColorByWorldType> colors;  // of the sprite
    std::vector<MaterialByWorldType> materials;
    std::vector<TransformPosByWorldType> positions;  // local

    void SetSpriteByWorldType();
    void SetSpriteColorByWorldType();
    void SetMaterialByWorldType();
    void SetTransformPosByWorldType();

protected:
    void OnCreate() override;
};

// Marks a decoration that gives way to a signpost or a level.
class MapDecorationFilter : public Component {
public:
    // All that are there by now within that distance, and stand lower than `belowY`.
    static void HideDecorationX(float targetPosX, float offset, float belowY = INFINITY);
};

EWorldType ShownWorldType();  // the one that is played; Natural where there is none
