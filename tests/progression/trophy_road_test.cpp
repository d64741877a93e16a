/*
 * Checks which milestones come onto the trophy road, in what order, and that they survive
 * restarts, unreadable saves and a second device. Progress is made through Save() or Road(), and
 * the tests then reduce the road to the values of one type with ValuesOf. Where two devices are
 * involved, the local save and the account's record are made to differ first, and signing in or
 * starting again merges them.
 */
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/core/util/json_utils.h"
#include "game/library/songs/user_song_manager.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/progression/trophies/milestones.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "tests/driver/published_songs.h"
#include "tests/progression/progress_test.h"

using testing::ElementsAre;

namespace {
using enum ETrophyRoadMilestone;
using Mission = PlayerMissionScaleKeyData;

TrophyRoadManager& Road() { return *TrophyRoadManager::Instance(); }

// Keeps the order of the road, so ElementsAre on the result checks the sequence as well as the
// values.
std::vector<int> ValuesOf(ETrophyRoadMilestone type) {
    std::vector<int> values;
    for (const TrophyRoadMilestoneData& milestone : Road().GetMilestoneData()) {
        if (milestone.Type() == type) values.push_back(milestone.Value_1());
    }
    return values;
}
}  // namespace

TEST_F(ProgressTest, OnlyGemsComeOntoTheRoadTwice) {
    player.GoToHub();
    // Both passes report the same feats and differ in the mode alone, so whatever is found twice
    // afterwards was not recognised as a repeat.
    for (const ESongMode mode : {ESongMode::Default, ESongMode::Extreme}) {
        Save().AddPlayerDiamonds(3);
        Road().SetPlayerLevelUp(2);
        Road().SetCustomSongOpen(77, mode);
        Road().SetCustomSongCompleted(2, mode);  // without a medal
    }
    // Taken before the restart, to show that loading neither repeats nor drops a milestone.
    const size_t length = Road().GetMilestoneData().size();
    player.RestartGame();
    EXPECT_EQ(Road().GetMilestoneData().size(), length);
    EXPECT_THAT(ValuesOf(AcquireGems), ElementsAre(3, 3));
    EXPECT_THAT(ValuesOf(PlayerLevelUp), ElementsAre(1, 2));
    EXPECT_EQ(std::ranges::count(ValuesOf(OpenCustomSongPack), 77), 1);
    EXPECT_THAT(ValuesOf(CompleteCustomSongPack), testing::IsEmpty());
}

TEST_F(ProgressTest, ARoadThatLagsIsKeptAndAnUnreadableOneIsMadeAnew) {
    player.GoToHub();
    Save().AddPlayerDiamonds(3);
    // Raises the level behind the road's back. Init then adds the level reached, 5, without
    // filling in 2 to 4, and leaves the gems alone.
    Save().SavePlayerLevel(5);
    Road().Init();
    EXPECT_THAT(ValuesOf(PlayerLevelUp), ElementsAre(1, 5));
    EXPECT_THAT(ValuesOf(AcquireGems), ElementsAre(3));

    // A road made anew has the first and the current level, with wider gaps between the higher the
    // player is: steps of 1 up to level 5, of 2 up to 12, and of 4 up to 14 before the final 16.
    const std::pair<int, std::vector<int>> cases[] = {{5, {1, 3, 4, 5}}, {12, {1, 4, 6, 8, 10, 12}}, {16, {1, 6, 10, 14, 16}}};
    for (const auto& [level, levelUps] : cases) {
        Save().SavePlayerLevel(level);
        // The text breaks off inside a key, so nothing of it can be parsed and Init has to start
        // from the player's level.
        Save().SetTrophyRoadMilestoneData("{\"array\":[{\"ti");
        Road().Init();
        EXPECT_EQ(ValuesOf(PlayerLevelUp), levelUps);
    }

    // Here the JSON as a whole is valid and single entries are rubbish: a bare number, an unknown
    // type, a broken mission. The gems between them must be kept, with their numbers given as
    // text.
    Save().SetTrophyRoadMilestoneData(
        R"({"array":[7,{"time":"soon","type":"Picnic"},{"type":"PlayerMissionScaleKey","value_1":"{"},
        {"time":"5","type":"AcquireGems","value_1":"9"},{"type":"CompleteCustomSongPack","value_1":"-4","value_2":"99"}]})");
    Road().Init();
    EXPECT_THAT(ValuesOf(AcquireGems), ElementsAre(9));
    Tap("Hub HUD/Level");
}

