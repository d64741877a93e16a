/*
 * A change in the number of faults starts a watch, which then measures in each frame how long the
 * screen stays locked. IsLocked decides that by probing a grid of points for things that take a
 * tap, and OnFrame adds the frame's time to either the locked or the free seconds while it clears
 * the other. Enough locked time leads to GoHome, enough free time ends the watch. While the launch
 * scene is there, WatchStart uses the same locked seconds to time one step of the start-up
 * instead. CloseAround works apart from the watch, whenever a routine is lost.
 */
#include "game/flow/way_home.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/input/input.h"
#include "engine/interface/control.h"
#include "engine/interface/event_system.h"
#include "engine/objects/fault_guard.h"
#include "engine/objects/hooks.h"
#include "engine/objects/scene.h"
#include "engine/physics/physics.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/splash_screen.h"
#include "game/core/util/presence.h"
#include "game/flow/server_connector_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/pop_up_controller.h"

COMPONENT(WayHome, Component, patience, startPatience, vainTaps)

namespace {
constexpr float SecondsBetweenHubs = 30;
constexpr size_t MostFewThings = 2;     // as a pop-up that only closes, and the fader behind it
// That makes 336 looks at most. On a screen of 1920 by 1080 they are 80 pixels apart across and
// about 77 down.
constexpr int Columns = 24, Rows = 14;  // a step between two looks is smaller than any button

bool IsScreenCovered() {
    const auto fader = SceneFader::Instance();
    return EventSystem::IsLocked() || IsAnyShowing<BlockerMaskFront>() || (fader && fader->IsFadedOut());
}

bool IsStartingUp() { return Scene::Named(SceneLauncher::Instance()->gameLaunchScene); }

// These wait for a disk or a line, and look after their own faults.
bool IsGameBusy() {
    return SceneLauncher::CurrentSceneType() < ESceneType::Hub || SceneLauncher::IsSceneLoading() ||
           ServerConnectorManager::Instance()->IsConnecting();
}

// Climbs from what was hit to the nearest object that handles a press or a click, so a label
// inside a button counts as the button. Null when nothing on the way up does.
Object* TakerOfTap(Object* object) {
    while (object && !Hooks::Takes(*object, EHook::PointerDown) && !Hooks::Takes(*object, EHook::PointerClick)) {
        object = object->Parent();
    }
    return object;
}

// With the input controller on, the first collider found counts as it is. With it off, only one
// that has a handler of its own, or a parent with one, still counts.
Object* ThingInWorld(Vector2 pixel) {
    const Camera* camera = Camera::Main();
    if (!camera) return nullptr;
    const bool isWorldOpen = GUIController::Instance()->IsEnabledInputController();
    for (const Collider* collider : Physics::AllAt(camera->ScreenToWorld(pixel))) {
        Object* object = &collider->Owner();
        if (isWorldOpen) return object;
        if (Object* taker = TakerOfTap(object)) return taker;
    }
    return nullptr;
}

// A rectangle of the interface hides the world behind it: if it takes no tap, the answer is null
// and the world isn't asked. A control that can't be used counts as nothing too.
Object* ThingAt(Vector2 pixel) {
    Object* rectangle = EventSystem::RectangleAt(pixel);
    if (!rectangle) return ThingInWorld(pixel);
    Object* object = TakerOfTap(rectangle);
    const auto control = object ? object->Get<Control>() : nullptr;
    return control && !control->IsUsable() ? nullptr : object;
}

// The world alone holds no way out: an island, a block.
bool IsControl(const Object* object) { return object->Get<Control>(); }

// A close button and a fader make two, which is too few; a third thing makes it enough, provided
// that one of them is a control.
bool AreEnough(const std::vector<Object*>& things) {
    return things.size() > MostFewThings && std::ranges::any_of(things, IsControl);
}

// What takes a tap, as far as that needs to be known.
std::vector<Object*> ThingsToPress() {
    std::vector<Object*> things;
    const Vector2 step(static_cast<float>(Screen::Width()) / Columns, static_cast<float>(Screen::Height()) / Rows);
    // Goes row by row through the middles of the cells and stops as soon as enough is found. Look
    // 25 is column 1, row 1, so its place is 1.5 steps from both edges.
    for (int look = 0; look < Columns * Rows && !AreEnough(things); ++look) {
        const Vector2 place(static_cast<float>(look % Columns) + 0.5f, static_cast<float>(look / Columns) + 0.5f);
        Object* thing = ThingAt({place.x * step.x, place.y * step.y});
        // Neighbouring looks often hit the same object, which must count once.
        if (thing && std::ranges::count(things, thing) == 0) things.push_back(thing);
    }
    return things;
}
}  // namespace

void WayHome::OnCreate() {
    FaultGuard::OnRoutineLost().Add(this, [](const Component& victim) { CloseAround(victim); });
}

