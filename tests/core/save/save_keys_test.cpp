/*
 * Checks the stored form of the saved values against one table, which pairs a key and its exact
 * text with the calls that write and read it. One test sets every row, then looks at the device
 * after a restart, at the record in the backend and at a second device with the same account. The
 * other writes unreadable text under the keys and checks the fallback and the log. The order of
 * the rows matters, because they are set one after another in the same save.
 */
#include "game/core/save/save_keys.h"

#include "engine/data/preferences.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/device_counts.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "tests/core/save/save_fixture.h"

namespace {
using enum ESongDifficulty;
using enum LevelState;
using enum ETutorialStep;
using Hat = EPlayerAccessoryHat;
constexpr auto Default = ESongMode::Default, Extreme = ESongMode::Extreme;
constexpr auto Natural = EWorldType::Natural, Rock = EWorldType::Rock;

enum EWhere { Here, Up };  // stays on the device, or goes to the record

// One saved value, with a full key rather than the name of its family, so "PuzzleState.20003.2:1"
// stands for the whole PuzzleState family.
struct Row {
    // The stored text is compared character by character, so the case counts: some flags are kept
    // as "true" and others as "True". Changing how a value is written breaks its row even if the
    // getter still understands it.
    std::string key, stored;
    // Checked both ways: a row marked Up must be in the record with the same text, and a row
    // marked Here must not be there at all.
    EWhere where;
    // Must leave a value that differs from the default, since the tests use readsDefault to tell
    // whether it was kept.
    std::function<void()> set;
    // Says whether the getter gives what it gives for a key that was never written. It is true
    // before the row is set and false once the value has been read back.
    std::function<bool()> readsDefault;
};
// Pastes the calls behind Save(), so the PlayerLevel row runs Save().SavePlayerLevel(7) and later
// compares Save().PlayerLevel() with 1. All three expressions sit inside lambdas and are evaluated
// only when called. This matters because the table is built before any test runs, when there is no
// scene to ask for a SaveManager or a Tuner. A value that moves with the clock can be given as a
// comparison, such as "> 0" with the fallback false.
#define ROW(key, stored, where, set, get, fallback)                                     \
    Row {                                                                               \
        key, stored, where, [] { Save().set; }, [] { return (Save().get) == fallback; } \
    }

// Builds the rows for the puzzle hints, where one setter and one getter serve several keys. The
// key follows from the type of the current level and from the pillar flag: Melody alone means
// TutorialFirstPuzzleMelody, and Melody with the flag means TutorialFirstPuzzlePillar.
Row HintRow(std::string key, ELevelType type, bool isPillar = false) {
    // Captures by value, because the two lambdas in the row outlive this call and its parameters.
    // The action is a pointer to a member of SaveManager, so the same preparation serves the
    // setter and the getter.
    const auto inPuzzle = [=](auto action) {
        // The core scene may have no puzzle, and a restart takes away one that was made here, so
        // this is checked at every call.
        if (!PuzzleController::Instance()) Object::Create("Level").AddComponent<PuzzleController>();
        // Flag and level type are written each time, also when the flag is false. Otherwise a row
        // would inherit them from the row that ran before it.
        PuzzleController::Instance()->SetPillarPuzzle(isPillar);
        GameController::Instance()->currentLevelType = type;
        return std::invoke(action, Save());
    };
    // No fallback is compared here: the getter itself answers true as long as the hint has not
    // been completed.
    return {key, "false", Up, [=] { inPuzzle(&SaveManager::SetFirstPuzzleTutorialCompleted); },
            [=] { return inPuzzle(&SaveManager::IsFirstPuzzleTutorial); }};
}

// clang-format off
const Row Rows[] = {
    // Level, wallet, hearts and rewards. All is set at midnight, UTC, on 1 January 2026.
    ROW("PlayerLevel", "7", Up, SavePlayerLevel(7), PlayerLevel(), 1),
    ROW("PlayerExp", "900", Up, SavePlayerExp(900), PlayerExp(), 0),
    ROW("OwedExp", "100", Up, AddOwedExp(100), OwedExp(), 0),
    ROW("OwedDiamonds", "2", Up, AddOwedDiamonds(2), OwedDiamonds(), 0),
    ROW("PlayerStars", "3", Up, AddPlayerStars(3), PlayerStars(), 0),
    ROW("PlayerCoins", "-100", Up, RemovePlayerCoins(Save().PlayerCoins() + 100), PlayerCoins(), Tuner::Instance()->starterPackCoins),
    ROW("PlayerDiamonds", "1200", Up, AddPlayerDiamonds(1200 - Save().PlayerDiamonds()), PlayerDiamonds(), Tuner::Instance()->starterPackDiamonds),
    ROW("PlayerHearts", "0", Up, RemovePlayerHearts(9), PlayerHearts(), 5),
    ROW("HeartIncreaseTime", "639028230000000000", Up, SetHeartIncreaseTime(), GetHeartTimerTotalSeconds() > 0, false),
    ROW("ReceivedStarterPackStudyMode", "true", Up, SetReceivedStarterPackStudyMode(), IsReceivedStarterPackStudyMode(), false),
    ROW("SpinWheelWaitStartTime", "639028230000000000", Up, LockDownSpinWheel(), GetSpinWheelWaitTicks() > 0, false),
    ROW("SpinWheelAvailableSpins", "1", Up, DecreaseSpinWheelAvailableSpins(), SpinWheelAvailableSpins(), 2),
    ROW("SongVideoAdTimeSingle", "639028230000000000", Here, ResetSongVideoAdTimer(), IsSongVideoAdAvailable(), true),
    ROW("PlayerLogInDate", "77", Up, SavePlayerLogInDateTicks(77), GetPlayerLogInDateTicks() == 77, false),
    ROW("PlayerLogInDateCount", "4", Up, SavePlayerLogInDateCount(4), GetPlayerLogInDateCount(), -10),
    ROW("FirstPlayTimestamp", "639028224000000000", Up, SetUserFirstPlayTimestamp(), FirstPlayTimestamp(), 0),

    // Ownership and progress. Pack 3 is being played at Medium.
    ROW("IsInstrumentPurchased.Drum_Machine_1", "True", Up, SetInstrumentPurchased("Drum_Machine_1", true), IsInstrumentPurchased("Drum_Machine_1"), false),
    ROW("IsAccessoryHatPurchased_Wizard", "True", Up, SetAccessoryHatPurchased(Hat::Wizard, true), IsAccessoryHatPurchased(Hat::Wizard), false),
    ROW("PlayerAccessoryHat", "4", Up, SavePlayerAccessoryHat(Hat::Pirate), PlayerHatType(), Hat::Invalid),
    ROW("SongPackPurchased.50005", "true", Up, PurchaseSongPack(5, Hard, Extreme), IsSongPackPurchased(5, Hard, Extreme), false),
    ROW("SongPackPurchased.k3Tz", "true", Up, PurchaseMyNewSong("k3Tz"), IsMyNewSongPurchased("k3Tz"), false),
    ROW("SequencerTracksUnlocked", "true", Up, SetSequencerTracksUnlocked(true), IsSequencerTracksUnlocked(), false),
    ROW("PuzzleState.20003.2:1", "perfect", Up, SetPuzzleState(3, 2, 1, perfect), GetPuzzleState(3, 2, 1, Medium, Default), locked),
    ROW("PuzzleState.k3Tz.1:0", "completed", Up, SaveMyNewSongPuzzleState("k3Tz", 1, 0, completed), GetMyNewSongPuzzleState("k3Tz", 1, 0), locked),
    ROW("LevelStars.20003.6", "2", Up, SaveLevelStars(6, 2), GetLevelStars(3, 6, Medium, Default), 0),
    ROW("LevelStars.k3Tz.3", "1", Up, SaveMyNewSongLevelStars("k3Tz", 3, 1), GetMyNewSongLevelStars("k3Tz", 3), 0),
    ROW("LevelTime.20003.6", "12.5", Up, SaveLevelTime(6, 12.5f), GetLevelTime(3, 6, Medium, Default), 0),
    ROW("LevelTime.k3Tz.3", "0.25", Up, SaveMyNewSongLevelTime("k3Tz", 3, 0.25f), GetMyNewSongLevelTime("k3Tz", 3), 0),
    ROW("LatestSongPackLevel.20003", "6", Up, SaveLatestPlayedLevel(6), GetLatestPlayedLevel(), 1),
    ROW("LatestSongPackLevel.k3Tz", "3", Up, SaveMyNewSongLatestPlayedLevel("k3Tz", 3), GetMyNewSongLatestPlayedLevel("k3Tz"), 1),
    ROW("SongPackPerformanceIntro.8", "False", Up, SaveSongPackPerformanceIntro(8, Easy, Default, false), IsSongPackPerformanceIntro(8, Easy, Default), true),

    // Tutorials and marks
    ROW("TutorialFirstTime", "false", Up, SetTutorialFirstTime(false), IsTutorialFirstTime(), true),
    ROW("Tutorial_FTUE_State", "BackToHub", Up, AdvanceTutorial_FTUE(), TutorialState_FTUE(), EFirstTimeUserExperience::FirstSong),
    ROW("TutorialPuzzleEndMessage", "False", Up, SetTutorialPuzzleEndMessage(false), IsTutorialPuzzleEndMessage(), true),
    ROW("TutorialPuzzleExtremeRhythmStartMessage", "False", Up, SetTutorialPuzzleExtremeRhythmStartMessage(false), IsTutorialPuzzleExtremeRhythmStartMessage(), true),
    ROW("TutorialMapLevel", "false", Up, SaveData("TutorialMapLevel", "false"), FetchData("TutorialMapLevel", "true"), "true"),
    ROW("TutorialLevelEnd", "false", Up, SaveData("TutorialLevelEnd", "false"), FetchData("TutorialLevelEnd", "true"), "true"),
    ROW("TutorialHeartOffer", "false", Up, SaveData("TutorialHeartOffer", "false"), FetchData("TutorialHeartOffer", "true"), "true"),
    HintRow("TutorialFirstPuzzleScale", ELevelType::Stairs),
    HintRow("TutorialFirstPuzzleMelody", ELevelType::Melody),
    HintRow("TutorialFirstPuzzleInterval", ELevelType::Interval),
    HintRow("TutorialFirstPuzzleChord", ELevelType::Chord),
    HintRow("TutorialFirstPuzzleRhythm", ELevelType::RiverMelody),
    HintRow("TutorialFirstPuzzleCompose", ELevelType::Compose),
    HintRow("TutorialFirstPuzzlePillar", ELevelType::Melody, true),
    ROW("TutorialFirstPuzzleOneByOne", "false", Up, SetFirstPuzzleTutorialCompletedOneByOne(), IsFirstPuzzleTutorialOneByOne(), true),
    ROW("TutorialSequencerInfo", "false", Up, SetTutorialSequencerInfo(false), IsTutorialSequencerInfo(), true),
    ROW("TutorialSequencerTrack", "false", Up, SetTutorialSequencerTrack(false), IsTutorialSequencerTrack(), true),
    ROW("TutorialStudyGroupAdd", "false", Up, SetTutorialStudyGroupAdd(false), IsTutorialStudyGroupAdd(), true),
    ROW("TutorialSequencerEditorTapToAdd", "false", Up, SetTutorialSequencerEditor(TapToAddNote, false), IsTutorialSequencerEditorTapToAdd(), true),
    ROW("TutorialSequencerSwipeToDrag", "false", Up, SetTutorialSequencerEditor(SwipeToDragNote, false), IsTutorialSequencerEditorSwipeToDrag(), true),
    ROW("TutorialSequencerEditorTapToRemove", "false", Up, SetTutorialSequencerEditor(TapToRemoveNote, false), IsTutorialSequencerEditorTapToRemove(), true),
    ROW("InfoBubbleTutorialSkipButton", "False", Up, SetInfoBubbleTutorialSkipButton(false), IsInfoBubbleTutorialSkipButton(), true),
    ROW("FirstTimeHintPracticeScreen", "false", Up, DisableFirstTimeHintPracticeScreen(), IsFirstTimeHintPracticeScreen(), true),
    ROW("ScreenVisitedNewWelcomeScreen", "True", Up, SetScreenVisitedNewWelcomeScreen(true), IsScreenVisitedNewWelcomeScreen(), false),
    ROW("ScreenVisitedPerformanceIntro", "True", Up, SetScreenVisitedPerformanceIntro(true), IsScreenVisitedPerformanceIntro(), false),
    ROW("ScreenVisitedLibrary", "True", Up, SetScreenVisitedLibrary(true), IsScreenVisitedLibrary(), false),
    ROW("ScreenVisitedMySongs", "True", Up, SetScreenVisitedMySongs(true), IsScreenVisitedMySongs(), false),
    ROW("ScreenVisitedSharedSongs", "True", Up, SetScreenVisitedSharedSongs(true), IsScreenVisitedSharedSongs(), false),
    ROW("ScreenVisitedSequencer", "True", Up, SetScreenVisitedSequencer(true), IsScreenVisitedSequencer(), false),
    ROW("ScreenVisitedShop", "True", Up, SetScreenVisitedShop(true), IsScreenVisitedShop(), false),
    ROW("ScreenVisitedDailyRewards", "True", Up, SetScreenVisitedDailyRewards(true), IsScreenVisitedDailyRewards(), false),
    ROW("ScreenVisitedStudyGroups", "True", Up, SetScreenVisitedStudyGroups(true), IsScreenVisitedStudyGroups(), false),
    ROW("SongUnlockExclamation.9", "True", Here, SetSongUnlockedExclamation(9, true), IsSongUnlockedExclamation(9), false),

    // Settings and practice
    ROW("SettingsMusicVolume", "0.3", Up, SaveMusicVolume(0.3f), SettingsMusicVolume(), 1),
    ROW("SettingsNoteFaceType", "NoteLetter", Up, SaveNoteFaceType(ENoteFaceType::NoteLetter), NoteFaceType(), ENoteFaceType::Smiley),
    ROW("SettingsPianoKeyboardEffects", "False", Up, SavePianoKeyboardEffects(false), GetPianoKeyboardEffects(), true),
    ROW("SettingsPianoKeyboardKeyColors", "2", Up, SavePianoKeyboardKeyColors(2), GetPianoKeyboardKeyColors(), 0),
    ROW("LatestAccessedWorld", "3", Up, SaveLatestAccessedWorld(Rock), GetLatestAccessedWorld(), Natural),
    ROW("SequencerNoteLength", "4", Here, SetSequencerNoteLength(4), GetSequencerNoteLength(), 1),
    ROW("MySequencerSong", "x", Here, SetMySequencerSong("x"), MySequencerSong(), ""),
    ROW("SequencerNewSong", "x", Here, SetNewSequencerSong("x"), NewSequencerSong(), ""),
    ROW("SequencerUnnamedSong", "x", Here, SetUnnamedSequencerSong("x"), UnnamedSequencerSong(), ""),
    ROW("Practice_Theme", "x", Up, SavePracticeTheme("x"), GetPracticeTheme(), ""),
    ROW("Practice_Difficulty", "x", Up, SavePracticeDifficulty("x"), GetPracticeDifficulty(), ""),
    ROW("Practice_ScaleType", "x", Up, SavePracticeScaleType("x"), GetPracticeScaleType(), ""),
    ROW("Practice_ScaleKey", "x", Up, SavePracticeScaleKey("x"), GetPracticeScaleKey(), ""),
    ROW("Practice_TimeSignature", "x", Up, SavePracticeTimeSignature("x"), GetPracticeTimeSignature(), ""),
    ROW("Practice_Instrument", "x", Up, SavePracticeInstrument("x"), GetPracticeInstrument(), ""),
    ROW("Practice_Tempo", "x", Up, SavePracticeTempo("x"), GetPracticeTempo(), ""),
    ROW("Practice_Scale_NoteAmount", "x", Up, SavePracticeScaleNoteAmount("x"), GetPracticeScaleNoteAmount(), ""),
    ROW("Practice_Scale_NoteType", "x", Up, SavePracticeScaleNoteType("x"), GetPracticeScaleNoteType(), ""),
    ROW("Practice_Melody_PatternIndex", "x", Up, SavePracticeMelodyPatternIndex("x"), GetPracticeMelodyPatternIndex(), ""),
    ROW("Practice_Interval_PatternIndex", "x", Up, SavePracticeIntervalPatternIndex("x"), GetPracticeIntervalPatternIndex(), ""),
    ROW("Practice_Chord_PatternIndex", "x", Up, SavePracticeChordPatternIndex("x"), GetPracticeChordPatternIndex(), ""),
    ROW("Practice_Easy_IntervalDegree_Index", "1", Up, SavePracticeIntervalDegreeIndex(Easy, "1"), GetPracticeIntervalDegreeIndex(Easy), ""),
    ROW("Practice_Medium_IntervalDegree_Index", "1", Up, SavePracticeIntervalDegreeIndex(Medium, "1"), GetPracticeIntervalDegreeIndex(Medium), ""),
    ROW("Practice_Hard_IntervalDegree_Index", "1", Up, SavePracticeIntervalDegreeIndex(Hard, "1"), GetPracticeIntervalDegreeIndex(Hard), ""),

    // Profile
    ROW("Profile_Playtime_Concert", "45.5", Up, SetProfileDataPlaytime(false, ESceneType::Concert, 45.5f), GetProfileDataPlaytime(ESceneType::Concert), 0),
    ROW("Profile_FavoriteSongPack_4", "9", Up, SetProfileDataFavoriteSongPack(false, 4, 9), GetProfileDataFavoriteSongPack(4), 0),
    ROW("Profile_SongPack_Chord", "1", Up, IncrementProfileDataSongPackPuzzle(ELevelType::Chord), GetProfileDataSongPackPuzzle(ELevelType::Chord), 0),
    ROW("Profile_UserSong_Chord", "1", Up, IncrementProfileDataUserSongPuzzle(ELevelType::Chord), GetProfileDataUserSongPuzzle(ELevelType::Chord), 0),
    ROW("Profile_SongCategory_NotePlay_Puzzles_Rock", "8", Up, SetProfileDataSongCategoryNotePlayPuzzles(false, Rock, 8), GetProfileDataSongCategoryNotePlayPuzzles(Rock), 0),
    ROW("Profile_SongCategory_NotePlay_Performance_Rock", "8", Up, SetProfileDataSongCategoryNotePlayPerformance(false, Rock, 8), GetProfileDataSongCategoryNotePlayPerformance(Rock), 0),
    ROW("Profile_SongCategory_NotePlay_Composer_Rock", "8", Up, SetProfileDataSongCategoryNotePlayComposer(false, Rock, 8), GetProfileDataSongCategoryNotePlayComposer(Rock), 0),
    ROW("Profile_Instrument_NotePlay_Puzzles_Synth_Lead_1", "8", Up, SetProfileDataInstrumentNotePlayPuzzles(false, "Synth_Lead_1", 8), GetProfileDataInstrumentNotePlayPuzzles("Synth_Lead_1"), 0),
    ROW("Profile_Instrument_NotePlay_Performance_Synth_Lead_1", "8", Up, SetProfileDataInstrumentNotePlayPerformance(false, "Synth_Lead_1", 8), GetProfileDataInstrumentNotePlayPerformance("Synth_Lead_1"), 0),
    ROW("Profile_Instrument_NotePlay_Composer_Synth_Lead_1", "8", Up, SetProfileDataInstrumentNotePlayComposer(false, "Synth_Lead_1", 8), GetProfileDataInstrumentNotePlayComposer("Synth_Lead_1"), 0),
    ROW("Profile_FavoriteInstrument", "x", Up, SetFavoriteInstrument("x"), GetFavoriteInstrument(), ""),
    ROW("Profile_FavoriteGenre", "x", Up, SetFavoriteGenre("x"), GetFavoriteGenre(), ""),
    ROW("Profile_Fixed_SongsPlaytime", "true", Up, SetFixedProfileDataSongsPlaytime(), IsFixedProfileDataSongsPlaytime(), false),

    // Account
    ROW("EnableAgeGate", "False", Here, SetAgeGateEnabled(false), IsEnableAgeGate(), true),
    ROW("PlayerAge", "9", Up, SetPlayerAge(9), PlayerAge(), 0),
    ROW("EnablePrivacyConsent", "False", Here, SetPrivacyConsentEnabled(false), IsEnablePrivacyConsent(), true),
    ROW("PrivacyConsentGiven", "True", Here, SetPrivacyConsentGiven(true), IsPrivacyConsentGiven(), false),
    ROW("UnderagePrivacyConsentFirstTime", "False", Up, SetUnderagePrivacyConsentFirstTime(false), IsUnderagePrivacyConsentFirstTime(), true),
    ROW("UnderagePrivacyConsentReminder", "True", Up, SetUnderagePrivacyConsentReminder(true), IsUnderagePrivacyConsentReminder(), false),
    ROW("SignInType", "UserEmail", Here, SaveSignInType(ESocialLogin::UserEmail), GetSignInType(), ESocialLogin::None),
    ROW("SignInUserEmail", "x", Here, SaveSignInUserEmail("x", "secret"), GetSignInUserEmail(), ""),
    ROW("SignInAppleEmail", "x", Here, SaveSignInAppleEmail("x"), GetSignInAppleEmail(), ""),
    ROW("SignInAppleUserId", "x", Here, SaveSignInAppleUserId("x"), GetSignInAppleUserId(), ""),
    ROW("SignInFacebookEmail", "x", Here, SaveSignInFacebookEmail("x"), GetSignInFacebookEmail(), ""),
    ROW("SignInGoogleEmail", "x", Here, SaveSignInGoogleEmail("x"), GetSignInGoogleEmail(), ""),
    ROW("CollectedEmailFacebook", "x", Here, SetCollectedEmailFacebook("x"), IsCollectedEmailFacebook("x"), false),
    ROW("CollectedEmailApple", "x", Here, SetCollectedEmailApple("x"), IsCollectedEmailApple("x"), false),
    ROW("CollectedEmailGoogle", "x", Here, SetCollectedEmailGoogle("x"), IsCollectedEmailGoogle("x"), false),
    ROW("CollectedEmailUser", "x", Here, SetCollectedEmailUser("x"), IsCollectedEmailUser("x"), false),
    ROW("BuildVersion", "12", Here, SetBuildVersion(12), GetBuildVersion(), 0),
    ROW("GameUpdateNewSignInDesign", "True", Here, SetGameUpdateNewSignInDesign(true), IsGameUpdateNewSignInDesign(), false),
    ROW("IsPlayerNameChanged", "True", Up, SetPlayerNameChanged(true), IsPlayerNameChanged(), false),
    ROW("PlayerName", "Äiti", Up, SavePlayerName("Äiti"), GetPlayerName(), "Guest"),
    ROW("PlayerSocialName", "x", Up, SavePlayerSocialName("x"), GetPlayerSocialName(), ""),
    ROW("IsGivenPlayerName", "True", Up, SavePlayerNameGiven(true), IsPlayerNameGiven(), false),
    ROW("IsUpdatePlayerArtistName", "True", Up, SaveUpdatePlayerArtistName(true), IsUpdatePlayerArtistName(), false),
    ROW("RewardActiveFbLogin", "true", Up, SetRewardActiveFbLogin(true), IsRewardActiveFbLogin(), false),
    ROW("RewardClaimedFbLogin", "true", Up, SetRewardClaimedFbLogin(true), IsRewardClaimedFbLogin(), false),
    ROW("RewardActiveFbPageLike", "true", Up, SetRewardActiveFbPageLike(true), IsRewardActiveFbPageLike(), false),
    ROW("RewardClaimedFbPageLike", "true", Up, SetRewardClaimedFbPageLike(true), IsRewardClaimedFbPageLike(), false),

    // Classrooms, on a private device
    ROW("MultiAccountUserName", "x", Here, SetMultiAccountUserName("x"), MultiAccountUserName(), ""),
    ROW("StudyGroupTeacherEnabled", "True", Here, SetStudyGroupTeacher(true), IsStudyGroupTeacherEnabled(), false),
    ROW("MultiAccountPreserveTeacherMode", "True", Here, SetMultiAccountPreserveTeacherMode(true), IsMultiAccountPreserveTeacherMode(), false),
    ROW("StudyGroupStudentEnabled", "True", Here, SetStudyGroupStudent(true), IsStudyGroupStudentEnabled(), false),
    ROW("MultiAccountPreserveStudentMode", "True", Here, SetMultiAccountPreserveStudentMode(true), IsMultiAccountPreserveStudentMode(), false),
    ROW("DisablePublishedSongs", "True", Here, SetDisablePublishedSongs(true), IsDisablePublishedSongs(), false),
    ROW("MultiAccountPreserveRegionEU", "true", Here, SetMultiAccountPreserveRegion(EUserCountry::Europe), IsMultiAccountPreserveRegionEU(), false),
    ROW("MultiAccountPreserveRegionUSA", "true", Here, SetMultiAccountPreserveRegion(EUserCountry::USA), IsMultiAccountPreserveRegionUSA(), false),
    ROW("DeveloperCustomSongsEnabled", "True", Here, SetDeveloperToolCustomSongs(true), IsDeveloperCustomSongsEnabled(), false),
    ROW("SavedCollaborations", "x", Up, SetSavedCollaborations("x"), GetSavedCollaborations(), ""),
    ROW("CreatedCollaborations", "x", Up, SetCreatedCollaborations("x"), GetCreatedCollaborations(), ""),
    ROW("SavedTeacherTasksCompleteSong", "x", Up, SetSavedTeacherTasksCompleteSong("x"), GetSavedTeacherTasksCompleteSong(), ""),
    ROW("SavedTeacherTasksPractice", "x", Up, SetSavedTeacherTasksPractice("x"), GetSavedTeacherTasksPractice(), ""),
    ROW("UnsentTaskResults", "x", Up, SetUnsentTaskResults("x"), GetUnsentTaskResults(), ""),

    // Documents
    ROW("UserSongDataNew", "{}..{}", Up, SetUserSongDataNew("{}..{}"), GetUserSongDataNew(), ""),
    ROW("UserSongsReplaced", "<a>", Up, SetUserSongReplaced("a", true), IsUserSongReplaced("a"), false),
    ROW("UserSongsUnreadable", "x\n", Here, KeepUnreadableUserSong("x"), HasLocalKey("UserSongsUnreadable"), false),
    ROW("UserSongData", "x", Here, SetUserSongData("x"), GetUserSongData(), ""),
    ROW("IsTransferOldSongs", "False", Up, SetTransferOldSongs(false), IsTransferOldSongs(), true),
    ROW("InAppMessagesConsumed", "7", Up, AddInAppMessageConsumed(7), GetInAppMessagesConsumed(), ""),
    ROW("TrophyRoadMilestones", "x", Up, SetTrophyRoadMilestoneData("x"), GetTrophyRoadMilestoneData(), ""),
    ROW("SongsLiked", "5", Up, SaveData("SongsLiked", "5"), GetSongsLiked(), ""),
    ROW("SongDataForceUpdate", "True", Here, SetSongDataForceUpdate(true), HasLocalKey("SongDataForceUpdate"), false),

    // Last, since it changes where others go
    ROW("MultiAccountEnabled", "True", Here, SetMultiAccountEnabled(true), IsMultiAccountEnabled(), false),
};
// clang-format on

// Written by the connection, or only named so that they stay on the device.
const std::vector<std::string> KeysWithoutRow = {"Device_ID",
                                                 "PreviousServerUserId",
                                                 "PreviousAnonymousUserId",
                                                 "DatabaseLoadUserData",
                                                 "DatabaseUserId",
                                                 "SongDataVersion",
                                                 "DailyRewardsDataVersion",
                                                 "CopyID",
                                                 "AnalyticsCustomSongsBehind",
                                                 "PlayedOnAfterSignOut"};

// Some setters take no pack or difficulty and use what is being played: SaveLevelStars(6, 2) must
// land under "LevelStars.20003.6", which the getter asks for as pack 3 at Medium. It is called
// again after a restart, before any row is read.
void PlayPack3AtMedium() {
    GameController::Instance()->currentSongPackID = 3;
    GameController::Instance()->mapSongDifficulty = Medium;
}
}  // namespace

