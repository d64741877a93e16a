/*
 * Gives each object and component a slot in one table, where references find it by slot number and
 * generation, so that a stale reference reads as none. Free slots form a list through their links,
 * starting at firstFreeSlot. The rest turns reference texts from data into objects and components.
 */
#include "engine/objects/ref.h"

namespace {
constinit uint32_t firstFreeSlot = 0;
}

Referent::Referent() {
    if (firstFreeSlot == 0) {
        // Never freed: static references are still asked while the program ends. Slot 0 is "none".
        static auto& slots = *new std::vector<Slot>(1);
        firstFreeSlot = static_cast<uint32_t>(slots.size());
        slots.push_back({});
        // The push may have moved the table.
        s_Slots = slots.data();
    }
    Slot& slot = s_Slots[firstFreeSlot];
    slot.target = this;
    m_Id = {firstFreeSlot, slot.generation};
    // The link must be 0 while the slot is in use, since Relink takes any other value for a copy.
    firstFreeSlot = std::exchange(slot.link, 0);
}

void Referent::Vanish() {
    if (IsDestroyed()) return;
    // If slot 5 was at generation 0, old references hold {5, 0} and don't match its new generation
    // 1. m_Id is emptied next, so the destructor's call after an earlier Vanish does nothing.
    s_Slots[m_Id.slot] = {nullptr, m_Id.generation + 1, firstFreeSlot};
    firstFreeSlot = std::exchange(m_Id, {}).slot;
}

void RefBase::Relink() {
    if (!Target()) return;
    // A link of 0 means the target has no copy, and the reference stays with the original.
    if (const uint32_t copy = Referent::s_Slots[m_Id.slot].link) m_Id = {copy, Referent::s_Slots[copy].generation};
}

Object* ReadObjectReference(Json json, Reading& reading) {
    return !json.IsNull() && reading.Expect(json.IsText(), "a path") ? reading.Resolve(json.Text()) : nullptr;
}

Component* ReadComponentReference(Json json, Reading& reading, bool (*fits)(Component&)) {
    return !json.IsNull() && reading.Expect(json.IsText(), "a path") ? ResolveComponent(json.Text(), reading, fits) : nullptr;
}

// "Path", "Path:Type", or "Path:Type 2" for the second of a type.
Component* ResolveComponent(std::string_view reference, Reading& reading, bool (*fits)(Component&)) {
    const size_t colon = reference.rfind(':');
    const Object* object = reading.Resolve(reference.substr(0, colon));
    if (!object) return nullptr;
    auto [typeName, number] = SplitNumber(colon == reference.npos ? "" : reference.substr(colon + 1));
    const ComponentClass* type = ComponentClass::Named(typeName);
    for (Component* component : object->Components()) {
        const bool isOfType = typeName.empty() || (type && component->Class().IsA(*type));
        // Only components that pass both tests count down, so "Path:Type 2" skips those that don't
        // fit.
        if (isOfType && fits(*component) && --number == 0) return component;
    }
    reading.Wrong(Join("no fitting component at \"", reference, "\""));
    return nullptr;
}
