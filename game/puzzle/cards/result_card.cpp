/*
 * Opens the card of a finished level with its banner, stars and sound, words the feedback for a
 * practice run, and starts the level again when the card closes after a retry. The retry flag is
 * cleared on opening and read on closing, so it has to be set in between.
 */
#include "game/puzzle/cards/result_card.h"

#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/sound/sound_manager.h"
#include "game/economy/currency_panel.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/cards/star_row.h"

COMPONENT(ResultCard, PopUpController, titleLevel, titlePractice, templateFeedbackTryAgain, templateFeedbackProgress, textBanner,
          stars, rewardCoins, parentButtonRetry)

namespace {
constexpr int AllStars = 3;
}

void ResultCard::OpenWith(int starCount) {
    const int level = GameController::Instance()->currentLevelNumber;
    m_IsRetryAction = false;
    textBanner->SetText(SongDataManager::IsCurrentlyPracticeMode() ? titlePractice : Join(titleLevel, level));
    stars->Owner().SetActive(true);
    Open();
    stars->Land(starCount);
    SoundManager::Instance()->PlaySoundLevelCompletePopUp(starCount);
}

void ResultCard::OnClosed() {
    // A practice run is never reloaded from here, even with the retry flag set.
    if (!m_IsRetryAction || SongDataManager::IsCurrentlyPracticeMode()) return;
    GameController& game = *GameController::Instance();
    game.SetCurrentLevelParameters(game.currentLevelNumber);
    game.StartLoadingLevel();
}

std::string ResultCard::Feedback(int starCount) const {
    if (!SongDataManager::IsCurrentlyPracticeMode()) return "";
    // Below three stars the player is urged to try again only while the retry button is active;
    // with all three, only a run from the player's progress gets a text.
    if (starCount < AllStars) return parentButtonRetry->IsActive() ? templateFeedbackTryAgain : "";
    return PracticeModeManager::Instance()->IsPlayerProgressPracticeRun() ? templateFeedbackProgress : "";
}

void ResultCard::ReportCoins(int coins) {
    const bool isPractice = SongDataManager::IsCurrentlyPracticeMode();
    AnalyticsManager::Instance()->SendResourceEventSource(
        EPriceType::Coins, coins, isPractice ? EPurchaseCategory::PracticeRun : EPurchaseCategory::LevelComplete, "CoinReward");
}
