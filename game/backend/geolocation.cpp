#include "game/backend/geolocation.h"

#include "engine/data/http.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/startup/loading_step.h"

RECORD(GeoCountryData, country, countryCode, status)
COMPONENT(UserLocationManager, Component, serviceAddress, serviceKey)
COMPONENT(GeoCountryManager, Component, serviceAddress, isDebugOutput)

namespace {
constexpr std::string_view ContinentQuery = "?fields=2146304&key=";  // status, message and continentCode

const LoadingStepRow ask({.state = ELoadingState::Invalid, .start = [] { UserLocationManager::Instance()->Init(); }});
const LoadingStepRow wait({.state = ELoadingState::SongPreviews,
                           .isBusy = [] { return !UserLocationManager::Instance()->IsInitialized(); }});

ECountryRegion RegionOf(std::string_view continent) {
    if (continent == "AF" || continent == "EU") return ECountryRegion::EU;
    return continent == "AS" || continent == "OC" ? ECountryRegion::Asia : ECountryRegion::USA;
}
}  // namespace

Routine UserLocationManager::Init() {
    const ScopeGuard end([this] { m_IsInitialized = true; });  // also after a fault, or the start-up would wait for ever
    m_MyRegion = ECountryRegion::USA;
    if (Tuner::Instance()->enableUserContinentFromIpAddress && ServerManager::Instance()->IsOnlineConnection()) {
        const HttpCall call = Http::Get(Join(serviceAddress, ContinentQuery, serviceKey));
        co_await Finished(call);
        const JsonDocument answer(call.Answer().IsSuccess() ? call.Answer().body : "");
        if (answer.Root()["status"].Text() == "success") m_MyRegion = RegionOf(answer.Root()["continentCode"].Text());
    }
}

Routine GeoCountryManager::Fetch() {
    const ScopeGuard end([this] { m_IsFinished = true; });
    const HttpCall call = Http::Get(serviceAddress);
    co_await Finished(call);
    if (call.Answer().IsSuccess()) {
        m_Data = FromJson<GeoCountryData>(call.Answer().body, "the country look-up").value_or(GeoCountryData());
    } else if (isDebugOutput) {
        Log::Info("Could not get geo data: ", call.Answer().error);
    }
}
