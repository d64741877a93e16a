/*
 * Finds objects and components by walking the trees of children. Walk stops at the first true
 * answer, and WalkScenes does the same over the roots of all scenes; Find, FindAllWithTag and
 * Visit hand them a test that also stores the result. Child and DeepChild look below one object
 * and don't ask whether anything is active.
 */
#include <charconv>

#include "engine/objects/scene.h"

namespace {
Object* DirectChild(const Object& parent, std::string_view name) {
    for (Object* child : parent.Children()) {
        if (child->Name() == name) return child;
    }
    // Reached only without an exact match, so a child really named "Tuft 2" comes before the
    // second "Tuft". For the latter the number goes 2, 1, 0.
    auto [plainName, number] = SplitNumber(name);
    for (Object* child : parent.Children()) {
        if (child->Name() == plainName && --number == 0) return child;
    }
    return nullptr;
}

// Depth first, until `isLast` answers true.
bool Walk(const std::vector<Object*>& objects, EFind find, const auto& isLast) {
    return std::ranges::any_of(objects, [&](Object* object) {
        // An inactive object hides its whole subtree from an Active search.
        return (object->IsActive() || find == EFind::AlsoInactive) && (isLast(*object) || Walk(object->Children(), find, isLast));
    });
}

bool WalkScenes(EFind find, const auto& isLast) {
    return std::ranges::any_of(Scene::All(), [&](const Scene* scene) { return Walk(scene->Roots(), find, isLast); });
}
}  // namespace

std::pair<std::string_view, int> SplitNumber(std::string_view name) {
    const size_t blank = name.rfind(' ');
    const char* end = name.data() + name.size();
    int number = 0;
    // The number must reach the end of the name and be at least 2: "Tuft 1" and "Tuft 2b" stay
    // whole. So does a number too large for int, as from_chars then leaves the 0.
    if (blank == name.npos || std::from_chars(name.data() + blank + 1, end, number).ptr != end || number < 2) return {name, 1};
    return {name.substr(0, blank), number};
}

Maybe<Object> Object::Child(std::string_view path) const {
    if (IsDestroyed()) return nullptr;
    const size_t slash = path.find('/');
    Object* child = DirectChild(*this, path.substr(0, slash));
    return child && slash != path.npos ? child->Child(path.substr(slash + 1)) : Maybe<Object>(child);
}

Maybe<Object> Object::DeepChild(std::string_view name) const {
    if (IsDestroyed()) return nullptr;
    if (const auto direct = std::ranges::find(m_Children, name, &Object::m_Name); direct != m_Children.end())
        return Maybe<Object>(*direct);
    for (const Object* child : m_Children) {
        if (const auto found = child->DeepChild(name)) return found;
    }
    return nullptr;
}

Maybe<Object> Object::Find(std::string_view name, EFind find) {
    const size_t slash = name.find('/');
    Object* found = nullptr;
    const bool isThere = WalkScenes(find, [&](Object& object) {
        if (object.m_Name != name.substr(0, slash)) return false;
        found = slash == name.npos ? &object : object.Child(name.substr(slash + 1));
        // Child finds inactive objects too, hence this test. After a false, the next object with
        // the first name is tried.
        return found && (found->m_ActiveInTree || find == EFind::AlsoInactive);
    });
    // Without a match, found may still hold a candidate that was turned down.
    return Maybe<Object>(isThere ? found : nullptr);
}

std::vector<Object*> Object::FindAllWithTag(std::string_view tag) {
    std::vector<Object*> all;
    WalkScenes(EFind::Active, [&](Object& object) {
        if (object.m_Tag == tag) all.push_back(&object);
        return false;
    });
    return all;
}

bool Object::Visit(const Object* root, EFind find, Visitor isLast, void* result) {
    const auto visitComponents = [=](const Object& object) {
        return std::ranges::any_of(object.m_Components, [=](Component* component) { return isLast(*component, result); });
    };
    if (!root) return WalkScenes(find, visitComponents);
    // The root's own components are shown even when it is inactive.
    return visitComponents(*root) || Walk(root->m_Children, find, visitComponents);
}
