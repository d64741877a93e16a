/*
 * Shows the result of a level or practice run and counts its coins and experience up. ShowPopUp
 * settles the coin value, fills the card and starts the PlayVisuals routine, while a blocker stays
 * active. That routine ends in FinishVisuals, and a tap stops it and goes there directly, so the
 * card reaches the same final state either way. Retry and sequencer leave a flag behind and close
 * the card.
 */
#include "game/puzzle/cards/level_complete_compact_pop_up.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/sound_manager.h"
#include "game/economy/currency_panel.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/progression/hud_player_exp_bar.h"
#include "game/progression/level_complete_player_exp_bar.h"
#include "game/puzzle/cards/star_row.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/world/map/linear_path_map_layout_controller.h"

COMPONENT(LevelCompleteCompactPopUp, ResultCard, templateTutorialComplete, textDailyChallengeCompleted, visualEffectsWaitDuration,
          visualEffectsDuration, rewardExp, expBar, textHeartsUsedAmount, textFeedbackMessage, parentFeedback,
          parentLevelUpReward, parentButtonSequencer, visualEffectsBlocker, scaleEffectPlayerExpBar, particleEffectCoins,
          particleEffectGems, OnRetry, OnSequencer, OnEmptyClick)

void LevelCompleteCompactPopUp::ShowPopUp(int starCount) {
    m_RewardCoinsValue = GameController::Instance()->levelCompleteRewardCoins;
    if (SongDataManager::IsCurrentlyOwnSong()) {
        // An own song pays a share, rounded to a whole number: 31 coins with a divider of 4 give
        // 7.75, so 8. Only the card's own value changes; the one in GameController stays whole.
        m_RewardCoinsValue = RoundToInt(static_cast<float>(m_RewardCoinsValue) / Tuner::Instance()->practiceRunCoinsDivider);
    }
    if (m_RewardCoinsValue > 0) ReportCoins(m_RewardCoinsValue);
    if (SceneLauncher::IsMap()) RefreshMapCounters();

    m_IsSequencerAction = false;
    OpenWith(starCount);
    SetButtons();
    SetTexts(starCount);
    rewardCoins->SetValueIncrease(m_RewardCoinsValue);
    rewardExp->SetValueIncrease(expBar->GetPlayerExpGainValue());
    parentLevelUpReward->SetActive(false);
    visualEffectsBlocker->SetActive(true);
    // A routine left from an earlier showing would otherwise go on beside the new one and end its
    // counting early.
    m_Visuals.Stop();
    m_Visuals = PlayVisuals();
}

void LevelCompleteCompactPopUp::SetButtons() {
    const bool isPractice = SongDataManager::IsCurrentlyPracticeMode();
    const bool isSetRun =
        GameController::Instance()->IsStudentPlayPracticeTask() || DailyChallengeManager::Instance()->isDailyChallenge;
    // A map level outside the tutorial offers the retry alone, and free practice offers the
    // sequencer too. A practice task or daily challenge played in practice mode offers neither,
    // nor does a tutorial pack.
    const bool isFree = !SongDataManager::IsCurrentlyTutorialSongPack() && !(isPractice && isSetRun);
    parentButtonRetry->SetActive(isFree);
    parentButtonSequencer->SetActive(isFree && isPractice);
}

void LevelCompleteCompactPopUp::SetTexts(int starCount) {
    textHeartsUsedAmount->SetText(Join(GameController::Instance()->currentMistakes));
    const std::string feedback =
        DailyChallengeManager::Instance()->isDailyChallenge ? textDailyChallengeCompleted : Feedback(starCount);
    textFeedbackMessage->SetText(feedback);
    // The frame around the message goes with it, so that no empty one is left on the card.
    parentFeedback->SetActive(!feedback.empty());
    if (!SongDataManager::IsCurrentlyTutorialSongPack()) return;
    stars->Owner().SetActive(false);
    textBanner->SetText(templateTutorialComplete);
}

// The diamonds for a finished song are in the wallet already; the reward that follows counts them in.
void LevelCompleteCompactPopUp::RefreshMapCounters() {
    // The bar, the counters and the map are each checked, as the refresh has to do without
    // whichever of them doesn't exist.
    if (const auto bar = HudPlayerExpBar::Instance()) bar->RefreshContent();
    const auto counters = CurrencyUIManager::Instance();
    if (!counters) return;
    counters->RefreshCurrency();
    const auto map = LinearPathMapLayoutController::Instance();
    if (map && counters->panelDiamonds) counters->panelDiamonds->Decrease(map->PaidSongDiamonds());
}

Routine LevelCompleteCompactPopUp::PlayVisuals() {
    while (IsFading()) co_await Frame();
    // The delay counts from the end of the fade, not from the opening.
    co_await Seconds(visualEffectsWaitDuration);
    if (m_RewardCoinsValue > 0) {
        particleEffectCoins->Play();
        SoundManager::Instance()->PlaySoundRewardGold();
    }
    // One gain is enough to start all three counters, so a run that brings experience but no coins
    // is still animated. With neither, the card goes straight to its final state.
    if (m_RewardCoinsValue > 0 || expBar->GetPlayerExpGainValue() > 0) {
        rewardCoins->ActivateValueIncrease(visualEffectsDuration);
        rewardExp->ActivateValueIncrease(visualEffectsDuration);
        expBar->Activate(visualEffectsDuration);
        while (rewardCoins->IsValueIncreasing() || rewardExp->IsValueIncreasing() || expBar->IsFillingUp()) co_await Frame();
    }
    FinishVisuals();
}

// Reached from the routine's end and from a tap in the middle of it, so it can't rely on how far
// the counting has come: it stops the coins and skips each counter to its end, whether or not that
// was ever activated.
void LevelCompleteCompactPopUp::FinishVisuals() {
    visualEffectsBlocker->SetActive(false);
    particleEffectCoins->Stop();
    rewardCoins->Skip();
    rewardExp->Skip();
    if (m_RewardCoinsValue > 0) rewardCoins->ShowScaleEffect();
    if (expBar->GetPlayerExpGainValue() > 0) rewardExp->ShowScaleEffect();
    expBar->Skip();
    // The flag is cleared as it is read, so one level-up is celebrated once.
    if (!std::exchange(expBar->isLevelUp, false)) return;
    parentLevelUpReward->SetActive(true);
    scaleEffectPlayerExpBar->ScaleUp();
    particleEffectGems->Play();
    SoundManager::Instance()->PlaySoundPlayerLevelUp();
}

void LevelCompleteCompactPopUp::OnEmptyClick() {
    // A tap during the fade is ignored. Once the visuals are over no routine is running, so later
    // taps can't repeat the sounds and effects.
    if (!m_Visuals.IsRunning() || IsFading()) return;
    // Stopped first, or the routine would come to FinishVisuals a second time.
    m_Visuals.Stop();
    FinishVisuals();
}

void LevelCompleteCompactPopUp::OnRetry() {
    if (!IsOpen()) return;
    const bool isPractice = SongDataManager::IsCurrentlyPracticeMode();
    AnalyticsManager::Instance()->SendButtonEvent(isPractice ? EButtonType::RetryPractice : EButtonType::RetryMapLevel);
    m_IsRetryAction = true;
    Close();
}

void LevelCompleteCompactPopUp::OnSequencer() {
    if (!IsOpen()) return;
    if (SongDataManager::IsCurrentlyPracticeMode()) AnalyticsManager::Instance()->SendButtonEvent(EButtonType::PracticeSequencer);
    // Set before Close, so that whoever reacts to the closing can already ask IsSequencerAction.
    m_IsSequencerAction = true;
    Close();
}
