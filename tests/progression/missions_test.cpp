/*
 * Follows practice missions from a stored list through played or simulated runs to the saved
 * counts, the progress effect and the trophy road. A mission is written as theme, scale, key and
 * three counts for easy, medium and hard, each full at five. Some tests play through the
 * interface, others call CountRun, which sets up a run and counts it without playing. The last
 * part spoils the saved list and expects the manager to rebuild it from the history of runs and
 * levels.
 */
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/json_utils.h"
#include "game/core/util/presence.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/music/catalogue/catalogue_sources.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/missions/effect_my_mission_progress.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "tests/driver/effect_watch.h"
#include "tests/driver/pupil.h"
#include "tests/driver/recording.h"
#include "tests/driver/screen_check.h"
#include "tests/progression/progress_test.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
using Mission = PlayerMissionScaleKeyData;
using enum ESongDifficulty;

constexpr const char* Jingle = "sounds/soundLevelCompletePopUp";

PlayerMissionManager& Missions() { return *PlayerMissionManager::Instance(); }
// Writes to the save directly, past the manager, so the game has to be started before it is
// called.
void StoreMissions(const Mission::List& list) { SaveManager::Instance()->SaveData(Mission::SaveKey, JsonUtils::ToJson(list)); }

void CountRun(ELevelType theme, ESongDifficulty difficulty, ScaleType scale, Note key) {
    // AddCurrentPracticeRun takes no arguments and counts whatever run was set last, so this has
    // to come first.
    PracticeModeManager::Instance()->SetRandomThemeRun(theme, difficulty, scale, key);
    Missions().AddCurrentPracticeRun();
}
}  // namespace

TEST_F(ProgressTest, AMissionStartsItsOwnRunAdvancesByItAndIsShownAgain) {
    player.SetScreen(960, 540);
    player.GoToHub();
    // Theme 1 is Stairs, scale 1 is minor and key 2 is D. With four easy runs done, the next one
    // reaches the checkpoint.
    StoreMissions({{1, 1, 2, 4, 0, 0}});
    Tap("Hub HUD/Portrait");
    Tap("Missions Tab");
    Tap("Mission Play Button");
    ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsPuzzle));
    player.WaitForScreen();

    Pupil pupil(player);
    pupil.PlayUntilResult();
    pupil.LeaveResult("Replay Button");  // past the checkpoint only the next stage counts
    pupil.Await("the next run", Pupil::IsInLevel);
    pupil.PlayLevel();
    player.WaitForScreen();
    ASSERT_TRUE(SceneLauncher::IsHub());
    // The first run fills easy from 4 to 5 and the replay goes to medium, hence 5, 1, 0.
    EXPECT_THAT(Missions().ScaleKeyMissions(), ElementsAre(Mission{1, 1, 2, 5, 1, 0}));
    EXPECT_THAT(analytics.events, Contains(HasSubstr("PlayerMissionPlay")));
    ASSERT_TRUE(ProfilePopUpOld::Instance()->IsOpen());
    EXPECT_TRUE(player.Find("Mission List/Rows/Mission/Way/Easy/Checkmark").IsActive());
    EXPECT_FALSE(Missions().isPlayerMissionRun);
}

TEST_P(ProgressShapesTest, MissionsPassByThemselvesUpToACheckpointWhichWaitsForATap) {
    player.GoTo(ESceneType::Puzzle);
    EffectMyMissionProgress& effect = *EffectMyMissionProgress::Instance();
    const EffectWatch watch;
    // Just the second entry has a full stage, easy at 5. The others stand at 1, so the effect may
    // pass them without a tap.
    effect.Show({{3, 0, 0, 1, 0, 0}, {4, 0, 7, 5, 2, 0}, {1, 0, 0, 1, 0, 0}, {5, 0, 0, 1, 0, 0}});
    const auto title = [&] { return TextOf("Mission Panel/Banner/Title"); };
    EXPECT_EQ(title(), "Rhythm");
    ASSERT_TRUE(player.WaitUntil([&] { return title() == "Melody"; }));
    player.Wait(0.4f);
    const RectTransform& fill = player.Find<RectTransform>("Mission Panel/Mission/Way/Easy/Bar/Track/Fill");
    const Object& checkmark = player.Find("Mission Panel/Mission/Way/Easy/Checkmark");
    // Taken before the bar has grown, to be compared with its width three seconds later.
    const float before = fill.Width();
    EXPECT_FALSE(checkmark.IsActive() || watch.Heard().contains(Jingle));
    player.Wait(3);
    // The bar grows from 4 of 5 to 5 of 5, and 4 / 5 is 0.8. The effect is still active then
    // because a checkpoint waits for the tap.
    EXPECT_NEAR(before / fill.Width(), 0.8, 0.01);
    EXPECT_TRUE(checkmark.IsActive() && effect.IsActive());
    EXPECT_THAT(watch.Heard(), Contains(Jingle));
    ExpectSoundScreen(player, "mission_progress");
    Tap("Mission Tap Catcher", 0.6f);
    EXPECT_FALSE(effect.IsActive()) << "one tap is enough for all that follow";
}

