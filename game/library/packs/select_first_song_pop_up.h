#pragma once

#include "game/ui/popups/pop_up_controller.h"

class ScrollView;
class SongItem;

// Shows the instruments that a pack needs as presents. A tap on any gives them all, and starts the pack's puzzles.
class SelectFirstSongPopUp : public SingletonComponent<SelectFirstSongPopUp, PopUpController> {
public:
    Asset<Template> giftItem;  // with a FreeInstrumentItem
    Ref<ScrollView> scrollRectHorizontal;
    Ref<Object> parentCenteredInstruments, parentScrollingInstruments;
    PerAspect<int> instrumentLimit{3, 3, 3, 4, 4};  // more of them scroll

    bool ShowPopUp(SongItem& songItem);  // false, and nothing opens, where the player lacks none
    void OnPlay();
    void OnExit() override;
    void ForceClose() override;

protected:
    void OnClosed() override;

private:
    void CreateItems();
    void DestroyItems();
    void EnableWorldInput(bool enable) override;

    Ref<SongItem> m_SongItem;
    std::vector<std::string> m_InstrumentNames;
    std::vector<Ref<Object>> m_InstrumentItems;
    bool m_IsSelected = false;
};
