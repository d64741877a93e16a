/*
 * Takes the style of a button's role from the tuner and puts it on the outline, the background and
 * the shadow. In GuiButtonType, SetButtonStyle gets the style from ChooseStyle and keeps it in
 * m_ButtonStyle; SetGraphics then colours the sheets and switches on those that the style has. The
 * info button overrides these hooks to add its letter, and the sprite version does the same work
 * once, in OnCreate. Images and sprites both go through Sheets for visibility and alpha, which
 * reads the stored style, so a style has to be chosen before.
 */
#include "game/ui/styles/gui_button_type.h"

#include "engine/drawing/sprite.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/image.h"

COMPONENT(GuiButtonType, Component, type, imageOutline, imageBackground, imageShadow, gradientBackground, rectTransformShadow,
          EnableVisuals)
COMPONENT(GuiButtonType_InfoButton, GuiButtonType, imageInfoLetter)
COMPONENT(GuiButtonType_Sprite, Component, type, spriteOutline, spriteBackground, spriteShadow, EnableVisuals)
COMPONENT(GuiButtonIconShadow, Component, type)

namespace {
// A depth of 0 would leave the shadow exactly under the face, so it counts as no shadow even when
// isShadow is set.
bool HasShadow(const GuiButtonStyle& style) { return style.isShadow && style.shadowDepth != 0; }

Color OutlineColor(const GuiButtonStyle& style) {
    return style.colorOutline.WithAlpha(TunerGuiButtonTypes::Instance()->outlineColorAlpha);
}

// Images and sprite renderers alike.
template <class Sheet>
struct Sheets {
    const GuiButtonStyle& style;
    Sheet *outline, *background, *shadow;

    void Enable(bool enable) const {
        if (outline) outline->SetOn(enable && style.isOutline);
        background->SetOn(enable && style.isBackground);
        shadow->SetOn(enable && HasShadow(style));
    }
    void SetAlpha(float alpha) const {
        if (outline && style.isOutline) outline->color.a = alpha;
        if (style.isBackground) background->color.a = alpha;
        // The shadow keeps its share: at a shadowAlpha of 0.4, an alpha of 0.5 gives 0.2.
        if (HasShadow(style)) shadow->color.a = style.shadowAlpha * alpha;
    }
};
}  // namespace

void GuiButtonType::SetButtonStyle(EGuiButtonType myType, bool isForced) {
    // OnCreate and OnReset pass isForced, because they hand in type itself and the style would
    // otherwise not be loaded.
    if (!isForced && myType == type) return;
    type = myType;
    // ChooseStyle reads type, so that is set first.
    m_ButtonStyle = ChooseStyle();
    SetGraphics();
}

GuiButtonStyle GuiButtonType::ChooseStyle() const { return TunerGuiButtonTypes::Instance()->GetButtonStyle(type); }

void GuiButtonType::SetGraphics() {
    if (imageOutline) imageOutline->color = OutlineColor(m_ButtonStyle);
    // An empty list has no front or back to read, so a style without colours leaves the background
    // as it was.
    if (m_ButtonStyle.isBackground && !m_ButtonStyle.colors.empty()) SetBackground();
    if (HasShadow(m_ButtonStyle)) SetShadow();
    EnableVisuals(true);
}

void GuiButtonType::SetBackground() {
    if (m_ButtonStyle.spriteButton) imageBackground->SetSprite(m_ButtonStyle.spriteButton);
    const ColorList& colors = m_ButtonStyle.colors;
    const bool isSingleColor = m_ButtonStyle.isSingleColor || !gradientBackground;
    // The gradient is multiplied with the image's colour, which an earlier style may have set.
    imageBackground->color = isSingleColor ? colors.front() : Color::White().WithAlpha(imageBackground->color.a);
    if (!gradientBackground) return;
    gradientBackground->SetOn(!isSingleColor);
    gradientBackground->top = colors.front();
    gradientBackground->bottom = colors.back();
}

void GuiButtonType::SetShadow() {
    if (m_ButtonStyle.spriteShadow) imageShadow->SetSprite(m_ButtonStyle.spriteShadow);
    imageShadow->color.a = m_ButtonStyle.shadowAlpha;
    const float depth = m_ButtonStyle.shadowDepth;
    rectTransformShadow->SetMargins({depth, -depth, depth, -depth});
}

void GuiButtonType::EnableVisuals(bool enable) {
    Sheets<Image>{m_ButtonStyle, imageOutline, imageBackground, imageShadow}.Enable(enable);
}

void GuiButtonType::SetButtonAlpha(float value) {
    Sheets<Image>{m_ButtonStyle, imageOutline, imageBackground, imageShadow}.SetAlpha(value);
}

GuiButtonStyle GuiButtonType_InfoButton::ChooseStyle() const {
    const GuiButtonStyleInfoButton style = TunerGuiButtonTypes::Instance()->GetInfoButtonStyle(type);
    return {style, style.colorBackground, style.colorInfoLetter};
}

void GuiButtonType_InfoButton::SetGraphics() {
    // ChooseStyle has put the letter's colour where other buttons keep their text colour.
    imageInfoLetter->color = Style().colorText;
    GuiButtonType::SetGraphics();
}

void GuiButtonType_InfoButton::EnableVisuals(bool enable) {
    // No flag of the style governs the letter, so it follows enable alone.
    imageInfoLetter->SetOn(enable);
    GuiButtonType::EnableVisuals(enable);
}

void GuiButtonType_Sprite::OnCreate() {
    m_ButtonStyle = TunerGuiButtonTypes::Instance()->GetButtonStyle(type);
    if (spriteOutline) spriteOutline->color = OutlineColor(m_ButtonStyle);
    if (m_ButtonStyle.isBackground && !m_ButtonStyle.colors.empty()) {
        if (m_ButtonStyle.spriteButton) spriteBackground->sprite = m_ButtonStyle.spriteButton;
        spriteBackground->color = m_ButtonStyle.colors.front();
    }
    if (HasShadow(m_ButtonStyle)) {
        // The sprite is replaced before the depth is worked out, since its pixelsPerUnit is the
        // divisor.
        if (m_ButtonStyle.spriteShadow) spriteShadow->sprite = m_ButtonStyle.spriteShadow;
        spriteShadow->color.a = m_ButtonStyle.shadowAlpha;
        // The style counts in pixels, the world in units.
        const float depth = m_ButtonStyle.shadowDepth / (spriteShadow->sprite ? spriteShadow->sprite->pixelsPerUnit : 1);
        // A depth of 8 at 100 pixels per unit puts the shadow at x 0.08 and y -0.08; without a
        // sprite the divisor is 1 and the depth counts as units.
        spriteShadow->Owner().SetLocalPosition({depth, -depth, 0});
    }
    EnableVisuals(true);
}

void GuiButtonType_Sprite::EnableVisuals(bool enable) {
    Sheets<SpriteRenderer>{m_ButtonStyle, spriteOutline, spriteBackground, spriteShadow}.Enable(enable);
}

void GuiButtonType_Sprite::SetButtonAlpha(float value) {
    Sheets<SpriteRenderer>{m_ButtonStyle, spriteOutline, spriteBackground, spriteShadow}.SetAlpha(value);
}

void GuiButtonIconShadow::OnCreate() {
    if (Image* image = Get<Image>()) image->color = TunerGuiButtonIconShadow::Instance()->GetButtonIconShadowStyle(type).color;
}
