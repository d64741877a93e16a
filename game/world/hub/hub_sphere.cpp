/*
 * Spreads the islands evenly around a turning sphere and keeps the rest of the hub in step with
 * the one in front. A swipe first goes to the base class, which moves the focus at once and starts
 * the timed turn; UpdateFocus then passes the new world on to islands, save, bubble, banner and
 * sky. While the sphere turns, the base calls OnTurned to place the islands again.
 */
#include "game/world/hub/hub_sphere.h"

#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/world/hub/hub_world_banner.h"
#include "game/world/hub/hub_world_notification.h"
#include "game/world/hub/hub_world_object.h"
#include "game/world/sky/sky_manager.h"

COMPONENT(HubSphere, SphereRotator, hubWorlds)

namespace {
constexpr int StepsBeforeTurning = 3;
constexpr float PauseBetweenSteps = 0.25f;

void OpenWorlds() {
    if (!HubSphere::Instance()) return;
    for (const Ref<HubWorldObject>& island : HubSphere::Instance()->hubWorlds) island->RefreshLock();
}

const ReconnectionRow reconnection({.turn = EReconnection::HubPages, .load = OpenWorlds});
}  // namespace

void HubSphere::OnStart() {
    const int count = std::ssize(hubWorlds), first = IndexOf(SaveManager::Instance()->GetLatestAccessedWorld());
    m_SphereRadius = Tuner::Instance()->hubIslandSphereRadius.Current();
    m_RotationStepAngles = 360.f / count;
    m_ItemValueMin = hubWorlds.front()->listValue;
    m_ItemValueMax = hubWorlds.back()->listValue;
    m_CurrentItemOnFocus = hubWorlds.at(first)->listValue;
    // The world in front gets angle 0 and the others follow in list order. With 6 worlds and first
    // 2, island 2 stands at 0, island 3 at 60 and island 1 at 300 degrees.
    for (int step = 0; step < count; ++step) hubWorlds.at((first + step) % count)->Init(*this, step * m_RotationStepAngles);
    UpdateFocus(true);
}

void HubSphere::OnSwipeLeft(int swipeCount) {
    SphereRotator::OnSwipeLeft(swipeCount);
    UpdateFocus(false);
}

void HubSphere::OnSwipeRight(int swipeCount) {
    SphereRotator::OnSwipeRight(swipeCount);
    UpdateFocus(false);
}

Routine HubSphere::BringToFocus(EWorldType worldType) {
    const int count = std::ssize(hubWorlds);
    // Counts the steps both ways round, and the shorter way is taken. With 6 worlds, from index 1
    // to 5, left is 4 and right is 2, so it swipes right twice; a tie goes right.
    const int left = (IndexOf(worldType) - IndexOf(IslandOnFocus().worldType) + count) % count, right = count - left;
    if (left == 0) co_return;
    for (int step = 0; step < StepsBeforeTurning; ++step) co_await Step();
    for (int step = 0; step < std::min(left, right); ++step) {
        if (step > 0) co_await Seconds(PauseBetweenSteps);
        if (left < right) {
            OnSwipeLeft();
        } else {
            OnSwipeRight();
        }
    }
}

void HubSphere::OnSelectCurrent(int forcedSongId) { IslandOnFocus().OnSelect(forcedSongId); }

void HubSphere::HideIslands() {
    for (const Ref<HubWorldObject>& island : hubWorlds) island->HideIsland();
}

void HubSphere::ShowIslands() {
    for (const Ref<HubWorldObject>& island : hubWorlds) island->ShowIsland();
}

float HubSphere::GetCurrentPositionY(float defaultAngle) const {
    return SphereRotator::GetCurrentPositionY(defaultAngle) + Tuner::Instance()->hubIslandOffsetY.Current();
}

// List values must run on without gaps, as their distance from the first serves as the index: with
// a first value of 1, focus 4 is index 3.
HubWorldObject& HubSphere::IslandOnFocus() const { return *hubWorlds.at(m_CurrentItemOnFocus - m_ItemValueMin); }

void HubSphere::SetStepRotation() {
    // A press that began before the turn must not count as a tap once the sphere moves.
    for (const Ref<HubWorldObject>& island : hubWorlds) island->ClearValidClick();
    SphereRotator::SetStepRotation();
}

void HubSphere::OnTurned() {
    for (const Ref<HubWorldObject>& island : hubWorlds) island->RefreshPosition();
}

int HubSphere::IndexOf(EWorldType worldType) const {
    const auto found = std::ranges::find_if(hubWorlds, [&](const auto& island) { return island->worldType == worldType; });
    return found == hubWorlds.end() ? 0 : static_cast<int>(found - hubWorlds.begin());
}

void HubSphere::UpdateFocus(bool immediate) {
    for (const Ref<HubWorldObject>& island : hubWorlds) {
        const bool isOnFocus = island->listValue == m_CurrentItemOnFocus;
        island->SetOnFocus(isOnFocus);
        island->ShowColorElements(isOnFocus, immediate);
        island->EnableAnimations(isOnFocus);
    }
    const EWorldType world = IslandOnFocus().worldType;
    // The immediate call comes from OnStart, which took its world from the save; writing waits for
    // a swipe.
    if (!immediate) SaveManager::Instance()->SaveLatestAccessedWorld(world);
    if (const auto notice = HubWorldNotification::Instance()) notice->CheckNotification(world);
    if (const auto banner = HubWorldBanner::Instance()) banner->SetBanner(world);
    const auto sky = SkyManager::Instance();
    if (sky && immediate) sky->SetHubSkyColor(world);
    // Lasts as long as the turn, whose duration the base swipe has set just before.
    if (sky && !immediate) sky->FadeToWorldColor(world, m_RotationDuration);
}
