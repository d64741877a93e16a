/*
 * Lists the fixed choices by which the game reports taps, pages, messages, adverts, sign-ins and
 * ratings. The types hold no logic and don't refer to one another. No member is given a value, so
 * the numbers run from 0 in the order of each list, and a member put in the middle shifts those
 * after it. Where callers reach a member by counting, the order matters as much as the spelling.
 */
#pragma once

// A tapped button, sent by name. Callers count on from SequencerLoopOn, SequencerPlay, CategoryUniversal and RetryPractice.
// clang-format off
enum class EButtonType {
    LostHeartsExit, HeartBank, HeartRefillDiamonds, HeartRefillCoins, HeartRefillVideo, SequencerInfo, ExitToHub,
    SequencerBackFromEditor, PerformancePlay, PerformancePause, PerformanceStop, PerformanceInfo, PerformanceSequencer,
    // SequencerPlay, SequencerPause and SequencerStop must stay adjacent in this order: 1 added to
    // SequencerPlay gives the pause, 2 the stop.
    PerformanceExit, SequencerPlay, SequencerPause, SequencerStop, RecordStart, RecordCancel, SequencerTempo,
    DeleteTrackNotes, ResetSongOpen, ResetSongConfirm, NoteLength_4, NoteLength_8, NoteLength_16, SaveSong, SettingsOpen,
    // SequencerLoopOff has to follow SequencerLoopOn directly, since it is reached by adding 1.
    SettingsClose, SequencerLoopOn, SequencerLoopOff, OpenGlobalSettings, OpenSocialMenu, OpenPlayerProfile,
    OpenPlayerAccessories, OpenScoreboards, OpenCoinShop, OpenShop, ExitLevelYes, ExitLevelNo, SocialFacebook, SocialTwitter,
    SocialInstagram, SocialYoutube, WatchAdSpinWheel, WatchAdDoubleReward, OpenMainLibrary, TapHubSpinWheelOnline,
    TapHubSpinWheelOffline, IslandUniversal, IslandPop, IslandClassical, IslandRock, IslandElectronic, TutorialSkipOpen,
    TutorialSkipYes, TutorialSkipNo, SettingsMusicVolume, SettingsNoteTypeSmiley, SettingsNoteTypeLetter,
    SettingsNoteTypeNumber, SettingsPrivacyPolicy, SongsLibrary, ShopHats, ShopInstruments, InstrumentsGuitar,
    InstrumentsDrum, InstrumentsKey, InstrumentsBass, InstrumentsMisc, MySongs, SharedSongs, NewSongs, Templates,
    // The five categories run in the order of EWorldType, so an offset of 3, which is Rock there,
    // gives CategoryRock here.
    CategoryUniversal, CategoryPop, CategoryClassical, CategoryRock, CategoryElectronica, SongTypePuzzles,
    SongTypePerformance, SongTypeSequencer, SelectInstrument, RemoveTrack, ReverseNotes, ReverseSongConfirmation,
    ReverseSongNo, ReverseSongYes, Back, Exit, SpinWheelTapAds, Open, InfoBubble_FTUE_MapCompleted, ScreenShot, RecordVideo,
    Sequencer, PrivacyPolicy, Yes, No, OpenPracticeMode, ExitPracticeMode, Parents, PracticePlay, WelcomeScreen, PuzzlePause,
    SongInfo, OpenExitLevel, OpenUserGroups, PerformanceTempo, GameSettingsUserAccount, PlayerProfileUserAccount,
    // RetryMapLevel must stay right behind RetryPractice, as it is one step on from it.
    PlayerProfileEdit, PlayerProfileSkip, PlayerProfileExit, RetryPractice, RetryMapLevel, PracticeSequencer, TermsOfUse,
    OpenDailyChallenge, OpenPlayerMissions, OpenStudyGroups, SequencerSideOptionPentatonicOn,
    SequencerSideOptionPentatonicOff, SequencerSideOptionMajorOn, SequencerSideOptionMajorOff, SequencerSideOptionMinorOn,
    SequencerSideOptionMinorOff, SequencerSideOptionSoloOn, SequencerSideOptionSoloOff,
};
// clang-format on

// The pop-up or page in which a button was tapped, sent by name.
// clang-format off
enum class EPopUpType {
    PopUpLostHearts, PopUpExitLevel, PopUpLevelComplete, PopUpSettings, PopUpSocial, PopUpProfile, PopUpScoreboard,
    PopUpSongSelection, LibrarySongs, ShopMainScreen, ShopHats, ShopInstruments, ShopInstrumentGuitar, ShopInstrumentDrums,
    ShopInstrumentKeys, ShopInstrumentBass, ShopInstrumentMisc, SequencerInstruments, SequencerInstrumentsGuitar,
    SequencerInstrumentsDrum, SequencerInstrumentsKey, SequencerInstrumentsBass, SequencerInstrumentsMisc,
    SequencerTrackPanel, SequencerSettings, DailyRewards, ConsentScreen, WithdrawConsent, PracticeScreen,
};
// clang-format on

