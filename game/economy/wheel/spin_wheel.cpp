/*
 * Runs a wheel of prizes from the opening of its page to the payment. The prize is drawn before
 * the wheel moves, and the turn only leads to it. One state guards both buttons: they are taken in
 * Ready alone, and a spin that ends or fails leads back there. Play runs over many frames: it
 * turns the wheel behind the front blocker, pays, counts the spin, waits for the reward show, and
 * then offers the next spin or closes the page. The spins left and the lock are kept by
 * SaveManager.
 */
#include "game/economy/wheel/spin_wheel.h"

#include "engine/interface/text.h"
#include "engine/sound/audio_source.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/util/number_utils.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_panel.h"
#include "game/economy/currency_reward.h"
#include "game/economy/purchase/wallet.h"
#include "game/flow/settings_pop_up.h"
#include "game/outreach/button_deep_link.h"
#include "game/ui/behaviours/looping.h"
#include "game/ui/popups/blockers.h"
#include "game/world/hub/canvas_hub_manager.h"

RECORD(SpinWheelRewardData, type, amount, rotationAngle, probability)
COMPONENT(SpinWheel, Component, page, currencyManager, rewardData, templateField, spinMarks, transformSpriteWheel, rotationCurve,
          rotationLoopsMin, rotationLoopsMax, rotationDuration, wheelHeadTransform, wheelHeadRotationCurve,
          wheelHeadCurveMaxValue, audioTick, spinButtonScaler, OnClickPlay, OnClickExit)

namespace {
constexpr float FullTurn = 360, LockDownPause = 0.3f, TickVolume = 1.4f;
}  // namespace

void SpinWheel::OnStart() {
    UpdateWheelPrizes();
    page->SetActive(m_IsOpen);
}

void SpinWheel::OnDestroy() {
    // Only Spin has the blocker up; a wheel destroyed in mid-turn never reaches the line in Play
    // that hides it.
    if (m_CurrentState == EState::Spin && BlockerMaskFront::Instance()) BlockerMaskFront::Instance()->Hide();
}

void SpinWheel::UpdateWheelPrizes() {
    for (const SpinWheelRewardData& prize : rewardData) {
        Object& field = Instantiate(*templateField, {.parent = transformSpriteWheel.Get()});
        // Turned against the wheel, so that the angles cancel out under the pointer: a field at
        // -90 on a wheel at 90 stands upright.
        field.SetLocalAngle(-prize.rotationAngle);
        field.Child("Coin")->SetActive(prize.type == EPriceType::Coins);
        field.Child("Diamond")->SetActive(prize.type == EPriceType::Diamonds);
        field.Child("Amount")->Get<Text>()->SetText(Join(prize.amount));
    }
}

void SpinWheel::KeepLock() {
    SaveManager& save = *SaveManager::Instance();
    // More than one whole wait can be left only if the clock went back: with a wait of 60 minutes,
    // 90 left sets the lock anew and 40 left does nothing.
    if (save.GetSpinWheelWaitTicks() > TimeSpan::FromMinutes(Tuner::Instance()->spinWheelWaitMinutes).ticks)
        save.LockDownSpinWheel();
}

// ---- The screen

void SpinWheel::Open() {
    if (std::exchange(m_IsOpen, true)) return;
    if (IsAnyShowing<SettingsPopUp>()) SettingsPopUp::Instance()->ForceClose();
    if (const auto invite = ButtonHubInviteFriends::Instance()) invite->ForceClose();
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Hub, EButtonType::TapHubSpinWheelOnline);
    page->SetActive(true);
    currencyManager->RefreshCurrency();
    GUIController::Instance()->EnableEventSystem(true);
    GUIController::Instance()->EnableInputController(false);
    CanvasHubManager::Instance()->GoToSpinWheel();
    BecomeReady();
}

void SpinWheel::OnClickExit() {
    if (!m_IsOpen || m_CurrentState != EState::Ready) return;
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::SpinWheel, EButtonType::Exit);
    Close();
}

void SpinWheel::Close() {
    m_IsOpen = false;
    page->SetActive(false);
    GUIController::Instance()->EnableInputController(true);
    CanvasHubManager::Instance()->GoToHubMain();
    Wallet::RefreshCounters();
}

void SpinWheel::BecomeReady() {
    m_CurrentState = EState::Ready;
    spinButtonScaler->ScaleWithLooping();
    ShowSpinsLeft(SaveManager::Instance()->SpinWheelAvailableSpins());
}

void SpinWheel::ShowSpinsLeft(int count) {
    for (int index = 0; index < std::ssize(spinMarks); ++index) spinMarks[index]->SetActive(index < count);
}

