/*
 * Keeps touches from what they shouldn't reach for a while. Two blockers switch a shared canvas on
 * and off through CommonAssetsManager, one for a number of late frames and one until Hide is
 * called; another toggles an image of its own. The slider's blocker suspends the camera's swipe
 * while a finger is down and gives it back on release.
 */
#include "game/ui/popups/blockers.h"

#include "engine/interface/image.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/util/presence.h"
#include "game/ui/common_assets_manager.h"

COMPONENT(UiButtonBlocker, Component, OnBlockDoubleButtonTap)
COMPONENT(TriggerUiButtonBlock, Component, OnClick)
COMPONENT(BlockerMaskFront, Component, faderImage, Hide)
COMPONENT(BlockerMaskBehind, Component, myImage, Show, Hide)
COMPONENT(TempoSliderTouchBlocker, PointerListener, cameraSwipe)

namespace {
void CloseAtOnce() {
    if (IsAnyShowing<BlockerMaskFront>()) BlockerMaskFront::Instance()->Hide();
}

// Lets a reconnection take the mask down, if it is showing.
const ReconnectionRow reconnection({.turn = EReconnection::BlockerMask, .close = CloseAtOnce});
}  // namespace

void UiButtonBlocker::EnableBlocking(int blockCounter) {
    // A new call during a block starts the count afresh instead of adding to it.
    m_BlockCounter = blockCounter;
    m_IsBlocking = true;
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::UiButtonBlocker, true);
}

void UiButtonBlocker::OnLateFrame() {
    // The count is compared before it drops: 2 lets two late frames pass and unblocks in the
    // third, and 0 unblocks in the very next one.
    if (!m_IsBlocking || m_BlockCounter-- > 0) return;
    m_IsBlocking = false;
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::UiButtonBlocker, false);
}

void TriggerUiButtonBlock::OnClick() {
    if (const auto blocker = UiButtonBlocker::Instance()) blocker->OnBlockDoubleButtonTap();
}

void BlockerMaskFront::Show(bool isShowFaderImage) {
    m_IsShowing = true;
    // Passing false doesn't take away an image that an earlier Show has put up; Hide does that.
    if (isShowFaderImage) faderImage->SetOn(true);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::BlockerMaskFront, true);
}

void BlockerMaskFront::Hide() {
    m_IsShowing = false;
    faderImage->SetOn(false);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::BlockerMaskFront, false);
}

void BlockerMaskBehind::Show() { myImage->SetOn(true); }

void BlockerMaskBehind::Hide() { myImage->SetOn(false); }

void TempoSliderTouchBlocker::ButtonDown() {
    // If the swipe is already off, someone else has disabled it. The hold isn't recorded then, so
    // the release won't turn it on against their wish.
    if (!cameraSwipe || !cameraSwipe->IsSwipeEnabled()) return;
    m_IsHolding = true;
    cameraSwipe->SetSwipeEnabled(false);
}

// The camera may never hear of this finger, which is the interface's.
void TempoSliderTouchBlocker::ButtonUp() {
    if (std::exchange(m_IsHolding, false) && cameraSwipe) cameraSwipe->SetSwipeEnabled(true);
}
