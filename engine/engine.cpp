/*
 * Starts a run, drives it frame by frame and takes it down again. RunFrame fixes the order in
 * which the parts of the engine act: clocks and input first, then starts, physics steps and frame
 * hooks, then layout and the picture, and last the freeing of what was destroyed. Most parts are
 * reached through static calls, so that order is what ties them together.
 */
#include "engine/engine.h"

#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/data/http.h"
#include "engine/data/preferences.h"
#include "engine/device/application.h"
#include "engine/device/screen.h"
#include "engine/drawing/animation/animator.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/input/input.h"
#include "engine/input/midi.h"
#include "engine/interface/event_system.h"
#include "engine/interface/layout.h"
#include "engine/time/date_time.h"

#include "engine/objects/lifecycle.h"
#include "engine/objects/routine_scheduler.h"
#include "engine/objects/scene.h"
#include "engine/physics/physics_world.h"
#include "engine/sound/audio.h"

Engine::Engine(const EngineSettings& settings) {
    // Per-run state starts afresh before the settings go in; a reset after them could take them
    // away again.
    PerRunBase::ResetAll();
    Content::SetFolders(settings.contentFolders);
    Files::SetFolder(settings.dataFolder);
    Random::Seed(settings.seed);
    Device::SetPlatform(settings.platform);
    Screen::Set(settings.screenWidth, settings.screenHeight, settings.dpi);
    if (settings.isHeadless) {
        Clock::Set({settings.utcTicks});
        Clock::SetZone(settings.zone);
    } else {
        Midi::UseSystem();
    }
    Clock::BeginFrame();
    Audio::Open(settings.isHeadless);
    Time::EndSteps();
}

Engine::~Engine() {
    // Scenes go while sound and per-run state are still there for their last hooks.
    Scene::UnloadAll();
    Audio::Close();
    Preferences::AwaitThread();
    PerRunBase::ResetAll();
}

void Engine::RunFrame(EPicture picture) {
    Time::BeginFrame();
    Clock::BeginFrame();
    Audio::BeginFrame();

    Scene::RunJobs();
    Http::BeginFrame();
    Application::OnFrameBegin().Raise();
    Midi::BeginFrame();
    // Turns what was reported so far into this frame's input, before starts, steps and hooks ask
    // for it.
    InputFeed::BeginFrame();

    Lifecycle::RunStarts();
    Audio::RunDueActions();
    RunSteps();
    EventSystem::Update();

    Lifecycle::Run(EHook::Frame);
    RoutineScheduler::AfterFrame();
    Animator::AdvanceAll();
    ParticleSystem::AdvanceAll();

    Lifecycle::Run(EHook::LateFrame);
    Audio::Submit();
    Layout::Update();

    if (picture == EPicture::Draw) {
        // Lives until the end of this block, so it covers the drawing and is gone before the
        // end-of-frame routines.
        const SmoothedBodies smoothed;
        Drawing::DrawFrame();
    }

    RoutineScheduler::AtEndOfFrame();
    // Comes after drawing and the last routines, which may still reach objects destroyed in this
    // frame.
    Lifecycle::FreeDestroyed();
    Scene::FreeUnloaded();

    Device::ShowSharingDialogs();
    Application::QuitIfAsked();
}

void Engine::RunSteps() {
    while (Time::BeginStep()) {
        PhysicsWorld& physics = PhysicsWorld::Current();
        physics.BeginStep();
        // Step hooks run ahead of Solve, so what they change in the world counts in this same
        // step; routines run after it and find its result.
        Lifecycle::Run(EHook::Step);
        physics.Solve();
        RoutineScheduler::AfterStep(false);
        physics.EndStep();
    }
    while (Time::BeginServiceStep()) RoutineScheduler::AfterStep(true);
    Time::EndSteps();
}
