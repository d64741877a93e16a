/*
 * Turns puzzles in their order of play into catalogue records and leaves out what came before.
 * RecordMaker goes through the material twice: first to find which groups of drum lines are new,
 * then to make the records. What it has seen is remembered for the whole song, not for each track.
 * Melodies get their ids on the way, and the ids of each track become its record of phrases at the
 * end.
 */
#include "game/puzzle/engine/generator/song_records.h"

#include <map>
#include <set>

#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/generator/song_material.h"

namespace {
constexpr int SilentBar = -1;  // in place of a phrase's melody

std::string NoteText(const MySongPuzzle& puzzle) { return NoteManager::GetTextNoteGroups(puzzle.noteGroups); }

// On drums it is the lengths that make the tune.
std::string RhythmText(const MySongPuzzle& puzzle) {
    return Join(NoteText(puzzle), "|", NoteManager::GetTextNoteLength(puzzle.lengthMultiplier), "|");
}

class RecordMaker {
public:
    RecordMaker(const SongMaterial& material, std::string_view songId) : m_Material(material), m_SongId(songId) {}

    SongRecords Make() {
        // Must run before the loop, because AddRhythm asks which groups are new.
        FindNewDrumGroups();
        m_Phrases.resize(m_Material.emptyBarOrder.size());
        for (const MySongPuzzle& puzzle : m_Material.puzzles) {
            switch (puzzle.puzzleType) {
                case ELevelType::Melody: AddMelody(puzzle); break;
                case ELevelType::Interval: AddInterval(puzzle); break;
                case ELevelType::Chord: AddChord(puzzle); break;
                default: AddRhythm(puzzle); break;
            }
        }
        // Waits until each melody has its id. Make can serve only one call, since it then gives
        // m_Made away.
        for (size_t track = 0; track < m_Phrases.size(); ++track) AddCompose(m_Phrases[track], m_Material.emptyBarOrder[track]);
        return std::move(m_Made);
    }

private:
    using Place = std::pair<int, int>;  // track and bar

    struct Phrases {
        const MySongPuzzle* first = nullptr;
        std::vector<int> melodyIds;
    };

    // Those whose lines, taken together, that instrument hasn't played before.
    void FindNewDrumGroups() {
        std::map<Place, std::string> groups;
        for (const MySongPuzzle& puzzle : m_Material.puzzles) {
            if (puzzle.puzzleType != ELevelType::RiverMelody) continue;
            // The text begins with the instrument: the same lines on another instrument are a new
            // group, while another track with the same instrument can repeat them.
            const auto group = groups.try_emplace({puzzle.trackNumber, puzzle.barNumber}, puzzle.instrumentName).first;
            group->second += RhythmText(puzzle);
        }
        std::set<std::string> known;
        // The map runs by track and then by bar, so of equal groups the earliest place is the new
        // one.
        for (const auto& [place, lines] : groups) {
            if (known.insert(lines).second) m_NewDrumGroups.insert(place);
        }
    }

    // Its id, and whether it is new.
    std::pair<int, bool> Register(const MySongPuzzle& puzzle, EMelodyType type) {
        MelodyData melody;
        melody.notes = NoteText(puzzle);
        melody.length = NoteManager::GetTextNoteLength(puzzle.lengthMultiplier);
        // Ids have no gaps: each is FirstMySongId plus the melody's place in m_Made.melodies.
        const int nextId = MelodyData::FirstMySongId + static_cast<int>(m_Made.melodies.size());
        // The type is no part of the key, so a melody that is found again keeps the type of its
        // first time.
        const auto [entry, isNew] = m_MelodyIds.try_emplace({puzzle.instrumentName, melody.notes, melody.length}, nextId);
        if (!isNew) return {entry->second, false};

        melody.melodyId = Join(nextId);
        melody.melodyName = Join("my_song_melody_", nextId);
        melody.melodyType = Enum::Name(type);
        melody.Init();
        m_Made.melodies.push_back(std::move(melody));
        return {nextId, true};
    }

    template <class Record>
    Record& Add(const MySongPuzzle& puzzle) {
        // The record lives on the heap, so the reference stays good when the vector grows.
        auto& record = static_cast<Record&>(*m_Made.records.emplace_back(std::make_unique<Record>()));
        record.instrument = puzzle.instrumentName;
        record.difficulty = Enum::Name(ESongDifficulty::Easy);
        // They stay at 0 until SongLevels::Divide hands out levels and numbers.
        record.level = record.puzzle = "0";
        record.SetPhrasePuzzle(puzzle.puzzleType == ELevelType::Melody);
        record.ClearTutorials();
        record.mySongTrackNumber = puzzle.trackNumber;
        record.mySongTrackBar = puzzle.barNumber;
        if constexpr (std::derived_from<Record, PuzzleTrackData>) {
            record.SetBackgroundTrack(true);
            record.mySongBackgroundTrackBar = puzzle.backgroundTrackBarNumber;
        }
        return record;
    }

