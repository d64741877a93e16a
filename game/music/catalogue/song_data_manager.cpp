/*
 * Loads the song catalogue at start-up and then answers questions about its packs, puzzles and
 * melodies. Three steps build on one another: the file is read into m_Catalogue, each dictation
 * gets its octave lift from its melody, and each listed pack gets the combined lift of its
 * dictations. The lookups return plain pointers to records that the catalogue owns. Random picks
 * are remembered until Clear, so that they repeat as little as possible, and melodies made during
 * play are appended to the same list.
 */
#include "game/music/catalogue/song_data_manager.h"

#include "engine/data/http.h"
#include "engine/data/scope_guard.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/startup/first_scene_logic.h"
#include "game/core/startup/splash_screen.h"
#include "game/core/util/text_utils.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"

COMPONENT(SongDataManager, Component, streamingAssetFolder, streamingAssetSongData, colorSongDifficultyEasy,
          colorSongDifficultyMedium, colorSongDifficultyHard)

namespace {
constexpr int MostReshuffles = 30;
constexpr int Bands = 6;  // of map song ids: three difficulties in two modes

// The start call only launches a coroutine that waits for the file, so this step also needs
// isBusy; the other two finish their work within start.
const LoadingStepRow loadPacks({.state = ELoadingState::SongPackData,
                                .start = [] { SongDataManager::Instance()->LoadSongPacksData(); },
                                .isBusy = [] { return SongDataManager::Instance()->IsLoading(); }});
const LoadingStepRow loadPuzzles({.state = ELoadingState::SongPuzzleData,
                                  .start = [] { SongDataManager::Instance()->LoadSongPuzzlesData(); }});
const LoadingStepRow validate({.state = ELoadingState::ValidateData,
                               .start = [] { SongDataManager::Instance()->ValidateData(); },
                               .order = 1});

GameController& Game() { return *GameController::Instance(); }

void ShowLoadingMessage(ESplashLoadingMessage message) {
    // The launch logic may be absent, and then the message is dropped.
    if (const auto launch = FirstSceneLogic::Instance()) launch->SetLoadingMessage(message);
}

// Note::Z passes without asking the instrument. A melody without notes passes too, as all_of is
// true for an empty range.
bool CanPlay(std::string_view instrumentName, const MelodyData& melody) {
    return std::ranges::all_of(melody.Notes(), [&](const NoteGroup& group) {
        return std::ranges::all_of(group.notes, [&](Note note) {
            return note == Note::Z || InstrumentManager::Instance()->IsSupportedNote(instrumentName, note);
        });
    });
}
}  // namespace

// ---- Start-up

void SongDataManager::LoadSongPacksData() {
    ShowLoadingMessage(ESplashLoadingMessage::OnlineSongs);
    OnReadJsonData();
}

// All of it is read at once: only its puzzles tell whether a pack is sound, and none may go after it was handed out.
Routine SongDataManager::OnReadJsonData() {
    // It lives in the coroutine's frame, so the flag stays up across the co_await until the
    // routine ends.
    const RaisedFlag loading(m_IsLoading);
    const HttpCall file = Http::Get("content:" + GetStreamingSongDataPath());
    co_await Finished(file);
    SaveManager::Instance()->SetSongDataForceUpdate(false);
    // A failed call hands Read an empty text, so the catalogue is replaced either way. That
    // destroys the earlier records, and pointers from FindMelody or GetSongLevelPuzzles must not
    // be kept across it.
    m_Catalogue = Catalogue::Read(file.Answer().IsSuccess() ? std::string_view(file.Answer().body) : "");
}

std::string SongDataManager::GetStreamingSongDataPath() const {
    return TextUtils::TablePath(streamingAssetFolder, streamingAssetSongData);
}

void SongDataManager::LoadSongPuzzlesData() {
    ShowLoadingMessage(ESplashLoadingMessage::CompleteLoading);
    for (const auto& puzzle : m_Catalogue.puzzles) {
        auto* dictation = dynamic_cast<PuzzleMelodyData*>(puzzle.get());
        // FindMelody is used rather than GetMelodyWithID because the latter falls back to the
        // first melody, whose notes would give a lift for the wrong tune. Other kinds of puzzle
        // cast to null and are passed over.
        if (const MelodyData* melody = dictation ? FindMelody(dictation->GetMelodyId()) : nullptr) dictation->Prepare(*melody);
    }
    SplashScreen::StepDebugLoadingTime("PuzzleData");
}

// Must run after LoadSongPuzzlesData, since it reads the lifts that Prepare has stored. Packs at
// NeverListedLevel keep a lift of 0.
void SongDataManager::ValidateData() {
    for (SongData& song : m_Catalogue.songs) {
        if (song.playerLevel != SongData::NeverListedLevel) song.puzzleOctaveLift = GetSongPuzzleOctaveLift(song);
    }
}

