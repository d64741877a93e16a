// What the SongDataManager tells of packs outside of play: facts, progress, ownership and unlocks.
#include "game/core/context/area_tuners.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_song.h"
#include "game/music/theory/note_manager.h"
#include "game/types/instrument_type.h"
#include "game/ui/exclamation_manager.h"

using Instruments = SongDataManager::Instruments;

namespace {
// The search in GetFirstSongPack starts from this number, so it is the answer for a genre without
// packs, and an id above it would not be found either.
constexpr int NoFirstPack = 1000;
constexpr int Modes = 2, Bronze = 1, Gold = 3;
// A world type without a row here gets no mark from ShowSongCategoryExclamations.
constexpr std::pair<EWorldType, EExclamationType> CategoryMarks[]{
    {EWorldType::Natural, EExclamationType::Library_Songs_Category_Universal},
    {EWorldType::Pop, EExclamationType::Library_Songs_Category_Pop},
    {EWorldType::Classic, EExclamationType::Library_Songs_Category_Classical},
    {EWorldType::Rock, EExclamationType::Library_Songs_Category_Rock},
    {EWorldType::Electronic, EExclamationType::Library_Songs_Category_Electronica}};

SaveManager& Save() { return *SaveManager::Instance(); }
const CatalogueSources& Sources() { return CatalogueSources::Get(); }

// A catalogue song is hidden through its level requirement alone, so changing playerLevel can also
// list or hide it.
bool IsListed(const SongData& song) { return song.playerLevel != SongData::NeverListedLevel; }

// A catalogue song has one scale for playing and for display, so both scale fields get the same
// value. isFromBackend is left at its default, and that is how the other methods tell these packs
// from the backend's.
SongPackFacts FactsOf(const SongData& song) {
    return {.songId = song.songId,
            .name = song.songName,
            .artist = song.artist,
            .genre = song.WorldType(),
            .tempo = song.tempo,
            .difficulty = song.GetDifficulty(),
            .scaleType = song.ScaleType(),
            .songInfoScaleType = song.ScaleType(),
            .scaleKey = song.ScaleKey(),
            .levelCount = song.SongLevelCount()};
}

// An id that the backend does not have gives default-made facts and no error, so callers tell a
// real pack by isFromBackend.
SongPackFacts BackendPack(int songId) {
    // Kept in a local because found points into it until the facts are copied out.
    const std::vector<SongPackFacts> packs = Sources().backendPacks();
    const auto found = std::ranges::find(packs, songId, &SongPackFacts::songId);
    return found == packs.end() ? SongPackFacts() : *found;
}

// Either mode is enough, but only at the pack's own difficulty.
bool IsOwned(const SongPackFacts& pack) {
    return Save().IsSongPackPurchased(pack.songId, pack.difficulty, ESongMode::Default) ||
           Save().IsSongPackPurchased(pack.songId, pack.difficulty, ESongMode::Extreme);
}

// The ids keep the order of the packs, and an id that two packs share comes out twice.
std::vector<int> IdsWhere(const std::vector<SongPackFacts>& packs, const auto& holds) {
    std::vector<int> ids;
    for (const SongPackFacts& pack : packs) {
        if (holds(pack)) ids.push_back(pack.songId);
    }
    return ids;
}

// The stars of the weakest level.
int Medal(int levelCount, const auto& starsOf) {
    // Stars outside 0 to 3 are passed over, so they neither lower the medal nor count as a level
    // without stars. Levels with 3, 1 and 2 stars give 1; with 3, 0 and 2 they give 0. If no level
    // counts, as with a levelCount of 0, fewest stays empty and the result is bronze.
    std::optional<int> fewest;
    for (int level = 1; level <= levelCount; ++level) {
        const int stars = starsOf(level);
        if (stars >= 0 && stars <= Gold) fewest = std::min(stars, fewest.value_or(Gold));
    }
    return fewest.value_or(Bronze);
}

// Searches the result itself instead of using a set, since a set would lose the order of
// appearance: piano, drum, piano gives piano, drum.
Instruments EachOnce(const Instruments& instruments) {
    Instruments distinct;
    for (const std::string& name : instruments) {
        if (std::ranges::count(distinct, name) == 0) distinct.push_back(name);
    }
    return distinct;
}
}  // namespace

