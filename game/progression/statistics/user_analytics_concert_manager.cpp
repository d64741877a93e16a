/*
 * Counts visits to concerts, participations and the notes played on each instrument. New events
 * gather in memory, and the getters add them to what the save holds, so totals are right before
 * and after a save. OnPausedAction() writes those totals through the same getters and then empties
 * the new counts. Two flags keep repeated calls in one scene from counting again.
 */
#include "game/progression/statistics/user_analytics_concert_manager.h"

#include "engine/data/numbers.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/json_utils.h"
#include "game/music/instruments/instrument_manager.h"

RECORD(AnalyticsUserPlayInstrument, instrumentName, notesPlayed)
COMPONENT(UserAnalyticsConcertManager, Component)

namespace {
using Instruments = std::vector<AnalyticsUserPlayInstrument>;

constexpr std::string_view VisitedKey = "AnalyticsConcertVisited", ParticipatedKey = "AnalyticsConcertParticipated";
constexpr std::string_view InstrumentsKey = "AnalyticsConcertParticipateInstruments";

// Adds in 64 bits, so the sum can't overflow before it is clamped: INT32_MAX and 1 stay INT32_MAX,
// and a negative sum becomes 0.
int Sum(int saved, int added) { return static_cast<int>(std::clamp<int64_t>(int64_t{saved} + added, 0, INT32_MAX)); }

void SaveOnDevice(std::string_view key, std::string_view value) { SaveStore::Write(key, value, SaveStore::EMirror::Never); }

int SavedCount(std::string_view key) { return Numbers::ParseInt(SaveManager::Instance()->FetchData(key)).value_or(0); }

void AddNotes(Instruments& list, std::string_view instrumentName, int notes) {
    auto entry = std::ranges::find(list, instrumentName, &AnalyticsUserPlayInstrument::instrumentName);
    // insert() returns the place of the new entry, which stays valid for the next line even if the
    // vector has moved; the entry starts at 0 notes.
    if (entry == list.end()) entry = list.insert(entry, {std::string(instrumentName)});
    entry->notesPlayed = Sum(entry->notesPlayed, notes);
}
}  // namespace

void AnalyticsUserPlayInstrument::Sort(Instruments& list) {
    std::ranges::sort(list, {}, [](const AnalyticsUserPlayInstrument& entry) {
        // Negated so that 50 notes come before 20, in 64 bits because the negative of the lowest
        // int doesn't fit an int.
        return std::tuple(-int64_t{entry.notesPlayed}, InstrumentManager::GetInstrumentCategory(entry.instrumentName),
                          std::string_view(entry.instrumentName));
    });
}

void UserAnalyticsConcertManager::OnCreate() {
    // Only the flags are reset when a scene starts loading; counts that aren't saved yet live on.
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) { m_IsVisited = m_IsParticipated = false; });
}

void UserAnalyticsConcertManager::IncreaseConcertVisited() {
    if (!std::exchange(m_IsVisited, true)) ++m_NewVisits;
}

void UserAnalyticsConcertManager::IncreaseConcertParticipated() {
    if (!std::exchange(m_IsParticipated, true)) ++m_NewParticipations;
}

void UserAnalyticsConcertManager::IncreaseParticipateInstrumentNotePlay(std::string_view instrumentName) {
    AddNotes(m_NewNotes, instrumentName, 1);
}

void UserAnalyticsConcertManager::OnPausedAction() {
    if (m_NewVisits == 0 && m_NewParticipations == 0 && m_NewNotes.empty()) return;
    // The totals must be written before the new counts are cleared, and cleared afterwards: 5
    // saved and 2 new give 7, and a leftover 2 would make it 9 at the next save.
    SaveOnDevice(VisitedKey, Join(GetConcertsVisitedCount()));
    SaveOnDevice(ParticipatedKey, Join(GetConcertsParticipatedCount()));
    if (!m_NewNotes.empty()) SaveOnDevice(InstrumentsKey, JsonUtils::ToJson(GetParticipationInstruments()));
    m_NewVisits = m_NewParticipations = 0;
    m_NewNotes.clear();
}

int UserAnalyticsConcertManager::GetConcertsVisitedCount() const { return Sum(SavedCount(VisitedKey), m_NewVisits); }

int UserAnalyticsConcertManager::GetConcertsParticipatedCount() const {
    return Sum(SavedCount(ParticipatedKey), m_NewParticipations);
}

Instruments UserAnalyticsConcertManager::GetParticipationInstruments() const {
    const std::string saved = SaveManager::Instance()->FetchData(InstrumentsKey);
    Instruments list;
    // Text that can't be parsed counts as an empty list.
    if (!saved.empty()) list = JsonUtils::FromJson<AnalyticsUserPlayInstrument>(saved, InstrumentsKey).value_or(list);
    for (const AnalyticsUserPlayInstrument& entry : m_NewNotes) AddNotes(list, entry.instrumentName, entry.notesPlayed);
    AnalyticsUserPlayInstrument::Sort(list);
    return list;
}
