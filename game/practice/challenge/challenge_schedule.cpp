/*
 * Reads the backend's text into a list of challenge weeks. Split cuts the text into JSON lists,
 * whose records refer to each other by ID: a week's ID finds its row of themes and its row of
 * presets, and each preset number then finds a record in the list of its theme. Faulty input is
 * met with defaults, empty days or left-out weeks, so one bad record doesn't cost the rest of the
 * schedule.
 */
#include "game/practice/challenge/challenge_schedule.h"

#include "engine/data/json.h"
#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/types/instrument_type.h"

namespace {
constexpr std::string_view Separator = "...";
constexpr int DaysWithRuns = 7, DefaultTempo = 125;

// The lists of the text, in their order; the presets of the themes follow, in the order of PracticeThemes.
enum EList : size_t { Weeks, DayThemes, DayPresets, FirstPresets, ListCount = FirstPresets + PracticeThemes.size() };
using Lists = std::array<JsonDocument, ListCount>;

// Each pass cuts off one list. From "[1]...[2]" the first pass takes 3 characters and removes 6,
// and the second takes the remaining 3.
Lists Split(std::string_view text) {
    Lists lists;
    for (JsonDocument& list : lists) {
        // Without a further separator find gives npos, and the minimum turns that into the rest of
        // the text.
        const size_t end = std::min(text.find(Separator), text.size());
        list = JsonDocument(text.substr(0, end));
        // A piece that isn't a list, or is missing, becomes an empty one, so the lookups find
        // nothing there and need no check of their own.
        if (!list.Root().IsList()) list = JsonDocument("[]");
        text.remove_prefix(std::min(end + Separator.size(), text.size()));
    }
    return lists;
}

// Numbers are read by way of their text; whatever yields none, or doesn't parse, gives the
// fallback.
int NumberOf(Json value, int otherwise = 0) { return Numbers::ParseInt(value.AsText().value_or("")).value_or(otherwise); }

// The first record with the ID wins, and an empty value tells that there is none.
Json WithId(const JsonDocument& list, int id) {
    for (const auto [key, record] : list.Root()) {
        if (NumberOf(record["ID"]) == id) return record;
    }
    return {};
}

// "2024-3-4"
std::optional<DateTime> DateOf(std::string_view text) {
    const auto parts = Unicode::Split(text, "-");
    // Anything but three parts gives no date. A part that isn't a number is passed on as 0.
    if (parts.size() != 3) return {};
    const auto number = [&](int place) { return Numbers::ParseInt(parts[place]).value_or(0); };
    return DateTime::From(number(0), number(1), number(2));
}

Note KeyOf(std::string_view name) {
    // Tries the twelve keys from C1 to B1 by their displayed names; an unknown name falls back to
    // C1.
    for (Note key = Note::C1; key <= Note::B1; key = key + 1) {
        if (NoteManager::GetScaleKeySimpleText(key) == name) return key;
    }
    return Note::C1;
}

PracticePreset PresetOf(ELevelType theme, Json record) {
    const PracticeOptions& practice = *PracticeModeManager::Instance();
    PracticePreset preset{.theme = theme,
                          .difficulty = practice.GetDifficulty(record["Difficulty"].Text()),
                          .instrument = Enum::Parse<EInstrumentType>(record["Instrument"].Text()),
                          .timeSignature = practice.GetTimeSignature(record["Time_Signature"].Text()),
                          .tempo = static_cast<float>(NumberOf(record["Tempo"], DefaultTempo))};
    // A theme reads only the fields that apply to it, and the others keep the defaults of
    // PracticePreset. This one needs no scale, pattern or interval.
    if (theme == ELevelType::RiverMelody) return preset;
    preset.scaleType = practice.GetScaleType(record["Scale_Type"].Text());
    preset.scaleKey = KeyOf(record["Key"].Text());
    if (theme == ELevelType::Stairs) {
        preset.scaleNoteAmount = NumberOf(record["Number_of_Steps"]);
        preset.scaleNoteType = practice.GetScaleNoteType(record["Scale_Elements"].Text());
    }
    // The field that names the pattern depends on the theme: "Pattern" for Melody, "Progression"
    // for the others that get here.
    preset.patternIndex = practice.GetPatternIndex(theme, record[theme == ELevelType::Melody ? "Pattern" : "Progression"].Text());
    // The interval is looked up by difficulty, so the preset's difficulty has to be set before.
    preset.intervalDegreeIndex = practice.GetIntervalDegreeIndex(preset.difficulty, record["Interval_Degree"].Text());
    return preset;
}

std::optional<PracticePreset> FindPreset(const Lists& lists, ELevelType theme, int id) {
    const size_t list = FirstPresets + PlaceOfTheme(theme);
    // The range is checked because a theme without a place in PracticeThemes has no list to
    // search.
    const Json record = list < ListCount ? WithId(lists[list], id) : Json();
    if (!record) return {};
    return PresetOf(theme, record);
}

// They end at the first day without a preset.
std::vector<std::optional<PracticePreset>> RunsOfWeek(const Lists& lists, int id) {
    const Json themes = WithId(lists[DayThemes], id), presets = WithId(lists[DayPresets], id);
    std::vector<std::optional<PracticePreset>> runs;
    for (int day = 1; day <= DaysWithRuns; ++day) {
        const int preset = NumberOf(presets[Join("Preset_", day)]);
        // A missing number ends the week's runs, while a number without a record adds an empty
        // day, which keeps later days in their places. With presets 4, 9 and none, where 9 is
        // unknown, the result is one run and one empty day.
        if (preset == 0) break;
        runs.push_back(FindPreset(lists, PracticeOptions::GetGameType(themes[Join("Theme_", day)].Text()), preset));
    }
    return runs;
}
}  // namespace

// Ticks know no zone, so a day of them is a day of the calendar also when the clocks change.
DateTime ChallengeWeek::DayStart(int day) const { return start + TimeSpan::FromDays(day); }

// The start belongs to the week, the end doesn't. For 7 days from March 4, March 5 at 18:00 gives
// 1, and March 11 at 0:00 gives -1.
int ChallengeWeek::DayOf(DateTime moment) const { return moment >= start && moment < End() ? (moment - start).Days() : -1; }

std::vector<ChallengeWeek> ReadChallengeSchedule(std::string_view text) {
    const Lists lists = Split(text);
    std::vector<ChallengeWeek> weeks;
    for (const auto [key, record] : lists[Weeks].Root()) {
        const auto start = DateOf(record["Start_Date"].Text());
        const int id = NumberOf(record["ID"]), dayCount = NumberOf(record["Day_Count"]);
        // A day count above zero is a promise to the users of the week, since the reward is
        // divided by it.
        if (!start || dayCount <= 0) continue;
        weeks.push_back({.id = id,
                         .dayCount = dayCount,
                         .reward = NumberOf(record["Reward_Coins"]),
                         .rewardType = record["Price_Type"].Text() == "Diamonds" ? EPriceType::Diamonds : EPriceType::Coins,
                         .start = *start,
                         .runs = RunsOfWeek(lists, id)});
    }
    return weeks;
}
