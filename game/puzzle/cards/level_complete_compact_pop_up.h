#pragma once

#include "game/puzzle/cards/result_card.h"

class LevelCompletePlayerExpBar;
class ParticleSystem;
class SingleScale;

// The card after a level or a practice run. Its buttons wait until coins and experience have counted up; a tap hurries that.
class LevelCompleteCompactPopUp : public SingletonComponent<LevelCompleteCompactPopUp, ResultCard> {
public:
    std::string templateTutorialComplete, textDailyChallengeCompleted;
    float visualEffectsWaitDuration = 0.15f, visualEffectsDuration = 0.5f;
    Ref<CurrencyRewardItem> rewardExp;
    Ref<LevelCompletePlayerExpBar> expBar;
    Ref<Text> textHeartsUsedAmount, textFeedbackMessage;
    Ref<Object> parentFeedback, parentLevelUpReward, parentButtonSequencer, visualEffectsBlocker;
    Ref<SingleScale> scaleEffectPlayerExpBar;
    Ref<ParticleSystem> particleEffectCoins, particleEffectGems;

    void ShowPopUp(int starCount);  // hand the experience to the LevelCompletePlayerExpBar first
    void OnRetry();
    void OnSequencer();
    void OnEmptyClick();
    bool IsSequencerAction() const { return m_IsSequencerAction; }

private:
    void SetButtons();
    void SetTexts(int starCount);
    static void RefreshMapCounters();
    Routine PlayVisuals();
    void FinishVisuals();

    RoutineHandle m_Visuals;
    int m_RewardCoinsValue = 0;
    bool m_IsSequencerAction = false;
};
