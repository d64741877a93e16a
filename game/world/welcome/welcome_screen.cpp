/*
 * Runs the welcome as a state machine, from the covered start through the pages to the hub or the
 * first song. OnFrame leaves the states that wait for a timer, loading, a fade or a saved profile,
 * while the buttons and the sign-in's answer leave the pages. Each change goes through
 * SwitchState, which does the work of entering a state and reports it. ShowPage resets the zoomed
 * elements and swaps the visible objects. Present and EndPresentation share m_Presented, which
 * keeps a second element from being tapped to the front.
 */
#include "game/world/welcome/welcome_screen.h"

#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/loading_time_utils.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/behaviours/transparent_scale.h"
#include "game/ui/bubbles/speech_bubbles.h"
#include "game/world/sky/gradient_sky.h"
#include "game/world/welcome/player_profile_module.h"
#include "game/world/welcome/welcome_element_zoom_in.h"

ENUM(WelcomeScreen::EState, Invalid, StartPause, Addressables, ContentPickers, ReadyPage1, ScreenFadeIn, ShowPage1, ReadyPage2,
     ShowPage2, ShowPage3, ShowPage4, ScreenFadeOut, Finished)
ENUM(WelcomeScreen::EInteractiveElement, Character_Bass, Character_Guitar, Character_Drums, Character_Misc, Character_Keys,
     Island_Universal, Island_Pop, Island_Classical, Island_Rock, Island_Electronica, CoreLoop_SongPack_Play,
     CoreLoop_SongPack_Perform, CoreLoop_SongPack_Create, CoreLoop_MySong_Play, CoreLoop_MySong_Perform, CoreLoop_MySong_Create)
COMPONENT(WelcomeScreen, Component, isDisablePage_2, pageContents, backgroundGradient, colorSkyNormal, colorSkySignIn, curtains,
          textLineFirstScreen, textLineSecondScreen, bubbleFirstScreen, bubbleSecondScreen, interactiveElementInfo,
          backgroundFaderImage, parentZoomIn, bubbleZoomIn, playerProfileModule, playerSignInModule, buttonAlreadyMember,
          buttonAlreadyMemberPlayerProfile, OnButtonNext, OnButtonPrevious, OnButtonAlreadyMember,
          OnButtonAlreadyMemberPlayerProfile, OnClickBackgroundFader, RefreshButtonAlreadyMember, ResetInteractiveElements)
COMPONENT(CanvasWelcomeManager, CanvasManager, canvases, skyObjects, parentIslands, ShowScreen)

namespace {
constexpr float StartPauseDuration = 0.15f, SkyFadeDuration = 0.5f;
constexpr int ProfilePage = 3, SignInPage = 4;
constexpr std::string_view TutorialId = "Welcome_Screen";

SaveManager& Save() { return *SaveManager::Instance(); }
bool IsAtFirstSong() { return Save().TutorialState_FTUE() == EFirstTimeUserExperience::FirstSong; }
bool IsSignedIn() { return PlayerSignInManager::Instance()->IsSocialLoggedIn(); }

// Tells whether page 3 leads on to the sign-in page or straight to the fade-out.
bool IsSignInOffered() {
    if (IsSignedIn()) return false;
    // With several accounts or in study mode, the private study mode alone decides, and the
    // connection isn't asked.
    if (Save().IsMultiAccountEnabled() || Save().IsStudyModeEnabled()) return Save().IsPrivateStudyMode();
    return ServerManager::Instance()->IsOnlineConnection() && ServerManager::Instance()->HasServer();
}

bool IsMemberAsked() {
    return ServerManager::Instance()->HasServer() && PlayerSignInManager::Instance()->IsShowButtonAlreadyMember();
}

void GiveFirstSong() {
    AnalyticsManager::Instance()->SendTutorialCompleteEvent(TutorialId);
    const int firstPack = SongDataManager::Instance()->GetFirstSongPack(EWorldType::Natural);
    Save().PurchaseSongPack(firstPack, ESongDifficulty::Tutorial, ESongMode::Default);
    TrophyRoadManager::Instance()->SetPlayerLevelUp(1);
    GameController::Instance()->SkipTutorialPuzzles();
}

void GoToHub() {
    SceneFader& fader = *SceneFader::Instance();
    fader.isNoMusicFadeOut = !fader.IsFadedOut();  // behind a cover the wish would be left for the next switch
    GUIController::Instance()->Hub();
}
}  // namespace

