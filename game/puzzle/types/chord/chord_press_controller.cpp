/*
 * Sets up a chord puzzle around the snake. Create settles the number of decoys, builds the ground,
 * fills the three slots and lets the remaining blocks float, then shows the chord's name and
 * starts the bird. The answer has to exist before the floating blocks, because those come from the
 * open slots and from scale notes that are not in the chord. The pool of decoys is kept between
 * draws and is filled again when it runs out.
 */
#include "game/puzzle/types/chord/chord_press_controller.h"

#include <algorithm>

#include "engine/data/numbers.h"
#include "engine/physics/collider.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "game/puzzle/types/chord/snakebro_grabbable_head_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

COMPONENT(ChordPressController, HarmonyPuzzleController)

namespace {

using Slots = std::array<bool, 3>;  // root, third, fifth

constexpr int DecoyWindow = 3;
constexpr float RoomBesideSnake = 2.6f;  // the blocks float to the left of that, clear of its head

// Picks at random which slots stay open, among those allowed. A tutorial pack allows just the
// fifth, and Medium with one open slot just the third, which gives fixed, open, fixed. If more
// open slots are asked for than are allowed, the allowed ones are the limit.
Slots DrawFixedSlots() {
    const ESongDifficulty difficulty = SongDataManager::GetCurrentSongDifficulty();
    const int freeCount = TunerPuzzles::Instance()->ChordFreeSlotsAmount(difficulty);
    Slots mayBeFree = TunerPuzzles::Instance()->ChordFreeSlotsAvailable(difficulty);
    if (SongDataManager::IsCurrentlyTutorialSongPack()) {
        mayBeFree = {false, false, true};
    } else if (difficulty == ESongDifficulty::Medium && freeCount == 1) {
        mayBeFree = {false, true, false};
    }

    std::vector<int> order{0, 1, 2};
    std::erase_if(order, [&](int slot) { return !mayBeFree[slot]; });
    Random::Shuffle(order);
    Slots isFixed{true, true, true};
    for (int drawn = 0; drawn < freeCount && drawn < std::ssize(order); ++drawn) isFixed[order[drawn]] = false;
    return isFixed;
}

}  // namespace

void ChordPressController::Create(const PuzzleChordData& puzzleDetails) {
    int decoyCount = Numbers::ParseInt(puzzleDetails.extraFloatingNotes).value_or(0) + ExtremeDecoyCount(puzzleDetails);
    if (SongDataManager::IsCurrentlyPracticeMode()) {
        // In practice mode the record's number and the extreme extras are dropped, and there is at
        // least one decoy.
        decoyCount = std::max(PracticeModeManager::Instance()->GetExtraFloatingNotes(ELevelType::Chord), 1);
    }
    Init();
    CreateAnswer(puzzleDetails);
    CreateFloatingNotes(decoyCount);
    InitAsLastThing();

    // The name is made from the solution, so it can't be asked for before CreateAnswer.
    std::string name = NoteManager::Instance()->GenerateTriadChordName(m_SolutionNotes.front());
    std::ranges::replace(name, '\n', ' ');  // there is room for one line above the snake
    if (!name.empty()) PuzzleScreenController::Instance()->EnablePuzzleInfoText(true, name);
    // The bird's Init asks for the snake controller, so the ground must have been built by now.
    m_Avatar->Init(*this);
}

void ChordPressController::BuildGround() {
    BuildChordPressGround();
    m_SnakeController = Owner().GetInChildren<SnakebroController>();
    m_LastNoteBlockPos = m_SnakeController->Owner().Position().XY() - Vector2{RoomBesideSnake, 0};
}

SnakebroController& ChordPressController::SnakeController() const { return *m_SnakeController; }

void ChordPressController::SetPuzzleSolved() {
    m_SnakeController->Head().EnableHandleCollision(false);
    PuzzleBaseController::SetPuzzleSolved();
}

// ---- The answer

Slots ChordPressController::ChooseFixedNotes(const PuzzleChordData& record) {
    if (PuzzleDataUtils::IsChordPuzzleRandomFixedNotes(record)) return DrawFixedSlots();
    if (SongDataManager::IsCurrentlyTutorialSongPack()) return {true, true, false};
    // A record without stored choices begins with three open slots, and the loop below then closes
    // as many as needed.
    Slots isFixed = PuzzleDataUtils::GetChordPuzzleFixedNotes(record).value_or(Slots{});
    // The open slots are counted anew for each slot, so they are closed from the root upwards
    // until few enough remain. With three open and at most one allowed, root and third are fixed,
    // and the fifth stays open as 1 > 1 fails.
    for (bool& slot : isFixed) slot |= std::ranges::count(isFixed, false) > TunerPuzzles::Instance()->MostFreeBlocks();
    return isFixed;
}

