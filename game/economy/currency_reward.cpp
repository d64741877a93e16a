/*
 * Presents a reward of coins, diamonds or both in a box while the counters on screen count up.
 * Show fills the box and starts Present, which walks through the states up to Hide; OnClick cuts
 * that short. Enter stores a state and hands it to the virtual OnState, where the subclasses
 * switch faders, glitter, fireworks and input. The counters are held in two lists, where the order
 * decides which one the flying pieces head for. Nothing here pays the reward: the counters are
 * settled from the wallet's balance, so the wallet must hold the reward beforehand.
 */
#include "game/economy/currency_reward.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/core/input/keyboard_input_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_panel.h"
#include "game/economy/purchase/wallet.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/economy/wheel/spin_wheel.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/progression/daily/daily_rewards_pop_up.h"
#include "game/puzzle/screen/effect_screen_fireworks.h"
#include "game/puzzle/screen/effect_screen_glitter.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/pop_up_faders.h"
#include "game/world/map/map_return_manager.h"

RECORD(CurrencyRewardBase::Group, parent, textReward, effectTop, effectBottom)
COMPONENT(CurrencyRewardBase, Component, durationReward, durationPauseBeforeReward, durationPauseBeforeHide, containerScaler,
          leftPosition, centerPosition, rightPosition, diamonds, coins, clickCatcher, OnClick)
COMPONENT(CurrencyReward, CurrencyRewardBase, visualStyleYouWonTitle, visualStyleYouWonLineEffect, textYouWonTitle,
          templateChallengeOverBig, templateChallengeOverSmall)
COMPONENT(CurrencyRewardSongLevelResults, CurrencyRewardBase)
COMPONENT(CurrencyRewardSingle, CurrencyRewardBase, currencyPanelCoins, currencyPanelDiamonds, popUpFader, effectScreenGlitter)

namespace {
constexpr float FanfareVolume = 1.3f;
constexpr float ShortestFireworkWait = 0.15f, LongestFireworkWait = 0.6f;

void EnableStarGlitter(bool enable) {
    const auto glitter = EffectScreenStarGlitter::Instance();
    // While MapReturnManager is at work the glitter is neither started nor stopped from here.
    if (!glitter || MapReturnManager::IsAtWork()) return;
    if (!enable) return glitter->Stop();
    glitter->SetFrontLayer();
    glitter->Play();
}

// The coin beside the number, where the screen shows one.
Object* PictureOfCounter(const std::vector<Ref<CurrencyPanel>>& panels) {
    // The first panel that exists and is active in the tree gives the goal, so PutFirst and
    // PutLast decide between several visible ones. With none visible the goal is null.
    const auto seen =
        std::ranges::find_if(panels, [](const Ref<CurrencyPanel>& panel) { return panel && panel->Owner().IsActiveInTree(); });
    return seen == panels.end() ? nullptr : (*seen)->Owner().Child("Picture");
}

// Each panel goes in front of the one before, so {a, b} ends up as b, a and then the older ones.
// It is erased first because a panel listed twice would be given its reward twice: 50 on 100 would
// count to 200.
void PutFirst(std::vector<Ref<CurrencyPanel>>& known, const std::vector<CurrencyPanel*>& panels) {
    for (CurrencyPanel* panel : panels) {
        std::erase_if(known, [panel](const auto& each) { return each.Get() == panel; });
        known.insert(known.begin(), panel);
    }
}

// A known panel keeps its place, so the counters set through SetCurrencyPanels stay ahead of those
// added here.
void PutLast(std::vector<Ref<CurrencyPanel>>& known, CurrencyPanel* panel) {
    if (std::ranges::none_of(known, [panel](const auto& each) { return each.Get() == panel; })) known.push_back(panel);
}

void CloseAtOnce() {
    if (!IsAnyActive<CurrencyReward>()) return;
    CurrencyReward::Instance()->ForceClose();
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::CurrencyReward, false);
}

const ReconnectionRow reconnection({.turn = EReconnection::CurrencyReward, .close = CloseAtOnce});
}  // namespace

void CurrencyRewardBase::OnStart() {
    // An open box is finished as if clicked when another scene starts to load. That comes before
    // the lists are emptied, because OnClick settles the counters through them.
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) {
        if (IsActive()) OnClick();
        m_CoinsPanel.clear();
        m_DiamondsPanel.clear();
    });
    // Show may already have filled the box before this first start; clearing it then would wipe
    // the reward.
    if (!IsActive()) ClearBox();
}

void CurrencyRewardBase::SetCurrencyPanels(const std::vector<CurrencyPanel*>& coinPanels,
                                           const std::vector<CurrencyPanel*>& diamondPanels) {
    PutFirst(m_CoinsPanel, coinPanels);
    PutFirst(m_DiamondsPanel, diamondPanels);
}

