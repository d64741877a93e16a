#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"
#include "game/types/music_types.h"

class WorldInput;

// The one way into another main scene: an entry sets what that scene reads, covers the screen and starts the launcher.
// It also holds the switches with which pop-ups and effects keep fingers off the world and the interface.
class GUIController : public SingletonComponent<GUIController> {
public:
    static constexpr std::string_view WorldInputName = "Cross Platform Input Controller";

    // Until the screen is covered, a later request takes the place of an earlier one. During a switch it is held back.
    void FadeToNextScene(ESceneType nextScene);
    void SetForceSceneFadeOut(bool isForced) { m_IsForceSceneFadeOut = isForced; }  // also from a scene without a fade-out
    bool IsSwitchRequested() const { return m_IsWaitingToFadeOut || m_IsFadingOutScreen || m_SongPackSelection.IsRunning(); }

    // ---- Entries
    void WelcomeScreen() { FadeToNextScene(ESceneType::WelcomeScreen); }
    void Hub() { FadeToNextScene(ESceneType::Hub); }
    void Hub(bool isForceSceneFadeOut);
    void MapScreen(EWorldType world);
    void ReturnToMap(bool isForceSceneFadeOut = false);  // of the current world
    void Puzzle() { FadeToNextScene(ESceneType::Puzzle); }
    void Concert() { FadeToNextScene(ESceneType::Concert); }
    void Performance(int songPackId);
    void CustomSongPackPerformance(int songPackId);
    void MySongPerformance(const std::string& songId);
    void PracticeModePerformance();
    void Sequencer() { FadeToNextScene(ESceneType::Sequencer); }
    void YoutubePlayer();
    void CheatActivation(ECheatType cheatType);
    void BackToPrevious();
    static std::optional<ESceneType> MapOf(EWorldType world);  // none for a world that has none

    // The current song pack: to its concert the first time, else to its map; in the tutorial to the first puzzle.
    void SongPackSelected(ESongDifficulty difficulty = ESongDifficulty::Easy, ESongMode mode = ESongMode::Default);
    // The same at once, without fade and concert: for reloading a screen after a reconnection.
    void SongPackSelectedAsyncLoading(ESongDifficulty difficulty = ESongDifficulty::Easy, ESongMode mode = ESongMode::Default);

    // ---- The scene's world input, and the interface's
    WorldInput* FindInputController();  // none where the scene has none
    void EnableInputController(bool enable);
    bool IsEnabledInputController();
    void EnableEventSystem(bool enable);
    void SetPixelDragTreshold(int pixels);
    void ResetPixelDragTreshold();
    bool IsGameUiActive() const;  // something lies over the hub

protected:
    void OnFrame() override;

private:
    void StartFadeOut();
    void OnLoadNextScene();

    Ref<WorldInput> m_WorldInput;
    RoutineHandle m_SongPackSelection;
    ESceneType m_NextScene = ESceneType::Hub;
    std::optional<float> m_DefaultPixelDragTreshold;
    bool m_IsForceSceneFadeOut = false, m_IsWaitingToFadeOut = false, m_IsFadingOutScreen = false, m_NeedsCover = false;
};
