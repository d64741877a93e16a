/*
 * Lists the tuning fields and works out the values that depend on several of them or on the
 * running game. Store addresses are built from a template and an app id, age limits go by country,
 * camera deltas by the main camera's size, and the river switches by the current song's mode. This
 * code keeps no results, so a changed field, camera or mode counts from the next call.
 */
#include "game/core/context/tuner.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "game/core/context/game_controller.h"
#include "game/core/util/text_utils.h"

RECORD(PlayerUnderageLimit, underageLimit, countryCodes)
RECORD(ColorWorldData, worldType, levelType, skyGradient)
RECORD(ColorSkyStarData, worldType, starColor)

COMPONENT(Tuner, Component, buildVersionAndroid, messageForcedUpdate, isForcedUpdate, privacyPolicyUrl, termsOfUseUrl,
          templateAndroidUrl, androidAppId, templateIosUrl, iOSAppId, playerUnderageLimits, parentAgeLimitDefault,
          userCountryCode, enableConsentScreen, enableConsentAdults, enableConsentUnderage, isForcedConsentAdults,
          isForcedConsentUnderage, isDisablePrivacyConsentPopUp, enableMainGameServices, enableGameServices,
          enableGooglePlayGames, enableFacebook, isSkipWelcomePlayerProfile, playerUserNameDefault, underageUsernamePrefix,
          isBackendAnalytics, isForceOfflineMode, pinchZoomDPIMultiply, screenSizeIphoneX, sceneFadeDuration, popUpFadeUpTime,
          popUpFadeDownTime, popUpFaderAlphaMax, popUpFaderColor, popUpScaleValue, popUpScaleOffsetPhone, popUpScaleUpCurve,
          popUpScaleDownCurve, isPopUpOpenAnimation, isPopUpCloseAnimation, popUpNoAnimationWaitToShowTime,
          progressBarFillDuration, buttonLockedColor, buttonUnlockWaitDurationMin, buttonUnlockWaitDurationMax,
          enableSongBadgeDifficultyColor, worldTextCurveScaleIncrement, canvasTextCurveScaleIncrement, maxAudioSourcesPerNote,
          instrumentIntervalVolume, instrumentChordVolume, instrumentNoteCutFadeOutDuration, noteMultiTapTimeMargin,
          sequencerChordTimeMargin, audioFadeDurationMin, nonLinearFadeCurve, musicFadeInCurve, musicFadeOutCurve,
          isPuzzleEndInstrumentFadeOut, puzzleEndInstrumentFadeOut, phraseBlockGetAudioVolume, puzzleBackgroundTrackVolume,
          puzzleSongSyncOffsetAndroid, collisionVolumeCurve, maxCollisionMagnitude, playerHeartsMax, playerHeartRefillMinutes,
          playerHeartRefillDiamonds, playerHeartRefillCoins, starterPackCoins, starterPackDiamonds, starterPackStudyModeCoins,
          starterPackStudyModeDiamonds, rewardLevelCompleteAmount, practiceRunCoinsDivider, rewardLevelGrindAmount,
          rewardSongCompleteGems, publishedPuzzlesPerGemReward, rewardFbLoginType, rewardFbPageLikeType, rewardFbLoginAmount,
          rewardFbPageLikeAmount, enableFbPageLike, songVideoWaitMinutes, spinWheelWaitMinutes, spinWheelAvailableSpins,
          enableAdsAndroid, isYoutubeAds, playerDefaultJumpTempo, birdieJumpCurveOffsetPerUnit, birdieNoteBlockJumpOffsetY,
          birdiePhraseBlockJumpMultiplierY, sequencerSongNameMaxLength, sequencerTrackCountUnlocked, sequencerTrackCountFreeMax,
          sequencerUnlockTracksCost, sequencerTempoMin, sequencerTempoMax, sequencerTempoBarHideTime, sequencerDefaultSongTempo,
          sequencerDefaultSongLength, noteJumpEffectHeightMultiplierMainScreen, noteJumpEffectHeightMultiplierTrackEditor,
          noteJumpEffectDuration, hubWorldRotationDuration, enableLockedHubIslandColor, enableDisabledHubIslandColor,
          hubIslandLockedAlpha, hubIslandDisabledAlpha, hubIslandColorMaskAlphaMax, hubIslandAlphaCurve, hubIslandShowDistance,
          hubIslandSphereRadius, hubIslandOffsetY, skyStarCount, colorSkyStar, worldColors, gradientWallClassic,
          gradientWallElectronic, worldMapConcertSignpostOpenDelay, mapLevelBeamActivationCurve, tutorialDelayDuration,
          performanceIntroWalkDuration, cloudForegroundContainerName, cloudContainerName, cloudLayers, cloudSpeedOffsetPercentage,
          cloudSpeedCurve, enableMapClouds, mapCameraReferenceMin, mapCameraReferenceMax, mapCameraSizeMultiplierMin,
          mapCloudStartOffsetX, mapCloudMaxDistanceX, mapCloudHorizontalOffsetMin, mapCloudHorizontalOffsetMax,
          mapCloudScalePerLayerMin, mapCloudScalePerLayerMax, mapCloudObjectScaleMultiplierMin, mapCloudSpeedMin,
          mapCloudSpeedMax, enablePuzzleForegroundClouds, puzzleForegroundCloudStartOffsetX, puzzleForegroundCloudMaxDistanceX,
          puzzleForegroundCloudMaxMarginX, puzzleForegroundCloudScaleMin, puzzleForegroundCloudScaleMax,
          isPuzzleForegroundCloudScaleByCamera, enablePuzzleBackgroundClouds, puzzleCameraReferenceMin, puzzleCameraReferenceMax,
          puzzleCameraSizeMultiplierMin, puzzleCloudStartOffsetX, puzzleCloudMaxDistanceX, puzzleCloudHorizontalOffsetMin,
          puzzleCloudHorizontalOffsetMax, puzzleCloudScalePerLayerMin, puzzleCloudScalePerLayerMax,
          puzzleCloudObjectScaleMultiplierMin, puzzleCloudSpeedMin, puzzleCloudSpeedMax, isPuzzleCloudScaleByCamera,
          isPuzzleCloudSpeedByCamera, melodyPuzzleExtraNoteOctaveOffset, puzzleNotesAppearWait, puzzleNotesAppearIntervalDefault,
          puzzleNotesAppearIntervalRhythm, maxNotesToAppearUntilGameplay, puzzleNoteAppearSoundWait, puzzleStartDelayAfterNotes,
          puzzleFloatingNotesAreaMaxY, puzzleFloatingNoteMarginScreenBorder, enablePuzzleNoteBlockFreeDrag,
          defaultGroundToNotesMarginX, intervalPuzzleIntroPlayWait, unstableChordSoloWaitDuration,
          isMelodyWrongNoteDistortedEffect, isIntervalWrongNoteDistortedEffect, enablePuzzleWrongNoteUnstableRandom,
          enablePuzzleWrongNoteUnstableAudio, enablePuzzleEndScenario, enablePuzzleEndContinueButton, cameraAutoZoomCurve,
          puzzleAutoZoomCurve, puzzleZoomIntroDuration, puzzleZoomOutDuration_SoloJumpStart_Default, pixelToWorldUnitScreenHeight,
          isEnablePuzzleTopBorder, isPuzzlePauseMenuFader, showPuzzleGrid, physicsContactOffsetDefault, physicsContactOffsetTight,
          riverGroundToNotesMarginX, riverGroundToNotesMarginY, riverSoloJumpMass, riverPuzzleSlotSizeMultiplier,
          riverPuzzleSlotSizeMultiplier_NoSlots, isRiverPuzzleDefaultSongNoteSlots, isRiverPuzzleExtremeSongNoteSlots,
          isRiverPuzzleDefaultSongSoloFreeJump, isRiverPuzzleExtremeSongSoloFreeJump, puzzleZoomRiverDuration,
          puzzleZoomRiverValue, puzzleSwipeForceRiver, isPuzzleRiverGravityEffect, sortingLayerPuzzleWater, cacheEffects,
          cacheEffectsPuzzleNotePlay, cacheBirdEffects, cacheWaterSplashEffects, cacheJokerNoteEffects,
          cacheInstrumentDrumPopKick, enablePracticeMode, enableDailyReward, enablePlayerMissions, enableHubButtonLeaderboard,
          enableTutorialMapSkip, enableMiniGameSimonSays, enableSequencerMetronome, enableSequencerNoteLength,
          enableConcertPianoAndroid, enableOldPlayerProfileScreen, enableCheats, enableCheatReset, enableCheatUnlockAll,
          enableCheatSkipPuzzle, enableCheatSkipLevel, enableCheatHeartHoldRefill, heartHoldCheatTime, forceTutorial,
          skipTutorial, debugPuzzleCommonMessage, debugPuzzleNoteAudioTest, debugVideoAds, debugSplashLoadingTimes,
          debugSceneLoadingTime, debugNotchArea, debugDeveloperMode, outputSceneUnloadDuration, outputResourceUnloadDuration,
          outputSceneLoadDuration, outputSceneFadeInDuration, outputScenePreloadDuration, outputCustomMessage, outputFramerate,
          outputSignIn, disableAutoGarbageCleaner, enableUserContinentFromIpAddress)

