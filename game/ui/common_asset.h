/*
 * Names the shared canvases, so that code can switch one on or off by value instead of holding a
 * reference to it. CommonAssetsManager looks through its collected canvases for the first one
 * whose type equals the value it is asked for.
 */
#pragma once

// The shared canvases: one for each pop-up, overlay and fader that more than one scene needs.
// clang-format off
enum class ECommonAsset {
    // Invalid is what a CommonAsset starts with, so several canvases may carry it at once. It
    // can't tell them apart: a search for it would stop at whichever of them was collected first.
    Invalid, CoinShop, BlockerMaskFront, GameSettings, SocialInfo, UserProfile, RequiredInstrument, PurchaseSong, PurchaseCoins,
    MissingCurrency, Message, Confirmation, DownloadInstrument, PlayerExpBarIncrease, LostWifi, CurrencyReward, ServerConnector,
    SceneFader, DebugNotchArea, DebugFrameRate, NewVersionPopUp, LostServerConnection, InAppMessage, DailyRewards,
    SelectFirstSong, RateApp, SongPackMode, SongChallengeAccessoryHat, SelectAccessoryHat, PrivacyConsent, WithdrawConsent,
    PlayerName, PlayerNameIngame, FrontLoadingFader, PublishSongRename, PracticeMode, AgeGate, LostHearts, PuzzleSongInfo,
    ExitLevel, GiftInstrument, GiftHat, SongComplete, LevelConfirmation, LevelComplete, LevelUp, UnderageSignInPopUp,
    ExportCustomSongPack, CreateStudyGroup, JoinGroup, CreateMusicCollaboration, DebugSceneLoadTime,
    CreateTeacherTaskCompleteSong, AccessStudyGroupTaskCompleteSong, CreateTeacherTaskPractice, AccessStudyGroupTaskPractice,
    TrophyRoad, SongLevelResults, EducationMaterialScreen, CommonMessageBox, PlayerAccountScreen, PlayerProfileScreen,
    OnlineToOfflinePrompt, CommonHintBubble, ParentAgeGate, UiButtonBlocker, UserProfileOld, DailyChallenge, MultiAccountSignIn,
    DefaultPopupFader, RoleChoice,
};
// clang-format on
