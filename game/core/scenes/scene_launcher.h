#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"

struct SceneDetails {
    ESceneType type = ESceneType::Core;
    std::string name;
};

// Switches the one main scene, behind a screen that is already covered. Screens go through the GUIController instead.
class SceneLauncher : public SingletonComponent<SceneLauncher> {
public:
    std::string gameLaunchScene = "FirstScreen";  // the start-up loads follow only where it is loaded
    ESceneType commonAssetsScene = ESceneType::CommonAssets, firstGameScene = ESceneType::Splash;
    std::vector<ESceneType> noFadeOutScenes;
    std::vector<SceneDetails> sceneDetails;
    bool enableUnloadSceneAssets = false;  // let go of unused assets at each arrival in the hub

    // Written by a switch, and by tests that load no screen.
    ESceneType currentSceneType = ESceneType::Core, previousSceneType = ESceneType::Core;

    // The questions are static: without a launcher the scene is Core.
    static ESceneType CurrentSceneType() { return Instance() ? Instance()->currentSceneType : ESceneType::Core; }
    static ESceneType PreviousSceneType() { return Instance() ? Instance()->previousSceneType : ESceneType::Core; }
    static bool IsSceneLoading() { return Instance() && Instance()->m_IsSceneLoading; }
    static bool IsSplash() { return CurrentSceneType() == ESceneType::Splash; }
    static bool IsWelcome() { return CurrentSceneType() == ESceneType::WelcomeScreen; }
    static bool IsHub() { return CurrentSceneType() == ESceneType::Hub; }
    static bool IsMap() { return IsMapScene(CurrentSceneType()); }
    static bool IsMapUniversal() { return CurrentSceneType() == ESceneType::MapUniversal; }
    static bool IsPuzzle() { return CurrentSceneType() == ESceneType::Puzzle; }
    static bool IsSequencer() { return CurrentSceneType() == ESceneType::Sequencer; }
    static bool IsConcert() { return CurrentSceneType() == ESceneType::Concert; }

    // Static, so that managers can listen whatever the order in which they wake. The start-up loads raise neither.
    static Event<ESceneType>& OnStartLoading() { return *s_OnStartLoading; }  // with the scene that comes next
    static Event<>& OnFinishLoading() { return *s_OnFinishLoading; }

    void StartGame();                           // again, where a fault has ended it: loads what is still missing
    void LoadSceneAsync(ESceneType sceneType);  // during a switch it is held back, and the last one asked for counts
    bool IsNoFadeOutScene() const;
    void SendScreenVisitEvent() const;
    bool ActivatePrivateStudyModeSignIn();  // true where it opened the account screen for a teacher or a student

    // Pictures of the present scene that are still on their way.
    void IncreaseAddressableLoad() { ++m_AddressableLoadCounter; }
    void DecreaseAddressableLoad() { --m_AddressableLoadCounter; }
    bool IsAddressableLoadFinished() const { return m_AddressableLoadCounter == 0; }

protected:
    void OnStart() override;

private:
    Routine LoadAtStartUp();
    Routine OnLoadScene(ESceneType next);
    Routine UnloadPreviousScene();
    Routine LoadNextScene();
    Routine InitWithNextScene();
    Routine OnTriggerWithNextScene();
    void StayInScene(ESceneType missing);
    void FinishSwitch();
    const std::string& NameOf(ESceneType type) const;  // empty without a row

    static inline PerRun<Event<ESceneType>> s_OnStartLoading;
    static inline PerRun<Event<>> s_OnFinishLoading;

    std::optional<ESceneType> m_HeldBack;
    int m_AddressableLoadCounter = 0;
    bool m_IsSceneLoading = false;
};