// Folds the lifts of the pack's dictations in list order: 0, 1, -1 and 2 become 0, 1, 1 and 2, so
// the pack gets 2. A pack without dictations gets 0.
int SongDataManager::GetSongPuzzleOctaveLift(const SongData& songData) const {
    int lift = 0;
    for (const auto& puzzle : m_Catalogue.puzzles) {
        const auto* dictation = dynamic_cast<const PuzzleMelodyData*>(puzzle.get());
        if (!dictation || dictation->GetSongID() != songData.songId) continue;
        lift = PuzzleMelodyData::CombineOctaveLifts(lift, dictation->GetPuzzleOctaveLift());
    }
    return lift;
}

// ---- What is being played

bool SongDataManager::IsCustomGameMode() { return Game().currentSongPackID == -1; }

// A pack id of -1 covers both practice and player-made songs; the song id, empty or not, tells
// them apart.
bool SongDataManager::IsCurrentlyPracticeMode() { return IsCustomGameMode() && Game().currentMySondID.empty(); }

bool SongDataManager::IsCurrentlyMySongPack() { return IsCustomGameMode() && !Game().currentMySondID.empty(); }

bool SongDataManager::IsCurrentlyTutorialSongPack() { return Game().currentSongPackID == SongData::TutorialSongId; }

bool SongDataManager::IsCurrentlyTutorialSongLevel(int levelNumber) {
    return IsCurrentlyTutorialSongPack() && Game().currentLevelNumber == levelNumber;
}

bool SongDataManager::IsCurrentlyOtherPublishedSong() {
    return IsCurrentlyMySongPack() && !CatalogueSources::Get().isMySongId(Game().currentMySondID);
}

// Max stands for no choice and is turned into Easy, so callers don't get Max from here.
ESongDifficulty SongDataManager::GetCurrentSongDifficulty() {
    if (IsCurrentlyMySongPack()) return ESongDifficulty::Easy;
    const ESongDifficulty chosen = IsCustomGameMode() ? CatalogueSources::Get().practiceDifficulty() : Game().mapSongDifficulty;
    return chosen == ESongDifficulty::Max ? ESongDifficulty::Easy : chosen;
}

// ---- Map song ids

int SongDataManager::GetSongPackIdByDifficulty(int songPackId) {
    return GetSongPackIdByDifficulty(songPackId, Game().mapSongDifficulty, Game().mapSongMode);
}

// Each combination has its own band of songPackCountMax ids: pack 7 on Hard in Extreme mode lands
// in band 4 + 1 = 5, at 7 + 5 * songPackCountMax. Pack ids must stay below songPackCountMax, or
// they would run into the next band.
int SongDataManager::GetSongPackIdByDifficulty(int songPackId, ESongDifficulty songDifficulty, ESongMode songMode) {
    int band = songMode == ESongMode::Extreme ? 1 : 0;
    if (songDifficulty == ESongDifficulty::Medium) band += 2;
    if (songDifficulty == ESongDifficulty::Hard) band += 4;
    return songPackId + songPackCountMax * band;
}

ESongMode SongDataManager::GetSongPackMode(int mapSongId) {
    if (mapSongId < 0 || mapSongId >= Bands * songPackCountMax) return ESongMode::Max;
    // Extreme adds 1 and the difficulties add 0, 2 or 4, so an odd band means Extreme whatever the
    // difficulty.
    return mapSongId / songPackCountMax % 2 == 0 ? ESongMode::Default : ESongMode::Extreme;
}

// The remainder gives the pack, and encoding it again with its own difficulty checks the band. For
// a Medium pack 7, band 2 matches, band 3 matches only with includeExtremeMode, and band 0
// doesn't. Without a match the default facts come back: id -1, an empty name and difficulty Max.
SongPackFacts SongDataManager::PackOfMapSongId(int mapSongId, bool includeExtremeMode) const {
    const SongPackFacts pack = GetSongPackFacts(mapSongId % songPackCountMax);
    const auto isIn = [&](ESongMode mode) { return GetSongPackIdByDifficulty(pack.songId, pack.difficulty, mode) == mapSongId; };
    return isIn(ESongMode::Default) || (includeExtremeMode && isIn(ESongMode::Extreme)) ? pack : SongPackFacts();
}

int SongDataManager::GetSongPackIdFromMapSongId(int myMapSongId) const { return PackOfMapSongId(myMapSongId, true).songId; }

ESongDifficulty SongDataManager::GetSongPackDifficultyFromMapSongId(int myMapSongId) const {
    return PackOfMapSongId(myMapSongId, true).difficulty;
}

std::string SongDataManager::GetSongPackNameFromMapSongId(int myMapSongId, bool includeExtremeMode) const {
    return PackOfMapSongId(myMapSongId, includeExtremeMode).name;
}

// ---- Puzzles and melodies

std::vector<PuzzleData*> SongDataManager::GetSongLevelPuzzles(int songId, int level) const {
    std::vector<PuzzleData*> puzzles;
    for (const auto& puzzle : m_Catalogue.puzzles) {
        if (puzzle->GetSongID() == songId && puzzle->GetLevelNumber() == level) puzzles.push_back(puzzle.get());
    }
    // The sort is stable, so puzzles with the same number keep the catalogue's order.
    std::ranges::stable_sort(puzzles, {}, &PuzzleData::GetPuzzleNumber);
    return puzzles;
}

