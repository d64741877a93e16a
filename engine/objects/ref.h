#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

#include "engine/data/maybe.h"
#include "engine/data/reflection.h"

// What a Ref can point to: an object or a component.
class Referent {
public:
    Referent(const Referent&) = delete;
    Referent& operator=(const Referent&) = delete;

    // True from the moment of destruction; the memory stays to the end of the frame.
    bool IsDestroyed() const { return m_Id.slot == 0; }

protected:
    Referent();
    ~Referent() { Vanish(); }
    void Vanish();

private:
    friend class RefBase;
    friend class TemplateCopier;

    struct Id {
        uint32_t slot = 0, generation = 0;
    };
    struct Slot {
        Referent* target;
        uint32_t generation;
        uint32_t link;  // of a free slot the next free one; while a template is copied, the slot of the copy
    };
    static inline constinit Slot s_NoSlot{nullptr, 0, 0};
    static inline constinit Slot* s_Slots = &s_NoSlot;

    Id m_Id;
};

class RefBase {
public:
    void Relink();

protected:
    RefBase() = default;
    explicit RefBase(const Referent* target) : m_Id(target ? target->m_Id : Referent::Id{}) {}

    Referent* Target() const {
        const Referent::Slot& slot = Referent::s_Slots[m_Id.slot];
        return slot.generation == m_Id.generation ? slot.target : nullptr;
    }

private:
    Referent::Id m_Id;
};

class Component;
class Object;
Object* ReadObjectReference(Json json, Reading& reading);
Component* ResolveComponent(std::string_view reference, Reading& reading, bool (*fits)(Component&));
Component* ReadComponentReference(Json json, Reading& reading, bool (*fits)(Component&));

// A reference that never dangles: none from the moment its object or component is destroyed. Use it like a pointer;
// -> and * throw where it is none.
// In data: "Head/Lid", "/Shop:ShopPage", "." for the file's root, or null.
template <class T>
class Ref : public RefBase {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : RefBase(target) {}
    template <class Derived>
    requires std::is_convertible_v<Derived*, T*> Ref(const Ref<Derived>& other) : RefBase(other) {}
    template <class Derived>
    requires std::is_convertible_v<Derived*, T*> Ref(Maybe<Derived> other) : RefBase(static_cast<T*>(other.Get())) {}

    T* Get() const { return static_cast<T*>(Target()); }
    operator T*() const { return Get(); }
    T* operator->() const { return NotNone(Get()); }
    T& operator*() const { return *NotNone(Get()); }

    void ReadFrom(Json json, Reading& reading) {
        if constexpr (std::is_same_v<T, Object>) {
            *this = ReadObjectReference(json, reading);
        } else {
            *this = static_cast<T*>(ReadComponentReference(json, reading, [](auto& c) { return !!dynamic_cast<T*>(&c); }));
        }
    }
};
