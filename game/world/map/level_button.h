#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"

class LinearPathMapLayoutController;
class LoopingScale;
class ParticleSystem;
class SingleScale;
class Sprite;
class SpriteRenderer;
class WorldText;

// A level's drum with its number, locked or open.
class LevelMarker : public Component {
public:
    std::vector<Asset<Sprite>> stateSprites;  // locked, open
    Ref<SpriteRenderer> spriteLevelMarker;
    Ref<Object> padlock;
    Ref<WorldText> textLevelNumber;
    Color numberColorLocked, numberColorUnlocked;

    void SetPlaceholder(int levelNumber, bool isUnlocked);
};

// One that is only looked at.
class LevelButtonPlaceholder : public LevelMarker {
public:
    int levelNumber = 1;
    bool isUnlocked = false;

protected:
    void OnStart() override { SetPlaceholder(levelNumber, isUnlocked); }
};

// One level on the map, with its stars and musicians. A tap asks whether to play it.
class LevelButton : public LevelMarker {
public:
    std::vector<Ref<Object>> iconStarEmpty, iconStarFull;
    Ref<LoopingScale> loopingScale;
    float levelUnlockWaitScaleDuration = 0.25f, levelUnlockDoneScaleDuration = 1.2f;
    Vector2 levelUnlockWaitScaleValue, levelUnlockDoneScaleValue;
    Ref<SingleScale> levelUnlockScale;
    Ref<ParticleSystem> levelUnlockEffect, selectedLevelEffectRing;
    Ref<Object> specialLevelBeamOfLight;      // with its glitter
    std::vector<Ref<Object>> musicianPlaces;  // in the order in which they are taken
    Ref<Object> playerPosition;

    void Init(LinearPathMapLayoutController& map, int levelNumber, bool isLastMapLevel);
    void UnlockLevel();  // if it is locked: in the save at once, on the screen after the return queue
    void UpdateVisuals();
    bool SetLatestLevelEffects();  // true for the level that is next to be played
    void ShowSelectedLevelEffect(bool enable);
    void OnColliderTouchUp(Object* clicker);

    int LevelNumber() const { return m_LevelNumber; }
    LevelState FirstPuzzleState() const;
    bool IsWaitingToOpen() const { return m_ShowUnlockVisuals; }

private:
    void ShowLevelCharacter();
    void SetLevelToBeUnlocked();
    Routine ShowUnlockVisuals();
    void ShowStarRanking(int stars);
    void HideStarRanking();
    void Pulse(float duration, Vector2 scale);

    Ref<LinearPathMapLayoutController> m_Map;
    int m_LevelNumber = 0;
    bool m_ShowUnlockVisuals = false;
};

// The light over the last level: the brighter, the nearer the camera.
class MapSpecialLevelBeam : public Component {
protected:
    void OnLateFrame() override;
};
