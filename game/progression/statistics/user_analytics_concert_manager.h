#pragma once

#include "engine/objects/component.h"

struct AnalyticsUserPlayInstrument {
    std::string instrumentName;
    int notesPlayed = 0;

    static void Sort(std::vector<AnalyticsUserPlayInstrument>& list);  // the most played first, then by category and name
};

// How often the player has been to a concert and played along, and on what. It stays on the device.
class UserAnalyticsConcertManager : public SingletonComponent<UserAnalyticsConcertManager> {
public:
    void IncreaseConcertVisited();  // these two count once in a scene
    void IncreaseConcertParticipated();
    void IncreaseParticipateInstrumentNotePlay(std::string_view instrumentName);
    void OnPausedAction();  // saves what has changed

    int GetConcertsVisitedCount() const;
    int GetConcertsParticipatedCount() const;
    std::vector<AnalyticsUserPlayInstrument> GetParticipationInstruments() const;

protected:
    void OnCreate() override;

private:
    // Only what isn't saved yet, so another player's save never meets stale counts.
    int m_NewVisits = 0, m_NewParticipations = 0;
    std::vector<AnalyticsUserPlayInstrument> m_NewNotes;
    bool m_IsVisited = false, m_IsParticipated = false;
};
