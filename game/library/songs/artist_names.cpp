// The names under which the player's songs appear.

#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/library/songs/user_song_manager.h"

std::string UserSongManager::GetPlayerDefaultName() const {
    return Tuner::Instance()->playerUserNameDefault + Tuner::Instance()->underageUsernamePrefix;
}

// The social name goes first. A saved name that equals the bare default counts as none and gives
// an empty text, by which FindPlayerArtistName knows to use the default with its ending.
std::string UserSongManager::GetPlayerArtistName() const {
    const SaveManager& save = *SaveManager::Instance();
    if (!save.GetPlayerSocialName().empty()) return save.GetPlayerSocialName();
    return save.GetPlayerName() == Tuner::Instance()->playerUserNameDefault ? "" : save.GetPlayerName();
}

std::string UserSongManager::FindPlayerArtistName() const {
    const std::string name = GetPlayerArtistName();
    return name.empty() ? GetPlayerDefaultName() : name;
}
