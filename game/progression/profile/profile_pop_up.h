#pragma once

#include "game/world/hub/hub_page.h"

// What the two profiles share. Both read their numbers whenever they open.
class ProfilePopUp : public HubPage {
public:
    int playerNameLengthMax = 12;  // what is shown of it

    void ShowPopUp();
    virtual void ForceOpen() = 0;  // without its report
    virtual void OnExit() = 0;
    void OnInternetReconnect();
    void OnSignIn();  // to the screen for name and age

protected:
    virtual void RefreshContent() = 0;
    std::string ShownName() const;
};
