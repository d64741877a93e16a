#pragma once

#include "engine/objects/component.h"

// Creates one instrument for each file below itself, and has the InstrumentManager load them.
class AddressableInstruments : public Component {
public:
    void Activate();  // only the first call counts
    bool IsLoadingFinished() const { return m_IsInitialized; }

private:
    Routine Load();

    RoutineHandle m_Loading;
    bool m_IsInitialized = false;
};