void CurrencyRewardBase::AddCountersBehind(CurrencyPanel* coinPanel, CurrencyPanel* diamondPanel) {
    PutLast(m_CoinsPanel, coinPanel);
    PutLast(m_DiamondsPanel, diamondPanel);
}

void CurrencyRewardBase::SetInputController(WorldInput* input) { m_WorldInput.SetInput(input); }

void CurrencyRewardBase::Show(const Reward& reward) {
    // Asks whether both amounts are given, not whether they are above 0. A pair with 0 coins still
    // takes both sides, and with no text of its own shows "+0"; GiveReward then passes the coins
    // over.
    const bool isPair = reward.diamonds && reward.coins;
    const auto arrange = [&](const Group& group, const std::optional<Amount>& amount, const Object& side) {
        group.parent->SetActive(amount.has_value());
        if (!amount) return 0;
        // A pair puts diamonds on the left and coins on the right, while a single amount stands in
        // the centre.
        group.parent->SetLocalPosition((isPair ? side : *centerPosition).LocalPosition());
        group.textReward->SetText(amount->text.empty() ? Join("+", amount->value) : amount->text);
        return amount->value;
    };
    m_RewardDiamonds = arrange(diamonds, reward.diamonds, *leftPosition);
    m_RewardCoins = arrange(coins, reward.coins, *rightPosition);
    // The routine of an earlier reward would otherwise run on and hide the new one before its
    // time.
    StopRoutines();
    StopCurrencyEffects();
    clickCatcher->SetOn(true);
    Enter(EState::Show);
    Present();
}

Routine CurrencyRewardBase::Present() {
    containerScaler->ScaleUp(Tuner::Instance()->popUpFadeUpTime, true, false);
    SoundManager::Instance()->PlaySoundGetPuzzlePiece(FanfareVolume);
    co_await RealSeconds(Tuner::Instance()->popUpFadeUpTime);
    Enter(EState::PauseBeforeReward);
    co_await RealSeconds(durationPauseBeforeReward);
    Enter(EState::GiveReward);
    GiveReward();
    co_await RealSeconds(durationReward);
    Enter(EState::PauseBeforeHide);
    // Such a box stays in PauseBeforeHide until something from outside closes it, such as OnClick.
    if (IsWaitingForTap()) co_return;
    co_await RealSeconds(durationPauseBeforeHide);
    co_await Hide();
}

void CurrencyRewardBase::GiveReward() {
    // All listed counters count up, though inactive ones ignore the call, while the pieces head
    // for a single one. Both take durationReward, so the number is complete when the flight ends.
    // An amount of 0, which also stands for a currency not given, does nothing.
    const auto give = [this](const Group& group, const std::vector<Ref<CurrencyPanel>>& panels, int amount) {
        if (amount <= 0) return;
        for (const Ref<CurrencyPanel>& panel : panels) {
            if (panel) panel->SetIncrementalChange(amount, durationReward);
        }
        // The counters have started by now; a box that waits for a tap only goes without the
        // flying pieces.
        if (IsWaitingForTap()) return;
        ParticleSystem& pieces = IsFlyingToTop() ? *group.effectTop : *group.effectBottom;
        pieces.goal = PictureOfCounter(panels);
        pieces.duration = durationReward;
        pieces.Play();
    };
    give(diamonds, m_DiamondsPanel, m_RewardDiamonds);
    give(coins, m_CoinsPanel, m_RewardCoins);
    SoundManager::Instance()->PlaySoundRewardGold();
}

Routine CurrencyRewardBase::Hide() {
    // OnClick ignores this state, so a second tap can't start the fade again. Invalid comes only
    // after the fade, when the counters are settled and the box is cleared, since OnState then
    // takes the canvas away and may give the input back.
    Enter(EState::Hide);
    clickCatcher->SetOn(false);
    containerScaler->ScaleDown(Tuner::Instance()->popUpFadeDownTime, false);
    co_await RealSeconds(Tuner::Instance()->popUpFadeDownTime);
    RefreshCurrencyPanels();
    ClearBox();
    Enter(EState::Invalid);
}

void CurrencyRewardBase::OnClick() {
    // Past this test Present is stopped wherever it stands. If the tap comes before GiveReward,
    // the counters never count: one that shows 100 with 150 in the wallet goes straight to 150,
    // unless MapReturnManager is at work.
    if (m_State == EState::Invalid || m_State == EState::Hide) return;
    StopRoutines();
    RefreshCurrencyPanels();
    StopCurrencyEffects();
    // Not awaited, as OnClick is no routine itself: the fade goes on after the return.
    Hide();
}