// ---- The states

void WelcomeScreen::OnStart() {
    // Elements of hidden pages are inactive at this point, but they must be in the list too, or
    // Present and ResetInteractiveElements would miss them.
    for (auto* element : Object::FindAll<WelcomeElementZoomIn>(EFind::AlsoInactive)) m_InteractiveElements.push_back(element);
    EndPresentation();
}

void WelcomeScreen::OnFrame() {
    using enum EState;
    const bool isFading = !SceneFader::Instance()->IsFinishedFading();
    switch (m_CurrentState) {
        case Invalid: return SwitchState(StartPause);
        case StartPause:
            m_StartPauseTimer -= Time::UnscaledDelta();  // a pause must not keep the screen covered
            if (m_StartPauseTimer <= 0) SwitchState(Addressables);
            return;
        case Addressables:
            if (SceneLauncher::Instance()->IsAddressableLoadFinished() && !SceneLauncher::IsSceneLoading())
                SwitchState(ContentPickers);
            return;
        case ContentPickers: return SwitchState(ReadyPage1);
        // Entering ReadyPage1 has already set up the page; the fade-in begins one frame later.
        case ReadyPage1: return SwitchState(ScreenFadeIn);
        case ScreenFadeIn:
            if (!isFading) SwitchState(ShowPage1);
            return;
        case ReadyPage2: return SwitchState(ShowPage2);
        case ShowPage3:
            // The save runs in the module, so its result is polled each frame and then handled
            // like a tap on Next.
            if (playerProfileModule->ProfileSaveSuccess()) OnButtonNext();
            return;
        case ScreenFadeOut:
            if (!isFading) SwitchState(Finished);
            return;
        default: return;
    }
}

void WelcomeScreen::SwitchState(EState next) {
    using enum EState;
    // Set before the work below, which reads it: ShowPage resets the elements, and one that is in
    // front then calls EndPresentation, which picks a bubble by state. On the way from page 1 to
    // page 2 the state is already ReadyPage2, so the first page's bubble isn't brought up again.
    m_CurrentState = next;
    // This leans on the enum's order: the range from ShowPage1 to ShowPage4 also contains
    // ReadyPage2, which is therefore taken out by name. A new state put between them would get
    // input as well.
    GUIController::Instance()->EnableInputController(next >= ShowPage1 && next <= ShowPage4 && next != ReadyPage2);
    switch (next) {
        case StartPause:
            AnalyticsManager::Instance()->SendTutorialStartEvent(TutorialId);
            m_StartPauseTimer = StartPauseDuration;
            break;
        case ReadyPage1: ShowPage(1); break;
        case ScreenFadeIn: FadeIn(); break;
        case ReadyPage2:
            ShowPage(2);
            bubbleSecondScreen->Show(textLineSecondScreen);
            break;
        case ShowPage3: ShowPage(ProfilePage); break;
        case ShowPage4: ShowPage(SignInPage); break;
        case ScreenFadeOut: SceneFader::Instance()->FadeOutUnlessCovered(); break;
        case Finished: Finish(); break;
        default: break;
    }
    AnalyticsManager::Instance()->SendWelcomeScreenEvent(next);
}

