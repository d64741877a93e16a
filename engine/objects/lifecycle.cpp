/*
 * Moves components through their stages, from Built over Creating, Created and Queued to Started.
 * Refresh of an object flips the active flags of its subtree, then creates the affected
 * components, then enables or disables them; enabling queues those that need a start. Run works
 * off that queue and then calls one ordered hook on the components that are due. Destroying
 * switches off, detaches and marks at once, but OnDestroy and the release of memory wait for
 * FreeDestroyed. Loops in progress rely on that for their pointers, so it must not be called from
 * a hook.
 */
#include "engine/objects/lifecycle.h"

#include "engine/objects/fault_guard.h"
#include "engine/objects/hooks.h"
#include "engine/objects/routine_scheduler.h"
#include "engine/objects/scene.h"

namespace {
// Step, Frame and LateFrame must be the values 0 to 2 of EHook, as they index m_Due and shift a
// class's hook bits. The mask is 0b111.
constexpr int OrderedHooks = 3;
constexpr uint32_t OrderedHookBits = (1u << OrderedHooks) - 1;

// One bit for each component, and one above each 64, so that a walk passes over resting thousands at once.
class TurnBits {
public:
    void Set(size_t turn, bool due) {
        // Turn 4100 is bit 4 of word 64, and word 64 is bit 0 of summary 1.
        const size_t word = turn / 64;
        if (word >= m_Words.size()) {
            m_Words.resize(word + 1);
            m_Summary.resize(word / 64 + 1);
        }
        SetBit(m_Words[word], turn % 64, due);
        SetBit(m_Summary[word / 64], word % 64, m_Words[word] != 0);
    }

    // Reads the bits anew after each visit.
    void Walk(auto visit) const {
        for (size_t group = 0; group < m_Summary.size(); ++group) {
            // A component that comes due in mid-walk is still visited if its turn lies ahead, and
            // one ahead that is switched off is passed over.
            for (uint64_t wordsLeft = ~0ull; const uint64_t words = m_Summary[group] & wordsLeft;) {
                const int wordBit = std::countr_zero(words);
                // Keeps the bits above this one: after bit 5, bits 6 to 63 remain, and after bit
                // 63 none, which ends the loop.
                wordsLeft = ~1ull << wordBit;
                const size_t word = group * 64 + wordBit;
                for (uint64_t left = ~0ull; const uint64_t due = m_Words[word] & left;) {
                    const int bit = std::countr_zero(due);
                    left = ~1ull << bit;
                    visit(word * 64 + bit);
                }
            }
        }
    }

private:
    static void SetBit(uint64_t& bits, size_t bit, bool set) { bits = (bits & ~(1ull << bit)) | uint64_t{set} << bit; }

    std::vector<uint64_t> m_Words, m_Summary;
};

[[gnu::always_inline]] inline void Call(Component& component, void (Component::*hook)()) {
    FaultGuard::Run(&component, [&] { (component.*hook)(); });
}
}  // namespace

// Components in the order of their creation.
class Lifecycle::CallingOrder {
public:
    std::vector<Ref<Component>> starts;

    void Update(Component& component) {
        // The turn is first given in Create, so a component that is disabled and enabled again
        // keeps its place.
        if (component.m_Turn == Component::NoTurn) {
            component.m_Turn = static_cast<uint32_t>(m_Components.size());
            m_Components.push_back(&component);
        }
        const bool isDue = component.m_Enabled && component.m_Stage == Component::EStage::Started;
        for (int hook = 0; hook < OrderedHooks; ++hook) {
            if (component.m_Class->hooks >> hook & 1) m_Due[hook].Set(component.m_Turn, isDue);
        }
    }

    void Forget(const Component& component) {
        // The slot stays as a gap, so that the other turns remain valid. Bury has switched the
        // component off, so its due bits are already clear.
        m_Components[component.m_Turn] = nullptr;
        ++m_Gaps;
    }

    void CloseGaps() {
        // Of 100 slots, 51 must be gaps before the turns are given anew, in the same order. That
        // would upset a Walk in progress.
        if (m_Gaps <= m_Components.size() / 2) return;
        m_Due = {};
        m_Gaps = 0;
        for (Component* component : std::exchange(m_Components, {})) {
            if (!component) continue;
            component->m_Turn = Component::NoTurn;
            Update(*component);
        }
    }

