/*
 * Builds an interval puzzle from its data: chooses the two notes, pins the lower one, opens a slot
 * for the upper one and lays out the answer among decoys. Create does this in a fixed order,
 * because the blocks must exist before the answer's block can be looked up, and the mole needs its
 * notes before the introduction rings them. The introduction starts after a short delay and
 * repeats until SetIsIntroDictation(false).
 */
#include "game/puzzle/types/interval/interval_controller.h"

#include "engine/data/numbers.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/bird/birdie_spawner.h"
#include "game/puzzle/types/interval/interval_animal_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

COMPONENT(IntervalController, HarmonyPuzzleController)

namespace {

constexpr float IntroDictationDelay = 0.75f;
constexpr size_t LeastBlocksForJokers = 3;
constexpr Vector2 StairStep{40, 18};  // units of the canvas
constexpr float StairsHeight = 72, SilentStairAlpha = 0.3f;

}  // namespace

void IntervalController::Create(const PuzzleIntervalData& puzzleDetails) {
    // The count includes the answer's block. Unreadable text counts as 1; in practice mode the sum
    // below gives at least two blocks, the answer and one decoy.
    int blockCount = Numbers::ParseInt(puzzleDetails.floatingNotes).value_or(1) + ExtremeDecoyCount(puzzleDetails);
    if (SongDataManager::IsCurrentlyPracticeMode()) {
        blockCount = 1 + std::max(PracticeModeManager::Instance()->GetExtraFloatingNotes(ELevelType::Interval), 1);
    }
    Init();

    Note lower = puzzleDetails.mySongIntervalNote1, upper = puzzleDetails.mySongIntervalNote2;
    if (!puzzleDetails.isMySongPuzzle) {
        lower = TakeRoot(PuzzleDataUtils::GetIntervalPuzzleRootNote(puzzleDetails));
        // Intervals are counted from 1, so "3" means two scale steps above the lower note.
        // Unreadable text falls back to 1, which makes both notes the same.
        upper = ScaleNoteAbove(lower, Numbers::ParseInt(puzzleDetails.interval).value_or(1) - 1);
    }
    m_SolutionNotes = {NoteGroup{{lower, upper}}};
    CreateFixedNoteAndSlot(lower, upper);

    const std::vector<Note> notes = ChooseFloatingNotes(lower, upper, 1 + DecoysWithinLimit(blockCount - 1));
    for (const Note note : notes) {
        NoteObject& block = AddFloatingNote({{note}});
        // Looks at the blocks really found, not at the number asked for. The answer's block is
        // left out, so it stays an ordinary note.
        if (note != upper && notes.size() >= LeastBlocksForJokers) block.SetAsJokerNote();
    }
    ShuffleFloatingNotes();
    m_SolutionNoteObject = &NotNone(FindFloatingNote(upper))->Owner();
    m_IntervalAnimalController->SetAnswer(m_SolutionNotes.front().notes);
    InitAsLastThing();
    ShowName(m_SolutionNotes.front());
    m_Avatar->Init(*this);
    SetIsIntroDictation(true);
}

// The stairs hang on the label of the puzzle screen, not on this object, so they have to be
// removed by hand. Some may already be gone with their parent.
void IntervalController::OnDestroy() {
    for (const Ref<Object>& stair : m_Stairs) {
        if (stair) stair->Destroy();
    }
}

// For those who can't read, a stair for each step of the scale stands before it; the first and the last one sound.
void IntervalController::ShowName(const NoteGroup& interval) {
    const std::string name = NoteManager::Instance()->GetIntervalPuzzleName(interval.notes.back() - interval.notes.front());
    if (name.empty()) return;
    PuzzleScreenController::Instance()->EnablePuzzleInfoText(true, name);

    Text& label = *PuzzleScreenController::Instance()->textPuzzleInfo;
    const int count = NoteManager::Instance()->GetIntervalBetweenNotes(interval);
    // Up to four stairs rise by 18 each; from five on they share the height of 72, so five rise by
    // 14.4.
    const float rise = std::min(StairStep.y, StairsHeight / count);
    for (int step = 0; step < count; ++step) {
        Object& stair = *NotNone(Instantiate("puzzle/interval_stair", {.parent = &label.Owner()}));
        // The flight ends one step left of the text and is centred on its height: three stairs
        // stand 120, 80 and 40 units from the text's left edge, at -18, 0 and 18.
        stair.SetLocalPosition({-label.RenderedWidth() / 2 - (count - step) * StairStep.x, (step - (count - 1) / 2.f) * rise});
        stair.Get<Image>()->color = label.color.WithAlpha(step == 0 || step == count - 1 ? 1 : SilentStairAlpha);
        m_Stairs.push_back(&stair);
    }
}

// Expects a spawner and a slot among the children of this object. The mole gets both the block and
// the slot, for its guides and for playing the child's answer.
void IntervalController::CreateFixedNoteAndSlot(Note lower, Note upper) {
    const Vector3 place = Owner().GetInChildren<BirdieIntervalSpawner>()->FixedNotePosition();
    NoteObject& fixed = *CreateFixedNote(place, lower).Get<NoteObject>();
    fixed.SetNoteLength(1);
    fixed.RefreshNoteFace();
    m_IntervalAnimalController->SetFixedNote(&fixed);

    SnapController& slot = *Owner().GetInChildren<SnapController>();
    AddSlot(slot, upper);
    m_IntervalAnimalController->SetSnapController(&slot);
}

// May return fewer than count notes. With count 4 and the third step above unplayable, one is
// missing, so a single try is made two steps below upper. If that is the pinned lower note or is
// unplayable too, three notes remain.
std::vector<Note> IntervalController::ChooseFloatingNotes(Note lower, Note upper, int count) {
    std::vector<Note> notes{upper};  // whatever the scale and the instrument have: without it there is no answer
    for (int step = 1; step < count; ++step) {
        const Note note = ScaleNoteAbove(upper, step);
        if (IsPlayable(note)) notes.push_back(note);
    }
    const int missing = count - std::ssize(notes);
    for (int attempt = 1; attempt <= missing; ++attempt) {
        const Note note = ScaleNoteAbove(upper, -2 * attempt);
        if (note != lower && IsPlayable(note)) notes.push_back(note);
    }
    return notes;
}

void IntervalController::SetIsIntroDictation(bool isIntro) {
    // A call that changes nothing stops here, so the introduction is not started twice.
    if (std::exchange(m_IsIntroDictation, isIntro) == isIntro) return;
    if (isIntro) {
        StartIntroDictation(IntroDictationDelay);
    } else {
        // The pending start has to go as well: if the introduction ends within the delay, the loop
        // would otherwise begin afterwards.
        StopRoutines("StartIntroDictation");
        m_IntervalAnimalController->EnableRepeatPlay(false);
    }
}

Routine IntervalController::StartIntroDictation(float delayTime) {
    co_await Seconds(delayTime);
    m_IntervalAnimalController->EnableRepeatPlay(true);
}

// Both hints point at objects that Create makes, so they can be shown only after it.
void IntervalController::InitIntervalTapTutorial() {
    InitHints(EPuzzleTutorialType::IntervalDoubleTap, {.block = m_SolutionNoteObject, .fixedBlock = m_FixedNoteTransforms.at(0)});
}

void IntervalController::InitNoteDragSnapTutorial() {
    InitHints(EPuzzleTutorialType::NoteDragSnap, {.block = m_SolutionNoteObject, .slot = &m_SongSnapControllers.at(0)->Owner()});
}
