#pragma once

#include <map>

#include "game/practice/options/practice_options.h"
#include "game/practice/runs/practice_run.h"

// The rhythm of a run: which beats hold one note, and which several short ones. It gets busier with each good run that the
// player has made with these options; after the last step of that ladder it is left to chance.
class BeatPlan {
public:
    // One note, interval or chord, played `count` times.
    struct Slot {
        int start = 0, steps = 0, count = 1;
    };
    struct Demand {
        int slots = 0, completedRuns = 0;
    };

    BeatPlan(const PracticeOptions& options, RunVariety& variety, Demand demand);

    bool IsPlayerProgress() const { return m_IsPlayerProgress; }
    std::vector<Slot> FillBars(int bars);  // for one track
    std::vector<Slot> FillScale();         // all slots, wherever the last one ends

private:
    void PrepareRandomNoteLength(RunVariety& variety, int completedRuns);
    void ClearRandomNoteLength();
    int GetRandomNoteLength();
    bool SetEasyOrder(Demand demand);
    bool SetProgressOrder(Demand demand);
    int NextProgressLength(std::vector<int>& usedLengths);
    Slot MakeSlot(int start, int length);
    const PuzzleSlotFillOption* GetPuzzleSlotFillOption(int length);

    const PracticeOptions* m_Options;
    std::vector<int> m_Order;  // the length code of each slot
    PracticeNoteLength m_Lengths;
    std::map<int, int> m_Used;  // notes of each length code in these two bars
    int m_MostEighths = 0;
    std::vector<PuzzleSlotFillOption> m_ProgressOptions;
    bool m_IsPlayerProgress = false;
};
