#pragma once

#include "engine/objects/component.h"

class Text;

enum class ECounterAlignment { Right, Center };

// A number in slots of a fixed width, one for each digit, as on a scoreboard. Slots count from the right.
class HudCounter : public Component {
public:
    Asset<Template> slot;  // an object with a Text
    int digits = 11;       // slots, separators included
    int minDigits = 1;     // so many stay shown beside a shorter number
    bool showAllDigits = false;
    bool separateNumbers = false;  // every fourth slot holds a "."
    ECounterAlignment alignment = ECounterAlignment::Right;
    float marginNumber = 46.2f, marginSeparator = 46.2f;  // the width of a slot
    float separatorOffsetY = 0;

    void Init();  // makes the slots; comes by itself with the first value
    // False where nothing was drawn: it shows that value already, or the value has more digits than it has slots.
    bool SetValue(int value, bool forceUpdate = false) { return Show(static_cast<uint64_t>(std::max(value, 0)), forceUpdate); }
    bool SetValue(uint64_t value) { return Show(value, false); }
    void SetColor(Color color);
    void Hide();  // until the next value

    bool Initialized() const { return !m_Digits.empty(); }

private:
    bool Show(uint64_t value, bool forceUpdate);
    bool IsSeparator(int index) const { return separateNumbers && index % 4 == 3; }
    float Margin(int index) const { return IsSeparator(index) ? marginSeparator : marginNumber; }

    std::vector<Ref<Text>> m_Digits;
    Vector2 m_DefaultPos;
    float m_TotalWidth = 0;
    uint64_t m_LastValue = 0;
};
