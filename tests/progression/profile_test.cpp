/*
 * Goes through the two profiles, the trophy road and the editing of a player's name, mostly by
 * taps from the hub. CompletePack and direct writes to the save prepare the numbers that the pages
 * then have to show. The later tests set an open page against changes from elsewhere, such as a
 * sign-in, another device or a lost connection, and check what is saved in the end. The last two
 * deal with the play time that the profile adds up.
 */
#include "engine/interface/input_field.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/json_utils.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/missions/player_mission_scale_key_data.h"
#include "game/progression/profile/player_profile_pop_up.h"
#include "game/progression/profile/profile_manager.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "game/progression/trophies/trophy_road_screen.h"
#include "game/progression/trophies/trophy_road_view.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/welcome/player_profile_screen.h"
#include "tests/driver/screen_check.h"
#include "tests/progression/progress_test.h"

namespace {
ProfileManager& Profile() { return *ProfileManager::Instance(); }
bool IsHubFree() { return !CanvasHubManager::IsGameUiActive(); }

// Finishes a pack without playing it. The current pack and difficulty have to be set before the
// loop, because SaveLevelStars gets neither. The trophy road and the profile are told separately,
// after the stars are saved.
void CompletePack(int songId, int stars) {
    const SongPackFacts pack = SongDataManager::Instance()->GetSongPackFacts(songId);
    GameController::Instance()->currentSongPackID = songId;
    GameController::Instance()->mapSongDifficulty = pack.difficulty;
    SaveManager::Instance()->PurchaseSongPack(songId, pack.difficulty, ESongMode::Default);
    for (int level = 1; level <= pack.levelCount; ++level) SaveManager::Instance()->SaveLevelStars(level, stars);
    TrophyRoadManager::Instance()->SetCustomSongCompleted(songId, ESongMode::Default);
    Profile().IncrementSongPack(songId);
}

// missions_test.cpp has tests of this suite too. Linked into the same program, they run with these
// shapes, so a second instantiation there would run them twice.
INSTANTIATE_TEST_SUITE_P(All, ProgressShapesTest, testing::ValuesIn(ScreenShapes));
}  // namespace

TEST_P(ProgressShapesTest, ThePortraitLeadsToTheProfileAndItsMissions) {
    player.GoToHub();
    CompletePack(2, 3);
    Save().SavePlayerExp(60);
    // 3600 + 120 + 5 seconds, to be shown as 01h 02m 05s.
    Save().SetProfileDataPlaytime(false, ESceneType::Concert, 3725);
    Profile().IncrementInstrumentNotePlayComposer("Guitar_Acoustic", 1240);
    const PlayerMissionScaleKeyData::List missions{{1, 0, 0, 5, 5, 5}, {1, 1, 9, 2, 0, 3}, {1, 0, 7, 5, 3, 0}, {1, 2, 0, 1, 0, 0},
                                                   {1, 0, 6, 5, 5, 1}, {4, 3, 1, 1, 0, 0}, {3, 0, 0, 4, 0, 0}};
    Save().SaveData(PlayerMissionScaleKeyData::SaveKey, JsonUtils::ToJson(missions));

    Tap("Hub HUD/Portrait");
    EXPECT_EQ(TextOf("Times/Concert/Value"), "01h 02m 05s");
    EXPECT_EQ(TextOf("Summary/Instrument/Notes"), "Notes Played: 1240");
    EXPECT_THAT(TextOf("Songs Finished/Value"), testing::StartsWith("1 / "));
    ExpectSoundScreen(player, "profile");

    Tap("Missions Tab");
    std::string keys;
    for (Object* row : player.Find("Mission List/Rows").Children()) keys += row->Child("Key")->Get<Text>()->GetText() + " ";
    // Missions nearer to mastery come first: F# is at its hard stage, G at medium and A at easy,
    // where its 3 hard runs don't help. C is full in all three and follows F#. The entries of
    // themes 3 and 4 belong to other tabs.
    EXPECT_EQ(keys, "F# C G A ") << "the mastered one stands behind its like; a pentatonic scale is no mission";
    ExpectSoundScreen(player, "profile_missions");
    Tap("Melody Tab");
    ExpectSoundScreen(player, "profile_missions_melody");
    Tap("Chords Tab");
    EXPECT_EQ(TextOf("No Missions/Words"), "Go practice chords\nto get started");
    ExpectSoundScreen(player, "profile_no_missions");

    Tap("Missions Page/Back Button");
    EXPECT_TRUE(ProfilePopUpOld::Instance()->IsOpen());
    Tap("Profile Page/Back Button", 0.1f);
    // Hits the portrait while the profile is still closing, a tenth of a second after the tap on
    // its back button.
    player.TapAt(player.PixelOf("Hub HUD/Portrait"));
    player.Wait(0.6f);
    EXPECT_TRUE(IsHubFree()) << "a double tap on the way back has opened it again";
}

