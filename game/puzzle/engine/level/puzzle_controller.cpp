// Preparing a level. Building its puzzles is in puzzle_building.cpp, what follows a solution in puzzle_cleared.cpp.

#include "game/puzzle/engine/level/puzzle_controller.h"

#include "engine/time/random.h"
#include "game/core/context/game_controller.h"
#include "game/core/util/number_utils.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/practice/runs/practice_mode_analyze_manager.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/puzzle/engine/level/decoy_melodies.h"
#include "game/puzzle/engine/level/level_close.h"
#include "game/puzzle/engine/level/level_save.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"

COMPONENT(PuzzleController, Component)

using PuzzleDataUtils::GetLevelType;

namespace {
constexpr int LongestStreak = 2;
constexpr int TooFewForPillars = 3;  // free blocks: a pillar has more heights to guess among

// Of the levels with a single puzzle that could stand on pillars: how many in a row went the same way.
struct Streak {
    bool hadPillars = false;
    int length = 0;
};
// Kept outside the controller, since a streak runs over several levels.
PerRun<Streak> singleCandidates;

GameController& Game() { return *GameController::Instance(); }

// Decides for a level with one candidate, and lets the same outcome come at most twice in a row.
// After two levels with pillars the streak is {true, 2}: the draw is skipped, this level gets
// none, and the streak becomes {false, 1}.
int DrawSinglePillarCount() {
    Streak& streak = *singleCandidates;
    const bool hasPillars = streak.length == LongestStreak ? !streak.hadPillars : Random::Int(0, 2) == 1;
    // The new values are worked out from the old streak before it is overwritten. An outcome that
    // differs from the last one starts again at 1.
    streak = {hasPillars, hasPillars == streak.hadPillars ? streak.length + 1 : 1};
    return hasPillars ? 1 : 0;
}

int DrawPillarCount(int candidates) {
    if (candidates == 1) return DrawSinglePillarCount();
    if (candidates == 3) return Random::Int(1, 3);
    const bool isPractice = SongDataManager::IsCurrentlyPracticeMode();
    const ESongDifficulty difficulty = isPractice ? SongDataManager::GetCurrentSongDifficulty() : Game().mapSongDifficulty;
    const float share = TunerPuzzles::Instance()->GetPillarPuzzleProbability(difficulty, isPractice);
    // The caller takes this many from the front of its candidates, so the count must not exceed
    // their number.
    return std::min(NumberUtils::GetPercentageAmount(candidates, share), candidates);
}

// The melodies with which a puzzle accompanies the later ones; none where it doesn't.
std::vector<int> AccompanimentOf(const PuzzleData& record) {
    if (!record.IsBackgroundTrack()) return {};
    std::vector<int> ids;
    if (const auto* compose = dynamic_cast<const PuzzleComposeData*>(&record)) {
        ids = PuzzleDataUtils::GetComposePuzzleSolutionMelodyID(*compose);
    } else if (const auto* melody = dynamic_cast<const PuzzleMelodyData*>(&record)) {
        // A melody puzzle accompanies with its whole melody, and only if its own length is 0 and
        // its id is at least 1. Otherwise the list stays empty and the caller drops the track.
        if (melody->GetMelodyLength() == 0 && melody->GetMelodyId() >= 1) ids = {melody->GetMelodyId()};
    } else if (GetLevelType(record) == ELevelType::RiverMelody) {
        ids = {static_cast<const PuzzleRhythmData&>(record).GetMelodyId()};
    }
    // Melodies without a name become empty bars instead of being removed, so that the later ones
    // keep their place: {4, 9, 6} with a nameless 9 turns into {4, -1, 6}.
    std::ranges::replace_if(
        ids, [](int id) { return SongDataManager::Instance()->GetMelodyName(id).empty(); }, -1);
    return ids;
}
}  // namespace

// The records have to be sorted into their two lists first: the starting index, the pillar draw
// and the decoy melodies all work on the playable ones.
void PuzzleController::Create(int songPackId, int level, bool isBackgroundTracks) {
    m_Close = &Owner().AddComponent<LevelClose>();
    SongDataManager::Instance()->Clear();
    for (PuzzleData* record : TakeSource(songPackId, level, isBackgroundTracks)) {
        // Records that are only accompaniment get a list of their own, so that puzzle indexes and
        // PuzzleCount() cover just what the player solves.
        if (PuzzleDataUtils::IsBackgroundTrackOnly(*record)) {
            m_PuzzleDataBackgroundTrackOnly.push_back(record);
        } else {
            m_PuzzleDataPlayable.push_back(record);
        }
    }
    m_CurrentPuzzleIndex = Game().currentPuzzleNumber = FirstUnsolvedPuzzle();

    CreatePillarPuzzleOrder();
    DecoyMelodies::CreateExtraMelodies(m_PuzzleDataPlayable);
    const auto songInfo = PuzzleSongInfoPopUp::Instance();
    if (songInfo && SongDataManager::IsCurrentlyPracticeMode()) songInfo->RefreshContentOnSceneLoad();
    // The first puzzle is left to OnFrame, so the caller can still change the pillar numbers after
    // Create returns.
    m_IsLoadNextPuzzle = true;
    SetOn(true);
}

// Runs for a single frame: it switches itself off again and uses up the flag. GoToNextPuzzle
// builds the later puzzles directly.
void PuzzleController::OnFrame() {
    SetOn(false);
    if (std::exchange(m_IsLoadNextPuzzle, false)) InstantiateNewPuzzle();
}

