#pragma once

#include "engine/objects/component.h"

// Takes components through their hooks, from creation to destruction. For the engine only.
// Any hook may change anything, so each call is decided from the state at that moment.
class Lifecycle {
public:
    // Brings a subtree in line with its active flags: creates and enables, or stops routines and disables.
    static void Refresh(Object& root);
    static void Wake(Component& component);
    static void Refresh(Component& component);
    static void Destroy(Object& object);
    static void Destroy(Component& component);

    static bool IsRefreshing();  // objects may be active whose components have not been enabled yet

    static void RunStarts();
    static void StartIfDue(Component& component);
    static void Run(EHook hook);  // Step, Frame or LateFrame
    static void FreeDestroyed();

    static void TreeChanged();
    static void NumberTree();
    static uint32_t& ParentChanges();  // counts every SetParent, for whoever remembers an ancestor

    // Goes on rightly when `visit` adds or removes components.
    static void ForEachComponent(Object& object, auto visit) {
        const auto& components = object.Components();
        for (size_t index = 0; index < components.size();) {
            Component* component = components[index];
            visit(*component);
            const auto now = std::ranges::find(components, component);
            if (now != components.end()) index = static_cast<size_t>(now - components.begin()) + 1;
        }
    }

private:
    class CallingOrder;
    struct State;
    static PerRun<State> s_State;

    static void Collect(Object& object, bool isParentActive);
    static void Create(Component& component);
    static void UpdateTurn(Component& component);
    static void Bury(Object& object);
    static void Bury(Component& component);
    static void Number(Object& object, uint32_t& next);
};