void CurrencyRewardBase::ForceClose() {
    StopRoutines();
    ClearBox();
    EnableStarGlitter(false);
    if (const auto fireworks = EffectScreenFireworks::Instance(); fireworks && IsActive() && IsWaitingForTap())
        fireworks->Deactivate();
    // Set directly and not through Enter, so OnState doesn't run: input, faders and canvas stay as
    // they are. CloseAtOnce therefore hides the canvas itself.
    m_State = EState::Invalid;
}

// Leaves m_State and the counters alone; those are up to the caller.
void CurrencyRewardBase::ClearBox() {
    StopCurrencyEffects();
    containerScaler->Deactivate();
    containerScaler->ScaleDown(true);
    diamonds.parent->SetActive(false);
    coins.parent->SetActive(false);
    clickCatcher->SetOn(false);
}

void CurrencyRewardBase::StopCurrencyEffects() {
    // Clears all four, because IsFlyingToTop may answer differently now than when the pieces set
    // off.
    for (ParticleSystem* pieces : {diamonds.effectTop, diamonds.effectBottom, coins.effectTop, coins.effectBottom})
        pieces->StopAndClear();
}

void CurrencyRewardBase::RefreshCurrencyPanels() {
    for (const auto* panels : {&m_DiamondsPanel, &m_CoinsPanel}) {
        for (const Ref<CurrencyPanel>& panel : *panels) {
            if (!panel) continue;
            panel->StopIncrementing();
            // StopIncrementing has already put a running count at its end. While MapReturnManager
            // is at work the counter keeps that value instead of jumping to the wallet's whole
            // balance.
            if (!MapReturnManager::IsAtWork()) panel->RefreshCurrency();
        }
    }
}

// The state is stored before OnState runs, so whatever is asked from there sees the new one.
void CurrencyRewardBase::Enter(EState state) { OnState(m_State = state); }

void CurrencyRewardBase::OnState(EState state) {
    if (state != EState::Show && state != EState::Invalid) return;
    const bool isShown = state == EState::Show;
    EnableStarGlitter(isShown);
    // Taking the input on Show depends on MapReturnManager alone. Giving it back on Invalid goes
    // through the virtual MayEnableInput, where a subclass can add reasons to keep it locked.
    const bool isInputOurs = isShown ? !MapReturnManager::IsAtWork() : MayEnableInput();
    if (isInputOurs) EnableWorldInput(!isShown);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::CurrencyReward, isShown);
    if (!isShown && IsAnyShowing<CoinShopPopUp>()) CoinShopPopUp::Instance()->OnFinalizePanelValues();
}

// The coin shop comes first because it outranks the scene: over the hub with the shop showing the
// answer is true, even if the wheel shows as well. Scenes not named here use the bottom effects.
bool CurrencyRewardBase::IsFlyingToTop() const {
    if (IsAnyShowing<CoinShopPopUp>()) return true;
    if (SceneLauncher::IsHub()) return !IsAnyShowing<SpinWheel>();
    return SceneLauncher::IsMap() || SceneLauncher::IsSplash() || SceneLauncher::IsWelcome();
}

bool CurrencyRewardBase::MayEnableInput() const { return !MapReturnManager::IsAtWork(); }

void CurrencyRewardBase::EnableWorldInput(bool enable) {
    if (enable) return m_WorldInput.Release();
    m_WorldInput.Lock();
}

// ---- CurrencyReward

void CurrencyReward::OnCreate() { m_KeyboardInput = &Owner().AddComponent<KeyboardInputController>(); }

void CurrencyReward::OnLateFrame() {
    // Any recognised key acts as a tap; OnClick drops it when no box is up. The input is cleared
    // in each late frame, so that an old key can't close a later box.
    if (m_KeyboardInput->CurrentInput() != EKeyboardInput::Invalid) OnClick();
    m_KeyboardInput->Clear();
}

void CurrencyReward::ShowRewardCoins(int amount, const std::string& currencyText, EVisualStyle style) {
    Show({.coins = Amount{amount, currencyText}}, style);
}

void CurrencyReward::ShowRewardDiamonds(int amount, const std::string& currencyText, EVisualStyle style) {
    Show({.diamonds = Amount{amount, currencyText}}, style);
}

void CurrencyReward::ShowReward(Price reward, const std::string& currencyText, EVisualStyle style) {
    // Any type other than Diamonds is shown as coins.
    if (reward.type == EPriceType::Diamonds) return ShowRewardDiamonds(reward.value, currencyText, style);
    ShowRewardCoins(reward.value, currencyText, style);
}

