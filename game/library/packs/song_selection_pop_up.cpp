/*
 * Opens the hub's list of one world's songs, fills it and closes it again into whatever comes
 * next. An opening silences the hub, waits briefly and then either starts a forced song or shows
 * the page. The ways out go through CloseAndThen, which stores a follow-up and starts the closing;
 * CommitButtonExit runs that follow-up when the fade is over. m_IsShowing and m_FollowUp together
 * tell the state: showing without a follow-up is open, showing with one is closing.
 */
#include "game/library/packs/song_selection_pop_up.h"

#include "engine/data/content.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_panel.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/flow/settings_pop_up.h"
#include "game/library/packs/cache_custom_song_items.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/packs/song_row.h"
#include "game/library/screen/export_custom_song_pack_pop_up.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/music/catalogue/song_data.h"
#include "game/outreach/button_deep_link.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/widgets/reusing_list.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_sphere.h"
#include "game/world/hub/hub_widgets.h"
#include "game/world/hub/hub_world_object.h"

COMPONENT(SongSelectionPopUp, CoreSongLibrary, page, textTitle, templateTitle, islands, parentIsland, list, currencyPanels,
          waitToOpenDuration, OnCoinShop)

namespace {
// Indexed by EWorldType, so the order must be that of the worlds. A world beyond the end opens as
// usual but sends no button event.
constexpr std::array IslandButtons{EButtonType::IslandUniversal, EButtonType::IslandPop, EButtonType::IslandClassical,
                                   EButtonType::IslandRock, EButtonType::IslandElectronic};

CacheCustomSongItems& Cache() { return *CacheCustomSongItems::Instance(); }

void HideHub() {
    if (const auto hub = CanvasHubManager::Instance()) hub->GoToEmptyScreen();
}

void StartTutorialSong() {
    GameController& game = *GameController::Instance();
    game.currentWorldType = EWorldType::Natural;
    game.currentSongPackID = SongData::TutorialSongId;
    game.isNewCustomSongPack = false;
    GUIController::Instance()->SongPackSelected();
}

// Runs after a reconnection, when the scene may have no such pop-up. A list that is closed or on
// its way out is left alone by ReloadSongObjects.
void ReloadSongs() {
    const auto selection = SongSelectionPopUp::Instance();
    if (selection && SceneLauncher::IsHub()) selection->ReloadSongObjects();
}

const ReconnectionRow reconnection({.turn = EReconnection::SongSelection, .refresh = ReloadSongs, .needsSignIn = true});
}  // namespace

void SongSelectionPopUp::OnStart() {
    // The pop-up may have been asked to show before its start; hiding the page then would undo
    // that opening.
    if (!m_IsShowing) page->SetActive(false);
}

// ---- Ways in

void SongSelectionPopUp::SelectOpenOption(EWorldType worldType, int forcedSongId) {
    // m_IsShowing stays true until the closing has ended, so a tap on an island during the fade is
    // ignored as well.
    if (m_IsShowing || GUIController::Instance()->IsSwitchRequested()) return;
    if (IsAnyShowing<SettingsPopUp>()) SettingsPopUp::Instance()->ForceClose();
    if (const auto invite = ButtonHubInviteFriends::Instance()) invite->ForceClose();
    // A forced song doesn't come from a tap on an island, so it isn't reported as one.
    if (forcedSongId == 0 && size_t(worldType) < IslandButtons.size())
        AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Hub, IslandButtons.at(size_t(worldType)));

    const bool isNewcomer = SaveManager::Instance()->TutorialState_FTUE() == EFirstTimeUserExperience::FirstSong;
    // The tutorial takes over without the list ever showing: m_IsShowing stays false and the hub
    // isn't silenced here.
    if (forcedSongId == SongData::TutorialSongId || (worldType == EWorldType::Natural && isNewcomer)) return StartTutorialSong();
    ShowPopUp(worldType, forcedSongId);
}