// Takes the table through four stages: the defaults and setting on a signed-in device, the local
// values after a restart, the mirrored record, and a new device with the same account.
TEST_F(SaveTest, EachFamilyOfKeysGoesThroughSetRestartMirrorAndAnotherDevice) {
    // Goes through the families rather than the rows, so a key that is added to SaveKeys without
    // being tested here is noticed.
    for (const SaveKey& family : SaveKeys::All) {
        const bool hasRow = std::ranges::any_of(Rows, [&](const Row& row) { return SaveKey::Of(row.key) == &family; });
        // Exactly one of the two must hold: the family has a row, or it is listed once among the
        // keys without one. Having both fails, as does having neither or being listed twice.
        EXPECT_NE(hasRow, std::ranges::count(KeysWithoutRow, family.name) == 1) << family.name;
    }
    // Fixes the number of keys marked Strict, so adding or removing the mark fails until this
    // number is changed on purpose.
    EXPECT_EQ(std::ranges::count_if(SaveKeys::All, [](const SaveKey& key) { return key.Is(SaveKey::Strict); }), 40);

    // The sign-in writes these three itself, so they no longer read as their defaults when the
    // loop reaches them. The same exception is needed for the second device.
    const auto isSetBySignIn = [](const Row& row) {
        return row.key == "SignInType" || row.key == "SignInUserEmail" || row.key == "IsPlayerNameChanged";
    };
    // In ticks of a ten-millionth of a second this midnight is 639028224000000000, the value in
    // the FirstPlayTimestamp row. The rows with 639028230000000000 lie 6000000000 ticks later,
    // which is ten minutes.
    const DateTime newYear = *DateTime::From(2026, 1, 1);
    player.SetClock(newYear);
    RestartOnline();
    // Signing in and settling take time, so the clock is put back and the save initialised once
    // more. The timestamps are compared to the tick, and a delay of a single second would add
    // 10000000 to them.
    player.SetClock(newYear);
    Save().Initialize();
    PlayPack3AtMedium();
    // Checks and sets row by row, so a default is read after the earlier rows have been set. A
    // setter that also changes the key of a later row would show here, and a row that redirects
    // other keys has to stand at the end.
    for (const Row& row : Rows) {
        EXPECT_TRUE(row.readsDefault() || isSetBySignIn(row)) << row.key;
        // Some setters are relative to what is there. Taking 9 hearts from 5 stores 0, while
        // taking 100 coins more than the purse holds stores -100, whatever the starter pack gives.
        row.set();
    }
    // Sends the merged writes now, and the wait after it gives the backend time to answer. Without
    // both, the record read below could lack the last rows.
    ServerManager::Instance()->SendSaveWrites();  // as where the game is left
    Settle();

    // Restarts without signing in, so the values checked below come from the device and cannot
    // have been fetched from the record.
    Restart();
    PlayPack3AtMedium();
    const TestBackend::Record record = Record();
    for (const Row& row : Rows) {
        // No row stores the word "absent", so a key that was not written shows up as a mismatch
        // and not as an empty value.
        EXPECT_EQ(Preferences::GetString(row.key, "absent"), row.stored) << row.key;
        // The text can be right while the getter looks under another key or fails to parse it, so
        // the value is read back through the getter as well.
        EXPECT_FALSE(row.readsDefault()) << row.key;
        // A counted value needs a second local key, made of its own key and the ending. A setter
        // that writes the plain value alone leaves that one out and fails here.
        if (SaveKey::Of(row.key)->Is(SaveKey::Counted)) {
            EXPECT_TRUE(Save().HasLocalKey(Join(row.key, DeviceCounts::Ending))) << row.key << " is changed by a Purse";
        }
        // The record files a value under the validated form of its key, so the lookup has to pass
        // the key through the same function.
        const auto mirrored = record.find(ServerManager::ValidateDatabaseKey(row.key));
        // For a row that stays on the device both sides must come to "absent". This catches a
        // local value, such as an email address used to sign in, that finds its way into the
        // record.
        EXPECT_EQ(mirrored == record.end() ? "absent" : mirrored->second, row.where == Up ? row.stored : "absent") << row.key;
    }

    // The new folder is empty, so whatever is found there after the restart came from the record
    // or was written by the sign-in.
    ChangeDevice();
    RestartOnline();
    PlayPack3AtMedium();
    // A row marked Up must have arrived, so it no longer reads its default, and a row marked Here
    // must read it again. SignInType and SignInUserEmail stay on the device but are written anew
    // by this sign-in, so they are excepted.
    for (const Row& row : Rows) EXPECT_EQ(row.readsDefault(), row.where == Here && !isSetBySignIn(row)) << row.key;
}

