/*
 * Runs a profile of two pages, the player's summary and the missions, and starts practice runs
 * from the second. ProfilePages holds the template's parts and passes clicks on to the pop-up,
 * which shows one page at a time and reads from the mission page's active state which one is open.
 * A run starts in a routine that covers the screen, sets the run up and closes the profile; the
 * flag it sets makes the next opening return to the same category.
 */
#include "game/progression/profile/profile_pop_up_old.h"

#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_fader.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/progression/missions/player_profile_mission_item.h"
#include "game/progression/profile/profile_summary.h"
#include "game/ui/widgets/paper_page.h"
#include "game/ui/widgets/reusing_list.h"
#include "game/world/hub/canvas_hub_manager.h"

// The parts of the template "progress/profile_pages".
class ProfilePages : public Component {
public:
    Ref<Object> parentPageProfile, parentPageMissions, tabMissions, parentMissionListHeader;
    Ref<ProfileSummary> summary;
    Ref<PaperTabs> tabs, missionCategories;
    Ref<ReusingList> missionList;
    Ref<Text> textEmptyMissionsList;
    Ref<Image> imageEmptyMissionsList;
    std::vector<std::string> templateEmptyMissionsList;  // by category
    std::vector<Color> rowColors;                        // in turn

    void OnExit() { ProfilePopUpOld::Instance()->OnExit(); }
    void OnEmptyListPlay() { ProfilePopUpOld::Instance()->OnButtonMissionsEmptyListPlay(); }

protected:
    void OnCreate() override {
        tabs->onChosen.Add(this, [](int) { ProfilePopUpOld::Instance()->OnPageMyMissions(); });
        missionCategories->onChosen.Add(this, [](int category) { ProfilePopUpOld::Instance()->OnMissionCategory(category); });
        tabMissions->SetActive(Tuner::Instance()->enablePlayerMissions);
    }
};
COMPONENT(ProfilePages, Component, parentPageProfile, parentPageMissions, tabMissions, parentMissionListHeader, summary, tabs,
          missionCategories, missionList, textEmptyMissionsList, imageEmptyMissionsList, templateEmptyMissionsList, rowColors,
          OnExit, OnEmptyListPlay)
COMPONENT(ProfilePopUpOld, ProfilePopUp)

namespace {
using Mission = PlayerMissionScaleKeyData;

Mission::List MissionsOf(int category) {
    Mission::List missions = PlayerMissionManager::Instance()->ScaleKeyMissions();
    // The category is an index into PracticeThemes. Filtering works on the local list, so the
    // manager's missions stay complete for the next category.
    std::erase_if(missions,
                  [=](const Mission& mission) { return mission.Theme() != PracticeThemes.at(category) || !mission.IsListed(); });
    std::ranges::sort(missions, [](const Mission& first, const Mission& second) { return first.CompareTo(second) < 0; });
    return missions;
}

// Takes the first theme with a listed mission; if there is none it falls back to 0, and the page
// then shows that theme's text for an empty list.
int GetDefaultMissionCategory() {
    for (int category = 0; category < std::ssize(PracticeThemes); ++category) {
        if (!MissionsOf(category).empty()) return category;
    }
    return 0;
}
}  // namespace

void ProfilePopUpOld::ForceOpen() {
    m_Pages = &*Open().Get<ProfilePages>();
    OnPageProfile();
    // The player's page is drawn first and replaced only if a mission's run was started. The
    // exchange clears the flag, so one run leads back to the missions once.
    if (std::exchange(PlayerMissionManager::Instance()->isPlayerMissionRun, false)) OnMissionCategory(m_PreviousMissionsCategory);
}

void ProfilePopUpOld::BackToMyMissions() {
    PracticeModeManager::Instance()->RefreshParameters();
    ForceOpen();
}

void ProfilePopUpOld::OnExit() {
    // Leaving is ignored while a run is starting, because the routine closes the profile itself at
    // its end.
    if (!IsOpen() || m_Starting.IsRunning()) return;
    // From the missions the first exit leads back to the player's page, and only the next one
    // closes.
    if (m_Pages->parentPageMissions->IsActive()) return OnPageProfile();
    Close();
    if (const auto hub = CanvasHubManager::Instance()) hub->ShowInAppMessage();
}

