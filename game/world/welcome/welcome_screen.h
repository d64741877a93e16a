#pragma once

#include "game/ui/canvas_helpers.h"

class DynamicSpeechBubble;
class GradientSky;
class Image;
class PlayerProfileModule;
class PlayerSignInModule;
class SingleScale;
class WelcomeElementZoomIn;

// The first start's pages: the band, the islands, name and age, the account. Who comes back sees the first two.
class WelcomeScreen : public SingletonComponent<WelcomeScreen> {
public:
    // clang-format off
    enum class EState {
        Invalid, StartPause, Addressables, ContentPickers, ReadyPage1, ScreenFadeIn, ShowPage1, ReadyPage2, ShowPage2, ShowPage3,
        ShowPage4, ScreenFadeOut, Finished,
    };
    enum class EInteractiveElement {
        Character_Bass, Character_Guitar, Character_Drums, Character_Misc, Character_Keys,
        Island_Universal, Island_Pop, Island_Classical, Island_Rock, Island_Electronica,
        CoreLoop_SongPack_Play, CoreLoop_SongPack_Perform, CoreLoop_SongPack_Create,
        CoreLoop_MySong_Play, CoreLoop_MySong_Perform, CoreLoop_MySong_Create,
    };
    // clang-format on

    bool isDisablePage_2 = true;
    std::vector<std::vector<Ref<Object>>> pageContents;  // all that shows on each page; a thing may belong to several
    Ref<GradientSky> backgroundGradient;
    std::vector<Color> colorSkyNormal, colorSkySignIn;
    std::vector<Ref<SingleScale>> curtains;  // they draw in on the pages with a form
    std::string textLineFirstScreen, textLineSecondScreen;
    Ref<DynamicSpeechBubble> bubbleFirstScreen, bubbleSecondScreen;

    std::map<EInteractiveElement, std::string> interactiveElementInfo;
    Ref<Image> backgroundFaderImage;  // with a TransparentScale
    Ref<Object> parentZoomIn;         // in front of that fader
    Ref<DynamicSpeechBubble> bubbleZoomIn;

    Ref<PlayerProfileModule> playerProfileModule;
    Ref<PlayerSignInModule> playerSignInModule;
    Ref<Object> buttonAlreadyMember, buttonAlreadyMemberPlayerProfile;

    void OnButtonNext();
    void OnButtonPrevious();
    void OnButtonAlreadyMember() { AskForAccount(EState::ReadyPage1); }
    void OnButtonAlreadyMemberPlayerProfile() { AskForAccount(EState::ShowPage3); }
    void OnPlayerSignInServerDone();
    void RefreshButtonAlreadyMember();
    void RefreshButtonAlreadyMemberPlayerProfile();

    // ---- The element that is shown in front; one at a time
    bool CanPresent() const;
    void Present(WelcomeElementZoomIn& element);
    void EndPresentation();
    void OnClickBackgroundFader();
    void ResetInteractiveElements();
    std::string GetInteractiveElementMessage(EInteractiveElement type) const;

    EState CurrentState() const { return m_CurrentState; }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void SwitchState(EState next);
    void ShowPage(int number);
    void FadeIn();
    void OnButtonNextPage2();
    void AskForProfile();
    void AskForAccount(EState wayBack);
    void Finish();
    Routine FinishFirstRun();

    std::vector<Ref<WelcomeElementZoomIn>> m_InteractiveElements;
    Ref<WelcomeElementZoomIn> m_Presented;
    EState m_CurrentState = EState::Invalid;
    std::optional<EState> m_AlreadyMemberWayBack;  // where that button was tapped
    float m_StartPauseTimer = 0;
};

// Shows or hides all of the welcome.
class CanvasWelcomeManager : public SingletonComponent<CanvasWelcomeManager, CanvasManager> {
public:
    std::vector<Ref<CanvasGroup>> canvases;
    std::vector<Ref<Object>> skyObjects;
    Ref<Object> parentIslands;

    void ShowScreen(bool enable);
};