TEST_F(ProgressTest, ATapLeadsToTheNextCheckpointAndADoubleTapNotPastIt) {
    player.GoTo(ESceneType::Puzzle);
    EffectMyMissionProgress& effect = *EffectMyMissionProgress::Instance();
    effect.Show({{3, 0, 0, 1, 0, 0}, {1, 0, 0, 1, 0, 0}, {4, 0, 7, 5, 2, 0}});
    player.Wait(0.5f);
    Tap("Mission Tap Catcher", 0.1f);
    // Comes a tenth of a second after the first tap, which has skipped to Melody. It must not
    // close the checkpoint before the child has seen it.
    player.TapAt(player.PixelOf("Mission Tap Catcher"));
    player.Wait(0.6f);
    EXPECT_TRUE(effect.IsActive());
    EXPECT_EQ(TextOf("Mission Panel/Banner/Title"), "Melody");
}

TEST_F(ProgressTest, ACheckpointIsHeardAlsoAfterALevelOfAMap) {
    Pupil pupil(player);
    player.GoToHub();
    // One easy run short of the checkpoint in C major, so a level of the map that counts for it
    // makes the effect celebrate.
    StoreMissions({{1, 0, 0, 4, 0, 0}});
    pupil.StartLevel({.firstPuzzle = 3});
    pupil.SolvePuzzle();
    player.Wait(1);
    Tap("Continue Button");
    ASSERT_TRUE(player.WaitUntil(IsAnyActive<EffectMyMissionProgress>));
    player.Wait(1);
    // Records the sound itself instead of the names of effects, so a jingle that is started but
    // can't be heard fails here.
    SoundRecorder recorder;
    player.Wait(3);
    EXPECT_GT(recorder.Take().Loudness(), -30);
}

TEST_F(ProgressTest, OnlyACompletionAtItsStageAdvancesAMission) {
    player.GoToHub();
    StoreMissions({{1, 1, 2, 4, 0, 4}});
    // Easy is at 4, so a hard run is not reported as an increase. It is counted silently all the
    // same: hard goes from 4 to 5, which the result after the next easy run shows, and the trophy
    // road gets its milestone.
    CountRun(ELevelType::Stairs, Hard, ScaleType::Minor, Note::D1);
    EXPECT_THAT(Missions().ScaleKeyMissionIncreases(), IsEmpty());
    EXPECT_EQ(TrophyRoadManager::Instance()->GetMilestoneData().back().Type(), ETrophyRoadMilestone::PlayerMissionScaleKey);
    CountRun(ELevelType::Stairs, Easy, ScaleType::Minor, Note::D1);
    EXPECT_THAT(Missions().ScaleKeyMissionIncreases(), ElementsAre(Mission{1, 1, 2, 5, 0, 5}));
    // Easy is full at 5, so the same run once more changes nothing.
    CountRun(ELevelType::Stairs, Easy, ScaleType::Minor, Note::D1);
    EXPECT_THAT(Missions().ScaleKeyMissionIncreases(), IsEmpty());
    // A pentatonic scale makes no mission. The river run makes one that drops its scale and key:
    // minor and G are stored as 0 and 0.
    CountRun(ELevelType::Stairs, Hard, ScaleType::Major_Pentatonic, Note::C1);
    CountRun(ELevelType::RiverMelody, Easy, ScaleType::Minor, Note::G1);
    EXPECT_THAT(Missions().ScaleKeyMissions(), ElementsAre(Mission{1, 1, 2, 5, 0, 5}, Mission{3, 0, 0, 1, 0, 0}));
    // -1 stands for a mission that isn't in the list, as distinct from one with no runs yet.
    EXPECT_EQ(Missions().GetCurrentMissionCount(ELevelType::Chord, Easy, ScaleType::Major, Note::C1), -1);
}

