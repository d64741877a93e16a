#include "game/types/analytics_types.h"

#include "engine/data/enums.h"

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
