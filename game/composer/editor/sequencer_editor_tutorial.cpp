/*
 * Leads a player through adding, moving and removing one note, driven by the grid's own events.
 * OpenStep sets the step, waits behind a blocker and then asks the main screen to activate its
 * tutorials; ActivateTutorialStep is what shows the hint and message of the current step. The
 * matching grid event reaches NextTutorialStep, which saves the step as done, remembers the note
 * and opens the next one. Meanwhile OnFrame watches for a closed message or a lost note. m_Step
 * tells whether the tutorial runs, m_IsShown whether its hint is up, and the two differ during the
 * wait between steps.
 */
#include "game/composer/editor/sequencer_editor_tutorial.h"

#include "game/composer/editor/note_grid.h"
#include "game/composer/editor/sequencer_screen_track_editor.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/composer/sequencer_track.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/tutorials/taps/tutorial_tap_swipe.h"
#include "game/ui/bubbles/common_message_box_manager.h"
#include "game/ui/popups/blockers.h"

COMPONENT(SequencerEditorTutorial, Component, isOffered, grid, tapHint, swipeHint, messageTapToAdd, messageSwipeToDrag,
          messageTapToRemove)

namespace {
constexpr float MessageHeight = 200;  // pixels
constexpr float SwipeSteps = 12;
constexpr float StepPause = 0.3f;  // seconds

CommonMessageBoxManager& MessageBox() { return *CommonMessageBoxManager::Instance(); }
const std::vector<GridNote>& Notes() { return SequencerScreenTrackEditor::Instance()->Track().Notes(); }
Vector2 MiddleOf(GridNote note) { return {float(note.gridX) + float(note.length) / 2, float(note.gridY) + 0.5f}; }
}  // namespace

void SequencerEditorTutorial::OnStart() {
    // The listeners stay for good, as NextTutorialStep ignores an event that doesn't belong to the
    // current step.
    grid->onNoteAdded.Add(this, [this](GridNote note) { NextTutorialStep(ETutorialStep::TapToAddNote, note); });
    grid->onNoteDropped.Add(this, [this](GridNote note) { NextTutorialStep(ETutorialStep::SwipeToDragNote, note); });
    grid->onNoteRemoved.Add(this, [this](GridNote note) { NextTutorialStep(ETutorialStep::TapToRemoveNote, note); });
    SceneLauncher::OnStartLoading().Add(this, [this] { End(); });  // the message lies on a shared canvas
}

void SequencerEditorTutorial::OnFrame() {
    // Between steps the message is hidden on purpose; without this check that would be taken for
    // the player closing it.
    if (!m_IsShown) return;
    // The first step has no note to lose yet, and one in the hand isn't counted as lost.
    const bool hasLostNote = m_Step != ETutorialStep::TapToAddNote && !grid->IsHoldingNote() && !IsNoteInView();
    if (MessageBox().IsVisible() && !hasLostNote) return;
    SaveManager::Instance()->SetTutorialSequencerEditor(m_Step, false);
    // Hiding it here lets the message go with its animation: End() would hide it at once, but
    // finds m_IsShown already cleared. The step must be saved before End() resets it.
    DeactivateTutorial(false);
    End();
}

void SequencerEditorTutorial::BeginIfDue() {
    const bool isDue = isOffered && SaveManager::Instance()->IsTutorialSequencerEditorTapToAdd();
    if (isDue && Notes().empty()) OpenStep(ETutorialStep::TapToAddNote);
}

void SequencerEditorTutorial::End() {
    if (!IsRunning()) return;
    DeactivateTutorial(true);
    // OpenStep may still be waiting with the blocker up, and once the step is Invalid it returns
    // without hiding it.
    BlockerMaskFront::Instance()->Hide();
    m_Step = ETutorialStep::Invalid;
}

