/*
 * Walks the object tree below a canvas, forward to draw it and backward to find what a touch
 * meets. Paint hands an Inherited down by value, with the alpha, the clip and the scrolled object,
 * so what one branch changes never reaches its siblings. Foremost asks the canvases that take
 * touches and keeps the hit on the one in front; Touched goes down the tree last child first, and
 * so finds what was drawn on top.
 */
#include "engine/interface/canvas_walk.h"

#include "engine/drawing/batch.h"
#include "engine/drawing/bounds.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/draw_order.h"
#include "engine/interface/canvas.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/layout_group.h"
#include "engine/interface/scroll_view.h"
#include "engine/objects/fault_guard.h"

namespace {
constexpr float RowOverhang = 200;  // how far the parts of a list's row may reach beyond its rectangle and still be drawn

template <class T>
T* EnabledOn(const Object& object) {
    T* component = object.Get<T>();
    return component && component->IsEnabled() ? component : nullptr;
}

// A canvas inside another is drawn and touched on its own.
bool BelongsToOuterCanvas(const Object& child) { return child.IsActive() && !child.Get<Canvas>(); }

// The clip in the list's own space, with room for what overhangs.
Rect ViewOf(const Object& list, const Rect& clip) {
    const Vector2 center = list.ToLocal(clip.Center()).XY();
    // A difference of two points, so the list's position cancels out and just its turn and scale
    // remain.
    const auto side = [&](Vector2 inWorld) { return list.ToLocal(clip.Center() + inWorld).XY() - center; };
    return Grown(AroundSides(center, side({clip.Width(), 0}), side({0, clip.Height()})), RowOverhang);
}

bool IsOutOfView(const Object& row, const Rect& view) {
    const RectTransform* rectangle = row.Get<RectTransform>();
    if (!rectangle) return false;
    const Rect& rect = rectangle->LocalRect();
    if (rect.Size() == Vector2()) return false;  // a mere holder: its children may be anywhere
    const Vector2 position = row.LocalPosition().XY(), scale = row.LocalScale().XY();
    // The row's rectangle in its parent's space, the same one in which ViewOf gives the clip.
    return !AroundSides(position + rect.Center() * scale, rect.Size() * scale, {}).Overlaps(view);
}

bool LetsTouchesIn(const Canvas& canvas) {
    if (!canvas.IsEnabled() || !canvas.takesTouches || (canvas.GetCamera() && !canvas.GetCamera()->IsEnabled())) return false;
    // Groups above a canvas within another still count, though the walk of the outer canvas stops
    // at it.
    for (const Object* above = canvas.Owner().Parent(); above; above = above->Parent()) {
        const auto* group = EnabledOn<CanvasGroup>(*above);
        if (group && !group->blocksTouches) return false;
    }
    return true;
}
}  // namespace

void CanvasWalk::Paint(Canvas& canvas, Batch& batch) {
    Inherited inherited;
    for (const Object* above = canvas.Owner().Parent(); above; above = above->Parent()) {
        if (const auto* group = EnabledOn<CanvasGroup>(*above)) inherited.alpha *= group->alpha;
    }
    Paint(canvas.Owner(), batch, inherited);
}

void CanvasWalk::Paint(const Object& object, Batch& batch, Inherited inherited) {
    if (const auto* group = EnabledOn<CanvasGroup>(object)) inherited.alpha *= Clamp01(group->alpha);
    // Nothing below can be seen either, since alpha only multiplies down. Touched ignores alpha.
    if (inherited.alpha <= 0) return;
    const auto paintWidgets = [&](void (Widget::*paint)(Batch&, float)) {
        for (Component* component : object.Components()) {
            Widget* widget = As<Widget>(component);
            if (widget && widget->IsEnabled()) FaultGuard::Run(widget, [&] { (widget->*paint)(batch, inherited.alpha); });
        }
    };
    batch.SetPlacement(object.WorldMatrix());
    paintWidgets(&Widget::Paint);
    if (object.Children().empty()) return;

    const auto* mask = EnabledOn<RectMask>(object);
    if (mask) {
        // Comes before PushClip, so the clips stay paired; what the widgets would paint over the
        // children is skipped as well.
        if (!batch.IsVisible(mask->LocalRect())) return;
        inherited.clip = RectTransform::WorldRectOf(object);
        batch.PushClip(mask->LocalRect(), {.lower = mask->lowerCorners});
    }
    if (const ScrollView* scroll = object.Get<ScrollView>(); scroll && scroll->content)
        inherited.scrolled = &scroll->content->Owner();
    PaintChildren(object, batch, inherited);
    // The children have set their own placement, so the object's must be set again.
    batch.SetPlacement(object.WorldMatrix());
    paintWidgets(&Widget::PaintOverChildren);
    if (mask) batch.PopClip();
}

void CanvasWalk::PaintChildren(const Object& object, Batch& batch, const Inherited& inherited) {
    // Only the children of a scroll view's content or of a layout group are tested against the
    // view, and only below a mask; elsewhere none is left out for its place.
    const bool isList = inherited.clip && (&object == inherited.scrolled || object.Get<LayoutGroup>());
    const Rect view = isList ? ViewOf(object, *inherited.clip) : Rect{};
    for (const Object* child : object.Children()) {
        if (!(isList && IsOutOfView(*child, view)) && BelongsToOuterCanvas(*child)) Paint(*child, batch, inherited);
    }
}

CanvasWalk::Hit CanvasWalk::Foremost(Vector2 screenPoint) {
    Hit foremost;
    for (size_t index = 0; index < Canvas::All().size(); ++index) {
        Canvas* canvas = Canvas::All()[index];
        if (!canvas || !LetsTouchesIn(*canvas)) continue;
        // A canvas behind the hit so far needn't be searched. One without a hit never covers those
        // behind it.
        if (foremost.canvas && DrawOrder::IsInFront(*foremost.canvas, *canvas)) continue;
        if (Object* object = Touched(canvas->Owner(), Canvas::ScreenToWorld(canvas->GetCamera(), screenPoint))) {
            foremost = {object, canvas};
        }
    }
    return foremost;
}

Object* CanvasWalk::Touched(Object& object, Vector2 worldPoint) {
    const auto* group = EnabledOn<CanvasGroup>(object);
    const Matrix& matrix = object.WorldMatrix();
    // The determinant of the matrix's 2D part. At 0 the object is flat and the division below
    // impossible.
    const float area = matrix.right.x * matrix.up.y - matrix.right.y * matrix.up.x;
    if ((group && !group->blocksTouches) || area == 0) return nullptr;
    const Vector2 way = worldPoint - matrix.origin.XY();
    // The inverse of the matrix: with right (2, 0), up (0, 2) and origin (10, 0) the world point
    // (14, 6) gives way (4, 6), area 4 and point (2, 3).
    const Vector2 point =
        Vector2{way.x * matrix.up.y - way.y * matrix.up.x, way.y * matrix.right.x - way.x * matrix.right.y} / area;

    const auto* mask = EnabledOn<RectMask>(object);
    // Outside the mask the children are passed over, but the object's own widgets are still asked.
    if (!mask || mask->LocalRect().Contains(point)) {
        for (size_t index = object.Children().size(); index-- > 0;) {
            Object& child = *object.Children()[index];
            if (Object* touched = BelongsToOuterCanvas(child) ? Touched(child, worldPoint) : nullptr) return touched;
        }
    }
    // Asked after the children, which are drawn over them.
    for (Component* component : object.Components()) {
        const Widget* widget = As<Widget>(component);
        if (widget && widget->IsEnabled() && widget->Catches(point)) return &object;
    }
    return nullptr;
}
