#pragma once

#include "engine/objects/component.h"

// A whole screen on a shared canvas, which takes the hub's place while it is open. The canvas holds nothing but this:
// `page` is made when it is first seen.
class HubPage : public Component {
public:
    Asset<Template> page;

    bool IsOpen() const { return m_IsShowing; }
    bool IsShowing() const { return m_IsShowing; }
    void ForceClose();  // whoever takes over the screen restores the hub

protected:
    void OnCreate() override;
    void OpenUnseen();  // the hub waits, but stays in sight
    Object& Open();     // gives the page
    void Close();

private:
    void EnableCanvas(bool enable);

    Ref<Object> m_Page;
    bool m_IsShowing = false;
};
