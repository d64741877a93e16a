#pragma once

#include "engine/objects/component.h"
#include "engine/objects/recovers.h"
#include "game/types/core_types.h"

class FaderSheets;
class Image;

// Invalid: no fade runs. FadeOutPuzzle leaves the music alone and shows no loading indicator.
enum class ESceneFadeState { Invalid, FadeIn, FadeOut, FadeOutPuzzle };

// The cover over every scene switch. It swallows all touches, and runs on in a paused game.
class SceneFader : public SingletonComponent<SceneFader>, public Recovers {
public:
    Ref<FaderSheets> cover;
    Ref<Image> clickCatcherImage, imageSoftFader;
    Ref<Object> loadingObject;
    std::vector<ESceneType> sceneAutoFades;  // the scenes that SetSceneFadeIn uncovers
    bool isNoMusicFadeOut = false;           // after the next FadeOut the music pauses instead of stopping

    // A FadeIn always ends in the next frame: the scene takes touches while the cover is still sliding away.
    void SetFadeState(ESceneFadeState nextState, bool instant = false);
    void FadeOutUnlessCovered(bool instant = false);
    Routine Cover();  // to be awaited: the same, until nothing is seen any more
    void SetSceneFadeIn();
    void SetSceneFadeIn(ESceneType sceneType);
    void EnableLoadingIndicator(bool enable);
    void ShowSoftFader() { EnableSoftFader(true); }
    void HideSoftFader() { EnableSoftFader(false); }

    bool IsFinishedFading() const { return m_CurrentFadeState == ESceneFadeState::Invalid; }
    bool IsFadedOut() const { return m_IsFadedOut; }  // from the start of a fade-out to the start of a fade-in

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnRoutineFailed(std::string_view routine) override;  // the screen is open, though the cover didn't slide away

private:
    void StartCovering();
    void FinishFade();
    Routine Uncover();
    void EnableSoftFader(bool enable);

    float m_FadeDuration = 0, m_FadeTimer = 0;
    ESceneFadeState m_CurrentFadeState = ESceneFadeState::Invalid;
    bool m_IsFadedOut = false;
};
