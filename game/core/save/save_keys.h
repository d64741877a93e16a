#pragma once

#include <string_view>

// A key of the save, or a family of them where the name holds "%U". Names and encodings are shared with the backend and with
// the player's other devices: they never change.
struct SaveKey {
    enum EKind {
        Integer,
        Flag,         // "true"
        CapitalFlag,  // "True"; either kind is read in any letter case
        Float,
        Ticks,
        Name,  // of an enumeration's member
        Text,
    };
    enum ERule : unsigned {
        Mirrored = 0,        // each change goes to the player's record
        Local = 1,           // goes there only with a copy of the whole save
        Strict = Local | 2,  // not even then
        InClassroom = 4,     // mirrored all the same on a classroom device
        Often = 8,           // may change in every frame, so the disk can wait a second
        Grows = 16,          // progress: where record and save of one account differ, the further one holds
        UnreadableIsTrue = 32,
        Once = 64,       // true until something has been done once: where the two differ, it has been
        Counted = 128,   // each device adds to it, or takes from it, by Purse::Change: the sum of all holds
        OfPlayer = 256,  // stays on the device, but waits with the player's save when another one plays
    };

    std::string_view name;
    EKind kind;
    std::string_view fallback;  // for an absent or unreadable value; an empty one that is no text comes from the reader
    unsigned rules = Mirrored;

    bool Is(ERule rule) const { return (rules & rule) == rule; }
    bool CanRead(std::string_view value) const;
    static const SaveKey* Of(std::string_view storedKey);  // none for the keys of other subsystems
};

