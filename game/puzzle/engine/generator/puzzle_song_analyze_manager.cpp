/*
 * Cuts a song into the puzzles and levels that are played from it. CreateMySongPuzzles does the
 * work without changing the manager: it analyses each sounding track, gathers the material, turns
 * it into records and divides these into levels. AnalyzeSong runs it in a routine and keeps the
 * result in m_Song, which the questions about levels, counts and rewards read. CountMapLevels and
 * FindPlayerMissionThemes cut a song just for their answer and keep nothing.
 */
#include "game/puzzle/engine/generator/puzzle_song_analyze_manager.h"

#include "game/core/context/tuner.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/generator/song_material.h"
#include "game/puzzle/engine/generator/song_records.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"

COMPONENT(PuzzleSongAnalyzeManager, Component, extraFloatingNotesPerMelodyPuzzleMax, maxSolutionNotesPerOneBarExtraFloatingNotes,
          maxSolutionNotesPerTwoBarsExtraFloatingNotes, maxBarsPerMelodyPuzzle, maxBarsPerRhythmPuzzle,
          maxSolutionNotesPerTwoBars, minSolutionNotesPerOneBars, melodyPuzzlesPerLevelMax, extraNotesIntervalMin,
          extraNotesIntervalMax, extraNotesChordMin, extraNotesChordMax)

namespace {
using Melodies = std::span<const MelodyData>;  // of a song that was cut; without any, the catalogue's

// The song's own melodies go first, because those of a song that was cut only for a question
// aren't in the catalogue. The pointer may lead into that span and is good only as long as the
// melodies live.
const MelodyData* FindMelody(int id, Melodies melodies) {
    const auto own = std::ranges::find(melodies, id, &MelodyData::MelodyId);
    return own == melodies.end() ? SongDataManager::Instance()->GetMelodyWithID(id) : &*own;
}

ELevelType MissionTheme(const PuzzleData& record, Melodies melodies) {
    const ELevelType type = PuzzleDataUtils::GetLevelType(record);
    if (type == ELevelType::RiverBasic) return ELevelType::RiverMelody;
    const auto* dictation = dynamic_cast<const PuzzleMelodyData*>(&record);
    const MelodyData* melody = dictation ? FindMelody(dictation->GetMelodyId(), melodies) : nullptr;
    // A record without a melody, or whose melody isn't found, keeps the type it has.
    if (!melody) return type;

    const auto hasGroupOf = [&](size_t size) {
        return std::ranges::any_of(melody->Notes(),
                                   [=](const NoteGroup& group) { return group.notes.size() == size && !group.IsRest(); });
    };
    // Pairs alone make an Interval theme and triples alone a Chord. A single note anywhere, pairs
    // together with triples, or none of these sizes make a Melody.
    if (hasGroupOf(1) || hasGroupOf(2) == hasGroupOf(3)) return ELevelType::Melody;
    return hasGroupOf(2) ? ELevelType::Interval : ELevelType::Chord;
}

std::vector<ELevelType> MissionThemes(std::span<PuzzleData* const> records, Melodies melodies) {
    std::vector<ELevelType> themes;
    for (const PuzzleData* record : records) {
        const ELevelType theme = MissionTheme(*record, melodies);
        // Each theme is listed once, in the order of its first puzzle.
        if (std::ranges::count(themes, theme) == 0) themes.push_back(theme);
    }
    return themes;
}

std::vector<ELevelType> ThemesOfLevel(std::vector<PuzzleData*> records, Melodies melodies) {
    return MissionThemes(PuzzleDataUtils::RemoveBackgroundTrackOnlyPuzzles(records), melodies);
}
}  // namespace

// ---- A run

void PuzzleSongAnalyzeManager::AnalyzeSong(const SequencerSong* song, std::string_view songId) {
    // An earlier run is stopped first, so it can't overwrite the result of this one.
    m_Run.Stop();
    m_IsErrorOccured = false;
    // The routine gets copies of the song and its id, since it waits before it uses them and the
    // caller's may be gone by then.
    m_Run = OnAnalyzeAction(song ? std::make_unique<SequencerSong>(*song) : nullptr, std::string(songId));
}

