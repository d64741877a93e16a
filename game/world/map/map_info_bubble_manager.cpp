/*
 * Places the bubble of a given type over a map object and blocks other input until a tap on the
 * catcher hides it.
 */
#include "game/world/map/map_info_bubble_manager.h"

#include "engine/interface/text.h"
#include "game/core/scenes/gui_controller.h"

ENUM(EMapInfoBubbleType, Invalid)
RECORD(InfoBubbleContent, message, type, myTransform, text)
COMPONENT(MapInfoBubbleManager, Component, touchCatcher, bubbleContent, OnClick)

void MapInfoBubbleManager::Show(EMapInfoBubbleType type, const Object& parentPosition) {
    const auto bubble = std::ranges::find(bubbleContent, type, &InfoBubbleContent::type);
    if (bubble == bubbleContent.end()) return;
    bubble->text->SetText(bubble->message);
    bubble->myTransform->SetPositionXY(parentPosition.Position().XY());
    bubble->myTransform->SetActive(true);
    touchCatcher->SetActive(true);
    GUIController::Instance()->EnableInputController(false);
    m_IsActive = true;
}

void MapInfoBubbleManager::Hide() {
    for (const InfoBubbleContent& bubble : bubbleContent) bubble.myTransform->SetActive(false);
    touchCatcher->SetActive(false);
    // Input is given back only if Show took it. The Hide at the start, or a second one in a row,
    // thus cannot switch on input that something else has turned off.
    if (std::exchange(m_IsActive, false)) GUIController::Instance()->EnableInputController(true);
}
