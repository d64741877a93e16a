#pragma once

#include "game/types/analytics_types.h"
#include "game/types/core_types.h"
#include "game/types/economy_types.h"
#include "game/ui/popups/pop_up_controller.h"

// Shown when the hearts are gone: sells a refill, or waits for one that grows, and leads back to what the player was about to do.
class LostHeartsPopUp : public SingletonComponent<LostHeartsPopUp, PopUpController> {
public:
    Ref<Object> buttonDiamondSide, buttonVideoSide, buttonCoinCenter;  // only the last is shown
    Ref<Text> textDiamondCost, textCoinCost, textDiamondHearts, textCoinHearts, textVideoHearts;
    Ref<Text> textHeartTimer;
    Ref<Object> offerHint;  // a hand for whoever can pay

    void ShowPopUp();
    void ClosePopUp() { CloseFor(EAction::Continue); }
    void Clear();                                                 // at a change of scene
    void SetSelectedLevel(Object& levelButton, int levelNumber);  // starts after a refill, if that button is still there

    void OnBuyWithCoins() { Buy(EPriceType::Coins); }
    void OnBuyWithDiamonds() { Buy(EPriceType::Diamonds); }
    void OnWatchVideo();
    void OnExit() override;
    void BackFromValidVideo();

    int MissingCurrencyValue() const { return m_MissingCurrencyValue; }

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnClosed() override;
    void EnableWorldInput(bool enable) override;

private:
    enum class EAction { Continue, PuzzleExit, MapPlay, MissingCurrency, Video };

    void Buy(EPriceType currency);
    void Pay(int price);
    void CompletePurchase();
    void GoOn();
    void CloseFor(EAction action);
    void SendButtonEvent(EButtonType button, EPriceType balance) const;
    Routine FadeToVideo();

    Ref<Object> m_SelectedLevelButton;
    int m_SelectedLevelNumber = 0, m_MissingCurrencyValue = 0;
    EPriceType m_CurrencyType = EPriceType::Coins;
    EAction m_Action = EAction::Continue;
    ESceneType m_SceneType = ESceneType::Hub;
};
