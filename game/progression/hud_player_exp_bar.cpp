/*
 * Shows the saved level and experience at the top of a screen, and makes the level a button that
 * opens the trophy road. The numbers are written only in RefreshContent, which runs at the start
 * and after a reconnection; other changes to the save need a call to it.
 */
#include "game/progression/hud_player_exp_bar.h"

#include "engine/interface/text.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/progression/player_data_manager.h"
#include "game/progression/trophies/trophy_road_screen.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(HudPlayerExpBar, ExpBar, textPlayerExperience, templatePlayerExperienceText, singleScale)
COMPONENT(ButtonUserProfileExpBar, Component, exclamationIcon, OnClick)

namespace {
void ShowLevel() {
    if (const auto bar = HudPlayerExpBar::Instance()) bar->RefreshContent();
}

const ReconnectionRow reconnection({.turn = EReconnection::ExperienceBar, .load = ShowLevel});
}  // namespace

void HudPlayerExpBar::RefreshContent() {
    ExpBar::RefreshContent();
    const SaveManager& save = *SaveManager::Instance();
    // Gives the total against the next threshold, such as 150 / 200. Beyond the last level the
    // threshold is 0, and the total stands on both sides: 150 / 150.
    const int exp = save.PlayerExp(), next = PlayerDataManager::Instance()->GetRequiredExp(save.PlayerLevel() + 1);
    for (const Ref<Text>& text : textPlayerExperience) {
        text->SetText(TextUtils::SetParameters(templatePlayerExperienceText, {Join(exp), Join(next > 0 ? next : exp)}));
    }
}

void HudPlayerExpBar::Show() { singleScale->ScaleUp(); }
void HudPlayerExpBar::Hide() { singleScale->ScaleDown(); }

void ButtonUserProfileExpBar::OnClick() {
    // Where no hub canvas exists, there is no hub interface to ask about.
    if (CanvasHubManager::Instance() && CanvasHubManager::IsGameUiActive()) return;
    const auto road = TrophyRoadScreen::Instance();
    if (road && !IsAnyShowing<ParentAgeGate>()) road->Show();
}

void ButtonUserProfileExpBar::Refresh() {
    if (exclamationIcon) exclamationIcon->SetActive(false);
}
