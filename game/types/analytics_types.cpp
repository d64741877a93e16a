/*
 * Lists the enumerators of the analytics enums for the ENUM macro, from buttons and pop-ups to
 * sign-in steps, in-app messages and app ratings. There is no logic or shared state here; each
 * list stands by itself.
 */
#include "game/types/analytics_types.h"

#include "engine/data/enums.h"

// The same name can occur in two lists, such as ShopHats and ShopInstruments in both EButtonType
// and EPopUpType, so a name alone doesn't tell which enum it belongs to. EMessageAction and
// EAnalyticsInAppMessage run side by side but can't be turned into each other by adding IAM_:
// OpenSequencerAlreadyVisited faces IAM_OpenSequencerIsVisited, and IAM_Close has no partner.
// Sign-in lists differ as well: ESocialSignInEvent has Cancel and Fail for Facebook and Google but
// only Start and Success for Apple, while EServerManagerEvent has a Fail for all three. Where a
// list has Invalid, it comes first.
ENUM(EButtonType, LostHeartsExit, HeartBank, HeartRefillDiamonds, HeartRefillCoins, HeartRefillVideo, SequencerInfo, ExitToHub,
     SequencerBackFromEditor, PerformancePlay, PerformancePause, PerformanceStop, PerformanceInfo, PerformanceSequencer,
     PerformanceExit, SequencerPlay, SequencerPause, SequencerStop, RecordStart, RecordCancel, SequencerTempo, DeleteTrackNotes,
     ResetSongOpen, ResetSongConfirm, NoteLength_4, NoteLength_8, NoteLength_16, SaveSong, SettingsOpen, SettingsClose,
     SequencerLoopOn, SequencerLoopOff, OpenGlobalSettings, OpenSocialMenu, OpenPlayerProfile, OpenPlayerAccessories,
     OpenScoreboards, OpenCoinShop, OpenShop, ExitLevelYes, ExitLevelNo, SocialFacebook, SocialTwitter, SocialInstagram,
     SocialYoutube, WatchAdSpinWheel, WatchAdDoubleReward, OpenMainLibrary, TapHubSpinWheelOnline, TapHubSpinWheelOffline,
     IslandUniversal, IslandPop, IslandClassical, IslandRock, IslandElectronic, TutorialSkipOpen, TutorialSkipYes, TutorialSkipNo,
     SettingsMusicVolume, SettingsNoteTypeSmiley, SettingsNoteTypeLetter, SettingsNoteTypeNumber, SettingsPrivacyPolicy,
     SongsLibrary, ShopHats, ShopInstruments, InstrumentsGuitar, InstrumentsDrum, InstrumentsKey, InstrumentsBass,
     InstrumentsMisc, MySongs, SharedSongs, NewSongs, Templates, CategoryUniversal, CategoryPop, CategoryClassical, CategoryRock,
     CategoryElectronica, SongTypePuzzles, SongTypePerformance, SongTypeSequencer, SelectInstrument, RemoveTrack, ReverseNotes,
     ReverseSongConfirmation, ReverseSongNo, ReverseSongYes, Back, Exit, SpinWheelTapAds, Open, InfoBubble_FTUE_MapCompleted,
     ScreenShot, RecordVideo, Sequencer, PrivacyPolicy, Yes, No, OpenPracticeMode, ExitPracticeMode, Parents, PracticePlay,
     WelcomeScreen, PuzzlePause, SongInfo, OpenExitLevel, OpenUserGroups, PerformanceTempo, GameSettingsUserAccount,
     PlayerProfileUserAccount, PlayerProfileEdit, PlayerProfileSkip, PlayerProfileExit, RetryPractice, RetryMapLevel,
     PracticeSequencer, TermsOfUse, OpenDailyChallenge, OpenPlayerMissions, OpenStudyGroups, SequencerSideOptionPentatonicOn,
     SequencerSideOptionPentatonicOff, SequencerSideOptionMajorOn, SequencerSideOptionMajorOff, SequencerSideOptionMinorOn,
     SequencerSideOptionMinorOff, SequencerSideOptionSoloOn, SequencerSideOptionSoloOff)
