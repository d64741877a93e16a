/*
 * Decides by a table which parameters an event carries, and sends it to the current sink. SendAs
 * finds the row, checks whether the event may go out, and walks through the row's parameters in
 * their order. For each it takes the caller's value or else asks `moment`, which reads the state
 * of the game. Send is the case in which event and row share a name, while SendName goes past the
 * table and carries no parameters.
 */
#include "game/analytics/event_table.h"

#include <map>
#include <ranges>

#include "game/analytics/analytics_manager.h"
#include "game/analytics/analytics_sink.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"

namespace {
// Words splits both lists at run time, at single spaces. A list written over several literals
// needs the space at the end of each piece, or two names would run together into one.
struct Row {
    std::string_view events, parameters;  // each a list of words
    bool isOnlyForSongPacks = false;      // not sent in practice or with an own song
};
constexpr bool OnlyForSongPacks = true;

// A parameter that is neither given nor in `moment` is left out. Names that end in "_" stand for a family.
// clang-format off
constexpr Row Rows[] = {
    {"Button", "Screen Button EventValue"},
    {"ScreenVisit", "Location"},
    {"CurrencyEarned CurrencySpent", "Location Currency Amount"},
    {"LevelUp", "PlayerLevel", OnlyForSongPacks},

    // Puzzles
    {"PuzzleStart PuzzleFail", "SongID LevelNumber PuzzleNumber LevelStars", OnlyForSongPacks},
    {"PuzzleComplete PuzzleQuit", "SongID LevelNumber PuzzleNumber LevelStars Duration", OnlyForSongPacks},
    {"LastPlayedLevel", "SongID LevelNumber PuzzleNumber", OnlyForSongPacks},
    {"ButtonPuzzleZoomIn ButtonPuzzleZoomOut", "SongID LevelNumber PuzzleNumber"},
    {"PuzzleData PuzzleDataTutorial",
     "AgeGroup SongID LevelNumber PuzzleNumber PuzzleType IsPillars Result ClickSolo ClickNote ClickDictation ActivateOneByOne "
     "NoteSnap LifeLost PuzzleTime TutorialStepDictation TutorialStepIntervalDoubleTap TutorialStepNoteDrag "
     "TutorialStepChordSpringPull TutorialStepSoloTap"},
    {"PuzzleDataPractice",
     "AgeGroup GameType Difficulty Instrument SongScale SongKey TimeSignature Tempo PracticeRunId PuzzleType PuzzleNumber "
     "IsPillars ClickSolo ClickNote ClickDictation ActivateOneByOne NoteSnap PuzzleTime Result"},
    {"PuzzleDataMySong PuzzleDataPublishedSong",
     "AgeGroup SongName LevelNumber PuzzleNumber PuzzleType IsPillars ClickSolo ClickNote ClickDictation ActivateOneByOne "
     "NoteSnap LifeLost PuzzleTime Result"},

    // Songs, the map and the shop
    {"SongOpen SongFirstTime FirstSongPurchased SongReturnWithAds SongReturnWithoutAds SongAdConfirm SongAdWatch "
     "SongPackSelectAction_ SongPreview RequiredInstruments_Open RequiredInstruments_Close SelectFirstSong_Open "
     "SelectFirstSong_Close MapHomeButton MapSongInfoButton", "SongID"},
    {"SongCompleted", "SongID AgeGroup", OnlyForSongPacks},
    {"SongGameplayTime", "SongID Time", OnlyForSongPacks},
    {"MapSignPost", "SongID Open"},
    {"TemplateAction_", "TemplateName"},
    {"PurchaseInstrument_Open PurchaseInstrument_Close", "Instrument"},
    {"PurchaseHat_Open PurchaseHat_Close EquipHat UnequipHat SongChallenge_Open SongChallenge_Close", "Hat"},
    {"SongChallenge_Play GiftHat", "SongID Hat"},
    {"GiftInstrument", "SongID Instrument"},
    {"AdConfirmation_", "Value"},
    {"IAM_", "AgeGroup Parameter"},

    // The composer and its songs
    {"SequencerSettings_SongLength", "SongBars"},
    {"SequencerSettings_SongScale", "SongScale"},
    {"SequencerSettings_SongKey", "SongKey"},
    {"SequencerAddNote SequencerRemoveNote", "Instrument Note Length"},
    {"SequencerDeleteTrackNotes SequencerAddInstrument SequencerRemoveInstrument", "Instrument"},
    {"SequencerMainScreen_SaveSongNew SequencerMainScreen_SaveSongReplace MySong_Publish MySong_Unpublish SharedSong_Like "
     "SharedSong_Unlike SharedSong_Search_SongName MySongSelectAction_ PublishedSongSelectAction_",
     "SongName"},
    {"SharedSong_Search_Username", "Username"},

    // The concert and the keyboards
    {"Performance_", "SongID PerformanceMode Instrument IsMuted"},
    {"PuzzleKeyboard_", "Instrument SongID LevelNumber PuzzleNumber Note IsKeyEnabled"},
    {"ConcertKeyboard_", "Instrument SongID Note IsKeyEnabled"},
    {"PracticeKeyboard_", "Instrument SongID Theme Scale Key Note IsKeyEnabled"},

    // Practice, challenges and missions
    {"PracticeCompleted", "GameType Difficulty Instrument SongScale SongKey TimeSignature Tempo Mistakes PracticeRunId"},
    {"DailyChallengeStarted", "ChallengeId ChallengeDay Theme Difficulty Instrument Scale Key TimeSignature Tempo"},
    {"DailyChallengeCompleted", "ChallengeId ChallengeDay Theme Difficulty Instrument Scale Key TimeSignature Tempo Mistakes"},
    {"WeeklyChallengeReward", "ChallengeId RewardType RewardAmount RewardTotal"},
    {"PlayerMissionPlay PlayerMissionProgress", "Theme Difficulty Scale Key Count"},
    {"PlayerMissionCompleted", "Theme Scale Key"},

    // Accounts and sharing
    {"Server_SignInMultiAccount_Success Server_SignInMultiAccount_Fail Server_CreateMultiAccount_Success "
     "Server_CreateMultiAccount_Fail", "Username"},
    {"PlayerName_Created", "PlayerName"},
    {"DeepLink_", "PlayerAge"},
    {"AppRate_", "Stars"},
};
// clang-format on

GameController& Game() { return *GameController::Instance(); }
SaveManager& Save() { return *SaveManager::Instance(); }
PracticeModeManager& Practice() { return *PracticeModeManager::Instance(); }

// With no puzzle screen open the time goes out as 0; it isn't left out like an empty value.
AnalyticsValue PuzzleTime() {
    const auto screen = PuzzleScreenController::Instance();
    return screen ? screen->GetPuzzleTimeExact() : 0.f;
}
// Serves both Scale and SongScale, as KeyText serves both Key and SongKey: the rows differ in the
// name that they use, not in the value.
AnalyticsValue ScaleText() { return NoteManager::Instance()->GetScaleTypeText(NoteManager::Instance()->GetCurrentScaleType()); }
AnalyticsValue KeyText() { return NoteManager::GetScaleKeyText(NoteManager::Instance()->GetCurrentScaleKey()); }

// The parameters that describe the moment, unless the operation gives them.
using Value = AnalyticsValue;
// Holds functions and not values, so that it can be built before any manager exists and a manager
// is asked only when a row lists the parameter and the caller hasn't given it. That manager must
// exist by then. PuzzleNumber and ChallengeDay add one, so index 0 goes out as 1.
const std::map<std::string_view, Value (*)()> moment = {
    {"AgeGroup", []() -> Value { return AnalyticsManager::GetAgeGroup(Save().PlayerAge()); }},
    {"PlayerAge", []() -> Value { return std::to_string(Save().PlayerAge()); }},
    {"PlayerLevel", []() -> Value { return Save().PlayerLevel(); }},
    {"SongID", []() -> Value { return SongEvents::GetRealSongPackId(Game().currentSongPackID); }},
    {"SongName", []() -> Value { return Game().currentMySongName; }},
    {"LevelNumber", []() -> Value { return Game().currentLevelNumber; }},
    {"LevelStars", []() -> Value { return Save().GetLevelStars(Game().currentLevelNumber); }},
    {"PuzzleNumber", []() -> Value { return Game().currentPuzzleNumber + 1; }},
    {"Mistakes", []() -> Value { return Game().currentMistakes; }},
    {"Duration", PuzzleTime},
    {"PuzzleTime", PuzzleTime},
    {"GameType", []() -> Value { return Practice().CurrentGameType(); }},
    {"Theme", []() -> Value { return Practice().GetGameTypeDescription(Practice().CurrentGameType()); }},
    {"Difficulty", []() -> Value { return Practice().CurrentDifficulty(); }},
    {"Instrument", []() -> Value { return Practice().CurrentInstrument(); }},
    {"TimeSignature", []() -> Value { return Practice().CurrentTimeSignature(); }},
    {"Tempo", []() -> Value { return static_cast<int>(Practice().CurrentTempo()); }},
    {"PracticeRunId", []() -> Value { return Practice().CurrentPracticeRunId(); }},
    {"Scale", ScaleText},
    {"SongScale", ScaleText},
    {"Key", KeyText},
    {"SongKey", KeyText},
    {"ChallengeId", []() -> Value { return DailyChallengeManager::Instance()->CurrentWeeklyChallengeId(); }},
    {"ChallengeDay", []() -> Value { return DailyChallengeManager::Instance()->CurrentWeeklyChallengeDayIndex() + 1; }},
};

// The words are views into the text, which must outlive them; the literals of Rows do. An empty
// text gives no words, and two spaces in a row would give an empty one.
std::vector<std::string_view> Words(std::string_view text) {
    std::vector<std::string_view> words;
    // Steps over the word just taken and the space behind it: in "Screen Button EventValue" the
    // words begin at 0, 7 and 14.
    for (size_t begin = 0; begin < text.size(); begin += words.back().size() + 1) {
        // For the last word find answers npos, and the length, still far too large, is cut by
        // substr to what is left.
        words.push_back(text.substr(begin, text.find(' ', begin) - begin));
    }
    return words;
}

// Finds whole names only: a family's row is found as "IAM_", not by a longer name that begins so.
// This is why SendAs takes the name of the row apart from that of the event.
const Row* RowOf(std::string_view name) {
    // Built at the first call and then kept. Its keys and pointers lead into Rows, which lives as
    // long as the program.
    static const auto rows = [] {
        std::map<std::string_view, const Row*> byName;
        for (const Row& row : Rows) {
            // An event named in two rows would get the later one, without a word in the log.
            for (const std::string_view event : Words(row.events)) byName[event] = &row;
        }
        return byName;
    }();
    const auto found = rows.find(name);
    return found == rows.end() ? nullptr : found->second;
}

AnalyticsValue ValueOf(std::string_view parameter, EventTable::Given given) {
    const auto own = std::ranges::find(given, parameter, &AnalyticsParameter::name);
    // What the caller gives wins even when it is empty. So a value made with If(false) keeps its
    // parameter out of the event, where leaving it off the list would bring in the one from
    // `moment`.
    if (own != given.end()) return own->value;
    const auto known = moment.find(parameter);
    // A parameter that nobody knows gives an empty value and no log line, so a misspelt one in a
    // row is simply missing from the event.
    return known == moment.end() ? AnalyticsValue() : known->second();
}

bool IsGateOpen() { return Tuner::Instance()->isBackendAnalytics; }
}  // namespace

