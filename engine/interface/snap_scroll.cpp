/*
 * Brings the content to rest with one panel centred. Taps, the wheel, drags and letting go just
 * choose m_Target through GoToPanel; the base class calls Glide in late frames without a finger,
 * and that covers the way. PlaceFor turns a panel into the content position that centres it, and
 * Limits and NearestPanel are built on it, so the panels must be laid out before they are asked.
 */
#include "engine/interface/snap_scroll.h"

#include "engine/drawing/bounds.h"
#include "engine/interface/layout.h"

COMPONENT(SnapScroll, ScrollView, startPanel, onTargetChanged, SetUp, GoToPanel)

namespace {
constexpr float Approach = 0.14f;   // the share of the way to the target, each frame
constexpr float Arrived = 0.1f;     // units
constexpr float ThrowShare = 0.5f;  // of the way that a free glide would go: a picker must not run away
}  // namespace

void SnapScroll::OnStart() {
    if (!m_IsSetUp) SetUp();
}

void SnapScroll::OnDrag(const PointerEvent& event) {
    ScrollView::OnDrag(event);
    if (IsDragged() && content) GoToPanel(NearestPanel(Place()));
}

void SnapScroll::OnPointerClick(const PointerEvent& event) {
    if (!content) return;
    // The way that would bring the tapped point to the middle: a tap 150 to the right asks for a
    // place 150 further left.
    const Vector2 way = View().Center() - event.PositionIn(*content->Owner().Parent());
    GoToPanel(NearestPanel(Place() + way));
}

int SnapScroll::PanelCount() const { return content ? static_cast<int>(content->Owner().Children().size()) : 0; }

Object& SnapScroll::AddToFront(const Object& panelTemplate) {
    Object& panel = Instantiate(panelTemplate, {content ? &content->Owner() : nullptr});
    panel.SetSiblingIndex(0);
    panel.SetActive(true);
    return panel;
}

void SnapScroll::SetUp() {
    // Without panels it stays not set up, and a later call can still do the jump.
    if (PanelCount() == 0) return;
    m_IsSetUp = true;
    Layout::Update();
    Stop();
    MoveTo(PlaceFor(startPanel));
    GoToPanel(startPanel);
}

void SnapScroll::GoToPanel(int panel) {
    const int target = Clamp(panel, 0, std::max(PanelCount() - 1, 0));
    // The new target is stored before the event, so a handler that asks TargetPanel() gets it.
    if (std::exchange(m_Target, target) != target) onTargetChanged.Raise(target);
}

void SnapScroll::TurnWheel(float notches) { GoToPanel(notches > 0 ? m_Target - 1 : m_Target + 1); }

Rect SnapScroll::Limits() const {
    const Vector2 first = PlaceFor(0), last = PlaceFor(PanelCount() - 1);
    // Including orders the corners: in a row the last panel's place is the lower one.
    return Including({first, first}, last);
}

void SnapScroll::Glide() {
    const Vector2 target = PlaceFor(m_Target), before = Place();
    MoveTo(Lerp(before, target, Approach));
    m_Velocity = Place() - before;
    // The step was 0.14 of the distance, so this holds once less than 0.1 units were left before
    // it.
    if (m_Velocity.Length() < Arrived * Approach) MoveTo(target);
}

void SnapScroll::OnLetGo() { GoToPanel(NearestPanel(Place() + GlideLeft() * ThrowShare)); }

Vector2 SnapScroll::PlaceFor(int panel) const {
    if (PanelCount() == 0) return Place();
    Object& object = *content->Owner().Children()[Clamp(panel, 0, PanelCount() - 1)];
    // The panel's middle in the content's space, which the content's scale then brings into the
    // view's.
    const Vector2 middle = RectTransform::Of(object).LocalRect().Center() + object.LocalPosition().XY();
    const Vector2 place = View().Center() - middle * content->Owner().LocalScale().XY();
    return {horizontal ? place.x : Place().x, vertical ? place.y : Place().y};
}

int SnapScroll::NearestPanel(Vector2 place) const {
    int nearest = 0;
    for (int panel = 1; panel < PanelCount(); ++panel) {
        // At equal distance the earlier panel stays.
        if (Distance(PlaceFor(panel), place) < Distance(PlaceFor(nearest), place)) nearest = panel;
    }
    return nearest;
}