namespace {
// Finds where the main camera's size lies between two bounds, 0 at the smallest and 1 at the
// largest. The map and the puzzle share it and differ only in the bounds they pass.
float CameraSizeDelta(float smallest, float largest) {
    const Camera* camera = Camera::Main();
    // Without a main camera the answer is 0, the same as for a camera at the smallest size, so a
    // caller can't tell the two apart.
    return camera ? InverseLerp(smallest, largest, camera->Size()) : 0;
}

// Picks the switch that belongs to the current song's mode. Each term pairs one mode with its own
// switch, so a mode other than Default and Extreme gets false whatever the switches say, and would
// need a term of its own here.
bool BySongMode(bool inDefault, bool inExtreme) {
    // mapSongMode is Default until something sets it, so before that the Default switch answers.
    const ESongMode mode = GameController::Instance()->mapSongMode;
    return (mode == ESongMode::Default && inDefault) || (mode == ESongMode::Extreme && inExtreme);
}
}  // namespace

// androidAppId is empty by default, so the address names an app only once content has filled that
// field in.
std::string Tuner::GetStoreUrl_Android() const { return TextUtils::SetParameter(templateAndroidUrl, androidAppId); }

// Here the template is empty by default too, so content has to supply both fields.
std::string Tuner::GetStoreUrl_iOS() const { return TextUtils::SetParameter(templateIosUrl, iOSAppId); }

