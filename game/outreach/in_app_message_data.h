#pragma once

#include <optional>
#include <string>

#include "game/types/analytics_types.h"

enum class ETextAlign;

// One message of the backend to its players, with the backend's names for the fields. All of it is outside input.
struct InAppMessageData {
    static constexpr int NoValue = -1;

    int MESSAGE_ID = 0, DISABLED = 0;
    int PRIORITY = 0;     // 1 is tried first, 10 last, anything else after those
    std::string USER_ID;  // "id, id": only for these players
    std::string AGE_GROUP;
    std::string ACTION_TYPE, ACTION_VALUE;
    std::string TEXT_TITLE, TEXT_MESSAGE;
    int FONT_SIZE_MESSAGE = 0;
    std::string FONT_ALIGN_MESSAGE, CUSTOM_IMAGE, IMAGE_URL;

    bool IsDisabled() const { return DISABLED == 1; }
    EMessageAction ActionType() const;
    int ActionValue() const;  // a song pack, or NoValue
    bool HasButton() const;
    bool IsAboutSongPack() const;
    EAgeGroupEvent GetAgeGroup() const;  // MaxValue: every age
    bool IsFor(const std::optional<std::string>& userId, EAgeGroupEvent ageGroup) const;
    ETextAlign MessageAlignment() const;
    bool ShowsWizardHat() const { return CUSTOM_IMAGE == "Solo_Wizard_Hat"; }
};