void CurrencyReward::ShowRewardBoth(int diamondCount, int coinCount, const std::string& currencyDiamondsText,
                                    const std::string& currencyCoinsText, EVisualStyle style) {
    // The amounts go in by position, diamonds before coins. Both have the same type, so swapping
    // them would compile and show the wrong currency.
    Show({Amount{diamondCount, currencyDiamondsText}, Amount{coinCount, currencyCoinsText}}, style);
}

void CurrencyReward::Show(const Reward& reward, EVisualStyle style) {
    // Set before the base's Show starts the routine, because OnState reads it later to decide on
    // the fireworks.
    m_VisualStyle = style;
    visualStyleYouWonTitle->SetActive(style != EVisualStyle::Default);
    visualStyleYouWonLineEffect->SetActive(style == EVisualStyle::YouWonBig);
    textYouWonTitle->SetText(style == EVisualStyle::YouWonBig ? templateChallengeOverBig : templateChallengeOverSmall);
    if (!MapReturnManager::IsAtWork()) TakeCountersOfTheScreen(reward);  // the map's queue keeps them itself
    CurrencyRewardBase::Show(reward);
}

void CurrencyReward::TakeCountersOfTheScreen(const Reward& reward) {
    const auto counters = CurrencyUIManager::Instance();
    if (!counters) return;
    AddCountersBehind(counters->panelCoins, counters->panelDiamonds);
    // Takes the counter back to the balance before the reward, so that GiveReward can count up
    // again: with 150 in the wallet and a reward of 50 it shows 100 and ends at 150. If the wallet
    // were paid only after Show, the counter would start 50 too low.
    if (reward.coins && counters->panelCoins) counters->panelCoins->Decrease(reward.coins->value);
    if (reward.diamonds && counters->panelDiamonds) counters->panelDiamonds->Decrease(reward.diamonds->value);
}

void CurrencyReward::OnState(EState state) {
    CurrencyRewardBase::OnState(state);
    const auto fireworks = EffectScreenFireworks::Instance();
    if (state == EState::Show && m_IsUseFader) DefaultPopUpFader::Instance()->Show(false);
    // Fireworks start together with the counting and belong to the big style alone; on Hide they
    // are stopped whatever the style.
    if (state == EState::GiveReward && m_VisualStyle == EVisualStyle::YouWonBig && fireworks) {
        fireworks->Activate(ShortestFireworkWait, LongestFireworkWait);
    }
    if (state == EState::Hide) {
        // Only on the map does the queue have a say in whether the fader may go. Elsewhere queue
        // is null, and a fader that is showing is hidden along with the box.
        const auto queue = SceneLauncher::IsMap() ? MapReturnManager::Instance() : nullptr;
        if (DefaultPopUpFader::Instance()->IsShowing() && (!queue || queue->IsFadeInAllowed()))
            DefaultPopUpFader::Instance()->Hide(false);
        if (fireworks) fireworks->Deactivate();
    }
    // Going without the fader holds for one showing; the next one has it again.
    if (state == EState::Invalid) m_IsUseFader = true;
}

bool CurrencyReward::IsFlyingToTop() const {
    // In the hub an open song selection also sends the pieces to the bottom effects, even where
    // the base would choose the top.
    return CurrencyRewardBase::IsFlyingToTop() && !(SceneLauncher::IsHub() && IsAnyShowing<SongSelectionPopUp>());
}

// With the daily rewards open or the coin shop showing, the world stays locked after this box has
// closed, since those still lie over it.
bool CurrencyReward::MayEnableInput() const {
    return CurrencyRewardBase::MayEnableInput() && !IsAnyOpen<DailyRewardsPopUp>() && !IsAnyShowing<CoinShopPopUp>();
}

// ---- CurrencyRewardSingle

void CurrencyRewardSingle::OnStart() {
    CurrencyRewardBase::OnStart();
    // This box counts on its own two panels; unlike CurrencyReward it doesn't look for those of
    // CurrencyUIManager.
    SetCurrencyPanels({currencyPanelCoins}, {currencyPanelDiamonds});
    SetInputController(GUIController::Instance()->FindInputController());
}

// Doesn't call the base, so the shared canvas and the star glitter are left alone and
// MapReturnManager isn't asked: the input is locked on Show and released on Invalid. The fader
// leaves as the box starts to shrink, while the glitter plays on until it is gone.
void CurrencyRewardSingle::OnState(EState state) {
    if (state == EState::Show) {
        EnableWorldInput(false);
        popUpFader->Show();
        effectScreenGlitter->Play();
    } else if (state == EState::Hide) {
        popUpFader->Hide();
    } else if (state == EState::Invalid) {
        effectScreenGlitter->Stop();
        EnableWorldInput(true);
    }
}
