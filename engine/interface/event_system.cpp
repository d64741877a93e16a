/*
 * Follows each finger from touch to lift and tells objects about presses, clicks and drags. Update
 * drops the gestures that are over, moves the running ones on, and then starts one for each new
 * touch. A gesture chooses its pressed and its dragged object when it begins and holds them
 * separately, so that a drag can take the finger from a button and give it to the list around it.
 * The remembered taps are shared by all gestures and decide whether a new press has to wait.
 */
#include "engine/interface/event_system.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/interface/canvas_walk.h"
#include "engine/interface/layout.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/slider.h"
#include "engine/objects/hooks.h"
#include "engine/physics/physics.h"

COMPONENT(EventSystem, Component, dragThreshold, worldLayers)

namespace {
constexpr float PlainDpi = 160;
constexpr float HastySeconds = 0.4f;
constexpr float DoubleTapInches = 0.25f;  // between its two halves, under a child's finger
constexpr float SwipeInches = 0.15f;      // a finger that went so far in the world has tapped nothing
constexpr float FingerMillimetres = 2;    // how far beside a control a finger may come down

using Hookset = std::array<EHook, 3>;
constexpr Hookset PressHooks{EHook::PointerDown, EHook::PointerUp, EHook::PointerClick};
constexpr Hookset DragHooks{EHook::BeginDrag, EHook::Drag, EHook::EndDrag};

// Climbs from the object to the first one that takes at least one of the hooks; null if there is
// none, or if it starts with null.
Object* TakerOf(const Hookset& hooks, Object* object) {
    const auto takes = [&object](EHook hook) { return Hooks::Takes(*object, hook); };
    while (object && std::ranges::none_of(hooks, takes)) object = object->Parent();
    return object;
}

ScrollView* EnabledScrollView(const Object* object) {
    ScrollView* scroll = object ? object->Get<ScrollView>() : nullptr;
    return scroll && scroll->IsEnabled() ? scroll : nullptr;
}

// Colliders that nobody listens to hide nothing.
Object* ListenerInWorld(Vector2 screenPoint) {
    const Camera* camera = Camera::Main();
    if (!camera) return nullptr;
    const LayerMask layers = EventSystem::Instance() ? EventSystem::Instance()->worldLayers : LayerMask::All();
    for (const Collider* collider : Physics::AllAt(camera->ScreenToWorld(screenPoint), layers)) {
        Object* object = &collider->Owner();
        if (object->GetInParents<Canvas>()) continue;  // a touch area
        if (TakerOf(PressHooks, object) || TakerOf(DragHooks, object)) return object;
    }
    return nullptr;
}

// What a finger meets: the foremost rectangle that blocks touches, else a listener in the world.
struct Target {
    CanvasWalk::Hit hit;
    Object *touched, *pressed, *dragged;  // the last two get the hooks