// Puts unreadable text under the keys behind the setters' backs, restarts and asks the getters.
// They must give a usable value, name the key in the log and keep the text itself out of it.
TEST_F(SaveTest, AnUnreadableValueGivesItsDefaultAndIsLoggedByItsKeyAlone) {
    // Picks the rows whose text has to be turned into a number, a flag or an enum. A value of kind
    // Text takes any content, so there is nothing that could fail to be read.
    const auto isParsed = [](const Row& row) {
        // These four are not of kind Text, but their rows fetch the raw string or only ask whether
        // the key exists. Rubbish would come back unchanged or count as present, so no default
        // could be expected.
        const bool isReadAsText = row.key == "SongDataForceUpdate" || row.key == "TutorialMapLevel" ||
                                  row.key == "TutorialLevelEnd" || row.key == "TutorialHeartOffer";
        return SaveKey::Of(row.key)->kind != SaveKey::Text && !isReadAsText;
    };
    // The long number consists of digits only but is far beyond 64 bits, so it tests overflow,
    // where the word tests text that is no number at all.
    for (const char* rubbish : {"private-rubbish", "", "99999999999999999999999999999999999999999999"}) {
        for (const Row& row : Rows | std::views::filter(isParsed)) Preferences::SetString(row.key, rubbish);
        // The restart acts like a kill, so the values are written out first and the new start
        // finds them.
        Preferences::Flush();
        // The getters have to meet the rubbish as a fresh start would, not after values were
        // already read in this run.
        Restart();
        // LatestSongPackLevel is read for the pack being played, so without this the getter would
        // ask for a key that holds no rubbish.
        PlayPack3AtMedium();
        for (const Row& row : Rows | std::views::filter(isParsed)) {
            // For these two an unreadable value must not be treated like a missing one.
            // ReceivedStarterPackStudyMode is false when it was never written but has to read true
            // when it is unreadable.
            const bool hasOwnFallback = row.key == "ReceivedStarterPackStudyMode" || row.key == "Tutorial_FTUE_State";
            // The two sides must differ: ordinary rows read their default, and the two with a
            // fallback of their own must not.
            EXPECT_NE(row.readsDefault(), hasOwnFallback) << row.key << " = " << rubbish;
            // Looks for the full key, so a message that names only the family, such as
            // "PuzzleState", is not enough.
            EXPECT_TRUE(player.HasLogged(row.key + " is unreadable")) << row.key;
        }
    }
    // The word is part of no key, so finding it in the log would mean that a stored value was
    // written there.
    EXPECT_FALSE(player.HasLogged("private-rubbish"));
}
