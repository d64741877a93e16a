#pragma once

#include <string_view>

#include "game/types/economy_types.h"
#include "game/types/music_types.h"

// The part of the SaveManager that keeps what the player owns.
class OwnershipSave {
public:
    bool IsInstrumentPurchased(std::string_view instrumentName) const;
    // One that is acquired by playing counts on the trophy road.
    void SetInstrumentPurchased(std::string_view instrumentName, bool isPurchased, bool isAcquiredByPlaying = false);

    bool IsAccessoryHatPurchased(EPlayerAccessoryHat hatType) const;
    void SetAccessoryHatPurchased(EPlayerAccessoryHat hatType, bool isPurchased);
    EPlayerAccessoryHat PlayerHatType() const;  // the one that is worn
    void SavePlayerAccessoryHat(EPlayerAccessoryHat hatType);

    bool IsSongPackPurchased(int songPackId, ESongDifficulty difficulty, ESongMode songMode) const;
    void PurchaseSongPack(int songPackId, ESongDifficulty difficulty, ESongMode songMode);  // tells the trophy road
    bool IsMyNewSongPurchased(std::string_view songPackId) const;
    void PurchaseMyNewSong(std::string_view songPackId);

    bool IsSequencerTracksUnlocked() const;
    void SetSequencerTracksUnlocked(bool enable);
};
