#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"
#include "game/types/economy_types.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

struct PlayerUnderageLimit {
    int underageLimit = 0;  // years
    std::vector<std::string> countryCodes;
};

using SkyGradient = std::array<Color, 4>;  // top and bottom of the sky's upper half, then of its lower half

struct ColorWorldData {
    EWorldType worldType = EWorldType::Natural;
    ELevelType levelType = ELevelType::Empty;
    SkyGradient skyGradient;
};

struct ColorSkyStarData {
    EWorldType worldType = EWorldType::Natural;
    Color starColor;
};

// The numbers, switches, curves and colours that tune the game; what ships is in content/templates/core/tuner.json.
// Times are seconds, distances world units. Read a value when you need it: some change while the game runs.
class Tuner : public SingletonComponent<Tuner> {
public:
    // ---- Store, version and legal links. A button whose address is empty hides.
    int buildVersionAndroid = 0;  // this build's number, on every platform
    std::string messageForcedUpdate;
    bool isForcedUpdate = false;  // the new-version pop-up can't be closed
    std::string privacyPolicyUrl, termsOfUseUrl;
    std::string templateAndroidUrl = "market://details?id=%U", androidAppId;
    std::string templateIosUrl, iOSAppId;

    std::string GetStoreUrl_Android() const;
    std::string GetStoreUrl_iOS() const;

    // ---- Age gate, consent and accounts
    std::vector<PlayerUnderageLimit> playerUnderageLimits;
    int parentAgeLimitDefault = 18;
    std::string userCountryCode = "FI";  // until the backend client puts in the player's
    bool enableConsentScreen = true;
    bool enableConsentAdults = false, enableConsentUnderage = true;      // who is asked
    bool isForcedConsentAdults = false, isForcedConsentUnderage = true;  // who must answer
    bool isDisablePrivacyConsentPopUp = false;                           // a child then counts as having consented
    bool enableMainGameServices = false;                                 // lets the consent answer set the next two
    bool enableGameServices = false, enableGooglePlayGames = false;
    bool enableFacebook = false;
    bool isSkipWelcomePlayerProfile = false;
    std::string playerUserNameDefault = "Guest";
    std::string underageUsernamePrefix;  // of the public name that is made for a child
    bool isBackendAnalytics = true;

    int GetPlayerUnderageLimit(std::string_view countryCode) const;
    int ParentAgeLimit() const { return GetPlayerUnderageLimit(userCountryCode); }

    // ---- Device and connection
    bool isForceOfflineMode = false;
    float pinchZoomDPIMultiply = 0.005f;
    Vector2 screenSizeIphoneX;  // pixels of the screen that has skyStarCount stars

    bool IsPhoneDevice() const { return !ResolutionUtils::IsTabletDevice(); }  // a very wide desktop window too
    float GetScreenDPI() const;

    // ---- Pop-ups, faders and buttons
    float sceneFadeDuration = 0.55f;
    float popUpFadeUpTime = 0.3f, popUpFadeDownTime = 0.3f;
    float popUpFaderAlphaMax = 0.9f;
    Color popUpFaderColor = Color::Black();
    PerAspect<float> popUpScaleValue{0.82f, 0.82f, 0.72f, 0.57f, 0.53f};
    float popUpScaleOffsetPhone = 1.2f;  // a factor
    Curve popUpScaleUpCurve, popUpScaleDownCurve;
    bool isPopUpOpenAnimation = false, isPopUpCloseAnimation = false;
    float popUpNoAnimationWaitToShowTime = 0.05f;
    float progressBarFillDuration = 0.1f;
    Color buttonLockedColor = Color::Clear();
    float buttonUnlockWaitDurationMin = 0.5f, buttonUnlockWaitDurationMax = 0.5f;
    bool enableSongBadgeDifficultyColor = false;
    float worldTextCurveScaleIncrement = 0.04f, canvasTextCurveScaleIncrement = 2.5f;  // of warped texts, a letter

    float GetPopUpScaleValue() const { return popUpScaleValue.Current(); }

