/*
 * Follows the screen's borders in the late frame, after ordinary frame updates, either for good or
 * for a set number of frames. Init places it once, ahead of that, and later calls do nothing.
 */
#include "game/puzzle/pieces/puzzle_side_element.h"

#include "game/puzzle/pieces/grid_manager.h"

COMPONENT(PuzzleSideElement, Component, screenBorderX, screenBorderY, isSingleUpdate, singleUpdateCount)

void PuzzleSideElement::OnLateFrame() {
    UpdatePosition();
    // With a count of 4 the fourth late frame still updates, then switches it off. The update from
    // Init isn't counted.
    if (isSingleUpdate && ++m_Updates >= singleUpdateCount) SetOn(false);
}

void PuzzleSideElement::Init() {
    if (!std::exchange(m_Initialized, true)) UpdatePosition();
}

void PuzzleSideElement::UpdatePosition() {
    const GridManager& grid = *GridManager::Instance();
    const bool hasX = screenBorderX == EScreenBorder::Left || screenBorderX == EScreenBorder::Right;
    const bool hasY = screenBorderY == EScreenBorder::Top || screenBorderY == EScreenBorder::Bottom;
    Owner().SetPosition({grid.GetBorderValue(screenBorderX), grid.GetBorderValue(screenBorderY)});
    const Vector3 local = Owner().LocalPosition();
    // The border gives a world position, so the parent's offset is known only after that is set.
    // An axis without a border is then put back to 0.
    Owner().SetLocalPosition({hasX ? local.x : 0, hasY ? local.y : 0});
}
