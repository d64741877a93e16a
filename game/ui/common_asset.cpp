/*
 * Lists the values of ECommonAsset, by which code asks CommonAssetsManager for a shared canvas, as
 * the hint bubble and the message box do when they switch theirs on and off.
 */
#include "game/ui/common_asset.h"

#include "engine/data/enums.h"

// The type comes first and its values follow, as in the ENUM of ECoordinate, which repeats the
// order of its declaration. Keep this list in step with the enum when a value is added, renamed or
// removed.
ENUM(ECommonAsset, Invalid, CoinShop, BlockerMaskFront, GameSettings, SocialInfo, UserProfile, PurchaseSequencerTracks,
     RequiredInstrument, PurchaseInstrument, PurchaseSong, PurchaseCoins, MissingCurrency, Message, Confirmation,
     DownloadInstrument, PlayerExpBarIncrease, LostWifi, CurrencyReward, ServerConnector, SceneFader, DebugNotchArea,
     DebugFrameRate, NewVersionPopUp, LostServerConnection, InAppMessage, DailyRewards, SelectFirstSong, RateApp, SongPackMode,
     MySongMode, UserAccessories, PurchaseAccessoryHat, SongChallengeAccessoryHat, SelectAccessoryHat, PrivacyConsent,
     WithdrawConsent, SharedSongMode, PlayerName, PlayerNameIngame, FrontLoadingFader, PublishSongRename, PracticeMode, AgeGate,
     LostHearts, PuzzleSongInfo, ExitLevel, GiftInstrument, GiftHat, SongComplete, LevelConfirmation, LevelComplete, LevelUp,
     UnderageSignInPopUp, ExportCustomSongPack, CustomSongPackMode, CreateStudyGroup, JoinGroup, CreateMusicCollaboration,
     DebugSceneLoadTime, CreateTeacherTaskCompleteSong, AccessStudyGroupTaskCompleteSong, CreateTeacherTaskPractice,
     AccessStudyGroupTaskPractice, TrophyRoad, SongLevelResults, EducationMaterialScreen, PlayerCreateAccount, CommonMessageBox,
     PlayerAccountScreen, PlayerProfileScreen, OnlineToOfflinePrompt, CommonHintBubble, ParentAgeGate, UiButtonBlocker,
     UserProfileOld, DailyChallenge, MultiAccountSignIn, DefaultPopupFader, RoleChoice)
