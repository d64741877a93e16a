#pragma once

#include "engine/interface/widget.h"

enum class EDirection { Row, Column };

// Lines its active children up: a row from the left, a column from the top. Their scale doesn't count.
// Off, it leaves them where they are; switched on, it lays them out anew.
class LayoutGroup : public Widget {
public:
    EDirection Direction() const { return m_Direction; }
    float Spacing() const { return m_Spacing; }  // may be negative
    void SetSpacing(float spacing);
    Edges Padding() const { return m_Padding; }
    void SetPadding(Edges padding);

    Vector2 NeededSize() const;  // for children, spacing and padding

protected:
    void OnEnable() override { Changed(); }
    void OnChildrenChanged() override { Changed(); }
    void OnResized() override { Changed(); }
    void Arrange() override;

private:
    friend Declaration<LayoutGroup>;
    friend class RectTransform;

    void Changed();

    EDirection m_Direction = EDirection::Column;
    float m_Spacing = 0;
    Edges m_Padding;
    Vector2 m_Align{0.5f, 0.5f};  // where the children go in room that is left: [0, 1] is the upper left
    bool m_Stretch = false;       // children get a column's width, or a row's height
};

// Gives its rectangle the width or height that the LayoutGroup or Text on its object needs.
class SizeFitter : public Widget {
protected:
    void OnEnable() override { AskForLayout(); }
    void OnChildrenChanged() override { AskForLayout(); }
    void OnResized() override { AskForLayout(); }
    void Arrange() override;

private:
    friend Declaration<SizeFitter>;
    friend class LayoutGroup;
    friend class Text;

    bool m_Width = false, m_Height = false;
};