    // ---- Sound and music
    int maxAudioSourcesPerNote = 4;
    float instrumentIntervalVolume = 0.8f, instrumentChordVolume = 0.6f;  // of each of two, and of more, notes together
    float instrumentNoteCutFadeOutDuration = 0;
    float noteMultiTapTimeMargin = 0.1f;     // in a puzzle, within which a note that starts again cuts the sounding one
    float sequencerChordTimeMargin = 0.05f;  // the same in the composer
    float audioFadeDurationMin = 0.15f;      // the short fade, of notes and around previews
    Curve nonLinearFadeCurve, musicFadeInCurve, musicFadeOutCurve;  // the progress of a fade, 0 to 1
    bool isPuzzleEndInstrumentFadeOut = false;
    float puzzleEndInstrumentFadeOut = 1;
    float phraseBlockGetAudioVolume = 0.85f;
    float puzzleBackgroundTrackVolume = 0.7f;
    float puzzleSongSyncOffsetAndroid = -0.08f;  // keeps what is seen in step with the song there
    Curve collisionVolumeCurve;                  // by impact / maxCollisionMagnitude
    float maxCollisionMagnitude = 5;

    // ---- Economy
    int playerHeartsMax = 5;
    int playerHeartRefillMinutes = 10;
    int playerHeartRefillDiamonds = 9, playerHeartRefillCoins = 300;
    int starterPackCoins = 500, starterPackDiamonds = 10;
    int starterPackStudyModeCoins = 2000, starterPackStudyModeDiamonds = 10;
    int rewardLevelCompleteAmount = 50;  // coins, the first time
    float practiceRunCoinsDivider = 3;   // a run pays stars × rewardLevelCompleteAmount / this
    int rewardLevelGrindAmount = 25;     // coins a star, when played again
    int rewardSongCompleteGems = 2;
    int publishedPuzzlesPerGemReward = 12;  // 0 pays nothing
    EPriceType rewardFbLoginType = EPriceType::Diamonds, rewardFbPageLikeType = EPriceType::Diamonds;
    int rewardFbLoginAmount = 5, rewardFbPageLikeAmount = 5;
    bool enableFbPageLike = false;
    int songVideoWaitMinutes = 10;
    int spinWheelWaitMinutes = 10, spinWheelAvailableSpins = 2;
    bool enableAdsAndroid = false;  // on every platform
    bool isYoutubeAds = false;      // the game's own video scene in place of a rewarded video

    // What a teacher or a student gets once, on top of the starter pack.
    int GetStarterPackIncreaseStudyModeCoins() const { return starterPackStudyModeCoins - starterPackCoins; }
    int GetStarterPackIncreaseStudyModeDiamonds() const { return starterPackStudyModeDiamonds - starterPackDiamonds; }

    // ---- The bird
    int playerDefaultJumpTempo = 120;
    float birdieJumpCurveOffsetPerUnit = 0.3f;  // more height for each unit of a jump's width
    float birdieNoteBlockJumpOffsetY = 1.2f;    // above the higher end
    float birdiePhraseBlockJumpMultiplierY = 1.35f;

    // ---- Composer
    int sequencerSongNameMaxLength = 40;
    int sequencerTrackCountUnlocked = 8, sequencerTrackCountFreeMax = 2;
    int sequencerUnlockTracksCost = 60;                     // diamonds
    float sequencerTempoMin = 60, sequencerTempoMax = 185;  // of every tempo slider
    float sequencerTempoBarHideTime = 3;
    float sequencerDefaultSongTempo = 120;
    int sequencerDefaultSongLength = 4;  // bars
    float noteJumpEffectHeightMultiplierMainScreen = 2, noteJumpEffectHeightMultiplierTrackEditor = 0.15f;
    float noteJumpEffectDuration = 0.1f;

    // ---- Hub and sky
    float hubWorldRotationDuration = 0.5f;  // the sky fades as long
    bool enableLockedHubIslandColor = false, enableDisabledHubIslandColor = false;
    float hubIslandLockedAlpha = 0.75f, hubIslandDisabledAlpha = 0.5f;
    float hubIslandColorMaskAlphaMax = 0.87f;
    Curve hubIslandAlphaCurve;  // of an island's mask, by its distance from the front
    float hubIslandShowDistance = 0.85f;
    PerAspect<float> hubIslandSphereRadius{0.5f, 0.5f, 0.5f, 0.5f, 0.5f};
    PerAspect<float> hubIslandOffsetY{-0.4f, -0.6f, -0.6f, -0.75f, -0.75f};
    int skyStarCount = 140;
    std::vector<ColorSkyStarData> colorSkyStar;
    std::vector<ColorWorldData> worldColors;
    SkyGradient gradientWallClassic, gradientWallElectronic;

