#pragma once

#include "engine/objects/component.h"
#include "game/types/analytics_types.h"

// Two look-ups of the player's place by network address. Nothing acts on their answers, so both ship without an address.

class UserLocationManager : public SingletonComponent<UserLocationManager> {
public:
    std::string serviceAddress, serviceKey;

    Routine Init();  // asks only with the Tuner's enableUserContinentFromIpAddress
    bool IsInitialized() const { return m_IsInitialized; }
    ECountryRegion MyRegion() const { return m_MyRegion; }

private:
    ECountryRegion m_MyRegion = ECountryRegion::USA;
    bool m_IsInitialized = false;
};

struct GeoCountryData {
    std::string country, countryCode, status;
};

// Asks once, when it starts.
class GeoCountryManager : public Component {
public:
    std::string serviceAddress;
    bool isDebugOutput = false;

    bool IsFinished() const { return m_IsFinished; }
    bool IsAvailable() const { return m_Data.status == "success"; }
    const GeoCountryData& Data() const { return m_Data; }

protected:
    void OnStart() override { Fetch(); }

private:
    Routine Fetch();

    GeoCountryData m_Data;
    bool m_IsFinished = false;
};
