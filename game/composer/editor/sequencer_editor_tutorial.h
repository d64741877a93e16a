#pragma once

#include "engine/objects/component.h"
#include "game/music/song/sequencer_song.h"
#include "game/types/composer_types.h"

class NoteGrid;
class TutorialButtonTap;
class TutorialTapSwipe;

// Teaches the grid in three steps: add a note, move it, remove it. Meanwhile the view stands still.
class SequencerEditorTutorial : public SingletonComponent<SequencerEditorTutorial> {
public:
    Ref<NoteGrid> grid;
    Ref<TutorialButtonTap> tapHint;
    Ref<TutorialTapSwipe> swipeHint;
    std::string messageTapToAdd, messageSwipeToDrag, messageTapToRemove;

    void Begin();  // in the open editor
    void End();
    void ActivateTutorialStep();
    void DeactivateTutorial(bool immediate);

    ETutorialStep CurrentTutorialStep() const { return m_Step; }
    bool IsRunning() const { return m_Step != ETutorialStep::Invalid; }
    bool IsUnderMessage(float rowsFromBottom) const;  // no note may be left there

protected:
    void OnStart() override;

private:
    Routine NextTutorialStep(ETutorialStep doneStep, GridNote note);
    void PointAt(Vector2 place, const std::string& message);
    void ShowSwipe(Vector2 place);

    ETutorialStep m_Step = ETutorialStep::Invalid;
    GridNote m_Note;  // that the step before has left
};
