#pragma once

#include "engine/objects/component.h"
#include "game/core/input/world_input_lock.h"

class CurrencyPanel;
class EffectScreenGlitter;
class Image;
class KeyboardInputController;
class ParticleSystem;
class PopUpFaderSingle;
class SingleScale;
class Text;
struct Price;

// Presents coins and diamonds that were won: the amounts swell, pieces fly, counters count up, and it goes by itself or
// at a tap. It only shows: crediting the wallet is the caller's job. Template "currency_reward".
class CurrencyRewardBase : public Component {
public:
    enum class EState { Invalid, Show, PauseBeforeReward, GiveReward, PauseBeforeHide, Hide };
    // One currency's part of the box.
    struct Group {
        Ref<Object> parent;
        Ref<Text> textReward;
        Ref<ParticleSystem> effectTop, effectBottom;  // below `parent`; by where the screen has its counters
    };

    float durationReward = 2.5f, durationPauseBeforeReward = 0.35f, durationPauseBeforeHide = 0.5f;
    Ref<SingleScale> containerScaler;
    Ref<Object> leftPosition, centerPosition, rightPosition;
    Group diamonds, coins;
    Ref<Image> clickCatcher;

    void ShowRewardCoins(int amount) { Show({.coins = Amount{amount}}); }
    void ShowRewardDiamonds(int amount) { Show({.diamonds = Amount{amount}}); }
    void ShowRewardBoth(int diamondCount, int coinCount) { Show({Amount{diamondCount}, Amount{coinCount}}); }
    // More counters to count up, until the scene changes. The pieces fly into the first one that is seen: the latest named here.
    void SetCurrencyPanels(const std::vector<CurrencyPanel*>& coinPanels, const std::vector<CurrencyPanel*>& diamondPanels);
    void SetInputController(WorldInput* input);  // is off while it shows; without one the scene's

    void OnClick();
    void ForceClose();  // leaves input, fader and canvas as they are
    bool IsActive() const { return m_State != EState::Invalid; }

protected:
    struct Amount {
        int value = 0;
        std::string text = {};  // empty: the value behind a plus
    };
    struct Reward {
        std::optional<Amount> diamonds = {}, coins = {};
    };

    void OnStart() override;
    void Show(const Reward& reward);
    void AddCountersBehind(CurrencyPanel* coinPanel, CurrencyPanel* diamondPanel);
    EState State() const { return m_State; }

    virtual void OnState(EState state);  // with the shared canvas, glitter and the world's input
    virtual bool IsWaitingForTap() const { return false; }
    virtual bool IsFlyingToTop() const;
    virtual bool MayEnableInput() const;
    void EnableWorldInput(bool enable);

private:
    Routine Present();
    Routine Hide();
    void Enter(EState state);
    void GiveReward();
    void StopCurrencyEffects();
    void RefreshCurrencyPanels();
    void ClearBox();

    std::vector<Ref<CurrencyPanel>> m_CoinsPanel, m_DiamondsPanel;
    WorldInputLock m_WorldInput;
    int m_RewardDiamonds = 0, m_RewardCoins = 0;
    EState m_State = EState::Invalid;
};

// The one of the whole game, on its shared canvas: over the fader, with a title for challenges.
class CurrencyReward : public SingletonComponent<CurrencyReward, CurrencyRewardBase> {
public:
    enum class EVisualStyle { Default, YouWonSmall, YouWonBig };  // the last two stay until a tap

    Ref<Object> visualStyleYouWonTitle, visualStyleYouWonLineEffect;
    Ref<Text> textYouWonTitle;
    std::string templateChallengeOverBig, templateChallengeOverSmall;

    CurrencyReward() { durationReward = 2, durationPauseBeforeReward = 0.2f, durationPauseBeforeHide = 1; }

    void ShowRewardCoins(int amount, const std::string& currencyText = {}, EVisualStyle style = EVisualStyle::Default);
    void ShowRewardDiamonds(int amount, const std::string& currencyText = {}, EVisualStyle style = EVisualStyle::Default);
    void ShowReward(Price reward, const std::string& currencyText = {}, EVisualStyle style = EVisualStyle::Default);
    void ShowRewardBoth(int diamondCount, int coinCount, const std::string& currencyDiamondsText = {},
                        const std::string& currencyCoinsText = {}, EVisualStyle style = EVisualStyle::Default);
    void SetUseFader(bool isUseFader) { m_IsUseFader = isUseFader; }  // for the next reward

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnState(EState state) override;
    bool IsWaitingForTap() const override { return m_VisualStyle != EVisualStyle::Default; }
    bool IsFlyingToTop() const override;
    bool MayEnableInput() const override;

private:
    void Show(const Reward& reward, EVisualStyle style);
    void TakeCountersOfTheScreen(const Reward& reward);  // they count up to the wallet, which holds the reward already

    Ref<KeyboardInputController> m_KeyboardInput;
    EVisualStyle m_VisualStyle = EVisualStyle::Default;
    bool m_IsUseFader = true;
};

// For the results of a song: without fader and title.
class CurrencyRewardSongLevelResults : public SingletonComponent<CurrencyRewardSongLevelResults, CurrencyRewardBase> {};

// For a single screen, with counters, fader and glitter of its own.
class CurrencyRewardSingle : public CurrencyRewardBase {
public:
    Ref<CurrencyPanel> currencyPanelCoins, currencyPanelDiamonds;  // may be none
    Ref<PopUpFaderSingle> popUpFader;
    Ref<EffectScreenGlitter> effectScreenGlitter;

protected:
    void OnStart() override;
    void OnState(EState state) override;
};
