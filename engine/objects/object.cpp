/*
 * Keeps the tree of objects and the components in them. A change alters the links first and is
 * then reported through Lifecycle and the hooks, which may change the tree again or destroy the
 * object at hand. Parents own their children, and objects their components, through plain pointers
 * that ~Object deletes; whatever is destroyed passes to Lifecycle until it is freed.
 */
#include "engine/objects/fault_guard.h"
#include "engine/objects/hooks.h"
#include "engine/objects/lifecycle.h"
#include "engine/objects/object_links.h"
#include "engine/objects/scene.h"

Object::Object(std::string_view name) : m_Name(name) {}

Object::~Object() {
    EndFollowing();
    for (const Component* component : m_Components) delete component;
    for (const Object* child : m_Children) delete child;
}

Object& Object::Create(std::string_view name, Object* parent) {
    const bool isOrphan = parent && parent->IsDestroyed();
    Object& object = (parent && !isOrphan ? *parent : Scene::RootForNewObjects()).AppendChild(name);
    // Under a destroyed parent the new object is destroyed at once, yet the caller gets a
    // reference that is valid until FreeDestroyed.
    if (isOrphan) object.Destroy();
    Lifecycle::Refresh(object);
    if (parent) Hooks::ChildrenChanged(*parent);
    return object;
}

void Object::Destroy() { Lifecycle::Destroy(*this); }

void Object::DestroyChildren() {
    // Walks a copy, as Destroy takes the child out of m_Children.
    for (Object* child : std::vector(m_Children)) child->Destroy();
}

std::string Object::Path() const { return Parent() ? Join(Parent()->Path(), "/", m_Name) : m_Name; }

Scene* Object::OwnScene() const {
    if (m_Parent) return m_Parent->OwnScene();
    return m_Links ? m_Links->scene : nullptr;
}

void Object::SetActive(bool active) {
    if (m_Active == active) return;
    m_Active = active;
    Lifecycle::Refresh(*this);
    if (m_Parent) Hooks::ChildrenChanged(*m_Parent);
}

void Object::SetParent(Object* parent, EKeep keep) {
    // An object that is just being destroyed stays where it is, even if its OnDisable tries to
    // move it.
    if (IsDestroyed() || m_IsLeaving) return;
    if (parent && parent->IsDestroyed()) return Destroy();
    if (parent && parent->IsInside(*this)) return Log::Fault(Path(), " can't become a part of itself");
    if (!parent) parent = OwnScene() ? OwnScene()->m_Root : &Scene::RootForNewObjects();

    // Read before Detach, since they depend on the former parent.
    const Vector3 position = Position(), scale = WorldScale();
    const Quaternion rotation = Rotation();
    Object* formerParent = m_Parent;
    Detach();
    m_Parent = parent;
    parent->m_Children.push_back(this);
    Moved();
    if (keep == EKeep::WorldPlacement && parent != formerParent) {
        const Vector3 outer = Base()->WorldScale();
        // A world scale of 6 under a parent scaled by 2 needs a local scale of 3. A parent scale
        // of 0 leaves no quotient, so `otherwise` stands in.
        const auto share = [](float wanted, float by, float otherwise) { return by == 0 ? otherwise : wanted / by; };
        SetPosition(position);
        SetRotation(rotation);
        SetLocalScale({share(scale.x, outer.x, m_LocalScale.x), share(scale.y, outer.y, m_LocalScale.y), scale.z / outer.z});
    }
    const Vector3 placed = m_LocalPosition;
    Lifecycle::TreeChanged();
    ++Lifecycle::ParentChanges();
    Hooks::ParentChanged(*this);
    if (keep == EKeep::WorldPlacement && m_LocalPosition != placed) SetLocalPosition(placed);  // a rectangle went with its anchor
    // Comes after OnParentChanged, so components hear of the new parent before they are enabled or
    // disabled through it.
    Lifecycle::Refresh(*this);
    if (formerParent) Hooks::ChildrenChanged(*formerParent);
    Hooks::ChildrenChanged(*parent);
}

bool Object::IsInside(const Object& ancestor) const { return this == &ancestor || (m_Parent && m_Parent->IsInside(ancestor)); }

int Object::SiblingIndex() const {
    return m_Parent ? static_cast<int>(std::ranges::find(m_Parent->m_Children, this) - m_Parent->m_Children.begin()) : 0;
}

void Object::SetSiblingIndex(int index) {
    if (!m_Parent) return;
    auto& siblings = m_Parent->m_Children;
    std::erase(siblings, this);
    // The index counts among the other siblings: with 3 others, 0 is the front and 9 becomes 3,
    // the end.
    siblings.insert(siblings.begin() + Clamp(index, 0, static_cast<int>(siblings.size())), this);
    Lifecycle::TreeChanged();
    Hooks::ChildrenChanged(*m_Parent);
}

uint32_t Object::TreeOrder() const {
    Lifecycle::NumberTree();
    return m_TreeOrder;
}

Component& Object::AddComponent(const ComponentClass& type) {
    Component& component = Attach(type);
    Lifecycle::Wake(component);
    return component;
}

void Object::Deliver(std::string_view name, const ParameterType* type, const void* argument, bool upwards) {
    // Taken first, since a handler may move or destroy this object, and the message still goes up
    // the former way.
    Object* parent = Parent();
    Lifecycle::ForEachComponent(*this, [&](Component& component) {
        // Asked for each component, since the one before may have deactivated the object.
        if (!m_ActiveInTree) return;
        if (const Operation* operation = component.Class().FindOperation(name, type)) {
            return FaultGuard::Run(&component, [&] { operation->Call(component, argument); });
        }
        if (component.Class().FindOperationWithParameter(name)) {
            Log::Fault(Path(), ":", component.Class().name, ".", name, " takes another type of argument");
        }
    });
    if (upwards && parent) parent->Deliver(name, type, argument, true);
}

Object& Object::AppendChild(std::string_view name) {
    Object* child = m_Children.emplace_back(new Object(name));
    child->m_Parent = this;
    return *child;
}

Component& Object::Attach(const ComponentClass& type) {
    Component* component = m_Components.emplace_back(type.make());
    // Set after `make`, so a component's constructor can't use its owner or class yet.
    component->m_Owner = this;
    component->m_Class = &type;
    return *component;
}

void Object::Detach() {
    if (!m_Parent) return;
    WorldMatrix();  // a destroyed object is still asked where it was
    auto& siblings = std::exchange(m_Parent, nullptr)->m_Children;
    // Relies on the parent listing this object: without a match, std::next would go past rend.
    siblings.erase(std::next(std::find(siblings.rbegin(), siblings.rend(), this)).base());
}