void SongSelectionPopUp::ShowPopUp(EWorldType worldType, int forcedSongId) {
    MusicManager::Instance()->EnableSilentVolume(true, true);
    FTUE_Tutorial_Manager::Instance()->SelectHubIsland();
    m_CurrentWorldType = worldType;
    m_IsShowing = true;
    // Without this a follow-up left from before would make IsOpen false, and the new list would
    // refuse to close through CloseAndThen.
    m_FollowUp = nullptr;
    Base().EnableInputController(false);
    if (const auto hub = CanvasHubManager::Instance()) hub->GoToSongSelection();
    HubWidgets::OnOpenPopUp();
    // An opening or closing that is still waiting must not go on and change the page under the new
    // one.
    StopRoutines();
    Open(forcedSongId);
}

void SongSelectionPopUp::ComeBack() {
    if (const auto selection = Instance()) selection->ShowPreviousPopUp();
}

Routine SongSelectionPopUp::Open(int forcedSongId) {
    co_await RealSeconds(waitToOpenDuration);
    // A song that isn't there leaves the list to choose from.
    if (SongItem* forced = Cache().GetSongItem(m_CurrentWorldType, forcedSongId, ESongMode::Default))
        co_return forced->ProcessActionTypePuzzles();

    page->SetActive(true);
    RefreshTitle();
    currencyPanels->RefreshCurrency();
    // The cache comes first, since ShowCategorySongs reads the items of this world from it.
    Cache().UpdateCurrentItems(m_CurrentWorldType);
    ShowCategorySongs();
    if (const auto sphere = HubSphere::Instance()) sphere->IslandOnFocus().OnSongsSeen();
    Base().ShowPopUp();
}

void SongSelectionPopUp::OpenSongPackMode(EWorldType worldType, int forcedSongId) {
    // The song is looked up in the mode that the map was last in, not the default one, so the
    // choice opens for the version just played.
    SongItem* item = Cache().GetSongItem(worldType, forcedSongId, GameController::Instance()->mapSongMode);
    if (!item) return MusicManager::Instance()->EnableSilentVolume(false, true);  // the hub stays as it is
    // Kept although the list itself doesn't open here: ShowPreviousPopUp uses it to come back to
    // the right world.
    m_CurrentWorldType = worldType;
    Base().EnableInputController(false);
    HideHub();
    HubWidgets::OnOpenPopUp();
    SongPackModePopUp::Instance()->ShowPopUp(*item, true);
}

// ---- What it shows

void SongSelectionPopUp::RefreshTitle() {
    const auto title = templateTitle.find(m_CurrentWorldType);
    // A world without a title keeps the title and the island that are already there.
    if (title == templateTitle.end()) return;
    textTitle->SetText(title->second);
    if (m_Island) m_Island->Destroy();
    m_Island = &Instantiate(*islands.at(size_t(m_CurrentWorldType)), {.parent = parentIsland.Get()});
}

void SongSelectionPopUp::ShowCategorySongs() {
    const std::span<const Ref<SongItem>> cached = Cache().SongItems(m_CurrentWorldType);
    // The references are copied because the fill function outlives this call, and the cache may
    // rebuild its items meanwhile, as RemoveSongPack makes it do.
    const std::vector items(cached.begin(), cached.end());
    const int songs = static_cast<int>(items.size());
    // The extra row at the end is the one that closes the list. With 12 songs there are 13 rows,
    // and index 12 is of kind 1; it has no SongRow, so the fill passes it by. A world without
    // songs still shows that one row.
    list->Show({.count = songs + 1,
                .fill =
                    [items](Object& row, int index) {
                        if (const auto song = row.Get<SongRow>()) song->Show(*items.at(index));
                    },
                .kind = [songs](int index) { return index < songs ? 0 : 1; }});
    list->SetScrolled(0);
}