void EventTable::Send(std::string_view row, Given given) { SendAs(std::string(row), row, given); }

// The event goes out under `name`, while `rowName` only picks the parameters and the rule for song
// packs.
void EventTable::SendAs(std::string name, std::string_view rowName, Given given) {
    const Row* row = RowOf(rowName);
    // Comes before the gate, so that a wrong name is logged even where analytics are switched off.
    if (!row) return Log::Fault("the table of events has no row \"", rowName, "\"");
    // The gate is asked first, and SongDataManager only for rows that are bound to song packs.
    if (!IsGateOpen() || (row->isOnlyForSongPacks && SongDataManager::Instance()->IsCustomGameMode())) return;

    AnalyticsEvent event{std::move(name)};
    // The row decides on content and order: what the caller gives without the row listing it is
    // dropped. For "Button" with a pop-up, a button and no value, Screen and Button are sent and
    // EventValue is not.
    for (const std::string_view parameter : Words(row->parameters)) {
        AnalyticsValue value = ValueOf(parameter, given);
        // The parameter's name stays a view into Rows, so it is still good if a sink keeps the
        // event for later.
        if (!std::holds_alternative<std::monostate>(value)) event.parameters.push_back({parameter, std::move(value)});
    }
    AnalyticsSink::Current().Log(event);
}

// Needs no row, so an unknown name isn't logged as a fault, and the rule for song packs doesn't
// apply. Only the gate does.
void EventTable::SendName(std::string_view name) {
    if (IsGateOpen()) AnalyticsSink::Current().Log({std::string(name)});
}
