#pragma once
// Behaviours that lay their object out for the shape of the screen, once. Where a layout should blend between shapes
// instead, there is the engine's AspectPlacement.

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"

class Camera;
class RectTransform;

namespace RectTransformUtils {
void SetRectTransformBounds(RectTransform& rectangle, float left, float right, float top, float bottom);  // inside its anchors
}

// A factor by the screen's shape and the kind of device.
class ScreenAspectFactor : public Component {
public:
    PerAspect<float> scale{1, 1, 1, 1, 0};  // a `sonyXperia` of 0 takes `iphoneX`
    float extraScalePhone = 1, extraScaleTablet = 1;
    bool enableExtraScalePhone = false, enableExtraScaleTablet = false;
    bool isHorizontalScale = true, isVerticalScale = true;

protected:
    float Factor() const;
};

// Multiplies the size of its rectangle.
class ScreenAspectRectSizeScale : public ScreenAspectFactor {
protected:
    void OnCreate() override;
};

// Sets its scale.
class ScreenAspectScale : public ScreenAspectFactor {
protected:
    void OnCreate() override;
};

// These three set the size of their rectangle, or move it. Without their switch the widest screens take `iphoneX`.
class ScreenAspectRectSize : public Component {
public:
    PerAspect<Vector2> size;
    bool isSonyXperiaSize = false, isEnableSizeX = true, isEnableSizeY = true;

protected:
    void OnCreate() override;
};

class ScreenAspectDimension : public Component {
public:
    PerAspect<Vector2> dimension{{1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}};
    bool isSonyXperiaDimension = false, isHorizontal = true, isVertical = true;

protected:
    void OnCreate() override;
};

class ScreenAspectOffset : public Component {
public:
    PerAspect<Vector2> offset;
    bool isSonyXperiaOffset = false;

protected:
    void OnCreate() override;
};

// Moves its object on screens of one shape.
class ScreenAspectTransform : public Component {
public:
    EScreenAspectType screenAspect = EScreenAspectType::Box;
    Vector2 offset;
    bool isCanvasElement = false;  // the offset counts in the canvas, not in the world

protected:
    void OnStart() override;
};

// Gives its rectangle what the first entry for the screen's shape switches on.
class ScreenAspectTransformBounds : public Component {
public:
    struct ScreenAspectBounds {
        EScreenAspectType aspectType = EScreenAspectType::Box;
        float top = 0, bottom = 0, left = 0, right = 0, width = 0, height = 0, offsetX = 0, offsetY = 0;
        bool isBounds = false, isWidth = false, isHeight = false, isOffsetX = false, isOffsetY = false;
    };
    std::vector<ScreenAspectBounds> screenAspectBounds;

protected:
    void OnStart() override;
};

struct ScreenAspectObjectData {
    EScreenAspectType screenAspect = EScreenAspectType::Box;
    std::vector<Ref<Object>> objectBundle;
};

// Shows the objects of the first entry for the screen's shape, and hides all others.
class ScreenAspectPicker : public Component {
public:
    std::vector<ScreenAspectObjectData> objectData;

protected:
    void OnFrame() override;
};

// Moves its object, unless the offset is marked as one for iOS.
class PlatformTransform : public Component {
public:
    Vector2 offset;
    bool isCanvasElement = false, isIOSTransform = false;

protected:
    void OnStart() override;
};

// Gives its rectangle the scale of the interface, which is smaller on wide screens; reversed, it is larger there.
class ScaleUI : public Component {
public:
    bool isReverseScale = false;

protected:
    void OnStart() override;
};

// Keeps its scale in step with a camera's zoom.
class BackgroundScaling : public Component {
public:
    Ref<Camera> myCamera;  // none: the main one
    float scaleMultiplierX = 0.19f, scaleMultiplierY = 0.132f;
    bool isMultiply = true;  // else the multipliers are divided by the camera's size

protected:
    void OnStart() override;
    void OnLateFrame() override;
};