    // ---- Map and concert
    float worldMapConcertSignpostOpenDelay = 0.4f;
    Curve mapLevelBeamActivationCurve;  // by the camera's nearness, 0 to 1
    float tutorialDelayDuration = 1.5f;
    float performanceIntroWalkDuration = 3;

    // ---- Clouds
    std::string cloudForegroundContainerName = "PuzzleFrontCloudContainer", cloudContainerName = "WorldCloudContainer";
    int cloudLayers = 3;
    float cloudSpeedOffsetPercentage = 0.7f;  // a cloud's speed is drawn between this share and all of its layer's
    Curve cloudSpeedCurve;                    // by depth: 0 is fastest, 1 slowest

    bool enableMapClouds = true;
    float mapCameraReferenceMin = 3.3f, mapCameraReferenceMax = 5;
    float mapCameraSizeMultiplierMin = 0.8f;
    float mapCloudStartOffsetX = -8, mapCloudMaxDistanceX = 60;
    float mapCloudHorizontalOffsetMin = 9.85f, mapCloudHorizontalOffsetMax = 19.6f;
    float mapCloudScalePerLayerMin = 0.5f, mapCloudScalePerLayerMax = 1, mapCloudObjectScaleMultiplierMin = 0.7f;
    float mapCloudSpeedMin = 0.1f, mapCloudSpeedMax = 0.4f;

    bool enablePuzzleForegroundClouds = true;
    float puzzleForegroundCloudStartOffsetX = -22, puzzleForegroundCloudMaxDistanceX = 100;
    float puzzleForegroundCloudMaxMarginX = 0.75f;
    float puzzleForegroundCloudScaleMin = 0.25f, puzzleForegroundCloudScaleMax = 0.54f;
    bool isPuzzleForegroundCloudScaleByCamera = false;

    bool enablePuzzleBackgroundClouds = false;
    PerAspect<float> puzzleCameraReferenceMin{4.15f, 3.36f, 3.36f, 3.36f, 3.36f};
    PerAspect<float> puzzleCameraReferenceMax{7.248f, 5.862f, 5.862f, 5.862f, 5.862f};
    float puzzleCameraSizeMultiplierMin = 0.6f;
    float puzzleCloudStartOffsetX = -8, puzzleCloudMaxDistanceX = 60;
    float puzzleCloudHorizontalOffsetMin = 9.85f, puzzleCloudHorizontalOffsetMax = 19.6f;
    float puzzleCloudScalePerLayerMin = 0.5f, puzzleCloudScalePerLayerMax = 1, puzzleCloudObjectScaleMultiplierMin = 0.7f;
    float puzzleCloudSpeedMin = 0.08f, puzzleCloudSpeedMax = 0.3f;
    bool isPuzzleCloudScaleByCamera = false, isPuzzleCloudSpeedByCamera = false;

    // Where the main camera's size lies in the reference range, 0 to 1; 0 without a camera.
    float GetMapCameraSizeDelta() const;
    float GetPuzzleCameraSizeDelta() const;

