#pragma once

#include "game/music/theory/note.h"
#include "game/progression/statistics/user_analytics_concert_manager.h"
#include "game/types/music_types.h"

struct AnalyticsUserMySongKeyScale {
    ScaleType scaleType = ScaleType::Major;
    Note scaleKey = Note::C1;
    int counter = 0;

    std::string KeyScaleDescription() const;  // "C#/Db Minor"
};

// What the player composes with, as it stood at the start. Nothing of it is saved.
class UserAnalyticsComposerManager : public SingletonComponent<UserAnalyticsComposerManager> {
public:
    void Init();

    const std::vector<AnalyticsUserPlayInstrument>& GetParticipationInstruments() const { return m_Instruments; }
    const std::vector<AnalyticsUserMySongKeyScale>& GetMySongKeyScale() const { return m_KeyScales; }  // the rarest first

private:
    std::vector<AnalyticsUserPlayInstrument> m_Instruments;
    std::vector<AnalyticsUserMySongKeyScale> m_KeyScales;
};