    explicit Target(Vector2 finger) : hit(CanvasWalk::Foremost(finger)) {
        touched = hit.object ? hit.object : ListenerInWorld(finger);
        pressed = TakerOf(PressHooks, touched);
        dragged = TakerOf(DragHooks, touched);
    }
};

// Tries eight directions on three rings, the nearest ring first, and the first usable control
// wins. At 10 pixels per millimetre the rings lie 6.6, 13.4 and 20 pixels away.
std::optional<Vector2> PlaceOfControlBeside(Vector2 finger) {
    static constexpr float Slant = 0.7071f;
    static constexpr Vector2 Directions[] = {{1, 0},  {Slant, Slant},   {0, 1},  {-Slant, Slant},
                                             {-1, 0}, {-Slant, -Slant}, {0, -1}, {Slant, -Slant}};
    for (const float share : {0.33f, 0.67f, 1.f}) {
        for (const Vector2 direction : Directions) {
            const Vector2 place = finger + direction * (share * FingerMillimetres * Screen::PixelsPerMillimetre());
            const Object* taker = TakerOf(PressHooks, EventSystem::RectangleAt(place));
            const Control* control = taker ? taker->Get<Control>() : nullptr;
            if (control && control->IsUsable()) return place;
        }
    }
    return {};
}

bool DoesWorldWant(Vector2 finger) {
    const auto reader = Object::FindFirst<WorldTouchReader>();
    return reader && reader->WantsTouchAt(finger);
}

// A finger that meets nothing to press means the nearest control, if one is near.
Target TargetOf(Vector2 finger) {
    const Target own(finger);
    const auto place = own.pressed ? std::nullopt : PlaceOfControlBeside(finger);
    // With no rectangle under the finger, something to drag in the world or a reader that wants
    // the touch comes before a control nearby. A rectangle that takes no press gives way to the
    // control.
    if (!place || (!own.hit.object && (own.dragged || DoesWorldWant(finger)))) return own;
    Target control(*place);
    if (own.dragged && !control.pressed->IsInside(*own.dragged)) control.dragged = own.dragged;  // a list beside the control
    return control;
}

// The taps of the last moment. A child taps twice, or hammers: what a tap has brought to its place, or uncovered there, answers
// only after a pause, since nobody has seen it yet. The same control and those beside it answer at once, and so does the world
// to taps on the world.
class RecentTaps {
public:
    // Judges a new touch and, unless it is hasty or meets a mere blocker, remembers it. Say a tap
    // on button A puts button B in its place: a second tap 0.2 s later finds B where A was
    // remembered, so it is hasty. The entry keeps A, and its wait starts afresh when this finger
    // lifts.
    bool IsHasty(int finger, Vector2 place, const Target& target) {
        Tap* before = Near(place);
        // Done before the verdict, so that a refused tap prolongs the wait as well.
        if (before) before->Hold(finger);
        const bool isSame = before && target.pressed && target.pressed == before->pressed;
        if (before && !isSame && before->HasPlaceChanged()) return true;
        if (target.hit.object && !target.pressed) return false;  // a blocker swallows it
        if (!before) before = &m_Taps.emplace_back();
        *before = {finger, place, !!target.hit.object, target.pressed};
        return false;
    }

    // A touch that does nothing prolongs the wait, too.
    void Hold(int finger, Vector2 place) {
        if (Tap* tap = Near(place)) tap->Hold(finger);
    }
    // Starts the countdown for the taps that this finger still holds; those already counting down
    // keep their end.
    void Release(int finger) {
        for (Tap& tap : m_Taps) {
            if (tap.IsHeldBy(finger)) tap.end = Time::RealUnits() + Time::ToUnits(HastySeconds);
        }
    }
    // Without a remembered control no tap counts as the same, and HasPlaceChanged is true for taps
    // on the interface. So even the same button has to wait.
    void ForgetWhatTheyMet() {
        for (Tap& tap : m_Taps) tap.pressed = nullptr;
    }
    void Forget(int finger) {
        std::erase_if(m_Taps, [finger](const Tap& tap) { return tap.IsHeldBy(finger); });
    }

private:
    struct Tap {
        int finger = 0;  // the last one there
        Vector2 place;
        bool isOnInterface = false;
        Ref<const Object> pressed;  // by the first tap, before anything could change
        int64_t end = Open;         // of the wait

        static constexpr int64_t Open = INT64_MAX;  // while a finger is down
        void Hold(int newFinger) { finger = newFinger, end = Open; }
        // A finger's id alone isn't enough: once the wait is running, a later finger with the same
        // id must not pass for the holder.
        bool IsHeldBy(int oneFinger) const { return finger == oneFinger && end == Open; }
        bool HasPlaceChanged() const {
            // Looks at the remembered place, not at that of the new finger. A tap in the world
            // counts as changed only when a rectangle lies over it now.
            const Target now = TargetOf(place);
            return isOnInterface ? !now.hit.object || !pressed || now.pressed != pressed : !!now.hit.object;
        }
    };

    Tap* Near(Vector2 place) {
        // Entries run out here, on lookup. One that is still held has the largest possible end and
        // stays.
        std::erase_if(m_Taps, [](const Tap& tap) { return tap.end < Time::RealUnits(); });
        // 40 pixels at 160 dpi or less, 80 at 320.
        const float reach = DoubleTapInches * std::max(PlainDpi, Screen::Dpi());
        const auto found = std::ranges::find_if(m_Taps, [&](const Tap& tap) { return Distance(tap.place, place) <= reach; });
        return found == m_Taps.end() ? nullptr : &*found;
    }

    std::vector<Tap> m_Taps;
};
PerRun<RecentTaps> recentTaps;

// One finger, from coming down to being lifted.
class Gesture {
public:
    explicit Gesture(const Touch& touch) : m_Event{touch.id, touch.position, touch.position} {}

