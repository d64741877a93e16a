/*
 * Runs the life of the save: start, reload, reset and flush. Initialize first makes its own
 * changes to the store, then LoadData takes over what is held in memory; ReloadPlayerData repeats
 * both and has the player and song data validated on the result. Other subsystems' keys go
 * straight to the store, and each late frame gives it the chance to begin a disk write that is
 * due.
 */
#include "game/core/save/save_manager.h"

#include "engine/data/preferences.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_keys.h"
#include "game/core/save/save_store.h"
#include "game/core/save/waiting_saves.h"
#include "game/core/startup/loading_step.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/player_data_manager.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/ui/exclamation_manager.h"

COMPONENT(SaveManager, Component)

namespace {
const LoadingStepRow takeUpPupilsSave({.state = ELoadingState::ApplyServerData, .start = [] {
                                           SaveManager& save = *SaveManager::Instance();
                                           if (save.IsMultiAccountEnabled()) save.ReloadPlayerData();
                                       }});
}

void SaveManager::OnCreate() {
    if (!IsMultiAccountEnabled()) return WaitingSaves::BringBackDevicesOwn();
    Tuner::Instance()->enableGameServices = false;
}

void SaveManager::OnLateFrame() { SaveStore::FlushIfDue(); }

void SaveManager::Initialize() {
    // The exchange clears the request, so that a later Initialize doesn't start the tutorial anew.
    if (std::exchange(Tuner::Instance()->forceTutorial, false)) SetTutorialFirstTime(true);
    UnlockTheFirstLevel();
    LoadData();
}

void SaveManager::ReloadPlayerData() {
    Initialize();
    PlayerDataManager::Instance()->ValidatePlayerLevel();
    SongDataManager::Instance()->ValidateData();
}

void SaveManager::ResetPlayerProgress() {
    ResetCurrentSongPack();
    // The unsent marks and PreviousServerUserId go too, so what SaveStore::Write stores after this
    // counts as a guest's and gets no mark.
    Preferences::DeleteAll();
    SaveTutorial_FTUE(EFirstTimeUserExperience::FirstSong);
    UnlockTheFirstLevel();
    LoadData();
    FlushData();
}

// Only what can differ from the store is held in a field; all else is read from it when asked for.
void SaveManager::LoadData() {
    LoadTutorial_FTUE();
    LoadTimers();
    if (const auto marks = ExclamationManager::Instance()) marks->Renew();
    FTUE_Tutorial_Manager::Instance()->Init();
}

void SaveManager::LoadTimers() {
    LoadHeartTimer();
    LoadPlayerLogInDate();
}

void SaveManager::SaveData(std::string_view key, std::string_view value, bool isOnlyLocalSave) {
    // Even an only local save is marked for the backend where the save has an account; it just
    // waits longer. No row of the key table is consulted here, so its rules don't hold for this
    // path.
    SaveStore::Write(key, value, isOnlyLocalSave ? SaveStore::EMirror::Later : SaveStore::EMirror::Now);
}

std::string SaveManager::FetchData(std::string_view key, std::string_view defaultValue) const {
    return Preferences::GetString(key, defaultValue);
}

bool SaveManager::HasLocalKey(std::string_view key) const { return Preferences::Has(key); }

bool SaveManager::FlushData() {
    if (const auto server = ServerManager::Instance()) server->SendSaveWrites();
    // The answer is the disk's alone: it doesn't tell whether the backend took anything.
    return SaveStore::Flush();
}