void SequencerEditorTutorial::ActivateTutorialStep() {
    m_IsShown = IsRunning();
    const GridView& view = grid->View();
    if (m_Step == ETutorialStep::TapToAddNote) {
        const Vector2 middle = view.ToPlace(view.area / 2);
        // Rounds down to the start of a column, where a tap would place a note: with columns of 4
        // steps, 37.2 becomes 36 and the hint points at 38, the middle of that note.
        const int column = static_cast<int>(middle.x) / view.columnSteps * view.columnSteps;
        PointAt(MiddleOf({column, static_cast<int>(middle.y), view.columnSteps}), messageTapToAdd);
    }
    if (m_Step == ETutorialStep::SwipeToDragNote) ShowSwipe(MiddleOf(m_Note));
    if (m_Step == ETutorialStep::TapToRemoveNote) PointAt(MiddleOf(m_Note), messageTapToRemove);
}

void SequencerEditorTutorial::PointAt(Vector2 place, const std::string& message) {
    tapHint->Owner().SetPositionXY(grid->WorldPointOf(place));
    tapHint->ManualActivate();
    MessageBox().ShowBottom(message, false);
}

void SequencerEditorTutorial::ShowSwipe(Vector2 place) {
    const GridView& view = grid->View();
    // The swipe is 12 steps long, or a third of the visible steps if that is less: with 24 in view
    // it is 8. It goes away from the nearer side, so its end stays in view.
    const Vector2 way{std::min(SwipeSteps, view.area.x / view.Cell().x / 3), 0};
    const Vector2 end = view.ToPoint(place).x < view.area.x / 2 ? place + way : place - way;
    const Object& parent = *swipeHint->Owner().Parent();
    swipeHint->Owner().SetPositionXY(grid->WorldPointOf(place));
    swipeHint->SetSwipeAnchoredPositions(parent.ToLocal(grid->WorldPointOf(place)).XY(),
                                         parent.ToLocal(grid->WorldPointOf(end)).XY());
    swipeHint->ManualActivate();
    MessageBox().ShowBottom(messageSwipeToDrag, false);
}

void SequencerEditorTutorial::DeactivateTutorial(bool immediate) {
    // The message box is shared, so it is hidden only if this tutorial has shown it. Repeated
    // calls do nothing.
    if (!std::exchange(m_IsShown, false)) return;
    tapHint->ManualDeactivate();
    swipeHint->ManualDeactivate();
    MessageBox().Hide(immediate);
}

bool SequencerEditorTutorial::IsNoteInView() const {
    const GridView& view = grid->View();
    // Only the middle of the note's first step counts, and only sideways; its height in the view
    // isn't checked.
    const float start = view.ToPoint({float(m_Note.gridX) + 0.5f, 0}).x;
    return std::ranges::count(Notes(), m_Note) > 0 && start > 0 && start < view.area.x;
}

bool SequencerEditorTutorial::IsUnderMessage(GridNote note) const {
    return m_IsShown && m_Step == ETutorialStep::SwipeToDragNote && grid->View().ToPoint(MiddleOf(note)).y < MessageHeight;
}

void SequencerEditorTutorial::NextTutorialStep(ETutorialStep doneStep, GridNote note) {
    if (m_Step != doneStep) return;
    DeactivateTutorial(false);
    SaveManager::Instance()->SetTutorialSequencerEditor(doneStep, false);
    m_Note = note;
    if (doneStep == ETutorialStep::TapToRemoveNote) return End();
    // Relies on the steps being numbered in the order in which they are taught.
    OpenStep(static_cast<ETutorialStep>(int(doneStep) + 1));
}

Routine SequencerEditorTutorial::OpenStep(ETutorialStep step) {
    m_Step = step;
    BlockerMaskFront::Instance()->Show();
    co_await Seconds(MessageBox().GetAnimationDuration() + StepPause);
    // End() may have been called during the wait.
    if (!IsRunning()) co_return;
    BlockerMaskFront::Instance()->Hide();
    SequencerScreenMain::Instance()->ActivateTutorials();
}
