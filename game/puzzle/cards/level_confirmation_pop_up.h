#pragma once

#include "game/ui/popups/pop_up_controller.h"

class LevelTimeBox;
class StarRow;

// Opens over the map for a tapped level: its stars, its best time, and the button that starts it.
class LevelConfirmationPopUp : public SingletonComponent<LevelConfirmationPopUp, PopUpController> {
public:
    std::string titleLevel;  // the number follows
    Ref<Text> textRibbon;
    Ref<StarRow> stars;
    Ref<LevelTimeBox> contentTimeAttack;

    void ShowPopUp(int levelNumber);
    void OnPlay();
    void Clear();  // at each scene switch

protected:
    void OnClosed() override;
    void EnableCanvas(bool enable) override;
    void EnableWorldInput(bool enable) override;

private:
    void ShowBestTime();

    int m_LevelNumber = 0;
    bool m_IsPlayAction = false;
};
