#include "game/music/instruments/addressable_instruments.h"

#include "game/music/instruments/instrument.h"
#include "game/music/instruments/instrument_manager.h"

COMPONENT(AddressableInstruments, Component, Activate)

void AddressableInstruments::Activate() {
    if (!m_IsInitialized && !m_Loading.IsRunning()) m_Loading = Load();
}

Routine AddressableInstruments::Load() {
    InstrumentManager& manager = *InstrumentManager::Instance();
    manager.Clear();
    for (const EInstrumentType type : Enum::Values<EInstrumentType>()) {
        manager.AddInstrumentObject(Instrument::Create(type, &Owner()).Owner());
    }
    const RoutineHandle loading = manager.OnLoadInstruments();
    co_await loading;
    m_IsInitialized = true;
}
