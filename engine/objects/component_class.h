#pragma once

#include <cstring>
#include <memory>

#include "engine/objects/ref.h"

// The hooks that are called only where a class overrides them, as bits. The first three have a calling order.
enum class EHook : uint8_t {
    Step,
    Frame,
    LateFrame,
    Start,
    ContactBegin,
    ContactEnd,
    TriggerEnter,
    TriggerStay,
    TriggerExit,
    PointerDown,
    PointerUp,
    PointerClick,
    BeginDrag,
    Drag,
    EndDrag,
    ParentChanged,
    ChildrenChanged,
};
constexpr uint32_t HookBit(EHook hook) { return 1u << static_cast<int>(hook); }

// The type of an operation's parameter; compared by its address.
struct ParameterType {
    std::shared_ptr<void> (*readConstant)(Json json, Reading& reading);
};

// What an event in data can hand over as a constant.
template <class T>
concept DataConstant = std::is_same_v<T, bool> || std::is_same_v<T, int> || std::is_same_v<T, float> || std::is_enum_v<T> ||
    std::is_same_v<T, std::string> || std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> || std::is_same_v<T, Color>;

template <class T>
inline constexpr ParameterType parameterTypeOf{[](Json json, Reading& reading) -> std::shared_ptr<void> {
    if constexpr (DataConstant<T>) {
        auto value = std::make_shared<T>();
        Codec<T>::Read(*value, json, reading);
        return value;
    } else {
        reading.Wrong("this operation takes no constant");
        return nullptr;
    }
}};

using MethodBytes = std::array<char, 2 * sizeof(void*)>;  // a pointer to a member function, of any type

// A method that messages and events in data can call by name.
struct Operation {
    std::string_view name;
    const ParameterType* parameter;  // none where it takes nothing
    void (*call)(MethodBytes method, Component& on, const void* argument);
    MethodBytes method;

    void Call(Component& on, const void* argument) const { call(method, on, argument); }
};

// What COMPONENT says about a class.
class ComponentClass {
public:
    std::string_view name;
    const ComponentClass* const* base = nullptr;  // the base may register later
    Component* (*make)() = nullptr;               // none for an abstract class
    void* (*whole)(Component*) = nullptr;         // where the offsets of its fields count from
    uint32_t hooks = 0;
    bool isSingleton = false;
    Fields fields;
    std::vector<Operation> operations;

    static const ComponentClass* Named(std::string_view name);
    static ComponentClass& Register(std::string_view name);

    const ComponentClass* Base() const { return base ? *base : nullptr; }
    bool IsA(const ComponentClass& other) const;
    // A field of a component of this class, inherited ones too: its type, which is none for an unknown name, and its address.
    std::pair<const ValueType*, void*> FindField(Component& component, std::string_view field) const;
    // Inherited ones too. Of overloads the one that takes this parameter, else the one that takes none.
    const Operation* FindOperation(std::string_view operation, const ParameterType* parameter) const;
    const Operation* FindOperationWithParameter(std::string_view operation) const;

    template <class T, class Member, class Base>
    void Add(std::string_view entry, Member Base::*member) {
        if constexpr (std::is_function_v<Member>) {
            AddOperation<T>(entry.substr(entry.find_last_of(") ") + 1), member);
        } else {
            fields.Add<T>(entry, member);
        }
    }

private:
    template <class T, class Method, class... Parameter>
    void AddMethod(std::string_view operation, Method method) {
        static_assert(sizeof...(Parameter) <= 1, "an operation that is called by name takes at most one parameter");
        const ParameterType* parameter = nullptr;
        ((parameter = &parameterTypeOf<Parameter>), ...);
        const auto call = [](MethodBytes bytes, Component& on, [[maybe_unused]] const void* argument) {
            (static_cast<T&>(on).*std::bit_cast<Method>(bytes))(*static_cast<const Parameter*>(argument)...);
        };
        operations.push_back({operation, parameter, call, std::bit_cast<MethodBytes>(method)});
    }
    template <class T, class Result, class Base, class... Parameter>
    void AddOperation(std::string_view operation, Result (Base::*method)(Parameter...)) {
        AddMethod<T, decltype(method), std::remove_cvref_t<Parameter>...>(operation, method);
    }
    template <class T, class Result, class Base, class... Parameter>
    void AddOperation(std::string_view operation, Result (Base::*method)(Parameter...) const) {
        AddMethod<T, decltype(method), std::remove_cvref_t<Parameter>...>(operation, method);
    }
};

template <class T>
inline constinit const ComponentClass* classOf = nullptr;

// Hooks are protected, so a derived class has to look which of them T overrides.
template <class T, class Plain = Component>
struct HookProbe : T {
    struct Untouched : Plain {
        friend HookProbe;
    };
    static constexpr uint32_t Hooks() {
#define HOOK(name) | (std::is_same_v<decltype(&HookProbe::On##name), decltype(&Untouched::On##name)> ? 0 : HookBit(EHook::name))
        return 0 HOOK(Step) HOOK(Frame) HOOK(LateFrame) HOOK(Start) HOOK(ContactBegin) HOOK(ContactEnd) HOOK(TriggerEnter)
            HOOK(TriggerStay) HOOK(TriggerExit) HOOK(PointerDown) HOOK(PointerUp) HOOK(PointerClick) HOOK(BeginDrag) HOOK(Drag)
                HOOK(EndDrag) HOOK(ParentChanged) HOOK(ChildrenChanged);
#undef HOOK
    }
};

template <class T, class Base>
ComponentClass& RegisterComponent(std::string_view name) {
    static_assert(std::is_base_of_v<Base, T>);
    ComponentClass& type = ComponentClass::Register(name);
    type.base = &classOf<Base>;
    if constexpr (std::is_default_constructible_v<T>) type.make = []() -> Component* { return new T; };
    type.whole = [](Component* component) -> void* { return static_cast<T*>(component); };
    type.hooks = HookProbe<T>::Hooks();
    type.isSingleton = requires { T::IsSingleton; };
    classOf<T> = &type;
    return type;
}

template <class Signature>
struct Overload {
    template <class Base>
    auto operator*(Signature Base::*method) const {
        return method;
    }
};

// Registers a class by name with its own fields and operations. In its .cpp, outside any namespace:
//     COMPONENT(BlinkingEye, Component, minInterval, lid, Blink, (void(float)) Close)
// The base is the nearest one that has a COMPONENT line itself. An overloaded operation has its type in front.
#define COMPONENT(Type, Base, ...)                                                        \
    template <>                                                                           \
    struct Declaration<Type> {                                                            \
        using Self = Type;                                                                \
        static bool Register() {                                                          \
            [[maybe_unused]] ComponentClass& type = RegisterComponent<Type, Base>(#Type); \
            FOR_EACH(COMPONENT_ENTRY, __VA_ARGS__)                                        \
            return true;                                                                  \
        }                                                                                 \
        static inline const bool registered = Register();                                 \
    };
#define COMPONENT_ENTRY(entry) type.Add<Self>(#entry, COMPONENT_CHOOSE(COMPONENT_IF_TYPED entry, &Self::, ) entry);
#define COMPONENT_IF_TYPED(...) , COMPONENT_TYPED,
#define COMPONENT_TYPED(...) Overload<__VA_ARGS__>{} * &Self::
#define COMPONENT_CHOOSE(...) COMPONENT_SECOND(__VA_ARGS__)
#define COMPONENT_SECOND(first, second, ...) second
