/*
 * Opens and closes a pop-up by scaling its parts, with a fader behind them and the first part's
 * opacity following its scale. ShowPopUp and ClosePopUp set the parts moving and switch the
 * component on; OnLateFrame then updates the fade until nothing moves or waits, and switches it
 * off again. A list shared by all pop-ups records which of them want the world's input off, so
 * that closing one doesn't wake the world under another.
 */
#include "game/ui/popups/base_pop_up.h"

#include <algorithm>

#include "engine/device/screen.h"
#include "engine/interface/canvas_group.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/core/util/time_utils.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/pop_up_faders.h"

COMPONENT(BasePopUp, Component, popUpFader, singleScaler, isUseFader, isForceImmediateFadeIn, isDisableScaling, scaleOffset,
          scaleOffsetPhone, isForceOpenAnimation, isOverrideWaitToShowTimer, waitToShowTimer, OnCloseButton)

namespace {
// A part is unseen up to the first of these scales, and opaque from the second on.
constexpr float ClearScale = 0.9f, OpaqueScale = 0.97f;

bool IsHubScreenOpen() {
    if (!SceneLauncher::IsHub()) return false;
    const auto canvases = CommonAssetsManager::Instance();
    return IsAnyOpen<UserGroupsScreen>() || (canvases && canvases->IsCanvasEnabled(ECommonAsset::PracticeMode));
}

// A scene switch may take a pop-up away by its canvas alone, without ever closing it.
bool IsSeen(const BasePopUp& popUp) {
    if (!popUp.IsOpen() || !popUp.Owner().IsActiveInTree()) return false;
    const CommonAsset* canvas = popUp.Owner().GetInParents<CommonAsset>();
    return !canvas || canvas->Get<CanvasGroup>()->alpha > 0;
}
}  // namespace

void BasePopUp::Init() {
    // ShowPopUp may come before OnStart. The flag then keeps the later OnStart from switching off
    // a pop-up that is already opening.
    if (std::exchange(m_IsInitialized, true)) return;
    SetOn(false);
    if (isDisableScaling) return;
    Screen::OnChanged().Add(this, &BasePopUp::FitToScreen);
    FitToScreen();
}

void BasePopUp::FitToScreen() {
    const Tuner& tuner = *Tuner::Instance();
    float scale = tuner.GetPopUpScaleValue() + scaleOffset;
    // With a Tuner value of 1, an offset of 0.1, a phone factor of 0.9 and a phone offset of 0.05,
    // a phone gets 1.1 * 0.9 + 0.05 = 1.04.
    if (tuner.IsPhoneDevice()) scale = scale * tuner.popUpScaleOffsetPhone + scaleOffsetPhone;
    // Multiplies by the change alone, so the object's own scale is kept and repeated calls don't
    // add up: going from 1.2 to 0.9 multiplies by 0.75. The result must not be 0, since the next
    // change divides by it.
    Owner().SetLocalScale({Owner().LocalScale().XY() * (scale / std::exchange(m_MainScale, scale)), 1});
}

void BasePopUp::OnLateFrame() {
    // Tested before the time is taken off, so the pop-up appears in the late frame after the one
    // in which the wait runs out.
    if (m_WaitToShowTimer && *m_WaitToShowTimer <= 0) m_WaitToShowTimer.reset();
    if (m_WaitToShowTimer) *m_WaitToShowTimer -= TimeScaleIndependentUpdate::DeltaTime();
    FadeWithScale();
    if (!m_WaitToShowTimer && !IsFading()) SetOn(false);
}

