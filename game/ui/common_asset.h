#pragma once

// The shared canvases: one for each pop-up, overlay and fader that more than one scene needs.
// clang-format off
enum class ECommonAsset {
    Invalid, CoinShop = 2, BlockerMaskFront, GameSettings, SocialInfo, UserProfile, PurchaseSequencerTracks,
    RequiredInstrument, PurchaseInstrument, PurchaseSong, PurchaseCoins, MissingCurrency, Message, Confirmation,
    DownloadInstrument = 16, PlayerExpBarIncrease, LostWifi = 19, CurrencyReward, ServerConnector, SceneFader, DebugNotchArea,
    DebugFrameRate, NewVersionPopUp, LostServerConnection, InAppMessage, DailyRewards, SelectFirstSong, RateApp, SongPackMode,
    MySongMode, UserAccessories, PurchaseAccessoryHat, SongChallengeAccessoryHat, SelectAccessoryHat, PrivacyConsent,
    WithdrawConsent, SharedSongMode, PlayerName, PlayerNameIngame, FrontLoadingFader, PublishSongRename, PracticeMode,
    AgeGate, LostHearts, PuzzleSongInfo, ExitLevel, GiftInstrument, GiftHat, SongComplete, LevelConfirmation, LevelComplete,
    LevelUp, UnderageSignInPopUp, ExportCustomSongPack, CustomSongPackMode, CreateStudyGroup, JoinGroup,
    CreateMusicCollaboration, DebugSceneLoadTime, CreateTeacherTaskCompleteSong, AccessStudyGroupTaskCompleteSong,
    CreateTeacherTaskPractice, AccessStudyGroupTaskPractice, TrophyRoad, SongLevelResults, EducationMaterialScreen = 69,
    PlayerCreateAccount, CommonMessageBox, PlayerAccountScreen, PlayerProfileScreen, OnlineToOfflinePrompt, CommonHintBubble,
    ParentAgeGate, UiButtonBlocker, UserProfileOld, DailyChallenge, MultiAccountSignIn, DefaultPopupFader,
    RoleChoice,
};
// clang-format on