void ProfilePopUpOld::RefreshContent() {
    if (m_Pages->parentPageMissions->IsActive()) return OnMissionCategory(m_PreviousMissionsCategory);
    OnPageProfile();
}

void ProfilePopUpOld::OnPageProfile() {
    m_Pages->parentPageMissions->SetActive(false);
    m_Pages->parentPageProfile->SetActive(true);
    m_Pages->tabs->Choose(0);
    m_Pages->summary->Show(ShownName());
}

void ProfilePopUpOld::OnPageMyMissions() {
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::OpenPlayerMissions);
    // The tab searches for a theme with missions each time; the category open last serves only
    // redraws, the return from a run and the empty list's button.
    OnMissionCategory(GetDefaultMissionCategory());
}

void ProfilePopUpOld::OnMissionCategory(int category) {
    ProfilePages& pages = *m_Pages;
    m_PreviousMissionsCategory = category;
    pages.parentPageProfile->SetActive(false);
    pages.parentPageMissions->SetActive(true);
    pages.missionCategories->Choose(category);

    const Mission::List missions = MissionsOf(category);
    pages.parentMissionListHeader->SetActive(!missions.empty());
    pages.textEmptyMissionsList->SetText(pages.templateEmptyMissionsList.at(category));
    // The picture is the icon of the category's tab, so the children of the tab bar must each be a
    // PaperTab and stand in the order of PracticeThemes.
    pages.imageEmptyMissionsList->SetSprite(pages.missionCategories->Owner().Children().at(category)->Get<PaperTab>()->icon);
    // Missions and colours are captured by value, so the callback stays valid after this method
    // has returned. The colours repeat: with two of them, rows 0, 2 and 4 get the first. At least
    // one colour is needed as soon as there is a row.
    pages.missionList->Show({.count = std::ssize(missions), .fill = [missions, colors = pages.rowColors](Object& row, int index) {
                                 row.Get<Image>()->color = colors.at(index % colors.size());
                                 row.Get<PlayerProfileMissionItem>()->Init(missions.at(index));
                             }});
    // Without this, a short category opened after a long one could keep the old scroll position.
    pages.missionList->SetScrolled(0);
}

void ProfilePopUpOld::OnButtonMissionsEmptyListPlay() {
    PlayMissionRun(Mission::Of(PracticeThemes.at(m_PreviousMissionsCategory), ScaleType::Major, Note::C1), ESongDifficulty::Easy);
}

void ProfilePopUpOld::PlayMissionRun(Mission mission, ESongDifficulty difficulty) {
    // A second click during the start is dropped, so a run is neither reported nor started twice.
    if (m_Starting.IsRunning()) return;
    const int count = PlayerMissionManager::Instance()->GetCurrentMissionCount(mission.Theme(), difficulty, mission.ScaleType(),
                                                                               mission.ScaleKey());
    AnalyticsManager::Instance()->SendPlayerMissionPlayEvent(mission.Theme(), difficulty, mission.ScaleType(), mission.ScaleKey(),
                                                             count);
    m_Starting = StartMissionRun(mission, difficulty);
}

// The mission is taken by value because the routine goes on after its caller has returned; a
// reference could dangle after the wait.
Routine ProfilePopUpOld::StartMissionRun(Mission mission, ESongDifficulty difficulty) {
    // The steps below wait for the cover, so the change from one pop-up to the other happens
    // behind it.
    co_await SceneFader::Instance()->Cover();
    SceneFader::Instance()->EnableLoadingIndicator(true);
    PlayerMissionManager::Instance()->isPlayerMissionRun = true;
    PracticeModeManager::Instance()->SetRandomThemeRun(mission.Theme(), difficulty, mission.ScaleType(), mission.ScaleKey());
    PracticeModePopUp::Instance()->ShowPopUp();
    PracticeModePopUp::Instance()->OnPlay();
    ForceClose();
}