// Does nothing for a victim outside a pop-up, or in one that isn't showing.
void WayHome::CloseAround(const Component& victim) {
    const auto popUp = victim.Owner().GetInParents<PopUpController>();
    if (!popUp || !popUp->IsShowing()) return;
    popUp->ForceClose();
    GUIController::Instance()->EnableInputController(true);
    popUp->onClosed.Raise();  // whoever waits for it goes on
}

void WayHome::OnFrame() {
    const int faults = FaultGuard::Count();
    // Stores the new count and compares it with the old one in one go. A fault during a watch
    // clears the free seconds, so the screen has to prove itself for the full time again.
    if (std::exchange(m_KnownFaults, faults) != faults) m_IsWatching = true, m_FreeSeconds = 0;
    // This must come before IsGameBusy, which ends the frame's work in scenes of a type below Hub.
    if (m_IsWatching && IsStartingUp()) return WatchStart();
    // While the game is busy both times stand still; they aren't cleared.
    if (!m_IsWatching || IsGameBusy()) return;
    const bool isLocked = IsLocked();
    // The time has to be unbroken: five locked seconds and then one free frame start again from
    // zero. Unscaled time goes on while the game is paused.
    m_LockedSeconds = isLocked ? m_LockedSeconds + Time::UnscaledDelta() : 0;
    m_FreeSeconds = isLocked ? 0 : m_FreeSeconds + Time::UnscaledDelta();
    if (m_FreeSeconds > patience) m_IsWatching = false;
    // Where nothing can be pressed, time alone decides. Where a few things can, the player must
    // also have tried them in vain, since a pop-up may simply be waiting to be read.
    if (m_LockedSeconds > patience && (m_FewThings.empty() || m_VainTaps >= vainTaps)) GoHome();
}

// Also updates m_FewThings and counts this frame's taps, so it may be called only once a frame.
bool WayHome::IsLocked() {
    if (IsScreenCovered()) {
        m_FewThings.clear();
        return true;
    }
    std::vector<Object*> things = ThingsToPress();
    if (AreEnough(things)) return false;
    // Things of the world without any control count as nothing to press, so that time alone
    // decides.
    if (std::ranges::none_of(things, IsControl)) things.clear();
    const std::vector<Ref<Object>> fewThings(things.begin(), things.end());
    // If the set has changed, something has answered, and the count of vain taps begins anew.
    if (std::exchange(m_FewThings, fewThings) != fewThings) m_VainTaps = 0;
    for (const Touch& touch : Input::Touches()) {
        // A tap counts when the finger is lifted over one of the few things; a tap beside them
        // doesn't.
        if (touch.phase == ETouchPhase::Ended && std::ranges::count(things, ThingAt(touch.position)) > 0) ++m_VainTaps;
    }
    return true;
}

void WayHome::WatchStart() {
    const auto splash = SplashScreen::Instance();
    const StepOfStart step{splash ? splash->CurrentLoadingState() : ELoadingState::LoadingBar,
                           ServerManager::Instance()->State()};
    // Any change of the splash's or the server's state counts as progress and clears the time.
    // Without a splash screen its half of the pair is constant.
    m_LockedSeconds = std::exchange(m_StepOfStart, step) == step ? m_LockedSeconds + Time::UnscaledDelta() : 0;
    if (m_LockedSeconds < startPatience) return;
    // Cleared before acting, so the next remedy has to wait for the full startPatience again.
    m_LockedSeconds = 0;
    if (!ThingsToPress().empty()) return;  // it waits for the player
    // Left to itself, a slow try would put the record's save under a game that has begun with another.
    ServerManager& server = *ServerManager::Instance();
    if (server.IsConnecting() && server.State() != ServerManager::EState::Ready) return server.GiveUp();
    if (splash) return splash->SkipStep();
    SceneLauncher::Instance()->StartGame();
}

void WayHome::GoHome() {
    m_LockedSeconds = 0;
    // Locks are undone first, so that the hub, or the screen that is merely faded in, can be used.
    GUIController::Instance()->EnableEventSystem(true);
    EventSystem::Instance()->SetOn(true);
    GUIController::Instance()->EnableInputController(true);
    FaultGuard::Run(this, [] { ServerConnectorManager::Instance()->CloseCommonAssetScreens(); });
    // The thirty seconds run from the last opening of the hub, as this branch leaves m_WentHomeAt
    // alone. It starts at minus infinity, so the first call always opens the hub.
    if (SceneLauncher::IsHub() && Time::Real() - m_WentHomeAt < SecondsBetweenHubs)
        return SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeIn);  // better than a hub that comes and goes
    m_WentHomeAt = Time::Real();
    GUIController::Instance()->Hub(true);
}
