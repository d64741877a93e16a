#pragma once

#include "game/music/theory/scale.h"
#include "game/practice/runs/beat_plan.h"

// Composes one run from the options. The run's scale must be the current one, since tracks count its rows.
class RunComposer {
public:
    RunComposer(const PracticeOptions& options, RunVariety& variety, int completedRuns);

    PracticeRun Compose();

private:
    using Group = std::vector<Note>;  // a note, an interval or a chord; empty for a rest
    using Slots = std::vector<BeatPlan::Slot>;

    // Where a pattern is played.
    struct Placing {
        const Scale* scale;
        int startBar = 0, octaves = 0;
        bool isLowered = false;  // all but its first note an octave down
    };

    BeatPlan PlanBeats(int slots);
    int Beats() const { return BeatsPerBar(m_Options.CurrentTimeSignature()); }
    bool IsPlayable(const Group& group) const;
    Group Stack(const Scale& scale, int index) const;  // with what the theme puts on top of that note
    void AddTrack(const Slots& slots, const std::vector<Group>& groups);

    // ---- A scale, and a pattern
    void CreateScaleTrack();
    void CreatePatternMelodyTrack(const MelodyPattern& pattern);
    int GetMelodyPatternArrayCountMax(const MelodyPattern& pattern) const;
    bool ChooseLoweredForm(const MelodyPattern& pattern);
    std::vector<Group> PatternGroups(const MelodyPattern& pattern, size_t count, Placing placing) const;

    // ---- By chance (random_runs.cpp)
    int GetRandomInterval() const;
    void CreateRandomMelodyTracks();
    int DrawUniqueBudget();
    Group DrawGroup() const;
    Group DrawDrum() const;
    Group NextRandomGroup(std::vector<Group>& heard, int& budget) const;

    const PracticeOptions& m_Options;
    RunVariety& m_Variety;
    const int m_CompletedRuns;
    const ELevelType m_Theme;
    const std::string m_Instrument;
    std::vector<int> m_UpperNotes;  // of each group, in steps of the scale above its lowest
    PracticeRun m_Run;
};
