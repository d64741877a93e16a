#pragma once

#include "engine/time/date_time.h"
#include "game/ui/popups/pop_up_controller.h"

class ChallengeCard;

// Where the player meets the day's challenge.
class DailyChallengePopUp : public SingletonComponent<DailyChallengePopUp, PopUpController> {
public:
    Asset<Template> card;  // made when it is first seen
    Ref<Object> parentCard;

    void ShowPopUp();
    void OnPlay();

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnClosed() override;
    void OnKeyboardInput(EKeyboardInput input) override;

private:
    void Refresh();

    Ref<ChallengeCard> m_Card;
    DateTime m_ShownDay;
};
