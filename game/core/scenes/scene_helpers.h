#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"

// Wakes objects of a main scene once it is covered, just before it is unloaded.
class SceneAddressableManager : public SingletonComponent<SceneAddressableManager> {
public:
    std::vector<Ref<Object>> sceneEndAddressableObjects;

    void OnSceneFadeOut();
};

// Uncovers a scene that the launcher leaves covered, where no controller of its own chooses the moment.
class FadeInOnArrival : public Component {
protected:
    void OnFrame() override;
};

// The entries of the GUIController for a button:  "onClick": "Back:SceneExit.Hub"
class SceneExit : public Component {
public:
    void Hub();
    void BackToPrevious();
    void ReturnToMap();  // the hub, where no world was entered
    void GoTo(ESceneType scene);
};
