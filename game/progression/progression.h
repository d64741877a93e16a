/*
 * Gives other code the types through which it reaches milestones, missions, daily rewards and the
 * profile. Many of the virtual methods have empty bodies, so a call does nothing unless a derived
 * class overrides it. The pop-ups' show and open methods raise isOpen, and ForceClose lowers it.
 * Public flags such as isLoading are read by the getter beside them; no method here sets them. The
 * readiness checks answer true at once.
 */
#pragma once

#include <string>
#include <vector>
#include "engine/data/content.h"
#include "game/core/stand_in.h"
#include "game/core/util/time_manager.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

// ---- Milestones

class TrophyRoadScreen : public PopUpStandIn<TrophyRoadScreen> {
public:
    virtual void Show() { isOpen = true; }
};

class TrophyRoadManager : public ResidentStandIn<TrophyRoadManager> {
public:
    virtual void SetPlayerLevelUp(int /*level*/) {}
    virtual void SetGemsAcquired(int /*gems*/) {}
    virtual void SetInstrumentAcquired(const std::string& /*instrument*/) {}
    virtual void SetCustomSongOpen(int /*songId*/, ESongMode) {}
    virtual void Init() {}
    virtual void CheckPublishedSongs() {}
    virtual void SetPublishedSong(const std::string& /*songName*/) {}
    // Constant and not virtual, so a caller that waits for it goes on at once, whether or not Init
    // was called.
    bool IsInitialized() const { return true; }
    virtual void SetCustomSongCompleted(int /*songId*/, ESongMode) {}
};

// ---- Missions

struct PlayerMissionScaleKeyData {
    int th = 0, st = 0, sk = 0;  // theme, scale type and key
    int ce = 0, cm = 0, ch = 0;  // runs completed at each difficulty
    ESongDifficulty difficulty = ESongDifficulty::Easy;

    // Returns the field as it was stored. The counts ce, cm and ch are not consulted, so a change
    // to them alone leaves the difficulty as it was.
    ESongDifficulty GetCurrentMissionDifficulty() const { return difficulty; }  // Max once it is mastered
};

class PlayerMissionManager : public ResidentStandIn<PlayerMissionManager> {
public:
    bool isPlayerMissionRun = false;  // the player comes back from one
    virtual void Init() {}
    bool IsReady() const { return true; }
    std::vector<PlayerMissionScaleKeyData> listMissionScaleKeyIncreased;

    virtual void AddCurrentCustomSongPackLevel() {}
    virtual void AddCurrentPracticeRun() {}
};

class EffectMyMissionProgress : public StandIn<EffectMyMissionProgress> {
public:
    bool isActive = false;

    // Show does not touch the flag, so this tells what was last written to isActive and not
    // whether Show was called.
    bool IsActive() const { return isActive; }
    virtual void Show(const PlayerMissionScaleKeyData&) {}
};

// ---- Daily rewards

class LogInDateManager : public ResidentStandIn<LogInDateManager> {
public:
    bool isNextDayLogIn = false;

    bool IsNextDayLogIn() const { return isNextDayLogIn; }
    // Asks the TimeManager anew at each call. Two calls may fall on either side of midnight, so
    // keep one value where dates are compared.
    DateTime GetCurrentDateTime() const { return TimeManager::Instance()->MyDateTime(); }
    virtual void Initialize() {}
};

class DailyRewardsManager : public ResidentStandIn<DailyRewardsManager> {
public:
    bool isLoading = false;

    bool IsLoading() const { return isLoading; }
};

class DailyRewardsPopUp : public PopUpStandIn<DailyRewardsPopUp> {
public:
    bool isGiveWeeklyChallengeReward = false;

    virtual void Open() { isOpen = true; }
};

class DailyRewardTimer : public StandIn<DailyRewardTimer> {
public:
    virtual void Activate() {}
};

class HubDailyRewards : public StandIn<HubDailyRewards> {
public:
    virtual void OnOpenPopUp() {}
    virtual void OnClosePopUp() {}
};

// ---- Profile

class ProfileManager : public ResidentStandIn<ProfileManager> {
public:
    virtual void IncrementSongPackPuzzle(ELevelType) {}
    virtual void IncrementUserSongPuzzle(ELevelType) {}
    virtual void IncrementSongCategoryNotePlayPuzzles(EWorldType, int /*notes*/) {}
    virtual void IncrementSongCategoryNotePlayComposer(EWorldType, int /*notes*/) {}
    virtual void IncrementSongCategoryNotePlayPerformance(EWorldType, int /*notes*/) {}
    virtual void UpdatePlayerProfileScreenData() {}
    virtual void OnPausedAction() {}  // saves what has changed, on the device only
    virtual void Init() {}
    virtual void IncrementSongPack(int /*songId*/) {}
    // The key ends in the name of the enum value, so renaming a value of EWorldType also changes
    // which text is looked up. It is static and needs no instance.
    static std::string GetWorldTypeName(EWorldType world) {
        return Content::Text(Join("world/HubWorldBanner/bannerData/", Enum::Name(world)));
    }
};

class PlayerProfilePopUp : public PopUpStandIn<PlayerProfilePopUp> {
public:
    virtual void ShowPopUp() { isOpen = true; }
    virtual void RefreshContentOnSceneLoad() {}
    virtual void OnInternetReconnect() {}
    virtual void ForceOpen() { isOpen = true; }  // without its report
    virtual void ForceClose() { isOpen = false; }
};

class ProfilePopUpOld : public PopUpStandIn<ProfilePopUpOld> {
public:
    virtual void ShowPopUp() { isOpen = true; }
    // Opens in the same way as ShowPopUp; the page to return to is not passed on.
    virtual void BackToMyMissions() { isOpen = true; }
    virtual void RefreshContentOnSceneLoad() {}
    virtual void OnInternetReconnect() {}
    virtual void ForceOpen() { isOpen = true; }  // without its report
    virtual void ForceClose() { isOpen = false; }
};
