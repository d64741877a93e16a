#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"

class CanvasGroup;
class Sprite;

// The base of a scene's own canvas manager. Unlike the shared canvases, its groups stay active while they are hidden.
class CanvasManager : public Component {
public:
    static void EnableCanvas(CanvasGroup& group) { Show(group, true); }
    static void DisableCanvas(CanvasGroup& group) { Show(group, false); }

private:
    static void Show(CanvasGroup& group, bool isShown);
};

// Scales a container by the screen's shape, once, and its own rectangle with it so that layouts make room.
class CanvasObjectMainScale : public Component {
public:
    Ref<Object> childContainer;
    PerAspect<float> scale{1, 1, 1, 1, 1};

protected:
    void OnStart() override;
};

// A flip-book on the image of its object. It goes on in a paused game.
class CanvasAnimation : public Component {
public:
    std::vector<Asset<Sprite>> sprites;
    int firstSpriteIndex = 0;
    float startWaitDuration = 0.3f, stepDuration = 0.3f;  // seconds; the first sprite stays for both
    bool isAutoPlay = false, isLooping = false;

    void ShowAnimation();  // from its beginning

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void ShowSprite(int index);

    int m_SpriteIndex = 0;
    float m_StepEndTime = 0;
};