    void Run(EHook hook) {
        const TurnBits& due = m_Due[static_cast<int>(hook)];
        switch (hook) {
            case EHook::Step: return due.Walk([this](size_t turn) { Call(*m_Components[turn], &Component::OnStep); });
            case EHook::Frame: return due.Walk([this](size_t turn) { Call(*m_Components[turn], &Component::OnFrame); });
            default: return due.Walk([this](size_t turn) { Call(*m_Components[turn], &Component::OnLateFrame); });
        }
    }

private:
    std::vector<Component*> m_Components;
    std::array<TurnBits, OrderedHooks> m_Due;
    size_t m_Gaps = 0;
};

struct Lifecycle::State {
    std::array<CallingOrder, 2> orders;  // those that start first, then the rest
    std::vector<Component*> changed;     // a stack: hooks activate further objects
    std::vector<Component*> dying;
    std::vector<std::unique_ptr<Object>> deadObjects;
    std::vector<std::unique_ptr<Component>> deadComponents;
    bool isTreeNumbered = false;
    uint32_t parentChanges = 0;

    // A turn counts within one of the two orders, so m_StartsFirst must not change once the
    // component has one.
    CallingOrder& OrderOf(const Component& component) { return orders[!component.m_Owner->m_StartsFirst]; }
};
PerRun<Lifecycle::State> Lifecycle::s_State;

void Lifecycle::Refresh(Object& root) {
    auto& changed = s_State->changed;
    // Nested calls from hooks push their components above this call's and take them off again.
    // Indexes stay valid when the vector grows; iterators would not.
    const size_t first = changed.size();
    Collect(root, root.m_IsSceneRoot || (root.m_Parent && root.m_Parent->m_ActiveInTree));
    const size_t end = changed.size();
    if (root.m_ActiveInTree) {
        // Creation is finished for the whole subtree before anything in it is enabled here, so an
        // OnEnable can use the other components.
        for (size_t index = first; index < end; ++index) Create(*changed[index]);
    } else {
        for (size_t index = first; index < end; ++index) RoutineScheduler::StopAll(*changed[index]);
    }
    for (size_t index = first; index < end; ++index) Refresh(*changed[index]);
    changed.resize(first);
}

void Lifecycle::Collect(Object& object, bool isParentActive) {
    const bool isActive = isParentActive && object.m_Active && !object.m_IsLeaving;
    // Below an object whose state stays the same nothing changes either, so the descent ends here.
    if (isActive == object.m_ActiveInTree) return;
    object.m_ActiveInTree = isActive;
    if (isActive) TreeChanged();
    for (Component* component : object.m_Components) s_State->changed.push_back(component);
    for (Object* child : object.m_Children) Collect(*child, isActive);
}

void Lifecycle::Wake(Component& component) {
    if (component.m_Owner->IsDestroyed()) return Bury(component);
    Create(component);
    Refresh(component);
}

void Lifecycle::Create(Component& component) {
    if (component.m_Stage != Component::EStage::Built || !component.m_Owner->m_ActiveInTree || component.IsDestroyed()) return;
    if (!component.ClaimInstance()) return component.m_Owner->Destroy();
    // Creating comes before Created in EStage, so Refresh can't enable the component inside its
    // own OnCreate.
    component.m_Stage = Component::EStage::Creating;
    UpdateTurn(component);
    Call(component, &Component::OnCreate);
    component.m_Stage = Component::EStage::Created;
}

void Lifecycle::Refresh(Component& component) {
    using enum Component::EStage;
    const bool isEnabled =
        component.m_On && component.m_Stage >= Created && component.m_Owner->m_ActiveInTree && !component.IsDestroyed();
    if (isEnabled == component.m_Enabled) return;
    component.m_Enabled = isEnabled;
    UpdateTurn(component);
    if (!isEnabled) return Call(component, &Component::OnDisable);
    if (component.m_Stage == Created && component.m_Class->hooks & (OrderedHookBits | HookBit(EHook::Start))) {
        // A component that is disabled and enabled again while Queued keeps its one entry.
        component.m_Stage = Queued;
        s_State->OrderOf(component).starts.push_back(&component);
    }
    Call(component, &Component::OnEnable);
}

void Lifecycle::UpdateTurn(Component& component) {
    if (component.m_Class->hooks & OrderedHookBits) s_State->OrderOf(component).Update(component);
}

