#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class MapCameraSwipe;
class MapCharacterSolo;
class SetMusicTrack;

// The life of a map: it is built behind the cover, then uncovered and handed to the player. A subclass lays the levels out.
class MapLayoutController : public Component {
public:
    EWorldType worldType = EWorldType::Natural;
    Ref<SetMusicTrack> setMusicTrack;
    Ref<MapCameraSwipe> cameraSwipeInput;
    Ref<MapCharacterSolo> mapCharacterSolo;

    MapCharacterSolo& PlayerCharacter() const;

    void EnableControls(bool isEnabled);  // fingers in the world
    void EnableEventSystem(bool enable);  // fingers on the interface; they are back when the map goes

protected:
    void OnStart() override;
    void OnDestroy() override;

    virtual void CreateAssets() = 0;
    virtual Routine CreateLayout() = 0;
    virtual void UpdateLevelUnlocks() = 0;
    virtual void UpdateLevelVisuals() = 0;
    virtual void OnRunning() = 0;

private:
    Routine Init();
    void Run();

    bool m_HasLockedInterface = false;
};
