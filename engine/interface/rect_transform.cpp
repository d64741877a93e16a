/*
 * Keeps a rectangle around an object in step with the anchors in its parent's rectangle. Settle
 * places it when it is first needed, after the nearest rectangle above. Place reads the anchored
 * position, uses up margins from data and calls Reshape, which moves the object and, if the
 * rectangle has changed, places the children and tells the widgets. Setters settle first and then
 * place again, so the position is read against the old anchor point before a new one replaces it.
 */
#include "engine/interface/rect_transform.h"

#include "engine/drawing/bounds.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/layout_group.h"

COMPONENT(RectTransform, Component, m_Anchor, m_Size, m_Pivot, m_Margins, m_IgnoresLayout, m_AnchorPoint)

namespace {
constexpr std::pair<std::string_view, Anchors> NamedAnchors[] = {
    {"TopLeft", {{0, 1}, {0, 1}}},     {"Top", {{0.5f, 1}, {0.5f, 1}}},           {"TopRight", {{1, 1}, {1, 1}}},
    {"Left", {{0, 0.5f}, {0, 0.5f}}},  {"Center", {{0.5f, 0.5f}, {0.5f, 0.5f}}},  {"Right", {{1, 0.5f}, {1, 0.5f}}},
    {"BottomLeft", {{0, 0}, {0, 0}}},  {"Bottom", {{0.5f, 0}, {0.5f, 0}}},        {"BottomRight", {{1, 0}, {1, 0}}},
    {"StretchTop", {{0, 1}, {1, 1}}},  {"StretchWidth", {{0, 0.5f}, {1, 0.5f}}},  {"StretchBottom", {{0, 0}, {1, 0}}},
    {"StretchLeft", {{0, 0}, {0, 1}}}, {"StretchHeight", {{0.5f, 0}, {0.5f, 1}}}, {"StretchRight", {{1, 0}, {1, 1}}},
    {"Stretch", {{0, 0}, {1, 1}}},
};

std::array<float, 4> ReadFourNumbers(Json json, Reading& reading, std::string_view expected) {
    std::array<float, 4> numbers{};
    // Anything but a list of four leaves all numbers at 0. The callers copy them bit by bit, so
    // their order is that of the members of Edges and Anchors.
    if (reading.Expect(json.IsList() && json.Size() == 4, expected)) Codec<decltype(numbers)>::Read(numbers, json, reading);
    return numbers;
}
}  // namespace

void Edges::ReadFrom(Json json, Reading& reading) {
    if (json.IsNumber()) {
        left = right = top = bottom = static_cast<float>(*json.AsNumber());
        return;
    }
    *this = std::bit_cast<Edges>(ReadFourNumbers(json, reading, "a number or [left, right, top, bottom]"));
}

void Anchors::ReadFrom(Json json, Reading& reading) {
    // A name that isn't in the table goes on to the list reading and ends as four zeros, the same
    // as BottomLeft.
    for (const auto& [name, anchors] : NamedAnchors) {
        if (name != json.Text()) continue;
        *this = anchors;
        return;
    }
    *this = std::bit_cast<Anchors>(ReadFourNumbers(json, reading, "the name of an anchor or [minX, minY, maxX, maxY]"));
}

RectTransform& RectTransform::Of(Object& object) {
    RectTransform* rectangle = object.Get<RectTransform>();
    return rectangle ? *rectangle : object.AddComponent<RectTransform>();
}

Rect RectTransform::LocalRectOf(const Object& object) {
    const RectTransform* rectangle = object.Get<RectTransform>();
    return rectangle ? rectangle->LocalRect() : NaturalRect(object);
}

void RectTransform::OnCreate() { Settle(); }

void RectTransform::OnReset() { Place(); }

void RectTransform::OnParentChanged() {
    if (!m_IsPlaced) return Settle();
    Place();
}

void RectTransform::OnChildrenChanged() {
    if (!m_IsPlaced) return Settle();
    // A new child doesn't change this rectangle, so those already placed are left alone.
    PlaceChildren(Owner(), true);
}

Vector2 RectTransform::AnchoredPosition() const {
    Settle();
    const Vector2 position = Owner().LocalPosition().XY();
    // Subtracting the anchor point can round differently from adding it. While the object is where
    // it was last put, the written value is returned; once moved by other means, the difference
    // counts: at 130 with the anchor point at 100 it is 30.
    return {position.x == m_Anchored.x + m_AnchorPoint.x ? m_Anchored.x : position.x - m_AnchorPoint.x,
            position.y == m_Anchored.y + m_AnchorPoint.y ? m_Anchored.y : position.y - m_AnchorPoint.y};
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
    Settle();
    m_Anchored = position;
    const Vector2 local = position + m_AnchorPoint;
    if (local != Owner().LocalPosition().XY()) Owner().SetLocalPositionXY(local);
}

