/*
 * Keeps the list of loaded scenes and carries out the loads and unloads that were asked for. Load
 * and Unload only queue a job and return a SceneJob that shares its state with that job; RunJobs
 * later runs the queue, where LoadNow opens a scene, has SceneBuilder fill its root and wakes it
 * through Lifecycle::Refresh. A scene goes in two stages: UnloadNow takes it off the loaded list
 * and destroys its root, and FreeUnloaded deletes the Scene itself, so pointers to it hold in
 * between.
 */
#include "engine/objects/scene.h"

#include "engine/data/content.h"
#include "engine/objects/fault_guard.h"
#include "engine/objects/lifecycle.h"
#include "engine/objects/object_links.h"
#include "engine/objects/scene_builder.h"

namespace {
struct Scenes {
    // Holds a scene from Open until FreeUnloaded; `loaded` is the part of it that is still in use,
    // oldest first.
    std::vector<std::unique_ptr<Scene>> owned;
    std::vector<Scene*> loaded;
    std::vector<std::function<void()>> jobs;
};
PerRun<Scenes> scenes;

// An underscore goes only between a small letter and a capital: "HUDPanel" becomes
// "scenes/hudpanel.json", and "Level2Boss" becomes "scenes/level2boss.json".
std::string FileOf(std::string_view name) {
    std::string file = "scenes/";
    for (size_t index = 0; index < name.size(); ++index) {
        const auto letter = static_cast<unsigned char>(name[index]);
        if (index > 0 && std::isupper(letter) && std::islower(static_cast<unsigned char>(name[index - 1]))) file += '_';
        file += static_cast<char>(std::tolower(letter));
    }
    return file + ".json";
}
}  // namespace

SceneJob Scene::Load(std::string_view name, ERole role) {
    SceneJob job;
    job.m_State = std::make_shared<SceneJob::EState>();
    // The name is copied because the caller's view may be gone by the time the job runs.
    scenes->jobs.push_back([job, name = std::string(name), role] {
        *job.m_State = SceneJob::EState::Failed;  // also where it throws
        if (LoadNow(name, role)) *job.m_State = SceneJob::EState::Done;
    });
    return job;
}

SceneJob Scene::Unload(std::string_view name) {
    SceneJob job;
    job.m_State = std::make_shared<SceneJob::EState>();
    scenes->jobs.push_back([job, name = std::string(name)] {
        // Looked up when the job runs, not when it is asked for, so a load queued just before it
        // is found.
        Scene* scene = Named(name);
        *job.m_State = scene ? SceneJob::EState::Done : SceneJob::EState::Failed;
        if (scene) scene->UnloadNow();
        Lifecycle::FreeDestroyed();
    });
    return job;
}

Scene* Scene::LoadNow(std::string_view name, ERole role) {
    const JsonDocument document = Content::ReadJson(FileOf(name));
    return document.Root() ? LoadNow(name, document.Root(), role) : nullptr;
}

Scene* Scene::LoadNow(std::string_view name, Json content, ERole role) {
    Scene& scene = Open(name, role);
    try {
        SceneBuilder::BuildScene(*scene.m_Root, content, FileOf(name));
    } catch (...) {
        scene.UnloadNow();  // half a scene never wakes
        throw;
    }
    Lifecycle::Refresh(*scene.m_Root);
    return &scene;
}

void Scene::UnloadNow() {
    // Also the guard against a second call: a scene that is off the list returns here, and its
    // root is destroyed only once.
    if (std::erase(scenes->loaded, this) == 0) return;
    m_Root->Destroy();
    m_Root->m_Links->scene = nullptr;  // a routine may keep the objects' memory for longer than this scene's
}

std::unique_ptr<Object> Scene::Inspect(std::string_view name) {
    std::unique_ptr<Object> root(new Object(name));
    // Set before the build, because SceneBuilder treats components and empty paths differently on
    // a scene's root.
    root->m_IsSceneRoot = true;
    SceneBuilder::BuildScene(*root, Content::ReadJson(FileOf(name)).Root(), FileOf(name));
    return root;
}

bool Scene::Exists(std::string_view name) { return Content::Locate(FileOf(name)).has_value(); }

Scene* Scene::Named(std::string_view name) {
    const auto found = std::ranges::find(All(), name, &Scene::m_Name);
    return found == All().end() ? nullptr : *found;
}

Scene* Scene::Main() {
    // Open appends, so the search from the back meets the newest first.
    const auto found =
        std::find_if(All().rbegin(), All().rend(), [](const Scene* scene) { return scene->m_Role == ERole::Main; });
    return found == All().rend() ? nullptr : *found;
}

const std::vector<Scene*>& Scene::All() { return scenes->loaded; }

Scene& Scene::Open(std::string_view name, ERole role) {
    Scene& scene = *scenes->owned.emplace_back(std::make_unique<Scene>());
    scene.m_Name = name;
    scene.m_Role = role;
    scene.m_Root = new Object(name);
    scene.m_Root->m_IsSceneRoot = true;
    Object::Links::Of(*scene.m_Root).scene = &scene;
    scenes->loaded.push_back(&scene);
    return scene;
}

// Between two main scenes new objects join the oldest scene; before any, one is opened for them.
Object& Scene::RootForNewObjects() {
    if (Scene* main = Main()) return *main->m_Root;
    if (!All().empty()) return *All().front()->m_Root;
    Object& root = *Open("", ERole::Main).m_Root;
    Lifecycle::Refresh(root);
    return root;
}

void Scene::RunJobs() {
    // The queue is emptied before the first job runs; a job that asks for another load fills the
    // new queue, which waits for the next call.
    for (const auto& job : std::exchange(scenes->jobs, {})) FaultGuard::Run(nullptr, job);
}

void Scene::FreeUnloaded() {
    // Every loaded scene is also owned, so equal sizes mean that none is left to free.
    if (scenes->owned.size() == All().size()) return;
    std::erase_if(scenes->owned, [](const auto& scene) { return std::ranges::count(All(), scene.get()) == 0; });
}

void Scene::UnloadAll() {
    do {  // the newest first, so that screens still find their managers
        if (!All().empty()) All().back()->UnloadNow();
        Lifecycle::FreeDestroyed();
    } while (!All().empty());
}
