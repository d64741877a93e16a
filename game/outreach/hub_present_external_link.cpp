/*
 * Decides once, on creation, whether the present shows, and leads a click to its web page. The
 * click passes two gates in turn: the player's yes in the ConfirmationPopUp, then ParentAgeGate.
 */
#include "game/outreach/hub_present_external_link.h"

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "engine/device/device.h"
#include "engine/time/date_time.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(HubPresentExternalLink, Component, isEnabled, myExpirationDate, messageDescription, messageConfirmationButton,
          externalUrl, OnClick)

namespace {
// "1.1.2021" gives year 2021, month 1, day 1. Text without exactly three whole numbers gives no
// date, and OnCreate then keeps the present hidden.
std::optional<DateTime> ParseDate(std::string_view text) {
    const auto parts = Unicode::Split(text, ".");
    if (parts.size() != 3) return {};
    const auto day = Numbers::ParseInt(parts[0]), month = Numbers::ParseInt(parts[1]), year = Numbers::ParseInt(parts[2]);
    if (!day || !month || !year) return {};
    return DateTime::From(*year, *month, *day);
}
}  // namespace

void HubPresentExternalLink::OnCreate() {
    const std::optional<DateTime> expiry = ParseDate(myExpirationDate);
    // Compared with the device's local time, so the present ends at a different moment in each
    // time zone.
    m_IsActive = isEnabled && !externalUrl.empty() && expiry && Clock::LocalNow() < *expiry;
    Owner().SetActive(m_IsActive);
}

void HubPresentExternalLink::OnClick() {
    if (!CanvasHubManager::IsGameUiActive()) Ask();
}

Routine HubPresentExternalLink::Ask() {
    ConfirmationPopUp& question = *ConfirmationPopUp::Instance();
    question.ShowPopUp(messageDescription);
    question.SetButtonText(messageConfirmationButton);
    while (question.IsShowing()) co_await Step();
    // The lambda holds its own copy of the address, so it does not depend on this component when
    // the gate calls it.
    if (question.IsAnswerYes()) ParentAgeGate::Guard(*this, [address = externalUrl] { Device::OpenAddress(address); });
}