TEST_F(ProgressTest, ALevelCountsOnceAndAnUnreadableListIsCountedAnewFromTheHistory) {
    Pupil pupil(player);
    pupil.StartLevel({});
    pupil.PlayLevel();
    Mission::List played = Missions().ScaleKeyMissions();
    // One easy level adds exactly one to each mission it touches.
    ASSERT_THAT(played, testing::AllOf(testing::Not(IsEmpty()), testing::Each(testing::Field(&Mission::ce, 1))));
    EXPECT_THAT(Save().FetchData("AnalyticsCustomSongPuzzles_2"), HasSubstr(R"("levelNumber":"1","puzzleNumber":"1")"));

    // Seven easy runs in D minor are stored as history, but the recount below stops at five, the
    // size of a stage.
    for (int run = 0; run < 7; ++run) StoreRun(run);
    // JSON that breaks off, so the next start can't read the list and has to count again.
    Save().SaveData(Mission::SaveKey, "{\"array\":[{");
    player.RestartGame();
    played.push_back({1, 1, 2, 5, 0, 0});
    EXPECT_THAT(Missions().ScaleKeyMissions(), testing::UnorderedElementsAreArray(played));
}

TEST_F(ProgressTest, AMissionsRunKeepsAScaleAndKeyThatPracticeDoesNotOffer) {
    player.GoToHub();
    StoreMissions({{4, 4, 6, 5, 0, 0}});
    Tap("Hub HUD/Portrait");
    Tap("Missions Tab");
    Tap("Mission Play Button");
    ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsPuzzle));
    player.WaitForScreen();
    // Counts the run as it was set up, without playing it. Had the scale or key been replaced by
    // one that practice offers, a second mission would appear in the list.
    Missions().AddCurrentPracticeRun();
    EXPECT_THAT(Missions().ScaleKeyMissions(), ElementsAre(Mission{4, 4, 6, 5, 1, 0}));
}

TEST_F(ProgressTest, TheRecountFindsLevelsOfBackendPacksAndOfPublishedSongs) {
    player.GoToHub();
    const SongPackFacts pack = CatalogueSources::Get().backendPacks().front();
    // SaveLevelStars gets just a level and stars, so the pack and the difficulty it belongs to
    // have to be set here beforehand.
    GameController::Instance()->currentSongPackID = pack.songId;
    GameController::Instance()->mapSongDifficulty = pack.difficulty;
    Save().SaveLevelStars(1, 3);
    Save().SaveData(Mission::SaveKey, "?");
    player.RestartGame();
    Mission::List ofPack = Missions().ScaleKeyMissions();
    ASSERT_THAT(ofPack, testing::Not(IsEmpty()));
    for (Mission& mission : ofPack) {
        // One completion at the difficulty of the pack and a total of one: nothing may land at
        // another difficulty.
        EXPECT_EQ(*mission.Completions(pack.difficulty), 1);
        EXPECT_EQ(mission.CompletionsTotal(), 1);
    }

    Tap("Hub HUD/Level", 1);  // the published songs are taken in when they are first needed
    ASSERT_FALSE(ServerPublishedSongsManager::Instance()->PublishedSongs().empty());
    Save().SaveMyNewSongLevelStars(ServerPublishedSongsManager::Instance()->PublishedSongs().front().uniqueId, 1, 2);
    MySongAnalyzeManager& opened = *MySongAnalyzeManager::Instance();  // the child is opening a song meanwhile
    opened.AnalyzeCustomSongPack(CatalogueSources::Get().backendPacks().back().songId);
    ASSERT_TRUE(player.WaitUntil([&] { return !opened.IsAnalyzing(); }));
    const auto puzzles = opened.GetSongLevelPuzzles(1);
    // Called directly instead of restarting, so that the song opened above stays loaded. The
    // recount takes several frames and must not replace its puzzles.
    Missions().Init();
    ASSERT_TRUE(player.WaitUntil([] { return Missions().IsReady(); }));
    EXPECT_EQ(opened.GetSongLevelPuzzles(1), puzzles);
    Mission::List both = Missions().ScaleKeyMissions();
    EXPECT_NE(both, ofPack);
    // Unite is expected to find nothing in the earlier list that the new one lacks, so the
    // published song has only added to the counts.
    EXPECT_FALSE(Mission::Unite(both, ofPack)) << "a count has gone down";
}
