#pragma once

#include <functional>
#include <memory>
#include <tuple>

#include "engine/objects/component_class.h"

class EventBase {
public:
    bool IsEmpty() const { return !m_Handlers || m_Handlers->empty(); }
    void RemoveAll(const void* listener);  // all that this listener added
    void Clear() { m_Handlers.reset(); }
    void Relink();

protected:
    struct Handler {
        const void* listener = nullptr;
        MethodBytes method{};
        std::function<void(const void* arguments)> call;

        bool isComponent = false;
        Ref<Component> component;
        const Operation* operation = nullptr;  // bound in data, in place of `call`
        std::shared_ptr<void> constant;
    };

    template <class Listener>
    void Insert(Listener* listener, MethodBytes method, std::function<void(const void*)> call) {
        Handler handler{listener, method, std::move(call)};
        if constexpr (std::is_base_of_v<Component, Listener>) {
            handler.isComponent = true;
            handler.component = listener;
        }
        Edit().push_back(std::move(handler));
    }
    void Erase(const void* listener, MethodBytes method);
    void CallAll(const void* arguments, const void* firstArgument) const;
    void ReadBindings(Json json, Reading& reading, const ParameterType* firstParameter);

private:
    std::vector<Handler>& Edit();
    void ReadBinding(Json json, Reading& reading, const ParameterType* firstParameter);

    std::shared_ptr<std::vector<Handler>> m_Handlers;  // shared with every Raise that is walking them
};

// Calls its handlers in the order in which they were added. Whoever was there when it is raised gets it, unless it is a
// component that has been destroyed: those need not unsubscribe. A static event lives in a PerRun.
// In data: "Path:Component.Operation", a pair of that and a constant, or a list of both.
template <class... Arguments>
class Event : public EventBase {
public:
    // Add(this, &Shop::Open) or Add(this, [this] { ... }). A handler takes all of the arguments or none.
    template <class Listener, class Action>
    void Add(Listener* listener, Action action) {
        if constexpr (std::is_member_function_pointer_v<Action>) {
            Insert(listener, std::bit_cast<MethodBytes>(action), Unpacking(std::bind_front(action, listener)));
        } else {
            Insert(listener, {}, Unpacking(std::move(action)));
        }
    }
    template <class Listener, class Method>
    void Remove(Listener* listener, Method method) {
        Erase(listener, std::bit_cast<MethodBytes>(method));
    }

    void Raise(const Arguments&... arguments) const {
        const Pack pack{arguments...};
        const void* addresses[] = {&arguments..., nullptr};
        CallAll(&pack, addresses[0]);
    }

    void ReadFrom(Json json, Reading& reading) {
        const ParameterType* parameters[] = {&parameterTypeOf<std::remove_cvref_t<Arguments>>..., nullptr};
        ReadBindings(json, reading, parameters[0]);
    }

private:
    using Pack = std::tuple<const Arguments&...>;

    template <class Action>
    static auto Unpacking(Action action) {
        return [action = std::move(action)]([[maybe_unused]] const void* pack) mutable {
            if constexpr (std::is_invocable_v<Action&, const Arguments&...>) {
                std::apply(action, *static_cast<const Pack*>(pack));
            } else {
                action();
            }
        };
    }
};
