#include "engine/engine.h"

#include "engine/data/content.h"

#include "engine/objects/lifecycle.h"
#include "engine/objects/routine_scheduler.h"
#include "engine/objects/scene.h"
#include "engine/sound/audio.h"

Engine::Engine(const EngineSettings& settings) {
    PerRunBase::ResetAll();
    Content::SetFolders(settings.contentFolders);
    Random::Seed(settings.seed);
    Audio::Open(settings.isHeadless);
    Time::EndSteps();
}

Engine::~Engine() {
    Scene::UnloadAll();
    Audio::Close();
    PerRunBase::ResetAll();
}

void Engine::RunFrame([[maybe_unused]] EPicture picture) {
    Time::BeginFrame();
    Audio::BeginFrame();

    Scene::RunJobs();
    // (HTTP answers, MIDI, device input)

    Lifecycle::RunStarts();
    Audio::RunDueActions();
    RunSteps();
    // (interface events)

    Lifecycle::Run(EHook::Frame);
    RoutineScheduler::AfterFrame();
    // (animators, particles)

    Lifecycle::Run(EHook::LateFrame);
    Audio::Submit();
    // (layout)

    // (drawing)

    RoutineScheduler::AtEndOfFrame();
    Lifecycle::FreeDestroyed();
    Scene::FreeUnloaded();
}

void Engine::RunSteps() {
    while (Time::BeginStep()) {
        Lifecycle::Run(EHook::Step);
        // (solver, contacts)
        RoutineScheduler::AfterStep(false);
    }
    while (Time::BeginServiceStep()) RoutineScheduler::AfterStep(true);
    Time::EndSteps();
}
