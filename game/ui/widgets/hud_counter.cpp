/*
 * Writes a number digit by digit into slots copied from a template, index 0 being the rightmost.
 * Init places the slots once and stores the counter's resting position; Show fills them and shifts
 * the counter from that position, so shifts don't add up.
 */
#include "game/ui/widgets/hud_counter.h"

#include "engine/interface/rect_transform.h"
#include "engine/interface/text.h"

ENUM(ECounterAlignment, Right, Center)
COMPONENT(HudCounter, Component, slot, digits, minDigits, showAllDigits, separateNumbers, alignment, marginNumber,
          marginSeparator, separatorOffsetY, Init, Hide)

void HudCounter::Init() {
    if (Initialized()) return;
    m_DefaultPos = RectTransform::Of(Owner()).AnchoredPosition();
    for (int index = 0; index < digits; ++index) m_TotalWidth += Margin(index);

    // Centre of the rightmost slot: three slots of 46.2 are 138.6 wide and stand at 46.2, 0 and
    // -46.2.
    float x = m_TotalWidth / 2 - marginNumber / 2;
    for (int index = 0; index < digits; ++index) {
        Object& object = Instantiate(*slot, {.parent = &Owner()});
        object.SetName(Join("CounterDigit_", index + 1));
        object.SetLocalPositionXY({x, IsSeparator(index) ? separatorOffsetY : 0});
        m_Digits.push_back(object.Get<Text>());
        m_Digits.back()->SetText(IsSeparator(index) ? "." : "0");
        x -= IsSeparator(index) || IsSeparator(index + 1) ? marginSeparator : marginNumber;
    }
}

void HudCounter::SetColor(Color color) {
    Init();
    for (const Ref<Text>& digit : m_Digits) digit->color = color;
}

void HudCounter::Hide() {
    for (const Ref<Text>& digit : m_Digits) digit->SetOn(false);
    m_LastValue = 0;
}

bool HudCounter::Show(uint64_t value, bool forceUpdate) {
    // Zero is drawn each time, since m_LastValue is also 0 before the first value and after Hide.
    if (value != 0 && value == m_LastValue && !forceUpdate) return false;
    if (std::ssize(std::to_string(value)) > digits) return false;
    Init();
    m_LastValue = value;

    float shownWidth = 0;
    for (int index = 0; index < digits; ++index) {
        const bool isShown = value != 0 || index < std::max(minDigits, 1) || showAllDigits;
        m_Digits[index]->SetOn(isShown);
        if (isShown) shownWidth += Margin(index);
        if (IsSeparator(index)) continue;
        m_Digits[index]->SetText(std::to_string(value % 10));
        value /= 10;
    }
    // For 42 in eleven slots of 46.2, 92.4 of 508.2 is shown, so the counter moves left by 207.9
    // and the two digits sit in the middle.
    const float shift = alignment == ECounterAlignment::Center ? (m_TotalWidth - shownWidth) / 2 : 0;
    RectTransform::Of(Owner()).SetAnchoredPosition(m_DefaultPos - Vector2{shift, 0});
    return true;
}