void Lifecycle::Destroy(Object& object) {
    if (object.m_IsLeaving || object.IsDestroyed()) return;
    object.m_IsLeaving = true;
    Refresh(object);
    // That ancestor still lists this object and will free it, so a second owner in deadObjects
    // would free it twice.
    if (object.IsDestroyed()) return;  // an OnDisable destroyed an ancestor
    Object* parent = object.m_Parent;
    object.Detach();
    Bury(object);
    s_State->deadObjects.emplace_back(&object);
    if (parent) Hooks::ChildrenChanged(*parent);
}

void Lifecycle::Destroy(Component& component) {
    component.SetOn(false);
    if (component.IsDestroyed()) return;
    // Taken from the list that ~Object deletes, as deadComponents owns the component from here on.
    std::erase(component.m_Owner->m_Components, &component);
    s_State->deadComponents.emplace_back(&component);
    Bury(component);
}

void Lifecycle::Bury(Object& object) {
    object.Vanish();
    object.m_IsLeaving = true;
    object.EndFollowing();
    // By index, since an OnDisable called from here may add to the list.
    for (size_t index = 0; index < object.m_Components.size(); ++index) Bury(*object.m_Components[index]);
    for (size_t index = 0; index < object.m_Children.size(); ++index) Bury(*object.m_Children[index]);
}

void Lifecycle::Bury(Component& component) {
    if (component.IsDestroyed()) return;
    component.Vanish();
    RoutineScheduler::StopAll(component);
    Refresh(component);  // where it was destroyed in the middle of being switched off
    // A component that is still Built had no OnCreate, so it gets no OnDestroy.
    if (component.m_Stage != Component::EStage::Built) s_State->dying.push_back(&component);
}

bool Lifecycle::IsRefreshing() { return !s_State->changed.empty(); }

void Lifecycle::RunStarts() {
    auto &early = s_State->orders[0].starts, &usual = s_State->orders[1].starts;
    for (size_t nextEarly = 0, nextUsual = 0; nextEarly < early.size() || nextUsual < usual.size();) {
        // Looks at the early queue before each start: one that a usual OnStart adds there runs
        // before the remaining usual ones.
        if (Component* component = nextEarly < early.size() ? early[nextEarly++] : usual[nextUsual++]) StartIfDue(*component);
    }
    early.clear();
    usual.clear();
}

void Lifecycle::StartIfDue(Component& component) {
    using enum Component::EStage;
    if (component.m_Stage != Queued) return;
    // If it was disabled meanwhile it goes back to Created, so that the next enabling queues it
    // again.
    component.m_Stage = component.m_Enabled ? Started : Created;
    if (!component.m_Enabled) return;
    UpdateTurn(component);
    Call(component, &Component::OnStart);
}

void Lifecycle::Run(EHook hook) {
    RunStarts();
    for (CallingOrder& order : s_State->orders) order.Run(hook);
}

void Lifecycle::FreeDestroyed() {
    State& state = *s_State;
    if (state.deadObjects.empty() && state.deadComponents.empty()) return;
    // An OnDestroy may destroy more, which lands at the end of this list and is handled in the
    // same loop.
    for (size_t index = 0; index < state.dying.size(); ++index) Call(*state.dying[index], &Component::OnDestroy);
    for (const Component* component : state.dying) {
        if (component->m_Turn != Component::NoTurn) state.OrderOf(*component).Forget(*component);
    }
    state.dying.clear();
    const std::vector<const Component*> authors = RoutineScheduler::DestroyedAuthors();
    std::erase_if(state.deadComponents, [&](const auto& dead) { return std::ranges::count(authors, dead.get()) == 0; });
    std::erase_if(state.deadObjects, [&](const auto& dead) {
        // An object stays while a component that is still the author of a routine belongs to it or
        // to an object below it.
        return std::ranges::none_of(authors, [&](const Component* author) { return author->Owner().IsInside(*dead); });
    });
    for (CallingOrder& order : state.orders) order.CloseGaps();
}

void Lifecycle::TreeChanged() { s_State->isTreeNumbered = false; }

uint32_t& Lifecycle::ParentChanges() { return s_State->parentChanges; }

void Lifecycle::NumberTree() {
    if (std::exchange(s_State->isTreeNumbered, true)) return;
    uint32_t next = 0;
    for (Scene* scene : Scene::All()) Number(*scene->m_Root, next);
}

void Lifecycle::Number(Object& object, uint32_t& next) {
    object.m_TreeOrder = next++;
    for (Object* child : object.m_Children) {
        // Parents come before their children: root 0, first child 1, its child 2, second child 3.
        // Inactive objects are left out and keep an outdated number.
        if (child->m_ActiveInTree) Number(*child, next);
    }
}