TEST_F(ProgressTest, APublishedSongBringsItsLikesInTens) {
    player.GoToHub();
    UserSongManager::Instance()->AddMySongToList("Mine", {}).uniqueId = "mine";
    ServerAssetsLoaderManager& assets = *ServerAssetsLoaderManager::Instance();
    assets.SetLoadStep({}, ServerAssetsLoaderManager::ELoadStep::ReadyToUse);
    // 9 likes reach no ten, 25 give 20, 29 add nothing, 57 give 50 and pass over 30 and 40, and
    // the fall to 41 takes nothing away.
    for (const int likes : {9, 25, 29, 57, 41}) {
        const StoreChanges songs{{"Mine", StoreValue(PublishedRecord("mine", "Mine", {}, likes))}};
        ServerPublishedSongsManager::Instance()->TakeIn(JsonDocument(StoreValue(songs).AsJson()).Root());
        Road().CheckPublishedSongs();
    }
    EXPECT_THAT(ValuesOf(PublishedSong), testing::SizeIs(1));
    EXPECT_THAT(ValuesOf(SongLikes), ElementsAre(20, 50));
    Tap("Hub HUD/Level");
    player.Picture("trophy_road_likes");
}

TEST_F(ProgressTest, ASecondDeviceKeepsTheOrderOfTheRoad) {
    player.GoToHub();
    SignInAs("anna");
    Save().AddPlayerDiamonds(3);
    // Gives the gems time to reach the account before the first device quits.
    player.Wait(2);
    player.Quit();
    // With another data folder the next start finds no local save, just as on a new device.
    player.settings.dataFolder += "-other";
    player.GoToHub();  // which gives the first instruments again
    SignInAs("anna");
    // The first gifts of the new device are already on its road at sign-in, and must not end up
    // behind the gems from the account.
    EXPECT_EQ(Road().GetMilestoneData().back().Type(), AcquireGems);
}

TEST_F(ProgressTest, TwoDevicesLoseNoMilestoneNoMissionAndNoResult) {
    player.GoToHub();
    SignInAs("anna");
    const std::string record = "users/" + backend.UserIdOf("anna@example.org"), results = "AnalyticsCustomSongPuzzles_2";
    // The other device's road is a copy of this one with gems of its own, so all but the last
    // milestone are shared.
    TrophyRoadMilestoneData::List otherRoad = Road().GetMilestoneData();
    otherRoad.push_back(Milestones::Gems(8));

    // Offline, the following changes stay on this device until the next start.
    backend.isReachable = false;
    player.Wait(1);
    Save().AddPlayerDiamonds(3);
    Save().SaveData(Mission::SaveKey, JsonUtils::ToJson<Mission>({{1, 0, 0, 3, 0, 0}, {4, 0, 0, 1, 0, 0}}));
    Save().SaveData(results, R"([{"levelNumber":"1","mistakes":"0","result":"ExitLevel"},{"levelNumber":"2"}])");
    player.Quit();
    // Written after quitting and before the line is back, so the merge happens at the start.
    backend.Write(record, {{"TrophyRoadMilestones", JsonUtils::ToJson(otherRoad)},
                           {"PlayerMissionScaleKey", JsonUtils::ToJson<Mission>({{1, 0, 0, 1, 2, 0}})},
                           {results, R"([{"levelNumber":"1","mistakes":"2","result":"Completed"}])"}});
    backend.isReachable = true;
    player.StartGame();
    player.Wait(2);

    EXPECT_THAT(ValuesOf(AcquireGems), ElementsAre(8, 3));
    // Shared milestones are not doubled: the other road plus this device's 3 gems.
    EXPECT_EQ(Road().GetMilestoneData().size(), otherRoad.size() + 1);
    // Mission 1 takes the larger number in each place, {1,0,0,3,0,0} and {1,0,0,1,2,0} giving
    // {1,0,0,3,2,0}. Mission 4 was known here alone and stays.
    EXPECT_THAT(PlayerMissionManager::Instance()->ScaleKeyMissions(),
                ElementsAre(Mission{1, 0, 0, 3, 2, 0}, Mission{4, 0, 0, 1, 0, 0}));
    // Level 1 takes the completion with 2 mistakes over leaving with 0, and level 2 from this
    // device follows it.
    EXPECT_THAT(Save().FetchData(results), testing::ContainsRegex("Completed.*\"levelNumber\":\"2\""));
    EXPECT_EQ(backend.ReadRecord(record)["TrophyRoadMilestones"], Save().GetTrophyRoadMilestoneData());
}

TEST_F(ProgressTest, NothingReachesTheDiskBeforeItsWholeFrame) {
    player.GoToHub();
    const int diamonds = Save().PlayerDiamonds();
    Save().AddPlayerDiamonds(3);  // and a milestone
    Save().SetScreenVisitedStudyGroups(true);
    // No frame has passed since the changes, so the stop catches them unsaved and the next start
    // must find the old count.
    player.StopEngine();
    player.GoToHub();
    EXPECT_EQ(Save().PlayerDiamonds(), diamonds);
}