    // Of drums it is only a phrase for the last level.
    void AddMelody(const MySongPuzzle& puzzle) {
        const auto [id, isNew] = Register(puzzle, EMelodyType::Melody);
        Phrases& phrases = m_Phrases.at(puzzle.trackNumber - 1);
        if (!phrases.first) phrases.first = &puzzle;
        // A repeat makes no puzzle but keeps its place in the phrase, so its id is added before
        // the return below. The ids must come in the order of the bars, as AddCompose matches them
        // with emptyBarOrder one by one.
        phrases.melodyIds.push_back(id);
        if (!isNew || InstrumentManager::IsDrumInstrument(puzzle.instrumentName)) return;

        auto& record = Add<PuzzleMelodyData>(puzzle);
        record.melodyLength = "0";
        record.extraFloatingNotes = Join(puzzle.extraFloatingNotes);
        record.InitMySong(m_SongId, id);
    }

    // GetUniqueColumnNotes has already dropped repeats within a track; this also finds those in
    // other tracks with the same instrument.
    bool IsNewHarmony(const MySongPuzzle& puzzle) { return m_Harmonies.emplace(puzzle.instrumentName, NoteText(puzzle)).second; }

    void AddInterval(const MySongPuzzle& puzzle) {
        if (!IsNewHarmony(puzzle)) return;
        const std::vector<Note>& notes = puzzle.noteGroups.at(0).notes;
        auto& record = Add<PuzzleIntervalData>(puzzle);
        record.floatingNotes = Join(puzzle.extraFloatingNotes + 1);
        record.isMySongPuzzle = true;
        // TrackBars has sorted the notes, so the lower one comes first.
        record.mySongIntervalNote1 = notes.at(0);
        record.mySongIntervalNote2 = notes.at(1);
        record.InitMySong(m_SongId);
    }

    void AddChord(const MySongPuzzle& puzzle) {
        if (!IsNewHarmony(puzzle)) return;
        const std::vector<Note>& notes = puzzle.noteGroups.at(0).notes;
        auto& record = Add<PuzzleChordData>(puzzle);
        record.isRandomFixedNotes = "True";
        record.randomFixedNoteCount = "2";
        record.extraFloatingNotes = Join(puzzle.extraFloatingNotes);
        record.isMySongPuzzle = true;
        record.mySongChordNote1 = notes.at(0);
        record.mySongChordNote2 = notes.at(1);
        record.mySongChordNote3 = notes.at(2);
        record.InitMySong(m_SongId);
    }

    // A line that was a puzzle before only accompanies the others of its group.
    void AddRhythm(const MySongPuzzle& puzzle) {
        if (!m_NewDrumGroups.contains({puzzle.trackNumber, puzzle.barNumber})) return;
        auto& record = Add<PuzzleRhythmData>(puzzle);
        record.notesCount = "0";
        record.InitMySong(m_SongId, Register(puzzle, EMelodyType::Percussion).first);
        // Unlike a group, a line is compared without its instrument. If one group has the lines A
        // and B, and the next new one A and C, then A only accompanies C there.
        record.isBackgroundTrackOnly = !m_PlayedLines.insert(RhythmText(puzzle)).second;
    }

    void AddCompose(const Phrases& phrases, const std::vector<bool>& emptyBarOrder) {
        // A track that never sounds gets no record.
        if (!phrases.first) return;
        auto& record = Add<PuzzleComposeData>({.puzzleType = ELevelType::Compose,
                                               .instrumentName = phrases.first->instrumentName,
                                               .trackNumber = phrases.first->trackNumber});
        // A silent bar and then two groups with the ids a and b give the solution "-1 a b" and the
        // tails "0 0 0".
        for (size_t next = 0; const bool isSilent : emptyBarOrder) {
            // Taken once, before solutionIds grows, so that both texts start without a space and
            // keep the same number of entries.
            const std::string_view divider = record.solutionIds.empty() ? "" : " ";
            record.solutionIds += Join(divider, isSilent ? SilentBar : phrases.melodyIds.at(next++));
            record.melodyTailLength += Join(divider, "0");
        }
        record.InitMySong(m_SongId);
    }

    // Phrases points into its puzzles, so it must not change until Make is done.
    const SongMaterial& m_Material;
    std::string_view m_SongId;
    SongRecords m_Made;
    std::map<std::array<std::string, 3>, int> m_MelodyIds;  // by instrument, notes and lengths
    std::set<std::pair<std::string, std::string>> m_Harmonies;
    std::set<Place> m_NewDrumGroups;
    std::set<std::string> m_PlayedLines;
    std::vector<Phrases> m_Phrases;  // of each track
};
}  // namespace

SongRecords SongRecords::Of(const SongMaterial& material, std::string_view songId) {
    return RecordMaker(material, songId).Make();
}