// Goes through the limits in table order, and the first entry that lists the country decides; a
// country listed under both 13 and 16 gets whichever comes first. Codes are compared exactly, so
// "fi" doesn't match a listed "FI".
int Tuner::GetPlayerUnderageLimit(std::string_view countryCode) const {
    // The two names bind by the order of the members in PlayerUnderageLimit, not by their names.
    for (const auto& [limit, countries] : playerUnderageLimits) {
        if (std::ranges::count(countries, countryCode) > 0) return limit;
    }
    // A country that no entry lists ends up here, as does each country while the table is empty.
    // The default is 18 unless content changes it, and ParentAgeLimit gets it in the same way for
    // userCountryCode.
    return parentAgeLimitDefault;
}

// The engine's screen supplies this, not a tuning field, so content can't set it.
float Tuner::GetScreenDPI() const { return Screen::Dpi(); }

// With the default bounds of 3.3 and 5, a camera size of 4.15 gives 0.85 / 1.7 = 0.5.
float Tuner::GetMapCameraSizeDelta() const { return CameraSizeDelta(mapCameraReferenceMin, mapCameraReferenceMax); }

// The bounds go by the screen's shape, so the same camera size can give different results. A size
// of 4.611 lies half-way between 3.36 and 5.862, but only about 0.15 of the way from 4.15 to
// 7.248.
float Tuner::GetPuzzleCameraSizeDelta() const {
    return CameraSizeDelta(puzzleCameraReferenceMin.Current(), puzzleCameraReferenceMax.Current());
}

// RiverPuzzleSlotSizeMultiplier goes by this answer too, so turning a slot switch on also changes
// the slot size for that mode.
bool Tuner::IsRiverPuzzleNoteSlots() const {
    return BySongMode(isRiverPuzzleDefaultSongNoteSlots, isRiverPuzzleExtremeSongNoteSlots);
}

// Has its own pair of switches, so free jumps can be on in a mode without note slots and the other
// way round.
bool Tuner::IsRiverPuzzleSoloFreeJump() const {
    return BySongMode(isRiverPuzzleDefaultSongSoloFreeJump, isRiverPuzzleExtremeSongSoloFreeJump);
}

// By default both slot switches are off, which gives 0.77 in either mode. With only
// isRiverPuzzleExtremeSongNoteSlots on, an Extreme song gets 0.9 and a Default one stays at 0.77.
float Tuner::RiverPuzzleSlotSizeMultiplier() const {
    return IsRiverPuzzleNoteSlots() ? riverPuzzleSlotSizeMultiplier : riverPuzzleSlotSizeMultiplier_NoSlots;
}
