#pragma once

#include "engine/objects/component.h"
#include "game/analytics/events/account_events.h"
#include "game/analytics/events/composer_events.h"
#include "game/analytics/events/concert_events.h"
#include "game/analytics/events/practice_events.h"
#include "game/analytics/events/puzzle_events.h"
#include "game/analytics/events/song_events.h"

// Where the game reports what a player does: one operation for each event, so that no caller spells a name.
// event_table.cpp lists their parameters, analytics_sink.h says where they go.
class AnalyticsManager : public SingletonComponent<AnalyticsManager>,
                         public AccountEvents,
                         public ComposerEvents,
                         public ConcertEvents,
                         public PracticeEvents,
                         public PuzzleEvents,
                         public SongEvents {
public:
    void SetUserId(std::string_view userId);

    static EAgeGroupEvent GetAgeGroup(int age);
    static EAgeGroupEvent GetAgeGroup(std::string_view description);  // MaxValue where it names none
    static std::string_view GetAgeGroupEvent(int age) { return Enum::Name(GetAgeGroup(age)); }

    void SendButtonEvent(EButtonType button);
    void SendButtonEvent(ESceneType scene, EButtonType button);
    void SendButtonEvent(EPopUpType popUp, EButtonType button, AnalyticsValue eventValue = {});
    void SendScreenVisitEvent(ESceneType scene);

    // Coins or diamonds earned, and spent.
    void SendResourceEventSource(EPriceType priceType, int amount, EPurchaseCategory category, std::string_view itemId);
    void SendResourceEventSink(EPriceType priceType, int amount, EPurchaseCategory category, std::string_view itemId);

protected:
    void OnCreate() override;
};
