#pragma once

#include "game/ui/popups/pop_up_controller.h"

class CurrencyRewardItem;
class StarRow;

// What the two cards of a finished level share. Stars, time and coins are saved before it opens. The caller waits while
// IsShowing(), and looks after the world's input itself.
class ResultCard : public PopUpController {
public:
    std::string titleLevel, titlePractice;  // the level's number follows the first
    std::string templateFeedbackTryAgain, templateFeedbackProgress;
    Ref<Text> textBanner;
    Ref<StarRow> stars;
    Ref<CurrencyRewardItem> rewardCoins;
    Ref<Object> parentButtonRetry;

    bool IsRetryAction() const { return m_IsRetryAction; }  // on a map the card replays the level itself

protected:
    void OpenWith(int starCount);
    void OnClosed() override;
    void EnableWorldInput(bool) override {}

    std::string Feedback(int starCount) const;  // for a practice run; empty where there is nothing to say
    static void ReportCoins(int coins);

    bool m_IsRetryAction = false;
};
