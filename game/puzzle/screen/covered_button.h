#pragma once

#include "engine/objects/component.h"

class Button;
class TransparentScale;

// A button of the puzzle's HUD over which a pale cover fades while it can't be used.
class CoveredButton : public Component {
public:
    Ref<Button> buttonScript;
    Ref<TransparentScale> scaleButtonDisabled;

    void EnableButtonInteraction(bool enable, bool immediate);
    void SetPaused(bool isPaused);  // covered meanwhile, whatever the puzzle says
    bool IsUsable() const;

private:
    void ShowState(bool immediate);

    bool m_IsWanted = true, m_IsPaused = false;
};