// ---- A spin

void SpinWheel::OnClickPlay() {
    if (!m_IsOpen || m_CurrentState != EState::Ready) return;
    if (!SaveManager::Instance()->IsSpinWheelOpen()) return Close();  // another device has used the last spin
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::SpinWheel, EButtonType::SpinWheelTapAds);
    Play();
}

const SpinWheelRewardData& SpinWheel::DrawPrize() const {
    std::vector<NumberUtils::RandomSelection> weights;
    for (int index = 0; index < std::ssize(rewardData); ++index) weights.push_back({index, index, rewardData[index].probability});
    // A negative draw becomes row 0; an empty table makes at() throw.
    return rewardData.at(std::max(NumberUtils::GetRandomValue(weights), 0));  // what the weights leave over goes to the first
}

Routine SpinWheel::Play() {
    const SpinWheelRewardData prize = DrawPrize();
    m_CurrentState = EState::Spin;
    spinButtonScaler->Deactivate();
    ShowSpinsLeft(SaveManager::Instance()->SpinWheelAvailableSpins() - 1);
    BlockerMaskFront::Instance()->Show();
    // Whole turns come off, so the wheel ends on the prize after several rounds: 90 degrees with 3
    // loops gives 90 - 1080 = -990, the same position.
    co_await Turn(prize.rotationAngle - FullTurn * static_cast<float>(Random::Int(rotationLoopsMin, rotationLoopsMax)));

    m_CurrentState = EState::Reward;
    // No wait may come between here and the hiding of the blocker: a scene that ended in it would
    // part the payment from the used spin, and OnDestroy doesn't hide the blocker in this state.
    Pay(prize);
    SaveManager::Instance()->DecreaseSpinWheelAvailableSpins();
    BlockerMaskFront::Instance()->Hide();
    while (IsAnyActive<CurrencyReward>()) co_await Frame();
    currencyManager->RefreshCurrency();
    if (SaveManager::Instance()->IsSpinWheelOpen()) co_return BecomeReady();

    m_CurrentState = EState::LockDown;
    co_await Seconds(LockDownPause);
    // OnClickExit accepts only Ready. If the page was closed during the pause, the call does
    // nothing.
    m_CurrentState = EState::Ready;
    OnClickExit();
}

void SpinWheel::OnRoutineFailed(std::string_view) {
    // Without these two calls the blocker would stay up, and the state would stay in Spin, where
    // both buttons refuse.
    BlockerMaskFront::Instance()->Hide();
    BecomeReady();
}

// From where it stands. The pointer is pushed aside by each peg, and ticks.
Routine SpinWheel::Turn(float endAngle) {
    const float startAngle = transformSpriteWheel->LocalAngle(), fieldAngle = FullTurn / static_cast<float>(rewardData.size());
    float lastPeg = std::round(-startAngle / fieldAngle);
    for (float time = 0; time < rotationDuration;) {
        // Cut to the duration, so that the last step asks the curve at exactly 1, whatever the
        // length of the frame.
        time = std::min(time + Time::Delta(), rotationDuration);
        const float angle = std::lerp(startAngle, endAngle, Clamp(rotationCurve.Evaluate(time / rotationDuration), 0.f, 1.f));
        const float fields = -angle / fieldAngle;
        transformSpriteWheel->SetLocalAngle(angle);
        // Only the fraction counts: at -117 degrees and 45 a field, 2.6 fields have passed and the
        // curve is asked at 0.6. Floor keeps it from going below 0 where the angle is positive.
        wheelHeadTransform->SetLocalAngle(wheelHeadRotationCurve.Evaluate(fields - std::floor(fields)) * wheelHeadCurveMaxValue);
        const float peg = std::round(fields);
        // The rounded value changes at half a field: from 2.4 to 2.6 the peg goes from 2 to 3. A
        // frame gives one tick at most, however many pegs it passed.
        if (std::exchange(lastPeg, peg) != peg) audioTick->PlayOneShot(audioTick->Sample(), TickVolume);
        co_await Frame();
    }
}

void SpinWheel::Pay(const SpinWheelRewardData& prize) {
    // MaxCount serves as a blank: nothing is paid or shown, and Play counts the spin all the same.
    if (prize.type == EPriceType::MaxCount) return;
    const Price reward{prize.type, prize.amount};
    Wallet::Earn(reward, EPurchaseCategory::SpinWheel);
    CurrencyReward::Instance()->SetCurrencyPanels({currencyManager->panelCoins}, {currencyManager->panelDiamonds});
    CurrencyReward::Instance()->ShowReward(reward);
}
