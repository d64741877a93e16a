/*
 * Lines up an object's active children, and fits rectangles to the size their content needs.
 * Changes only ask for layout; the work is done in Arrange when Layout::Update reaches the widget,
 * deeper ones first. A child that gets a new size reports to its parent's group through Changed,
 * so sizes work their way outwards.
 */
#include "engine/interface/layout_group.h"

#include "engine/interface/text.h"

ENUM(EDirection, Row, Column)
COMPONENT(LayoutGroup, Widget, m_Direction, m_Spacing, m_Padding, m_Align, m_Stretch)
COMPONENT(SizeFitter, Widget, m_Width, m_Height)

namespace {
// Visiting a child that has no rectangle adds one to it.
void ForEachItem(const Object& group, auto visit) {
    for (Object* child : group.Children()) {
        if (!child->IsActive()) continue;
        RectTransform& item = RectTransform::Of(*child);
        if (!item.IgnoresLayout()) visit(item);
    }
}
}  // namespace

void LayoutGroup::SetSpacing(float spacing) {
    if (std::exchange(m_Spacing, spacing) != spacing) Changed();
}

void LayoutGroup::SetPadding(Edges padding) {
    if (std::exchange(m_Padding, padding) != padding) Changed();
}

Vector2 LayoutGroup::NeededSize() const {
    Vector2 sum, largest;
    int count = 0;
    ForEachItem(Owner(), [&](const RectTransform& item) {
        const Vector2 size = item.Size();
        sum += size;
        largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
        ++count;
    });
    // Two items of 30 x 10 and 50 x 20 in a row with spacing 5 need 85 x 20, before padding.
    const float gaps = m_Spacing * static_cast<float>(std::max(count - 1, 0));
    const Vector2 items = m_Direction == EDirection::Row ? Vector2{sum.x + gaps, largest.y} : Vector2{largest.x, sum.y + gaps};
    return items + Vector2{m_Padding.left + m_Padding.right, m_Padding.top + m_Padding.bottom};
}

void LayoutGroup::Changed() {
    AskForLayout();
    // A fitter on the same object takes its size from NeededSize, so it has to run again as well.
    if (SizeFitter* fitter = Get<SizeFitter>()) fitter->AskForLayout();
}

void LayoutGroup::Arrange() {
    const Rect room = m_Padding.Inside(LocalRect());
    const bool isRow = m_Direction == EDirection::Row;
    if (m_Stretch) {
        ForEachItem(Owner(), [&](RectTransform& item) {
            const SizeFitter* fitter = item.Get<SizeFitter>();
            // A fitter that sets this same side keeps it; otherwise the two would resize the child
            // in turns.
            if (fitter && fitter->IsOn() && (isRow ? fitter->m_Height : fitter->m_Width)) return;
            if (isRow) {
                item.SetHeight(room.Height());
            } else {
                item.SetWidth(room.Width());
            }
        });
    }

    // Measured after stretching, which changes the sizes. It is negative when the children need
    // more than there is.
    const Vector2 spare = LocalRect().Size() - NeededSize();
    // With 40 to spare and an m_Align.x of 0.5 a row starts 20 further right. A column starts at
    // its upper edge and goes down, as y points up.
    float edge = isRow ? room.min.x + spare.x * m_Align.x : room.max.y - spare.y * (1 - m_Align.y);
    ForEachItem(Owner(), [&](RectTransform& item) {
        const Rect rect = item.LocalRect();
        // Aligns each item in both directions; the one along the line is then replaced by the
        // running edge.
        Vector2 corner = room.min + (room.Size() - rect.Size()) * m_Align;
        if (isRow) {
            corner.x = edge;
            edge += rect.Width() + m_Spacing;
        } else {
            corner.y = edge - rect.Height();
            edge -= rect.Height() + m_Spacing;
        }
        // An item's rectangle lies around its pivot, so with a corner at 10 and a rect.min of -50
        // the object goes to 60.
        const Vector2 position = corner - rect.min;
        if (position != item.Owner().LocalPosition().XY()) item.Owner().SetLocalPositionXY(position);
    });
}

void SizeFitter::Arrange() {
    RectTransform& rectangle = Rectangle();
    // Without a group or text the present size stands, and nothing is set.
    Vector2 needed = rectangle.Size();
    if (const LayoutGroup* group = Get<LayoutGroup>()) {
        needed = group->NeededSize();
    } else if (const Text* text = Get<Text>()) {
        needed = text->PreferredSize(m_Width ? 0 : rectangle.Width());
    }
    // Sizes that stretch don't read back exactly.
    const auto differs = [](float a, float b) { return std::abs(a - b) > 0.01f; };
    // Setting a size calls OnResized, which asks for another turn; that one finds no difference
    // and ends it.
    if (m_Width && differs(needed.x, rectangle.Width())) rectangle.SetWidth(needed.x);
    if (m_Height && differs(needed.y, rectangle.Height())) rectangle.SetHeight(needed.y);
}
