/*
 * Puts the trophy road in the place of an open profile pop-up, and brings that profile back on
 * closing. Show fills the view at once from the manager's milestones. A routine then finalizes the
 * published songs over as many steps as that takes, and lengthens the view if the milestone count
 * has changed by then.
 */
#include "game/progression/trophies/trophy_road_screen.h"

#include "game/backend/data/server_assets_loader_manager.h"
#include "game/progression/profile/profile_pop_up.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "game/progression/trophies/trophy_road_view.h"

COMPONENT(TrophyRoadScreen, HubPage, itemOffsetY)

namespace {
constexpr auto PublishedSongs = ServerAssetsLoaderManager::EAssetType::PublishedSongs;

const TrophyRoadMilestoneData::List& Road() { return TrophyRoadManager::Instance()->GetMilestoneData(); }
}  // namespace

void TrophyRoadScreen::Show() {
    if (IsOpen()) return;
    // Cleared on each opening, so that OnClose can't bring back a profile from an earlier visit.
    m_WaitingProfile = nullptr;
    for (ProfilePopUp* profile : Object::FindAll<ProfilePopUp>()) {
        if (profile->IsOpen()) m_WaitingProfile = profile;
    }
    if (m_WaitingProfile) m_WaitingProfile->ForceClose();
    TrophyRoadView& view = *Open().Get<TrophyRoadView>();
    view.Show(Road(), itemOffsetY);
    AddPublishedSongs(&view);
}

// The road doesn't wait for them: what they add comes at its end.
Routine TrophyRoadScreen::AddPublishedSongs(Ref<TrophyRoadView> view) {
    ServerAssetsLoaderManager& assets = *ServerAssetsLoaderManager::Instance();
    // Counted before the finalizing starts, since the comparison below is what tells whether
    // milestones came in.
    const size_t known = Road().size();
    assets.FinalizeServerAssets(PublishedSongs);
    while (assets.IsServerAssetFinalizing(PublishedSongs)) co_await ServiceStep();
    if (Road().size() != known) view->Lengthen(Road());
}

void TrophyRoadScreen::OnClose() {
    if (!m_WaitingProfile) return Close();
    ForceClose();
    m_WaitingProfile->ShowPopUp();
}
