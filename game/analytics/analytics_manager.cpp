/*
 * Turns what the game reports into the name of a row and a list of parameters, and hands both to
 * EventTable::Send, which decides whether the event goes out and adds what describes the moment.
 * The user's id takes another way, straight to the sink. On creation the component also sets
 * whether events are collected before the player has answered.
 */
#include "game/analytics/analytics_manager.h"

#include "game/analytics/analytics_sink.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"

COMPONENT(AnalyticsManager, Component)

namespace {
// The highest age of each group but the last, which has no limit. Must rise in the order of
// EAgeGroupEvent.
constexpr int OldestOfGroup[] = {5, 12, 18, 24, 34, 44, 54, 64};

std::string Location(EPurchaseCategory category, std::string_view itemId) {
    return category == EPurchaseCategory::LifeRefill ? Join(Enum::Name(category)) : Join(Enum::Name(category), "_", itemId);
}
}  // namespace

void AnalyticsManager::OnCreate() {
    const Tuner& tuner = *Tuner::Instance();
    // Where consent is asked for, collection starts switched off and stays so until another call
    // of SetCollectionEnabled.
    const bool isConsentAsked = tuner.enableConsentScreen && !tuner.isDisablePrivacyConsentPopUp;
    AnalyticsSink::SetCollectionEnabled(!isConsentAsked);
}

void AnalyticsManager::SetUserId(std::string_view userId) {
    // Checked here because a user property doesn't pass through EventTable, which has this check
    // for events.
    if (!Tuner::Instance()->isBackendAnalytics) return;
    AnalyticsSink::Current().SetUserProperty("userId", userId);
    if (Tuner::Instance()->outputSignIn) Log::Info("Set User ID: ", userId);
}

EAgeGroupEvent AnalyticsManager::GetAgeGroup(int age) {
    // The number of limits that the age has passed is taken as the member's value: 12 passes only
    // 5 and gives 1, 13 gives 2, and 65 passes all eight and gives 8.
    return static_cast<EAgeGroupEvent>(std::ranges::count_if(OldestOfGroup, [age](int oldest) { return age > oldest; }));
}

EAgeGroupEvent AnalyticsManager::GetAgeGroup(std::string_view description) {
    return Enum::Find<EAgeGroupEvent>(description).value_or(EAgeGroupEvent::MaxValue);
}

void AnalyticsManager::SendButtonEvent(EButtonType button) { SendButtonEvent(SceneLauncher::CurrentSceneType(), button); }

void AnalyticsManager::SendButtonEvent(ESceneType scene, EButtonType button) {
    EventTable::Send("Button", {{"Screen", scene}, {"Button", button}});
}

// Without an eventValue the parameter is given but empty, and the table then leaves it out.
void AnalyticsManager::SendButtonEvent(EPopUpType popUp, EButtonType button, AnalyticsValue eventValue) {
    EventTable::Send("Button", {{"Screen", popUp}, {"Button", button}, {"EventValue", eventValue}});
}

void AnalyticsManager::SendScreenVisitEvent(ESceneType scene) {
    std::string location(Enum::Name(scene));
    // Only a concert needs the GameController here, to tell its modes apart in the location.
    if (scene == ESceneType::Concert) location += Join("_", Enum::Name(GameController::Instance()->performanceMode));
    EventTable::Send("ScreenVisit", {{"Location", location}});
}

void AnalyticsManager::SendResourceEventSource(EPriceType type, int amount, EPurchaseCategory category, std::string_view itemId) {
    EventTable::Send("CurrencyEarned", {{"Location", Location(category, itemId)}, {"Currency", type}, {"Amount", amount}});
}

void AnalyticsManager::SendResourceEventSink(EPriceType type, int amount, EPurchaseCategory category, std::string_view itemId) {
    EventTable::Send("CurrencySpent", {{"Location", Location(category, itemId)}, {"Currency", type}, {"Amount", amount}});
}
