/*
 * Locks the world by making the object of its input inactive, and remembers whether it was the one
 * to do so, since only then may Release undo it.
 */
#include "game/core/input/world_input_lock.h"

#include "game/core/input/world_input.h"
#include "game/core/scenes/gui_controller.h"

void WorldInputLock::SetInput(WorldInput* input) { m_Input = input; }

void WorldInputLock::Lock() {
    if (!m_Input) {
        m_Input = GUIController::Instance()->FindInputController();
        // The flag spoke of an earlier input, not of the one just found.
        m_HasLocked = false;
    }
    // If it is inactive already the flag stays as it is: a repeated Lock can still be released,
    // and somebody else's lock isn't taken over.
    if (!m_Input || !m_Input->Owner().IsActive()) return;
    m_HasLocked = true;
    m_Input->Owner().SetActive(false);
    m_Input->ResetSwiping();
}

void WorldInputLock::Release() {
    if (!std::exchange(m_HasLocked, false) || !m_Input) return;
    m_Input->Owner().SetActive(true);
    m_Input->ResetSwiping();
}
