#pragma once

#include "engine/objects/component.h"
#include "game/music/song/sequencer_song.h"
#include "game/types/composer_types.h"

class NoteGrid;
class TutorialButtonTap;
class TutorialTapSwipe;

// Teaches the grid in three steps: add a note, move it, remove it. Meanwhile the view stands still.
// It is given once, on an empty track, and ends early where its message is closed or its note is gone.
class SequencerEditorTutorial : public SingletonComponent<SequencerEditorTutorial> {
public:
    bool isOffered = false;
    Ref<NoteGrid> grid;
    Ref<TutorialButtonTap> tapHint;
    Ref<TutorialTapSwipe> swipeHint;
    std::string messageTapToAdd, messageSwipeToDrag, messageTapToRemove;

    void BeginIfDue();  // as the editor opens
    void End();
    void ActivateTutorialStep();
    void DeactivateTutorial(bool immediate);

    ETutorialStep CurrentTutorialStep() const { return m_Step; }
    bool IsRunning() const { return m_Step != ETutorialStep::Invalid; }
    bool IsUnderMessage(GridNote note) const;  // none may be left there

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void NextTutorialStep(ETutorialStep doneStep, GridNote note);
    Routine OpenStep(ETutorialStep step);
    bool IsNoteInView() const;
    void PointAt(Vector2 place, const std::string& message);
    void ShowSwipe(Vector2 place);

    ETutorialStep m_Step = ETutorialStep::Invalid;
    GridNote m_Note;  // that the step before has left
    bool m_IsShown = false;
};
