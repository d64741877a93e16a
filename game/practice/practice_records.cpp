// The PracticeModeManager's records of runs: one key of the save for each.

#include <map>
#include <set>

#include "engine/data/numbers.h"
#include "engine/data/preferences.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/json_utils.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/statistics/server_player_statistics.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"

namespace {
// Stored runs are found by this prefix, so changing it would leave them behind.
constexpr std::string_view RunKey = "PracticeRunData_";  // and its number
// The older list is read from the save and converted; the oldest key is only removed from the
// backend.
constexpr std::string_view OlderListKey = "PlayerPracticeRunsData", OldestKey = "PracticePlayerData";
constexpr int OlderExtraSlots = 6, MostRuns = 500'000;
constexpr float LongestWait = 0.5f;  // seconds

SaveManager& Save() { return *SaveManager::Instance(); }

// Slot 0 has the bare key and slot 3 ends in 3; up to slot 6 that makes seven keys.
std::string OlderKey(int slot) { return slot == 0 ? std::string(OlderListKey) : Join(OlderListKey, slot); }

// Of the unreadable ones too: no run may take their place.
std::set<int> StoredNumbers() {
    // The set keeps the numbers in rising order: LoadPracticeRunData gets its records sorted by
    // it, and NextNumber finds the highest at the end.
    std::set<int> numbers;
    for (const auto& [key, value] : Preferences::WithPrefix(RunKey)) {
        // A key whose ending is no number becomes −1 and is dropped by the next line.
        const int number = Numbers::ParseInt(std::string_view(key).substr(RunKey.size())).value_or(-1);
        if (number >= 0 && number < MostRuns) numbers.insert(number);
    }
    return numbers;
}

int NextNumber() {
    const std::set<int> numbers = StoredNumbers();
    // One more than the highest, not the count: with 0, 1 and 5 stored the next is 6, so gaps stay
    // open and no stored run is overwritten.
    return numbers.empty() ? 0 : *numbers.rbegin() + 1;
}

void StoreRun(PlayerPracticeRunData& run, int number) {
    // Load tidies some of the texts, so it must run before Json() for the save to get the tidied
    // form.
    run.Load();
    run.storageIndex = number;
    Save().SaveData(Join(RunKey, number), run.Json());
}

// Older versions kept all runs in a few lists. False where there was none.
bool AppendOlderForms(std::vector<PlayerPracticeRunData>& runs) {
    bool hadOlderForms = false;
    for (int slot = 0; slot <= OlderExtraSlots; ++slot) {
        const std::string text = Save().FetchData(OlderKey(slot));
        auto older = text.empty() ? std::nullopt : JsonUtils::FromJson<PlayerPracticeRunData>(text, OlderKey(slot));
        // A list that is empty or can't be read stays in the save as it is.
        if (!older) continue;
        hadOlderForms = true;
        std::set<std::string> ids;
        // Gathered again for each slot, so a run that an earlier list or an unfinished conversion
        // has already stored isn't added twice.
        for (const PlayerPracticeRunData& run : runs) ids.insert(run.practiceRunId + run.timestamp);
        // Asked once for each list and then counted on, as each call searches the save's keys.
        int number = NextNumber();
        for (PlayerPracticeRunData& run : *older) {
            if (ids.contains(run.practiceRunId + run.timestamp)) continue;
            StoreRun(run, number++);
            runs.push_back(run);
        }
        // Emptied only after its runs are stored: if the game ends in between, the list is still
        // there next time.
        Save().SaveData(OlderKey(slot), "", true);
    }
    return hadOlderForms;
}

bool HasSameOptions(const PlayerPracticeRunData& run, const PracticeOptions& options, const std::string& pattern) {
    // Theme and difficulty must match for every run. Stairs then compares just the number of
    // notes, whatever the scale and key; a pattern theme needs the same scale, key and pattern
    // name; for other themes nothing more is asked.
    if (run.Theme() != options.CurrentGameType() || run.Difficulty() != options.CurrentDifficulty()) return false;
    const bool isSameKey = run.ScaleType() == options.CurrentScaleType() && run.ScaleKey() == options.CurrentScaleKey();
    switch (run.Theme()) {
        case ELevelType::Stairs: return run.ScaleNoteAmount() == options.CurrentScaleNoteAmount();
        case ELevelType::Melody: return isSameKey && run.melodyPattern == pattern;
        case ELevelType::Interval: return isSameKey && run.intervalProgression == pattern;
        case ELevelType::Chord: return isSameKey && run.chordProgression == pattern;
        default: return true;
    }
}
}  // namespace

