/*
 * Runs the reward calendar from opening to payment. Open leads to RefreshSlots, which draws the
 * days and, if a reward is due, starts a wait that ends with the collect card. Closing that card
 * calls CollectReward, which records the day, pays and refreshes again, now bringing back the exit
 * and the timer. The log-in calendar is asked anew at each step whether a reward is due, as that
 * can change meanwhile.
 */
#include "game/progression/daily/daily_rewards_pop_up.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_reward.h"
#include "game/economy/purchase/wallet.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/progression/daily/daily_reward_collect_pop_up.h"
#include "game/progression/daily/daily_reward_slot.h"
#include "game/progression/daily/log_in_date_manager.h"
#include "game/ui/exclamation_manager.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(DailyRewardsPopUp, PopUpController, durationRewardCollectPause, contentSlots, contentTimer, buttonExit, slot)

namespace {
LogInDateManager& Calendar() { return *LogInDateManager::Instance(); }
// Day counts start at 1 and the table at 0, so day 1 reads row 0. An empty table throws.
const DailyRewardsData& DueReward() { return DailyRewardsManager::Instance()->DataArray().at(Calendar().DayCount() - 1); }

void Pay(const DailyRewardsData& day) {
    const bool isGems = day.GetRewardType() == EDailyRewardType::Gems;
    const Price reward{isGems ? EPriceType::Diamonds : EPriceType::Coins, day.GetRewardAmount()};
    Wallet::Earn(reward, EPurchaseCategory::DailyReward, Join("DailyReward_", Enum::Name(reward.type), "_", reward.value));
    CurrencyReward::Instance()->ShowReward(reward);
}
}  // namespace

void DailyRewardsPopUp::OnCreate() {
    // A closed calendar needs no redraw here, since Open does one.
    Calendar().onRewardDue.Add(this, [this] {
        if (IsOpen()) RefreshSlots();
    });
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) {
        // The card lies over the calendar and goes first.
        if (IsAnyShowing<DailyRewardCollectPopUp>()) DailyRewardCollectPopUp::Instance()->ForceClose();
        if (IsShowing()) ForceClose();
    });
}

void DailyRewardsPopUp::Open() {
    if (IsShowing()) return;
    // Opened from the welcome scene, the calendar doesn't count as visited, and the hub button
    // keeps its exclamation mark.
    if (!SceneLauncher::IsWelcome()) {
        SaveManager::Instance()->SetScreenVisitedDailyRewards(true);
        ExclamationManager::Instance()->RemoveExclamationType(EExclamationType::Hub_Button_DailyRewards);
    }
    HubWidgets::OnOpenPopUp();
    if (const auto hub = CanvasHubManager::Instance()) hub->EnableHubIslandTutorialHand(false);
    PopUpController::Open();
    RefreshSlots();
}

void DailyRewardsPopUp::RefreshSlots() {
    const bool isDue = Calendar().IsNextDayLogIn();
    // Slots are made once and then reused, so a table loaded later doesn't change the rewards they
    // show.
    if (m_DaySlots.empty()) CreateSlots();
    for (const Ref<DailyRewardSlot>& day : m_DaySlots) day->Refresh(Calendar().DayCount(), isDue);
    // A due reward has to be taken first: the exit is hidden, and OnExit refuses too.
    buttonExit->SetActive(!isDue);
    contentTimer->SetActive(!isDue);
    if (isDue) WaitForCollection();
}

void DailyRewardsPopUp::CreateSlots() {
    for (int day = 1; const DailyRewardsData& reward : DailyRewardsManager::Instance()->DataArray()) {
        m_DaySlots.push_back(Instantiate(*slot, {.parent = contentSlots.Get()}).Get<DailyRewardSlot>());
        m_DaySlots.back()->Init(day++, reward);
    }
}

// Holds the card back until the calendar has faded in, no scene is loading and an earlier reward
// has finished showing. The pause after that leaves time for things to change, hence the second
// look at the calendar.
Routine DailyRewardsPopUp::WaitForCollection() {
    while (IsFading() || SceneLauncher::IsSceneLoading() || CurrencyReward::Instance()->IsActive()) co_await Frame();
    co_await RealSeconds(durationRewardCollectPause);
    if (!Calendar().IsNextDayLogIn()) co_return RefreshSlots();  // a reconnection has told that another device took it
    DailyRewardCollectPopUp::Instance()->ShowPopUp(DueReward());
}

void DailyRewardsPopUp::CollectReward() {
    // Asked again at the moment of payment, so a call with nothing due pays nothing and just
    // redraws the days.
    if (Calendar().IsNextDayLogIn()) {
        Calendar().SaveLogInDate();
        AnalyticsManager::Instance()->SendDailyRewardCollectEvent(Calendar().DayCount());
        Pay(DueReward());
        // Comes last, after the date has been saved and the reward paid.
        SaveManager::Instance()->FlushData();
    }
    RefreshSlots();
}

void DailyRewardsPopUp::OnExit() {
    if (!IsOpen() || Calendar().IsNextDayLogIn()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::DailyRewards, EButtonType::Exit);
    Close();
}

void DailyRewardsPopUp::OnClosed() {
    const auto hub = CanvasHubManager::Instance();
    // Everything below belongs to the hub, so elsewhere closing ends here.
    if (!hub) return;
    hub->EnableHubIslandTutorialHand(true);
    HubWidgets::OnClosePopUp();
    // At most one thing follows the calendar: the sign-in, else the weekly reward, else the hub's
    // message. If the sign-in takes over, the weekly flag stays set for the next closing.
    if (SceneLauncher::Instance()->ActivatePrivateStudyModeSignIn()) return;
    if (std::exchange(isGiveWeeklyChallengeReward, false)) return DailyChallengeManager::Instance()->ShowWeeklyChallengeReward();
    hub->ShowInAppMessage();
}
