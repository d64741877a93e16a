#pragma once

#include "engine/objects/component.h"
#include "game/core/stand_in.h"

class CanvasHubManager : public StandIn<CanvasHubManager> {
public:
    bool isHubMainCanvasEnabled = true;

    virtual void Init() {}  // shows the main canvas and hides the hub's other screens
    bool IsHubMainCanvasEnabled() const { return isHubMainCanvasEnabled; }
    virtual void GoToEmptyScreen() { isHubMainCanvasEnabled = false; }
    virtual void GoToHubMain() { isHubMainCanvasEnabled = true; }
    virtual void GoToLibrary() {}
    virtual void GoToSongSelection() {}
    virtual void EnableHubParentObject(bool /*enable*/) {}
};

// The widget in the hub's corner; it keeps quiet under a pop-up.
class HubMiniGames : public StandIn<HubMiniGames> {
public:
    virtual void Activate() {}
    virtual void OnOpenPopUp() {}
    virtual void OnClosePopUp() {}
};

// A musician on a map.
class NpcMap : public Component {};

class SkyManager : public StandIn<SkyManager> {
public:
    virtual void SetLevelColor() {}
};

// Shows, step by step, what a map has to tell after a level.
class MapReturnManager : public StandIn<MapReturnManager> {
public:
    bool isFinished = true, isFadeInAllowed = true;

    bool IsFinished() const { return isFinished; }
    bool IsFadeInAllowed() const { return isFadeInAllowed; }
};