MelodyData* SongDataManager::FindMelody(int melodyId) const {
    const auto found = std::ranges::find(m_Catalogue.melodies, melodyId, &MelodyData::MelodyId);
    return found == m_Catalogue.melodies.end() ? nullptr : found->get();
}

// Made melodies are appended at the end, so this stays the catalogue's own first one unless it had
// none.
MelodyData* SongDataManager::FirstMelody() const {
    return m_Catalogue.melodies.empty() ? nullptr : m_Catalogue.melodies[0].get();
}

// Null only if there are no melodies at all; use FindMelody where an unknown id must be noticed.
MelodyData* SongDataManager::GetMelodyWithID(int myMelodyID) const {
    MelodyData* melody = FindMelody(myMelodyID);
    return melody ? melody : FirstMelody();
}

MelodyData* SongDataManager::GetMelodyWithName(std::string_view myName) const {
    const auto found = std::ranges::find(m_Catalogue.melodies, myName, &MelodyData::melodyName);
    return found == m_Catalogue.melodies.end() ? FirstMelody() : found->get();
}

std::string SongDataManager::GetMelodyName(int melodyId) const {
    const MelodyData* melody = FindMelody(melodyId);
    return melody ? melody->melodyName : "";
}

// Picks at random among melodies with exactly this many note groups, where EMelodyType::Max admits
// both types. Null means that none has the type and length.
MelodyData* SongDataManager::GetMelodyWithLengthAndInstrument(int length, EMelodyType melodyType,
                                                              std::string_view instrumentName) {
    std::vector<MelodyData*> candidates;
    for (const auto& melody : m_Catalogue.melodies) {
        const bool isOfType = melodyType == EMelodyType::Max || melody->MelodyType() == melodyType;
        if (isOfType && std::ssize(melody->Notes()) == length) candidates.push_back(melody.get());
    }
    Random::Shuffle(candidates);
    for (MelodyData* melody : candidates) {
        // The insert both asks whether the name is new and records it. CanPlay stands before it so
        // that a melody the instrument can't play isn't marked as pulled.
        if (CanPlay(instrumentName, *melody) && m_PulledMelodies.insert(melody->melodyName).second) return melody;
    }
    // Once the playable ones are used up, a candidate is given regardless of repetition and of the
    // instrument's range.
    return candidates.empty() ? nullptr : candidates.front();
}

std::vector<Note> SongDataManager::GetBeatDictation(int notesCount) {
    std::vector<Note> notes;
    // Alternates the first two notes of the current scale: five beats take the indices 0, 1, 0, 1,
    // 0 before they are shuffled.
    for (int index = 0; index < notesCount; ++index) notes.push_back(NoteManager::Instance()->ScaleNotes().at(index % 2));
    return RandomizeAndStoreDictation(std::move(notes));
}

std::vector<Note> SongDataManager::RandomizeAndStoreDictation(std::vector<Note> dictationNotes) {
    const auto clashes = [&](const std::vector<Note>& stored) {
        // Two dictations clash if they are equal or one begins with the whole of the other: A B A
        // clashes with A B A B, but not with A B B. An empty one clashes with any.
        const auto [inStored, inNew] = std::ranges::mismatch(stored, dictationNotes);
        return inStored == stored.end() || inNew == dictationNotes.end();
    };
    Random::Shuffle(dictationNotes);
    // The limit is needed because short dictations run out of orders: A B has only two, so a third
    // request would never end. After the last round the order is taken as it is.
    for (int round = 0; round < MostReshuffles && std::ranges::any_of(m_PulledDictations, clashes); ++round) {
        Random::Shuffle(dictationNotes);
    }
    // The caller gets a copy, while the stored entry remains for later comparisons.
    return m_PulledDictations.emplace_back(std::move(dictationNotes));
}

// Forgets only what was pulled; added melodies and the counter of custom ids stay.
void SongDataManager::Clear() {
    m_PulledMelodies.clear();
    m_PulledDictations.clear();
}

void SongDataManager::AddMySongMelody(MelodyData melodyData) {
    // Assigning in place keeps ids unique and the record's address unchanged, so pointers already
    // held see the new melody. The id must therefore be set before the call.
    if (MelodyData* earlier = FindMelody(melodyData.MelodyId())) {
        *earlier = std::move(melodyData);
        return;
    }
    m_Catalogue.melodies.push_back(std::make_unique<MelodyData>(std::move(melodyData)));
}

// Gives the melody the next id and a name made from it, so id 5 becomes "CustomMelody_5" and
// counts as a melody of its own in m_PulledMelodies. The melodyId text is untouched, so calling
// Init afterwards would overwrite the id.
int SongDataManager::AddCustomMelody(MelodyData melodyData) {
    const int id = m_CurrentCustomMelodyId++;
    melodyData.SetMelodyId(id);
    melodyData.melodyName = Join("CustomMelody_", id);
    // Growth of the list moves only the unique_ptrs, so pointers to earlier melodies stay valid.
    m_Catalogue.melodies.push_back(std::make_unique<MelodyData>(std::move(melodyData)));
    return id;
}
