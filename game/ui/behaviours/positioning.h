#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"

class Graphic;

// Takes its x from one object and its y from another, in the world; an axis without one stays.
class PositionByGivenTransform : public Component {
public:
    Ref<Object> givenTransformX, givenTransformY;
    Vector2 offset;
    bool isAutoStart = true;
    bool isConstantUpdate = false;  // for ever, instead of one more frame
    bool isRectTransform = false;   // for `canvasUpdateCount` frames, until the layout has settled
    int canvasUpdateCount = 6;

    void Activate();
    void UpdatePosition();

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    int m_FramesLeft = 0;
};

class PositionByGivenTransformAndScreenAspect : public PositionByGivenTransform {
public:
    PerAspect<Vector2> screenAspectOffset;  // becomes the `offset`
    bool isSonyXperiaOffset = false;        // false: the widest screens take that of the next narrower ones

protected:
    void OnStart() override;
};

// Gives the PositionByGivenTransform on its object other things to follow on some shapes of screen.
class PositionByGivenPlatformTransform : public Component {
public:
    struct PlatformPosition {
        EScreenAspectType aspectType = EScreenAspectType::Box;
        Ref<Object> givenPositionX, givenPositionY, givenPositionAndroidX, givenPositionAndroidY;
        Vector2 offset;
        bool isAndroidPlatform = false;  // takes the second pair
    };

    std::vector<PlatformPosition> givenPositions;

protected:
    void OnStart() override;
};

// Goes to the middle between markers, for its first frames.
class CenterToArea : public Component {
public:
    Ref<Object> areaBorderLeft, areaBorderRight, areaBorderTop, areaBorderBottom;
    bool enableHorizontal = false, enableVertical = false;
    bool isAutoSetAndHide = false;       // settles unseen, and then leaves its object inactive, ready to be shown
    std::vector<Ref<Graphic>> elements;  // the images and texts that are off meanwhile
    int canvasUpdateCount = 6;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    int m_Frames = 0;
};

// Scales its object by as much as another one has grown since the creation: in its first frame, and when asked.
class CenterScaleObject : public Component {
public:
    bool freezeScaleX = false, freezeScaleY = false;
    bool isUniformScale = false;  // the smaller of the two for both

    virtual void SetUpdateScale() { SetOn(true); }  // in its next frame
    void UpdateScale();

protected:
    void OnCreate() override;
    void OnFrame() override;

    virtual Vector2 ParentMeasure() const = 0;
    virtual Vector2 Factors(Vector2 growth) const;

private:
    Vector2 m_ParentDefaultScale;
    Vector3 m_MyDefaultScale;
};

// By the size of a rectangle.
class CenterScaleImage : public CenterScaleObject {
public:
    Ref<Object> parentImage;
    std::vector<Ref<Graphic>> scaleImages;  // off until the frame after the scaling
    Vector2 maxFactor{1, 1};

    void SetUpdateScale() override;

protected:
    void OnFrame() override;
    Vector2 ParentMeasure() const override;
    Vector2 Factors(Vector2 growth) const override;

private:
    bool m_IsScaled = false;
};

// By the local scale of a thing in the world.
class CenterScaleSprite : public CenterScaleObject {
public:
    Ref<Object> parentSprite;

protected:
    Vector2 ParentMeasure() const override { return parentSprite->LocalScale().XY(); }
};

// Adds to the padding of the row on its object.
class ListItemPaddingModifier : public Component {
public:
    void SetPaddingLeft(int padding) { Add(padding, 0); }
    void SetPaddingRight(int padding) { Add(0, padding); }
    void SetPaddingBoth(int padding) { Add(padding, padding); }

private:
    void Add(int left, int right);
};

// Sets the spacing of the LayoutGroup on its object by the screen's shape.
class ListItemSpacingModifier : public Component {
public:
    PerAspect<float> spacing{0, -20, -80, -80, -80};

protected:
    void OnStart() override;
};
