/*
 * Keeps the list of milestones in step with its text in the save. The Set methods build a
 * milestone and pass it to Record(), which reads the save if its text has changed, drops what is
 * already known, inserts by time and writes the list back. Until Init() has run, milestones wait
 * in m_Early. Init() runs as a loading step and again after a reconnection, so it has to bear
 * repeating.
 */
#include "game/progression/trophies/trophy_road_manager.h"

#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/json_utils.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/trophies/milestones.h"

COMPONENT(TrophyRoadManager, Component, songLikesRequiredAmount, oldUserPlayerLevelDivider)

namespace {
using Milestone = TrophyRoadMilestoneData;

const LoadingStepRow load({.state = ELoadingState::MusicalJourney, .start = [] { TrophyRoadManager::Instance()->Init(); }});

// Likes that have fallen since, and then pass a lower mark, are nothing new.
bool Holds(const Milestone::List& road, const Milestone& milestone) {
    const std::string identity = milestone.Identity();
    const bool isLikes = milestone.Type() == ETrophyRoadMilestone::SongLikes;
    return std::ranges::any_of(road, [&](const Milestone& other) {
        if (other.type != milestone.type) return false;
        // A stored mark of 30 likes covers 20 and 30 for the same song, but not 40.
        return isLikes ? other.description == milestone.description && other.Value_1() >= milestone.Value_1()
                       : other.Identity() == identity;
    });
}

int HighestLevel(const Milestone::List& road) {
    int level = 0;
    for (const Milestone& milestone : road) {
        if (milestone.Type() == ETrophyRoadMilestone::PlayerLevelUp) level = std::max(level, milestone.Value_1());
    }
    return level;
}

const ReconnectionRow reconnection({.turn = EReconnection::TrophyRoad, .load = [] { TrophyRoadManager::Instance()->Init(); }});
}  // namespace

void TrophyRoadManager::Init() {
    // Must come first: until it is set, GetMilestoneData() doesn't read the save and Record() only
    // queues.
    m_IsInitialized = true;
    const int level = SaveManager::Instance()->PlayerLevel();
    // Catches up with a level that the road lacks. If the road ends at 6 and the save is at 8,
    // only 8 is added, not 7.
    if (HighestLevel(GetMilestoneData()) < level) SetPlayerLevelUp(level);
    // The exchange empties the queue, so a second Init() doesn't record the same gems again, which
    // Holds() wouldn't stop.
    for (Milestone& milestone : std::exchange(m_Early, {})) Record(std::move(milestone));
    CheckPublishedSongs();
}

void TrophyRoadManager::SetPlayerLevelUp(int playerLevel) { Record(Milestones::LevelUp(playerLevel)); }
void TrophyRoadManager::SetInstrumentAcquired(std::string_view instrument) { Record(Milestones::Instrument(instrument)); }
void TrophyRoadManager::SetGemsAcquired(int gems) { Record(Milestones::Gems(gems)); }
void TrophyRoadManager::SetCustomSongOpen(int songId, ESongMode songMode) { Record(Milestones::SongOpened(songId, songMode)); }
void TrophyRoadManager::SetPublishedSong(std::string_view songName) { Record(Milestones::SongPublished(songName)); }

void TrophyRoadManager::SetPlayerMissionScaleKey(const PlayerMissionScaleKeyData& missionData) {
    Record(Milestones::MissionMastered(missionData));
}

void TrophyRoadManager::SetCustomSongCompleted(int songId, ESongMode songMode) {
    const SongDataManager& songs = *SongDataManager::Instance();
    const int medal = songs.GetSongMedalStars(songId, songs.GetSongPackDifficulty(songId), songMode);
    // The medal is part of the identity, so a better one later becomes a milestone of its own.
    if (medal > 0 && songId != SongData::TutorialSongId) Record(Milestones::SongCompleted(songId, songMode, medal));
}

void TrophyRoadManager::CheckPublishedSongs() {
    for (const Milestone::List& group : Milestones::OfPublishedSongs(songLikesRequiredAmount)) {
        // Songs and likes that are already on the road are dropped by Record(), so this can be
        // called repeatedly.
        for (const Milestone& milestone : group) Record(milestone);
    }
}

const Milestone::List& TrophyRoadManager::GetMilestoneData() {
    // The returned reference is to the member list itself, which a later read or Record() may
    // rebuild, so iterators into it shouldn't be kept.
    if (m_IsInitialized) ReadSaveData();
    return m_ListMilestoneData;
}

void TrophyRoadManager::Record(Milestone milestone) {
    if (!m_IsInitialized) return m_Early.push_back(std::move(milestone));
    // Without this, a save that has changed since would be overwritten with the old list.
    ReadSaveData();
    if (milestone.Type() != ETrophyRoadMilestone::AcquireGems && Holds(m_ListMilestoneData, milestone)) return;
    // The search needs the list sorted by time. An equal timestamp goes behind those already
    // there, which keeps the order of recording.
    const auto place = std::ranges::upper_bound(m_ListMilestoneData, milestone.Timestamp(), {}, &Milestone::Timestamp);
    m_ListMilestoneData.insert(place, std::move(milestone));
    UpdateSaveData();
}

void TrophyRoadManager::ReadSaveData() {
    std::string text = SaveManager::Instance()->GetTrophyRoadMilestoneData();
    // Before the first read m_SavedText has no value and equals no text, so even an empty save
    // gets past this line.
    if (text == m_SavedText) return;
    if (auto road = Milestone::ReadList(text, Milestone::SaveKey)) {
        m_ListMilestoneData = std::move(*road);
        m_SavedText = std::move(text);
        return;
    }
    // Reached when the text is empty or can't be read. The made-up road is partly random, so it is
    // stored at once; otherwise a later start would show a different one.
    m_ListMilestoneData = Milestones::PastEvents(oldUserPlayerLevelDivider, songLikesRequiredAmount);
    UpdateSaveData();
}

void TrophyRoadManager::UpdateSaveData() {
    // Remembering the written text spares ReadSaveData() from parsing the manager's own list
    // again.
    m_SavedText = JsonUtils::ToJson(m_ListMilestoneData);
    SaveManager::Instance()->SetTrophyRoadMilestoneData(*m_SavedText);
}