void BasePopUp::ShowPopUp(bool immediate, std::optional<bool> isFaderImmediate) {
    m_IsOpen = true;  // first: what a fault has left half open can be closed
    Init();
    const Tuner& tuner = *Tuner::Instance();
    if (!tuner.isPopUpOpenAnimation && !isForceOpenAnimation) {
        // Without animation the parts are at full size at once, and the timer keeps the first
        // part's group at alpha 0 for the wait.
        m_WaitToShowTimer = isOverrideWaitToShowTimer ? waitToShowTimer : tuner.popUpNoAnimationWaitToShowTime;
        immediate = true;
    }
    // Without a wish of its own the fader follows `immediate`, which may have just been set above.
    if (isUseFader) ShowFader(isFaderImmediate.value_or(immediate));
    for (const Ref<SingleScale>& part : singleScaler) {
        if (immediate) {
            part->ScaleUpImmediate();
        } else {
            part->ScaleUp();
        }
    }
    // Applied now, so that no picture shows the group with the opacity it had before.
    FadeWithScale();
    // After Init, which switches the component off.
    SetOn(true);
}

void BasePopUp::ClosePopUp(bool isHideFader, bool immediate) {
    immediate = immediate || (!Tuner::Instance()->isPopUpCloseAnimation && !isForceOpenAnimation);
    if (isHideFader) HideFader(immediate);
    for (const Ref<SingleScale>& part : singleScaler) {
        part->Deactivate();  // or an opening that is under way would go on
        part->ScaleDown(immediate);
    }
    // Closing during the wait ends it, and the opacity follows the scale again.
    m_WaitToShowTimer.reset();
    // Before FadeWithScale, which locks the group's buttons by this flag.
    m_IsOpen = false;
    FadeWithScale();
    SetOn(true);
}

void BasePopUp::ShowFader(bool immediate) {
    const bool isPartImmediate = !singleScaler.empty() && singleScaler[0]->isImmediateScaleUp;
    // Doesn't look at isUseFader, which ShowPopUp has checked; a direct call shows the fader
    // regardless. HideFader does check it.
    if (PopUpFaderCore* fader = Fader()) fader->Show(immediate || isForceImmediateFadeIn || isPartImmediate);
}

void BasePopUp::HideFader(bool immediate) {
    const bool isPartImmediate = !singleScaler.empty() && singleScaler[0]->isImmediateScaleDown;
    if (PopUpFaderCore* fader = Fader(); fader && isUseFader) fader->Hide(immediate || isPartImmediate);
}

bool BasePopUp::IsFading() const {
    return std::ranges::any_of(singleScaler, [](const Ref<SingleScale>& part) { return part->IsScaling(); });
}

bool BasePopUp::IsFadingOutBackgroundFader() const { return Fader() && Fader()->IsFadingOut(); }

void BasePopUp::EnableInputController(bool enable) {
    // Its own entry goes first, so a pop-up is listed once however often it asks. Those destroyed,
    // closed or no longer seen go too, or they would keep the world deaf for good.
    std::erase_if(*s_KeepInputOff,
                  [this](const Ref<BasePopUp>& popUp) { return popUp.Get() == this || !popUp || !IsSeen(*popUp); });
    if (!enable) s_KeepInputOff->push_back(this);

    const GameController& game = *GameController::Instance();
    // The list is already up to date here, but while a library is open the input isn't touched
    // either way.
    if (game.isHubLibraryOpen || game.isSequencerLibraryOpen) return;
    // Turning off goes straight through; turning on may have to wait. If A and B both turned it
    // off, A's release changes nothing while B is still seen, and B's release turns it on.
    if (enable && (!s_KeepInputOff->empty() || IsHubScreenOpen())) return;
    if (const auto gui = GUIController::Instance()) gui->EnableInputController(enable);
}

PopUpFaderCore* BasePopUp::Fader() const {
    if (popUpFader) return popUpFader;
    return PopUpFader::Instance();
}

void BasePopUp::FadeWithScale() {
    CanvasGroup* group = singleScaler.empty() ? nullptr : singleScaler[0]->Get<CanvasGroup>();
    if (!group) return;
    // At a scale of 0.935 the part is halfway between the two limits, which gives an alpha of 0.5.
    group->alpha = m_WaitToShowTimer ? 0 : InverseLerp(ClearScale, OpaqueScale, group->Owner().LocalScale().x);
    group->interactable = m_IsOpen;  // an answer that is given stands
}