void WelcomeScreen::ShowPage(int number) {
    ResetInteractiveElements();
    // Pages are numbered from 1, the vector from 0; at throws for a page that has no entry.
    const std::vector<Ref<Object>>& shown = pageContents.at(number - 1);
    for (const std::vector<Ref<Object>>& page : pageContents) {
        for (const Ref<Object>& object : page) {
            // Each object is tested against the shown page, not against the list it was found in.
            // One that belongs to pages 1 and 2 is visited twice and gets the same answer both
            // times, so the order of the pages doesn't matter.
            object->SetActive(std::ranges::count(shown, object.Get(), &Ref<Object>::Get) > 0);
        }
    }
    backgroundGradient->FadeToColors(number == SignInPage ? colorSkySignIn : colorSkyNormal, SkyFadeDuration);
    for (const Ref<SingleScale>& curtain : curtains) {
        if (number >= ProfilePage) {
            curtain->ScaleUp();
        } else {
            curtain->ScaleDown();
        }
    }
    playerProfileModule->ShowContent(number == ProfilePage);
    // Returning here keeps m_AlreadyMemberWayBack, which AskForAccount sets just before the switch
    // and the sign-in page still needs. Any other page clears it below.
    if (number == SignInPage) return playerSignInModule->Open();
    m_AlreadyMemberWayBack.reset();
    // Hidden on each page but the sign-in page, where this line isn't reached;
    // RefreshButtonAlreadyMember has to be called to bring it back.
    buttonAlreadyMember->SetActive(false);
    RefreshButtonAlreadyMemberPlayerProfile();
}

void WelcomeScreen::FadeIn() {
    bubbleFirstScreen->Show(textLineFirstScreen);
    // With no cover there is nothing to fade in, and ScreenFadeIn ends as soon as OnFrame finds no
    // fade running.
    if (!SceneFader::Instance()->IsFadedOut()) return;
    if (Tuner::Instance()->outputScenePreloadDuration) LoadingTimeUtils::OutputLoadingTime("WELCOME PRELOAD");
    SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeIn);
}

void WelcomeScreen::Finish() {
    if (Save().IsScreenVisitedNewWelcomeScreen()) return GoToHub();
    FinishFirstRun();
}

// Ends the first run only. The songs get the artist's name before the scene is left, and the
// visited flag set here makes later runs take the short way in Finish and OnButtonNextPage2.
Routine WelcomeScreen::FinishFirstRun() {
    co_await playerProfileModule->OnUpdatePlayerArtistName();
    if (IsAtFirstSong()) GiveFirstSong();
    Save().SetScreenVisitedNewWelcomeScreen(true);
    Save().FixOldTutorialMapFlow();
    // Read anew instead of kept from above, so the choice follows the tutorial state as the calls
    // in between have left it.
    if (IsAtFirstSong()) co_return GUIController::Instance()->SongPackSelected();
    GoToHub();
}

// ---- The buttons

void WelcomeScreen::OnButtonNext() {
    using enum EState;
    switch (m_CurrentState) {
        case ShowPage1:
            if (isDisablePage_2) return OnButtonNextPage2();
            return SwitchState(ReadyPage2);
        case ShowPage2: return OnButtonNextPage2();
        case ShowPage3: return SwitchState(IsSignInOffered() ? ShowPage4 : ScreenFadeOut);
        case ShowPage4:
            // Without a way back the page was reached by Next, and the welcome ends. From page 1's
            // button the way back is ReadyPage1, which sets that page up again. From page 3 it
            // goes through AskForProfile, so that the form is given the existing name again.
            if (m_AlreadyMemberWayBack == ShowPage3) return AskForProfile();
            return SwitchState(m_AlreadyMemberWayBack.value_or(ScreenFadeOut));
        default: return;
    }
}

void WelcomeScreen::OnButtonNextPage2() {
    // Who comes back isn't asked for name, age or account and goes to Finished directly, without
    // the ScreenFadeOut state.
    if (Save().IsScreenVisitedNewWelcomeScreen()) return SwitchState(EState::Finished);
    if (Tuner::Instance()->isSkipWelcomePlayerProfile) return SwitchState(EState::ScreenFadeOut);
    AskForProfile();
}

void WelcomeScreen::OnButtonPrevious() {
    switch (m_CurrentState) {
        case EState::ShowPage2: return SwitchState(EState::ReadyPage1);
        case EState::ShowPage3: return SwitchState(EState::ReadyPage2);
        case EState::ShowPage4: return AskForProfile();
        default: return;
    }
}

void WelcomeScreen::AskForProfile() {
    // The form must have the old name before SwitchState shows it.
    if (Save().IsPlayerArtistNameExist())
        playerProfileModule->GiveOldPlayerName(UserSongManager::Instance()->FindPlayerArtistName());
    SwitchState(EState::ShowPage3);
}

