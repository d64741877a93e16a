#pragma once

#include "engine/objects/component.h"

class Toggle;

// Shows one of two objects for the Toggle on its own object. A subclass adds the action.
class ToggleButton : public Component {
public:
    Ref<Object> toggleOff, toggleOn;  // each may be none
    bool isDiscardAnalytics = false;  // the change that is under way is no tap of the player's

    void CallToggle() { CallToggle(false); }
    void CallToggle(bool discardsAnalytics);  // flips it as a tap would
    virtual void SetGraphicsOff() { Show(false); }
    virtual void SetGraphicsOn() { Show(true); }

    bool IsSelected() const;

protected:
    void OnCreate() override;  // shows "off", whatever the toggle's value

    // An override calls this first, after reading `isDiscardAnalytics`, which this clears.
    virtual void ToggleValueChanged(Toggle& toggle);

private:
    void Show(bool isOn);
};

// Marks an object as a button of the phone's layout.
class MobileButton : public Component {};
