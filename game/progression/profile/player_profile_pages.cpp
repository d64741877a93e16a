/*
 * Fills the pages of the player's profile when they are shown. A chosen tab is reported to the
 * pop-up instead of being handled here; Show is what marks the tab, activates the one page and has
 * its content set. Songs come from the played packs and are grouped by difficulty, while the
 * concert and composer pages pass their statistics to the same kind of instrument list. Nothing is
 * cached between two calls, so showing a page again brings it up to date.
 */
#include "game/progression/profile/player_profile_pages.h"

#include "engine/data/unicode.h"
#include "engine/interface/text.h"
#include "game/core/util/text_utils.h"
#include "game/economy/instruments/instrument_icons.h"
#include "game/progression/played_packs.h"
#include "game/progression/profile/profile_summary.h"
#include "game/progression/song_badge_controller.h"
#include "game/progression/statistics/user_analytics_composer_manager.h"
#include "game/progression/statistics/user_analytics_concert_manager.h"
#include "game/ui/widgets/paper_page.h"
#include "game/ui/widgets/reusing_list.h"

COMPONENT(ProfileTopInstruments, Component, parentTopInstrument, textNoInstruments, templateInstrumentNotes)
COMPONENT(PlayerProfilePages, Component, tabs, pages, summary, songLists, parentSongLists, textNoSongs, textConcertsVisited,
          textConcertsParticipated, concertInstruments, composerInstruments, templateConcertsVisited,
          templateConcertsParticipated, extremeLine, OnExit)

namespace {
using EPage = PlayerProfilePopUp::EPage;

std::vector<PlayedPack> CompletedSongs(ESongDifficulty difficulty) {
    std::vector<PlayedPack> songs = PlayedPack::All();
    std::erase_if(songs, [=](const PlayedPack& song) {
        return song.pack.difficulty != difficulty || song.IsTutorial() || !song.IsCompleted();
    });
    // Two sorts give the order of genre, then mode, then name. The second must be stable to keep
    // the names in order within a group: in one genre, Default B, Extreme A and Default A become
    // Default A, Default B, Extreme A.
    std::ranges::sort(songs, Unicode::IsBefore, [](const PlayedPack& song) -> const std::string& { return song.pack.name; });
    std::ranges::stable_sort(songs, {}, [](const PlayedPack& song) { return std::pair(song.pack.genre, song.mode); });
    return songs;
}
}  // namespace

void ProfileTopInstruments::UpdateTopInstruments(const std::vector<AnalyticsUserPlayInstrument>& instruments) {
    textNoInstruments->SetActive(instruments.empty());
    // Runs over the slots, not the instruments. With three slots, two instruments leave the third
    // switched off, and a fourth instrument isn't shown.
    for (size_t index = 0; index < parentTopInstrument.size(); ++index) {
        Object& slot = *parentTopInstrument[index];
        slot.SetActive(index < instruments.size());
        // Leaves an unused slot before its index would reach past the end of the instruments.
        if (index >= instruments.size()) continue;
        slot.Child("Picture")->Get<ItemSpriteInstrument>()->SetInstrument(instruments[index].instrumentName);
        slot.Child("Notes")->Get<Text>()->SetText(
            TextUtils::SetParameter(templateInstrumentNotes, instruments[index].notesPlayed));
    }
}

void PlayerProfilePages::OnCreate() {
    // The number of the tab is taken as the page, so the tabs must stand in the order of EPage.
    tabs->onChosen.Add(this, [](int page) { PlayerProfilePopUp::Instance()->SwitchPage(static_cast<EPage>(page)); });
}

void PlayerProfilePages::Show(EPage page, const std::string& playerName) {
    tabs->Choose(static_cast<int>(page));
    // The same order holds for the pages. All of them are set, so the page shown before goes off
    // without being remembered.
    for (int index = 0; const Ref<Object>& each : pages) each->SetActive(index++ == static_cast<int>(page));
    switch (page) {
        case EPage::Main: return summary->Show(playerName);
        case EPage::Songs: return SetSongItems();
        case EPage::Concert: return UpdateConcert();
        case EPage::Composer:
            UserAnalyticsComposerManager::Instance()->Init();  // counts anew
            return composerInstruments->UpdateTopInstruments(
                UserAnalyticsComposerManager::Instance()->GetParticipationInstruments());
        // Being activated is all that this page gets here.
        case EPage::Practice: return;
    }
}

void PlayerProfilePages::SetSongItems() {
    bool hasAny = false;
    for (int index = 0; const auto difficulty : {ESongDifficulty::Easy, ESongDifficulty::Medium, ESongDifficulty::Hard}) {
        const std::vector<PlayedPack> songs = CompletedSongs(difficulty);
        hasAny |= !songs.empty();
        // The songs are captured by value, because the local list ends with this turn of the loop
        // and the filler may be called for a row later.
        const auto fill = [this, songs](Object& row, int at) {
            const PlayedPack& song = songs.at(at);
            row.Child("Label")->Get<Text>()->SetText(song.mode == ESongMode::Extreme ? Join(song.pack.name, "\n", extremeLine)
                                                                                     : song.pack.name);
            // The medal serves twice, for the type of badge and for its number.
            row.GetInChildren<SongBadgeController>()->Init(BadgeTypeOf(song.Medal()), song.Medal());
        };
        // The lists must be in the order of the difficulties above. An empty one is passed on as
        // well, with a count of 0, so that rows of an earlier showing don't stay.
        songLists.at(index++)->Show({.count = std::ssize(songs), .fill = fill});
    }
    // The text for no songs replaces the lists only if all three difficulties are empty; a single
    // empty one leaves them visible.
    parentSongLists->SetActive(hasAny);
    textNoSongs->SetActive(!hasAny);
}

// Reads the figures as the manager has them, without the recount that the composer page asks for
// first.
void PlayerProfilePages::UpdateConcert() {
    const UserAnalyticsConcertManager& concerts = *UserAnalyticsConcertManager::Instance();
    textConcertsVisited->SetText(TextUtils::SetParameter(templateConcertsVisited, concerts.GetConcertsVisitedCount()));
    textConcertsParticipated->SetText(
        TextUtils::SetParameter(templateConcertsParticipated, concerts.GetConcertsParticipatedCount()));
    concertInstruments->UpdateTopInstruments(concerts.GetParticipationInstruments());
}
