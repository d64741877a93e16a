/*
 * Passes engine events to the components of one object. The public calls pick the hook's method in
 * a lambda and hand it to Call, which walks the components, asks Listens whether this one gets the
 * hook now, starts it if that is still due, and runs the method under FaultGuard. Takes asks the
 * same question without calling anything.
 */
#include "engine/objects/hooks.h"

#include "engine/objects/fault_guard.h"
#include "engine/objects/lifecycle.h"

bool Hooks::Listens(const Component& component, EHook hook) {
    if (!(component.Class().hooks & HookBit(hook)) || component.IsDestroyed()) return false;
    // The comparisons here and in Call depend on the order in EHook: the pointer hooks come from
    // PointerDown on, and ParentChanged and ChildrenChanged after them.
    if (hook >= EHook::ParentChanged) return true;
    if (hook == EHook::ContactEnd || hook == EHook::TriggerExit) return true;  // also for what is just being deactivated
    // Pointer hooks need an enabled component, while contacts and triggers reach a disabled one
    // too, if its object is active.
    return hook >= EHook::PointerDown ? component.IsEnabled() : component.Owner().IsActiveInTree();
}

bool Hooks::Takes(const Object& object, EHook hook) {
    return std::ranges::any_of(object.Components(), [hook](const Component* component) { return Listens(*component, hook); });
}

void Hooks::Call(Object& object, EHook hook, auto call) {
    Lifecycle::ForEachComponent(object, [&](Component& component) {
        if (!Listens(component, hook)) return;
        if (hook < EHook::ParentChanged) Lifecycle::StartIfDue(component);
        // Asked again, since OnStart may have disabled or destroyed the component.
        if (Listens(component, hook)) FaultGuard::Run(&component, [&] { call(component); });
    });
}

void Hooks::Contact(Object& object, EHook hook, const ::Contact& contact) {
    Call(object, hook, [&](Component& component) {
        if (hook == EHook::ContactBegin) return component.OnContactBegin(contact);
        component.OnContactEnd(contact);
    });
}

void Hooks::Trigger(Object& object, EHook hook, Collider& other) {
    Call(object, hook, [&](Component& component) {
        switch (hook) {
            case EHook::TriggerEnter: return component.OnTriggerEnter(other);
            case EHook::TriggerStay: return component.OnTriggerStay(other);
            default: return component.OnTriggerExit(other);
        }
    });
}

void Hooks::Pointer(Object& object, EHook hook, const PointerEvent& event) {
    Call(object, hook, [&](Component& component) {
        switch (hook) {
            case EHook::PointerDown: return component.OnPointerDown(event);
            case EHook::PointerUp: return component.OnPointerUp(event);
            case EHook::PointerClick: return component.OnPointerClick(event);
            case EHook::BeginDrag: return component.OnBeginDrag(event);
            case EHook::Drag: return component.OnDrag(event);
            default: return component.OnEndDrag(event);
        }
    });
}

void Hooks::ParentChanged(Object& object) {
    Call(object, EHook::ParentChanged, [](Component& component) { component.OnParentChanged(); });
}

void Hooks::ChildrenChanged(Object& object) {
    Call(object, EHook::ChildrenChanged, [](Component& component) { component.OnChildrenChanged(); });
}
