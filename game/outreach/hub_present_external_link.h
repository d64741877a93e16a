#pragma once

#include "engine/objects/component.h"

// An event's present, which takes the place of the hub's corner until a date and leads to a web page.
class HubPresentExternalLink : public SingletonComponent<HubPresentExternalLink> {
public:
    bool isEnabled = false;
    std::string myExpirationDate = "1.1.2021";  // day, month, year; it is gone when that day begins
    std::string messageDescription, messageConfirmationButton;
    std::string externalUrl;

    void OnClick();
    bool IsActive() const { return m_IsActive; }  // decided once

protected:
    void OnCreate() override;

private:
    Routine Ask();

    bool m_IsActive = false;
};
