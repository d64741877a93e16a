/*
 * Builds objects and components from the JSON of a scene or template in two passes. Describe walks
 * the nodes, makes the children and components, sets the objects' own keys at once and puts the
 * components' fields into m_Pending; ReadFields then reads these in the same order. A template
 * goes through the same Describe before the other keys of the node that places it, so the placing
 * file has the last word. Each pending entry carries its own source, which decides where its
 * relative paths begin.
 */
#include "engine/objects/scene_builder.h"

namespace {
template <class T>
void Read(T& value, Json json, Reading& reading) {
    Codec<T>::Read(value, json, reading);
}

void ReadField(Component& component, std::string_view name, Json value, Reading& reading) {
    const auto [type, address] = component.Class().FindField(component, name);
    if (!type) return reading.Wrong("unknown field");
    type->read(address, value, reading);
}

// A number turns about z; three numbers about all axes.
Quaternion ReadRotation(Json json, Reading& reading) {
    Vector3 angles;
    if (json.IsList()) {
        Read(angles, json, reading);
    } else {
        Read(angles.z, json, reading);
    }
    return Quaternion::FromAngles(angles);
}

// A number is the same for x and y.
Vector3 ReadScale(Json json, Reading& reading) {
    // The ones matter for what isn't read: the number 2 gives (2, 2, 1), since z isn't touched on
    // that path.
    Vector3 scale{1, 1, 1};
    if (json.IsList()) {
        Read(scale, json, reading);
    } else {
        Read(scale.x, json, reading);
        scale.y = scale.x;
    }
    return scale;
}
}  // namespace

class SceneBuilder::FileReading : public Reading {
public:
    FileReading(SceneBuilder& builder, Source source, const Object& object, const Component* component = nullptr)
        : Reading(source.file, EKind::Content),
          m_Builder(builder),
          m_Root(*source.root),
          m_Object(object),
          m_Component(component) {}

    // An empty path or "." means the root of the source; in a scene file, where that root is
    // hidden, it means the object being read. A leading "/" starts at the scene's root instead:
    // "/Hud/Score" looks for "Hud/Score" from there.
    Object* Resolve(std::string_view path) override {
        if (path.empty() || path == ".") return m_Root.m_IsSceneRoot ? const_cast<Object*>(&m_Object) : &m_Root;
        const bool isFromScene = path.starts_with('/');
        // Noted before the return below, so that a template built without a scene still records
        // it. TemplateCopier depends on this to build such a template afresh for each copy.
        m_Builder.m_RefersToScene |= isFromScene;
        // No fault is reported here: the original of a template has no scene, and the reference is
        // resolved when a copy is built in one.
        if (isFromScene && !m_Builder.m_SceneRoot) return nullptr;
        Object* object = isFromScene ? m_Builder.m_SceneRoot->Child(path.substr(1)) : m_Root.Child(path);
        if (!object) Wrong(Join("no object at \"", path, "\""));
        return object;
    }

protected:
    std::string Place() const override {
        // The component is null while the objects are described, and faults are then placed by the
        // object's path alone.
        return m_Component ? Join(m_Object.Path(), ":", m_Component->Class().name) : m_Object.Path();
    }

private:
    SceneBuilder& m_Builder;
    Object& m_Root;
    const Object& m_Object;
    const Component* m_Component;
};

void SceneBuilder::BuildScene(Object& root, Json content, std::string_view file) {
    SceneBuilder builder;
    builder.m_SceneRoot = &root;
    builder.Describe(root, content, {file, &root});
    builder.ReadFields();
}

void SceneBuilder::BuildTemplate(Object& root, const Template& source, Object* sceneRoot) {
    SceneBuilder builder;
    builder.m_SceneRoot = sceneRoot;
    builder.PlaceTemplate(root, source);
    builder.ReadFields();
    // Only known after ReadFields, as that is where the references are resolved.
    source.m_RefersToScene = builder.m_RefersToScene;
}

void SceneBuilder::Describe(Object& object, Json node, Source source) {
    FileReading reading(*this, source, object);
    if (!reading.Expect(node.IsObject(), "an object")) return;
    // Placed first wherever the key stands in the node, so that the keys below can change what the
    // template brought.
    if (const Json name = node["template"]) {
        const Reading::At at(reading, "template");
        const std::string ownName = object.m_Name;
        Asset<Template> placed;
        Read(placed, name, reading);
        if (placed) PlaceTemplate(object, *placed);
        if (!ownName.empty()) object.m_Name = ownName;
    }
    for (const auto [key, value] : node) {
        const Reading::At at(reading, key);
        // A capital at the start marks a component type; other keys belong to the object itself.
        if (!key.empty() && std::isupper(static_cast<unsigned char>(key[0]))) {
            SetComponents(object, key, value, source, reading);
        } else {
            SetOwnKey(object, key, value, source, reading);
        }
    }
}

