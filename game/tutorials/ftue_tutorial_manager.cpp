/*
 * Moves the first-time guide forward when the game reports that something was done. Nearly all
 * hooks go through AdvanceFrom, which acts only if the guide stands at the step the hook belongs
 * to, so they can be called at other times without effect. AdvanceTutorial then saves the next
 * step, and UpdateStateActions reports the change to analytics and puts up the exclamation mark
 * for the new step. The step itself lives in SaveManager, and this class keeps no copy.
 */
#include "game/tutorials/ftue_tutorial_manager.h"

#include "engine/data/preferences.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/types/shop_screen.h"
#include "game/ui/exclamation_manager.h"

COMPONENT(FTUE_Tutorial_Manager, Component)

namespace {
using EStep = EFirstTimeUserExperience;

struct StepReport {
    EStep step;
    std::string_view id;
    // The first flag holds back only the start event; the second is passed on with the complete
    // event alone.
    bool isStartReported = true, useWordStep = true;
};

constexpr StepReport Reports[] = {
    {.step = EStep::BackToHub, .id = "Back_to_Hub"},
    {.step = EStep::SelectHubIsland, .id = "Select_Hub_Island", .isStartReported = false},
    {.step = EStep::HubButtonLibrary, .id = "Hub_Library", .isStartReported = false, .useWordStep = false},
    {.step = EStep::HubButtonSequencer, .id = "Hub_Sequencer", .isStartReported = false, .useWordStep = false},
    {.step = EStep::GoToLibrary, .id = "Go_to_Main_Library"},
    {.step = EStep::GoToSongs, .id = "Go_to_Songs_Library"},
    {.step = EStep::BuyInstrument, .id = "Purchase_Instrument"},
    {.step = EStep::BuySong, .id = "Purchase_Song"},
};

constexpr std::string_view HandsOnTheWay = "TutorialMapLevel";
constexpr int LevelsWithHands = 2;

// Of packs and of own songs.
int FinishedLevels() {
    // Counts stored entries whose value isn't "0", so a level saved with "0" stars doesn't count
    // as finished.
    return static_cast<int>(std::ranges::count_if(Preferences::WithPrefix("LevelStars."),
                                                  [](const auto& entry) { return Preferences::GetString(entry.first) != "0"; }));
}

EStep CurrentStep() { return SaveManager::Instance()->TutorialState_FTUE(); }

void InitStateExclamations() {
    if (CurrentStep() == EStep::BackToHub)
        ExclamationManager::Instance()->AddExclamation(EExclamationType::Map_Button_Hub, {}, true);
}

void UpdateStateActions(EStep previousState) {
    if (previousState == EStep::FirstSong) SaveManager::Instance()->ClearSongVideoAdTimer();
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    // One pass serves both ends of a change. From GoToLibrary to GoToSongs, it completes
    // "Go_to_Main_Library" and then starts "Go_to_Songs_Library", in the order of the table. Steps
    // without a row are not reported.
    for (const StepReport& report : Reports) {
        if (report.step == previousState) analytics.SendTutorialCompleteEvent(report.id, report.useWordStep);
        if (report.step == CurrentStep() && report.isStartReported) analytics.SendTutorialStartEvent(report.id);
    }
    InitStateExclamations();
}
}  // namespace

void FTUE_Tutorial_Manager::Init() {
    // A guide found at one of the two hub button steps is finished here directly, without
    // AdvanceTutorial and so without a report.
    if (CurrentStep() == EStep::HubButtonLibrary || CurrentStep() == EStep::HubButtonSequencer) {
        SaveManager::Instance()->SaveTutorial_FTUE(EStep::Finished);
    }
    InitStateExclamations();
}

void FTUE_Tutorial_Manager::AdvanceTutorial() {
    // Has to be read before the save moves on, or the step that was completed would be lost to the
    // reports.
    const EStep previousState = CurrentStep();
    SaveManager::Instance()->AdvanceTutorial_FTUE();
    UpdateStateActions(previousState);
}

