/*
 * Slides a message in from the bottom, with or without a fader behind it, and takes it away again.
 * Show switches the canvas on and starts the movement. Hide starts the way back and switches this
 * component on, so that OnFrame can wait for both movements to end and then put the canvas away.
 */
#include "game/ui/bubbles/common_message_box_manager.h"

#include "engine/interface/text.h"
#include "game/core/scenes/reconnection.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/pop_up_faders.h"

COMPONENT(CommonMessageBoxManager, Component, backgroundFader, linearTransformBottom, textMessageBottom, OnClose)

namespace {
void CloseAtOnce() {
    if (const auto box = CommonMessageBoxManager::Instance()) box->Hide(true);
}

const ReconnectionRow reconnection({.turn = EReconnection::MessageBox, .close = CloseAtOnce});
}  // namespace

// It is on only while it closes.
void CommonMessageBoxManager::OnFrame() {
    if (backgroundFader->IsFading() || linearTransformBottom->IsActive()) return;
    SetOn(false);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::CommonMessageBox, false);
}

void CommonMessageBoxManager::Show(EDirection direction, const std::string& message, bool isForced) {
    m_IsVisible = true;
    // Stops the wait of an earlier Hide, which would otherwise switch off the canvas under the new
    // message.
    SetOn(false);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::CommonMessageBox, true);
    if (isForced) {
        backgroundFader->Show();
    } else if (backgroundFader->IsShowing()) {
        backgroundFader->Hide();
    }
    if (direction != EDirection::Bottom) return;
    textMessageBottom->SetText(message);
    linearTransformBottom->MoveToEndPoint();
}

void CommonMessageBoxManager::Hide(bool immediate) {
    // Only the first Hide after a Show acts, so a second tap on close doesn't start the slide
    // again.
    if (!std::exchange(m_IsVisible, false)) return;
    if (backgroundFader->IsShowing()) backgroundFader->Hide(immediate);
    if (immediate) {
        linearTransformBottom->Clear();
    } else {
        linearTransformBottom->MoveToStartPoint();
    }
    // An immediate Hide also leaves the canvas to OnFrame.
    SetOn(true);
}

float CommonMessageBoxManager::GetAnimationDuration() const { return linearTransformBottom->Duration(); }
