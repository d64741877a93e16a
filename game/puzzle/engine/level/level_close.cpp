/*
 * Turns a solved level into saved rewards and then leads the player to the next screen. Settle
 * does the first without waiting and Leave the second as a routine over many frames; both choose
 * between tutorial, practice run and map level by the same tests. Settle must come first, because
 * Leave shows what it has put into the GameController, the save and m_IsIncreaseSongPackMissions.
 */
#include "game/puzzle/engine/level/level_close.h"

#include "engine/data/numbers.h"
#include "game/analytics/analytics_manager.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/core/util/time_utils.h"
#include "game/economy/instruments/gift_instrument_pop_up.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/practice_run_complete_manager.h"
#include "game/progression/missions/effect_my_mission_progress.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/progression/owed_rewards.h"
#include "game/progression/player_data_manager.h"
#include "game/progression/statistics/server_player_statistics.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/engine/level/level_save.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"
#include "game/puzzle/screen/pop_up_fader_puzzle_canvas.h"
#include "game/puzzle/screen/puzzle_tempo_slider.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/types/instrument_type.h"

COMPONENT(LevelClose, Component)

namespace {
constexpr int AllStars = 3, LevelAfterTutorial = 2;
constexpr EInstrumentType TutorialGift = EInstrumentType::Drum_Pop;

GameController& Game() { return *GameController::Instance(); }
SaveManager& Save() { return *SaveManager::Instance(); }

struct Reward {
    int stars = 0, coins = 0, exp = 0;
};

// The experience is only noted: whoever shows the result adds it.
void Pay(Reward reward) {
    Game().showLevelCompletePopUp = true;
    Game().levelCompleteStars = reward.stars;
    Game().levelCompleteRewardCoins = reward.coins;
    Game().levelCompleteRewardExp = reward.exp;
    Save().AddPlayerCoins(reward.coins);
    // The GameController gets the experience in any case, but for a player's own song none is
    // noted as owed.
    if (LevelClose::IsEnabledMapLevelRewards()) OwedRewards::NoteExp(reward.exp);
}

// A stored time of 0 means that there is none, so the first time becomes the best. The
// GameController keeps the best as it was before this run: with 50 stored and 42.5 now, it holds
// 50 while the save gets 42.5.
void KeepBestTime() {
    const auto time = static_cast<float>(Numbers::Round(PuzzleLevelTimerManager::Instance()->GetLevelTime(), 2));
    const float stored = LevelSave::BestTime();
    Game().currentLevelTime = time;
    Game().bestLevelTime = stored == 0 ? time : stored;
    if (time <= Game().bestLevelTime) LevelSave::SetBestTime(time);
}

// Gives the coins that they are worth.
int KeepStars(int stars, int starsBefore) {
    // Without a gain in stars nothing is saved, and all the stars are paid at the grind rate. With
    // a gain, only the new ones are paid, at the full rate: 3 stars after 1 earn twice
    // rewardLevelCompleteAmount, and 3 after 3 earn three times rewardLevelGrindAmount.
    if (stars <= starsBefore) return stars * Tuner::Instance()->rewardLevelGrindAmount;
    LevelSave::SetStars(stars);
    // Custom modes keep the stars of the level itself, but these count neither towards the
    // player's total nor for the trophy road.
    if (!SongDataManager::IsCustomGameMode()) {
        Save().AddPlayerStars(stars - starsBefore);
        TrophyRoadManager::Instance()->SetCustomSongCompleted(Game().currentSongPackID, Game().mapSongMode);
    }
    return (stars - starsBefore) * Tuner::Instance()->rewardLevelCompleteAmount;
}

void PayPracticeRun() {
    const Tuner& tuner = *Tuner::Instance();
    const PlayerDataManager& levels = *PlayerDataManager::Instance();
    const int stars = Game().GetStarRanking();
    const int exp = levels.GetExpPerLevel(PracticeModeManager::Instance()->CurrentDifficulty());
    // The cast to float lets RoundToInt see the fraction. With 3 stars, 5 coins for each and a
    // divider of 4, 3.75 becomes 4 coins.
    Pay({.stars = stars,
         .coins = RoundToInt(static_cast<float>(stars * tuner.rewardLevelCompleteAmount) / tuner.practiceRunCoinsDivider),
         .exp = RoundToInt(levels.expMultiplierPractice * static_cast<float>(exp))});
}

// With the coins: the bird waits to be sent off, and so does the card, and the game may well be closed on either.
void KeepPracticeRun() {
    PracticeModeManager::Instance()->AddPracticeRunData(true);
    if (Tuner::Instance()->enablePlayerMissions) PlayerMissionManager::Instance()->AddCurrentPracticeRun();
    DailyChallengeManager& challenge = *DailyChallengeManager::Instance();
    if (challenge.isDailyChallenge) challenge.SetCurrentDailyChallengeCompleted();
    if (Game().IsStudentPlayPracticeTask()) ServerStudyGroupManager::Instance()->PushStudentResultsTaskPractice();
}

void DimScreen() {
    // A practice run can come here twice, from ShowMissions and then from ShowResults, so a fader
    // that is already up is left alone.
    if (!PopUpFaderPuzzleCanvas::Instance()->IsShowing()) PopUpFaderPuzzleCanvas::Instance()->Show();
}

void RestoreHeartsAndSound() {
    Save().ActivateHeartTimer();
    SoundManager::Instance()->NormalizeSound();
}
}  // namespace

