/*
 * Empties the InstrumentManager, gives it a new Instrument for each InstrumentData, and reports
 * finished only once the manager has loaded them all.
 */
#include "game/music/instruments/addressable_instruments.h"

#include "game/music/instruments/instrument.h"
#include "game/music/instruments/instrument_manager.h"

COMPONENT(AddressableInstruments, Component, Activate)

void AddressableInstruments::Activate() {
    // m_IsInitialized stays false during loading, so the handle is checked too, or a second call
    // would clear the manager halfway.
    if (!m_IsInitialized && !m_Loading.IsRunning()) m_Loading = Load();
}

Routine AddressableInstruments::Load() {
    InstrumentManager& manager = *InstrumentManager::Instance();
    manager.Clear();
    for (const InstrumentData& data : InstrumentData::All()) {
        manager.AddInstrumentObject(Instrument::Create(data, &Owner()).Owner());
    }
    const RoutineHandle loading = manager.OnLoadInstruments();
    co_await loading;
    m_IsInitialized = true;
}
