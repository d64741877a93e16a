#pragma once

#include "engine/objects/component.h"
#include "game/types/analytics_types.h"
#include "game/types/music_types.h"
#include "game/types/shop_screen.h"

class Button;
class CameraSwipe;
class InstrumentItem;
class ScrollView;
class Text;

// The shelf of instruments: first the categories, then the cards of one. In composer and concert the player chooses a track's
// instrument on it; on the hub it shows the library's pages. Template: "shop/instrument_selection".
class InstrumentSelection : public SingletonComponent<InstrumentSelection> {
public:
    Ref<Object> screenObject;
    Ref<CameraSwipe> cameraSwipe;            // may be none
    std::vector<Ref<Object>> callerObjects;  // hidden while it is open
    Ref<ScrollView> scrollView;
    Ref<Text> textTitle;
    std::vector<Asset<Template>> categoryCards;
    Asset<Template> instrumentCard;

    void Open();
    void ShowInShop(EShopScreen screenType);  // for the LibraryScreen, which then knows the ways between the pages
    void Close();
    void ShowScreen(EShopScreen screenType);
    void RefreshInstrumentPrice();

    void OnCategory(EInstrumentCategory category);
    void OnButtonExit();
    void OnSelectInstrument(Button& button);
    void OnSelectInstrument(std::string_view instrumentName);  // as if its card was tapped

    bool IsOpen() const { return m_IsOpen; }
    bool IsChoosingForTrack() const { return m_IsOpen && !m_IsInShop; }
    const std::string& SelectedInstrument() const { return m_SelectedInstrument; }  // empty until one is chosen
    EPopUpType CurrentEventScreen() const;

private:
    void Show();
    void AddInstrumentCards(EInstrumentCategory category);
    void EnableWorld(bool enable);
    void ShowCallers(bool show);
    void SendButtonEvent(EButtonType button) const;
    Routine Select(std::string instrumentName);

    std::vector<Ref<Object>> m_Cards;
    EShopScreen m_CurrentScreen = EShopScreen::MaxCount;
    std::string m_SelectedInstrument;
    float m_SavedScrollPosition = 0;
    bool m_IsOpen = false, m_IsInShop = false;
};
