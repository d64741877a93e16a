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

using Hookset = std::array<EHook, 3>;
constexpr Hookset PressHooks{EHook::PointerDown, EHook::PointerUp, EHook::PointerClick};
constexpr Hookset DragHooks{EHook::BeginDrag, EHook::Drag, EHook::EndDrag};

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

// One finger, from coming down to being lifted.
class Gesture {
public:
    explicit Gesture(const Touch& touch) : m_Event{touch.id, touch.position, touch.position} {}

    int Finger() const { return m_Event.finger; }
    bool IsOver() const { return m_IsOver; }
    bool BeganOnInterface() const { return m_BeganOnInterface; }

    void Begin() {
        const CanvasWalk::Hit hit = CanvasWalk::Foremost(m_Event.position);
        m_BeganOnInterface = hit.object;
        if (EventSystem::IsLocked()) return;
        m_Event.touched = hit.object ? hit.object : ListenerInWorld(m_Event.position);
        m_Event.camera = hit.canvas ? hit.canvas->GetCamera() : Camera::Main();
        m_Pressed = TakerOf(PressHooks, m_Event.touched);
        m_Dragged = TakerOf(DragHooks, m_Event.touched);
        if (ScrollView* scroll = EnabledScrollView(m_Dragged)) {
            if (scroll->IsGliding()) m_Pressed = nullptr;  // who stops a list doesn't mean the row that happens to pass
            scroll->Stop();
        }
        Tell(m_Pressed, EHook::PointerDown);
    }

    void Follow(const Touch& touch) {
        m_Event.delta = touch.position - std::exchange(m_Event.position, touch.position);
        if (EventSystem::IsLocked()) LetGo(false);
        if (m_Dragged && m_Event.delta != Vector2()) Drag();
        if (touch.IsOver()) End(touch.phase == ETouchPhase::Ended);
    }

    void End(bool mayClick) {
        m_IsOver = true;
        LetGo(mayClick);
    }

private:
    void Drag() {
        if (!m_Event.isDragging) {
            if (Distance(m_Event.position, m_Event.pressPosition) <= Threshold()) return;
            HandToListThatScrollsThisWay();
            m_Event.isDragging = true;
            if (m_Pressed != m_Dragged) Tell(std::exchange(m_Pressed, nullptr), EHook::PointerUp);  // a button gives way
            Tell(m_Dragged, EHook::BeginDrag);
        }
        Tell(m_Dragged, EHook::Drag);
    }

    void LetGo(bool mayClick) {
        const Ref<Object> pressed = std::exchange(m_Pressed, nullptr), dragged = std::exchange(m_Dragged, nullptr);
        const bool isClick = mayClick && !m_Event.isDragging && pressed && pressed == TakerOf(PressHooks, UnderFinger());
        Tell(pressed, EHook::PointerUp);
        if (isClick) Tell(pressed, EHook::PointerClick);
        if (m_Event.isDragging) Tell(dragged, EHook::EndDrag);
    }

    float Threshold() const {
        if (m_Dragged->Get<Slider>()) return 0;
        const float plain = EventSystem::Instance() ? EventSystem::Instance()->dragThreshold : EventSystem::DefaultDragThreshold;
        return plain * std::max(1.f, Screen::Dpi() / PlainDpi);
    }

    void HandToListThatScrollsThisWay() {
        for (Object* object = m_Dragged; const ScrollView* scroll = EnabledScrollView(object);) {
            if (scroll->ScrollsAlong(m_Event.position - m_Event.pressPosition)) {
                m_Dragged = object;
                return;
            }
            object = TakerOf(DragHooks, object->Parent());
        }
    }

    Object* UnderFinger() const {
        Object* rectangle = EventSystem::RectangleAt(m_Event.position);
        return rectangle || m_BeganOnInterface ? rectangle : ListenerInWorld(m_Event.position);
    }

    void Tell(Object* object, EHook hook) const {
        if (object) Hooks::Pointer(*object, hook, m_Event);
    }

    PointerEvent m_Event;
    Ref<Object> m_Pressed, m_Dragged;
    bool m_BeganOnInterface = false, m_IsOver = false;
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

void TurnWheel() {
    for (Object* object = EventSystem::RectangleAt(Input::PointerPosition()); object; object = object->Parent()) {
        if (ScrollView* scroll = EnabledScrollView(object)) return scroll->TurnWheel(Input::Wheel());
    }
}
}  // namespace

bool EventSystem::IsLocked() { return Instance() && !Instance()->IsEnabled(); }

bool EventSystem::BeganOnInterface(int finger) {
    const Touch* touch = TouchOf(finger);
    const bool isUnseen = touch && touch->phase == ETouchPhase::Began && state->updatedFrame != Time::FrameCount();
    if (isUnseen) return RectangleAt(touch->position);  // asked in a physics step
    const auto found = std::ranges::find(state->gestures, finger, &Gesture::Finger);
    return found != state->gestures.end() && found->BeganOnInterface();
}

Object* EventSystem::RectangleAt(Vector2 screenPoint) { return CanvasWalk::Foremost(screenPoint).object; }

void EventSystem::Update() {
    auto& gestures = state->gestures;
    state->updatedFrame = Time::FrameCount();
    std::erase_if(gestures, [](const Gesture& gesture) { return gesture.IsOver(); });
    if (gestures.empty() && Input::Touches().empty() && Input::Wheel() == 0) return;
    Layout::Update();

    for (Gesture& gesture : gestures) {
        const Touch* touch = TouchOf(gesture.Finger());
        if (touch && touch->phase != ETouchPhase::Began) {
            gesture.Follow(*touch);
        } else {
            gesture.End(false);
        }
    }
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase != ETouchPhase::Began) continue;
        std::erase_if(gestures, [&touch](const Gesture& gesture) { return gesture.Finger() == touch.id; });
        gestures.emplace_back(touch).Begin();
    }
    if (Input::Wheel() != 0 && !IsLocked()) TurnWheel();
}
