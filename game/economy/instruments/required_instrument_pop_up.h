#pragma once

#include "game/core/util/per_aspect.h"
#include "game/economy/purchase/shop_pop_up.h"

class ScrollView;
class SongItem;
struct SongTemplateData;
struct UserSongData;

// Shows the instruments that a song needs and the player lacks. They are bought one by one; after the last the song goes on.
class RequiredInstrumentPopUp : public SingletonComponent<RequiredInstrumentPopUp, ShopPopUp> {
public:
    Asset<Template> instrumentCard;
    Ref<ScrollView> scrollView;
    Ref<Object> parentCentered;
    PerAspect<int> instrumentLimit{3, 3, 3, 4, 4};  // more than these scroll
    std::string topDescriptionSong, topDescriptionTemplate;
    Ref<Text> textTopDescription;

    // False where nothing is missing: the caller then goes on.
    bool ShowNewSong(SongItem& songItem);
    bool ShowNewSong(const UserSongData& mySong);
    bool ShowNewSong(const SongTemplateData& songTemplate);
    void ShowPreviousSong();  // again, or lets the song go on

    void PurchaseInstrument(std::string_view instrumentName);
    void OnCoinShop();
    void OnExit() override;
    void StraightClose();

    bool IsWaitingToReturn() const { return m_IsWaitingToReturn; }  // it gave way to a purchase or to the coin shop

protected:
    void OnClosed() override;
    void EnableWorldInput(bool enable) override;

private:
    struct Source {
        std::function<std::vector<std::string>()> missing;
        std::function<void()> goOn;
        Ref<SongItem> pack;  // only packs are reported
        bool isTemplate = false;
    };

    bool ShowPopUp(Source source);
    void CreateCards(const std::vector<std::string>& instruments);
    void ReportClosing() const;

    Source m_Source;
    std::vector<Ref<Object>> m_Cards;
    std::string m_InstrumentToBuy;
    bool m_IsWaitingToReturn = false;
};
