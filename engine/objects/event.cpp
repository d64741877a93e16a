/*
 * Keeps an event's handlers in a shared vector that is copied before a change whenever someone
 * else holds it. CallAll walks its own reference to that vector, so a handler may subscribe or
 * unsubscribe in mid-call. Handlers come from code, with `call` set, or from bindings in data,
 * with `operation` set.
 */
#include "engine/objects/event.h"

#include "engine/objects/fault_guard.h"

void EventBase::RemoveAll(const void* listener) {
    // The test of `call` spares the bindings from data, whose listener is null.
    if (!IsEmpty()) std::erase_if(Edit(), [listener](const Handler& h) { return h.call && h.listener == listener; });
}

void EventBase::Relink() {
    if (IsEmpty()) return;
    auto& handlers = Edit();
    std::erase_if(handlers, [](const Handler& handler) { return !handler.operation; });  // code subscribed to the original
    for (Handler& handler : handlers) handler.component.Relink();
}

void EventBase::Erase(const void* listener, MethodBytes method) {
    if (IsEmpty()) return;
    auto& handlers = Edit();
    // Searches from the back, so that after two equal Adds one Remove takes off the later.
    const auto last = std::find_if(handlers.rbegin(), handlers.rend(), [&](const Handler& handler) {
        return handler.listener == listener && handler.method == method;
    });
    if (last != handlers.rend()) handlers.erase(std::next(last).base());
}

void EventBase::CallAll(const void* arguments, const void* firstArgument) const {
    // A handler added during the walk waits for the next Raise, and one removed during it is still
    // called.
    const auto handlers = m_Handlers;
    if (!handlers) return;
    for (const Handler& handler : *handlers) {
        if (handler.isComponent && !handler.component) continue;
        FaultGuard::Run(handler.component, [&] {
            if (!handler.operation) return handler.call(arguments);
            handler.operation->Call(*handler.component, handler.constant ? handler.constant.get() : firstArgument);
        });
    }
}

void EventBase::ReadBindings(Json json, Reading& reading, const ParameterType* firstParameter) {
    Clear();
    if (json.IsNull()) return;
    // ["Shop:Page.Open", "Hats"] is one binding with its constant, not two bindings.
    const bool isPair =
        json.Size() == 2 && json[0].IsText() && !json[1][0].IsText() && json[1].Text().find(':') == std::string::npos;
    if (!json.IsList() || isPair) return ReadBinding(json, reading, firstParameter);
    for (const auto [key, binding] : json) ReadBinding(binding, reading, firstParameter);
}

std::vector<EventBase::Handler>& EventBase::Edit() {
    // The count is 0 for no list yet, 1 for sole ownership, and more while a Raise or a copied
    // event shares the list.
    if (m_Handlers.use_count() != 1) {
        m_Handlers = std::make_shared<std::vector<Handler>>(m_Handlers ? *m_Handlers : std::vector<Handler>());
    }
    std::erase_if(*m_Handlers, [](const Handler& handler) { return handler.isComponent && !handler.component; });
    return *m_Handlers;
}

void EventBase::ReadBinding(Json json, Reading& reading, const ParameterType* firstParameter) {
    const std::string_view text = json.IsList() ? json[0].Text() : json.Text();
    const size_t colon = text.rfind(':'), dot = text.rfind('.');
    // Without a colon, `colon` is npos, the largest value, so the first test fails too.
    // "Shop:Page.Open" has 4 and 9, which gives "Shop:Page" and "Open".
    if (!reading.Expect(colon < dot && dot != text.npos, "\"Path:Component.Operation\"")) return;
    Component* component = ResolveComponent(text.substr(0, dot), reading, [](Component&) { return true; });
    if (!component) return;

    const std::string_view name = text.substr(dot + 1);
    const Json constant = json[1];
    Handler handler{.isComponent = true, .component = component};
    handler.operation =
        constant ? component->Class().FindOperationWithParameter(name) : component->Class().FindOperation(name, firstParameter);
    if (!handler.operation) return reading.Wrong(Join("unknown operation \"", text, constant ? "\" with a parameter" : "\""));
    if (constant) handler.constant = handler.operation->parameter->readConstant(constant, reading);
    // A constant that couldn't be read drops the binding, rather than calling the operation with
    // the event's own argument.
    if (!constant || handler.constant) Edit().push_back(std::move(handler));
}
