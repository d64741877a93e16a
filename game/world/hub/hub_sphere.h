#pragma once

#include "game/types/music_types.h"
#include "game/world/hub/sphere_rotator.h"

class HubWorldObject;

// The planet with the worlds' islands. It opens on the world that the player left.
class HubSphere : public SingletonComponent<HubSphere, SphereRotator> {
public:
    std::vector<Ref<HubWorldObject>> hubWorlds;  // in the order of their list values

    using SphereRotator::OnSwipeLeft;
    using SphereRotator::OnSwipeRight;
    void OnSwipeLeft(int swipeCount) override;
    void OnSwipeRight(int swipeCount) override;
    Routine BringToFocus(EWorldType worldType);  // ends when its last step has begun: then wait while IsRotating()
    void OnSelectCurrent(int forcedSongId = 0);
    void HideIslands();
    void ShowIslands();

    float GetCurrentPositionY(float defaultAngle) const override;
    HubWorldObject& IslandOnFocus() const;

protected:
    void OnStart() override;
    void SetStepRotation() override;
    void OnTurned() override;

private:
    int IndexOf(EWorldType worldType) const;  // the first island's for a world that has none
    void UpdateFocus(bool immediate);
};