// ---- The catalogue's packs

const SongData* SongDataManager::GetSongPack(int songPackId) const {
    // The pointer leads into the vector itself, so it holds only as long as m_Catalogue.songs is
    // not resized or reordered.
    const auto found = std::ranges::find(m_Catalogue.songs, songPackId, &SongData::songId);
    return found == m_Catalogue.songs.end() ? nullptr : &*found;
}

std::vector<const SongData*> SongDataManager::GetSongPacks(EWorldType worldType) const {
    // The tutorial leads the Natural list whatever its own genre is, and even if it is hidden.
    const SongData* tutorial = worldType == EWorldType::Natural ? GetSongPack(SongData::TutorialSongId) : nullptr;
    std::vector<const SongData*> packs;
    if (tutorial) packs.push_back(tutorial);
    for (const SongData& song : m_Catalogue.songs) {
        // Compared by address, so that the tutorial put in front is not added a second time.
        if (song.WorldType() == worldType && IsListed(song) && &song != tutorial) packs.push_back(&song);
    }
    return packs;
}

int SongDataManager::GetFirstSongPack(EWorldType worldType) const {
    int first = NoFirstPack;
    for (const SongData* song : GetSongPacks(worldType)) first = std::min(first, song->songId);
    return first;
}

int SongDataManager::GetSongPackLevelRequirement(int songId) const {
    // Backend packs are not found here, so they and unknown ids ask for level 1 only.
    const SongData* song = GetSongPack(songId);
    return song ? song->playerLevel : 1;
}

int SongDataManager::GetPuzzleOctaveLift(int songPackID) const {
    const SongData* song = GetSongPack(songPackID);
    return song ? song->puzzleOctaveLift : 0;
}

// ---- Any pack

std::vector<SongPackFacts> SongDataManager::AllPacks() const {
    // Catalogue packs come first and the backend's after them, an order that the lists of ids
    // built from this keep.
    std::vector<SongPackFacts> packs;
    std::ranges::transform(m_Catalogue.songs, std::back_inserter(packs), FactsOf);
    std::ranges::move(Sources().backendPacks(), std::back_inserter(packs));
    return packs;
}

std::vector<SongPackFacts> SongDataManager::PacksOnOffer() const {
    std::vector<SongPackFacts> packs = AllPacks();
    // Only catalogue packs can be dropped; a backend pack stays whatever its id. Testing
    // isFromBackend first also guards the dereference, because GetSongPack finds every id that
    // came from the catalogue but may give null for a backend one.
    std::erase_if(packs, [this](const SongPackFacts& pack) {
        return !pack.isFromBackend && (pack.songId == SongData::TutorialSongId || !IsListed(*GetSongPack(pack.songId)));
    });
    return packs;
}

// The catalogue is asked first, so it wins if the backend uses the same id.
SongPackFacts SongDataManager::GetSongPackFacts(int songId) const {
    const SongData* song = GetSongPack(songId);
    return song ? FactsOf(*song) : BackendPack(songId);
}

// Rests on isFromBackend being false in default-made facts, which is what BackendPack gives for an
// id it cannot find.
bool SongDataManager::IsNewCustomSongPack(int songId) { return BackendPack(songId).isFromBackend; }

ESongDifficulty SongDataManager::GetSongPackDifficultyFromVisualInfo(int songId) const {
    const SongData* song = GetSongPack(songId);
    // For a pack outside the catalogue this asks a source of its own, not the facts that
    // GetSongPackDifficulty reads.
    return song ? song->GetDifficulty() : Sources().backendPackDifficulty(songId);
}

