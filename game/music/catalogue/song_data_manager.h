#pragma once

#include <set>
#include <span>

#include "engine/objects/component.h"
#include "game/music/catalogue/catalogue.h"
#include "game/music/catalogue/catalogue_sources.h"

struct SequencerSong;

// Holds the song catalogue and answers every question about song packs. Its records stay where they are for the whole run.
class SongDataManager : public SingletonComponent<SongDataManager> {
public:
    using Instruments = std::vector<std::string>;
    static constexpr int songPackCountMax = 10'000;  // the width of a band of map song ids
    static constexpr int CUSTOM_MELODY_START_ID = MelodyData::FirstMySongId;

    std::string streamingAssetFolder, streamingAssetSongData;  // where the file lies in the content
    Color colorSongDifficultyEasy, colorSongDifficultyMedium, colorSongDifficultyHard;

    // ---- Start-up, in this order
    void LoadSongPacksData();
    void LoadSongPuzzlesData();  // fits the melodies to the instruments, which are loaded by then
    bool IsLoading() const { return m_IsLoading; }
    void ValidateData();  // the packs' octave lifts; sends what they own to a record that is behind

    // ---- What is being played
    static bool IsCurrentlyPracticeMode();
    static bool IsCurrentlyMySongPack();  // a player's song, own or shared
    static bool IsCustomGameMode();       // either of these
    static bool IsCurrentlyTutorialSongPack();
    static bool IsCurrentlyTutorialSongLevel(int levelNumber);
    static bool IsCurrentlyOtherPublishedSong();
    static bool IsCurrentlyOwnSong() { return IsCurrentlyMySongPack() && !IsCurrentlyOtherPublishedSong(); }
    static ESongDifficulty GetCurrentSongDifficulty();

    // ---- Map song ids: pack, difficulty and mode in one number, under which progress is saved
    static int GetSongPackIdByDifficulty(int songPackId);  // as it is being played
    static int GetSongPackIdByDifficulty(int songPackId, ESongDifficulty songDifficulty, ESongMode songMode);
    static ESongMode GetSongPackMode(int mapSongId);
    int GetSongPackIdFromMapSongId(int myMapSongId) const;  // -1 for none
    ESongDifficulty GetSongPackDifficultyFromMapSongId(int myMapSongId) const;
    std::string GetSongPackNameFromMapSongId(int myMapSongId, bool includeExtremeMode) const;

    // ---- Puzzles and melodies. An unknown id or name gives the first melody; none only where there is none at all.
    std::vector<PuzzleData*> GetSongLevelPuzzles(int songId, int level) const;  // by puzzle number
    MelodyData* GetMelodyWithID(int myMelodyID) const;
    MelodyData* GetMelodyWithName(std::string_view myName) const;
    std::string GetMelodyName(int melodyId) const;  // empty for an unknown id
    // These three avoid what they have handed out since Clear. None where no melody has that many groups.
    MelodyData* GetMelodyWithLengthAndInstrument(int length, EMelodyType melodyType, std::string_view instrumentName);
    std::vector<Note> GetBeatDictation(int notesCount);
    std::vector<Note> RandomizeAndStoreDictation(std::vector<Note> dictationNotes);
    void Clear();
    void AddMySongMelody(MelodyData melodyData);  // in the place of one with its id
    int AddCustomMelody(MelodyData melodyData);   // gives it an id and a name

    // ---- The catalogue's packs
    const SongData* GetSongPack(int songPackId) const;
    std::vector<SongData>& GetSongPacks() { return m_Catalogue.songs; }  // hidden ones too
    std::vector<const SongData*> GetSongPacks(EWorldType worldType) const;
    int GetFirstSongPack(EWorldType worldType) const;
    int GetSongPackLevelRequirement(int songId) const;
    int GetPuzzleOctaveLift(int songPackID) const;

