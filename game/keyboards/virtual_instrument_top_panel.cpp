/*
 * Keeps the switches for effects and key colours in step with the saved settings, the buttons and
 * the keyboards. Refresh reads the settings, and a toggle flips its own and saves it; all of them
 * end in UpdateToggles, which brings the display up to date. Key colours are handed on to the
 * keyboards, whereas these ask for the effects through IsEffects when a key is played.
 */
#include "game/keyboards/virtual_instrument_top_panel.h"

#include "engine/interface/text.h"
#include "game/core/save/save_manager.h"
#include "game/keyboards/piano_keyboard_vertical_scroller.h"
#include "game/keyboards/virtual_instrument_manager.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(VirtualInstrumentTopPanel, Component, verticalScroller, keyboards, parentSwipeArea, buttonEffects, iconEffectsCheckmark,
          textKeyColors, captionWhileColored, captionWhileBlackWhite, OnClose, OnToggleEffects, OnToggleKeyColors)

namespace {
constexpr int BlackWhite = 0, Colored = 1;  // as they are saved
}  // namespace

void VirtualInstrumentTopPanel::Refresh(bool isDrums) {
    parentSwipeArea->SetActive(!isDrums);
    m_IsEffects = SaveManager::Instance()->GetPianoKeyboardEffects();
    // Any saved value other than Colored counts as black and white.
    m_IsColoredKeys = SaveManager::Instance()->GetPianoKeyboardKeyColors() == Colored;
    UpdateToggles();
}

void VirtualInstrumentTopPanel::OnClose() { verticalScroller->OnButtonHide(); }

void VirtualInstrumentTopPanel::OnToggleEffects() {
    m_IsEffects = !m_IsEffects;
    SaveManager::Instance()->SavePianoKeyboardEffects(m_IsEffects);
    UpdateToggles();
}

void VirtualInstrumentTopPanel::OnToggleKeyColors() {
    m_IsColoredKeys = !m_IsColoredKeys;
    SaveManager::Instance()->SavePianoKeyboardKeyColors(m_IsColoredKeys ? Colored : BlackWhite);
    UpdateToggles();
}

void VirtualInstrumentTopPanel::UpdateToggles() {
    iconEffectsCheckmark->SetActive(m_IsEffects);
    buttonEffects->SetButtonStyle(m_IsEffects ? EGuiButtonType::Yes : EGuiButtonType::No);
    textKeyColors->SetText(m_IsColoredKeys ? captionWhileColored : captionWhileBlackWhite);
    // A keyboard that isn't showing only remembers the choice and applies it when its keys are
    // next shown.
    for (const Ref<VirtualInstrumentManager>& keyboard : keyboards) keyboard->SetEnabledColoredPianoKeys(m_IsColoredKeys);
}
