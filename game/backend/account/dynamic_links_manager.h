#pragma once

#include "engine/objects/component.h"
#include "game/backend/transport/answer.h"

// Has the backend make a short link to the game, and hands it to the device's share sheet. Without a link nothing is shared.
class DynamicLinksManager : public SingletonComponent<DynamicLinksManager> {
public:
    std::string webAddress;  // where the link leads on a device without a store; empty: there are no links
    std::string shareTitle;

    void ShareLinkLevelUp() { SetCreationLogic(false); }
    void SetCreationLogic(bool isScreenshot);  // shares the link, for which it may upload a picture first
    void Reset();                              // the next share makes a new link, and a new screenshot
    bool IsFinished() const { return !m_Sharing.IsRunning(); }
    const std::string& ScreenshotUrl() const { return m_ScreenshotUrl; }

private:
    Routine Share(bool isScreenshot);
    Routine SendScreenshot();
    Routine CreateDynamicLink();
    StoreChanges CreateLongDynamicLink() const;

    RoutineHandle m_Sharing;
    std::string m_ScreenshotUrl, m_DynamicLinkUrl;
};