void SceneBuilder::PlaceTemplate(Object& object, const Template& placed) {
    // m_Nesting holds just the templates that are being placed at this moment. A that contains B
    // twice is fine, since B is popped in between; A in B in A stops at the second A.
    if (std::ranges::count(m_Nesting, &placed)) return Log::Fault(placed.m_File, ": the template contains itself");
    m_Nesting.push_back(&placed);
    // The template's own name is only a fallback: a child called "Left" stays "Left".
    if (object.m_Name.empty()) object.m_Name = placed.m_Document.Root()["name"].Text();
    // The source changes to the template and this object, so paths in the template begin here and
    // not at the root of the file that places it.
    Describe(object, placed.m_Document.Root(), {placed.m_File, &object});
    m_Nesting.pop_back();
}

void SceneBuilder::SetOwnKey(Object& object, std::string_view key, Json value, Source source, Reading& reading) {
    // Both are dealt with already: the name when the object was made, the template at the top of
    // Describe.
    if (key == "name" || key == "template") return;
    if (key == "position") return Read(object.m_LocalPosition, value, reading);
    if (key == "rotation") return object.SetLocalRotation(ReadRotation(value, reading));
    if (key == "scale") return object.SetLocalScale(ReadScale(value, reading));
    if (key == "active") return Read(object.m_Active, value, reading);
    if (key == "layer") return Read(object.m_Layer, value, reading);
    if (key == "tag") return Read(object.m_Tag, value, reading);
    if (key == "first") return Read(object.m_StartsFirst, value, reading);
    if (key == "children") {
        if (!reading.Expect(value.IsList(), "a list")) return;
        // A child without a name starts with an empty one, which lets its template supply it.
        for (const auto [none, child] : value) Describe(object.AppendChild(child["name"].Text()), child, source);
    } else if (key == "at") {
        if (!reading.Expect(value.IsObject(), "an object")) return;
        // Changes parts that exist by now, such as those of the template placed above. The source
        // stays that of the file with the changes, so references in them begin at its root and not
        // at the template's.
        for (const auto [path, changes] : value) {
            Object* child = object.Child(path);
            if (!child) reading.Wrong(Join("no object at \"", path, "\""));
            if (changes["name"]) reading.Wrong(Join("\"", path, "\" can't be renamed: the template refers to it"));
            if (child) Describe(*child, changes, source);
        }
    } else {
        reading.Wrong("unknown key");
    }
}

// Changes the components of that type which a template has brought, in their order, and adds the rest.
void SceneBuilder::SetComponents(Object& object, std::string_view typeName, Json value, Source source, Reading& reading) {
    const ComponentClass* type = ComponentClass::Named(typeName);
    if (!type || !type->make) return reading.Wrong("unknown component");
    if (object.m_IsSceneRoot) return reading.Wrong("a scene's components belong on its children");
    const auto& components = object.m_Components;
    // Moves on through the components for the whole list, so no component is taken twice. With A,
    // B, A present and three entries for A, the first changes index 0, the second skips B and
    // changes index 2, and the third finds none left and attaches a new one.
    size_t next = 0;
    for (size_t index = 0, count = value.IsList() ? value.Size() : 1; index < count; ++index, ++next) {
        const Json fields = value.IsList() ? value[index] : value;
        if (!reading.Expect(fields.IsObject(), "an object")) return;
        while (next < components.size() && components[next]->m_Class != type) ++next;
        m_Pending.push_back({next < components.size() ? components[next] : &object.Attach(*type), fields, source});
    }
}

// Entries from a template stand before those of the file that places it, so where both set the
// same field the placing file's value is read last and stays.
void SceneBuilder::ReadFields() {
    for (const auto& [component, fields, source] : m_Pending) {
        // Made anew for each entry, because neighbouring entries can come from different files and
        // have different roots.
        FileReading reading(*this, source, component->Owner(), component);
        for (const auto [key, value] : fields) {
            const Reading::At at(reading, key);
            if (key == "on") {
                Read(component->m_On, value, reading);
            } else {
                ReadField(*component, key, value, reading);
            }
        }
    }
}