    // ---- Puzzles
    int melodyPuzzleExtraNoteOctaveOffset = 3;  // of the decoys
    float puzzleNotesAppearWait = 0.35f;
    float puzzleNotesAppearIntervalDefault = 0.15f, puzzleNotesAppearIntervalRhythm = 0.4f;
    int maxNotesToAppearUntilGameplay = 20;  // in a river
    float puzzleNoteAppearSoundWait = 0.35f;
    float puzzleStartDelayAfterNotes = 0.75f;
    int puzzleFloatingNotesAreaMaxY = 5;
    float puzzleFloatingNoteMarginScreenBorder = 0.85f;
    bool enablePuzzleNoteBlockFreeDrag = true;
    float defaultGroundToNotesMarginX = 0.5f;
    float intervalPuzzleIntroPlayWait = 0.5f;
    float unstableChordSoloWaitDuration = 1;  // after a wrong chord
    bool isMelodyWrongNoteDistortedEffect = false, isIntervalWrongNoteDistortedEffect = false;
    bool enablePuzzleWrongNoteUnstableRandom = false, enablePuzzleWrongNoteUnstableAudio = false;
    bool enablePuzzleEndScenario = true, enablePuzzleEndContinueButton = false;
    Curve cameraAutoZoomCurve, puzzleAutoZoomCurve;
    float puzzleZoomIntroDuration = 2;
    float puzzleZoomOutDuration_SoloJumpStart_Default = 0.5f;                   // before the bird's first jump
    PerAspect<int> pixelToWorldUnitScreenHeight{1500, 1157, 1157, 1157, 1157};  // finds the camera's start
    bool isEnablePuzzleTopBorder = false;
    bool isPuzzlePauseMenuFader = false;
    bool showPuzzleGrid = false;
    float physicsContactOffsetDefault = 0.01f;  // in rivers, and above 125 beats a minute
    float physicsContactOffsetTight = 0.002f;

    // ---- River puzzles
    float riverGroundToNotesMarginX = 0.1f, riverGroundToNotesMarginY = 0.55f;
    float riverSoloJumpMass = 2;
    float riverPuzzleSlotSizeMultiplier = 0.9f, riverPuzzleSlotSizeMultiplier_NoSlots = 0.77f;
    bool isRiverPuzzleDefaultSongNoteSlots = false, isRiverPuzzleExtremeSongNoteSlots = false;
    bool isRiverPuzzleDefaultSongSoloFreeJump = false, isRiverPuzzleExtremeSongSoloFreeJump = false;
    float puzzleZoomRiverDuration = 0.6f, puzzleZoomRiverValue = 3;
    float puzzleSwipeForceRiver = 0.2f;
    bool isPuzzleRiverGravityEffect = false;
    std::string sortingLayerPuzzleWater = "Middle";

    // In the mode of the current song pack.
    bool IsRiverPuzzleNoteSlots() const;
    bool IsRiverPuzzleSoloFreeJump() const;
    float RiverPuzzleSlotSizeMultiplier() const;

    // ---- How many of each kind a pool makes
    int cacheEffects = 14, cacheEffectsPuzzleNotePlay = 15, cacheBirdEffects = 4, cacheWaterSplashEffects = 8;
    int cacheJokerNoteEffects = 10, cacheInstrumentDrumPopKick = 20;

    // ---- Features
    bool enablePracticeMode = false, enableDailyReward = false, enablePlayerMissions = false;
    bool enableHubButtonLeaderboard = false;
    bool enableTutorialMapSkip = false;
    bool enableMiniGameSimonSays = true;
    bool enableSequencerMetronome = true, enableSequencerNoteLength = true;
    bool enableConcertPianoAndroid = true;  // on every platform
    bool enableOldPlayerProfileScreen = true;

    // ---- For developers
    bool enableCheats = false;  // the others need it; no level times are kept while it is on
    bool enableCheatReset = false, enableCheatUnlockAll = false, enableCheatSkipPuzzle = false, enableCheatSkipLevel = false;
    bool enableCheatHeartHoldRefill = false;
    float heartHoldCheatTime = 0;
    bool forceTutorial = false, skipTutorial = false;
    bool debugPuzzleCommonMessage = false, debugPuzzleNoteAudioTest = false, debugVideoAds = false;
    bool debugSplashLoadingTimes = false, debugSceneLoadingTime = false, debugNotchArea = false, debugDeveloperMode = false;
    bool outputSceneUnloadDuration = false, outputResourceUnloadDuration = false, outputSceneLoadDuration = false;
    bool outputSceneFadeInDuration = false, outputScenePreloadDuration = false;
    bool outputCustomMessage = false, outputFramerate = false, outputSignIn = false;
    bool disableAutoGarbageCleaner = false;
    bool enableUserContinentFromIpAddress = false;
};