ENUM(EPopUpType, PopUpLostHearts, PopUpExitLevel, PopUpLevelComplete, PopUpSettings, PopUpSocial, PopUpProfile, PopUpScoreboard,
     PopUpSongSelection, LibrarySongs, ShopMainScreen, ShopHats, ShopInstruments, ShopInstrumentGuitar, ShopInstrumentDrums,
     ShopInstrumentKeys, ShopInstrumentBass, ShopInstrumentMisc, SequencerInstruments, SequencerInstrumentsGuitar,
     SequencerInstrumentsDrum, SequencerInstrumentsKey, SequencerInstrumentsBass, SequencerInstrumentsMisc, SequencerTrackPanel,
     SequencerSettings, DailyRewards, ConsentScreen, WithdrawConsent, PracticeScreen)
ENUM(EInternetConnectionEvent, InternetConnection_Enabled, InternetConnection_Disabled)
ENUM(EDeepLinkType, HubInviteFriends, SongsLibraryInviteFriends)
ENUM(EAgeGroupEvent, Age_0_5, Age_6_12, Age_13_18, Age_19_24, Age_25_34, Age_35_44, Age_45_54, Age_55_64, Age_Over_64, MaxValue)
ENUM(EPuzzleResult, Invalid, ExitLevel, ExitGame, LostAllHearts, Completed)
ENUM(EAnalyticsItemName, CoinReward, GemReward, HeartRefill)
ENUM(ESongPackActionEvent, Puzzles, Performance, Composer)
ENUM(EMessageAction, Invalid, OpenCoinShop, OpenSequencer, OpenSequencerNotVisited, OpenSequencerAlreadyVisited,
     OpenSongPack_Purchase, OpenSongPack_Continue, OpenHatShop, OpenPractice, OpenPublishedSongs, SelectSongPack, PlayerSignIn,
     GameEconomy, DailyChallenge)
ENUM(EAnalyticsAdConfirmation, AdConfirmation_Play_SongItem, AdConfirmation_Play_MapLevelReward, AdConfirmation_Play_SpinWheel,
     AdConfirmation_Cancel_SongItem, AdConfirmation_Cancel_MapLevelReward, AdConfirmation_Cancel_SpinWheel)
ENUM(EAnalyticsInAppMessage, Invalid, IAM_OpenCoinShop, IAM_OpenSequencer, IAM_OpenSequencerNotVisited,
     IAM_OpenSequencerIsVisited, IAM_OpenSongPackPurchase, IAM_OpenSongPackContinue, IAM_OpenHatShop, IAM_OpenPractice,
     IAM_Open_PublishedSongs, IAM_Player_SignIn, IAM_Daily_Challenge, IAM_Close)
ENUM(EServerManagerEvent, Server_Offline_Mode, Server_LoadGameSettings_Fail, Server_SignInAnonymous_Start,
     Server_SignInAnonymous_Fail, Server_SignInAnonymous_Success, Server_SignInEmail_Start, Server_SignInEmail_Fail,
     Server_SignInEmail_Success, Server_CreateEmail_Start, Server_CreateEmail_Fail, Server_CreateEmail_Success,
     Server_SignInFacebook_Start, Server_SignInFacebook_Fail, Server_SignInFacebook_Success, Server_SignInGoogle_Start,
     Server_SignInGoogle_Fail, Server_SignInGoogle_Success, Server_SignInApple_Start, Server_SignInApple_Fail,
     Server_SignInApple_Success)
ENUM(ESocialSignInEvent, SocialSignIn_Facebook_Start, SocialSignIn_Facebook_Cancel, SocialSignIn_Facebook_Fail,
     SocialSignIn_Facebook_Success, SocialSignIn_Google_Start, SocialSignIn_Google_Cancel, SocialSignIn_Google_Fail,
     SocialSignIn_Google_Success, SocialSignIn_Apple_Start, SocialSignIn_Apple_Success)
ENUM(ESignInButtonEvent, SignInButtonUserEmail, SignInButtonApple, SignInButtonFacebook, SignInButtonGoogle)
ENUM(ESignOutButtonEvent, SignOutButtonUserEmail, SignOutButtonApple, SignOutButtonFacebook, SignOutButtonGoogle)
ENUM(ECountryRegion, Invalid, USA, EU, Asia)
ENUM(EAppRateType, AppRate_Never, AppRate_Cancel, AppRate_Submit)
