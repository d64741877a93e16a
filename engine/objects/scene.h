#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/objects/object.h"

// A load or unload that was asked for. They are carried out in their order, at the beginning of a frame.
class SceneJob {
public:
    bool IsDone() const { return !m_State || *m_State != EState::Waiting; }
    bool HasFailed() const { return m_State && *m_State == EState::Failed; }

private:
    friend class Scene;
    enum class EState { Waiting, Done, Failed };
    std::shared_ptr<EState> m_State;
};

// The objects of one file: "FirstScreen" is content/scenes/first_screen.json. Any number are loaded side by side.
class Scene {
public:
    enum class ERole {
        Main,    // takes the objects that are made without a parent, and has the main camera
        Beside,  // managers and shared canvases
    };

    static SceneJob Load(std::string_view name, ERole role = ERole::Main);  // done: every OnCreate has run
    static SceneJob Unload(std::string_view name);                          // done: every OnDestroy has run
    static Scene* LoadNow(std::string_view name, ERole role = ERole::Main);
    static Scene* LoadNow(std::string_view name, Json content, ERole role = ERole::Main);
    void UnloadNow();  // its objects are destroyed; it goes itself at the end of the frame

    // The objects of a file below one root, for checks: they never wake.
    static std::unique_ptr<Object> Inspect(std::string_view name);
    static bool Exists(std::string_view name);
    static Scene* Named(std::string_view name);
    static Scene* Main();  // the newest main scene; none between two
    static const std::vector<Scene*>& All();

    const std::string& Name() const { return m_Name; }
    const std::vector<Object*>& Roots() const { return m_Root->Children(); }
    Object* Find(std::string_view path) const { return m_Root->Child(path); }

private:
    friend class Engine;
    friend class Lifecycle;
    friend class Object;
    friend class TemplateCopier;

    static Scene& Open(std::string_view name, ERole role);
    static Object& RootForNewObjects();
    static void RunJobs();
    static void FreeUnloaded();
    static void UnloadAll();

    std::string m_Name;
    ERole m_Role = ERole::Main;
    Object* m_Root = nullptr;  // holds the roots; no search or Parent() shows it
};
