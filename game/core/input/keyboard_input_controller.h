#pragma once

#include "engine/objects/component.h"

enum class EKeyboardInput { Invalid, Return, Space, Escape };

// The key of this frame that matters to a pop-up. Its owner reads it in OnLateFrame, and clears it once it is handled.
class KeyboardInputController : public Component {
public:
    EKeyboardInput CurrentInput() const { return m_CurrentInput; }
    void Clear() { m_CurrentInput = EKeyboardInput::Invalid; }

protected:
    void OnFrame() override;
    void OnDisable() override { Clear(); }

private:
    EKeyboardInput m_CurrentInput = EKeyboardInput::Invalid;
};
