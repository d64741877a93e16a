#pragma once

#include "game/puzzle/cards/result_card.h"

class LevelTimeBox;

// A result card with the level's times, and the mistakes in words. No screen places it: templates/cards/full_result.json.
class LevelCompletePopUp : public SingletonComponent<LevelCompletePopUp, ResultCard> {
public:
    std::string templateMistakesSingle, templateMistakesMulti;
    Color colorLevelTimeCurrentPositive, colorLevelTimeCurrentNegative;
    Ref<Object> parentLevelTime;
    Ref<LevelTimeBox> timeBest, timeCurrent;
    Ref<Text> textMistakes, textFeedback;

    void ShowPopUp(int starCount);
    void OnRetry();
    void OnExit() override;

private:
    void ShowTimes();
    void ShowReward();
    void ShowMistakes(int starCount);
};
