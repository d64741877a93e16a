#pragma once

// A tapped button, sent by name. Callers count on from SequencerLoopOn, SequencerPlay, CategoryUniversal and RetryPractice.
// clang-format off
enum class EButtonType {
    LostHeartsExit, HeartBank, HeartRefillDiamonds, HeartRefillCoins, HeartRefillVideo, SequencerInfo, ExitToHub,
    SequencerBackFromEditor, PerformancePlay, PerformancePause, PerformanceStop, PerformanceInfo, PerformanceSequencer,
    PerformanceExit, SequencerPlay, SequencerPause, SequencerStop, RecordStart, RecordCancel, SequencerTempo,
    DeleteTrackNotes, ResetSongOpen, ResetSongConfirm, NoteLength_4, NoteLength_8, NoteLength_16, SaveSong, SettingsOpen,
    SettingsClose, SequencerLoopOn, SequencerLoopOff, OpenGlobalSettings, OpenSocialMenu, OpenPlayerProfile,
    OpenPlayerAccessories, OpenScoreboards, OpenCoinShop, OpenShop, ExitLevelYes, ExitLevelNo, SocialFacebook, SocialTwitter,
    SocialInstagram, SocialYoutube, WatchAdSpinWheel, WatchAdDoubleReward, OpenMainLibrary, TapHubSpinWheelOnline,
    TapHubSpinWheelOffline, IslandUniversal, IslandPop, IslandClassical, IslandRock, IslandElectronic, TutorialSkipOpen,
    TutorialSkipYes, TutorialSkipNo, SettingsMusicVolume, SettingsNoteTypeSmiley, SettingsNoteTypeLetter,
    SettingsNoteTypeNumber, SettingsPrivacyPolicy, SongsLibrary, ShopHats, ShopInstruments, InstrumentsGuitar,
    InstrumentsDrum, InstrumentsKey, InstrumentsBass, InstrumentsMisc, MySongs, SharedSongs, NewSongs, Templates,
    CategoryUniversal, CategoryPop, CategoryClassical, CategoryRock, CategoryElectronica, SongTypePuzzles,
    SongTypePerformance, SongTypeSequencer, SelectInstrument, RemoveTrack, ReverseNotes, ReverseSongConfirmation,
    ReverseSongNo, ReverseSongYes, Back, Exit, SpinWheelTapAds, Open, InfoBubble_FTUE_MapCompleted, ScreenShot, RecordVideo,
    Sequencer, PrivacyPolicy, Yes, No, OpenPracticeMode, ExitPracticeMode, Parents, PracticePlay, WelcomeScreen, PuzzlePause,
    SongInfo, OpenExitLevel, OpenUserGroups, PerformanceTempo, GameSettingsUserAccount, PlayerProfileUserAccount,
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
