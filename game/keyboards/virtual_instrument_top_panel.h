#pragma once

#include "engine/objects/component.h"
#include "game/types/level_type.h"

class PaperButton;
class PianoKeyboardVerticalScroller;
class Text;
class VirtualInstrumentManager;

// The bar on top of piano and pads, with two switches that the save keeps.
class VirtualInstrumentTopPanel : public SingletonComponent<VirtualInstrumentTopPanel> {
public:
    Ref<PianoKeyboardVerticalScroller> verticalScroller;
    std::vector<Ref<VirtualInstrumentManager>> keyboards;
    Ref<Object> parentSwipeArea;  // only the piano has it
    Ref<PaperButton> buttonEffects;
    Ref<Object> iconEffectsCheckmark;
    Ref<Text> textKeyColors;
    std::string captionWhileColored, captionWhileBlackWhite;  // each names what a tap leads to

    virtual void RefreshContent(ELevelType /*puzzleType*/) {}
    virtual void OnClose();
    virtual void OnToggleEffects();
    virtual void OnToggleKeyColors();

    bool IsEffects() const { return m_IsEffects; }
    bool IsColoredKeys() const { return m_IsColoredKeys; }

protected:
    void Refresh(bool isDrums);

private:
    void UpdateToggles();

    bool m_IsEffects = true, m_IsColoredKeys = false;
};
