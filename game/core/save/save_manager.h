#pragma once

#include "engine/objects/component.h"
#include "game/core/save/account_save.h"
#include "game/core/save/classroom_save.h"
#include "game/core/save/document_save.h"
#include "game/core/save/ownership_save.h"
#include "game/core/save/profile_save.h"
#include "game/core/save/progress_save.h"
#include "game/core/save/reward_save.h"
#include "game/core/save/settings_save.h"
#include "game/core/save/tutorial_save.h"
#include "game/core/save/wallet_save.h"

// All that the game remembers of a player; each topic has its operations in a header of its own. README.md tells when a
// value reaches the disk and the backend.
class SaveManager : public SingletonComponent<SaveManager>,
                    public WalletSave,
                    public RewardSave,
                    public OwnershipSave,
                    public ProgressSave,
                    public TutorialSave,
                    public SettingsSave,
                    public ProfileSave,
                    public AccountSave,
                    public ClassroomSave,
                    public DocumentSave {
public:
    void Initialize();  // at start-up, and again whenever the store was filled from outside
    void ReloadPlayerData();
    void LoadTimers();           // the part of it that a game in use takes over where another device has changed the save
    void ResetPlayerProgress();  // empties the save: a developers' tool

    // ---- Keys that other subsystems own
    void SaveData(std::string_view key, std::string_view value, bool isOnlyLocalSave = false);
    std::string FetchData(std::string_view key, std::string_view defaultValue = "") const;
    bool HasLocalKey(std::string_view key) const;
    bool FlushData();  // to the disk and the backend now; false where the disk refused

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void LoadData();
};
