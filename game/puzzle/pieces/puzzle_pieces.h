#pragma once

#include "engine/objects/component.h"
#include "game/composer/composer.h"
#include "game/core/stand_in.h"
#include "game/types/piece_types.h"

// ---- Pools

class CachePuzzleEffects : public StandIn<CachePuzzleEffects> {
public:
    virtual void ShowEffect(EffectType, Vector3 /*position*/, Quaternion /*rotation*/ = {}) {}
    virtual void ShowEffect(EffectType, Vector3 /*position*/, Quaternion /*rotation*/, Vector3 /*localScale*/) {}
    virtual void RefreshCameraSize(float /*cameraSize*/) {}
    virtual void Clear() {}
};

// ---- The puzzle's screen

class PuzzleScreenController : public StandIn<PuzzleScreenController> {
public:
    bool isPuzzleAnswerFirework = false;

    bool IsPuzzleAnswerFirework() const { return isPuzzleAnswerFirework; }
    float GetPuzzleTimeExact() const { return 0; }
};

class CanvasPuzzleManager : public StandIn<CanvasPuzzleManager> {
public:
    virtual void GoToGameSettings() {}  // hides the main canvas
    virtual void GoToPuzzleMain() {}
};

// On the puzzle's camera.
class PuzzleCameraHandler : public SingletonComponent<PuzzleCameraHandler> {
public:
    virtual void DisablePlayerInput() {}
    virtual void EnablePlayerInput() {}
    virtual void SetSwipeScreenBoundsTop() {}  // the present view becomes the limit
    virtual void SetSwipeScreenBoundsBottom() {}
};

// The reward animation of a won piece.
class ContentGetPuzzlePiece : public Component {
public:
    virtual void ShowFinishedEffect() { Owner().SetActive(false); }
};

class PuzzlePauseMenuController : public PopUpStandIn<PuzzlePauseMenuController> {
public:
    virtual void OnPause() { isOpen = !isOpen; }
    virtual void OnButtonPause() { OnPause(); }
    RecordVideo* VideoRecorder() const { return RecordVideo::Instance(); }
};

// ---- Pop-ups and bubbles

class ExitLevelPopUp : public PopUpStandIn<ExitLevelPopUp> {};
class PuzzleStartConfirmationSpeechBubble : public PopUpStandIn<PuzzleStartConfirmationSpeechBubble> {};
class PuzzleEndConfirmationSpeechBubble : public PopUpStandIn<PuzzleEndConfirmationSpeechBubble> {};

class LevelConfirmationPopUp : public PopUpStandIn<LevelConfirmationPopUp> {
public:
    virtual void Clear() { isOpen = false; }
};

class PuzzleSongInfoPopUp : public PopUpStandIn<PuzzleSongInfoPopUp> {
public:
    virtual void ShowPopUp(bool /*isFaderImmediate*/) { isOpen = true; }
    virtual void RefreshContentOnSceneLoad() {}
};

class PuzzleInfoBubbleManager : public StandIn<PuzzleInfoBubbleManager> {
public:
    bool isActive = false;

    bool IsActive() const { return isActive; }
};
