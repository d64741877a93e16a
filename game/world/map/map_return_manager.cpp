/*
 * Settles what a finished level has brought, then tells it one step at a time. Activate has
 * CreateActions fill a queue, and the routine Run takes actions from its front, waiting for one to
 * end before it shows the next. Actions up to HatGift play over a dark map and the later ones over
 * the open map, so the backdrop is set again before each step. While there are steps to show, Run
 * keeps the input controller off; it gives it back once the queue is empty.
 */
#include "game/world/map/map_return_manager.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_panel.h"
#include "game/economy/currency_reward.h"
#include "game/economy/hats/hat_pop_ups.h"
#include "game/economy/instruments/gift_instrument_pop_up.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/hud_player_exp_bar.h"
#include "game/progression/level_complete_player_exp_bar.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/cards/map_song_complete_pop_up.h"
#include "game/puzzle/screen/effect_screen_glitter.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/popups/pop_up_faders.h"
#include "game/world/map/linear_path_map_layout_controller.h"
#include "game/world/map/map_home_button.h"
#include "game/world/map/map_sign_post.h"

COMPONENT(MapReturnManager, Component, map, popUpFader, mapHomeButton)

namespace {
using enum EMapReturnAction;

constexpr int MostFailures = 9;  // one for each step; what fails for ever is left to the way home

GameController& Game() { return *GameController::Instance(); }
EFirstTimeUserExperience GuideStep() { return SaveManager::Instance()->TutorialState_FTUE(); }
// Relies on the order of the enum: LevelComplete to HatGift count as dark, the walks, the info
// bubble and the tutorial don't. A new action must go on the right side of HatGift.
bool IsOverDarkMap(EMapReturnAction action) { return action <= HatGift; }

template <class Gift>
bool IsWaiting() {
    return Gift::Instance() && Gift::Instance()->IsWaitingToShow();
}

void PayExperience() {
    // The exchange empties the stored reward, so a second call pays 0 and not the same experience
    // again. It is emptied even where 0 is passed on.
    const int exp = std::exchange(Game().levelCompleteRewardExp, 0);
    LevelCompletePlayerExpBar::Instance()->PayExperience(SongDataManager::IsCurrentlyOwnSong() ? 0 : exp);
}

Routine ShowResult() {
    LevelCompleteCompactPopUp& card = *LevelCompleteCompactPopUp::Instance();
    card.ShowPopUp(Game().levelCompleteStars);
    card.Get<BasePopUp>()->HideFader(true);  // the map is dark already
    // After a retry the card itself leaves the map, and the queue ends with the scene.
    while (card.IsShowing() || card.IsRetryAction()) co_await Frame();
}

template <class PopUp>
Routine ShowWithoutFader() {
    // popUpFader is behind the dark steps already, so the pop-up must be told to do without its
    // own before it opens.
    PopUp::Instance()->SetUseFader(false);
    PopUp::Instance()->ShowPopUp();
    while (IsAnyShowing<PopUp>()) co_await Frame();
}

Routine ShowDiamonds(int amount) {
    CurrencyReward& reward = *CurrencyReward::Instance();
    reward.SetCurrencyPanels({}, {CurrencyUIManager::Instance()->panelDiamonds});
    reward.SetUseFader(false);
    reward.ShowRewardDiamonds(amount);
    while (IsAnyActive<CurrencyReward>()) co_await Frame();
}
}  // namespace

void MapReturnManager::OnDestroy() {
    // The scene can go in the middle of the queue, as after a retry, and then Run doesn't reach
    // its own clean-up.
    if (m_IsShowingActions && CommonAssetsManager::Instance()) ShowBackdrop(false);
}

void MapReturnManager::Activate() {
    HudPlayerExpBar::Instance()->RefreshContent();
    CurrencyUIManager::Instance()->RefreshCurrency();
    // The queue must be filled before Run starts, for Run looks at it first to decide whether to
    // lock the input and darken the map.
    CreateActions();
    Run();
}

// ---- What there is to tell

void MapReturnManager::CreateActions() {
    // Lost hearts are shown alone: the return skips experience, gifts and all steps. The queue
    // stays empty, so Run only waits for the scene's fade and finishes.
    if (std::exchange(Game().showLostHeartsPopUp, false)) return LostHeartsPopUp::Instance()->ShowPopUp();

    if (const auto gift = GiftInstrumentPopUp::Instance()) gift->CheckSongCompleteInstrument();
    if (const auto gift = GiftHatPopUp::Instance()) gift->CheckSongCompleteHat();
    const bool isGiftWaiting = IsWaiting<GiftInstrumentPopUp>() || IsWaiting<GiftHatPopUp>();
    const bool isFirstSong = SongDataManager::IsCurrentlyTutorialSongPack() && GuideStep() == EFirstTimeUserExperience::FirstSong;
    if (isFirstSong && !isGiftWaiting && SongDataManager::Instance()->IsSongMapCompleted()) {
        // Done before GuideStep is asked again at the end, so that a tutorial which has just moved
        // on to BackToHub gets its step in this same visit.
        SaveManager::Instance()->AdvanceTutorial_FTUE();
        mapHomeButton->Refresh();
    }
    PayExperience();

    if (std::exchange(Game().showLevelCompletePopUp, false)) m_Actions.push_back(LevelComplete);
    QueueSongEnd(isGiftWaiting);
    if (GuideStep() == EFirstTimeUserExperience::BackToHub) m_Actions.push_back(Tutorial_FTUE);
}

