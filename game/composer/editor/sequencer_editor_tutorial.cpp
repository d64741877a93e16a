#include "game/composer/editor/sequencer_editor_tutorial.h"

#include "game/composer/editor/note_grid.h"
#include "game/core/save/save_manager.h"
#include "game/tutorials/taps/tutorial_tap_swipe.h"
#include "game/ui/bubbles/common_message_box_manager.h"
#include "game/ui/popups/blockers.h"

COMPONENT(SequencerEditorTutorial, Component, grid, tapHint, swipeHint, messageTapToAdd, messageSwipeToDrag, messageTapToRemove)

namespace {
constexpr float MessageRows = 2;
constexpr float SwipeSteps = 12;
constexpr float StepPause = 0.3f;  // seconds

CommonMessageBoxManager& MessageBox() { return *CommonMessageBoxManager::Instance(); }
Vector2 MiddleOf(GridNote note) { return {float(note.gridX) + float(note.length) / 2, float(note.gridY) + 0.5f}; }
}  // namespace

void SequencerEditorTutorial::OnStart() {
    grid->onNoteAdded.Add(this, [this](GridNote note) { NextTutorialStep(ETutorialStep::TapToAddNote, note); });
    grid->onNoteDropped.Add(this, [this](GridNote note) { NextTutorialStep(ETutorialStep::SwipeToDragNote, note); });
    grid->onNoteRemoved.Add(this, [this](GridNote note) { NextTutorialStep(ETutorialStep::TapToRemoveNote, note); });
}

void SequencerEditorTutorial::Begin() {
    m_Step = ETutorialStep::TapToAddNote;
    ActivateTutorialStep();
}

void SequencerEditorTutorial::End() {
    DeactivateTutorial(true);
    m_Step = ETutorialStep::Invalid;
}

void SequencerEditorTutorial::ActivateTutorialStep() {
    const GridView& view = grid->View();
    if (m_Step == ETutorialStep::TapToAddNote) {
        const Vector2 middle = view.ToPlace(view.area / 2);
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
    const Vector2 way{std::min(SwipeSteps, view.area.x / view.Cell().x / 3), 0};
    const Vector2 end = view.ToPoint(place).x < view.area.x / 2 ? place + way : place - way;
    const Object& parent = *swipeHint->Owner().Parent();
    swipeHint->Owner().SetPositionXY(grid->WorldPointOf(place));
    swipeHint->SetSwipeAnchoredPositions(parent.ToLocal(grid->WorldPointOf(place)).XY(), parent.ToLocal(grid->WorldPointOf(end)).XY());
    swipeHint->ManualActivate();
    MessageBox().ShowBottom(messageSwipeToDrag, false);
}

void SequencerEditorTutorial::DeactivateTutorial(bool immediate) {
    if (!IsRunning()) return;
    tapHint->ManualDeactivate();
    swipeHint->ManualDeactivate();
    MessageBox().Hide(immediate);
}

bool SequencerEditorTutorial::IsUnderMessage(float rowsFromBottom) const {
    return m_Step == ETutorialStep::SwipeToDragNote && rowsFromBottom + 0.5f <= MessageRows;
}

Routine SequencerEditorTutorial::NextTutorialStep(ETutorialStep doneStep, GridNote note) {
    if (m_Step != doneStep) co_return;
    DeactivateTutorial(false);
    SaveManager::Instance()->SetTutorialSequencerEditor(doneStep, false);
    m_Note = note;
    m_Step = doneStep == ETutorialStep::TapToRemoveNote ? ETutorialStep::Invalid : static_cast<ETutorialStep>(int(doneStep) + 1);
    if (!IsRunning()) co_return;
    BlockerMaskFront::Instance()->Show();
    co_await Seconds(MessageBox().GetAnimationDuration() + StepPause);
    BlockerMaskFront::Instance()->Hide();
    ActivateTutorialStep();
}
