/*
 * Gives the states their names for reflection and collects the rows of one step from the table
 * that the subsystems fill. The splash asks for them by state, to run them and to weigh the bar.
 */
#include "game/core/startup/loading_step.h"

#include <algorithm>

#include "engine/data/reflection.h"

ENUM(ELoadingState, LoadingBar, Invalid, PurchaseManagerLoad, BannedWordsOffline, SongPackData, PlayerData, InstrumentData,
     InstrumentAssets, CachePuzzleObjects, SongPreviews, PlayerSignIn, MultiAccountUserPopUp, ConnectToServer,
     MultiAccountFinalize, DatabasePlayerSocialStatsInit, PlayerSignInCredentialsBackup, PracticeModeManager, PracticeModePopUp,
     DailyChallenges, SongPuzzleData, ApplyServerData, DatabaseCustomSongPacks, DatabaseCustomSongDifficulty,
     DatabaseSongTemplates, PlayerProfileData, PlayerStatsPracticeRuns, ValidateData, FillerMelodyPool, UserSongs, UserAnalytics,
     PublishedSongItems, DatabaseStudyGroups, PlayerStatsCustomSongProgress, DatabaseErrorReport, ExclamationMarkers, Accessories,
     MySongArtistName, CacheCustomSongItems, PurchasedInstruments, MusicalJourney, PlayerMissions, DatabaseDevTools,
     InAppMessages, WaitForDatabase, DailyRewards, FinalSteps, WaitBeforeFadeOut, ScreenFadeOut, Ready)

std::vector<LoadingStep> LoadingStepRow::Of(ELoadingState state) {
    std::vector<LoadingStep> rows;
    for (const LoadingStep* row : All()) {
        if (row->state == state) rows.push_back(*row);
    }
    // Stable, so rows of equal order keep the sequence in which All() gives them: orders 0, -1, 0
    // become -1 and then the two zeros as they stood.
    std::ranges::stable_sort(rows, {}, &LoadingStep::order);
    return rows;
}