bool FTUE_Tutorial_Manager::AdvanceFrom(EStep step) {
    if (CurrentStep() != step) return false;
    AdvanceTutorial();
    return true;
}

// ---- Hooks

void FTUE_Tutorial_Manager::MapLevelCompleted() {
    const GameController& game = *GameController::Instance();
    const int lastLevel = SongDataManager::Instance()->GetSongPackLevelCount(game.currentSongPackID);
    // Only the last level of the current pack ends the first song's step; earlier levels leave the
    // guide where it is.
    if (game.currentLevelNumber == lastLevel) AdvanceFrom(EStep::FirstSong);
    SaveManager& save = *SaveManager::Instance();
    const bool areHandsDue = save.FetchData(HandsOnTheWay, "true") == "true";
    // The entry counts as "true" until it is saved otherwise. With two finished levels it turns
    // "false", and later calls no longer count the levels.
    if (areHandsDue && FinishedLevels() >= LevelsWithHands) save.SaveData(HandsOnTheWay, "false");
}

void FTUE_Tutorial_Manager::GoToGameScene(ESceneType nextScene) {
    if (nextScene == ESceneType::Library) GoToLibrary();
    if (nextScene == ESceneType::Hub) GoToHub();
}

void FTUE_Tutorial_Manager::GoToLibraryScreen(EShopScreen nextScreen) {
    if (nextScreen == EShopScreen::SongsLibrary) GoToSongs();
}

void FTUE_Tutorial_Manager::GoToHub() { AdvanceFrom(EStep::BackToHub); }
void FTUE_Tutorial_Manager::GoToLibrary() { AdvanceFrom(EStep::GoToLibrary); }
void FTUE_Tutorial_Manager::GoToSongs() { AdvanceFrom(EStep::GoToSongs); }
void FTUE_Tutorial_Manager::SelectHubIsland() { AdvanceFrom(EStep::SelectHubIsland); }
bool FTUE_Tutorial_Manager::SelectFirstSong() { return AdvanceFrom(EStep::SelectFirstSong); }
void FTUE_Tutorial_Manager::CompleteHubButtonLibrary() { AdvanceFrom(EStep::HubButtonLibrary); }
void FTUE_Tutorial_Manager::CompleteHubButtonSequencer() { AdvanceFrom(EStep::HubButtonSequencer); }
void FTUE_Tutorial_Manager::LibraryUnlocked() { AdvanceFrom(EStep::UnlockLibrary); }

bool FTUE_Tutorial_Manager::PurchaseSong() {
    // A song can be bought ahead of the guide. At GoToSongs, for example, the state jumps to
    // BuySong and advances from there, so only the purchase is reported as complete and the steps
    // between are passed over. This relies on the order of the enum; before GoToLibrary or after
    // BuySong the result is false.
    if (CurrentStep() >= EStep::GoToLibrary && CurrentStep() < EStep::BuySong) {
        SaveManager::Instance()->SetTutorialState_FTUE(EStep::BuySong);
    }
    return AdvanceFrom(EStep::BuySong);
}

// ---- Reports

void FTUE_Tutorial_Manager::SendFirstTimeUserEvent_LevelStart() {
    if (CurrentStep() == EStep::FirstSong) AnalyticsManager::Instance()->SendTutorialLevelStartEvent();
}

void FTUE_Tutorial_Manager::SendFirstTimeUserEvent_LevelStep(int puzzleNumber) {
    if (CurrentStep() != EStep::FirstSong) return;
    // Puzzles are counted from 0 here and from 1 in the report: puzzle 0 is sent as 1.
    AnalyticsManager::Instance()->SendTutorialLevelStepEvent(puzzleNumber + 1);
}

void FTUE_Tutorial_Manager::SendFirstTimeUserEvent_LevelComplete() {
    if (CurrentStep() == EStep::FirstSong) AnalyticsManager::Instance()->SendTutorialLevelCompleteEvent();
}