enum class EInternetConnectionEvent { InternetConnection_Enabled, InternetConnection_Disabled };

// Which invite button was used.
enum class EDeepLinkType { HubInviteFriends, SongsLibraryInviteFriends };

// MaxValue: no group, or every age.
// clang-format off
enum class EAgeGroupEvent {
    // Both ends belong to a group: 12 falls in Age_6_12 and 13 in Age_13_18. MaxValue is 9, the
    // number of groups before it.
    Age_0_5, Age_6_12, Age_13_18, Age_19_24, Age_25_34, Age_35_44, Age_45_54, Age_55_64, Age_Over_64, MaxValue,
};
// clang-format on

enum class EPuzzleResult { Invalid, ExitLevel, ExitGame, LostAllHearts, Completed };

// What was earned or bought, where it is a plain reward.
enum class EAnalyticsItemName { CoinReward, GemReward, HeartRefill };

enum class ESongPackActionEvent { Puzzles, Performance, Composer };

// What the button of one of the hub's messages does.
// clang-format off
enum class EMessageAction {
    // Up to OpenPublishedSongs, which is 9, the numbers agree with EAnalyticsInAppMessage. After
    // it they part: PlayerSignIn is 11 here, while 11 there is IAM_Daily_Challenge, so translate
    // by member and not by cast.
    Invalid, OpenCoinShop, OpenSequencer, OpenSequencerNotVisited, OpenSequencerAlreadyVisited, OpenSongPack_Purchase,
    OpenSongPack_Continue, OpenHatShop, OpenPractice, OpenPublishedSongs, SelectSongPack, PlayerSignIn, GameEconomy,
    DailyChallenge,
};
// clang-format on

// ---- The members of all that follow are names of events.

// clang-format off
enum class EAnalyticsAdConfirmation {
    // The cancels repeat the order of the plays three places on: SongItem is 0 and 3, SpinWheel 2
    // and 5.
    AdConfirmation_Play_SongItem, AdConfirmation_Play_MapLevelReward, AdConfirmation_Play_SpinWheel,
    AdConfirmation_Cancel_SongItem, AdConfirmation_Cancel_MapLevelReward, AdConfirmation_Cancel_SpinWheel,
};
// clang-format on

// clang-format off
enum class EAnalyticsInAppMessage {
    Invalid, IAM_OpenCoinShop, IAM_OpenSequencer, IAM_OpenSequencerNotVisited, IAM_OpenSequencerIsVisited,
    IAM_OpenSongPackPurchase, IAM_OpenSongPackContinue, IAM_OpenHatShop, IAM_OpenPractice, IAM_Open_PublishedSongs,
    IAM_Player_SignIn, IAM_Daily_Challenge, IAM_Close,
};
// clang-format on

// clang-format off
enum class EServerManagerEvent {
    // After the first two, each way of signing in has three members in a row: start, fail,
    // success.
    Server_Offline_Mode, Server_LoadGameSettings_Fail, Server_SignInAnonymous_Start, Server_SignInAnonymous_Fail,
    Server_SignInAnonymous_Success, Server_SignInEmail_Start, Server_SignInEmail_Fail, Server_SignInEmail_Success,
    Server_CreateEmail_Start, Server_CreateEmail_Fail, Server_CreateEmail_Success, Server_SignInFacebook_Start,
    Server_SignInFacebook_Fail, Server_SignInFacebook_Success, Server_SignInGoogle_Start, Server_SignInGoogle_Fail,
    Server_SignInGoogle_Success, Server_SignInApple_Start, Server_SignInApple_Fail, Server_SignInApple_Success,
};
// clang-format on

// clang-format off
enum class ESocialSignInEvent {
    // Facebook and Google have four members each, with a cancel after the start. Apple has two, so
    // the member after its start is the success, and no fixed offset fits all three.
    SocialSignIn_Facebook_Start, SocialSignIn_Facebook_Cancel, SocialSignIn_Facebook_Fail, SocialSignIn_Facebook_Success,
    SocialSignIn_Google_Start, SocialSignIn_Google_Cancel, SocialSignIn_Google_Fail, SocialSignIn_Google_Success,
    SocialSignIn_Apple_Start, SocialSignIn_Apple_Success,
};
// clang-format on

enum class ESignInButtonEvent { SignInButtonUserEmail, SignInButtonApple, SignInButtonFacebook, SignInButtonGoogle };

// In the order of ESignInButtonEvent, but not of ESocialLogin: Apple is 1 here and 4 there.
enum class ESignOutButtonEvent { SignOutButtonUserEmail, SignOutButtonApple, SignOutButtonFacebook, SignOutButtonGoogle };

// Numbered differently from EUserCountry: Europe is 0 there and 2 here, so a cast between them
// would give a wrong region.
enum class ECountryRegion { Invalid, USA, EU, Asia };

enum class EAppRateType { AppRate_Never, AppRate_Cancel, AppRate_Submit };
