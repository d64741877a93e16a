/*
 * Shows and hides the waiting overlay by switching its shared canvas, and enters a row in the
 * reconnection table so that it can be taken away at once.
 */
#include "game/ui/popups/loading_faders.h"

#include "engine/interface/text.h"
#include "game/core/scenes/reconnection.h"
#include "game/ui/common_assets_manager.h"

COMPONENT(LoadingFader, Component, Show, Hide)
COMPONENT(FrontLoadingFader, Component, textMessage, Hide)

namespace {
void CloseAtOnce() {
    if (const auto fader = FrontLoadingFader::Instance()) fader->Hide();
}

const ReconnectionRow reconnection({.turn = EReconnection::FrontLoadingFader, .close = CloseAtOnce});
}  // namespace

void FrontLoadingFader::Show(std::string_view message) {
    // An empty message clears what an earlier wait has written.
    if (textMessage) textMessage->SetText(std::string(message));
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::FrontLoadingFader, true);
}

void FrontLoadingFader::Hide() { CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::FrontLoadingFader, false); }