// ---- Settling

void LevelClose::Settle(int lastPuzzle) {
    // The tutorial is tested first, as in Leave. If the two orders differed, a level could be
    // settled as one kind and left as another.
    if (SongDataManager::IsCurrentlyTutorialSongPack()) return SetTutorialPuzzlesFinishedLogic();
    if (!SongDataManager::IsCurrentlyPracticeMode()) return SetSongPackFinishedLogic(lastPuzzle);
    PayPracticeRun();
    KeepPracticeRun();
}

bool LevelClose::IsEnabledMapLevelRewards() { return !SongDataManager::IsCurrentlyOwnSong(); }

void LevelClose::SetSongPackFinishedLogic(int lastPuzzle) {
    // The old stars are read before KeepStars overwrites them. The diamonds, the missions and the
    // experience all depend on whether they were 0, which marks the first completion.
    const int stars = Game().GetStarRanking(), starsBefore = LevelSave::Stars();
    Game().showNextLevelUnlock = true;
    Game().mapLevelStarsPreviously = starsBefore;
    if (starsBefore == 0 && Game().currentLevelNumber >= Game().lastMapLevelNumber) OwedRewards::NoteSongDiamonds();

    m_IsIncreaseSongPackMissions = starsBefore == 0 && Tuner::Instance()->enablePlayerMissions && IsEnabledMapLevelRewards();
    if (m_IsIncreaseSongPackMissions) PlayerMissionManager::Instance()->AddCurrentCustomSongPackLevel();
    // With cheats on, a puzzle can be skipped, and the time of such a level would spoil the
    // record.
    if (!Tuner::Instance()->enableCheats) KeepBestTime();
    // This is called even where the coins are then dropped for a player's own song, because it
    // also saves the stars.
    const int coins = KeepStars(stars, starsBefore);
    Pay({.stars = stars,
         .coins = IsEnabledMapLevelRewards() ? coins : 0,
         .exp = starsBefore == 0 ? PlayerDataManager::Instance()->GetExpPerLevel(Game().mapSongDifficulty) : 0});

    ReportPuzzle(lastPuzzle, true);
    FTUE_Tutorial_Manager::Instance()->MapLevelCompleted();
    if (SongDataManager::IsCustomGameMode()) return;
    const int mapSongId = SongDataManager::GetSongPackIdByDifficulty(Game().currentSongPackID);
    ServerPlayerStatistics::Instance()->PushMyCustomSongProgressData(mapSongId);
}

// The result is fixed, whatever the player did: all stars, and the experience that level 2
// requires. The gift is marked as purchased here, so it is owned even if the game is closed before
// LeaveTutorial presents it.
void LevelClose::SetTutorialPuzzlesFinishedLogic() {
    Save().SetTutorialFirstTime(false);
    FTUE_Tutorial_Manager::Instance()->AdvanceTutorial();
    Pay({.stars = AllStars,
         .coins = AllStars * Tuner::Instance()->rewardLevelCompleteAmount,
         .exp = PlayerDataManager::Instance()->GetRequiredExpToReach(LevelAfterTutorial)});
    Save().SetInstrumentPurchased(Enum::Name(TutorialGift), true, true);
    // ShowResults plays these actions later, so they must exist before Leave gets there. A
    // practice run creates its own in LeavePracticeRun, after the missions.
    PracticeRunCompleteManager::Instance()->CreateActions();
}

// Custom modes send only the PuzzleAnalytics data, without the first-time-user and puzzle-complete
// events. The puzzle is marked as completed before its data goes out.
void LevelClose::ReportPuzzle(int puzzle, bool isLevelComplete) {
    if (!SongDataManager::IsCustomGameMode()) {
        FTUE_Tutorial_Manager::Instance()->SendFirstTimeUserEvent_LevelStep(puzzle);
        if (isLevelComplete) FTUE_Tutorial_Manager::Instance()->SendFirstTimeUserEvent_LevelComplete();
        AnalyticsManager::Instance()->SendPuzzleCompleteEvent(puzzle);
    }
    PuzzleAnalytics::Instance()->SetCompleted();
    PuzzleAnalytics::Instance()->SendData(puzzle);
}

// ---- Leaving