void ChordPressController::CreateAnswer(const PuzzleChordData& record) {
    std::vector<Note> chord{record.mySongChordNote1, record.mySongChordNote2, record.mySongChordNote3};
    if (!record.isMySongPuzzle) {
        const Note root = TakeRoot(PuzzleDataUtils::GetChordPuzzleRootNote(record));
        // The third and the fifth are two and four steps of the scale above the root, so the scale
        // decides whether the chord is major or minor.
        chord = {root, ScaleNoteAbove(root, 2), ScaleNoteAbove(root, 4)};
    }
    m_SolutionNotes = {NoteGroup{chord}};

    const Slots isFixed = ChooseFixedNotes(record);
    for (size_t index = 0; index < chord.size(); ++index) {
        // Slots and chord notes are matched by index, so the snake's slots must be in the order
        // root, third, fifth; with fewer than three, at() throws.
        SnapController& slot = *m_SnakeController->snaps.at(index);
        if (isFixed[index]) {
            PinIntoSlot(slot, chord[index]);
        } else {
            AddSlot(slot, chord[index]);
        }
    }
    if (m_DictationCreatureController) {
        m_DictationCreatureController->SetChordNotes(chord);
        m_DictationCreatureController->SetRepeatsDictation(true);
    }
}

// Block and slot must point to each other, as some code starts from the block and some from the
// slot. The collider of the slot goes off because it has nothing more to take in.
void ChordPressController::PinIntoSlot(SnapController& slot, Note note) {
    Object& block = CreateFixedNote(slot.Owner().Position().XY(), note);
    block.Get<Grabbable>()->snappedTo = &slot.Owner();
    slot.currentlySnapped = &block;
    slot.Get<BoxCollider>()->SetOn(false);
    slot.ShowSnapGrid(false);
}

// ---- The floating blocks

void ChordPressController::CreateFloatingNotes(int decoyCount) {
    // The notes for the open slots come first and don't depend on the number of decoys, so the
    // puzzle can be solved even with none.
    for (const Ref<SnapController>& slot : m_SongSnapControllers) AddFloatingNote({slot->CorrectNotes()});
    for (int decoy = 0; decoy < DecoysWithinLimit(decoyCount); ++decoy) {
        // A note is drawn again only after the pool has been used up and refilled. If it is still
        // empty after that, no note qualifies, and the loop ends with fewer decoys.
        if (m_FloatingNotesPool.empty()) SetFloatingNotesWithMaxOffset(DecoyWindow);
        if (m_FloatingNotesPool.empty()) break;
        AddFloatingNote({{Random::TakeOne(m_FloatingNotesPool)}});
    }
    ShuffleFloatingNotes();
}

void ChordPressController::SetFloatingNotesWithMaxOffset(int offset) {
    const std::vector<Note>& chord = m_SolutionNotes.at(0).notes;
    const int start = NoteManager::Instance()->GetScaleNoteIndex(chord.front()) - offset;
    const int end = NoteManager::Instance()->GetScaleNoteIndex(chord.back()) + offset;
    m_FloatingNotesPool.clear();
    // Steps that fall below the bottom of the scale are added at the top. With the root at index
    // 1, the fifth at 5 and an offset of 3, the range -2 to 8 becomes 0 to 10, which is just as
    // wide. At the upper end nothing is made up for.
    AddToFloatingNotesPool(start, end - std::min(start, 0));
}

// Adds to what is in the pool, so a caller who wants a fresh one clears it first. The end index is
// included, and both ends are held within the scale.
void ChordPressController::AddToFloatingNotesPool(int scaleNotesStartIndex, int scaleNotesEndIndex) {
    const std::vector<Note>& scale = NoteManager::Instance()->ScaleNotes();
    for (int index = std::max(scaleNotesStartIndex, 0); index <= scaleNotesEndIndex && index < std::ssize(scale); ++index) {
        const bool isOfChord = std::ranges::count(m_SolutionNotes.at(0).notes, scale[index]) > 0;
        if (!isOfChord && IsPlayable(scale[index])) m_FloatingNotesPool.push_back(scale[index]);
    }
}

// ---- Hints

void ChordPressController::InitTutorials() {
    InitHints(EPuzzleTutorialType::ChordSpring, {.head = &m_SnakeController->Head().Owner()});
    PuzzleBaseController::InitTutorials();
}

void ChordPressController::InitNoteDragSnapTutorial() {
    // With all three slots fixed there is nothing to drag and so no hint.
    if (m_SongSnapControllers.empty()) return;
    const SnapController& slot = *m_SongSnapControllers.back();
    // NotNone relies on CreateFloatingNotes, which made a block for each open slot; this hint
    // can't be set up before that.
    InitHints(EPuzzleTutorialType::NoteDragSnap,
              {.block = &NotNone(FindFloatingNote(slot.GetCorrectNote(0)))->Owner(), .slot = &slot.Owner()});
}
