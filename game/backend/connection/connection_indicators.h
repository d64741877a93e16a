#pragma once

#include "engine/objects/component.h"

// Looks at the connection now and then, in game time.
class ConnectionIndicator : public Component {
public:
    bool isServerRequired = false;  // being online isn't enough: somebody must be signed in

protected:
    void OnCreate() override { Refresh(); }
    void OnFrame() override;
    virtual void Show(bool /*isConnected*/) {}

private:
    void Refresh();

    float m_CheckTimer = 0;
};

// The Button on its object works only with a connection.
class OnlineButton : public ConnectionIndicator {
protected:
    void Show(bool isConnected) override;
};

// The Image or SpriteRenderer on its object shows only without a connection.
class OfflineIcon : public ConnectionIndicator {
protected:
    void Show(bool isConnected) override;
};

// Its object is there only if it is created with a valid connection.
class OnlineElement : public Component {
protected:
    void OnCreate() override;
};