    int Finger() const { return m_Event.finger; }
    bool IsOver() const { return m_IsOver; }
    bool BeganOnInterface() const { return m_BeganOnInterface; }
    bool IsHasty() const { return m_IsHasty; }

    void Begin() {
        // A finger that comes down while locked gets no objects, so it stays without effect until
        // it is lifted, even if the lock ends earlier.
        if (EventSystem::IsLocked()) {
            m_BeganOnInterface = EventSystem::RectangleAt(m_Event.position);
            return recentTaps->Hold(Finger(), m_Event.position);
        }
        const Target target = TargetOf(m_Event.position);
        m_BeganOnInterface = target.hit.object;
        m_Event.touched = target.touched;
        m_Event.camera = target.hit.canvas ? target.hit.canvas->GetCamera() : Camera::Main();
        m_Dragged = target.dragged;
        // Has to come before PointerDown is told, whose handlers may already change what lies
        // under the finger. A hasty finger loses its press but keeps its drag.
        m_IsHasty = recentTaps->IsHasty(Finger(), m_Event.position, target);
        if (!m_IsHasty) m_Pressed = target.pressed;
        if (ScrollView* scroll = EnabledScrollView(m_Dragged)) {
            if (scroll->IsGliding()) m_Pressed = nullptr;  // who stops a list doesn't mean the row that happens to pass
            scroll->Stop();
        }
        Tell(m_Pressed, EHook::PointerDown);
    }

    void Follow(const Touch& touch) {
        // The exchange stores the new position and yields the old one, so delta is the way since
        // the last update.
        m_Event.delta = touch.position - std::exchange(m_Event.position, touch.position);
        // Both objects are let go here, so the rest of this gesture tells nobody anything.
        if (EventSystem::IsLocked()) LetGo(false);
        if (m_Dragged && m_Event.delta != Vector2()) Drag();
        // Comes after Drag, because a swipe that has become a drag no longer counts as one in the
        // world. The press ends early and without a click.
        if (HasSwipedWorld()) Tell(std::exchange(m_Pressed, nullptr), EHook::PointerUp);
        if (touch.IsOver()) End(touch.phase == ETouchPhase::Ended);
    }

    void End(bool mayClick) {
        m_IsOver = true;
        // A drag or swipe is no tap, so its entry goes. This must precede Release, after which the
        // finger no longer holds it. A hasty finger only holds the entry of an earlier tap, which
        // stays.
        if ((m_Event.isDragging || HasSwipedWorld()) && !m_IsHasty) recentTaps->Forget(Finger());
        recentTaps->Release(Finger());
        LetGo(mayClick);
    }

private:
    float Way() const { return Distance(m_Event.position, m_Event.pressPosition); }
    bool HasSwipedWorld() const {
        return !m_BeganOnInterface && !m_Event.isDragging && Way() > SwipeInches * std::max(PlainDpi, Screen::Dpi());
    }

    void Drag() {
        if (!m_Event.isDragging) {
            if (Way() <= Threshold()) return;
            // May change m_Dragged, so it has to run before the comparison with m_Pressed and
            // before BeginDrag is told.
            HandToListThatScrollsThisWay();
            m_Event.isDragging = true;
            // An object that takes both keeps its press during the drag and gets PointerUp when
            // the finger is let go, but no click.
            if (m_Pressed != m_Dragged) Tell(std::exchange(m_Pressed, nullptr), EHook::PointerUp);  // a button gives way
            Tell(m_Dragged, EHook::BeginDrag);
        }
        Tell(m_Dragged, EHook::Drag);
    }

    void LetGo(bool mayClick) {
        // Emptied before any hook is told, so nothing that a handler sets off can tell these
        // objects the same again.
        const Ref<Object> pressed = std::exchange(m_Pressed, nullptr), dragged = std::exchange(m_Dragged, nullptr);
        // The finger must still be over what it pressed, or close enough for TargetOf to choose
        // it. This is settled before PointerUp, whose handlers may change the screen.
        const bool isClick = mayClick && !m_Event.isDragging && pressed && pressed == TargetOf(m_Event.position).pressed;
        Tell(pressed, EHook::PointerUp);
        if (isClick) Tell(pressed, EHook::PointerClick);
        if (m_Event.isDragging) Tell(dragged, EHook::EndDrag);
    }

