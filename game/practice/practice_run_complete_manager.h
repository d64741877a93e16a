#pragma once

#include "engine/objects/component.h"

// Shows the result of a practice run, and of the tutorial song, over the last puzzle.
class PracticeRunCompleteManager : public SingletonComponent<PracticeRunCompleteManager> {
public:
    void CreateActions();  // books the experience, and notes whether there is a card to show
    void Activate();
    bool IsFinishedWithActions() const { return m_IsFinishedWithActions; }

private:
    Routine ShowResult();

    bool m_HasCard = false, m_IsFinishedWithActions = false;
};
