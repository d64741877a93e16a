/*
 * Moves the content's local position by finger, wheel, glide or a set share of the way. Limits()
 * gives the range, and MoveTo() makes the change on the scrolling axes alone. Dragging gathers
 * m_Pulled, which OnLateFrame blends into m_Velocity; once the finger is gone, Glide() spends that
 * speed and brings the content back inside. A set position is kept as a wish and applied again
 * when layout changes the limits.
 */
#include "engine/interface/scroll_view.h"

#include "engine/interface/layout.h"

COMPONENT(ScrollView, Widget, content, horizontal, vertical, softEnds, onScrolled, SetHorizontalPosition, SetVerticalPosition)

namespace {
// A frame is always 1/60 s, and lists move in a paused game too.
constexpr float KeptSpeed = 0.967f;      // from frame to frame
constexpr float KeptSpeedBeyond = 0.6f;  // beyond an end
constexpr float SpringBack = 0.18f;      // the share of the way to the end, each frame
constexpr float Resistance = 0.55f;      // how much of a pull beyond an end arrives, at first
constexpr float NewSpeedWeight = 0.4f;   // of the finger's last movement
constexpr float RestingSpeed = 0.15f;    // units a frame
constexpr float GlidingSpeed = 4;        // above it a touch only stops the list
constexpr float WheelNotch = 120;        // units

float& Along(Vector2& vector, int axis) { return axis == 0 ? vector.x : vector.y; }
float Along(const Vector2& vector, int axis) { return axis == 0 ? vector.x : vector.y; }

Vector2 Within(Vector2 place, const Rect& limits) {
    return {Clamp(place.x, limits.min.x, limits.max.x), Clamp(place.y, limits.min.y, limits.max.y)};
}
}  // namespace

void ScrollView::OnLateFrame() {
    if (!content) return;
    if (HasWish()) {
        Layout::Update();
        Arrange();
        // A wish from frame 10 is still renewed in the late frame of 11 and then dropped.
        if (Time::FrameCount() > m_WantedFrame) m_Wanted = {};
    }
    if (m_IsDragged) {
        // Emptying m_Pulled lets a resting finger wear the speed down: 10 becomes 6, then 3.6, so
        // a pause before letting go ends the throw.
        m_Velocity = Lerp(m_Velocity, std::exchange(m_Pulled, {}), NewSpeedWeight);
    } else {
        Glide();
    }
    if (content && std::exchange(m_LastPlace, Place()) != Place()) onScrolled.Raise();
}

void ScrollView::OnDisable() {
    // Off, it gets no OnEndDrag, and a drag left open would make OnBeginDrag refuse the next one.
    m_IsDragged = false;
    Stop();
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
    if (m_IsDragged || !content) return;
    m_IsDragged = true;
    m_Finger = event.finger;
    m_Wanted = {};
    m_Pulled = m_Velocity = {};
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!m_IsDragged || event.finger != m_Finger || !content || !content->Owner().Parent()) return;
    const Object& view = *content->Owner().Parent();
    const Vector2 pull = event.PositionIn(view) - view.ToLocal(event.ToWorld(event.position - event.delta)).XY();
    const Rect limits = Limits();
    const Vector2 before = Place(), beyond = before - Within(before, limits);
    Vector2 place = before + pull;
    const Vector2 inside = Within(place, limits);
    for (const int axis : {0, 1}) {
        // What is already beyond the end stays as it is, and only the new part is damped. In a
        // view 400 high, pulled 100 beyond, slack is 0.75, so 20 more arrive as 20 * 0.55 *
        // 0.5625, about 6.2.
        const float over = Along(beyond, axis), slack = 1 - Clamp01(DivideOrZero(std::abs(over), Along(View().Size(), axis)));
        const float further = Along(place, axis) - Along(inside, axis) - over;
        if (Along(place, axis) == Along(inside, axis)) continue;
        Along(place, axis) = Along(inside, axis) + (softEnds ? over + further * Resistance * slack * slack : 0);
    }
    MoveTo(place);
    // Adds up, since several drags can fall in one frame, and counts what the content really
    // moved, so a fixed axis gains no speed.
    m_Pulled += Place() - before;
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
    if (!m_IsDragged || event.finger != m_Finger) return;
    m_IsDragged = false;
    if (content) OnLetGo();
}

void ScrollView::OnResized() {
    if (HasWish()) AskForLayout();
}

