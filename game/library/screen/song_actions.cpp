/*
 * Takes a song, a template or an empty sheet from the library to the puzzles, the concert or the
 * composer. A tap passes Begin, which lets one action through at a time, and for a listed song the
 * player then picks a mode, which OpenIn carries out. Before the screen changes, Leave writes the
 * chosen song into GameController and SequencerManager, where the next screen finds it. If an
 * instrument is missing, the action is kept in m_PreviousAction and run again by
 * BackToPreviousAction.
 */
#include "game/library/screen/song_actions.h"

#include "engine/data/content.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/data/server_error_report_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/required_instrument_pop_up.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/screen/library_screen.h"
#include "game/library/screen/songs_page.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/ui/popups/message_pop_up.h"

COMPONENT(SongActions, Component, OnNewSong)

namespace {
void Tell(std::string_view textKey) { MessagePopUp::Instance()->ShowPopUp(Content::Text(textKey)); }

void SetPuzzleContext(const UserSongData& song, bool isShared, int levelCount) {
    NoteManager::Instance()->SetCurrentSongInfoScaleType(song.SongInfoScaleType());
    GameController& game = *GameController::Instance();
    game.isPlayPuzzlesPublishedSong = isShared;
    game.currentPuzzleOctaveLift = 0;
    game.currentPuzzleTempo = song.GetSongTempo();
    game.mapSongDifficulty = song.Difficulty();
    game.currentMySongLevelCount = levelCount;
    game.currentWorldType = song.Genre();
    game.currentMapConcertUnlockLevel = SongDataManager::GetMySongConcertUnlockMapLevel();
}

// The composer opens and saves the first song of a name.
void PutBeforeItsNamesakes(const std::string& songId) {
    UserSongManager& store = *UserSongManager::Instance();
    UserSongData* song = store.GetMySongDataWithId(songId);
    UserSongData* first = store.GetMySongDataWithName(song->songName);
    if (first == song) return;
    // The contents change places, not the pointers: from here first holds the chosen song and song
    // its namesake. Pointers taken before now show the other song.
    std::swap(*first, *song);
    store.SaveMySongs();
}
}  // namespace

// Looks the song up again on each call, so callers needn't keep a pointer across a wait, in which
// the song may be removed or moved.
const UserSongData* ListedSong::Data() const {
    UserSongManager& store = *UserSongManager::Instance();
    return isShared ? store.GetSharedSongDataWithId(id) : store.GetMySongDataWithId(id);
}

// Besides the running routine, an open mode choice, the age gate and a requested change of screen
// count as busy, since an action may still follow from them.
bool SongActions::IsBusy() const {
    return m_Action.IsRunning() || IsAnyShowing<SongPackModePopUp, ParentAgeGate>() ||
           GUIController::Instance()->IsSwitchRequested();
}

bool SongActions::Begin() {
    if (IsBusy()) return false;
    // A new action drops the one that waited for an instrument, or a later purchase would open a
    // song the player has turned away from.
    m_PreviousAction = nullptr;
    LibraryScreen::Instance()->StopPreview();
    return true;
}

// ---- A song

void SongActions::OnMySongItemSelect(const ListedSong& song, bool immediate) {
    const UserSongData* data = song.Data();
    // The data is tested first, so a tap on a vanished song leaves the preview and the waiting
    // action alone.
    if (!data || !Begin()) return;
    // The choice comes later, so the song and its name are copied and the component is held by a
    // Ref, which is tested before use. The choice is reported even if the component has gone.
    const auto open = [actions = Ref<SongActions>(this), song, name = data->songName](ESongPackActionEvent mode) {
        const auto report =
            song.isShared ? &AnalyticsManager::SendPublishedSongSelectAction : &AnalyticsManager::SendMySongSelectAction;
        (*AnalyticsManager::Instance().*report)(mode, name);
        if (actions) actions->OpenIn(mode, song);
    };
    SongPackModePopUp::Instance()->ShowOffer(
        {.songName = data->songName, .songArtist = data->userName, .isEmptySong = data->IsEmpty(), .onChosen = open}, immediate);
}

void SongActions::OpenIn(ESongPackActionEvent mode, const ListedSong& song) {
    if (!song.Data()) return;
    // Only a shared song is checked for instruments here. The retry comes back through OpenIn, so
    // it looks the song up afresh and checks again.
    if (song.isShared && RequiredInstrumentPopUp::Instance()->ShowNewSong(*song.Data())) {
        m_PreviousAction = [this, mode, song] { OpenIn(mode, song); };
        return;
    }
    switch (mode) {
        case ESongPackActionEvent::Puzzles: m_Action = OpenPuzzles(song); break;
        case ESongPackActionEvent::Performance: OpenConcert(song); break;
        case ESongPackActionEvent::Composer: OpenComposer(song); break;
    }
}

