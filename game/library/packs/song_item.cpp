/*
 * Carries one list entry from a tap into the puzzles, a performance or the composer.
 * OnButtonSelect leads to the choice of mode, directly or by way of a video, and the chosen action
 * comes back through ProcessAction. Each way in checks for missing instruments before it changes
 * anything for the visit. CountVisit then records the visit and fills the state shared through
 * GameController and SequencerManager, and only after that is the next scene or the import
 * requested.
 */
#include "game/library/packs/song_item.h"

#include "engine/data/content.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/required_instrument_pop_up.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/songs/sequencer_import_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/profile/profile_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/ui/popups/message_pop_up.h"

COMPONENT(SongItem, Component)

namespace {
bool IsOnline() { return ServerManager::Instance()->IsOnlineConnection(); }

// A pack of the backend is cut into levels on the device, whatever its record promises.
bool HasLevels(const SongPackFacts& pack) {
    if (!pack.isFromBackend) return true;
    const CustomSongPackData* song = ServerCustomSongPackManager::Instance()->GetSongPack(pack.songId);
    // A missing record and a count that fails both come out as no levels.
    return song && MySongAnalyzeManager::Instance()->CountMapLevels(*song).value_or(0) > 0;
}
}  // namespace

void SongItem::Create(SongPackFacts pack, ESongDifficulty difficulty, ESongMode mode) {
    m_Pack = std::move(pack);
    m_SongDifficulty = difficulty;
    m_SongMode = mode;
}

void SongItem::UpdateContent() {
    // The offer is worked out here and kept in isVideoAd; a tap uses the stored answer and doesn't
    // ask again.
    isVideoAd = IsVideoOffered();
    std::vector<SongData>& songs = SongDataManager::Instance()->GetSongPacks();
    const auto song = std::ranges::find(songs, SongId(), &SongData::songId);
    // Reading the mark also clears it in the catalogue. Of a pack's several entries only the first
    // one updated becomes new, and its next update makes it old again unless the mark was set
    // anew. An id that the catalogue list lacks is never new.
    m_IsNew = song != songs.end() && std::exchange(song->isShowExclamation, false);
    // The saved mark has to go too, or it would outlast the one just cleared.
    if (m_IsNew) SaveManager::Instance()->SetSongUnlockedExclamation(SongId(), false);
}

ESongDifficulty SongItem::GetSongVisualDifficulty() const {
    const ESongDifficulty named = ServerCustomSongPackManager::Instance()->GetCustomSongDifficulty(SongId());
    // Max means that the backend names no difficulty, so the entry's own one stands.
    return named == ESongDifficulty::Max ? m_SongDifficulty : named;
}

std::string SongItem::DifficultyText() const { return Join("[", Enum::Name(GetSongVisualDifficulty()), "]"); }

bool SongItem::IsTutorial() const { return SongId() == SongData::TutorialSongId; }

bool SongItem::IsOwned() const { return SaveManager::Instance()->IsSongPackPurchased(SongId(), m_SongDifficulty, m_SongMode); }

bool SongItem::IsOffline() const {
    // A backend pack never counts as offline here, whatever the connection; a catalogue pack does
    // only if its instruments aren't on the device.
    return !IsOnline() && !m_Pack.isFromBackend && !SongDataManager::Instance()->IsSongInstrumentsDownloaded(SongId());
}

std::vector<std::string> SongItem::InstrumentsLeftToPurchase() const {
    if (m_Pack.isFromBackend) return SongDataManager::GetCustomSongPackNotPurchasedInstruments(SongId());
    return SongDataManager::Instance()->GetNotPurchasedInstruments(SongId());
}

// The event is a pointer to a member of SongEvents called on the AnalyticsManager, so callers can
// pass any event that takes a ReportedPack.
void SongItem::Report(SongEvent event) const { (*AnalyticsManager::Instance().*event)({SongId(), m_SongDifficulty, m_SongMode}); }

// ---- The row's buttons

void SongItem::OnPreview() {
    // The pop-up has the last word: if it finds no reason to show, the preview goes on.
    if (IsOffline() && LostWifiPopUp::ShowIfOffline()) return;
    SoundManager::Instance()->SetDefaultPuzzleVolumes();
    SongSelectionPopUp::Instance()->OnPreviewSongPack(*this);
}

void SongItem::OnButtonSelect() {
    if (const auto list = SongSelectionPopUp::Instance()) list->StopPreview();
    Report(&SongEvents::SendSongPackOpenEvent);
    if (!isVideoAd) {
        if (IsOwned()) Report(&SongEvents::SendSongPackReturnWithoutAdsEvent);
        return OpenSongPackModeSelection();
    }
    // This check is needed because IsVideoOffered can say yes without a connection.
    if (LostWifiPopUp::ShowIfOffline()) return;
    if (IsOwned()) Report(&SongEvents::SendSongPackReturnWithAdsEvent);
    OnFadeToSongSelectedVideo();
}

void SongItem::OpenSongPackModeSelection() {
    // The list opens the choice itself while it is showing. Otherwise, as after a video, for which
    // the list was closed, the pop-up is opened directly.
    if (IsAnyShowing<SongSelectionPopUp>()) return SongSelectionPopUp::Instance()->OpenSongModePopUp(*this);
    SongPackModePopUp::Instance()->ShowPopUp(*this);
}

// ---- The three ways in

