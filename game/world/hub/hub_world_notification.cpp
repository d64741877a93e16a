/*
 * Decides which recommendation the bubble shows for the world in front, and opens its song when
 * tapped. The sphere asks for a check when the focus changes, but nothing shows until Activate has
 * run. The check looks for the first valid notice of that world and keeps its song id, which
 * OnSelect later hands to the island in front and to analytics.
 */
#include "game/world/hub/hub_world_notification.h"

#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_sphere.h"
#include "game/world/hub/hub_world_object.h"

RECORD(WorldNotification, worldType, notification, validUntilSongPurchase)
COMPONENT(HubWorldNotification, Component, notifications, bubble, textTitle, textDescription, buttonGoToSong,
          pictureWithoutButton, OnSelect)

namespace {
constexpr int TutorialSong = SongData::TutorialSongId;

// That song stores no stars, so its last puzzle tells.
bool IsTutorialSongSolved() {
    const SongDataManager& songs = *SongDataManager::Instance();
    const int level = songs.GetSongPackLevelCount(TutorialSong);
    const int lastPuzzle = std::ssize(songs.GetSongLevelPuzzles(TutorialSong, level)) - 1;
    const LevelState state =
        SaveManager::Instance()->GetPuzzleState(TutorialSong, level, lastPuzzle, ESongDifficulty::Easy, ESongMode::Default);
    return IsSolved(state);
}

bool IsPurchased(int songId) {
    // One purchase in any of the six pairs of difficulty and mode is enough.
    for (const auto difficulty : {ESongDifficulty::Easy, ESongDifficulty::Medium, ESongDifficulty::Hard}) {
        for (const auto mode : {ESongMode::Default, ESongMode::Extreme}) {
            if (SaveManager::Instance()->IsSongPackPurchased(songId, difficulty, mode)) return true;
        }
    }
    return false;
}

bool IsValid(const WorldNotification& notice) {
    const int songId = notice.validUntilSongPurchase;
    // The tutorial's song comes first, because solving it ends its notice and a purchase does not.
    if (songId == TutorialSong) return !IsTutorialSongSolved();
    return songId <= 0 || !IsPurchased(songId);
}

EWorldType WorldOf(const WorldNotification& notice) {
    if (notice.worldType != EWorldType::MaxCount) return notice.worldType;
    return SongDataManager::Instance()->GetSongPackGenre(notice.validUntilSongPurchase);
}

bool IsGuideSpeaking(EWorldType world) {
    using enum EFirstTimeUserExperience;
    // True keeps the bubble away. During the first song the Natural world may still speak; at the
    // other steps up to GoToLibrary no world may, and after that all may.
    const auto step = SaveManager::Instance()->TutorialState_FTUE();
    return step == FirstSong ? world != EWorldType::Natural : step <= GoToLibrary;
}
}  // namespace

void HubWorldNotification::ShowAgain() {
    if (const auto notice = Instance()) notice->CheckNotification(HubSphere::Instance()->IslandOnFocus().worldType);
}

void HubWorldNotification::Activate() {
    m_IsActivated = true;
    CheckNotification(HubSphere::Instance()->IslandOnFocus().worldType);
}

void HubWorldNotification::CheckNotification(EWorldType worldType) {
    if (!m_IsActivated) return;
    bubble->SetActive(false);  // so that it pops up anew
    const WorldNotification* notice = FindNotification(worldType);
    if (!notice) return;
    m_SelectedSongId = notice->validUntilSongPurchase;
    const std::string& words = notice->notification;
    // Only the first line break splits the text. With a title of 5 characters, lineEnd is 5 and
    // the description starts at 6. Without a break, npos makes the whole text the title.
    const size_t lineEnd = words.find('\n');
    textTitle->SetText(words.substr(0, lineEnd));
    textDescription->SetText(lineEnd == words.npos ? "" : words.substr(lineEnd + 1));
    const bool hasButton = m_SelectedSongId == TutorialSong && worldType == EWorldType::Natural;
    buttonGoToSong->SetActive(hasButton);
    pictureWithoutButton->SetActive(!hasButton);
    bubble->SetActive(true);
}

void HubWorldNotification::OnSelect() {
    if (CanvasHubManager::IsGameUiActive()) return;
    // The order matters: the offline pop-up is asked for only when the song's instruments are
    // still missing, so a downloaded song opens without a connection.
    if (!SongDataManager::Instance()->IsSongInstrumentsDownloaded(m_SelectedSongId) && LostWifiPopUp::ShowIfOffline()) return;
    UiButtonBlocker::Instance()->OnBlockDoubleButtonTap();
    HubSphere::Instance()->OnSelectCurrent(m_SelectedSongId);
    AnalyticsManager::Instance()->SendHubSongNotificationBubbleEvent(m_SelectedSongId);
}

const WorldNotification* HubWorldNotification::FindNotification(EWorldType worldType) const {
    if (IsGuideSpeaking(worldType) || !SongDataManager::Instance()->IsHubWorldUnlocked(worldType)) return nullptr;
    for (const WorldNotification& notice : notifications) {
        if (WorldOf(notice) == worldType && IsValid(notice)) return &notice;
    }
    return nullptr;
}