void SongActions::BackToPreviousAction() {
    // The function is moved out before it runs. A template's retry calls Begin, which empties
    // m_PreviousAction and would otherwise destroy the function and its captured template in
    // mid-call. The retry may also store itself again.
    if (m_PreviousAction) std::exchange(m_PreviousAction, nullptr)();
}

// Takes the song by value, since the routine outlives the call that started it.
Routine SongActions::OpenPuzzles(ListedSong song) {
    MySongAnalyzeManager& generator = *MySongAnalyzeManager::Instance();
    generator.Analyze(song.id);
    while (generator.IsAnalyzing()) co_await ServiceStep();
    // The song may have been removed during the analysis, and the lines below use its data without
    // a test.
    if (!song.Data()) co_return Tell("shared_songs/ServerPublishedSongsManager/Gone Message");
    if (generator.IsErrorOccured()) {
        ServerErrorReportManager::Instance()->SendErrorReportMySongCreatePuzzles(song.id, song.isShared,
                                                                                 generator.ErrorMessage());
        co_return Tell("library/LibraryScreen/MY_SONG_ERROR_PUZZLE_SET");
    }
    if (generator.MapLevelCount() == 0) co_return Tell("library/MySongModePopUp/parentUnlockInfo");
    UserSongManager::Instance()->UpdateMySongLevelCount(song.id, generator.MapLevelCount());
    SaveManager::Instance()->PurchaseMyNewSong(song.id);
    // Leave goes before the loading, because it resets the load types and may swap the stored
    // songs. The data for the puzzle context is therefore fetched again after it.
    Leave(song);
    SequencerManager::Instance()->LoadMyOrSharedSongWithId(song.id);
    SongPreviewManager::Instance()->CreatePuzzleSongTracks(SequencerManager::Instance()->Tracks());
    SetPuzzleContext(*song.Data(), song.isShared, generator.MapLevelCount());
    GUIController::Instance()->ReturnToMap(true);
}

void SongActions::OpenConcert(const ListedSong& song) {
    Leave(song);
    GameController::Instance()->performanceMode = EPerformanceMode::Concert;
    GUIController::Instance()->MySongPerformance(song.id);
}

void SongActions::OpenComposer(const ListedSong& song) {
    Leave(song);
    // Leave must have run by now: it sets the currentMySongName read here.
    if (!song.isShared) SaveManager::Instance()->SetMySequencerSong(GameController::Instance()->currentMySongName);
    GUIController::Instance()->Sequencer();
}

// The concert and the map lead on to the composer, which then opens this song. Until then another stays on its desk.
void SongActions::Leave(const ListedSong& song) {
    const std::string name = song.Data()->songName;
    SongsPage::Instance()->RememberPlace(song.id);
    GameController& game = *GameController::Instance();
    game.currentSongPackID = -1;
    game.isNewCustomSongPack = false;
    game.currentMySondID = song.id;
    game.currentMySongName = name;
    game.isCurrentMySongShared = song.isShared;
    game.mapSongMode = ESongMode::Default;

    SequencerManager::Instance()->ResetSongLoadTypes();
    // A shared song is loaded by id and name and isn't among the player's own, so the reordering
    // and the unnamed-song check below don't concern it.
    if (song.isShared) return SequencerManager::Instance()->SetLoadingSharedSong(song.id, name);
    PutBeforeItsNamesakes(song.id);
    // Chosen by itself, what the composer has stored beside a saved song is no longer that one's.
    SaveManager& save = *SaveManager::Instance();
    if (save.UnnamedSequencerSong() == song.id) save.SetUnnamedSequencerSong("");
}

// ---- A new song, from nothing or from a template

void SongActions::OnNewSong() {
    if (!Begin()) return;
    // With an empty id SongsPage restores the list and its scroll position on return, but finds no
    // song to open.
    SongsPage::Instance()->RememberPlace({});
    SequencerManager::Instance()->ResetSongLoadTypes();
    SequencerManager::Instance()->isEmptySong = true;
    GUIController::Instance()->Sequencer();
}

void SongActions::OnSongTemplateItemSelect(const SongTemplateData& templateData) {
    if (!Begin()) return;
    if (RequiredInstrumentPopUp::Instance()->ShowNewSong(templateData)) {
        // The template is copied, as the caller's reference may be gone by the time of the
        // purchase. The retry starts from the top, with Begin included.
        m_PreviousAction = [this, templateData] { OnSongTemplateItemSelect(templateData); };
        return;
    }
    AnalyticsManager::Instance()->SendTemplateAction(ESongPackActionEvent::Composer, templateData.name);
    SongsPage::Instance()->RememberPlace({});
    SequencerManager::Instance()->ResetSongLoadTypes();
    SequencerManager::Instance()->SetLoadingSongTemplate(templateData.name, templateData.category);
    GUIController::Instance()->Sequencer();
}
