/*
 * Gives a player a long history of practice runs, then times the making of a new run for each
 * theme and reports the slowest. A run takes shape over several frames, so the timed part starts
 * it and plays frames until it is ready.
 */
#include "game/practice/practice_mode_manager.h"
#include "game/practice/runs/practice_mode_analyze_manager.h"
#include "game/types/core_types.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"

// The slowest theme on Hard, with the frames that it waits, for a player who has 2,000 runs to count.
BENCH(practiceRun, 0.25) {
    Player player;
    player.GoTo(ESceneType::EmptyScene);
    PracticeModeManager& practice = *PracticeModeManager::Instance();
    const auto choose = [&](ELevelType theme) { practice.ApplyPreset({.theme = theme, .difficulty = ESongDifficulty::Hard}); };
    for (const ELevelType theme : PracticeThemes) {
        // Adding a run names no theme, so the theme is chosen first.
        choose(theme);
        for (int run = 0; run < 400; ++run) practice.AddPracticeRunData(true);
    }
    player.Wait(30);

    const auto makeRun = [&] {
        practice.CreatePracticeTracks();
        while (practice.IsCreatingTracks()) player.Frames();
        // A run that came out empty would be quick and pass for a good time.
        if (PracticeModeAnalyzeManager::Instance()->MapLevelCount() == 0) throw std::runtime_error("a run without puzzles");
    };
    double slowest = 0;
    for (const ELevelType theme : PracticeThemes) {
        choose(theme);
        slowest = std::max(slowest, SecondsPerCall(makeRun));
    }
    return {slowest, 1.0 / 60};
}