TEST_P(ProgressShapesTest, TheLevelLeadsToTheTrophyRoadWhichCanBeWalkedBack) {
    player.GoToHub();
    TrophyRoadManager& road = *TrophyRoadManager::Instance();
    // Makes the road long enough to show whether it builds an object for each gift; the count of
    // pieces is checked further down.
    for (int gift = 0; gift < 300; ++gift) road.SetGemsAcquired(12);
    road.SetPlayerLevelUp(11);
    CompletePack(3, 2);
    road.SetPublishedSong("The Longest Name of a Song");
    road.SetPlayerMissionScaleKey({1, 0, 7, 5, 5, 5});

    Tap("Hub HUD/Level");
    ExpectSoundScreen(player, "trophy_road");
    const auto labelsInView = [&] {
        std::vector<std::string> labels;
        for (const Text* text : player.Find("Pieces").GetAllInChildren<Text>()) {
            // Pieces may also exist beside the screen, so a label counts as seen just when its
            // centre lies within the width.
            const float x = player.PixelOf(text->Owner()).x;
            if (x > 0 && x < static_cast<float>(GetParam().first)) labels.push_back(text->GetText());
        }
        return labels;
    };
    EXPECT_THAT(labelsInView(), testing::IsSupersetOf({"Scale\nG Major", "11"}));
    // Walks back from the newest end, where level 11 and the scale were in view.
    for (int swipe = 0; swipe < 2; ++swipe) player.Scroll("Trophy Road/Road", {340, 0});
    road.SetPlayerLevelUp(12);
    // The road is lengthened while it is open and walked back, and level 11 must still be out of
    // view afterwards.
    player.Find<TrophyRoadView>("Trophy Road").Lengthen(road.GetMilestoneData());
    player.Frames();
    EXPECT_THAT(labelsInView(), testing::AllOf(testing::Contains("12"), testing::Not(testing::Contains("11"))));
    // Three hundred gifts but fewer than thirteen children, so pieces can't be kept for the whole
    // road.
    EXPECT_LT(player.Find("Pieces").Children().size(), 13u);

    Tap("Road Back Button");
    EXPECT_TRUE(IsHubFree());
}

TEST_P(ProgressShapesTest, TheOtherProfileHasFivePages) {
    player.GoToHub();
    // Has to be set before the portrait is tapped, since it decides which of the two profiles
    // opens.
    Tuner::Instance()->enableOldPlayerProfileScreen = false;
    Tap("Hub HUD/Portrait");
    Tap("Songs Tab");
    EXPECT_TRUE(player.Find("Songs/No Songs").IsActive());
    // Stars run from 1 to 3: pack 3 gets 1 + 0, pack 13 gets 1 + 1 and pack 2 gets 1 + 2.
    for (const int pack : {2, 3, 5, 8, 13, 20}) CompletePack(pack, 1 + pack % 3);
    for (int notes = 0; const char* instrument : {"Drum_Pop", "Bass_Pop", "Guitar_Rock", "Misc_Marimba"}) {
        // The instruments get 10, 20, 30 and 40 notes, so the marimba, added last, has to stand
        // first on the composer page.
        Profile().IncrementInstrumentNotePlayComposer(instrument, notes += 10);
    }
    for (const std::string page : {"Concert", "Songs", "Practice", "Composer"}) {
        Tap(page + " Tab");
        ExpectSoundScreen(player, "other_profile_" + page);
    }
    EXPECT_EQ(TextOf("Composer/First/Notes"), "40 notes");
    Tap("Player Profile Pages/Back Button");
    // The first tap leads back to the opening page and only the second closes the profile.
    EXPECT_TRUE(PlayerProfilePopUp::Instance()->IsOpen());
    Tap("Player Profile Pages/Back Button");
    EXPECT_TRUE(IsHubFree());
}

TEST_F(ProgressTest, TheProfileComesBackAfterTheRoadAndEditsOnlyOnline) {
    player.GoToHub();
    Tap("Hub HUD/Portrait");
    player.Picture("profile_new");
    Tap("Level Button");
    EXPECT_TRUE(TrophyRoadScreen::Instance()->IsOpen() && !ProfilePopUpOld::Instance()->IsOpen());
    player.Picture("trophy_road_new");
    Tap("Road Back Button");
    // Tapping this proves that the profile has returned after the road was closed.
    Tap("Edit Profile Button", 0.6f);
    EXPECT_TRUE(PlayerProfileScreen::Instance()->IsOpen());
    PlayerProfileScreen::Instance()->OnButtonExit();
    backend.isReachable = false;
    player.Wait(1);
    Tap("Edit Profile Button");
    EXPECT_TRUE(LostWifiPopUp::Instance()->IsOpen());
}

TEST_F(ProgressTest, WhoHasNoNameYetTypesItInPlaceOfTheGuests) {
    player.GoToHub();
    for (const char* button : {"Hub HUD/Portrait", "Edit Profile Button"}) Tap(button);
    player.Type("Player Name/Field", "Robin");
    EXPECT_EQ(player.Find<InputField>("Player Name/Field").GetText(), "Robin");
}