namespace SaveKeys {
using enum SaveKey::EKind;
using enum SaveKey::ERule;

inline constexpr SaveKey All[] = {
    // ---- The device
    {"Device_ID", Text, "", Strict},
    {"BuildVersion", Integer, "0", Strict},
    {"GameUpdateNewSignInDesign", CapitalFlag, "false", Strict},
    {"EnableAgeGate", CapitalFlag, "true", Strict},
    {"EnablePrivacyConsent", CapitalFlag, "true", Strict | OfPlayer},         // each is asked once
    {"PrivacyConsentGiven", CapitalFlag, "false", Strict | OfPlayer | Once},  // of two copies a withdrawal holds
    {"PlayedOnAfterSignOut", Flag, "false", Strict | OfPlayer},               // so name or age may be another's
    {"SignInType", Name, "None", Strict},
    {"SignInUserEmail", Text, "", Strict},
    {"SignInAppleEmail", Text, "", Strict},
    {"SignInAppleUserId", Text, "", Strict},
    {"SignInFacebookEmail", Text, "", Strict},
    {"SignInGoogleEmail", Text, "", Strict},
    {"PreviousServerUserId", Text, "", Strict},
    {"PreviousAnonymousUserId", Text, "", Strict},
    {"CollectedEmailFacebook", Text, "", Strict},
    {"CollectedEmailApple", Text, "", Strict},
    {"CollectedEmailGoogle", Text, "", Strict},
    {"CollectedEmailUser", Text, "", Strict},
    {"MultiAccountEnabled", CapitalFlag, "false", Strict},
    {"MultiAccountUserName", Text, "", Strict},
    {"DatabaseLoadUserData", CapitalFlag, "true", Strict},
    {"DatabaseUserId", Text, "", Strict},
    {"CopyID", Text, "", Strict | OfPlayer},
    {"AnalyticsCustomSongsBehind", Flag, "false", Strict | OfPlayer},  // the statistics lack a result
    {"SongDataVersion", Text, "", Strict},
    {"SongDataForceUpdate", CapitalFlag, "false", Strict},
    {"DailyRewardsDataVersion", Text, "", Strict},
    {"UserSongData", Text, "", Strict | OfPlayer},
    {"UserSongsUnreadable", Text, "", Strict | OfPlayer},
    {"DeveloperCustomSongsEnabled", CapitalFlag, "false", Strict},
    {"StudyGroupTeacherEnabled", CapitalFlag, "false", Strict | InClassroom},
    {"StudyGroupStudentEnabled", CapitalFlag, "false", Strict | InClassroom},
    {"MultiAccountPreserveStudentMode", CapitalFlag, "false", Strict},
    {"MultiAccountPreserveTeacherMode", CapitalFlag, "false", Strict},
    {"SequencerNoteLength", Integer, "1", Strict},
    {"MySequencerSong", Text, "", Strict | OfPlayer},
    {"SequencerNewSong", Text, "", Strict | OfPlayer},
    {"SequencerUnnamedSong", Text, "", Strict | OfPlayer},

    // ---- Level, wallet and hearts
    {"PlayerLevel", Integer, "1", Grows},
    {"PlayerExp", Integer, "0", Grows},
    {"PlayerStars", Integer, "0", Grows},
    {"PlayerCoins", Integer, "", Counted},
    {"PlayerDiamonds", Integer, "", Counted},
    {"OwedExp", Integer, "0", Counted},
    {"OwedDiamonds", Integer, "0", Counted},
    {"PlayerHearts", Integer, ""},
    {"HeartIncreaseTime", Ticks, ""},
    {"ReceivedStarterPackStudyMode", Flag, "false", Grows | UnreadableIsTrue},  // never paid twice

    // ---- Rewards
    {"SpinWheelWaitStartTime", Ticks, ""},  // when the wait ends
    {"SpinWheelAvailableSpins", Integer, ""},
    {"SongVideoAdTimeSingle", Ticks, "", Local},
    {"PlayerLogInDate", Ticks, ""},  // local time; all others are UTC
    {"PlayerLogInDateCount", Integer, "-10"},
    {"FirstPlayTimestamp", Ticks, ""},

    // ---- Ownership
    {"IsInstrumentPurchased.%U", CapitalFlag, "false", Grows},
    {"IsAccessoryHatPurchased_%U", CapitalFlag, "false", Grows},
    {"PlayerAccessoryHat", Integer, "0"},
    {"SongPackPurchased.%U", Flag, "false", Grows},
    {"SequencerTracksUnlocked", Flag, "false", Grows},

    // ---- Progress, by pack, level and puzzle
    {"PuzzleState.%U1.%U2:%U3", Name, "locked", Grows},
    {"LevelStars.%U1.%U2", Integer, "0", Grows},
    {"LevelTime.%U1.%U2", Float, "0"},
    {"LatestSongPackLevel.%U", Integer, "1"},
    {"SongPackPerformanceIntro.%U", CapitalFlag, "true"},

    // ---- Tutorials and new-content marks
    {"TutorialFirstTime", Flag, "true", Once},
    {"Tutorial_FTUE_State", Name, "FirstSong", Grows},
    {"TutorialPuzzleEndMessage", CapitalFlag, "true", Once},
    {"TutorialPuzzleExtremeRhythmStartMessage", CapitalFlag, "true", Once},
    {"TutorialMapLevel", Flag, "true", Once},  // these three are the flagName of hints in the templates
    {"TutorialLevelEnd", Flag, "true", Once},
    {"TutorialHeartOffer", Flag, "true", Once},
    {"TutorialFirstPuzzleScale", Flag, "true", Once},
    {"TutorialFirstPuzzleMelody", Flag, "true", Once},
    {"TutorialFirstPuzzleInterval", Flag, "true", Once},
    {"TutorialFirstPuzzleChord", Flag, "true", Once},
    {"TutorialFirstPuzzleRhythm", Flag, "true", Once},
    {"TutorialFirstPuzzleCompose", Flag, "true", Once},
    {"TutorialFirstPuzzlePillar", Flag, "true", Once},
    {"TutorialFirstPuzzleOneByOne", Flag, "true", Once},
    {"TutorialSequencerInfo", Flag, "true", Once},
    {"TutorialSequencerTrack", Flag, "true", Once},
    {"TutorialSequencerEditorTapToAdd", Flag, "true", Once},
    {"TutorialSequencerSwipeToDrag", Flag, "true", Once},
    {"TutorialSequencerEditorTapToRemove", Flag, "true", Once},
    {"TutorialStudyGroupAdd", Flag, "true", Once},
    {"FirstTimeHintPracticeScreen", Flag, "true", Once},
    {"InfoBubbleTutorialSkipButton", CapitalFlag, "true", Once},
    {"ScreenVisitedNewWelcomeScreen", CapitalFlag, "false", Grows},
    {"ScreenVisitedPerformanceIntro", CapitalFlag, "false", Grows},
    {"ScreenVisitedLibrary", CapitalFlag, "false", Grows},
    {"ScreenVisitedMySongs", CapitalFlag, "false", Grows},
    {"ScreenVisitedSharedSongs", CapitalFlag, "false", Grows},
    {"ScreenVisitedSequencer", CapitalFlag, "false", Grows},
    {"ScreenVisitedShop", CapitalFlag, "false", Grows},
    {"ScreenVisitedDailyRewards", CapitalFlag, "false", Grows},
    {"ScreenVisitedStudyGroups", CapitalFlag, "false", Grows},
    {"SongUnlockExclamation.%U", CapitalFlag, "false", Local},

    // ---- Settings and practice choices
    {"SettingsMusicVolume", Float, "1", Often},
    {"SettingsNoteFaceType", Name, "Smiley"},
    {"SettingsPianoKeyboardEffects", CapitalFlag, "true"},
    {"SettingsPianoKeyboardKeyColors", Integer, "0"},
    {"LatestAccessedWorld", Integer, "0", Often},
    {"Practice_Theme", Text, ""},
    {"Practice_Difficulty", Text, ""},
    {"Practice_ScaleType", Text, ""},
    {"Practice_ScaleKey", Text, ""},
    {"Practice_TimeSignature", Text, ""},
    {"Practice_Instrument", Text, ""},
    {"Practice_Tempo", Text, ""},
    {"Practice_Scale_NoteAmount", Text, ""},
    {"Practice_Scale_NoteType", Text, ""},
    {"Practice_Melody_PatternIndex", Text, ""},
    {"Practice_Interval_PatternIndex", Text, ""},
    {"Practice_Chord_PatternIndex", Text, ""},
    {"Practice_Easy_IntervalDegree_Index", Text, ""},
    {"Practice_Medium_IntervalDegree_Index", Text, ""},
    {"Practice_Hard_IntervalDegree_Index", Text, ""},

    // ---- Profile
    {"Profile_Playtime_%U", Float, "0", Grows | Often},
    {"Profile_FavoriteSongPack_%U", Integer, "0", Grows},
    {"Profile_SongPack_%U", Integer, "0", Grows},
    {"Profile_UserSong_%U", Integer, "0", Grows},
    {"Profile_SongCategory_NotePlay_%U1_%U2", Integer, "0", Grows | Often},
    {"Profile_Instrument_NotePlay_%U1_%U2", Integer, "0", Grows | Often},
    {"Profile_FavoriteInstrument", Text, ""},
    {"Profile_FavoriteGenre", Text, ""},
    {"Profile_Fixed_SongsPlaytime", Flag, "false"},

    // ---- The player
    {"PlayerAge", Integer, "0"},
    {"UnderagePrivacyConsentFirstTime", CapitalFlag, "true"},
    {"UnderagePrivacyConsentReminder", CapitalFlag, "false"},
    {"PlayerName", Text, ""},
    {"PlayerSocialName", Text, ""},
    {"IsGivenPlayerName", CapitalFlag, "false"},
    {"IsPlayerNameChanged", CapitalFlag, "false"},
    {"IsUpdatePlayerArtistName", CapitalFlag, "false"},
    {"RewardActiveFbLogin", Flag, "false"},
    {"RewardClaimedFbLogin", Flag, "false"},
    {"RewardActiveFbPageLike", Flag, "false"},
    {"RewardClaimedFbPageLike", Flag, "false"},

    // ---- Classrooms
    {"DisablePublishedSongs", CapitalFlag, "false", Strict},
    {"MultiAccountPreserveRegionEU", Flag, "false", Local},
    {"MultiAccountPreserveRegionUSA", Flag, "false", Local},
    {"SavedCollaborations", Text, ""},
    {"CreatedCollaborations", Text, ""},
    {"SavedTeacherTasksCompleteSong", Text, ""},
    {"SavedTeacherTasksPractice", Text, ""},
    {"UnsentTaskResults", Text, ""},

    // ---- Documents
    {"UserSongDataNew", Text, ""},
    {"UserSongsReplaced", Text, ""},
    {"IsTransferOldSongs", CapitalFlag, "true"},
    {"InAppMessagesConsumed", Text, ""},
    {"TrophyRoadMilestones", Text, ""},
    {"SongsLiked", Text, ""},
};
}  // namespace SaveKeys
