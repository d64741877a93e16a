/*
 * Keeps the profile's statistics as single entries in the save: playing time, plays of packs,
 * solved puzzles, notes played and favourites. The helpers below turn a scene, pack, puzzle type,
 * world or instrument into the key that getter and setter share. Most setters store the total they
 * are given, while the two Increment methods read the old count themselves. Where a method takes
 * isOnlyLocalSave, it hands it on to Saved with the value.
 */
#include "game/core/save/profile_save.h"

#include "game/core/save/saved.h"

namespace {
Saved Playtime(ESceneType scene) { return Saved("Profile_Playtime_%U", scene); }
Saved PackPlays(int songPackId) { return Saved("Profile_FavoriteSongPack_%U", songPackId); }
Saved PackPuzzles(ELevelType type) { return Saved("Profile_SongPack_%U", type); }
// Puzzles in the player's own songs have a key of their own, so they are not counted among those
// of the packs.
Saved UserSongPuzzles(ELevelType type) { return Saved("Profile_UserSong_%U", type); }
// The second argument's type picks the overload: a world leads to the SongCategory keys, a text to
// the Instrument keys. The mode is part of the stored key, so its spelling must stay the same in
// getter, setter and existing saves.
Saved Notes(std::string_view mode, EWorldType world) { return Saved("Profile_SongCategory_NotePlay_%U1_%U2", mode, world); }
Saved Notes(std::string_view mode, std::string_view instrument) {
    return Saved("Profile_Instrument_NotePlay_%U1_%U2", mode, instrument);
}
}  // namespace

float ProfileSave::GetProfileDataPlaytime(ESceneType sceneType) const { return Playtime(sceneType).Float(); }

bool ProfileSave::SetProfileDataPlaytime(bool isOnlyLocalSave, ESceneType sceneType, float playTime) {
    // Time may grow or stay but not shrink. With 120 stored, 90 is refused and nothing is written,
    // while 120 is written again and gives true.
    if (playTime < GetProfileDataPlaytime(sceneType)) return false;
    Playtime(sceneType).Set(playTime, isOnlyLocalSave);
    return true;
}

bool ProfileSave::IsFixedProfileDataSongsPlaytime() const { return Saved("Profile_Fixed_SongsPlaytime").Flag(); }
// Marks the correction as done; no method here takes the mark back.
void ProfileSave::SetFixedProfileDataSongsPlaytime() { Saved("Profile_Fixed_SongsPlaytime").Set(true); }
int ProfileSave::GetProfileDataFavoriteSongPack(int songPackId) const { return PackPlays(songPackId).Int(); }

void ProfileSave::SetProfileDataFavoriteSongPack(bool isOnlyLocalSave, int songPackId, int currentValue) {
    // Replaces the stored count without comparing, so the caller must pass the new total and not
    // the plays to be added. A lower value is stored as well, unlike with the playing time.
    PackPlays(songPackId).Set(currentValue, isOnlyLocalSave);
}

std::string ProfileSave::GetFavoriteInstrument() const { return Saved("Profile_FavoriteInstrument").Text(); }
void ProfileSave::SetFavoriteInstrument(std::string_view instrumentName) {
    Saved("Profile_FavoriteInstrument").Set(instrumentName);
}
std::string ProfileSave::GetFavoriteGenre() const { return Saved("Profile_FavoriteGenre").Text(); }
void ProfileSave::SetFavoriteGenre(std::string_view genreName) { Saved("Profile_FavoriteGenre").Set(genreName); }

int ProfileSave::GetProfileDataSongPackPuzzle(ELevelType puzzleType) const { return PackPuzzles(puzzleType).Int(); }

void ProfileSave::IncrementProfileDataSongPackPuzzle(ELevelType puzzleType) {
    // Held in 64 bits, so that adding one to the highest int does not overflow here. A count of 4
    // is read and 5 is set.
    const int64_t count = GetProfileDataSongPackPuzzle(puzzleType);
    PackPuzzles(puzzleType).Set(count + 1);
}

int ProfileSave::GetProfileDataUserSongPuzzle(ELevelType puzzleType) const { return UserSongPuzzles(puzzleType).Int(); }

void ProfileSave::IncrementProfileDataUserSongPuzzle(ELevelType puzzleType) {
    const int64_t count = GetProfileDataUserSongPuzzle(puzzleType);
    UserSongPuzzles(puzzleType).Set(count + 1);
}

int ProfileSave::GetProfileDataSongCategoryNotePlayPuzzles(EWorldType worldType) const {
    return Notes("Puzzles", worldType).Int();
}

void ProfileSave::SetProfileDataSongCategoryNotePlayPuzzles(bool isOnlyLocalSave, EWorldType worldType, int currentValue) {
    // As with the other note counts below, the value is a total that takes the place of the old
    // one.
    Notes("Puzzles", worldType).Set(currentValue, isOnlyLocalSave);
}

int ProfileSave::GetProfileDataSongCategoryNotePlayPerformance(EWorldType worldType) const {
    return Notes("Performance", worldType).Int();
}

void ProfileSave::SetProfileDataSongCategoryNotePlayPerformance(bool isOnlyLocalSave, EWorldType worldType, int currentValue) {
    Notes("Performance", worldType).Set(currentValue, isOnlyLocalSave);
}

int ProfileSave::GetProfileDataSongCategoryNotePlayComposer(EWorldType worldType) const {
    return Notes("Composer", worldType).Int();
}

void ProfileSave::SetProfileDataSongCategoryNotePlayComposer(bool isOnlyLocalSave, EWorldType worldType, int currentValue) {
    Notes("Composer", worldType).Set(currentValue, isOnlyLocalSave);
}

int ProfileSave::GetProfileDataInstrumentNotePlayPuzzles(std::string_view instrumentName) const {
    return Notes("Puzzles", instrumentName).Int();
}

void ProfileSave::SetProfileDataInstrumentNotePlayPuzzles(bool isOnlyLocalSave, std::string_view instrumentName,
                                                          int currentValue) {
    // The instrument's name goes into the key as it is given, so another spelling would begin a
    // separate count.
    Notes("Puzzles", instrumentName).Set(currentValue, isOnlyLocalSave);
}

int ProfileSave::GetProfileDataInstrumentNotePlayPerformance(std::string_view instrumentName) const {
    return Notes("Performance", instrumentName).Int();
}

void ProfileSave::SetProfileDataInstrumentNotePlayPerformance(bool isOnlyLocalSave, std::string_view instrumentName,
                                                              int currentValue) {
    Notes("Performance", instrumentName).Set(currentValue, isOnlyLocalSave);
}

int ProfileSave::GetProfileDataInstrumentNotePlayComposer(std::string_view instrumentName) const {
    return Notes("Composer", instrumentName).Int();
}

void ProfileSave::SetProfileDataInstrumentNotePlayComposer(bool isOnlyLocalSave, std::string_view instrumentName,
                                                           int currentValue) {
    Notes("Composer", instrumentName).Set(currentValue, isOnlyLocalSave);
}