void SongDataManager::ActivateSongPackScale(int songId) const {
    const SongPackFacts pack = GetSongPackFacts(songId);
    // MaxCount stands for no scale, and the one now in force then stays.
    if (pack.scaleType == ScaleType::MaxCount) return;
    NoteManager::Instance()->SetCurrentScaleKey(pack.scaleType, pack.scaleKey);
    if (pack.isFromBackend) NoteManager::Instance()->SetCurrentSongInfoScaleType(pack.songInfoScaleType);
}

std::string SongDataManager::GetSongPackScaleKeyInfo(int songId) const {
    const SongPackFacts pack = GetSongPackFacts(songId);
    // The text follows songInfoScaleType, which for a backend pack may differ from the scaleType
    // that ActivateSongPackScale sets for playing.
    if (pack.songInfoScaleType == ScaleType::MaxCount) return "";
    return Join(NoteManager::Instance()->GetScaleTypeText(pack.songInfoScaleType), " ",
                NoteManager::GetScaleKeyText(pack.scaleKey));
}

int SongDataManager::GetSongPackLevelCount(int songId) const {
    const SongPackFacts pack = GetSongPackFacts(songId);
    const GameController& game = *GameController::Instance();
    // While a backend pack is on the map or in a puzzle, the count held by the GameController
    // replaces the one in its facts. Medals, completion and the concert unlock all get their count
    // here, so they follow it too.
    const bool isInPlay = songId == game.currentSongPackID && (SceneLauncher::IsMap() || SceneLauncher::IsPuzzle());
    return pack.isFromBackend && isInPlay ? game.currentMySongLevelCount : pack.levelCount;
}

int SongDataManager::GetSongPackCount(ESongDifficulty difficulty, bool isIncludeTutorial) const {
    const SongData* tutorial = isIncludeTutorial ? GetSongPack(SongData::TutorialSongId) : nullptr;
    // PacksOnOffer has already left out the tutorial, which is why it is added separately below.
    const int packs = static_cast<int>(std::ranges::count(PacksOnOffer(), difficulty, &SongPackFacts::difficulty));
    // Each pack counts once for Default and once for Extreme, the tutorial just once: 10 packs of
    // this difficulty and a listed tutorial make 21.
    return Modes * packs + (tutorial && IsListed(*tutorial) ? 1 : 0);
}

int SongDataManager::GetSongPackCountTotal(bool isIncludeTutorial) const {
    using enum ESongDifficulty;
    int count = 0;
    // A pack whose difficulty is none of these three is not part of the total.
    for (const ESongDifficulty difficulty : {Easy, Medium, Hard}) count += GetSongPackCount(difficulty, isIncludeTutorial);
    return count;
}

// ---- Progress

int SongDataManager::GetSongMedalStars(int songId, ESongDifficulty difficulty, ESongMode songMode) const {
    // Has to come before Medal, which would give bronze to a pack that is not owned if none of its
    // levels counted.
    if (!Save().IsSongPackPurchased(songId, difficulty, songMode)) return 0;
    return Medal(GetSongPackLevelCount(songId),
                 [&](int level) { return Save().GetLevelStars(songId, level, difficulty, songMode); });
}

int SongDataManager::GetSongMedalStars(int mapSongId) const {
    // Pack and difficulty come from looking up the id, while the mode is read from the number
    // itself.
    const SongPackFacts pack = PackOfMapSongId(mapSongId, true);
    return GetSongMedalStars(pack.songId, pack.difficulty, GetSongPackMode(mapSongId));
}

// Ownership is not asked here, and the caller supplies the level count; with 0 levels the answer
// is bronze.
int SongDataManager::GetMySongMedalStarsWithId(std::string_view songId, int mapLevelCount) {
    return Medal(mapLevelCount, [&](int level) { return Save().GetMyNewSongLevelStars(songId, level); });
}