void SongSelectionPopUp::ReloadSongObjects() {
    // While the page is still inactive, the opening is waiting and will fill the list itself.
    if (!IsOpen() || !page->IsActive()) return;
    StopPreview();
    ShowCategorySongs();
    HubWidgets::OnOpenPopUp();
}

Routine SongSelectionPopUp::RemoveSongPack(int songId, std::string title) {
    StopPreview();
    ConfirmationPopUp& question = *ConfirmationPopUp::Instance();
    co_await question.AskToRemove(title + Content::Text("library/CustomSongPackItem/Remove Question"));
    ServerCustomSongPackManager& packs = *ServerCustomSongPackManager::Instance();
    // The pack is looked up again after the answer, since it may have gone while the question was
    // open.
    if (!question.IsAnswerYes() || !packs.GetSongPack(songId)) co_return;
    // Lives to the end of the routine, so it covers the request and the rebuilding of the list.
    const Shown<BlockerMaskFront> blocker;
    co_await packs.RemoveSongData(*packs.GetSongPack(songId));
    // A refusal leaves the cache and the list as they were. Otherwise the song objects are made
    // anew first, as the list would show the removed pack from the old ones.
    if (!packs.ReturnBoolean()) co_return ExportCustomSongPackPopUp::TellOfRefusal(packs);
    Cache().CreateSongObjects();
    ShowCategorySongs();
}

// ---- Ways out

void SongSelectionPopUp::OpenSongModePopUp(SongItem& songItem) {
    // The item is held by a Ref, because this runs after the fade and not during the call.
    CloseAndThen([item = Ref<SongItem>(&songItem)] {
        HideHub();
        SongPackModePopUp::Instance()->ShowPopUp(*item);
    });
}

void SongSelectionPopUp::OnCoinShop() {
    CloseAndThen([] { CoinShopPopUp::Instance()->Open(EComingFrom::SongSelection); });
}

void SongSelectionPopUp::CloseAndThen(std::function<void()> followUp) {
    // The first follow-up makes IsOpen false, so a second is dropped: a tap on a song and then on
    // the coin shop during the fade opens the song's choice. The follow-up must not be empty, or
    // it would count as none and lead back to the hub.
    if (!IsOpen()) return;
    m_FollowUp = std::move(followUp);
    ForceClose();
}

// Half open or half closed, it answers nothing any more: a new hub has a new one.
void SongSelectionPopUp::OnRoutineFailed(std::string_view) { GUIController::Instance()->Hub(true); }

Routine SongSelectionPopUp::CommitButtonExit() {
    // A closing that didn't come through CloseAndThen has no follow-up, and goes back to the hub.
    if (!m_FollowUp) m_FollowUp = BackToHub;
    co_await CoreSongLibrary::CommitButtonExit();
    // If the page never became active, as with a forced song, the second argument is true and the
    // wait below is skipped.
    Base().ClosePopUp(true, !page->IsActive());
    while (page->IsActive() && IsFading()) co_await Frame();
    if (const auto sphere = HubSphere::Instance()) sphere->FinishRotation(true);
    page->SetActive(false);
    m_IsShowing = false;
    // The state is reset before the call, because the follow-up may open this very list again and
    // set both members anew.
    std::exchange(m_FollowUp, nullptr)();
}

// Undoes what ShowPopUp did to widgets, hub screen, volume and input. Another follow-up doesn't
// get this, and has to leave the hub or restore it by itself.
void SongSelectionPopUp::BackToHub() {
    HubWidgets::OnClosePopUp();
    if (const auto hub = CanvasHubManager::Instance()) hub->GoToHubMain();
    MusicManager::Instance()->EnableSilentVolume(false, true);
    Instance()->Base().EnableInputController(true);
}

bool SongSelectionPopUp::IsFading() const { return Base().IsFading(); }

BasePopUp& SongSelectionPopUp::Base() const { return *Get<BasePopUp>(); }
