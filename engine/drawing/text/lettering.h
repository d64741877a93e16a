#pragma once

#include <string>

#include "engine/drawing/text/text_layout.h"

// For the COMPONENT line of a class that is a Lettering and a friend of its Declaration.
#define LETTERING_FIELDS \
    m_Text, m_FontSize, m_Weight, m_Align, m_VerticalAlign, m_LineSpacing, m_Italic, m_Wrap, m_Shrink, m_Markup, SetText

// What a text in the world and one in the interface have in common; Get<Lettering>() finds either.
class Lettering {
public:
    const std::string& GetText() const { return m_Text; }
    void SetText(const std::string& text) { Change(m_Text, text); }
    float FontSize() const { return m_FontSize; }
    void SetFontSize(float size) { Change(m_FontSize, size); }
    void SetAlign(ETextAlign align) { Change(m_Align, align); }
    void SetVerticalAlign(EVerticalAlign align) { Change(m_VerticalAlign, align); }
    void SetItalic(bool italic) { Change(m_Italic, italic); }
    void SetMarkup(bool markup) { Change(m_Markup, markup); }
    TextStyle Style() const;

    // All of these are right at once, also on an inactive object.
    TextLayout& Layout() const;  // in the object's own space; laid out anew only after a change of text, style or box
    float RenderedWidth() const { return Layout().Size().x; }
    float RenderedHeight() const { return Layout().Size().y; }
    Vector2 PreferredSize(float width = 0) const;  // unshrunk, wrapped at that width if it wraps at all; 0: not wrapped

    // For whoever bends the glyphs: the version changes with each new layout, and Rebuild makes them straight again.
    int LayoutVersion() const {
        Layout();
        return m_LayoutVersion;
    }
    TextLayout& Rebuild();

protected:
    ~Lettering() = default;

    virtual Rect TextBox() const = 0;
    virtual float UnitsPerFontPixel() const { return 1; }
    virtual void OnTextChanged() {}  // by a setter, in a way that may change its size

    std::string m_Text;
    float m_FontSize = TextStyle().fontSize, m_LineSpacing = TextStyle().lineSpacing;
    int m_Weight = TextStyle().weight;
    ETextAlign m_Align = TextStyle().align;
    EVerticalAlign m_VerticalAlign = TextStyle().verticalAlign;
    bool m_Italic = false, m_Wrap = false, m_Shrink = false, m_Markup = false;

private:
    template <class T>
    void Change(T& field, const T& value) {
        if (field == value) return;
        field = value;
        OnTextChanged();
    }

    // Templates write the fields without a setter, so what was laid out is compared instead of marked.
    mutable TextLayout m_Layout;
    mutable std::string m_LaidOutText;
    mutable TextStyle m_LaidOutStyle;
    mutable Rect m_LaidOutBox;
    mutable int m_LayoutVersion = 0;
};
