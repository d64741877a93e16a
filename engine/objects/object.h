#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/objects/component_class.h"
#include "engine/objects/layer.h"

class Scene;

enum class EKeep { WorldPlacement, LocalValues };
enum class EFind { Active, AlsoInactive };

// "Tuft 2" is the second "Tuft"; any other name the first of itself.
std::pair<std::string_view, int> SplitNumber(std::string_view name);

// A node of a scene: a name, a placement, children and components.
class Object final : public Referent {
public:
    // Without a parent it joins the main scene.
    static Object& Create(std::string_view name, Object* parent = nullptr);
    // OnDisable runs, then the subtree is gone for every reference and search; OnDestroy follows at the end of the frame.
    void Destroy();

    const std::string& Name() const { return m_Name; }
    void SetName(std::string_view name) { m_Name = name; }
    const std::string& Tag() const { return m_Tag; }
    Layer PhysicsLayer() const { return m_Layer; }
    void SetLayer(Layer layer) { m_Layer = layer; }
    std::string Path() const;  // "Root/…/Name"
    Scene* OwnScene() const;

    bool IsActive() const { return m_Active; }  // its own flag
    bool IsActiveInTree() const { return m_ActiveInTree; }
    void SetActive(bool active);

    // ---- The tree. The order of children is the order of drawing and layout.
    Maybe<Object> Parent() const { return Maybe<Object>(m_Parent && !m_Parent->m_IsSceneRoot ? m_Parent : nullptr); }
    void SetParent(Object* parent, EKeep keep = EKeep::WorldPlacement);  // placed last; none: a root of its scene
    const std::vector<Object*>& Children() const { return m_Children; }  // copy it to destroy or move them in a loop
    void DestroyChildren();
    bool IsInside(const Object& ancestor) const;  // or is that object itself
    int Depth() const { return Parent() ? Parent()->Depth() + 1 : 0; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void PlaceLast() { SetSiblingIndex(INT32_MAX); }
    uint32_t TreeOrder() const;  // rises through all active objects, depth first

    // ---- Placement. A z scale of 0 counts as 1.
    Vector3 LocalPosition() const { return m_LocalPosition; }
    Quaternion LocalRotation() const { return m_LocalRotation; }
    Vector3 LocalScale() const { return m_LocalScale; }
    float LocalAngle() const { return m_LocalRotation.Angles().z; }  // degrees about z, 0 to 360
    void SetLocalPosition(Vector3 position) {
        m_LocalPosition = position;
        Moved();
    }
    void SetLocalPositionXY(Vector2 position) { SetLocalPosition({position, m_LocalPosition.z}); }
    void SetLocalRotation(Quaternion rotation) {
        m_LocalRotation = rotation;
        Moved();
    }
    void SetLocalScale(Vector3 scale) {
        m_LocalScale = scale;
        Moved();
    }
    void SetLocalAngle(float degrees) { SetLocalRotation(Quaternion::AboutZ(degrees)); }

    Vector3 Position() const { return WorldMatrix().origin; }
    Quaternion Rotation() const;
    Vector3 WorldScale() const;  // exact unless a turned object has a stretched parent
    float Angle() const { return Rotation().Angles().z; }
    void SetPosition(Vector3 position);
    void SetPositionXY(Vector2 position) { SetPosition({position, Position().z}); }
    void SetRotation(Quaternion rotation);
    void SetAngle(float degrees) { SetRotation(Quaternion::AboutZ(degrees)); }
    void Translate(Vector3 alongOwnAxes) { SetPosition(Position() + Rotation() * alongOwnAxes); }
    void Rotate(Vector3 degreesAboutOwnAxes);

    const Matrix& WorldMatrix() const {
        if (m_HasMoved) Place();
        return m_World;
    }
    Vector3 ToWorld(Vector3 localPoint) const { return WorldMatrix().Point(localPoint); }
    Vector3 ToLocal(Vector3 worldPoint) const;  // 0 along an axis of scale 0
    // Changes whenever it or an ancestor was placed anew: for caches.
    uint32_t PlacementVersion() const {
        WorldMatrix();
        return m_PlacementVersion;
    }
    // Its local values count from the leader instead of its parent, as a canvas hangs on its camera. None ends that.
    void Follow(Object* leader);

    // ---- Components. Subclasses count, and so do components that are off.
    const std::vector<Component*>& Components() const { return m_Components; }
    Component& AddComponent(const ComponentClass& type);
    template <class T>
    T& AddComponent() {
        return static_cast<T&>(AddComponent(*classOf<T>));
    }
    template <class T>
    Maybe<T> Get() const;
    template <class T>
    std::vector<T*> GetAll() const;
    template <class T>
    Maybe<T> GetInParents() const;  // itself first, here and below
    template <class T>
    Maybe<T> GetInChildren(EFind find = EFind::Active) const;
    template <class T>
    std::vector<T*> GetAllInChildren(EFind find = EFind::Active) const;

    // ---- Searches. Below an object they find inactive ones too; in all scenes only when asked.
    Maybe<Object> Child(std::string_view path) const;                              // "Head/Lid"
    Maybe<Object> DeepChild(std::string_view name) const;                          // direct children first, then depth first
    static Maybe<Object> Find(std::string_view name, EFind find = EFind::Active);  // or a path whose first name is searched
    static std::vector<Object*> FindAllWithTag(std::string_view tag);
    template <class T>
    static Maybe<T> FindFirst(EFind find = EFind::Active);
    template <class T>
    static std::vector<T*> FindAll(EFind find = EFind::Active);

    // ---- Messages: call the operation of that name on all components of an active object. No receiver is no error.
    void Send(std::string_view operation) { Deliver(operation, nullptr, nullptr, false); }
    void SendUpwards(std::string_view operation) { Deliver(operation, nullptr, nullptr, true); }
    template <class Argument>
    void Send(std::string_view operation, const Argument& argument) {
        Deliver(operation, &parameterTypeOf<Argument>, &argument, false);
    }
    template <class Argument>
    void SendUpwards(std::string_view operation, const Argument& argument) {
        Deliver(operation, &parameterTypeOf<Argument>, &argument, true);
    }

private:
    friend class Component;
    friend class Lifecycle;
    friend class Scene;
    friend class SceneBuilder;
    friend class TemplateCopier;
    friend std::default_delete<Object>;
    struct Links;

    explicit Object(std::string_view name);
    ~Object();

    // These two call no hook: trees are built first, and woken as a whole.
    Object& AppendChild(std::string_view name);
    Component& Attach(const ComponentClass& type);
    void Detach();

    void Moved() {
        if (m_HasMoved) return;
        m_HasMoved = true;
        if (!m_Children.empty() || m_Links) PassMoveOn();
    }
    void PassMoveOn();
    void Place() const;
    const Object* Base() const;  // what its local values count from
    Quaternion Mirrored(Quaternion rotation) const;
    void EndFollowing();

    // Shows each component to `isLast` until that answers true; with no root, those of all scenes.
    using Visitor = bool (*)(Component&, void* result);
    static bool Visit(const Object* root, EFind find, Visitor isLast, void* result);
    template <class T>
    static T* FirstBelow(const Object* root, EFind find);
    template <class T>
    static std::vector<T*> AllBelow(const Object* root, EFind find);
    void Deliver(std::string_view operation, const ParameterType* type, const void* argument, bool upwards);

    Vector3 m_LocalPosition;
    mutable bool m_HasMoved = true;
    bool m_Active = true, m_ActiveInTree = false;
    Layer m_Layer;
    std::vector<Object*> m_Children;  // owned, as the components are
    Quaternion m_LocalRotation;
    Vector3 m_LocalScale{1, 1, 1};
    mutable uint32_t m_PlacementVersion = 0, m_TreeOrder = 0;
    bool m_IsSceneRoot = false, m_IsLeaving = false, m_StartsFirst = false;
    mutable Matrix m_World;
    Object* m_Parent = nullptr;
    std::vector<Component*> m_Components;
    std::string m_Name, m_Tag;
    std::unique_ptr<Links> m_Links;  // what few objects have
};

template <class T>
T* As(Component* component);

template <class T>
Maybe<T> Object::Get() const {
    for (Component* component : m_Components) {
        if (T* found = As<T>(component)) return Maybe<T>(found);
    }
    return nullptr;
}

template <class T>
std::vector<T*> Object::GetAll() const {
    std::vector<T*> all;
    for (Component* component : m_Components) {
        if (T* found = As<T>(component)) all.push_back(found);
    }
    return all;
}

template <class T>
Maybe<T> Object::GetInParents() const {
    const Maybe<T> found = Get<T>();
    return found || !m_Parent ? found : m_Parent->GetInParents<T>();
}

template <class T>
T* Object::FirstBelow(const Object* root, EFind find) {
    T* first = nullptr;
    Visit(
        root, find, [](Component& component, void* result) { return !!(*static_cast<T**>(result) = As<T>(&component)); }, &first);
    return first;
}

template <class T>
std::vector<T*> Object::AllBelow(const Object* root, EFind find) {
    std::vector<T*> all;
    const Visitor collect = [](Component& component, void* result) {
        if (T* found = As<T>(&component)) static_cast<std::vector<T*>*>(result)->push_back(found);
        return false;
    };
    Visit(root, find, collect, &all);
    return all;
}

template <class T>
Maybe<T> Object::GetInChildren(EFind find) const {
    return Maybe<T>(FirstBelow<T>(this, find));
}
template <class T>
std::vector<T*> Object::GetAllInChildren(EFind find) const {
    return AllBelow<T>(this, find);
}
template <class T>
Maybe<T> Object::FindFirst(EFind find) {
    return Maybe<T>(FirstBelow<T>(nullptr, find));
}
template <class T>
std::vector<T*> Object::FindAll(EFind find) {
    return AllBelow<T>(nullptr, find);
}
