/*
 * Combines the puzzle's wish and the pause into one state: the button can be used only if it is
 * wanted and not paused, and the cover scales the opposite way.
 */
#include "game/puzzle/screen/covered_button.h"

#include "engine/interface/button.h"
#include "game/ui/behaviours/transparent_scale.h"

COMPONENT(CoveredButton, Component, buttonScript, scaleButtonDisabled)

void CoveredButton::EnableButtonInteraction(bool enable, bool immediate) {
    // Stored during a pause too, so the latest wish takes effect when the pause ends.
    m_IsWanted = enable;
    ShowState(immediate);
}

void CoveredButton::SetPaused(bool isPaused) {
    // Repeating the same value starts no new fade.
    if (std::exchange(m_IsPaused, isPaused) != isPaused) ShowState(false);
}

void CoveredButton::ShowState(bool immediate) {
    buttonScript->SetInteractable(m_IsWanted && !m_IsPaused);
    if (buttonScript->IsInteractable()) return scaleButtonDisabled->ScaleDown(immediate);
    scaleButtonDisabled->ScaleUp(false, immediate);
}

bool CoveredButton::IsUsable() const { return buttonScript->IsUsable(); }