void ScrollView::Arrange() {
    if (content && HasWish() && Limits() != m_WantedLimits) GoToWanted();
}

bool ScrollView::IsGliding() const { return !m_IsDragged && m_Velocity.Length() > GlidingSpeed; }

void ScrollView::TurnWheel(float notches) {
    if (!content || m_IsDragged) return;
    m_Wanted = {};
    Stop();
    // Clamped even with soft ends. Where both axes scroll, the wheel turns the vertical one.
    MoveTo(Within(Place() + (vertical ? Vector2{0, -notches} : Vector2{notches, 0}) * WheelNotch, Limits()));
}

bool ScrollView::ScrollsAlong(Vector2 movement) const {
    return std::abs(movement.x) > std::abs(movement.y) ? horizontal : vertical;
}

Rect ScrollView::Limits() const {
    const Rect view = View(), rect = content->LocalRect();
    const Vector2 scale = content->Owner().LocalScale().XY();
    // The lowest place puts the upper edges of content and view together, the highest the lower
    // edges. A view from -400 to 0 and a column from -1000 to 0 give 0 to 600, where 0 shows the
    // top.
    Rect limits{view.max - rect.max * scale, view.min - rect.min * scale};
    for (const int axis : {0, 1}) {
        float &low = Along(limits.min, axis), &high = Along(limits.max, axis);
        // Content smaller than the view crosses the limits; they fall together on the pivot's
        // side. A column 100 high in that view has 0 and -300, and pivot 1 picks 0.
        if (low > high) low = high = LerpUnclamped(high, low, Along(content->Pivot(), axis));
    }
    return limits;
}

void ScrollView::Glide() {
    const Vector2 free = Place() + m_Velocity, inside = Within(free, Limits());
    const float keptSpeedBeyond = softEnds ? KeptSpeedBeyond : 0;
    Vector2 place = free;
    for (const int axis : {0, 1}) {
        const float over = Along(free, axis) - Along(inside, axis);
        float& speed = Along(m_Velocity, axis);
        speed *= over == 0 ? KeptSpeed : keptSpeedBeyond;
        if (std::abs(speed) < RestingSpeed) speed = 0;
        const bool isBack = !softEnds || std::abs(over) < RestingSpeed;
        // An overshoot of 10 shrinks to 8.2, then on until it is under RestingSpeed and lands
        // exactly on the end.
        Along(place, axis) = Along(inside, axis) + (isBack ? 0 : over * (1 - SpringBack));
    }
    MoveTo(place);
}

Rect ScrollView::View() const {
    Object* view = content->Owner().Parent();
    return view ? RectTransform::Of(*view).LocalRect() : Rect{};
}

Vector2 ScrollView::Place() const {
    content->LocalRect();  // places it, where it has never been active
    return content->Owner().LocalPosition().XY();
}

void ScrollView::MoveTo(Vector2 place) {
    const Vector2 before = Place(), after{horizontal ? place.x : before.x, vertical ? place.y : before.y};
    if (after != before) content->Owner().SetLocalPositionXY(after);
}

// The sum of a speed that keeps 0.967 of itself each frame: 10 units a frame still go about 303.
Vector2 ScrollView::GlideLeft() const { return m_Velocity / (1 - KeptSpeed); }

Vector2 ScrollView::Position() const {
    if (!content) return {0, 1};
    const Rect limits = Limits();
    const Vector2 way = limits.max - Place();
    return {DivideOrZero(way.x, limits.Width()), limits.Height() == 0 ? 1 : way.y / limits.Height()};
}

void ScrollView::Want(int axis, float share) {
    if (!content || std::isnan(share)) return;
    m_Wanted[axis] = share;
    m_WantedFrame = Time::FrameCount();
    Stop();
    GoToWanted();
    AskForLayout();
}

void ScrollView::GoToWanted() {
    // Noted before moving, so that Arrange acts only when the limits have changed since.
    m_WantedLimits = Limits();
    Vector2 place = Place();
    for (const int axis : {0, 1}) {
        if (!m_Wanted[axis]) continue;
        // Share 0 is the highest place: with limits 0 to 600, a share of 0.25 gives 450.
        Along(place, axis) = Lerp(Along(m_WantedLimits.max, axis), Along(m_WantedLimits.min, axis), *m_Wanted[axis]);
    }
    MoveTo(place);
}