// Adds the dark steps first and the walk after them, so the map is darkened and uncovered just
// once. A waiting gift brings the song's pop-up even if its flag isn't set.
void MapReturnManager::QueueSongEnd(bool isGiftWaiting) {
    if (map->IsSongJustCompleted()) AnalyticsManager::Instance()->SendSongPackCompletedEvent(ReportedPack::Current());
    if (Game().showSongCompletePopUp || isGiftWaiting) m_Actions.push_back(SongComplete);
    if (map->PaidSongDiamonds() > 0) m_Actions.push_back(RewardSongComplete);
    if (IsWaiting<GiftInstrumentPopUp>()) m_Actions.push_back(InstrumentGift);
    if (IsWaiting<GiftHatPopUp>()) m_Actions.push_back(HatGift);

    // Must precede the question below, as Unlock sets the flag it reads. A composer's signpost
    // keeps the flag until the walk; a concert's clears it within the call, and no walk is queued.
    if (isGiftWaiting) map->signpostComposer->Unlock();
    if (!map->signpostComposer->IsShowUnlockVisuals()) return;
    if (!SongDataManager::IsCurrentlyTutorialSongPack()) return m_Actions.push_back(SoloOutroWalk_IsSignPost);
    m_Actions.insert(m_Actions.end(), {SoloOutroWalk_NoSignPost, SoloBubble_Info_TutorialMapComplete});
    mapHomeButton->Owner().SetActive(false);
}

// ---- Telling it

void MapReturnManager::OnRoutineFailed(std::string_view) {
    // Failures 1 to 9 start Run again with what is left in the queue; the tenth doesn't, so a
    // lasting fault can't loop for ever.
    if (++m_Failures <= MostFailures) Run();
}

Routine MapReturnManager::Run() {
    if (!m_Actions.empty()) {
        m_IsShowingActions = true;
        GUIController::Instance()->EnableInputController(false);
        if (IsOverDarkMap(m_Actions.front())) popUpFader->Show(true);
    }
    while (!SceneFader::Instance()->IsFinishedFading()) co_await Frame();
    while (!m_Actions.empty()) {
        const EMapReturnAction action = m_Actions.front();
        // Taken out before it is shown: if the step fails, the restarted Run goes on with the next
        // one and doesn't repeat it.
        m_Actions.pop_front();
        ShowBackdrop(IsOverDarkMap(action));
        co_await Show(action);
    }
    // The flag outlives a failed Run. If the last step fails, the next Run finds the queue empty
    // but still gives the input back here.
    if (std::exchange(m_IsShowingActions, false)) {
        ShowBackdrop(false);
        CurrencyUIManager::Instance()->RefreshCurrency();
        map->EnableEventSystem(true);
        GUIController::Instance()->EnableInputController(true);
    }
    // Reached with an empty queue too, since IsAtWork stays true until this is set.
    m_IsFinishedWithActions = true;
    mapHomeButton->Refresh();
}

Routine MapReturnManager::Show(EMapReturnAction action) {
    switch (action) {
        case LevelComplete: co_await ShowResult(); break;
        case SongComplete: co_await ShowWithoutFader<MapSongCompletePopUp>(); break;
        case RewardSongComplete: co_await ShowDiamonds(map->PaidSongDiamonds()); break;
        case InstrumentGift: co_await ShowWithoutFader<GiftInstrumentPopUp>(); break;
        case HatGift: co_await ShowWithoutFader<GiftHatPopUp>(); break;
        case SoloOutroWalk_IsSignPost:
        case SoloOutroWalk_NoSignPost: co_await WalkToSignpost(); break;
        case SoloBubble_Info_TutorialMapComplete:
            AnalyticsManager::Instance()->SendButtonEvent(EButtonType::InfoBubble_FTUE_MapCompleted);
            break;
        case Tutorial_FTUE:
            mapHomeButton->Refresh();
            map->ActivateTutorial_FTUE();
            m_IsTutorialActivated = true;
            break;
    }
}

Routine MapReturnManager::WalkToSignpost() {
    // ActivateUnlockVisuals only starts the walk. The loop below waits for the signpost to clear
    // its flag on opening, and the interface is held until then.
    map->EnableEventSystem(false);
    map->signpostComposer->ActivateUnlockVisuals();
    while (map->signpostComposer->IsShowUnlockVisuals()) co_await Frame();
    map->EnableEventSystem(true);
}

void MapReturnManager::ShowBackdrop(bool isShown) {
    EffectSongLevelResultsGlitter::ShowBackdrop(isShown);
    // Hiding takes down the fader that Run has put up. The call may come from OnDestroy, when the
    // fader can be gone already, hence the test.
    if (!isShown && popUpFader && popUpFader->IsShowing()) popUpFader->Hide();
}

bool MapReturnManager::IsFadeInAllowed() const {
    // The tutorial step answers no as well, although it plays over the open map.
    return m_Actions.empty() || (!IsOverDarkMap(m_Actions.front()) && m_Actions.front() != Tutorial_FTUE);
}

void MapReturnManager::OnClosePopUp() {
    // Before the tutorial step has run, a closing pop-up changes nothing; after it, each one
    // activates the tutorial again.
    if (m_IsTutorialActivated) map->ActivateTutorial_FTUE();
}
