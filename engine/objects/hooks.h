#pragma once

#include "engine/objects/component.h"

// How physics and the interface reach the hooks of an object's components. Any of them may destroy the object.
class Hooks {
public:
    static bool Takes(const Object& object, EHook hook);  // would any component get it now?

    static void Contact(Object& object, EHook hook, const ::Contact& contact);
    static void Trigger(Object& object, EHook hook, Collider& other);
    static void Pointer(Object& object, EHook hook, const PointerEvent& event);

private:
    friend class Lifecycle;
    friend class Object;
    friend class TemplateCopier;

    static void ParentChanged(Object& object);
    static void ChildrenChanged(Object& object);
    static bool Listens(const Component& component, EHook hook);
    static void Call(Object& object, EHook hook, auto call);
};
