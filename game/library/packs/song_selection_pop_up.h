#pragma once

#include <functional>

#include "engine/objects/recovers.h"
#include "game/library/core_song_library.h"

class BasePopUp;
class CurrencyPopUpManager;
class ReusingList;
class Text;

// The hub's list of one world's song packs, over the hub's sky. Template: "library/song_selection".
class SongSelectionPopUp : public SingletonComponent<SongSelectionPopUp, CoreSongLibrary>, public Recovers {
public:
    Ref<Object> page;  // inactive while it is closed
    Ref<Text> textTitle;
    std::map<EWorldType, std::string> templateTitle;
    std::vector<Asset<Template>> islands;  // by world
    Ref<Object> parentIsland;
    Ref<ReusingList> list;  // its second template closes it
    Ref<CurrencyPopUpManager> currencyPanels;
    float waitToOpenDuration = 0.1f;

    // ---- Ways in. A forced song skips the list, and starts that pack's puzzles.
    void SelectOpenOption(EWorldType worldType, int forcedSongId = 0);  // from an island; a newcomer's leads to the tutorial
    void ShowPopUp(EWorldType worldType, int forcedSongId = 0);
    void ShowPreviousPopUp() { ShowPopUp(m_CurrentWorldType); }
    static void ComeBack();                                         // the same, where there is a hub
    void OpenSongPackMode(EWorldType worldType, int forcedSongId);  // back from a pack: its choice, with the list behind it

    // ---- Ways out
    void OnButtonExit() override { CloseAndThen(BackToHub); }
    void OpenSongModePopUp(SongItem& songItem);
    void OnCoinShop();
    void CloseAndThen(std::function<void()> followUp);  // which takes over the screen; the first of two counts

    void ReloadSongObjects();  // after a reconnection
    void ShowCategorySongs();
    Routine RemoveSongPack(int songId, std::string title);  // from the backend, for an administrator; it asks first

    bool IsOpen() const { return m_IsShowing && !m_FollowUp; }  // until it is asked to close
    bool IsShowing() const { return m_IsShowing; }              // until it has closed
    bool IsFading() const;

protected:
    void OnStart() override;
    Routine CommitButtonExit() override;
    void OnRoutineFailed(std::string_view routine) override;

private:
    Routine Open(int forcedSongId);
    void RefreshTitle();
    static void BackToHub();
    BasePopUp& Base() const;

    EWorldType m_CurrentWorldType = EWorldType::Natural;
    std::function<void()> m_FollowUp;
    Ref<Object> m_Island;
    bool m_IsShowing = false;
};
