#pragma once

#include "engine/objects/component.h"

// Turns a scene or template file into objects, without waking them. For the engine only.
// All objects and components are made first and their fields read afterwards, so that references can point forwards.
class SceneBuilder {
public:
    static void BuildScene(Object& root, Json content, std::string_view file);
    // Without a scene's root, references that begin with "/" stay none.
    static void BuildTemplate(Object& root, const Template& source, Object* sceneRoot);

private:
    struct Source {
        std::string_view file;
        Object* root;  // where its references begin
    };
    struct Pending {
        Component* component;
        Json fields;
        Source source;
    };
    class FileReading;

    void Describe(Object& object, Json node, Source source);
    void PlaceTemplate(Object& object, const Template& placed);
    void SetOwnKey(Object& object, std::string_view key, Json value, Source source, Reading& reading);
    void SetComponents(Object& object, std::string_view typeName, Json value, Source source, Reading& reading);
    void ReadFields();

    Object* m_SceneRoot = nullptr;
    bool m_RefersToScene = false;
    std::vector<Pending> m_Pending;
    std::vector<const Template*> m_Nesting;
};
