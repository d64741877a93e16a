#pragma once

#include "engine/objects/component.h"

class Image;
class PopUpFaderSingle;
class WorldInput;

// Covers the screen while the backend is waited for. It counts nothing: the first Hide closes it for all.
class ServerConnectorPopUp : public SingletonComponent<ServerConnectorPopUp> {
public:
    Ref<PopUpFaderSingle> popUpFader;
    Ref<Image> iconLoading;
    bool isNextWithoutLoadingIcon = false;  // for the next time that the watchdog shows it

    void Show(bool isLoadingIcon = true);
    void Hide();
    void ForceClose();  // leaves the hub's widgets and the world's input as they are
    bool IsOpen() const { return m_IsOpen; }
    void SetInputController(WorldInput* worldInput);  // without one it takes the scene's

protected:
    void OnStart() override;

private:
    Ref<WorldInput> m_WorldInput, m_PausedInput;
    bool m_IsOpen = false;
};
