/*
 * Follows the height of a sliding object and reports the button it has reached. OnFrame compares
 * the height with that of the frame before and calls MoveDown or MoveUp. Both keep the index of
 * the next button to pass, and look it up afresh when the direction turns. Highlight passes on
 * changes only.
 */
#include "game/ui/buttons/linear_button_changer.h"

#include "engine/interface/image.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/behaviours/transparent_scale.h"

ENUM(ECoordinate, X_Axel, Y_Axel)
COMPONENT(LinearButtonColorChanger, Component, buttons, linearTransformCanvas, coordinate, isStartFromFirst)
COMPONENT(LinearButtonImageChanger, LinearButtonColorChanger, buttonImage, isTransparentScale)

void LinearButtonColorChanger::OnFrame() {
    if (!linearTransformCanvas || buttons.empty()) return SetOn(false);
    if (!linearTransformCanvas->IsActive() || coordinate != ECoordinate::Y_Axel) return;
    const float y = Owner().Position().y;
    // The first frame has no height before it, so it compares y with itself and moves nothing.
    const float before = std::exchange(m_PreviousY, y).value_or(y);
    if (y < before) MoveDown(y);
    if (y > before) MoveUp(y);
}

void LinearButtonColorChanger::MoveDown(float y) {
    if (std::exchange(m_IsMovingUp, false)) {
        m_CurrentButtonIndex = 0;
        // Finds the highest button still below. With buttons at 300, 200 and 100 and y at 250, it
        // goes 2, 1 and stops at 300, so 1 is next.
        for (int index = LastIndex(); index >= 0 && y > HeightOf(index); --index) m_CurrentButtonIndex = index;
    }
    if (m_CurrentButtonIndex > LastIndex() || y > HeightOf(m_CurrentButtonIndex)) return;
    Highlight(m_CurrentButtonIndex);
    m_CurrentButtonIndex = std::min(m_CurrentButtonIndex + 1, LastIndex());
}

void LinearButtonColorChanger::MoveUp(float y) {
    if (!std::exchange(m_IsMovingUp, true)) {
        m_CurrentButtonIndex = 0;
        for (int index = 0; index <= LastIndex() && y < HeightOf(index); ++index) m_CurrentButtonIndex = index;
    }
    if (y < HeightOf(m_CurrentButtonIndex)) return;
    // Once it rises past a button, the one above that is the lowest above it. Past the top button
    // this is -1.
    Highlight(m_CurrentButtonIndex - 1);
    m_CurrentButtonIndex = std::max(m_CurrentButtonIndex - 1, 0);
}

void LinearButtonColorChanger::Highlight(int index) {
    if (std::exchange(m_LatestEffectIndex, index) != index) ShowButtonEffect(index);
}

void LinearButtonImageChanger::ShowButtonEffect(int buttonIndex) {
    for (int index = 0; index < std::ssize(buttonImage); ++index) {
        Image& image = *buttonImage[index];
        image.SetOn(isTransparentScale || index == buttonIndex);
        const auto fade = image.Get<TransparentScale>();
        if (!isTransparentScale || !fade) continue;
        if (index == buttonIndex) {
            fade->ScaleUp();
        } else {
            fade->ScaleDown();
        }
    }
}
