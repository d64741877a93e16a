#pragma once

#include "game/core/util/table_row.h"

// The steps of the start-up, in the order in which they run. The rows of Invalid run in the set-up before the first.
// clang-format off
enum class ELoadingState {
    LoadingBar, Invalid, PurchaseManagerLoad, BannedWordsOffline, SongPackData, PlayerData, InstrumentData, InstrumentAssets,
    CachePuzzleObjects, SongPreviews, PlayerSignIn, MultiAccountUserPopUp, ConnectToServer, MultiAccountFinalize,
    DatabasePlayerSocialStatsInit, PlayerSignInCredentialsBackup, PracticeModeManager, PracticeModePopUp, DailyChallenges,
    SongPuzzleData, ApplyServerData, DatabaseCustomSongPacks = 23, DatabaseCustomSongDifficulty, DatabaseSongTemplates,
    PlayerProfileData, PlayerStatsPracticeRuns, ValidateData, FillerMelodyPool, UserSongs, UserAnalytics, PublishedSongItems,
    DatabaseStudyGroups, PlayerStatsCustomSongProgress, DatabaseErrorReport, ExclamationMarkers, Accessories,
    MySongArtistName, CacheCustomSongItems, PurchasedInstruments, MusicalJourney, PlayerMissions, DatabaseDevTools,
    InAppMessages = 45, WaitForDatabase, DailyRewards, FinalSteps, WaitBeforeFadeOut, ScreenFadeOut, Ready,
};
// clang-format on

// What one subsystem does in one step. All but `state` may be left out; a step without a row passes at once.
struct LoadingStep {
    ELoadingState state;
    void (*start)() = nullptr;
    bool (*isBusy)() = nullptr;   // asked once a frame; the step lasts while any of its rows is busy
    void (*finish)() = nullptr;   // when none is busy any more
    int (*barSteps)() = nullptr;  // how often it will call SplashScreen::LoadingBarIncrease(1) itself
    int order = 0;                // among the rows of one step: lower first
};

// Puts a row into the table. It stands in the subsystem's own .cpp, in an unnamed namespace:
//     const LoadingStepRow loadHats({.state = ELoadingState::Accessories,
//                                    .start = [] { AccessoryManager::Instance()->LoadData(); },
//                                    .isBusy = [] { return AccessoryManager::Instance()->IsLoading(); }});
class LoadingStepRow : public TableRow<LoadingStep> {
public:
    using TableRow::TableRow;

    static std::vector<LoadingStep> Of(ELoadingState state);
};