bool PuzzleController::IsGeneratedLevel() { return SongDataManager::IsCustomGameMode() || Game().isNewCustomSongPack; }

// Besides returning the records, this sets m_NotesPerBar and m_IsBackgroundTracks for the level.
// Songs of the player's own are tested first, then practice, and the catalogue serves the rest.
std::vector<PuzzleData*> PuzzleController::TakeSource(int songPackId, int level, bool isBackgroundTracks) {
    const auto generate = [&](const auto& generator) {
        const std::vector<PuzzleData*> records = generator.GetSongLevelPuzzles(level);
        m_NotesPerBar = generator.NotesPerBar();
        // Adds to the flag instead of replacing it, so a value set before the call survives. A
        // level that opens with a RiverMelody puzzle gets accompaniment whatever its number; the
        // test for an empty list has to come before front().
        m_IsBackgroundTracks |= !records.empty() && GetLevelType(*records.front()) == ELevelType::RiverMelody;
        return records;
    };
    if (SongDataManager::IsCurrentlyMySongPack() || Game().isNewCustomSongPack) {
        // Has to be set before generate, which may still turn it on but doesn't turn it off.
        m_IsBackgroundTracks = level == Game().currentMySongLevelCount;
        return generate(*MySongAnalyzeManager::Instance());
    }
    if (SongDataManager::IsCurrentlyPracticeMode()) {
        Game().isLastMapLevelSelected = true;
        return generate(*PracticeModeAnalyzeManager::Instance());
    }
    const SongData* pack = SongDataManager::Instance()->GetSongPack(songPackId);
    // Only the performance level has accompaniment, and only when the caller asked for it. A pack
    // that isn't found counts as having none.
    m_IsBackgroundTracks = isBackgroundTracks && pack && level == pack->PerformanceLevelNumber();
    m_NotesPerBar = SequencerManager::Instance()->TimeSignature() == ETimeSignature::ThreeByFour ? 3 : 4;
    return SongDataManager::Instance()->GetSongLevelPuzzles(songPackId, level);
}

// Resumes a level that was left halfway: with puzzles 0 and 1 solved it returns 2. Practice, a
// level that already has stars, and a level with nothing left to solve start at 0.
int PuzzleController::FirstUnsolvedPuzzle() const {
    if (SongDataManager::IsCurrentlyPracticeMode() || LevelSave::Stars() > 0) return 0;
    for (int index = 0; index < PuzzleCount(); ++index) {
        if (!LevelSave::IsSolved(index)) return index;
    }
    return 0;
}

void PuzzleController::CreatePillarPuzzleOrder() {
    // The tutorial has its second puzzle on pillars, whatever the tuner says and without a draw.
    if (SongDataManager::IsCurrentlyTutorialSongPack()) return SetPillarPuzzleNumbers({1});
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    // With three free blocks or fewer the set is left as it is; from four on the draw takes place.
    if (!tuner.enablePillarPuzzles || tuner.MostFreeBlocksInLevel() <= TooFewForPillars) return;
    std::vector<int> candidates;
    for (int index = 0; index < PuzzleCount(); ++index) {
        const ELevelType type = GetLevelType(*m_PuzzleDataPlayable[index]);
        if (type == ELevelType::Melody || type == ELevelType::Stairs) candidates.push_back(index);
    }
    const int count = DrawPillarCount(static_cast<int>(candidates.size()));
    // Shuffling and then taking the front gives different puzzles without a second draw. If {0, 2,
    // 5} is shuffled to {5, 0, 2} and the count is 2, puzzles 0 and 5 stand on pillars.
    Random::Shuffle(candidates);
    m_PillarPuzzleNumbers = {candidates.begin(), candidates.begin() + count};
}

// The accompaniment grows with the level: at index 3 it consists of the background records and
// puzzles 0, 1 and 2, in that order. The order matters, since PuzzleTrackController stops taking
// tracks once its slots are full.
std::vector<PuzzleBackgroundTrack> PuzzleController::GetCurrentBackgroundTracks() const {
    if (!m_IsBackgroundTracks) return {};
    std::vector<PuzzleData*> records = m_PuzzleDataBackgroundTrackOnly;
    // SetCurrentPuzzle doesn't limit the index, and after the last puzzle it equals the count. The
    // minimum keeps the copy within the list.
    std::copy_n(m_PuzzleDataPlayable.begin(), std::min(m_CurrentPuzzleIndex, PuzzleCount()), std::back_inserter(records));

    // A song's drums come bar by bar, and each bar is a puzzle of its own.
    const bool isOneBarOnly = IsGeneratedLevel() && Game().currentLevelType == ELevelType::RiverMelody;
    std::vector<PuzzleBackgroundTrack> tracks;
    for (const PuzzleData* record : records) {
        // Records of other types count as bar 0, so when one bar alone is wanted they drop out
        // unless that bar is 0 as well.
        const int bar = GetLevelType(*record) == ELevelType::RiverMelody ? record->mySongTrackBar : 0;
        if (isOneBarOnly && bar != m_MySongPuzzleTrackBar) continue;
        PuzzleBackgroundTrack track{record->instrument, AccompanimentOf(*record)};
        // A track without melodies would use up one of the limited background slots for silence.
        if (track.melodyIds.empty()) continue;
        if (const auto* phrases = dynamic_cast<const PuzzleComposeData*>(record))
            track.tails = PuzzleDataUtils::GetComposePuzzleSolutionMelodyTailLength(*phrases);
        tracks.push_back(std::move(track));
    }
    return tracks;
}
