/*
 * Offers the ways to play a song, and acts on the choice only after the pop-up has closed.
 * ShowPopUp turns a SongItem into an Offer, and ShowOffer lays out the buttons, locks and
 * background from any Offer. Choose records the action in previousAction and closes; OnClosed then
 * calls onChosen with it, or onLeft if nothing was chosen. previousAction stays set until the next
 * offer or another choice, so SongItem can resume the same action later.
 */
#include "game/library/packs/song_pack_mode_pop_up.h"

#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/shortened_text.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/behaviours/transparent_scale.h"
#include "game/ui/popups/fader_taps.h"

COMPONENT(SongPackModePopUp, PopUpController, transformBackground, backgroundSizeFull, backgroundSizeSmall, textSongName,
          textSongArtist, markerExtremeSong, parentButtonPerformance, parentButtonComposer, parentUnlockInfoPuzzlesButton,
          textUnlockInfo, messageLocked, messageEmptySong, parentUnlockInfoConcertButton, parentUnlockInfoComposerButton,
          scaleEffectUnlockInfo, transparentScale, backgroundAlphaDefault, backgroundAlphaIsland, OnPuzzles, OnPerformance,
          OnComposer)

namespace {
constexpr float WidestArtist = 700;

const FaderTapRow tapBeside(FaderTap::Exiting<SongPackModePopUp>(EFaderTap::SongPackMode));
}  // namespace

void SongPackModePopUp::ShowPopUp(SongItem& songItem, bool immediate) {
    songItem.MakeCurrent();
    // Reaching this choice settles the video question, so the next tap on the entry opens it
    // directly until UpdateContent runs again.
    songItem.isVideoAd = false;
    const SongDataManager& catalogue = *SongDataManager::Instance();
    const int id = songItem.SongId();
    const ESongDifficulty difficulty = songItem.SongDifficulty();
    const ESongMode mode = songItem.SongMode();
    // Captures copies and a Ref, since it runs after closing, when this call's locals are gone.
    const auto start = [=, item = Ref<SongItem>(&songItem)](ESongPackActionEvent action) {
        AnalyticsManager::Instance()->SendSongPackSelectAction(action, {id, difficulty, mode});
        item->ProcessAction(action);
    };
    // The tutorial song counts as unlocked for the composer although its button is hidden;
    // otherwise the unlock hint would show beside the puzzles button.
    ShowOffer({.songName = songItem.Pack().name,
               .songArtist = songItem.Pack().artist,
               .isExtreme = mode == ESongMode::Extreme,
               .isPuzzlesOnly = songItem.IsTutorial(),
               .isConcertUnlocked = catalogue.IsCustomSongConcertModeUnlocked(id, difficulty, mode),
               .isComposerUnlocked = songItem.IsTutorial() || catalogue.IsSongCompleted(id, difficulty, mode),
               .onChosen = start,
               .onLeft = SongSelectionPopUp::ComeBack},
              immediate);
}

void SongPackModePopUp::ShowOffer(Offer offer, bool immediate) {
    m_Offer = std::move(offer);
    // An empty song has no concert, whatever the caller put into the offer.
    m_Offer.isConcertUnlocked &= !m_Offer.isEmptySong;
    // Without this, leaving the pop-up would repeat the choice made at the last showing.
    previousAction.reset();
    SetShortenedText(*textSongName, m_Offer.songName);
    textSongArtist->Owner().SetActive(!m_Offer.songArtist.empty());
    // Widened to the full 700 first, so that shortening and measuring aren't bound by the last
    // artist's width. The box then shrinks to the text: a preferred width of 312.4 gives 313 + 1 =
    // 314, and anything wider than 699 gives 700.
    textSongArtist->Rectangle().SetWidth(WidestArtist);
    SetShortenedText(*textSongArtist, m_Offer.songArtist);
    textSongArtist->Rectangle().SetWidth(std::min(WidestArtist, std::ceil(textSongArtist->PreferredSize().x) + 1));
    markerExtremeSong->SetActive(m_Offer.isExtreme);
    parentButtonPerformance->SetActive(!m_Offer.isPuzzlesOnly);
    parentButtonComposer->SetActive(!m_Offer.isPuzzlesOnly);
    parentUnlockInfoConcertButton->SetActive(!m_Offer.isConcertUnlocked);
    parentUnlockInfoComposerButton->SetActive(!m_Offer.isComposerUnlocked);
    parentUnlockInfoPuzzlesButton->SetActive(m_Offer.isEmptySong);
    // A locked composer or an empty song brings up the hint; a locked concert alone doesn't.
    scaleEffectUnlockInfo->Owner().SetActive(!m_Offer.isComposerUnlocked || m_Offer.isEmptySong);
    textUnlockInfo->SetText(m_Offer.isEmptySong ? messageEmptySong : messageLocked);
    transformBackground->SetSize(m_Offer.isPuzzlesOnly ? backgroundSizeSmall : backgroundSizeFull);
    transparentScale->alphaMax = GameController::Instance()->isHubLibraryOpen ? backgroundAlphaDefault : backgroundAlphaIsland;
    Open(immediate);
}

void SongPackModePopUp::Choose(ESongPackActionEvent action, bool isUnlocked) {
    // Taps that arrive once the pop-up is no longer open are dropped, so they can't replace the
    // recorded choice.
    if (!IsOpen()) return;
    if (!isUnlocked) {
        // A locked way leaves the pop-up open and replays the hint's effect; the reset lets each
        // tap start it from the beginning.
        scaleEffectUnlockInfo->ResetScaling();
        return scaleEffectUnlockInfo->ScaleUp();
    }
    previousAction = action;
    Close();
}

void SongPackModePopUp::OnExit() {
    if (IsOpen()) Close();
}

void SongPackModePopUp::OnClosed() {
    // The offer is moved out before its callbacks run, because a callback may open this pop-up
    // again and fill m_Offer anew. The local copy keeps the running callback alive.
    const Offer offer = std::exchange(m_Offer, {});
    if (previousAction) return offer.onChosen(*previousAction);
    // onLeft may be empty, whereas onChosen is called without a test and so must be set in every
    // offer that can be chosen from.
    if (offer.onLeft) offer.onLeft();
}