bool SongDataManager::IsSongCompleted(int songId, ESongDifficulty difficulty, ESongMode songMode) const {
    // Looks at the last level alone, so earlier levels without stars do not matter.
    return Save().GetLevelStars(songId, GetSongPackLevelCount(songId), difficulty, songMode) > 0;
}

bool SongDataManager::IsSongMapCompleted() const {
    const GameController& game = *GameController::Instance();
    return game.currentLevelNumber == GetSongPackLevelCount(game.currentSongPackID) &&
           IsSongCompleted(game.currentSongPackID, game.mapSongDifficulty, game.mapSongMode);
}

// Goes by the medal and so by every level, unlike IsSongCompleted. With 3, 0 and 2 stars the medal
// is 0, so an owned song is listed as not completed here although IsSongCompleted is true for it.
bool SongDataManager::IsSongPurchasedNotCompleted(int songId, ESongDifficulty difficulty, ESongMode songMode) const {
    return Save().IsSongPackPurchased(songId, difficulty, songMode) && GetSongMedalStars(songId, difficulty, songMode) == 0;
}

// ---- Ownership

std::vector<int> SongDataManager::GetPurchasedOldSongIDs() const {
    return IdsWhere(PacksOnOffer(), [](const SongPackFacts& pack) { return !pack.isFromBackend && IsOwned(pack); });
}

// Reads the backend's packs directly, since PacksOnOffer takes none of them away.
std::vector<int> SongDataManager::GetPurchasedNewSongIDs() const { return IdsWhere(Sources().backendPacks(), IsOwned); }

std::vector<int> SongDataManager::GetNotPurchasedSongIDs() const { return IdsWhere(PacksOnOffer(), std::not_fn(IsOwned)); }

std::vector<int> SongDataManager::GetNotCompletedSongIDs() const {
    return IdsWhere(PacksOnOffer(), [this](const SongPackFacts& pack) {
        // Only the Default mode is looked at; a song owned in Extreme alone does not appear.
        return IsSongPurchasedNotCompleted(pack.songId, pack.difficulty, ESongMode::Default);
    });
}

// ---- Instruments

Instruments SongDataManager::GetSongInstruments(int songId) const {
    const SongData* song = GetSongPack(songId);
    Instruments instruments;
    // A pack outside the catalogue has no SongData, so the loop does not run and the list is
    // empty. Repeats are let through for each level because EachOnce removes them across the whole
    // song at the end.
    for (int level = 1; song && level <= song->SongLevelCount(); ++level) {
        std::ranges::move(GetOldCustomSongLevelInstruments(songId, level, true), std::back_inserter(instruments));
    }
    return EachOnce(instruments);
}

bool SongDataManager::IsSongInstrumentsDownloaded(int songPackId) const {
    // all_of is true for an empty list, so a song without instruments, or an id outside the
    // catalogue, counts as downloaded.
    return std::ranges::all_of(GetSongInstruments(songPackId),
                               [](const std::string& name) { return InstrumentManager::Instance()->IsAvailable(name); });
}

Instruments SongDataManager::GetNotPurchasedInstruments(const Instruments& songInstruments) {
    Instruments missing = EachOnce(songInstruments);
    // Besides those already bought, the upright piano, the pop drums and gift instruments are
    // taken out, as the player need not get them. The overloads for templates, shared songs and
    // backend packs all end here, so a new exception belongs in this condition.
    std::erase_if(missing, [](const std::string& name) {
        const EInstrumentType type = InstrumentManager::GetInstrumentType(name);
        return Save().IsInstrumentPurchased(name) || type == EInstrumentType::Piano_Upright ||
               type == EInstrumentType::Drum_Pop || Sources().isGiftInstrument(name);
    });
    return missing;
}

Instruments SongDataManager::GetSongTemplateNotPurchasedInstruments(const SequencerSong& templateData) {
    return GetNotPurchasedInstruments(templateData.InstrumentNames());
}

