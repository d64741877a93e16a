/*
 * Styles and lays out a button, and animates presses and switches. PaperButton sets its style
 * again when its control's state or its face colours change, and arranges its face again when the
 * icon or label does. PressMotion and PaperSwitch share one pattern: an event or a changed value
 * stores a starting point and resets a timer, then OnFrame advances it, eases along a curve and
 * rests once the time is up. PaperSwitch drives a PaperButton as its knob.
 */
#include "game/ui/styles/paper_button.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/util/time_utils.h"

COMPONENT(PaperButton, GuiButtonType, iconShare, imageIcon, imagePin, textLabel, m_Icon, m_Label, SetLabel)
COMPONENT(PressMotion, Component, top, shadow, sink, pressedScale, pressSeconds, releaseSeconds, pressCurve, releaseCurve)
COMPONENT(PaperSwitch, Component, knob, fill, iconOn, iconOff, travel, seconds, curve)
COMPONENT(PaperChoice, Component, mark, looseAngle, SetChosen)

namespace {
constexpr float IconBox = 80;  // every icon is drawn into a square of this side
constexpr float IconGap = 8, LabelMargin = 26;
constexpr float PressedShadow = 0.7f;  // of its strength at rest
}  // namespace

void PaperButton::OnCreate() {
    // ChooseStyle depends on IsFlat, so the style is set again here although the type stays the
    // same.
    if (Control* control = Owner().GetInParents<Control>()) {
        control->onInteractableChanged.Add(this, [this] { SetButtonStyle(type, true); });
    }
    GuiButtonType::OnCreate();
}

bool PaperButton::IsFlat() const {
    const Control* control = Owner().GetInParents<Control>();
    return control && !control->IsInteractable();
}

// A flat button takes the Disabled style whole, while type keeps its value for when the control is
// interactable again. Face colours replace only the style's colors, so its text colour stays.
GuiButtonStyle PaperButton::ChooseStyle() const {
    GuiButtonStyle style = TunerGuiButtonTypes::Instance()->GetButtonStyle(IsFlat() ? EGuiButtonType::Disabled : type);
    if (!IsFlat() && !m_FaceColors.empty()) style.colors = m_FaceColors;
    return style;
}

void PaperButton::SetFaceColors(const ColorList& colors) {
    m_FaceColors = colors;
    SetButtonStyle(type, true);
}

void PaperButton::SetIcon(const Asset<Sprite>& icon) {
    m_Icon = icon;
    ArrangeFace();
}

void PaperButton::SetLabel(const std::string& label) {
    m_Label = label;
    ArrangeFace();
}

void PaperButton::SetGraphics() {
    imageIcon->color = textLabel->color = Style().colorText;
    ArrangeFace();
    GuiButtonType::SetGraphics();
}

void PaperButton::EnableVisuals(bool enable) {
    imageIcon->SetOn(enable);
    textLabel->SetOn(enable);
    imagePin->SetOn(enable && Style().type == EGuiButtonType::NoteLengthOn);
    GuiButtonType::EnableVisuals(enable);
}

// Centres icon, gap and label as one group. On a 200 by 100 button the icon is 56 wide, so the
// label starts 64 in and has 84 of room; a label 60 wide makes left -62, the icon's centre -34 and
// the label's 32.
void PaperButton::ArrangeFace() {
    const Vector2 size = RectTransform::Of(Owner()).Size();
    const float iconSide = m_Icon ? std::min(size.x, size.y) * iconShare : 0;
    const float beforeLabel = m_Icon && !m_Label.empty() ? iconSide + IconGap : iconSide;
    // The text has to be set before PreferredSize measures it.
    textLabel->SetText(m_Label);
    // On a narrow button the margins and icon can exceed the width; the label then gets 0, not a
    // negative size.
    const float room = std::max(size.x - 2 * LabelMargin - beforeLabel, 0.f);
    const float labelWidth = std::min(std::ceil(textLabel->PreferredSize().x), room);
    const float left = -(beforeLabel + labelWidth) / 2;

    imageIcon->SetSprite(m_Icon);
    imageIcon->Owner().SetLocalScale({iconSide / IconBox, iconSide / IconBox, 1});
    imageIcon->Owner().SetLocalPositionXY({left + iconSide / 2, 0});
    textLabel->Rectangle().SetSize({labelWidth, size.y});
    textLabel->Owner().SetLocalPositionXY({left + beforeLabel + labelWidth / 2, 0});
}

