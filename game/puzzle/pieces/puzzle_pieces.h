/*
 * Pop-ups that keep no more state than isOpen: showing sets it, whatever the fader flag says, and
 * clearing resets it. The retry and sequencer queries answer false, and the refresh on scene load
 * does nothing unless a subclass overrides it.
 */
#pragma once

#include "engine/objects/component.h"
#include "game/core/stand_in.h"
#include "game/types/piece_types.h"

class ExitLevelPopUp : public PopUpStandIn<ExitLevelPopUp> {
public:
    virtual void ShowPopUp(bool /*isFaderImmediate*/) { isOpen = true; }
};

class LevelConfirmationPopUp : public PopUpStandIn<LevelConfirmationPopUp> {
public:
    virtual void Clear() { isOpen = false; }
};

class PuzzleSongInfoPopUp : public PopUpStandIn<PuzzleSongInfoPopUp> {
public:
    virtual void ShowPopUp(bool /*isFaderImmediate*/) { isOpen = true; }
    virtual void RefreshContentOnSceneLoad() {}
};

class LevelCompleteCompactPopUp : public PopUpStandIn<LevelCompleteCompactPopUp> {
public:
    virtual bool IsRetryAction() const { return false; }
    virtual bool IsSequencerAction() const { return false; }
};
