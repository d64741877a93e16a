/*
 * Lays out the steps of a puzzle whose solution is a melody, and works out how many decoys go with
 * it and which lengths they take. BuildDictation notes the record's choices and calls BuildLine,
 * whose Init calls back into InitMelody for the solution. Only then can the steps be placed, since
 * their heights, their lengths and the choice of fixed notes come from it. The lengths for decoys
 * are gathered last, from the slots that the steps have left behind.
 */
#include "game/puzzle/engine/builder/melody_puzzle_controller.h"

#include <algorithm>

#include "game/core/context/game_controller.h"
#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

COMPONENT(MelodyPuzzleController, PuzzleBaseController)

namespace {
bool IsFirstTutorialLevel() { return SongDataManager::IsCurrentlyTutorialSongLevel(1); }
}  // namespace

// The fields for length and id must be set before BuildLine, because InitMelody reads them from
// inside it.
void MelodyPuzzleController::BuildDictation(const PuzzleMelodyData& record) {
    m_DefaultExtraNotesAmount = record.GetExtraFloatingNotes() + ExtremeDecoyCount(record);
    if (SongDataManager::IsCurrentlyPracticeMode()) {
        // Replaces the whole sum above, so neither the record's own number nor its extreme decoys
        // count in practice.
        m_DefaultExtraNotesAmount = PracticeModeManager::Instance()->GetExtraFloatingNotes(ELevelType::Melody);
    }
    m_MelodyLength = record.GetMelodyLength();
    m_MelodyId = record.GetMelodyId();
    BuildLine();
    SetExtraNoteLengthPool();
}

// Init has to come first: it finds the creature and fetches the melody that the other steps read.
void MelodyPuzzleController::BuildLine() {
    Init();
    if (m_DictationCreatureController) m_DictationCreatureController->SetRepeatsDictation(true);
    BuildGridNoteData();
    BuildNoteSnaps();
}

void MelodyPuzzleController::InitMelody() {
    // The base class asks twice, in Init and again in InitAsLastThing. The second call must not
    // choose anew, as the slots have been built for the first melody by then.
    if (m_SolutionMelody) return;
    SongDataManager& songs = *SongDataManager::Instance();
    const std::string& instrument = GameController::Instance()->currentPuzzleInstrument;
    // An id of 0 stands for no particular melody; then one is looked up by length and by the
    // instrument of this puzzle.
    MelodyData* melody = m_MelodyId != 0
                             ? songs.GetMelodyWithID(m_MelodyId)
                             : songs.GetMelodyWithLengthAndInstrument(m_MelodyLength, EMelodyType::Melody, instrument);
    SetSolutionMelody(*NotNone(melody));
}

void MelodyPuzzleController::BuildGridNoteData() {
    if (m_DictationCreatureController) m_DictationCreatureController->SetSolutionNotes(*m_SolutionMelody);
    // Only the two ends count, not the way between them. Heights of 2, 6 and 4 give a rise of 2
    // and so ascending, while 3, 7 and 3 give 0 and so straight.
    const int rise = HeightNote(std::ssize(m_SolutionNotes) - 1) - HeightNote(0);
    m_Direction = Direction::straight;
    if (rise != 0) m_Direction = rise > 0 ? Direction::ascending : Direction::descending;
}

void MelodyPuzzleController::BuildNoteSnaps() {
    // Fills the pool that IsFixedStep draws from, so it must precede the loop.
    SelectMelodySolutionFixedNotes();
    for (int index = 0; index < std::ssize(m_SolutionNotes); ++index) {
        const NoteGroup& step = m_SolutionNotes[index];
        const float length = m_SolutionNoteLengthMultiplier.at(index);
        const Vector3 position = CalculateNoteBlockPosition(HeightNote(index), index, length);
        // Rests are sorted out before IsFixedStep is asked, so that they take nothing from the
        // pool of fixed notes.
        if (FirstNote(step) == Note::Z) {
            BuildRest(position, length);
        } else if (IsFixedStep(index)) {
            CreateFixedNote(position, step, length);
        } else {
            BuildOpenStep(position, step, length);
        }
    }
}

bool MelodyPuzzleController::IsFixedStep(int index) {
    // All but the last step are given: of four steps, indices 0 to 2 are fixed and 3 stays open.
    // The pool is not asked here.
    if (IsFirstTutorialLevel()) return index + 1 < std::ssize(m_SolutionNotes);
    // Asking changes the pool, so each step may be asked about only once.
    return IsBelongsToFixedNotesPool(m_SolutionNotes.at(index));
}

void MelodyPuzzleController::BuildOpenStep(Vector3 position, const NoteGroup& noteGroup, float lengthMultiplier) {
    CreateSnap(position, noteGroup, lengthMultiplier);
}

// Collects each length once, in the order of the slots: slots of 1, 0.5, 1 and 2 give 1, 0.5 and
// 2. It must run after BuildNoteSnaps, which creates the slots.
void MelodyPuzzleController::SetExtraNoteLengthPool() {
    if (IsFirstTutorialLevel()) {
        m_ExtraNoteLengthPool = {1, 0.5f};
        return;
    }
    for (const Ref<SnapController>& slot : m_SongSnapControllers) {
        if (!std::ranges::count(m_ExtraNoteLengthPool, slot->LengthMultiplier()))
            m_ExtraNoteLengthPool.push_back(slot->LengthMultiplier());
    }
}

int MelodyPuzzleController::GetExtraNotesAmount() const {
    if (!SongDataManager::IsCustomGameMode() && !GameController::Instance()->isNewCustomSongPack)
        return DecoysWithinLimit(m_DefaultExtraNotesAmount);
    // In a custom game there are at least as many decoys as lengths in the pool, so that each
    // length can have its turn. With 1 by default, a minimum of 2 and 3 lengths, 3 are asked for,
    // before DecoysWithinLimit has its say.
    const int least = TunerPuzzles::Instance()->GetExtraNotesMin(SongDataManager::GetCurrentSongDifficulty());
    return DecoysWithinLimit(std::max({m_DefaultExtraNotesAmount, least, static_cast<int>(m_ExtraNoteLengthPool.size())}));
}

// Points at the first slot that is still open and a free block for it. With no open slot the block
// stays null, which also keeps front() from being called on an empty list.
void MelodyPuzzleController::InitNoteDragSnapTutorial() {
    const std::vector<SnapController*> slots = OpenSlots();
    NoteObject* block = slots.empty() ? nullptr : FindFloatingNoteFor(*slots.front());
    if (block) InitHints(EPuzzleTutorialType::NoteDragSnap, {.block = &block->Owner(), .slot = &slots.front()->Owner()});
}
