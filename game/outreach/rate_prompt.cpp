/*
 * Counts play sessions and days in the save data and answers whether the player may be asked for a
 * rating. CountSession keeps the two records that IsDue compares with its limits, closing the
 * prompt moves the day forward, and NeverAgain sets a flag that keeps IsDue false. Showing the
 * prompt is left to the caller.
 */
#include "game/outreach/rate_prompt.h"

#include "engine/data/numbers.h"
#include "engine/device/device.h"
#include "engine/time/date_time.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"

COMPONENT(RatePrompt, Component, storeAddress, sessionsUntilPrompt, daysUntilPrompt, daysUntilReminder)

namespace {
constexpr std::string_view SessionsKey = "RatePromptSessions", DayKey = "RatePromptDay", NeverKey = "RatePromptNever";

int Read(std::string_view key) { return Numbers::ParseInt(SaveManager::Instance()->FetchData(key)).value_or(0); }
void Write(std::string_view key, int value) { SaveManager::Instance()->SaveData(key, Join(value), /*isOnlyLocalSave=*/true); }
int Today() { return static_cast<int>(Clock::UtcNow().ticks / TimeSpan::TicksPerDay); }
}  // namespace

void RatePrompt::CountSession() {
    if (storeAddress.empty()) return;
    // Read gives 0 for a missing or unreadable record, so 0 means that no day is set yet. A first
    // session on day 20000 with a wait of 3 stores 20003.
    if (Read(DayKey) == 0) WaitDays(daysUntilPrompt);
    // The count stops at the limit, so later sessions cause no further write.
    if (Read(SessionsKey) < sessionsUntilPrompt) Write(SessionsKey, Read(SessionsKey) + 1);
}

bool RatePrompt::IsDue() const {
    const SaveManager& save = *SaveManager::Instance();
    if (storeAddress.empty() || save.PlayerAge() < Tuner::Instance()->ParentAgeLimit() || save.IsMultiAccountEnabled())
        return false;
    return Read(NeverKey) == 0 && Read(SessionsKey) >= sessionsUntilPrompt && Today() >= Read(DayKey);
}

void RatePrompt::NeverAgain() { Write(NeverKey, 1); }

void RatePrompt::OpenStorePage() const { Device::OpenAddress(storeAddress); }

void RatePrompt::WaitDays(int days) { Write(DayKey, Today() + days); }