// Opens the sign-in page out of turn for someone who already has an account. The way back serves
// twice: Next returns to it, and its mere presence tells OnPlayerSignInServerDone that this is a
// member.
void WelcomeScreen::AskForAccount(EState wayBack) {
    if (m_CurrentState != EState::ShowPage1 && m_CurrentState != EState::ShowPage3) return;
    if (playerProfileModule->IsSavingProfile()) return;
    m_AlreadyMemberWayBack = wayBack;
    SwitchState(EState::ShowPage4);
}

void WelcomeScreen::OnPlayerSignInServerDone() {
    // An answer that arrives after the page was left must not move the welcome on.
    if (m_CurrentState != EState::ShowPage4) return;
    const bool isMember = std::exchange(m_AlreadyMemberWayBack, std::nullopt).has_value();
    if (!IsSignedIn()) return;
    // A member may have skipped the form, so an account without a name or with age 0 leads back to
    // it. From there, being signed in, IsSignInOffered is false and Next goes to the fade-out.
    // With both present, the form isn't needed.
    if (isMember && (!Save().IsPlayerArtistNameExist() || Save().PlayerAge() == 0)) return AskForProfile();
    playerProfileModule->SavePlayerProfileNameAge();
    SwitchState(EState::ScreenFadeOut);
}

void WelcomeScreen::RefreshButtonAlreadyMember() { buttonAlreadyMember->SetActive(IsMemberAsked()); }

void WelcomeScreen::RefreshButtonAlreadyMemberPlayerProfile() { buttonAlreadyMemberPlayerProfile->SetActive(IsMemberAsked()); }

// ---- The element in front

bool WelcomeScreen::CanPresent() const {
    return !m_Presented && (m_CurrentState == EState::ShowPage1 || m_CurrentState == EState::ShowPage2);
}

void WelcomeScreen::Present(WelcomeElementZoomIn& element) {
    // An element still on its way back is put behind at once, so that only the new one stands
    // before the fader. The caller raises its own element after this call.
    for (const Ref<WelcomeElementZoomIn>& other : m_InteractiveElements) other->PushToBehindFader();
    m_Presented = &element;
    backgroundFaderImage->blocksTouches = true;
    backgroundFaderImage->Get<TransparentScale>()->ScaleUp();
    for (const auto& line : {bubbleFirstScreen, bubbleSecondScreen}) line->Hide();  // one speaks at a time
    bubbleZoomIn->Show(GetInteractiveElementMessage(element.elementType));
}

// Also called at the start and by each ZoomOut, so it must work with nothing in front. The page's
// own line returns only in ShowPage1 or ShowPage2; in other states both stay as they are.
void WelcomeScreen::EndPresentation() {
    m_Presented = nullptr;
    backgroundFaderImage->blocksTouches = false;
    backgroundFaderImage->Get<TransparentScale>()->ScaleDown();
    bubbleZoomIn->Hide();
    if (m_CurrentState == EState::ShowPage1) bubbleFirstScreen->Show();
    if (m_CurrentState == EState::ShowPage2) bubbleSecondScreen->Show();
}

void WelcomeScreen::OnClickBackgroundFader() {
    // A tap beside the element counts as a tap on it: OnClick finds it in front, zooms it out and
    // thereby clears m_Presented.
    if (m_Presented) m_Presented->OnClick();
}

void WelcomeScreen::ResetInteractiveElements() {
    for (const Ref<WelcomeElementZoomIn>& element : m_InteractiveElements) element->OnReset();
}

std::string WelcomeScreen::GetInteractiveElementMessage(EInteractiveElement type) const {
    // A type without a text gives an empty line, where at alone would throw.
    return interactiveElementInfo.contains(type) ? interactiveElementInfo.at(type) : "";
}

void CanvasWelcomeManager::ShowScreen(bool enable) {
    for (const Ref<CanvasGroup>& canvas : canvases) {
        if (enable) {
            EnableCanvas(*canvas);
        } else {
            DisableCanvas(*canvas);
        }
    }
    for (const Ref<Object>& object : skyObjects) object->SetActive(enable);
    parentIslands->SetActive(enable);
}
