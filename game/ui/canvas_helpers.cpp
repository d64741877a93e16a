/*
 * Small helpers for canvases: one shows or hides a group by its alpha and touches, one scales a
 * container at the start, and one plays sprites in turn, each until a set point in real time.
 */
#include "game/ui/canvas_helpers.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"

COMPONENT(CanvasManager, Component)
COMPONENT(CanvasObjectMainScale, Component, childContainer, scale)
COMPONENT(CanvasAnimation, Component, sprites, firstSpriteIndex, startWaitDuration, stepDuration, isAutoPlay, isLooping,
          ShowAnimation)

void CanvasManager::Show(CanvasGroup& group, bool isShown) {
    group.alpha = isShown ? 1 : 0;
    group.blocksTouches = isShown;
}

void CanvasObjectMainScale::OnStart() {
    if (!childContainer) return;
    childContainer->SetLocalScale({scale.Current(), scale.Current(), 1});
    RectTransform& rectangle = RectTransform::Of(Owner());
    rectangle.SetSize(rectangle.Size() * scale.Current());
}

void CanvasAnimation::OnStart() {
    // Else this would begin the animation again, and without isAutoPlay also stop it.
    if (m_StepEndTime > 0) return;  // it was started before its first frame
    ShowAnimation();
    SetOn(isAutoPlay);
}

void CanvasAnimation::OnFrame() {
    if (Time::Real() < m_StepEndTime) return;
    const bool isOver = m_SpriteIndex + 1 >= std::ssize(sprites);
    if (isOver && !isLooping) return SetOn(false);
    // A loop goes back to sprite 0, even where firstSpriteIndex is another.
    ShowSprite(isOver ? 0 : m_SpriteIndex + 1);
}

void CanvasAnimation::ShowAnimation() {
    ShowSprite(firstSpriteIndex);
    // ShowSprite sets the end time, so the wait is added after it: started at 10, the defaults
    // give 10.6.
    m_StepEndTime += startWaitDuration;
    SetOn(true);
}

void CanvasAnimation::ShowSprite(int index) {
    m_SpriteIndex = index;
    m_StepEndTime = Time::Real() + stepDuration;
    if (index >= 0 && index < std::ssize(sprites)) Get<Image>()->SetSprite(sprites[index]);
}
