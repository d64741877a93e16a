#pragma once

#include "engine/objects/component.h"

// Distances from the four sides. In data: one number for all, or [left, right, top, bottom].
struct Edges {
    float left = 0, right = 0, top = 0, bottom = 0;

    Rect Inside(const Rect& rect) const { return {rect.min + Vector2{left, bottom}, rect.max - Vector2{right, top}}; }
    bool operator==(const Edges&) const = default;
    void ReadFrom(Json json, Reading& reading);
};

// Shares of the parent's rectangle, from its lower left corner. Where the two differ, the child stretches between them.
// In data: [minX, minY, maxX, maxY], or one of
//     TopLeft     Top     TopRight     StretchTop
//     Left        Center  Right        StretchWidth
//     BottomLeft  Bottom  BottomRight  StretchBottom
//     StretchLeft StretchHeight StretchRight Stretch
struct Anchors {
    Vector2 min, max;

    void ReadFrom(Json json, Reading& reading);
};

// A rectangle around its object. The object's own position stays the truth: move it in any way, in local or world terms.
// When the parent's rectangle changes, the object is moved and resized with its anchors inside that call, active or not.
//     "position": [98, -88], "RectTransform": { "anchor": "TopLeft", "size": [120, 120] }
//     "RectTransform": { "anchor": "StretchTop", "size": [0, 140], "pivot": [0.5, 1], "margins": [40, 40, 0, 0] }
// In data the object's "position" counts from the anchor, and without one from the parent's pivot. A parent that has no
// rectangle is a point. "margins" set place and size along the stretched axes.
class RectTransform : public Component {
public:
    static RectTransform& Of(Object& object);       // adds one where there is none
    static Rect LocalRectOf(const Object& object);  // without a rectangle: what its image covers, else a point
    static Rect WorldRectOf(const Object& object);

    // From the anchor to the pivot.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);

    // Without the object's scale. Writing keeps anchors and pivot. Until one is given, an image's sprite gives size and pivot.
    Vector2 Size() const { return LocalRect().Size(); }
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    void SetSize(Vector2 size);
    void SetWidth(float width);
    void SetHeight(float height);
    Vector2 SizeBeyondAnchors() const;  // "size" in data; the same as Size() unless it stretches
    void SetSizeBeyondAnchors(Vector2 size);

    // How far its sides lie inside its anchors.
    Edges Margins() const;
    void SetMargins(Edges margins);

    // Both keep the anchored position, so the rectangle moves.
    Vector2 Pivot() const;
    void SetPivot(Vector2 pivot);
    std::optional<Anchors> Anchor() const { return m_Anchor; }
    void SetAnchor(Anchors anchors);

    const Rect& LocalRect() const;                           // around the pivot
    Rect WorldRect() const { return WorldRectOf(Owner()); }  // upright, around its corners

    bool IgnoresLayout() const { return m_IgnoresLayout; }  // a LayoutGroup passes it over

protected:
    void OnCreate() override;
    void OnReset() override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;

private:
    friend Declaration<RectTransform>;
    friend class Canvas;
    friend class Image;

    void Settle() const;
    void Place();
    void TakeMargins(const Edges& margins, bool alongX, bool alongY, Vector2& anchoredPosition);
    Rect AnchorRect() const;
    static Rect NaturalRect(const Object& object);
    void Reshape(Vector2 anchoredPosition);
    void TellOfNewSize();
    static void PlaceChildren(const Object& object, bool onlyNewOnes);

    std::optional<Anchors> m_Anchor;
    std::optional<Vector2> m_Size, m_Pivot;
    std::optional<Edges> m_Margins;  // used up when it is first placed
    bool m_IgnoresLayout = false;
    Vector2 m_AnchorPoint;  // the part of the local position that is owed to the anchor; copies need it

    Vector2 m_Anchored;  // as last written, so that it reads back exactly
    Vector2 m_Span;      // between the anchors
    Rect m_Rect;
    bool m_IsPlaced = false, m_FillsScreen = false;
};
