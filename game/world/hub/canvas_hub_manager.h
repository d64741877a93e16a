#pragma once

#include "game/ui/canvas_helpers.h"

class OfflineIcon;

// Shows one of the hub's screens at a time. Islands and buildings belong to the main one.
class CanvasHubManager : public SingletonComponent<CanvasHubManager, CanvasManager> {
public:
    Ref<Object> hubParentObject;
    Ref<CanvasGroup> canvasHubMain;
    Ref<CanvasGroup> canvasSongSelection, canvasSpinWheel, canvasLibrary, canvasUserGroups, canvasScoreboards;  // may be none
    std::vector<Ref<Object>> skyObjects;
    std::vector<Ref<Object>> hubSprites;  // with all that is below them, texts and colliders too
    std::vector<Ref<OfflineIcon>> scriptOfflineIcon;

    void Init();
    void GoToHubMain() { GoTo(canvasHubMain, EBackdrop::World); }
    void GoToSongSelection() { GoTo(canvasSongSelection, EBackdrop::Sky); }
    void GoToSpinWheel() { GoTo(canvasSpinWheel, EBackdrop::None); }
    void GoToLibrary() { GoTo(canvasLibrary, EBackdrop::None); }
    void GoToUserGroups() { GoTo(canvasUserGroups, EBackdrop::None); }
    void GoToScoreboards() { GoTo(canvasScoreboards, EBackdrop::None); }
    void GoToEmptyScreen(bool isEnableSky = true) { GoTo(nullptr, isEnableSky ? EBackdrop::Sky : EBackdrop::None); }
    void ShowHubCanvas(bool enable);
    void ShowInAppMessage();  // if one is ready, and the guide allows it

    void EnableHubParentObject(bool enable) { hubParentObject->SetActive(enable); }
    void EnableSky(bool enable);
    void EnableHubOfflineIcons(bool enable);
    void EnableHubSprites(bool enable);
    void EnableHubIslandTutorialHand(bool enable);

    bool IsHubMainCanvasEnabled() const;
    static bool IsGameUiActive();  // something lies over the hub, or it is being left: its things take no touch

private:
    enum class EBackdrop { None, Sky, World };

    void GoTo(const Ref<CanvasGroup>& layer, EBackdrop backdrop);
    void ShowOnly(const Ref<CanvasGroup>& layer);
    void EnableWorld(bool enable);
};
