/*
 * Shares a short link to the game, with a screenshot uploaded first if one is wanted.
 * SetCreationLogic() starts Share(), which waits for the picture, then for the link, and then
 * opens the share sheet. Both addresses are kept for later shares until Reset().
 */
#include "game/backend/account/dynamic_links_manager.h"

#include "engine/device/device.h"
#include "game/backend/awaited_answer.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/backend/transport/backend.h"
#include "game/core/context/tuner.h"
#include "game/outreach/screenshot_manager.h"

COMPONENT(DynamicLinksManager, Component, webAddress, shareTitle, ShareLinkLevelUp)

void DynamicLinksManager::SetCreationLogic(bool isScreenshot) {
    // One share at a time: a call during a running one is dropped.
    if (IsFinished() && !webAddress.empty()) m_Sharing = Share(isScreenshot);
}

void DynamicLinksManager::Reset() {
    m_ScreenshotUrl.clear();
    m_DynamicLinkUrl.clear();
}

Routine DynamicLinksManager::Share(bool isScreenshot) {
    // A failed upload does not end the share; the link is still requested.
    if (isScreenshot && m_ScreenshotUrl.empty()) co_await SendScreenshot();
    ServerConnectorPopUp::Instance()->Show();
    if (m_DynamicLinkUrl.empty()) co_await CreateDynamicLink();
    if (!m_DynamicLinkUrl.empty()) Device::Share({.text = m_DynamicLinkUrl, .title = shareTitle});
    ServerConnectorPopUp::Instance()->Hide();
}

Routine DynamicLinksManager::SendScreenshot() {
    ServerManager& server = *ServerManager::Instance();
    ScreenshotManager& camera = *ScreenshotManager::Instance();
    camera.TakePreviewShot();
    while (camera.IsActive()) co_await Frame();

    // Shown only after the camera has finished, so that it does not cover the picture. Share()
    // hides it at the end, also when this routine returns early.
    ServerConnectorPopUp::Instance()->Show();
    // The user id and the clock's ticks keep the names of different shots apart.
    const std::string name = Join(server.GetMyUserId().value_or(""), "_", Clock::LocalNow().ticks);
    server.WriteStorageScreenshot(name, camera.ScreenshotBytes());
    while (server.IsUploadingFile()) co_await Frame();
    if (!server.IsUploadSuccess()) co_return;

    server.GetScreenshotUrl(name);
    // Real time, so the limit also runs while game time is paused.
    const float deadline = Time::Real() + server.serverRequestTimeout;
    while (!server.IsDownloadUrl() && Time::Real() < deadline) co_await Frame();
    m_ScreenshotUrl = server.CurrentDownloadUrl();
}

Routine DynamicLinksManager::CreateDynamicLink() {
    if (!ServerManager::Instance()->IsValidConnection()) co_return;
    const AwaitedAnswer link;
    ServerManager::Instance()->Client().Call("shortLink", CreateLongDynamicLink(), link);
    co_await link.Arrival();
    // A failed call leaves the link empty, so nothing is shared and the next attempt asks again.
    if (link->IsDone()) m_DynamicLinkUrl = link->value.Root().Text();
}

StoreChanges DynamicLinksManager::CreateLongDynamicLink() const {
    const Tuner& tuner = *Tuner::Instance();
    StoreChanges targets{{"address", webAddress}};
    // A store is listed only if its app id is configured; the web address is always included.
    if (!tuner.iOSAppId.empty()) targets["ios"] = tuner.GetStoreUrl_iOS();
    if (!tuner.androidAppId.empty()) targets["android"] = tuner.GetStoreUrl_Android();
    return targets;
}
