/*
 * Shows the hint bubble unless its saved flag is "false", and writes that flag when the action is
 * done.
 */
#include "game/concert/stage/performance_info_bubble_manager.h"

#include "game/core/save/save_manager.h"

COMPONENT(PerformanceInfoBubbleManager, Component, parentInfoBubble, saveName)

namespace {
constexpr std::string_view Done = "false";
}

void PerformanceInfoBubbleManager::Activate() {
    parentInfoBubble->SetActive(SaveManager::Instance()->FetchData(saveName) != Done);
}

void PerformanceInfoBubbleManager::SetActionDone() {
    // A hidden bubble has nothing to finish, so nothing is saved.
    if (!parentInfoBubble->IsActive()) return;
    parentInfoBubble->SetActive(false);
    SaveManager::Instance()->SaveData(saveName, Done);
}
