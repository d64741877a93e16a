/*
 * Runs the question for a rating and passes the outcome to RatePrompt, which decides when it is
 * due. Init prepares the buttons and counts the session; the three answers all go through Answer,
 * which reports and closes.
 */
#include "game/outreach/rate_app_pop_up.h"

#include "game/analytics/analytics_manager.h"
#include "game/outreach/rate_prompt.h"
#include "game/ui/styles/paper_button.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(RateAppPopUp, PopUpController, contentStars, buttonSubmit, buttonCancel, buttonNever, StarClicked, SendButtonClick,
          NotNowButton, NeverButton)

void RateAppPopUp::Init() {
    for (const Ref<Object>& button : {buttonSubmit, buttonCancel, buttonNever})
        button->SetActive(!button->Get<PaperButton>()->Label().empty());
    StarClicked(-1);
    Get<RatePrompt>()->CountSession();
}

bool RateAppPopUp::ShowIfDue() {
    if (!Get<RatePrompt>()->IsDue()) return false;
    ShowPopUp();
    return true;
}

void RateAppPopUp::ShowPopUp() {
    HubWidgets::OnOpenPopUp();
    Open();
}

// The index starts at 0: a click on 2 gives 3 stars and lights children 0, 1 and 2. Init passes -1
// for no stars, all dark.
void RateAppPopUp::StarClicked(int index) {
    m_StarCount = index + 1;
    for (const Object* star : contentStars->Children()) star->Children().at(0)->SetActive(star->SiblingIndex() <= index);
}

void RateAppPopUp::SendButtonClick() {
    // The test keeps a second click from opening the store page again.
    if (!Answer(EAppRateType::AppRate_Submit, m_StarCount)) return;
    Get<RatePrompt>()->NeverAgain();
    Get<RatePrompt>()->OpenStorePage();
}

void RateAppPopUp::NotNowButton() { Answer(EAppRateType::AppRate_Cancel, 0); }

void RateAppPopUp::NeverButton() {
    if (Answer(EAppRateType::AppRate_Never, 0)) Get<RatePrompt>()->NeverAgain();
}

// The open state serves as the lock: once closed, further answers send no event and have no
// effect.
bool RateAppPopUp::Answer(EAppRateType answer, int stars) {
    if (!IsOpen()) return false;
    AnalyticsManager::Instance()->SendAppRateEvent(answer, stars);
    Close();
    return true;
}

void RateAppPopUp::OnClosed() {
    HubWidgets::OnClosePopUp();
    // Comes after any answer, so RatePrompt learns of each closing, whichever button led to it.
    Get<RatePrompt>()->OnPromptClosed();
}