void PressMotion::OnCreate() {
    SetOn(false);
    Control* control = Owner().GetInParents<Control>();
    if (!control) return;
    control->onPress.Add(this, [this] { MoveTo(1); });
    control->onRelease.Add(this, [this] { MoveTo(0); });
}

// A press starts from the depth now shown, so one that interrupts the spring back doesn't jump.
void PressMotion::MoveTo(float depth) {
    // A quick tap is over before the button is down, and must still be seen.
    m_From = depth == 0 ? 1 : m_Depth;
    m_To = depth;
    m_Timer = 0;
    SetOn(true);
}

void PressMotion::OnFrame() {
    const bool isPress = m_To == 1;
    const float seconds = isPress ? pressSeconds : releaseSeconds;
    // The clamp returns seconds itself at the end, which makes the equality test below exact. Both
    // durations must be above 0, since they divide the timer.
    m_Timer = std::min(m_Timer + TimeScaleIndependentUpdate::DeltaTime(), seconds);
    Show(LerpUnclamped(m_From, m_To, (isPress ? pressCurve : releaseCurve).Evaluate(m_Timer / seconds)));
    if (m_Timer == seconds) SetOn(false);
}

void PressMotion::Show(float depth) {
    m_Depth = depth;
    const float scale = LerpUnclamped(1.f, pressedScale, depth);
    top->SetAnchoredPosition(Vector2{sink, -sink} * depth);
    top->Owner().SetLocalScale({scale, scale, 1});
    if (!shadow) return;
    shadow->Owner().SetLocalScale({scale, scale, 1});
    // Clamped, unlike the scale and offset: a curve may overshoot for the spring, but the alpha
    // stays between 0.7 and 1.
    shadow->alpha = Lerp(1.f, PressedShadow, depth);
}

void PaperSwitch::OnEnable() {
    m_Toggle = Get<Toggle>();
    TakeValue();
    // TakeValue has just begun a move; ending its time here puts the knob straight at its side, so
    // a switch doesn't slide when it appears.
    m_Timer = seconds;
    MoveKnob();
}

// Asks instead of listening, since a screen that fills its switches does so without events.
void PaperSwitch::OnFrame() {
    if (m_Toggle->Value() != m_Value) TakeValue();
    if (m_Timer == seconds) return;
    m_Timer = std::min(m_Timer + TimeScaleIndependentUpdate::DeltaTime(), seconds);
    MoveKnob();
}

void PaperSwitch::TakeValue() {
    m_Value = m_Toggle->Value();
    // Starts from where the knob is, so a change in mid-move turns it round without a jump.
    m_From = knob->Owner().LocalPosition().x;
    m_Timer = 0;
    knob->SetIcon(m_Value ? iconOn : iconOff);
    knob->SetButtonStyle(m_Value ? EGuiButtonType::Yes : EGuiButtonType::No);
}

// With travel 42 the knob goes from -42 to 42 and passes 0 where the curve gives 0.5. The fill's
// width is the distance from its own x to the knob.
void PaperSwitch::MoveKnob() {
    const float x = LerpUnclamped(m_From, m_Value ? travel : -travel, curve.Evaluate(m_Timer / seconds));
    knob->Owner().SetLocalPositionXY({x, 0});
    fill->SetWidth(x - fill->Owner().LocalPosition().x);
}

void PaperChoice::SetChosen(bool isChosen) {
    // The mark's active state is the only record of the choice, and IsChosen reads it.
    mark->SetActive(isChosen);
    Owner().SetLocalAngle(isChosen ? 0 : looseAngle);
}