    // ---- Any pack, of the catalogue or else of the backend
    SongPackFacts GetSongPackFacts(int songId) const;
    static bool IsNewCustomSongPack(int songId);  // the backend has it
    std::string GetSongPackName(int songId) const { return GetSongPackFacts(songId).name; }
    EWorldType GetSongPackGenre(int songId) const { return GetSongPackFacts(songId).genre; }
    int GetSongPackTempo(int songId) const { return GetSongPackFacts(songId).tempo; }
    ESongDifficulty GetSongPackDifficulty(int songId) const { return GetSongPackFacts(songId).difficulty; }
    ESongDifficulty GetSongPackDifficultyFromVisualInfo(int songId) const;
    void ActivateSongPackScale(int songId) const;
    std::string GetSongPackScaleKeyInfo(int songId) const;
    int GetSongPackLevelCount(int songId) const;
    int GetSongPackCount(ESongDifficulty difficulty, bool isIncludeTutorial) const;  // each mode counts
    int GetSongPackCountTotal(bool isIncludeTutorial) const;

    // ---- Progress. A medal is 0 for none, and 1 to 3 for bronze to gold.
    int GetSongMedalStars(int songId, ESongDifficulty difficulty, ESongMode songMode) const;
    int GetSongMedalStars(int mapSongId) const;
    static int GetMySongMedalStarsWithId(std::string_view songId, int mapLevelCount);
    bool IsSongCompleted(int songId, ESongDifficulty difficulty, ESongMode songMode) const;
    bool IsSongMapCompleted() const;  // the level in play is the last, and has stars
    bool IsSongPurchasedNotCompleted(int songId, ESongDifficulty difficulty, ESongMode songMode) const;

    // ---- Ownership, without the tutorial and hidden packs. "Old" are the catalogue's, "new" the backend's.
    std::vector<int> GetPurchasedOldSongIDs() const;
    std::vector<int> GetPurchasedNewSongIDs() const;
    std::vector<int> GetNotPurchasedSongIDs() const;
    std::vector<int> GetNotCompletedSongIDs() const;

    // ---- Instruments, each once in the order of appearance
    Instruments GetSongInstruments(int songId) const;
    bool IsSongInstrumentsDownloaded(int songPackId) const;
    static Instruments GetNotPurchasedInstruments(const Instruments& songInstruments);  // those still to be got
    Instruments GetNotPurchasedInstruments(int songId) const { return GetNotPurchasedInstruments(GetSongInstruments(songId)); }
    static Instruments GetSongTemplateNotPurchasedInstruments(const SequencerSong& templateData);
    static Instruments GetSharedSongNotPurchasedInstruments(std::string_view songId);
    static Instruments GetCustomSongPackNotPurchasedInstruments(int songId);
    static Instruments GetSongLevelInstruments(int level, bool isDuplicateInstruments);  // of the player's song in play
    Instruments GetOldCustomSongLevelInstruments(int songId, int level, bool isDuplicateInstruments) const;

    // ---- Unlocks and "new" marks
    static int GetConcertUnlockMapLevel(int mapLevelCount);
    int GetCustomSongConcertUnlockMapLevel(int songId) const { return GetConcertUnlockMapLevel(GetSongPackLevelCount(songId)); }
    static int GetMySongConcertUnlockMapLevel();
    bool IsCustomSongConcertModeUnlocked(int songId, ESongDifficulty difficulty, ESongMode songMode) const;
    bool IsHubWorldUnlocked(EWorldType myWorldType) const;
    void ShowExclamationsOnPlayerLevelUp();
    void ShowSongCategoryExclamations() const;

private:
    Routine OnReadJsonData();
    std::string GetStreamingSongDataPath() const;
    int GetSongPuzzleOctaveLift(const SongData& songData) const;
    MelodyData* FindMelody(int melodyId) const;
    MelodyData* FirstMelody() const;
    std::vector<SongPackFacts> AllPacks() const;
    std::vector<SongPackFacts> PacksOnOffer() const;  // neither hidden nor the tutorial
    SongPackFacts PackOfMapSongId(int mapSongId, bool includeExtremeMode) const;

    Catalogue m_Catalogue;
    std::set<std::string> m_PulledMelodies;
    std::vector<std::vector<Note>> m_PulledDictations;
    int m_CurrentCustomMelodyId = CUSTOM_MELODY_START_ID;
    bool m_IsLoading = false;
};
