#pragma once

#include "engine/objects/component.h"

class Button;
class Image;
class ParticleSystem;

// A button that arrives under a padlock and throws it off a moment later, while the player's fingers rest.
// A subclass decides in CheckUnlock whether that moment has come. Template: "kit/locked_button".
class LockedButton : public Component {
public:
    Ref<Image> imageParentObject, imageLock;
    Ref<Button> buttonLogic;
    Ref<ParticleSystem> effectLockThrow, effectUnlockGlitter;  // each may be none
    bool isDarkLockedButton = true;
    bool isGlitterPositionFromButton = true;

    virtual void SetLocked();
    virtual void SetUnlocked(bool instant);  // instant: without effects and sound
    virtual void CheckUnlock();

    bool IsLocked() const { return m_IsLocked; }

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void ShowLock(bool isLocked);
    void Celebrate();

    float m_UnlockWaitTimer = 0;
    bool m_IsLocked = false, m_IsUnlocking = false;
};