void PracticeModeManager::LoadPracticeRunData() {
    // Without this, reading again after a reconnection would double the records.
    m_Records.clear();
    for (const int number : StoredNumbers()) {
        auto run = PlayerPracticeRunData::Parse(Save().FetchData(Join(RunKey, number)));
        // Such a run is left out of the records, but its key remains and its number stays taken.
        if (!run) continue;
        run->storageIndex = number;
        m_Records.push_back(std::move(*run));
    }
    // Without older lists no routine starts, and there is nothing for IsBusy() to wait for.
    if (!AppendOlderForms(m_Records)) return;
    // The converted runs are flushed to the save before the backend is told to drop the lists they
    // came from.
    Save().FlushData();
    m_Converting = RemoveOlderFormsFromBackend();
}

Routine PracticeModeManager::RemoveOlderFormsFromBackend() {
    ServerManager& server = *ServerManager::Instance();
    server.RemoveFromDatabase(OldestKey);
    for (int slot = 0; slot <= OlderExtraSlots; ++slot) server.RemoveFromDatabase(OlderKey(slot));
    while (server.IsSavingToDatabase()) co_await ServiceStep();
}

int PracticeModeManager::GetProgressCompletedRuns() const {
    const std::string pattern = GetPresetDescription(CurrentGameType());
    return static_cast<int>(std::ranges::count_if(m_Records, [&](const PlayerPracticeRunData& run) {
        // With the default limit of 1, a completed run with no mistake or one counts, and one with
        // two doesn't.
        return run.IsCompleted() && run.Mistakes() <= mistakesToProgressMax && HasSameOptions(run, *this, pattern);
    }));
}

void PracticeModeManager::AddPracticeRunData(bool isCompleted) {
    // A run without an id never counts as recorded. A completed run is added even if its id is
    // there already, so a run that was left and then solved has two records.
    const bool isRecorded = !m_RunId.empty() && std::ranges::count(m_Records, m_RunId, &PlayerPracticeRunData::practiceRunId) > 0;
    if (isRecorded && !isCompleted) return;  // it was left when it was solved already
    PlayerPracticeRunData run = MakeRecord(isCompleted);
    // StoreRun comes first because it sets the number and the typed values, which the copy in
    // m_Records and the push both need.
    StoreRun(run, NextNumber());
    m_Records.push_back(run);
    m_Pushing = PushRecord(std::move(run));
}

PlayerPracticeRunData PracticeModeManager::MakeRecord(bool isCompleted) const {
    const ELevelType theme = CurrentGameType();
    const auto timer = PuzzleLevelTimer::Instance();
    // Fills only the texts. The getters of the record answer properly after StoreRun has called
    // Load.
    PlayerPracticeRunData run;
    run.practiceRunId = m_RunId;
    run.instrument = Enum::Name(CurrentInstrument());
    run.theme = Enum::Name(theme);
    run.difficulty = Enum::Name(CurrentDifficulty());
    run.timeSignature = Enum::Name(CurrentTimeSignature());
    run.tempo = Join(static_cast<int>(CurrentTempo()));
    run.completed = isCompleted ? "True" : "False";
    run.mistakes = Join(GameController::Instance()->currentMistakes);
    // Without a level timer the play time is stored as 0.
    run.playTime = Numbers::General(timer ? timer->MyLevelTime() : 0);
    run.timestamp = Join(Clock::UtcNow().ticks);
    // This theme has no scale to describe; Load fills in Major and 0.
    if (theme == ELevelType::RiverMelody) return run;

    // The scale is stored as its text on the screen, which Load reads through GetScaleType, and
    // the key as a number. Both forms have to fit what Load expects.
    run.scaleType = GetScaleDescription();
    run.scaleKey = Join(ToInt(CurrentScaleKey()));
    if (theme == ELevelType::Stairs) {
        run.scaleNoteAmount = Join(CurrentScaleNoteAmount());
        run.scaleNoteType = GetScaleNoteTypeDescription();
    } else if (theme == ELevelType::Melody) {
        run.melodyPattern = GetMelodyPresetDescription();
    } else if (theme == ELevelType::Interval) {
        run.intervalProgression = GetIntervalPresetDescription();
        // The interval comes from the run itself, since the option may have been left to chance.
        run.intervalDegree = GetIntervalDegreeDescription(CurrentPracticeRunIntervalDegree());
    } else {
        run.chordProgression = GetChordPresetDescription();
    }
    return run;
}

// The push goes on by itself, and one that fails is made up for later: a child isn't kept waiting for a slow line.
Routine PracticeModeManager::PushRecord(PlayerPracticeRunData record) {
    ServerPlayerStatistics& statistics = *ServerPlayerStatistics::Instance();
    // `record` is held by value, so the routine keeps its own copy after AddPracticeRunData has
    // returned. The statistics use the same number as the save.
    statistics.PushPracticeData(record, record.storageIndex);
    // Ends when the saving is done or after half a second, whichever comes first: with frames of
    // 0.25 seconds that is two frames at most. Unscaled time keeps the limit true when the game is
    // paused or slowed.
    for (float waited = 0; waited < LongestWait; waited += Time::UnscaledDelta()) {
        if (!ServerManager::Instance()->IsSavingToDatabase() && !statistics.IsOccupied()) break;
        co_await Frame();
    }
}
