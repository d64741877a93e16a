/*
 * Spreads the finished records of a song over numbered levels. Divide first groups the records by
 * track and sets the phrases apart, then sends them through one Walk, which carries the current
 * level and number from track to track and asks the rules how to step on. The levels hold plain
 * pointers to records that the same SongLevels owns, so they are good only as long as it keeps
 * them.
 */
#include "game/puzzle/engine/generator/song_levels.h"

#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/engine/generator/puzzle_song_analyze_manager.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"

namespace {
constexpr int MostLevels = 500, MostLevelsOfATrack = 20;

using Records = std::span<PuzzleData* const>;

bool IsRhythm(const PuzzleData* record) { return dynamic_cast<const PuzzleRhythmData*>(record); }
bool IsCompose(const PuzzleData* record) { return dynamic_cast<const PuzzleComposeData*>(record); }

// The band is built up from below: drums, bass, intervals, chords, and then the tunes.
int PlaceInBand(const MySongTrackAnalyze& track) {
    const auto hasAny = [](const auto& bars) { return !std::ranges::all_of(bars, &std::vector<NoteGroup>::empty); };
    const bool isBass = InstrumentManager::GetInstrumentCategory(track.instrumentName) == EInstrumentCategory::Bass;
    const std::array facts{track.isDrums, isBass, hasAny(track.intervals), hasAny(track.chords)};
    // The first fact that holds gives the place, so a bass that also has chords is still 1. With
    // none, find returns the end, which makes a tune 4.
    return static_cast<int>(std::ranges::find(facts, true) - facts.begin());
}

// Hands the records their levels and numbers, in their order.
struct Walk {
    std::vector<std::vector<PuzzleData*>>& levels;
    const PuzzleSongAnalyzeManager& rules;
    int level = 1, puzzle = 0;

    void NextLevel() {
        // Nothing is placed yet, so the first track stays at level 1.
        if (levels.empty()) return;
        level = rules.IncreaseMapLevelNumber(level);
        // Place counts up before it uses the number, hence the 1 taken off.
        puzzle = rules.ResetMapLevelPuzzleNumber(puzzle) - 1;
    }

    void Place(PuzzleData& record) {
        if (!rules.IsPuzzleTypeIncluded(IsRhythm(&record) ? ELevelType::RiverMelody : PuzzleDataUtils::GetLevelType(record)))
            return;
        if (level > MostLevels) throw std::runtime_error("The song has too many levels.");
        record.SetLevelNumber(level);
        record.SetPuzzleNumber(++puzzle);
        // Numbers that were passed over without a record become empty levels here; Divide keeps
        // those out of mapLevels.
        levels.resize(level);
        levels.back().push_back(&record);
    }

    // The last line of each group of bars shows its piece of the song.
    void PlaceDrums(Records track) {
        NextLevel();
        for (size_t at = 0; at < track.size(); ++at) {
            // Lines at the bars 1, 1 and 3 get false, true, true.
            track[at]->SetPhrasePuzzle(at + 1 == track.size() || track[at + 1]->mySongTrackBar != track[at]->mySongTrackBar);
            Place(*track[at]);
        }
    }

    void PlaceMelodic(Records track) {
        auto record = track.begin();
        for (const int size : SongLevels::DivideMelodyPuzzlesToLevels(std::ssize(track), rules.melodyPuzzlesPerLevelMax)) {
            NextLevel();
            for (const auto end = record + size; record != end; ++record) Place(**record);
        }
    }

    // Unlike all others they count from 0.
    void PlacePhrases(std::vector<PuzzleData*> phrases, std::span<const MySongTrackAnalyze> tracks) {
        std::ranges::sort(phrases, {}, [&](const PuzzleData* record) {
            // Negated, so that of two tracks at one place in the band the later one comes first.
            return std::pair(PlaceInBand(tracks[record->mySongTrackNumber - 1]), -record->mySongTrackNumber);
        });
        NextLevel();
        puzzle = -1;
        for (PuzzleData* record : phrases) Place(*record);
    }
};
}  // namespace

SongLevels SongLevels::Divide(SongRecords records, std::span<const MySongTrackAnalyze> tracks,
                              const PuzzleSongAnalyzeManager& rules) {
    SongLevels song{std::move(records)};
    std::vector<std::vector<PuzzleData*>> byTrack(tracks.size());
    std::vector<PuzzleData*> phrases;
    for (const auto& record : song.records) {
        std::vector<PuzzleData*>& group = IsCompose(record.get()) ? phrases : byTrack.at(record->mySongTrackNumber - 1);
        group.push_back(record.get());
    }

    Walk walk{song.levels, rules};
    for (const std::vector<PuzzleData*>& track : byTrack) {
        if (track.empty()) continue;
        if (IsRhythm(track.front())) {
            walk.PlaceDrums(track);
        } else {
            walk.PlaceMelodic(track);
        }
    }
    walk.PlacePhrases(std::move(phrases), tracks);

    for (int index = 0; index < std::ssize(song.levels); ++index) {
        if (!std::ranges::all_of(song.levels[index], &PuzzleData::isBackgroundTrackOnly)) song.mapLevels.push_back(index);
    }
    return song;
}

// Tries more and more levels until the rounded size fits. With 11 puzzles and at most 5 in each, 2
// levels give 6 and 3 give 4, so the sizes are 4, 4 and 3. It needs at least one puzzle, or it
// would divide by zero; Divide passes over empty tracks.
std::vector<int> SongLevels::DivideMelodyPuzzlesToLevels(int puzzles, int perLevelMax) {
    int size = puzzles;
    for (int levels = 2; size > std::max(perLevelMax, 1) && levels <= MostLevelsOfATrack; ++levels) {
        size = static_cast<int>(std::nearbyint(static_cast<double>(puzzles) / levels));  // halves go to the even
    }
    std::vector<int> sizes(puzzles / size, size);
    // A single one left over joins the last level, which may then exceed the limit: 16 puzzles
    // become 5, 5 and 6.
    if (puzzles % size == 1) ++sizes.back();
    if (puzzles % size > 1) sizes.push_back(puzzles % size);
    return sizes;
}
