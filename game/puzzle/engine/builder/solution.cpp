// The solution of a PuzzleBaseController, and which of its steps stand in place from the start.

#include <algorithm>

#include "game/core/util/number_utils.h"
#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/engine/builder/given_steps.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/puzzle_kind.h"

namespace {
// Only the first note of a group is asked, so a group that begins with Z counts as a rest.
bool Sounds(const NoteGroup& group) { return PuzzleBaseController::FirstNote(group) != Note::Z; }

// Kinds of puzzle other than the three named here get none, and the lower limit on the length
// holds for Melody alone. A negative percentage counts as 0, and the tuned maximum caps the
// result.
int PracticeFixedNotesCount(int soundingCount) {
    const PracticeModeManager& practice = *PracticeModeManager::Instance();
    if (!IsPuzzleKind(ELevelType::Stairs, ELevelType::RiverMelody, ELevelType::Melody)) return 0;
    if (IsPuzzleKind(ELevelType::Melody) && soundingCount < practice.GetMinimumNoteSlotsForFixedNotes()) return 0;
    const int count = NumberUtils::GetPercentageAmount(soundingCount, std::max(practice.GetFixedNotesPercentage(), 0.f));
    return std::min(count, practice.GetFixedNotesAmountMax());
}

// The percentage is drawn anew between two bounds at each call, so two calls for the same puzzle
// may differ. Call it once per puzzle and keep the result.
int SongFixedNotesCount(int soundingCount) {
    const bool isMelody = IsPuzzleKind(ELevelType::Melody);
    if (!isMelody && !IsRiverPuzzleKind()) return 0;
    if (SongDataManager::IsCurrentlyTutorialSongPack()) return 0;

    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    const ESongDifficulty difficulty = SongDataManager::GetCurrentSongDifficulty();
    const int shortest = isMelody ? tuner.MinimumMelodyPuzzleLengthForFixedNotes(difficulty)
                                  : tuner.MinimumRhythmPuzzleLengthForFixedNotes(difficulty);
    if (soundingCount < shortest) return 0;
    const auto [least, most] = (isMelody ? tuner.melodyFixedNotes : tuner.rhythmFixedNotes).For(difficulty);
    return NumberUtils::GetPercentageAmount(soundingCount, std::max(Random::Float(least, most), 0.f));
}
}  // namespace

// Again at the end of the building, since a kind may fill in its notes after Init.
void PuzzleBaseController::InitMelody() {
    // Equal pointers mean that nobody has set another melody: both are null before the first
    // custom one, and afterwards both are the custom one, whose notes are then written again. A
    // melody from SetSolutionMelody differs and stays untouched.
    if (m_SolutionNotes.empty() || m_SolutionMelody != m_CustomMelody.get()) return;
    if (!m_CustomMelody) m_CustomMelody = std::make_unique<MelodyData>();
    m_CustomMelody->melodyName = "CustomMelody";
    m_CustomMelody->Notes() = m_SolutionNotes;
    m_CustomMelody->LengthMultiplier().assign(m_SolutionNotes.size(), 1);
    m_SolutionMelody = m_CustomMelody.get();
    // This copies the lengths of 1 only if the puzzle has none yet, so lengths that were filled in
    // before stay.
    InitSolutionNoteLength();
}

// The melody is kept by pointer and must outlive its use here, while its notes are copied, so
// sorting them leaves the melody as it was. The old lengths must be cleared first, because
// InitSolutionNoteLength leaves a list alone that isn't empty.
void PuzzleBaseController::SetSolutionMelody(MelodyData& melody) {
    m_SolutionMelody = &melody;
    m_SolutionNotes = melody.Notes();
    m_SolutionNoteLengthMultiplier.clear();
    SortSolutionNotes();
    InitSolutionNoteLength();
}

void PuzzleBaseController::InitSolutionNoteLength() {
    if (!m_SolutionMelody || !m_SolutionNoteLengthMultiplier.empty()) return;
    m_SolutionNoteLengthMultiplier = m_SolutionMelody->LengthMultiplier();
    m_SolutionNoteLengthMultiplier.resize(m_SolutionMelody->Notes().size(), 1);  // a row may name too few
}

void PuzzleBaseController::SortSolutionNotes() {
    for (NoteGroup& group : m_SolutionNotes) {
        if (group.notes.size() > 1) group = SortNoteGroupNotesOrder(group);
    }
}

// The stamp is made from the notes, so it has to be renewed after they are sorted.
NoteGroup PuzzleBaseController::SortNoteGroupNotesOrder(NoteGroup noteGroup) {
    std::ranges::sort(noteGroup.notes);
    noteGroup.stamp = NoteManager::GetTextNoteGroup(noteGroup);
    return noteGroup;
}

// Rests are left out before the draw. The pool is then used up by IsBelongsToFixedNotesPool.
void PuzzleBaseController::SelectMelodySolutionFixedNotes() {
    std::vector<NoteGroup> sounding;
    std::ranges::copy_if(m_SolutionNotes, std::back_inserter(sounding), Sounds);
    m_FixedNotesPool = DrawGivenSteps(std::move(sounding), CalculateFixedNotesCount());
}

int PuzzleBaseController::CalculateFixedNotesCount() const {
    const int soundingCount = std::ranges::count_if(m_SolutionNotes, Sounds);
    if (SongDataManager::IsCurrentlyPracticeMode()) return PracticeFixedNotesCount(soundingCount);
    // The second value keeps the number of loose blocks within its limit: with 12 sounding steps
    // and at most 8 free blocks, 4 are fixed even if the song's share gives 2. For a short
    // solution it is negative and the share wins.
    return std::max(SongFixedNotesCount(soundingCount), soundingCount - TunerPuzzles::Instance()->MostFreeBlocks());
}

// Asking takes the match out of the pool, so a group that was drawn twice is granted twice and no
// more. Ask once for each step.
bool PuzzleBaseController::IsBelongsToFixedNotesPool(const NoteGroup& noteGroup) {
    const auto match = std::ranges::find(m_FixedNotesPool, noteGroup);
    if (match == m_FixedNotesPool.end()) return false;
    m_FixedNotesPool.erase(match);
    return true;
}
