/*
 * Picks the outline's resting colour once, on creation, from the current world. After that,
 * SetToGreen and SetInitialGridColor switch between the highlight and that colour.
 */
#include "game/puzzle/pieces/snap_guide_sprite.h"

#include "engine/drawing/sprite_renderer.h"
#include "game/core/context/game_controller.h"

COMPONENT(SnapGuideSprite, Component, colorRed, colorWhite, worldRedColor, worldWhiteColor, currentOnRed, currentOnOthers)

void SnapGuideSprite::OnCreate() {
    const EWorldType world = GameController::Instance()->currentWorldType;
    m_IsRed = std::ranges::count(worldRedColor, world) > 0;
    m_InitialColor = Get<SpriteRenderer>()->color;
    if (std::ranges::count(worldWhiteColor, world) > 0) m_InitialColor = colorWhite;
    // Comes after white, so red wins for a world in both lists, in line with the highlight, which
    // also goes by m_IsRed.
    if (m_IsRed) m_InitialColor = colorRed;
    SetInitialGridColor();
}

void SnapGuideSprite::SetToGreen() { Get<SpriteRenderer>()->color = m_IsRed ? currentOnRed : currentOnOthers; }

void SnapGuideSprite::SetInitialGridColor() { Get<SpriteRenderer>()->color = m_InitialColor; }