Routine LevelClose::Leave(int lastPuzzle) {
    PuzzleTempoSlider::Instance()->ResetSongTempo();
    if (SongDataManager::IsCurrentlyTutorialSongPack()) {
        co_await LeaveTutorial();
    } else if (SongDataManager::IsCurrentlyPracticeMode()) {
        co_await LeavePracticeRun(lastPuzzle);
    } else {
        co_await LeaveToMap();
    }
}

Routine LevelClose::LeaveTutorial() {
    if (const auto gift = GiftInstrumentPopUp::Instance()) {
        gift->GiveFreeInstrument(Enum::Name(TutorialGift), true);
        if (gift->IsWaitingToShow()) {
            // Input is switched on before the pop-up appears, since the loop below waits until it
            // has closed.
            GUIController::Instance()->EnableEventSystem(true);
            gift->ShowPopUp();
        }
    }
    while (IsAnyShowing<GiftInstrumentPopUp>()) co_await ServiceStep();
    co_await ShowResults();
    RestoreHeartsAndSound();
    GUIController::Instance()->Hub();
}

// Reports the run, then shows the missions, then the results. The last wait holds the player on
// the covered screen until the practice data is saved; only then may GoOnAfterPracticeRun start
// another run or change the screen.
Routine LevelClose::LeavePracticeRun(int lastPuzzle) {
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    ReportPuzzle(lastPuzzle, true);
    if (DailyChallengeManager::Instance()->isDailyChallenge) {
        analytics.SendDailyChallengeCompletedEvent();
    } else {
        analytics.SendPracticeCompletedEvent();
    }

    if (Tuner::Instance()->enablePlayerMissions) {
        const PlayerMissionManager& missions = *PlayerMissionManager::Instance();
        for (const auto& mission : missions.ScaleKeyMissionIncreases()) analytics.SendPlayerMissionIncreasedEvent(mission);
        co_await ShowMissions();
    }
    PracticeRunCompleteManager::Instance()->CreateActions();
    co_await ShowResults();

    while (PracticeModeManager::Instance()->IsSavingPracticeRunData()) co_await ServiceStep();
    RestoreHeartsAndSound();
    GoOnAfterPracticeRun();
}

// The order of the cases matters: a student's task goes to the hub whatever the card says. A
// missing card, or a wish for the sequencer without a practice song, ends at the hub too.
void LevelClose::GoOnAfterPracticeRun() {
    PracticeModeManager& practice = *PracticeModeManager::Instance();
    const auto card = LevelCompleteCompactPopUp::Instance();
    if (Game().IsStudentPlayPracticeTask()) {
        GUIController::Instance()->Hub();  // the result is on its way, or waits in the save
    } else if (card && card->IsRetryAction()) {
        // In a mission, the next run must be prepared before StartRun begins it.
        if (PlayerMissionManager::Instance()->isPlayerMissionRun) PlayerMissionManager::Instance()->PrepareNextRun();
        practice.StartRun();
    } else if (card && card->IsSequencerAction() && practice.PracticeSong()) {
        SequencerManager::Instance()->ImportPracticeData(*practice.PracticeSong());
        GUIController::Instance()->Sequencer();
    } else {
        GUIController::Instance()->Hub();
    }
}

// No results are shown here, so the sound was not muted and only the heart timer has to be
// started.
Routine LevelClose::LeaveToMap() {
    if (m_IsIncreaseSongPackMissions) co_await ShowMissions();
    co_await FadeOut();
    GUIController::Instance()->ReturnToMap();
    Save().ActivateHeartTimer();
}

Routine LevelClose::ShowMissions() {
    const PlayerMissionManager::Missions& missions = PlayerMissionManager::Instance()->ScaleKeyMissionIncreases();
    // Returns before the screen is dimmed, so a level that moved no mission goes on without a
    // flicker.
    if (missions.empty()) co_return;
    if (const auto effect = EffectMyMissionProgress::Instance()) effect->Show(missions);
    DimScreen();
    while (IsAnyActive<EffectMyMissionProgress>()) co_await ServiceStep();
}

// Where no map follows, they are shown over the puzzle. It ends with the screen covered and silent.
Routine LevelClose::ShowResults() {
    DimScreen();
    PracticeRunCompleteManager::Instance()->Activate();
    while (!PracticeRunCompleteManager::Instance()->IsFinishedWithActions()) co_await ServiceStep();
    // The caller has to bring the sound back, which both do with RestoreHeartsAndSound.
    SoundManager::Instance()->MuteSound();
    TimeScaleUtils::ResetTime();
    co_await FadeOut();
}

// Returns only when the fader has finished, so that the callers change the screen while it is
// covered.
Routine LevelClose::FadeOut() {
    SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeOut);
    while (!SceneFader::Instance()->IsFinishedFading()) co_await ServiceStep();
}
