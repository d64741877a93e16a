/*
 * Shows the full result of a level: stars, times, coins, and in practice the mistakes with some
 * feedback. ShowPopUp opens the card and then fills it part by part. The coins are reported on
 * leaving and not on opening, so both ways out lead through OnExit, the retry setting its flag
 * before that.
 */
#include "game/puzzle/cards/level_complete_pop_up.h"

#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/text_utils.h"
#include "game/economy/currency_panel.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/cards/level_time_box.h"

COMPONENT(LevelCompletePopUp, ResultCard, templateMistakesSingle, templateMistakesMulti, colorLevelTimeCurrentPositive,
          colorLevelTimeCurrentNegative, parentLevelTime, timeBest, timeCurrent, textMistakes, textFeedback, OnRetry)

namespace {
constexpr int MostStarsWithRetry = 2;
}

void LevelCompletePopUp::ShowPopUp(int starCount) {
    OpenWith(starCount);
    // Two stars or fewer offer another try, three don't; a student's practice task never does.
    parentButtonRetry->SetActive(starCount <= MostStarsWithRetry && !GameController::Instance()->IsStudentPlayPracticeTask());
    ShowTimes();
    ShowReward();
    ShowMistakes(starCount);
}

void LevelCompletePopUp::ShowTimes() {
    const GameController& game = *GameController::Instance();
    const bool isCheating = Tuner::Instance()->enableCheats;
    // With cheats on both times read zero. They then count as equal, and the current one gets the
    // positive colour.
    const float current = isCheating ? 0 : game.currentLevelTime, best = isCheating ? 0 : game.bestLevelTime;
    // The longer time decides the format of both boxes, so that they match even if just one of
    // them reaches an hour.
    const bool hasHours = TextUtils::IsHoursInSeconds(std::max(current, best));
    parentLevelTime->SetActive(!SongDataManager::IsCurrentlyPracticeMode());
    timeBest->Show(best, hasHours);
    timeCurrent->Show(current, hasHours);
    // A tie is positive too: a run of 80 seconds against a best of 80 isn't shown as slower.
    timeCurrent->SetColor(best >= current ? colorLevelTimeCurrentPositive : colorLevelTimeCurrentNegative);
}

void LevelCompletePopUp::ShowReward() {
    rewardCoins->Owner().SetActive(!SongDataManager::IsCurrentlyOwnSong());
    if (SongDataManager::IsCurrentlyOwnSong()) return;
    // A reference, so the doubling below is written back to GameController, where OnExit reads it.
    // With ads enabled and a reward of 20, the wallet gets 20 here, while the card shows 40 and 40
    // are reported on leaving.
    int& reward = GameController::Instance()->levelCompleteRewardCoins;
    if (Tuner::Instance()->enableAdsAndroid) {
        SaveManager::Instance()->AddPlayerCoins(reward);
        reward *= 2;
    }
    rewardCoins->SetRewardValue(reward);
}

void LevelCompletePopUp::ShowMistakes(int starCount) {
    const GameController& game = *GameController::Instance();
    const bool isTold = SongDataManager::IsCurrentlyPracticeMode() && !game.IsStudentPlayPracticeTask();
    // Only exactly one mistake takes the singular; none at all uses the plural wording, as in "0
    // mistakes".
    const std::string& wording = game.currentMistakes == 1 ? templateMistakesSingle : templateMistakesMulti;
    textMistakes->SetText(TextUtils::SetParameter(wording, game.currentMistakes));
    textMistakes->Owner().SetActive(isTold);
    textFeedback->SetText(Feedback(starCount));
    // Feedback needs a text as well as a free practice run, since Feedback may have nothing to say
    // for a star count.
    textFeedback->Owner().SetActive(isTold && !textFeedback->GetText().empty());
}

void LevelCompletePopUp::OnRetry() {
    if (!IsOpen()) return;
    m_IsRetryAction = true;
    // Not Close directly, because OnExit also reports the coins.
    OnExit();
}

void LevelCompletePopUp::OnExit() {
    if (!IsOpen()) return;
    ReportCoins(GameController::Instance()->levelCompleteRewardCoins);
    Close();
}
