/*
 * Builds the whole event as one text, such as "ScreenVisit Concert", and passes it to OnEvent.
 * Where a pop-up is given, its name takes the place of the scene's. The words are joined by spaces
 * in a fixed order, which is all that tells them apart.
 */
#include "game/analytics/analytics.h"

#include "engine/data/log.h"
#include "engine/data/numbers.h"

void AnalyticsManager::SendButtonEvent(EButtonType button) { OnEvent(Join("Button ", Enum::Name(button))); }

void AnalyticsManager::SendButtonEvent(ESceneType scene, EButtonType button) {
    OnEvent(Join("Button ", Enum::Name(scene), " ", Enum::Name(button)));
}

void AnalyticsManager::SendButtonEvent(ESceneType, EPopUpType popUp, EButtonType button) {
    OnEvent(Join("Button ", Enum::Name(popUp), " ", Enum::Name(button)));
}

void AnalyticsManager::SendButtonEvent(ESceneType, EPopUpType popUp, EButtonType button, float eventValue) {
    OnEvent(Join("Button ", Enum::Name(popUp), " ", Enum::Name(button), " ", Numbers::Shortest(eventValue)));
}

void AnalyticsManager::SendScreenVisitEvent(ESceneType targetScene, ESceneType) {
    OnEvent(Join("ScreenVisit ", Enum::Name(targetScene)));
}
