#include "game/puzzle/screen/covered_button.h"

#include "engine/interface/button.h"
#include "game/ui/behaviours/transparent_scale.h"

COMPONENT(CoveredButton, Component, buttonScript, scaleButtonDisabled)

void CoveredButton::EnableButtonInteraction(bool enable, bool immediate) {
    buttonScript->SetInteractable(enable);
    if (enable) return scaleButtonDisabled->ScaleDown(immediate);
    scaleButtonDisabled->ScaleUp(false, immediate);
}

bool CoveredButton::IsUsable() const { return buttonScript->IsUsable(); }
