#pragma once

#include "game/world/map/map_layout_controller.h"

class ExclamationSpawner;
class LevelButton;
class MapScenery;
class MapSignPost;

// Stands the levels of a song along a path from left to right, with the concert's signpost on the way, and the composer's
// and the rival at its end. It opens what the save allows, and shows where the player stands.
class LinearPathMapLayoutController : public SingletonComponent<LinearPathMapLayoutController, MapLayoutController> {
public:
    Ref<Object> levelButton;  // inactive; each level is a copy of it
    Ref<MapSignPost> signpostConcert, signpostComposer;
    Ref<Object> transformNPCAntagonist;
    Ref<MapScenery> scenery;
    Ref<Object> parentLevelContainer;  // where the path begins
    std::vector<float> pathHeights;    // of the levels above that, over and over; none: a straight path
    float leftBoundaryMarginX = 3;
    bool isCameraZoomedIn = false, isSkyClouds = true;
    Ref<Object> tutorialTapBackToHub;  // may be none
    Ref<ExclamationSpawner> tutorialExclamationBackToHub;

    int GetLatestPlayedLevel() const;
    Vector3 GetLevelPosition(int levelIndex) const;
    const std::vector<Ref<LevelButton>>& LevelButtons() const { return m_LevelButtons; }
    // Both for this visit only: a retry puts the badge off to the next, but completes and pays nothing again.
    bool IsSongJustCompleted() const { return m_IsSongJustCompleted; }
    int PaidSongDiamonds() const { return m_PaidSongDiamonds; }

    void ShowWhatHasCome();  // from another device
    void FocusOnCurrentLevel();
    void UpdateSelectedLevelEffect();
    bool LevelUnlockCheckConcertSignpost(int levelToUnlock);  // true where that level opens the concert
    void ActivateTutorial_FTUE();

protected:
    void CreateAssets() override;
    Routine CreateLayout() override;
    void UpdateLevelUnlocks() override;
    void UpdateLevelVisuals() override;
    void OnRunning() override;

private:
    int LevelCount() const { return std::ssize(m_LevelButtons); }
    void CreateLevelObject(int level, bool isLast);
    void PlaceSignposts();
    void UnlockAfterLevel();
    void OpenSignposts();
    bool IsLastLevelDone() const;
    void RefreshLevelStates();
    void Focus(float x);

    std::vector<Ref<LevelButton>> m_LevelButtons;
    int m_PaidSongDiamonds = 0;
    bool m_IsSongJustCompleted = false;
};