Instruments SongDataManager::GetSharedSongNotPurchasedInstruments(std::string_view songId) {
    return GetNotPurchasedInstruments(Sources().sharedSongInstruments(songId));
}

Instruments SongDataManager::GetCustomSongPackNotPurchasedInstruments(int songId) {
    return GetNotPurchasedInstruments(Sources().backendPackInstruments(songId));
}

Instruments SongDataManager::GetSongLevelInstruments(int level, bool isDuplicateInstruments) {
    const Instruments instruments = Sources().mySongLevelInstruments(level);
    return isDuplicateInstruments ? instruments : EachOnce(instruments);
}

Instruments SongDataManager::GetOldCustomSongLevelInstruments(int songId, int level, bool isDuplicateInstruments) const {
    Instruments instruments;
    // One entry for each puzzle in the order of GetSongLevelPuzzles, so with duplicates kept an
    // entry's place matches its puzzle's.
    std::ranges::transform(GetSongLevelPuzzles(songId, level), std::back_inserter(instruments), &PuzzleData::instrument);
    return isDuplicateInstruments ? instruments : EachOnce(instruments);
}

// ---- Unlocks and "new" marks

int SongDataManager::GetConcertUnlockMapLevel(int mapLevelCount) {
    // Half the levels, rounded up, but no more than the tuner's maximum: 7 levels and 8 levels
    // both give 4, and a maximum of 3 would bring either down to 3.
    return std::min((mapLevelCount + 1) / 2, TunerMap::Instance()->signpostConcertUnlockLevelMax);
}

int SongDataManager::GetMySongConcertUnlockMapLevel() { return GetConcertUnlockMapLevel(Sources().mySongLevelCount()); }

bool SongDataManager::IsCustomSongConcertModeUnlocked(int songId, ESongDifficulty difficulty, ESongMode songMode) const {
    // Searches down from the last level, so gaps do not matter: with stars on levels 1 and 5 only,
    // highest is 5. It ends at 0 if no level has stars.
    int highest = GetSongPackLevelCount(songId);
    while (highest > 0 && Save().GetLevelStars(songId, highest, difficulty, songMode) <= 0) --highest;
    return highest >= GetCustomSongConcertUnlockMapLevel(songId);
}

// Also where a message or a hat has led into one of its songs before the time: what was begun stays in reach.
bool SongDataManager::IsHubWorldUnlocked(EWorldType myWorldType) const {
    // Goes through the whole catalogue, including the tutorial, whereas isBegun below sees only
    // the packs on offer but also the backend's.
    const auto isOpen = [&](const SongData& song) {
        return song.WorldType() == myWorldType && song.playerLevel <= Save().PlayerLevel();
    };
    const auto isBegun = [&](const SongPackFacts& pack) { return pack.genre == myWorldType && IsOwned(pack); };
    return std::ranges::any_of(m_Catalogue.songs, isOpen) || std::ranges::any_of(PacksOnOffer(), isBegun);
}

void SongDataManager::ShowExclamationsOnPlayerLevelUp() {
    for (SongData& song : m_Catalogue.songs) {
        // Equal, not at most, so songs opened at earlier levels are not marked anew. It also means
        // that a level passed over without a call leaves its songs unmarked.
        if (song.playerLevel != Save().PlayerLevel()) continue;
        // The mark is stored in the save as well as in the record, because
        // ShowSongCategoryExclamations reads only the record.
        Save().SetSongUnlockedExclamation(song.songId, true);
        song.isShowExclamation = true;
    }
    ShowSongCategoryExclamations();
}

void SongDataManager::ShowSongCategoryExclamations() const {
    for (const auto& category : CategoryMarks) {
        const auto isMarked = [&](const SongData& song) { return song.WorldType() == category.first && song.isShowExclamation; };
        // One marked song is enough, and several in the same genre still add a single category
        // mark.
        if (std::ranges::any_of(m_Catalogue.songs, isMarked))
            ExclamationManager::Instance()->AddExclamation(category.second, {}, true);
    }
}