void SongItem::ProcessAction(ESongPackActionEvent action) {
    switch (action) {
        case ESongPackActionEvent::Puzzles: return ProcessActionTypePuzzles();
        case ESongPackActionEvent::Performance: return ProcessActionTypePerformance();
        case ESongPackActionEvent::Composer: return ProcessActionTypeSequencer();
    }
}

void SongItem::ActivateSelectedMode() {
    // The mode pop-up keeps its last choice after closing, so a way in that stopped for
    // instruments can resume here. Without a choice the player returns to the list.
    if (const auto action = SongPackModePopUp::Instance()->previousAction) return ProcessAction(*action);
    SongSelectionPopUp::ComeBack();
}

bool SongItem::IsStoppedByInstruments() {
    const auto required = RequiredInstrumentPopUp::Instance();
    // Without an instance of the pop-up nothing stops the player.
    return required && required->ShowNewSong(*this);
}

void SongItem::ProcessActionTypePuzzles() {
    // SelectFirstSongPopUp comes here without a choice in the mode pop-up, so the action is noted
    // for ActivateSelectedMode in case the instrument check stops this call.
    SongPackModePopUp::Instance()->previousAction = ESongPackActionEvent::Puzzles;
    if (IsStoppedByInstruments()) return;
    // Tested before OnPuzzles, so a pack without levels is neither marked as purchased nor counted
    // as a visit.
    if (!HasLevels(m_Pack)) {
        TellOfMissingLevels();
        return;
    }
    if (SaveManager::Instance()->TutorialState_FTUE() != EFirstTimeUserExperience::Finished) {
        Report(&SongEvents::SendFirstSongPurchasedEvent);
        FTUE_Tutorial_Manager::Instance()->SelectFirstSong();
    }
    OnPuzzles();
}

Routine SongItem::TellOfMissingLevels() {
    MessagePopUp::Instance()->ShowPopUp(Content::Text("library/LibraryScreen/MY_SONG_ERROR_PUZZLE_SET"));
    while (MessagePopUp::Instance()->IsShowing()) co_await ServiceStep();
    // The list comes back only in the hub, and not before the message has closed.
    if (SceneLauncher::IsHub()) SongSelectionPopUp::ComeBack();
}

void SongItem::OnPuzzles() {
    // An owned pack skips this, so the purchase and its first-time event happen once per
    // difficulty and mode.
    if (!IsOwned()) SetSongPackPurchased();
    CountVisit();
    GameController& game = *GameController::Instance();
    // Cleared so that values set for another song don't carry over into this pack.
    game.isPlayPuzzlesPublishedSong = false;
    game.currentMySongName.clear();
    game.currentMapConcertUnlockLevel = SongDataManager::GetConcertUnlockMapLevel(m_Pack.levelCount);
    GUIController::Instance()->SetForceSceneFadeOut(true);
    GUIController::Instance()->SongPackSelected(m_SongDifficulty, m_SongMode);
}

void SongItem::SetSongPackPurchased() {
    SaveManager::Instance()->PurchaseSongPack(SongId(), m_SongDifficulty, m_SongMode);
    SaveManager::Instance()->SaveSongPackPerformanceIntro(SongId(), m_SongDifficulty, m_SongMode, true);
    Report(&SongEvents::SendSongPackFirstTimeEvent);
}

// Unlike the puzzles, this neither purchases the pack nor asks whether it has levels.
void SongItem::ProcessActionTypePerformance() {
    if (IsStoppedByInstruments()) return;
    CountVisit();
    GameController& game = *GameController::Instance();
    game.performanceMode = EPerformanceMode::Concert;
    if (m_Pack.isFromBackend) {
        game.mapSongDifficulty = m_SongDifficulty;
        return GUIController::Instance()->CustomSongPackPerformance(SongId());
    }
    // A catalogue pack ignores the entry's own difficulty here: a hard entry is performed as
    // Medium in the Electronic world and as Easy in the others. A backend pack keeps its own.
    game.mapSongDifficulty = m_Pack.genre == EWorldType::Electronic ? ESongDifficulty::Medium : ESongDifficulty::Easy;
    GUIController::Instance()->Performance(SongId());
}

void SongItem::ProcessActionTypeSequencer() {
    if (IsStoppedByInstruments()) return;
    CountVisit();
    if (!m_Pack.isFromBackend) return SequencerImportSongManager::Instance()->OnImportSong(SongId());
    // Set after CountVisit, because its MakeCurrent resets the composer's load types, and before
    // the composer is opened.
    SequencerManager::Instance()->isCustomSongPack = true;
    SequencerManager::Instance()->customSongPackId = SongId();
    GUIController::Instance()->Sequencer();
}

// Also leaves word for the hub, which then comes back to this entry.
void SongItem::CountVisit() const {
    ProfileManager::Instance()->IncrementSongPack(SongId());
    GameController& game = *GameController::Instance();
    game.wayBack = {.to = EWayBack::SongPack};
    game.mapSongMode = m_SongMode;
    MakeCurrent();
}

void SongItem::MakeCurrent() const {
    GameController& game = *GameController::Instance();
    game.currentSongPackID = SongId();
    game.isNewCustomSongPack = m_Pack.isFromBackend;
    SequencerManager& composer = *SequencerManager::Instance();
    // The reset comes first, so that the fields below describe this pack alone.
    composer.ResetSongLoadTypes();
    // The name carries the displayed difficulty, so a pack called Aria may become "Aria [Easy]".
    composer.SetImportedSongName(Join(m_Pack.name, " ", DifficultyText()));
    composer.importedSongId = SongId();
    composer.importedSongWorldType = m_Pack.genre;
}