TEST_F(ProgressTest, WhoHasChangedANameCanTakeTheEarlierOneBack) {
    player.GoToHub();
    SignInAs("anna");
    Save().SetPlayerAge(40);
    Tap("Hub HUD/Portrait");
    // The third round asks for the name of the first, which must not count as taken, since the
    // same player had it.
    for (const char* name : {"Robin", "Wren", "Robin"}) {
        Tap("Edit Profile Button", 0.6f);
        player.Type("Player Name/Field", name);
        Tap("Save Profile Button", 1);
        EXPECT_EQ(Save().GetPlayerSocialName(), name);
    }
}

TEST_F(ProgressTest, SoCanWhoHadItBeforeTheAccountOnAnyDevice) {
    player.GoToHub();
    Save().SetPlayerAge(40);
    for (const char* name : {"Robin", "Wren", "Robin"}) {
        Tap("Hub HUD/Portrait");
        Tap("Edit Profile Button", 0.6f);
        player.Type("Player Name/Field", name);
        Tap("Save Profile Button", 1);
        EXPECT_EQ(Save().GetPlayerSocialName(), name);
        SignInAs("anna");
        player.Quit();
        // A fresh folder has none of the earlier save, so the next start is a new device. It is
        // changed after Quit, while no game is using the old one.
        player.settings.dataFolder += "/next";
        player.GoToHub();
        SignInAs("anna");
    }
}

TEST_F(ProgressTest, AnAgeThatAParentHasWithdrawnOnAnotherDeviceIsNotBroughtBackByTheOpenProfile) {
    player.GoToHub();
    Save().SetPlayerAge(40);
    for (const char* button : {"Hub HUD/Portrait", "Edit Profile Button"}) Tap(button);
    player.Type("Player Name/Field", "Robin");
    // The edit page was opened at age 40. Saving the name must not write that age back.
    Save().SetPlayerAge(12);  // as its news brings it
    Tap("Save Profile Button", 1);
    EXPECT_EQ(Save().GetPlayerSocialName(), "Robin");
    EXPECT_EQ(Save().PlayerAge(), 12);
}

TEST_F(ProgressTest, AnotherNameDoesNotUndoAConsentThatIsWithdrawnMeanwhile) {
    const std::string anna = backend.CreateAccount("anna@example.org", Password);
    backend.Write("users/" + anna, {{"PlayerAge", "40"}, {"PlayerName", "Anna"}});
    player.GoToHub();
    SignInAs("anna");
    for (const char* button : {"Hub HUD/Portrait", "Edit Profile Button"}) Tap(button);
    backend.Write("users/" + anna, {{"PlayerAge", "12"}});  // a parent withdraws the consent on another device
    player.Type("Player Name/Field", "Robin");
    Tap("Save Profile Button", 1);
    // Leaves time for late writes to reach the backend, where an outdated 40 would show up.
    player.Wait(20);
    EXPECT_EQ(backend.ReadRecord("users/" + anna).at("PlayerAge"), "12");
}

TEST_F(ProgressTest, ASignInThatBringsAnotherSaveClosesTheRoadAndShowsItsNumbers) {
    const std::string anna = backend.CreateAccount("anna@example.org", Password);
    backend.Write("users/" + anna, {{"Profile_Playtime_Concert", "90000"}});
    player.GoToHub();
    Tap("Hub HUD/Portrait");
    Tap("Level Button");
    SignInAs("anna");
    EXPECT_FALSE(TrophyRoadScreen::Instance()->IsOpen());
    Tap("Hub HUD/Portrait");
    // 90000 seconds are 25 hours; the hours run past 24 instead of turning into days.
    EXPECT_EQ(TextOf("Times/Total/Value"), "25h 00m 00s");
}

TEST_F(ProgressTest, PlayTimeRunsInASongButNotInItsPauseAndSurvivesAKillInTheBackground) {
    player.GoTo(ESceneType::Puzzle);
    player.Wait(3);
    Time::Pause();
    player.Wait(3);
    // Sent to the background and then stopped without a proper quit, so the time has to be saved
    // by the pause at the latest.
    player.Pause();
    player.StopEngine();
    player.GoToHub();
    // About three seconds of play count. With the three seconds of the pause added, the result
    // would be near 6 and outside the range of 2.6 to 4.4.
    EXPECT_NEAR(Save().GetProfileDataPlaytime(ESceneType::Puzzle), 3.5, 0.9);
    EXPECT_EQ(Profile().ScreenData().favoriteSongCategoryId, SongDataManager::Instance()->GetSongPackGenre(2));
    EXPECT_EQ(Profile().ScreenData().favoriteInstrumentName, "None");
}

TEST_F(ProgressTest, PracticeIsTakenOutOfAnOldSavesSongTimeOnce) {
    player.GoToHub();
    StoreRun(0);
    Save().SetProfileDataPlaytime(false, ESceneType::Puzzle, 100);
    Save().SaveData("Profile_Fixed_SongsPlaytime", "false");
    for (int start = 0; start < 2; ++start) player.RestartGame();
    // The stored run lasted 10 seconds, so 100 - 10 = 90 remain for songs and the total stays 100.
    // Taking it off again at the second start would leave 80.
    EXPECT_EQ(Profile().ScreenData().playtimeSongs, "00h 01m 30s");
    EXPECT_EQ(Profile().ScreenData().playtimeTotal, "00h 01m 40s");
}
