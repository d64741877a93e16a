/*
 * Keeps a layout in step with its text, style and box by comparing them with what was last laid
 * out.
 */
#include "engine/drawing/text/lettering.h"

TextStyle Lettering::Style() const {
    return {m_FontSize * UnitsPerFontPixel(),
            m_Weight,
            m_Align,
            m_VerticalAlign,
            m_LineSpacing,
            m_Italic,
            m_Wrap,
            m_Shrink,
            m_Markup};
}

TextLayout& Lettering::Layout() const {
    const TextStyle style = Style();
    const Rect box = TextBox();
    // Version 0 means that nothing was laid out yet, even if all values happen to match.
    if (m_LayoutVersion > 0 && m_Text == m_LaidOutText && style == m_LaidOutStyle && box == m_LaidOutBox) return m_Layout;

    m_Layout.Set(m_Text, style, box);
    m_LaidOutText = m_Text;
    m_LaidOutStyle = style;
    m_LaidOutBox = box;
    ++m_LayoutVersion;
    return m_Layout;
}

Vector2 Lettering::PreferredSize(float width) const {
    static PerRun<TextLayout> trial;
    TextStyle style = Style();
    style.shrink = false;
    trial->Set(m_Text, style, {{}, {width, 0}});
    return trial->Size();
}

TextLayout& Lettering::Rebuild() {
    Layout();
    // Set runs even though nothing changed, because the glyphs may have been bent; the version
    // stays.
    m_Layout.Set(m_Text, m_LaidOutStyle, m_LaidOutBox);
    return m_Layout;
}
