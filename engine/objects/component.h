#pragma once

// All that a component's author needs; precompiled.

#include <utility>

#include "engine/data/asset.h"
#include "engine/data/log.h"
#include "engine/data/math.h"
#include "engine/data/per_run.h"
#include "engine/data/scope_guard.h"
#include "engine/objects/event.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"
#include "engine/objects/template.h"
#include "engine/time/random.h"
#include "engine/time/time.h"

class Collider;
struct Contact;
struct PointerEvent;

// A piece of behaviour on an object. Its constructor holds the defaults; it has neither owner nor data yet.
class Component : public Referent {
public:
    virtual ~Component() = default;

    Object& Owner() const { return *m_Owner; }
    const ComponentClass& Class() const { return *m_Class; }
    template <class T>
    Maybe<T> Get() const {
        return m_Owner->Get<T>();
    }

    // Off, it has no OnStep, OnFrame, OnLateFrame and pointer hooks, but keeps routines, events, contacts and calls.
    bool IsOn() const { return m_On; }
    void SetOn(bool on);
    bool IsEnabled() const { return m_Enabled; }  // between OnEnable and OnDisable: on, and its object active
    void Remove();                                // destroys this component alone

    void StopRoutines();
    void StopRoutines(std::string_view name);  // the name of the routine's function: "BlinkForever"

protected:
    virtual void OnCreate() {}  // when its object first becomes active, on or not; all fields and references are set
    virtual void OnEnable() {}
    virtual void OnStart() {}  // once, before its first step, frame or contact, and only while it is enabled
    virtual void OnStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}  // at the end of the frame, if it was created; references into its subtree are none by now
    virtual void OnReset() {}    // ResetFromTemplate has put its fields back

    // On active objects, also while the component is off.
    virtual void OnContactBegin(const Contact&) {}
    virtual void OnContactEnd(const Contact&) {}
    virtual void OnTriggerEnter(Collider& /*other*/) {}
    virtual void OnTriggerStay(Collider& /*other*/) {}
    virtual void OnTriggerExit(Collider& /*other*/) {}

    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    virtual void OnPointerClick(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}

    // On inactive objects too, and before OnCreate.
    virtual void OnParentChanged() {}    // of its own object
    virtual void OnChildrenChanged() {}  // one came, went, changed its place in the order, or its own active flag

    // False where it gives way to an older instance; OnCreate is then not called.
    virtual bool ClaimInstance() { return true; }

private:
    friend class Hooks;
    friend class Lifecycle;
    friend class Object;
    friend class RoutineScheduler;
    friend class SceneBuilder;
    friend class TemplateCopier;

    enum class EStage : uint8_t { Built, Creating, Created, Queued, Started };
    static constexpr uint32_t NoTurn = UINT32_MAX;

    Object* m_Owner = nullptr;
    const ComponentClass* m_Class = nullptr;
    RoutineState* m_Routines = nullptr;
    uint32_t m_Turn = NoTurn;  // its place in the calling order
    EStage m_Stage = EStage::Built;
    bool m_On = true, m_Enabled = false;
};

// The component as a T, or none. T may be an interface that is no component.
template <class T>
T* As(Component* component) {
    if constexpr (std::is_base_of_v<Component, T>) {
        if (component && classOf<T>) return component->Class().IsA(*classOf<T>) ? static_cast<T*>(component) : nullptr;
    }
    return dynamic_cast<T*>(component);
}

// A class that exists once. Instance() is set before OnCreate, stays while it is inactive and is none from its destruction.
// A second one destroys its own object, and none of its hooks run.
template <class T, class Base = Component>
class SingletonComponent : public Base {
public:
    static constexpr bool IsSingleton = true;
    static Maybe<T> Instance() { return Maybe<T>(s_Instance.Get()); }

protected:
    // Where true, a second one takes the place of the first, which lives on.
    virtual bool NewestWins() const { return false; }

    bool ClaimInstance() override {
        if ((s_Instance && !NewestWins()) || !Base::ClaimInstance()) return false;
        s_Instance = static_cast<T*>(this);
        return true;
    }

private:
    static inline Ref<T> s_Instance;
};