void RectTransform::SetSize(Vector2 size) {
    Settle();
    // Between anchors 300 apart, a width of 280 is stored as -20.
    SetSizeBeyondAnchors(size - m_Span);
}

void RectTransform::SetWidth(float width) {
    // Read first because it settles the rectangle, and m_Span is valid only after that.
    const Vector2 before = SizeBeyondAnchors();
    SetSizeBeyondAnchors({width - m_Span.x, before.y});
}

void RectTransform::SetHeight(float height) {
    const Vector2 before = SizeBeyondAnchors();
    SetSizeBeyondAnchors({before.x, height - m_Span.y});
}

Vector2 RectTransform::SizeBeyondAnchors() const {
    Settle();
    if (m_Size) return *m_Size;
    const Vector2 natural = NaturalRect(Owner()).Size();
    if (!m_Anchor) return natural;
    // Along a stretched axis the default is 0, so the rectangle reaches exactly from anchor to
    // anchor; an image's size counts only along the other.
    return {m_Anchor->min.x == m_Anchor->max.x ? natural.x : 0, m_Anchor->min.y == m_Anchor->max.y ? natural.y : 0};
}

void RectTransform::SetSizeBeyondAnchors(Vector2 size) {
    Settle();
    if (m_Size == size) return;
    // Fixed before the size is stored, because Pivot stops asking the image once there is a size,
    // and the rectangle would jump to a centred pivot.
    m_Pivot = Pivot();
    m_Size = size;
    Place();
}

Edges RectTransform::Margins() const {
    // The span cancels out, so the margins follow from size and position alone. A size of -20 with
    // pivot 0.5 at position 0 gives low 10 and high -10, a margin of 10 on both sides.
    const Vector2 size = SizeBeyondAnchors(), low = AnchoredPosition() - size * Pivot(), high = low + size;
    return {.left = low.x, .right = -high.x, .top = -high.y, .bottom = low.y};
}

void RectTransform::SetMargins(Edges margins) {
    Vector2 position = AnchoredPosition();
    // Unlike margins from data, these apply to both axes, stretched or not.
    TakeMargins(margins, true, true, position);
    Reshape(position);
}

Vector2 RectTransform::Pivot() const {
    if (m_Pivot) return *m_Pivot;
    const Rect natural = m_Size ? Rect{} : NaturalRect(Owner());
    // An empty natural rectangle would divide by zero; it gets the centre, as does one with a size
    // of its own but no pivot.
    if (natural.Width() == 0 || natural.Height() == 0) return {0.5f, 0.5f};
    // An image that reaches from -20 to 60 has its pivot at 20 / 80 = 0.25.
    return {-natural.min.x / natural.Width(), -natural.min.y / natural.Height()};
}

void RectTransform::SetPivot(Vector2 pivot) {
    Settle();
    m_Pivot = pivot;
    Place();
}

void RectTransform::SetAnchor(Anchors anchors) {
    Settle();
    if (m_Margins) Place();  // a reset has just put them back, and they count from the template's anchors
    m_Anchor = anchors;
    Place();
}

const Rect& RectTransform::LocalRect() const {
    Settle();
    return m_Rect;
}

Rect RectTransform::WorldRectOf(const Object& object) {
    const Rect rect = LocalRectOf(object);
    const Matrix& matrix = object.WorldMatrix();
    // Centre and sides go through the matrix, so scale and rotation count here, unlike in
    // LocalRect.
    return AroundSides(matrix.Point(rect.Center()).XY(), matrix.right.XY() * rect.Width(), matrix.up.XY() * rect.Height());
}

// Inactive objects get no hook after loading, so whoever asks first has the rectangles placed, from the outermost one down.
void RectTransform::Settle() const {
    if (m_IsPlaced) return;
    auto& self = const_cast<RectTransform&>(*this);
    // Looks for the nearest rectangle above, passing over objects without one. Settling that may
    // already place this one from above, which is why m_IsPlaced is asked again after the loop.
    for (const Object* above = Owner().Parent(); above && !m_FillsScreen; above = above->Parent()) {
        Canvas::FitIfThere(*above);
        const RectTransform* outer = above->Get<RectTransform>();
        if (!outer) continue;
        outer->Settle();
        break;
    }
    if (!m_IsPlaced) Canvas::FitIfThere(Owner());
    if (!m_IsPlaced) self.Place();
}

