#pragma once

#include "game/ui/popups/pop_up_controller.h"

enum class EAppRateType;

// Asks a grown-up for stars, when the RatePrompt on its object says that it is time.
class RateAppPopUp : public SingletonComponent<RateAppPopUp, PopUpController> {
public:
    Ref<Object> contentStars;                             // each child is a star, whose first child is its lit picture
    Ref<Object> buttonSubmit, buttonCancel, buttonNever;  // one without a label is hidden

    void Init();  // at each start of the game
    bool ShowIfDue();
    void ShowPopUp();
    void StarClicked(int index);
    void SendButtonClick();
    void NotNowButton();
    void NeverButton();
    void OnExit() override { NotNowButton(); }

protected:
    void OnClosed() override;

private:
    bool Answer(EAppRateType answer, int stars);  // false where it has been answered already

    int m_StarCount = 0;
};
