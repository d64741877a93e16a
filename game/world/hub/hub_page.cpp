/*
 * Swaps the hub for a full-screen page and back. Opening marks the page as showing, silences the
 * hub's widgets and switches input off before the canvas comes on; closing hides the canvas, then
 * gives hub, input and widgets back. ForceClose takes away just the canvas, and is what runs when
 * a scene starts loading or the reconnection table asks for it.
 */
#include "game/world/hub/hub_page.h"

#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/ui/common_assets_manager.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(HubPage, Component, page)

namespace {
void CloseAtOnce() {
    for (HubPage* page : Object::FindAll<HubPage>(EFind::AlsoInactive)) page->ForceClose();
}

const ReconnectionRow reconnection({.turn = EReconnection::HubPages, .close = CloseAtOnce});
}  // namespace

void HubPage::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) { ForceClose(); });
}

void HubPage::OpenUnseen() {
    // Set even though no canvas is shown, so that a later Close passes its check and gives input
    // and widgets back.
    m_IsShowing = true;
    HubWidgets::OnOpenPopUp();
    GUIController::Instance()->EnableInputController(false);
}

Object& HubPage::Open() {
    OpenUnseen();
    if (const auto hub = CanvasHubManager::Instance()) {
        hub->GoToEmptyScreen(false);
        hub->EnableHubParentObject(false);
    }
    EnableCanvas(true);
    if (!m_Page) m_Page = &Instantiate(*page, {.parent = &Owner()});
    return *m_Page;
}

void HubPage::Close() {
    if (!m_IsShowing) return;
    ForceClose();
    if (const auto hub = CanvasHubManager::Instance()) {
        hub->EnableHubParentObject(true);
        hub->ShowHubCanvas(true);
    }
    GUIController::Instance()->EnableInputController(true);
    HubWidgets::OnClosePopUp();
}

void HubPage::ForceClose() {
    if (std::exchange(m_IsShowing, false)) EnableCanvas(false);
}

void HubPage::EnableCanvas(bool enable) {
    CommonAssetsManager::Instance()->EnableCanvas(*Owner().GetInParents<CommonAsset>(), enable);
}
