/*
 * Opens the hub's scoreboards and leads from the worlds' tabs to a single ranking.
 * ScoreboardSelection makes a page on Open and destroys it on Close, which also turns back the
 * input and hub settings that Open changed. The page lists what EntriesOf returns for a world; a
 * tapped row passes its entry up to ShowLeaderboard, which swaps the list for the ranking. OnBack
 * goes the same way in reverse.
 */
#include "game/library/scoreboards/scoreboard_selection.h"

#include "engine/data/unicode.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/game_services_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/library/scoreboards/scoreboard_screen.h"
#include "game/music/catalogue/catalogue_sources.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/ui/widgets/paper_page.h"
#include "game/ui/widgets/reusing_list.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_widgets.h"
#include "game/world/hub/hub_world_notification.h"

COMPONENT(ScoreboardSelection, Component, page)
COMPONENT(ScoreboardPage, Component, tabs, containerMain, containerScoreboard, ShowCategorySongs, OnBack)
COMPONENT(ScoreboardSongPackItem, Component, textSongTitle, textSongTitleCentered, textSongCreator, textSongMode, OnButtonSelect)
COMPONENT(ButtonScoreboard, Component, OnClick)

namespace {
SongPackFacts PackOf(const ScoreboardEntry& entry) { return SongDataManager::Instance()->GetSongPackFacts(entry.songId); }
bool IsTutorial(const ScoreboardEntry& entry) { return entry.songId == SongData::TutorialSongId; }

std::string TitleOf(const ScoreboardEntry& entry) {
    // A pack can have several rankings, so the difficulty goes into the title, as in "Canon
    // [Easy]"; the tutorial has just one entry.
    return IsTutorial(entry) ? PackOf(entry).name : Join(PackOf(entry).name, " [", Enum::Name(entry.difficulty), "]");
}

bool IsListedBefore(const ScoreboardEntry& first, const ScoreboardEntry& second) {
    // Equal names fall through to difficulty and then mode, which keeps one pack's rankings in a
    // fixed order.
    if (const int order = Unicode::Compare(PackOf(first).name, PackOf(second).name)) return order < 0;
    return std::pair(first.difficulty, first.mode) < std::pair(second.difficulty, second.mode);
}
}  // namespace

void ScoreboardSelection::Open() {
    // A second Open would overwrite m_Page and lose hold of the first page.
    if (IsOpen()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::OpenScoreboards);
    m_Page = &Instantiate(*page, {.parent = &Owner()});
    m_Page->Get<ScoreboardPage>()->ShowCategorySongs(static_cast<int>(EWorldType::Natural));
    GUIController::Instance()->EnableInputController(false);
    HubWidgets::OnOpenPopUp();
    CanvasHubManager::Instance()->GoToScoreboards();
}

void ScoreboardSelection::Close() {
    if (!IsOpen()) return;
    m_Page->Destroy();
    GUIController::Instance()->EnableInputController(true);
    HubWidgets::OnClosePopUp();
    CanvasHubManager::Instance()->GoToHubMain();
    HubWorldNotification::ShowAgain();
}

std::vector<ScoreboardEntry> ScoreboardSelection::EntriesOf(EWorldType world) {
    std::vector<ScoreboardEntry> entries;
    for (const SongLeaderboard& ranking : GameServicesManager::Instance()->leaderboards_Song_Time_Attack) {
        const ScoreboardEntry entry{ranking.songId, ranking.songDifficulty, ranking.songMode};
        // The tutorial is left out here and set in front after sorting, so it comes first whatever
        // its name is, and appears once even if the services name it too. A pack without a name is
        // dropped as well.
        if (!IsTutorial(entry) && !PackOf(entry).name.empty() && PackOf(entry).genre == world) entries.push_back(entry);
    }
    std::ranges::sort(entries, IsListedBefore);
    // Difficulty and mode come from the defaults, Tutorial and Default.
    const ScoreboardEntry tutorial{.songId = SongData::TutorialSongId};
    if (PackOf(tutorial).genre == world) entries.insert(entries.begin(), tutorial);
    return entries;
}

void ScoreboardPage::ShowCategorySongs(int world) {
    const std::vector<ScoreboardEntry> entries = ScoreboardSelection::EntriesOf(static_cast<EWorldType>(world));
    // Choosing a tab also closes a ranking that is open.
    OnBackToMainScreen();
    // The tab's number is the value of EWorldType, so the tabs have to stand in that order.
    tabs->Choose(world);
    containerMain->Show({.count = std::ssize(entries), .fill = [entries](Object& row, int index) {
                             row.Get<ScoreboardSongPackItem>()->Init(entries.at(index));
                         }});
    containerMain->SetScrolled(0);
}

void ScoreboardPage::ShowLeaderboard(const ScoreboardEntry& entry) {
    containerScoreboard->Owner().SetActive(true);
    containerScoreboard->Show(TitleOf(entry), {});
    // The list is hidden and not emptied, so going back needs no new ShowCategorySongs.
    containerMain->Owner().SetActive(false);
}

void ScoreboardPage::OnBack() {
    if (containerScoreboard->Owner().IsActive()) return OnBackToMainScreen();
    ScoreboardSelection::Instance()->Close();
}

void ScoreboardPage::OnBackToMainScreen() {
    containerScoreboard->Owner().SetActive(false);
    containerMain->Owner().SetActive(true);
}

void ScoreboardSongPackItem::Init(const ScoreboardEntry& entry) {
    m_Entry = entry;
    // Each switch is set both ways, because the row may have shown another entry before.
    textSongTitleCentered->Owner().SetActive(IsTutorial(entry));
    textSongTitle->Owner().SetActive(!IsTutorial(entry));
    textSongCreator->Owner().SetActive(!IsTutorial(entry));
    textSongTitleCentered->SetText(TitleOf(entry));
    textSongTitle->SetText(TitleOf(entry));
    textSongCreator->SetText(PackOf(entry).artist);
    textSongMode->SetActive(entry.mode == ESongMode::Extreme);
}

// The row has to sit below a ScoreboardPage, which it looks up at each tap.
void ScoreboardSongPackItem::OnButtonSelect() { Owner().GetInParents<ScoreboardPage>()->ShowLeaderboard(m_Entry); }

void ButtonScoreboard::OnStart() {
    const Tuner& tuner = *Tuner::Instance();
    Owner().SetActive(tuner.enableGameServices && tuner.enableGooglePlayGames && tuner.enableHubButtonLeaderboard);
}
