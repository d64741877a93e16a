/*
 * Keeps a flag in the save for each instrument, hat and song pack the player owns, and the number
 * of the hat that is worn. The helpers below build the keys, so a getter and its setter meet at
 * the same entry. Purchases of packs, and of instruments acquired by playing, are also passed on
 * to the TrophyRoadManager, after the save is set.
 */
#include "game/core/save/ownership_save.h"

#include "game/core/save/save_manager.h"
#include "game/core/save/saved.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/trophies/trophy_road_manager.h"

namespace {
Saved Instrument(std::string_view name) { return Saved("IsInstrumentPurchased.%U", name); }
Saved Hat(EPlayerAccessoryHat hat) { return Saved("IsAccessoryHatPurchased_%U", hat); }
// Takes the number that SongDataManager gives for a pack, difficulty and mode, or the text id of
// an own song; both share one prefix.
Saved SongPack(const auto& packKey) { return Saved("SongPackPurchased.%U", packKey); }
}  // namespace

bool OwnershipSave::IsInstrumentPurchased(std::string_view instrumentName) const { return Instrument(instrumentName).Flag(); }

void OwnershipSave::SetInstrumentPurchased(std::string_view instrumentName, bool isPurchased, bool isAcquiredByPlaying) {
    Instrument(instrumentName).Set(isPurchased);
    // Taking an instrument away tells the trophy road nothing, whatever the last argument is.
    if (isPurchased && isAcquiredByPlaying) TrophyRoadManager::Instance()->SetInstrumentAcquired(std::string(instrumentName));
}

bool OwnershipSave::IsAccessoryHatPurchased(EPlayerAccessoryHat hatType) const { return Hat(hatType).Flag(); }
void OwnershipSave::SetAccessoryHatPurchased(EPlayerAccessoryHat hatType, bool isPurchased) { Hat(hatType).Set(isPurchased); }

EPlayerAccessoryHat OwnershipSave::PlayerHatType() const { return Saved("PlayerAccessoryHat").Numbered<EPlayerAccessoryHat>(); }
void OwnershipSave::SavePlayerAccessoryHat(EPlayerAccessoryHat hatType) {
    // The enumerator's number is stored, so renumbering the hats would change what existing saves
    // show.
    Saved("PlayerAccessoryHat").Set(static_cast<int>(hatType));
}

bool OwnershipSave::IsSongPackPurchased(int songPackId, ESongDifficulty difficulty, ESongMode songMode) const {
    return SongPack(SongDataManager::Instance()->GetSongPackIdByDifficulty(songPackId, difficulty, songMode)).Flag();
}

void OwnershipSave::PurchaseSongPack(int songPackId, ESongDifficulty difficulty, ESongMode songMode) {
    SongPack(SongDataManager::Instance()->GetSongPackIdByDifficulty(songPackId, difficulty, songMode)).Set(true);
    // The trophy road gets the plain pack id and the mode, not the key that was made with the
    // difficulty.
    TrophyRoadManager::Instance()->SetCustomSongOpen(songPackId, songMode);
}

bool OwnershipSave::IsMyNewSongPurchased(std::string_view songPackId) const { return SongPack(songPackId).Flag(); }
void OwnershipSave::PurchaseMyNewSong(std::string_view songPackId) { SongPack(songPackId).Set(true); }

bool OwnershipSave::IsSequencerTracksUnlocked() const { return Saved("SequencerTracksUnlocked").Flag(); }
void OwnershipSave::SetSequencerTracksUnlocked(bool enable) { Saved("SequencerTracksUnlocked").Set(enable); }
