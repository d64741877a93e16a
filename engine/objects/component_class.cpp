/*
 * Keeps the component classes by name and finds their fields and operations, from a class up
 * through its bases. COMPONENT lines fill it during static initialisation.
 */
#include "engine/objects/component_class.h"

#include <unordered_map>

namespace {
std::unordered_map<std::string_view, ComponentClass>& Classes() {
    // Built at the first call, so registration works in whatever order the .cpp files are
    // initialised. The map keeps its elements in place as it grows, which classOf pointers rely
    // on.
    static std::unordered_map<std::string_view, ComponentClass> classes;
    return classes;
}

const Operation* FirstOperation(const ComponentClass* type, auto fits) {
    for (; type; type = type->Base()) {
        if (const auto found = std::ranges::find_if(type->operations, fits); found != type->operations.end()) return &*found;
    }
    return nullptr;
}
}  // namespace

const ComponentClass* ComponentClass::Named(std::string_view name) {
    const auto found = Classes().find(name);
    return found == Classes().end() ? nullptr : &found->second;
}

ComponentClass& ComponentClass::Register(std::string_view name) {
    const auto [entry, isNew] = Classes().try_emplace(name);
    if (!isNew) throw std::logic_error(Join("two components are called ", name));
    entry->second.name = name;
    return entry->second;
}

bool ComponentClass::IsA(const ComponentClass& other) const {
    const ComponentClass* type = this;
    while (type && type != &other) type = type->Base();
    return type;
}

std::pair<const ValueType*, void*> ComponentClass::FindField(Component& component, std::string_view field) const {
    // Offsets count from the registered class, so whole() first turns the Component pointer into
    // that address.
    if (const Field* own = fields.Find(field)) return {own->type, own->In(whole(&component))};
    return Base() ? Base()->FindField(component, field) : std::pair<const ValueType*, void*>();
}

const Operation* ComponentClass::FindOperation(std::string_view operation, const ParameterType* parameter) const {
    const Operation* exact =
        FirstOperation(this, [&](const Operation& o) { return o.name == operation && o.parameter == parameter; });
    // The exact parameter is sought through all bases before the fallback: a base's Close(float)
    // wins over a derived Close() when a float is handed over.
    return exact || !parameter ? exact : FindOperation(operation, nullptr);
}

const Operation* ComponentClass::FindOperationWithParameter(std::string_view operation) const {
    return FirstOperation(this, [&](const Operation& o) { return o.name == operation && o.parameter; });
}
