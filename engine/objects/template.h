#pragma once

#include "engine/data/asset.h"
#include "engine/objects/object.h"

// A file below content/templates/, named without ".json". A field for one is an Asset<Template>.
class Template {
public:
    static std::shared_ptr<Template> Load(std::string_view name);

    const std::string& Name() const { return m_Name; }
    // Its objects, to read from: they stand in no scene and never wake.
    const Object& Original() const;

private:
    friend class SceneBuilder;
    friend class TemplateCopier;

    std::string m_Name, m_File;
    JsonDocument m_Document;
    mutable std::unique_ptr<Object> m_Original;  // built when first asked for
    mutable bool m_RefersToScene = false;
};

// Where a copy goes: {parent}, {.position = p} or nothing. It keeps the original's local values unless told otherwise.
struct CopyPlace {
    Object* parent = nullptr;         // none: the main scene
    std::optional<Vector3> position;  // in the world
    std::optional<Quaternion> rotation;
};

// A copy of the subtree under the same name, with the fields that COMPONENT lists. References inside it point into the
// copy. If it is active, OnCreate and OnEnable have run when this returns.
Object& Instantiate(const Object& original, const CopyPlace& place = {});
Object& Instantiate(const Template& original, const CopyPlace& place = {});
Object* Instantiate(std::string_view templateName, const CopyPlace& place = {});  // none, with a warning, if it is missing

// Makes a pooled copy as new: listed fields, on flags, layers, tags, and the children's placements and active flags.
// The root keeps its name, position, parent and active flag; events keep their handlers; what was added later stays.
// Children are known by their names: references to one that was renamed, moved away or destroyed become none.
void ResetFromTemplate(Object& copy, const Object& original);
void ResetFromTemplate(Object& copy, const Template& original);
