#pragma once

#include "game/library/core_song_library.h"
#include "game/types/analytics_types.h"
#include "game/types/library_types.h"
#include "game/types/shop_screen.h"

class Button;
class SongsPage;

// The hub's one screen for songs and shop. It shows a page at a time, and knows the ways between them.
class LibraryScreen : public SingletonComponent<LibraryScreen, CoreSongLibrary> {
public:
    Asset<Template> songsPage;  // made when it is first shown
    Ref<Object> shopMainPage;

    // ---- Ways in. They do nothing while it is open.
    void OpenSongsLibrary() { Open(EShopScreen::SongsLibrary); }
    void OpenShopMainScreen() { Open(EShopScreen::ShopMainScreen); }
    void OpenShopHats() { Open(EShopScreen::ShopHats); }
    void OpenShopInstruments() { Open(EShopScreen::ShopInstruments); }
    void OpenShopDrums();
    void FadeMusicSilent();

    // ---- Ways out
    void OnButtonExit() override;  // a page back, or out
    void Close();                  // at once; ForceClose also reports it, and opens what follows

    void ShowScreen(EShopScreen screenType);
    bool IsOpen() const { return m_CurrentScreen != EShopScreen::MaxCount; }
    bool IsShowing() const { return IsOpen(); }
    EShopScreen CurrentScreen() const { return m_CurrentScreen; }
    EPopUpType CurrentEventScreen() const;

    // ---- The songs' page
    void ShowSongs(ESongCategory category);
    void ShowMySongs() { ShowSongs(ESongCategory::MySongs); }
    void ShowPublishedSongs() { ShowSongs(ESongCategory::Published); }
    bool IsOpenMySongs() const { return IsOpenList(ESongCategory::MySongs); }
    bool IsOpenPublishedSongs() const { return IsOpenList(ESongCategory::Published); }
    void RefreshCurrentSongsList();
    void OnInternetReconnect() { RefreshCurrentSongsList(); }
    void ClearMySongs() { RefreshCurrentSongsList(); }  // after the player's name has changed
    // The song or template that waited for its instruments goes on.
    void MySongBackToPreviousAction();
    void SongTemplateBackToPreviousAction() { MySongBackToPreviousAction(); }

    // ---- The shop's pages
    void OnFromShopMainToInstruments() { OnPageButton(EShopScreen::ShopInstruments, EButtonType::ShopInstruments); }
    void OnFromShopMainToHats() { OnPageButton(EShopScreen::ShopHats, EButtonType::ShopHats); }
    void OnPageButton(EShopScreen page, EButtonType button);
    void OnBuyItem(Button& button);
    void OnPracticeModeInstrument(std::string_view instrumentName);

protected:
    Routine CommitButtonExit() override;

private:
    void Open(EShopScreen screenType);
    bool IsOpenList(ESongCategory category) const;
    void ShowSongsPage(bool isShown);
    void EnableHub(bool enable);

    Ref<SongsPage> m_SongsPage;
    EShopScreen m_CurrentScreen = EShopScreen::MaxCount;
};