Routine PuzzleSongAnalyzeManager::OnAnalyzeAction(std::unique_ptr<SequencerSong> song, std::string songId) {
    if (song) {
        // This sets the scale that the rest of the game works with. The cutting doesn't depend on
        // it: CreateMySongPuzzles makes its own scale from the song.
        NoteManager::Instance()->SetCurrentScaleKey(song->songMainData.scaleType, song->songMainData.scaleKey);
        NoteManager::Instance()->UpdateCurrentScaleNotes();
    }
    co_await ServiceStep();
    try {
        // Thrown inside the try, so a missing song ends in the same error state as one that can't
        // be cut.
        if (!song) throw std::runtime_error("There is no such song.");
        // If the cutting throws, m_Song still holds the levels of an earlier song, so ask for the
        // error before using them.
        m_Song = CreateMySongPuzzles(*song, songId);
        // From here on the catalogue finds the melodies by their ids, which the themes of given
        // records rely on.
        for (const MelodyData& melody : m_Song.melodies) SongDataManager::Instance()->AddMySongMelody(melody);
    } catch (const std::exception& error) {
        m_IsErrorOccured = true;
        m_ErrorMessage = error.what();
    }
}

// No value means that the song can't be cut, which differs from a count of 0.
std::optional<int> PuzzleSongAnalyzeManager::CountMapLevels(const SequencerSong& song) const {
    try {
        return CreateMySongPuzzles(song, NoSongId).mapLevels.size();
    } catch (const std::exception&) {
        return {};
    }
}

std::vector<std::vector<ELevelType>> PuzzleSongAnalyzeManager::FindPlayerMissionThemes(const SequencerSong& song) const {
    std::vector<std::vector<ELevelType>> themes;
    try {
        const SongLevels cut = CreateMySongPuzzles(song, NoSongId);
        // The map's levels are indices into all levels, and each gets one list of themes, in the
        // map's order.
        for (const int level : cut.mapLevels) themes.push_back(ThemesOfLevel(cut.levels[level], cut.melodies));
    } catch (const std::exception&) {
        // It has none that could have been played.
    }
    return themes;
}

SongLevels PuzzleSongAnalyzeManager::CreateMySongPuzzles(const SequencerSong& song, std::string_view songId) const {
    const SequencerMainData& main = song.songMainData;
    const BarGrid grid{.bars = main.songLengthBars, .beats = BeatsPerBar(main.timeSignature)};
    const Scale scale = NoteManager::Instance()->MakeScale(main.scaleType, main.scaleKey);

    std::vector<const SequencerTrackData*> sounding;
    for (const SequencerTrackData& track : song.songTracksData) {
        // Tracks without notes are dropped before the numbering, so they leave no gaps in it.
        if (!SequencerManager::IsEmptyTrack(track)) sounding.push_back(&track);
    }
    std::ranges::stable_sort(sounding, {}, &SequencerTrackData::trackNumber);  // as the accompaniment counts them

    std::vector<MySongTrackAnalyze> tracks;
    for (const SequencerTrackData* track : sounding) {
        tracks.push_back(TrackBars::Analyze(*track, scale.notes, grid));
        // The rests have to be in the melodies before SongMaterial reads the tracks.
        AddEmptyNotes(tracks.back().melodies, grid);
    }
    SongRecords records = SongRecords::Of(SongMaterial::Of(tracks, grid, *this), songId);
    SongLevels levels = SongLevels::Divide(std::move(records), tracks, *this);
    levels.notesPerBar = grid.beats;
    return levels;
}

// ---- Its levels

std::vector<PuzzleData*> PuzzleSongAnalyzeManager::GetSongLevelPuzzles(int levelNumber) const {
    // Levels count from 1, and a number outside the map gives an empty list. With mapLevels of 0
    // and 2, level 2 is m_Song.levels[2].
    if (levelNumber < 1 || levelNumber > MapLevelCount()) return {};
    return m_Song.levels[m_Song.mapLevels[levelNumber - 1]];
}

int PuzzleSongAnalyzeManager::GetSongPuzzleCount() const {
    int count = 0;
    // Counts the puzzles of all levels, not just of those that mapLevels names.
    for (const auto& level : m_Song.levels) count += std::ssize(level);
    return count;
}

int PuzzleSongAnalyzeManager::GetRewardPublishedSongCompleteGems() const {
    const int puzzlesPerGem = Tuner::Instance()->publishedPuzzlesPerGemReward;
    // A setting of 0 turns the reward off and would otherwise divide by zero. The division rounds
    // down: 17 puzzles at 5 per gem give 3 gems.
    return puzzlesPerGem == 0 ? 0 : GetSongPuzzleCount() / puzzlesPerGem;
}

std::vector<ELevelType> PuzzleSongAnalyzeManager::GetPlayerMissionThemes(int levelNumber) const {
    return ThemesOfLevel(GetSongLevelPuzzles(levelNumber), m_Song.melodies);
}

// For records from elsewhere: their melodies are looked up in the catalogue alone, and puzzles
// with only a background track aren't removed first, as they are for a level number.
std::vector<ELevelType> PuzzleSongAnalyzeManager::GetPlayerMissionThemes(std::span<PuzzleData* const> puzzleData) {
    return MissionThemes(puzzleData, {});
}
