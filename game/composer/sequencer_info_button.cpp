/*
 * A tap on the button turns on a catcher over the screen and places the bubbles among its direct
 * children; the next tap turns it off. Tutorial hints are put away while the bubbles show and
 * asked for again afterwards. A bubble also places itself in its late frame, so it follows a
 * target that moves.
 */
#include "game/composer/sequencer_info_button.h"

#include "engine/interface/rect_transform.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/sequencer_screen_main.h"

COMPONENT(SequencerInfoButton, Component, clickCatcher, OnClickButton, OnClickCatcher)
COMPONENT(SequencerInfoBubble, Component, target, thread, isBeside)

namespace {
constexpr float ThreadInset = 40, Gap = 24;
}

void SequencerInfoButton::OnClickButton() {
    clickCatcher->SetActive(true);
    for (const Object* child : clickCatcher->Children()) {
        if (const auto bubble = child->Get<SequencerInfoBubble>()) bubble->Place();
    }
    SequencerScreenMain::Instance()->DeactivateTutorials();
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, EButtonType::SequencerInfo);
}

void SequencerInfoButton::OnClickCatcher() {
    clickCatcher->SetActive(false);
    SequencerScreenMain::Instance()->ActivateTutorials();
}

void SequencerInfoBubble::Place() {
    thread->Owner().SetActive(target && !isBeside);
    if (!target) return;
    Owner().SetActive(target->IsActive());
    const Rect world = RectTransform::WorldRectOf(*target);
    const Rect button{Owner().Parent()->ToLocal(world.min).XY(), Owner().Parent()->ToLocal(world.max).XY()};
    if (isBeside) return Owner().SetLocalPositionXY({button.max.x + Gap, button.Center().y});

    // The pivot tells to which side the bubble reaches. With a left pivot and a target centred at
    // 300, the bubble goes to 260 and its thread to 40 within it, which is 300 again.
    const float inset = RectTransform::Of(Owner()).Pivot().x == 0 ? ThreadInset : -ThreadInset;
    const float y = Owner().LocalPosition().y;
    Owner().SetLocalPositionXY({button.Center().x - inset, y});
    thread->Owner().SetLocalPositionXY({inset, 0});
    thread->SetHeight(button.min.y - y);
}