    // The default of 10 stays 10 pixels at 120 dpi and becomes 20 at 320. A slider follows from
    // the first movement.
    float Threshold() const {
        if (m_Dragged->Get<Slider>()) return 0;
        const float plain = EventSystem::Instance() ? EventSystem::Instance()->dragThreshold : EventSystem::DefaultDragThreshold;
        return plain * std::max(1.f, Screen::Dpi() / PlainDpi);
    }

    // Goes outwards from one enabled scroll view to the next and takes the first that scrolls the
    // way the finger went: in a sideways list within an upright one, a finger moving up drags the
    // outer. If none fits, or something else takes drags in between, m_Dragged stays as it was.
    void HandToListThatScrollsThisWay() {
        for (Object* object = m_Dragged; const ScrollView* scroll = EnabledScrollView(object);) {
            if (scroll->ScrollsAlong(m_Event.position - m_Event.pressPosition)) {
                m_Dragged = object;
                return;
            }
            object = TakerOf(DragHooks, object->Parent());
        }
    }

    void Tell(Object* object, EHook hook) const {
        if (object) Hooks::Pointer(*object, hook, m_Event);
    }

    PointerEvent m_Event;
    Ref<Object> m_Pressed, m_Dragged;
    bool m_BeganOnInterface = false, m_IsHasty = false, m_IsOver = false;
};

struct State {
    std::vector<Gesture> gestures;
    int64_t updatedFrame = -1;
};
PerRun<State> state;

const Touch* TouchOf(int finger) {
    const auto touches = Input::Touches();
    const auto found = std::ranges::find(touches, finger, &Touch::id);
    return found == touches.end() ? nullptr : &*found;
}

const Gesture* GestureOf(int finger) {
    const auto found = std::ranges::find(state->gestures, finger, &Gesture::Finger);
    return found == state->gestures.end() ? nullptr : &*found;
}

void TurnWheel() {
    // The nearest enabled scroll view at or above the foremost rectangle gets the wheel; without
    // one the turn is lost.
    for (Object* object = EventSystem::RectangleAt(Input::PointerPosition()); object; object = object->Parent()) {
        if (ScrollView* scroll = EnabledScrollView(object)) return scroll->TurnWheel(Input::Wheel());
    }
}
}  // namespace

bool EventSystem::IsLocked() { return Instance() && !Instance()->IsEnabled(); }

bool EventSystem::BeganOnInterface(int finger) {
    const Touch* touch = TouchOf(finger);
    // Until Update has run in this frame, a new touch has no gesture yet, and one with the same id
    // may be left from an earlier touch. So the canvases are asked directly.
    const bool isUnseen = touch && touch->phase == ETouchPhase::Began && state->updatedFrame != Time::FrameCount();
    if (isUnseen) return RectangleAt(touch->position);  // asked in a physics step
    const Gesture* gesture = GestureOf(finger);
    return gesture && gesture->BeganOnInterface();
}

bool EventSystem::IsHasty(int finger) {
    const Gesture* gesture = GestureOf(finger);
    return gesture && gesture->IsHasty();
}

void EventSystem::TurnPage() { recentTaps->ForgetWhatTheyMet(); }

Object* EventSystem::RectangleAt(Vector2 screenPoint) { return CanvasWalk::Foremost(screenPoint).object; }

Object* EventSystem::PressedAt(Vector2 screenPoint) { return TargetOf(screenPoint).pressed; }

void EventSystem::Update() {
    auto& gestures = state->gestures;
    state->updatedFrame = Time::FrameCount();
    // Finished gestures stay until the next update, so that BeganOnInterface and IsHasty still
    // answer in the frame in which a finger lifts.
    std::erase_if(gestures, [](const Gesture& gesture) { return gesture.IsOver(); });
    if (gestures.empty() && Input::Touches().empty() && Input::Wheel() == 0) return;
    Layout::Update();

    for (Gesture& gesture : gestures) {
        const Touch* touch = TouchOf(gesture.Finger());
        // If the touch is gone, or its id already belongs to a new one, the old finger was lost
        // and its gesture ends without a click.
        if (touch && touch->phase != ETouchPhase::Began) {
            gesture.Follow(*touch);
        } else {
            gesture.End(false);
        }
    }
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase != ETouchPhase::Began) continue;
        // The gesture ended just above may have the same id and would be found first by GestureOf.
        std::erase_if(gestures, [&touch](const Gesture& gesture) { return gesture.Finger() == touch.id; });
        gestures.emplace_back(touch).Begin();
    }
    if (Input::Wheel() != 0 && !IsLocked()) TurnWheel();
}
