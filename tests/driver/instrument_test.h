#pragma once

#include "game/music/instruments/addressable_instruments.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/instruments/note_play.h"
#include "tests/driver/core_test.h"

// The core's managers with all instruments loaded and enabled, in C major.
class InstrumentTest : public CoreTest {
protected:
    void SetUp() override {
        CoreTest::SetUp();
        auto& loader = *Object::FindFirst<AddressableInstruments>();
        loader.Activate();
        ASSERT_TRUE(player.WaitUntil([&] { return loader.IsLoadingFinished(); }));
        Instruments().EnableAllAudioSources(true);
    }

    static InstrumentManager& Instruments() { return *InstrumentManager::Instance(); }

    // Of the current scale; at volume 1, without an effect.
    static void Schedule(std::string_view instrument, Note note, double time, int length = 4, int column = 0, int owner = 1) {
        const int row = Instruments().GetNoteGridY(instrument, note);
        Instruments().ScheduleNote(instrument,
                                   {.gridX = column, .gridY = row, .time = time, .noteLength = length, .instrumentId = owner});
    }
};
