/*
 * Works the interface as a finger would. Objects are turned into screen pixels, lists are pulled
 * until the object lies in their view, and the strokes go through Press, Move and Lift of the
 * player. Frames run during a stroke, so an object can be destroyed halfway; that is why Ref
 * handles are tested again afterwards. Tap, Drag and Type bring their target into view first,
 * while Scroll starts at the list as it lies.
 */
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/interface/canvas.h"
#include "engine/interface/event_system.h"
#include "engine/interface/input_field.h"
#include "engine/interface/layout.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/slider.h"
#include "engine/physics/collider.h"
#include "tests/driver/player.h"

namespace {
constexpr int DragFrames = 8, RestFrames = 15;  // a finger that has rested throws nothing
constexpr int MostPulls = 500;
constexpr float PullShare = 0.45f;  // of the view, from its middle

Vector2 PixelAt(const Object& object, Vector3 worldPoint) {
    if (const Canvas* canvas = object.GetInParents<Canvas>()) return canvas->WorldToScreen(worldPoint);
    if (!Camera::Main()) throw std::runtime_error(Join("no camera shows ", object.Path()));
    return Camera::Main()->WorldToScreen(worldPoint);
}

Rect PixelsOf(RectTransform& rectangle) {
    const Rect world = rectangle.WorldRect();
    return {PixelAt(rectangle.Owner(), world.min), PixelAt(rectangle.Owner(), world.max)};
}

// Starts at the parent, so a list is never inside itself, and asks for the content, so that parts
// beside it, such as a scrollbar, don't count as scrolled by it. Null ends the recursion of
// BringIntoView.
const ScrollView* ListAround(const Object& object) {
    for (const Object* above = object.Parent(); above; above = above->Parent()) {
        const ScrollView* list = above->Get<ScrollView>();
        if (list && list->IsEnabled() && list->content && object.IsInside(list->content->Owner())) return list;
    }
    return nullptr;
}

void Pull(Player& player, Vector2 from, Vector2 to) {
    player.Press(from);
    player.Move(to, 0, DragFrames);
    player.Frames(RestFrames);
    player.Lift();
}

// Outer lists first, since they hide the inner ones.
void BringIntoView(Player& player, Ref<Object> object) {
    const Ref<const ScrollView> list = ListAround(*object);
    if (!list) return;
    BringIntoView(player, &list->Owner());
    for (int pulls = 0; pulls < MostPulls && object && list; ++pulls) {
        const Rect view = PixelsOf(RectTransform::Of(*list->content->Owner().Parent()));
        const Vector2 before = player.PixelOf(*object), way = view.Center() - before, most = view.Size() * PullShare;
        // In a view of 400 by 800 pixels one pull is at most 180 by 360. An object 1000 from the
        // middle of a vertical list is pulled by 360 twice, if the list follows the finger; the
        // 280 that remain are within half the height, so it stops.
        const Vector2 pull{list->horizontal ? Clamp(way.x, -most.x, most.x) : 0,
                           list->vertical ? Clamp(way.y, -most.y, most.y) : 0};
        if (view.Contains(before) || pull.Length() < most.Length() / 10) return;
        Pull(player, view.Center(), view.Center() + pull);
        if (object && player.PixelOf(*object) == before) return;  // something is in the way
    }
}
}  // namespace

Vector2 Player::PixelOf(const Object& object) const {
    Layout::Update();
    const Collider* collider = object.Get<Collider>();
    if (collider && !object.GetInParents<Canvas>()) return PixelAt(object, collider->Bounds().Center());
    return PixelAt(object, object.ToWorld(RectTransform::LocalRectOf(object).Center()));
}

bool Player::CanTouch(const Object& object) const {
    if (!object.IsActiveInTree() || EventSystem::IsLocked()) return false;
    const Vector2 pixel = PixelOf(object);
    if (!Rect{{}, Screen::Size()}.Contains(pixel)) return false;
    const Object* touched = EventSystem::RectangleAt(pixel);
    if (!object.GetInParents<Canvas>()) return !touched;
    const Control* control = object.GetInParents<Control>();
    // A part of a control, such as its label, counts as reached if the touch lands anywhere in
    // that control.
    return touched && (control ? touched->IsInside(control->Owner()) && control->IsUsable() : touched->IsInside(object));
}

bool Player::Tap(Object& object) {
    if (!object.IsActiveInTree()) throw std::runtime_error(Join(object.Path(), " is not shown"));
    const Ref<Object> target = &object;
    BringIntoView(*this, target);
    if (!target) return false;
    // Asked before the tap, which may destroy the target. The tap is made even if something covers
    // it, since a finger would hit that something instead.
    const bool arrives = CanTouch(*target);
    if (const Vector2 pixel = PixelOf(*target); Rect{{}, Screen::Size()}.Contains(pixel)) TapAt(pixel);
    return arrives;
}

void Player::Drag(std::string_view slider, float share) {
    ScrollTo(slider);
    const Slider& found = Find<Slider>(slider);
    // Begins where the handle stands now; both places are worked out before the finger goes down.
    Pull(*this, PixelAt(found.Owner(), found.WorldPointAt(found.Share())), PixelAt(found.Owner(), found.WorldPointAt(share)));
}

void Player::Scroll(std::string_view list, Vector2 pixels) {
    const Vector2 middle = PixelOf(list);
    Pull(*this, middle, middle + pixels);
}

void Player::ScrollTo(std::string_view name) { BringIntoView(*this, &Find(name)); }

void Player::Type(std::string_view field, std::string_view text) {
    const Ref<InputField> found = &Find<InputField>(field);
    Tap(found->Owner());
    if (found && found->HasFocus()) TypeText(text);
}