void RectTransform::Place() {
    // Set before anything else: the calls below lead back to Settle, which would otherwise start
    // Place again without end.
    const bool isNew = !std::exchange(m_IsPlaced, true);
    Vector2 position = AnchoredPosition();
    // Taken out as they are read, so that a later Place doesn't undo moves made since. Without
    // anchors they have no effect.
    if (const auto margins = std::exchange(m_Margins, std::nullopt); margins && m_Anchor) {
        TakeMargins(*margins, m_Anchor->min.x != m_Anchor->max.x, m_Anchor->min.y != m_Anchor->max.y, position);
    }
    const Rect before = m_Rect;
    Reshape(position);
    // Reshape passes over the children when the rectangle stays the same, as with a new one that
    // is still a point. They have to be placed for the first time all the same.
    if (isNew && m_Rect == before) PlaceChildren(Owner(), false);
}

void RectTransform::TakeMargins(const Edges& margins, bool alongX, bool alongY, Vector2& anchoredPosition) {
    // Fixed while the image can still supply it, before m_Size is set below.
    const Vector2 pivot = *(m_Pivot = Pivot());
    Vector2 size = SizeBeyondAnchors();
    if (alongX) {
        // Margins of 40 left and right give a size of -80, and with pivot 0.5 an anchored position
        // of 40 - 40 = 0.
        size.x = -margins.left - margins.right;
        anchoredPosition.x = margins.left + size.x * pivot.x;
    }
    if (alongY) {
        size.y = -margins.bottom - margins.top;
        anchoredPosition.y = margins.bottom + size.y * pivot.y;
    }
    m_Size = size;
}

Rect RectTransform::AnchorRect() const {
    const RectTransform* parent = Owner().Parent() ? Owner().Parent()->Get<RectTransform>() : nullptr;
    // An empty rectangle at the origin makes the anchored position the same as the local one.
    if (!m_Anchor || !parent || m_FillsScreen) return {};
    const Rect& outer = parent->LocalRect();
    return {outer.min + outer.Size() * m_Anchor->min, outer.min + outer.Size() * m_Anchor->max};
}

Rect RectTransform::NaturalRect(const Object& object) {
    const Image* image = object.Get<Image>();
    return image ? image->SpriteRect() : Rect{};
}

void RectTransform::Reshape(Vector2 anchoredPosition) {
    const Rect anchors = AnchorRect();
    const Vector2 pivot = Pivot();
    m_Span = anchors.Size();
    // Has to be set before SetAnchoredPosition, which adds it to get the local position.
    m_AnchorPoint = anchors.min + m_Span * pivot;
    SetAnchoredPosition(anchoredPosition);

    // A span of 300 and a size of -20 with pivot 0.5 reach from -140 to 140.
    const Vector2 size = m_Span + SizeBeyondAnchors(), low = -size * pivot;
    const Rect rect{low, low + size};
    // The new rectangle is stored before the children are placed, since they read it for their
    // anchors. If it is unchanged, nothing below needs to move and the chain stops here.
    if (std::exchange(m_Rect, rect) == rect) return;
    PlaceChildren(Owner(), false);
    TellOfNewSize();
}

void RectTransform::TellOfNewSize() {
    const auto& components = Owner().Components();
    // Goes by index and asks for the size each time, so a hook that adds a component doesn't upset
    // the loop.
    for (size_t index = 0; index < components.size(); ++index) {
        if (Widget* widget = As<Widget>(components[index])) widget->OnResized();
    }
    if (LayoutGroup* group = Owner().Parent() ? Owner().Parent()->Get<LayoutGroup>() : nullptr) group->Changed();
}

void RectTransform::PlaceChildren(const Object& object, bool onlyNewOnes) {
    const auto& children = object.Children();
    for (size_t index = children.size(); index-- > 0;) {
        RectTransform* rectangle = children[index]->Get<RectTransform>();
        if (rectangle && rectangle->m_IsPlaced) {
            // New ones come last, and a list of hundreds must not be walked for each of them.
            if (onlyNewOnes) return;
            // Without anchors a child doesn't depend on this rectangle and stays as it is.
            if (rectangle->m_Anchor) rectangle->Place();
        } else if (rectangle) {
            // If the child is a canvas, this may place it already.
            Canvas::FitIfThere(*children[index]);
            if (!rectangle->m_IsPlaced) rectangle->Place();
        } else {
            // Rectangles below an object without one aren't anchored to this rectangle, so only
            // those not yet placed need a visit.
            PlaceChildren(*children[index], true);
        }
    }
}
