#pragma once

#include "game/ui/popups/pop_up_controller.h"

class ItemSpriteInstrument;

// Hands an instrument over for nothing. The gift is prepared first; whoever then finds IsWaitingToShow shows it.
class GiftInstrumentPopUp : public SingletonComponent<GiftInstrumentPopUp, PopUpController> {
public:
    Ref<ItemSpriteInstrument> icon;
    Ref<Text> textInstrumentName;

    void CheckPuzzleInstrument();                                             // where a level opens with a gift
    void CheckSongCompleteInstrument();                                       // where the song's end earns one
    bool GiveFreeInstrument(std::string_view instrumentName, bool isForced);  // forced: also one that is owned

    bool IsWaitingToShow() const { return m_IsWaitingToShow; }
    void ShowPopUp();
    void OnExit() override;

protected:
    void OnClosed() override;
    void EnableWorldInput(bool enable) override;

private:
    void Activate(std::string_view instrumentName);
    void Give() const;

    std::string m_InstrumentName;
    bool m_IsWaitingToShow = false;
};
