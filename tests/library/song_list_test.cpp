/*
 * Walks through the song list of the hub's islands: from an island to the list, on to the choice
 * of what to do with a song, into a scene and back again. Tests put the save and the managers into
 * the state they need, then tap as a player would and check the scene, the open windows, the save
 * and the recorded events. Several go through the screen shapes with a fresh engine each time,
 * while the save carries over from one shape to the next. State changed directly must be in place
 * before the list opens.
 */
#include "tests/driver/song_list_test.h"
#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/ads_manager.h"
#include "game/economy/hats/accessory_manager.h"
#include "game/library/packs/cache_custom_song_items.h"
#include "game/library/packs/select_first_song_pop_up.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "tests/driver/screen_check.h"

using ::testing::Contains;
using ::testing::ElementsAre;

namespace {
// Ids as the save and the events use them, which is why expected events end in 2 for Twinkle. For
// an extreme row 10000 is added in the events, so Jasmine becomes 10003.
constexpr int Twinkle = 2, Jasmine = 3, Canon = 11;

SongPackModePopUp& Choice() { return *SongPackModePopUp::Instance(); }
SongItem& Item(EWorldType world, int songId) {
    return *NotNone(CacheCustomSongItems::Instance()->GetSongItem(world, songId, ESongMode::Default));
}

// Buys the easy default pack and writes the stars of levels 1 to count directly, without playing.
// Levels above count keep what they had, so a test that calls this repeatedly has to go upwards.
// It also makes the song the current one in the game.
void WinLevels(int songId, int count, int stars) {
    GameController& game = *GameController::Instance();
    game.currentSongPackID = songId;
    game.mapSongDifficulty = ESongDifficulty::Easy;
    game.mapSongMode = ESongMode::Default;
    SaveManager::Instance()->PurchaseSongPack(songId, ESongDifficulty::Easy, ESongMode::Default);
    for (int level = 1; level <= count; ++level)
        SaveManager::Instance()->SaveData(Join("LevelStars.", songId, ".", level), Join(stars));
}

// Adds a pack as if the backend had sent it. The list doesn't show it until the song objects have
// been created again.
void AddBackendPack(int id, std::string name, ESongDifficulty difficulty, bool isReleased = true) {
    ServerCustomSongPackManager::Instance()->AddCustomSongPackItem(
        {.isReleased = isReleased,
         .songId = id,
         .songName = name,
         .songArtist = "Mila",
         .difficulty = difficulty,
         .mapLevelCount = 4,
         .jsonMainData = R"({"songLengthBars":1,"tempo":97.6,"scale":24,"scaleType":1,"scaleKey":2})",
         .jsonTracksData = R"({"array":[{"instrumentName":"Piano_Upright","trackNumber":1}]})"});
}
}  // namespace

// One round trip for each shape, by way of an extreme row, so that its mode has to survive the way
// to the map and back.
TEST_F(SongListTest, FromAnIslandToAPacksMapAndBackAtEveryShape) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        // The engine is stopped so that the hub is built for the new shape rather than adapted to
        // it.
        player.StopEngine();
        player.GoToHub();
        WinLevels(Twinkle, 6, 3);
        SongDataManager::Instance()->GetSongPacks().at(2).isShowExclamation = true;
        OpenIsland();
        ExpectSoundScreen(player, "song_list");
        Row(Jasmine, ESongMode::Extreme);
        player.Scroll("Song List", {0, 150});  // both of its notes are long
        ExpectSoundScreen(player, "song_list_extreme");
        Select(Jasmine, ESongMode::Extreme);
        ExpectSoundScreen(player, "song_mode");

        ASSERT_TRUE(player.Tap("Puzzles Button"));
        ASSERT_EQ(WaitForNextScreen(), ESceneType::MapUniversal);
        const GameController& game = *GameController::Instance();
        EXPECT_EQ(game.currentSongPackID, Jasmine);
        EXPECT_EQ(game.mapSongMode, ESongMode::Extreme);
        EXPECT_TRUE(SaveManager::Instance()->IsSongPackPurchased(Jasmine, ESongDifficulty::Easy, ESongMode::Extreme));
        // Buying the extreme version must not open the plain one as well.
        EXPECT_FALSE(SaveManager::Instance()->IsSongPackPurchased(Jasmine, ESongDifficulty::Easy, ESongMode::Default));

        player.Wait(1);
        ASSERT_TRUE(player.Tap("Song Info Button"));
        player.Wait(0.5f);
        EXPECT_EQ(player.Find<Text>("Song Info Canvas/Pop-up/Window/Song Name").GetText(), "Jasmine Flower");
        ASSERT_TRUE(player.Tap("Song Info Canvas/Pop-up/Window/Close Button"));
        player.Wait(0.5f);

        // Sets the marks while the player is away from the hub, so that the choice has to show a
        // new one on the return.
        SongDataManager::Instance()->ShowExclamationsOnPlayerLevelUp();
        ASSERT_TRUE(player.Tap("Home Button"));
        ASSERT_EQ(WaitForNextScreen(), ESceneType::Hub);
        player.Wait(1);
        // The way home leads back to the choice the player came from, not to the bare hub.
        ASSERT_TRUE(Choice().IsOpen());
        EXPECT_TRUE(Choice().markerExtremeSong->IsActive());
        // A tap beside the window closes it and uncovers the list.
        player.TapAt({10, 10});
        player.Wait(1);
        ASSERT_TRUE(List().IsOpen());
        ASSERT_TRUE(player.Tap("Song Page/Back Button"));
        player.Wait(0.5f);
        EXPECT_TRUE(player.CanTouch("Settings Button"));
        EXPECT_TRUE(GUIController::Instance()->IsEnabledInputController());
        EXPECT_FALSE(player.Find("Universal Island/New Mark").IsActive()) << "its new songs were in that list";
    }
    // Counted over all shapes together: the first time is remembered in the save, so the later
    // rounds must not report it again.
    EXPECT_EQ(std::ranges::count(analytics.events, "SongFirstTime 10003"), 1);
    EXPECT_THAT(analytics.events, Contains("SongPackSelectAction_Puzzles 10003"));
}

TEST_F(SongListTest, ANewcomersIslandLeadsToTheTutorialAndTheFirstPackEndsTheGuide) {
    player.GoToHub();
    SaveManager& save = *SaveManager::Instance();
    // At this stage of the guide the island has no list to offer yet and leads straight into the
    // tutorial song.
    save.SaveTutorial_FTUE(EFirstTimeUserExperience::FirstSong);
    OpenIsland();
    EXPECT_NE(player.WaitForScreen(), ESceneType::Hub);
    EXPECT_EQ(GameController::Instance()->currentSongPackID, SongData::TutorialSongId);

    player.GoToHub();
    save.SaveTutorial_FTUE(EFirstTimeUserExperience::SelectHubIsland);
    // Taken before the first tap, because the second is meant for the same spot while the island
    // is already opening. It must neither open anything twice nor choose a song by accident.
    const Vector2 island = player.PixelOf("Universal Island");
    player.TapAt(island);
    player.TapAt(island);
    player.Wait(0.6f);
    Select(Twinkle);
    ASSERT_TRUE(player.Tap("Puzzles Button"));
    EXPECT_EQ(WaitForNextScreen(), ESceneType::MapUniversal);
    EXPECT_EQ(GameController::Instance()->currentSongPackID, Twinkle);
    // Starting the first pack is what ends the guide; no further step is needed.
    EXPECT_EQ(save.TutorialState_FTUE(), EFirstTimeUserExperience::Finished);
    EXPECT_THAT(analytics.events, Contains("FirstSongPurchased 2"));
}

TEST_F(SongListTest, TheHandOfANewcomerPointsAtAnEasySongOnEveryIsland) {
    player.GoToHub();
    for (const EWorldType world : Enum::Values<EWorldType>()) {
        // Needs at least one song on each island, as front() of an empty list is undefined.
        const SongItem& top = *CacheCustomSongItems::Instance()->SongItems(world).front();
        EXPECT_EQ(top.GetSongVisualDifficulty(), ESongDifficulty::Easy) << Enum::Name(world);
    }
}

TEST_F(SongListTest, ConcertOpensHalfwayAndComposerAtTheEnd) {
    struct Case {
        int levelsWon;
        const char* button;
        ESceneType leadsTo;
    };
    player.GoToHub();
    OpenIsland();
    // Both sides of each limit: with 2 levels won the concert stays shut and with 3 it opens, with
    // 5 the composer stays shut and with 6 it opens. The numbers rise because WinLevels doesn't
    // take stars away.
    for (const auto [levelsWon, button, leadsTo] : {Case{2, "Concert Button", ESceneType::Hub},
                                                    {3, "Concert Button", ESceneType::Concert},
                                                    {5, "Composer Button", ESceneType::Hub},
                                                    {6, "Composer Button", ESceneType::Sequencer}}) {
        SCOPED_TRACE(levelsWon);
        WinLevels(Twinkle, levelsWon, 2);
        Select(Twinkle);
        ASSERT_TRUE(player.Tap(Join("Choices/", button)));
        if (leadsTo == ESceneType::Hub) {
            // Short enough to catch the message while it is still enlarged. Later it would have
            // settled, and a locked button would look as if it had done nothing.
            player.Wait(0.15f);
            EXPECT_GT(player.Find("Unlock Message").LocalScale().x, 1.1f);
        } else {
            ASSERT_EQ(WaitForNextScreen(), leadsTo);
            GUIController::Instance()->Hub();
            WaitForNextScreen();
        }
        // On either way the choice must be open again, whether the tap was refused or the scene
        // has been left.
        player.Wait(1);
        ASSERT_TRUE(Choice().IsOpen());
        if (levelsWon == 6) player.Picture("song_mode_open");
        player.Tap("Song Pack Mode Canvas/Pop-up/Window/Close Button");
        player.Wait(1);
    }
    // By now six levels have two stars each, which earns silver for the plain row. The extreme row
    // has its own progress and shows no badge.
    const Object& badge = *Row(Twinkle).Child("Song Badge");
    EXPECT_EQ(badge.Get<Image>()->GetSprite(), Asset<Sprite>::Load("ui/badge_silver"));
    EXPECT_FALSE(Row(Twinkle, ESongMode::Extreme).Child("Song Badge")->IsActive());
}

// Whatever is tapped in quick succession or with two fingers at once, one window may open and
// nothing may be left half open behind it.
TEST_F(SongListTest, DoubleTapsAndTwoFingersOpenOneThing) {
    player.GoToHub();
    OpenIsland();
    const auto entries = CacheCustomSongItems::Instance()->SongItems(EWorldType::Natural);
    const int topSong = entries[0]->SongId(), nextSong = entries[2]->SongId();
    // Positions are taken while the list is up, since the second tap has to hit the same spot
    // after the row may have gone.
    const Vector2 select = player.PixelOf(*Row(topSong).Child("Select Button"));
    for (const int gap : {1, 6, 12, 18, 22}) {  // frames; from 24 on it is a tap of its own
        SCOPED_TRACE(gap);
        player.TapAt(select);
        player.Frames(gap);
        player.TapAt(select);
        player.Wait(1);
        ASSERT_TRUE(Choice().IsOpen());
        ASSERT_FALSE(List().IsShowing());
        player.Tap("Song Pack Mode Canvas/Pop-up/Window/Close Button");
        player.Wait(1);
    }

    const Vector2 other = player.PixelOf(*Row(nextSong).Child("Select Button"));
    const Vector2 preview = player.PixelOf(*Row(nextSong).Child("Preview Button"));
    const Vector2 back = player.PixelOf("Song Page/Back Button");
    // The second finger goes down before the first is lifted, so two buttons are held at the same
    // time. The pairs cover another song, the preview, the way back, and the preview pressed
    // first.
    for (const auto& [first, second] : {std::pair(select, other), {select, preview}, {select, back}, {preview, select}}) {
        player.Press(first, 0);
        player.Press(second, 1);
        player.Lift(0);
        player.Lift(1);
        player.Wait(1);
        // Exactly one of the two must be showing: both at once would be as wrong as neither.
        ASSERT_NE(Choice().IsShowing(), List().IsShowing());
        EXPECT_FALSE(BlockerMaskFront::Instance()->IsShowing());
        // If the list has won, the song is chosen now, so that each pair ends in the same state
        // and the checks below hold for both outcomes.
        if (List().IsShowing()) Select(topSong);
        EXPECT_FALSE(List().IsSongPreview());
        EXPECT_EQ(GameController::Instance()->currentSongPackID, topSong);
        player.Tap("Song Pack Mode Canvas/Pop-up/Window/Close Button");
        player.Wait(1);
    }
}

TEST_F(SongListTest, AForcedSongSkipsTheListAndAnUnknownOneDoesNotStrandThePlayer) {
    player.GoToHub();
    // There is no song 77. The window must not open, and the hub has to remain usable.
    List().OpenSongPackMode(EWorldType::Natural, 77);
    EXPECT_TRUE(player.CanTouch("Settings Button"));
    // By this way an unknown song leads to the island's list, from which the player can get back.
    List().SelectOpenOption(EWorldType::Rock, 77);
    player.Wait(1);
    player.Picture("song_list_rock");
    ASSERT_TRUE(player.Tap("Song Page/Back Button"));
    player.Wait(0.5f);

    EXPECT_FALSE(SongDataManager::Instance()->IsHubWorldUnlocked(EWorldType::Electronic));
    // The island is still locked. A forced song goes past both the list and the choice, straight
    // to its map, and opens the island on the way.
    List().SelectOpenOption(EWorldType::Electronic, Canon);
    ASSERT_EQ(WaitForNextScreen(), ESceneType::MapElectronic);
    EXPECT_TRUE(SongDataManager::Instance()->IsHubWorldUnlocked(EWorldType::Electronic)) << "or it isn't found again";
    EXPECT_EQ(GameController::Instance()->mapSongDifficulty, ESongDifficulty::Medium);
    GameController::Instance()->wayBack = {};
    player.GoToHub();
    // The tutorial has a map of its own, whichever island it was asked for on.
    List().SelectOpenOption(EWorldType::Natural, SongData::TutorialSongId);
    EXPECT_EQ(WaitForNextScreen(), ESceneType::MapUniversal);
    EXPECT_EQ(GameController::Instance()->currentSongPackID, SongData::TutorialSongId);
}

TEST_F(SongListTest, PacksStandByNameAndTheNewMarkShowsOnce) {
    player.GoToHub();
    AddBackendPack(14, "The Way You Look Tonight (slow)", ESongDifficulty::Easy);
    AddBackendPack(15, "Ämmä", ESongDifficulty::Hard);
    AddBackendPack(16, "Ämmä", ESongDifficulty::Easy);
    AddBackendPack(17, "Hidden", ESongDifficulty::Easy, false);
    // The list was built when the hub opened, so the packs just added need it to be built again.
    CacheCustomSongItems::Instance()->CreateSongObjects();
    // Other songs may stand between these, so only their order among each other is checked. The
    // unreleased 17 is included so that it would be noticed if it appeared.
    const std::set<int> ours{Twinkle, Jasmine, 14, 15, 16, 17};
    std::vector<int> plain;
    for (const auto& item : CacheCustomSongItems::Instance()->SongItems(EWorldType::Natural)) {
        if (item->SongMode() == ESongMode::Default && ours.contains(item->SongId())) plain.push_back(item->SongId());
    }
    // The two packs of the same name stand with the easy 16 before the hard 15, although 15 was
    // added first.
    EXPECT_THAT(plain, ElementsAre(Twinkle, 14, 16, 15, Jasmine));
    // The pack says 97.6; the fraction is cut off and not rounded, which would give 98.
    EXPECT_EQ(Item(EWorldType::Natural, 16).Pack().tempo, 97);

    std::ranges::find(SongDataManager::Instance()->GetSongPacks(), Twinkle, &SongData::songId)->isShowExclamation = true;
    // Opening the list uses up the mark: it shows the first time and has gone the second.
    for (const bool isMarked : {true, false}) {
        OpenIsland();
        EXPECT_EQ(Row(16).Child("Creator")->Get<Text>()->GetText(), "Mila · D Minor");
        EXPECT_EQ(Row(Twinkle).Child("Select Button/New")->IsActive(), isMarked);
        player.Tap("Song Page/Back Button");
        player.Wait(0.5f);
    }
}

TEST_F(SongListTest, AVideoThatIsRefusedOrFailsLeadsBackToTheList) {
    player.GoToHub();
    Tuner::Instance()->enableAdsAndroid = true;
    bool isWatched = false;
    // Takes the place of the video service and reports whether the video was watched. It reads the
    // variable when it is called, so each case can set its own result beforehand.
    AdsManager::Instance()->service = [&](const std::string&) { return isWatched; };
    // With a price of 0 and ads switched on, choosing the song first asks whether to watch a
    // video.
    std::ranges::find(SongDataManager::Instance()->GetSongPacks(), Twinkle, &SongData::songId)->priceValue = 0;
    OpenIsland();
    // The player says no, says yes but gets no video, says yes and watches it. Only the last may
    // lead on to the choice; the others must end at a list that can be used.
    for (const auto& [isYes, plays] : {std::pair(false, false), {true, false}, {true, true}}) {
        isWatched = plays;
        Select(Twinkle);
        ConfirmationPopUp& question = *ConfirmationPopUp::Instance();
        ASSERT_TRUE(question.IsOpen());
        if (isYes) question.OnYes();
        if (!isYes) question.OnExit();
        player.Wait(2.5f);
        EXPECT_TRUE(player.CanTouch(plays ? "Puzzles Button" : "Song Page/Back Button"));
    }
    // One for the three cases together, so neither the refusal nor the failure counts as watched.
    EXPECT_EQ(std::ranges::count(analytics.events, "SongAdWatch 2"), 1);
}

TEST_F(SongListTest, TheFirstSongBringsItsInstrumentsAsPresents) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.StopEngine();
        player.GoToHub();
        SelectFirstSongPopUp& presents = *SelectFirstSongPopUp::Instance();
        SongItem& song = Item(EWorldType::Electronic, Canon);
        // With nothing left to give the window doesn't open. In later rounds this holds because
        // the gift of the round before is in the save, so the instruments are taken away again
        // below.
        EXPECT_FALSE(presents.ShowPopUp(song));
        for (const std::string& name : SongDataManager::Instance()->GetSongInstruments(Canon))
            SaveManager::Instance()->SetInstrumentPurchased(name, false);
        ASSERT_FALSE(song.InstrumentsLeftToPurchase().empty());

        CanvasHubManager::Instance()->GoToEmptyScreen();
        ASSERT_TRUE(presents.ShowPopUp(song));
        player.Wait(0.5f);
        ExpectSoundScreen(player, "first_song");
        // Closing the window gives nothing away and leads to the list, so the same presents can be
        // offered once more.
        player.Tap("Select First Song Canvas/Pop-up/Window/Close Button");
        player.Wait(1);
        EXPECT_TRUE(List().IsOpen());
        EXPECT_FALSE(song.InstrumentsLeftToPurchase().empty());

        ASSERT_TRUE(presents.ShowPopUp(song));
        player.Wait(0.5f);
        // Accepting does two things at once: it hands over the missing instruments and starts the
        // song's map.
        ASSERT_TRUE(player.Tap("Gift Card"));
        EXPECT_EQ(WaitForNextScreen(), ESceneType::MapElectronic);
        EXPECT_TRUE(song.InstrumentsLeftToPurchase().empty());
    }
}

TEST_F(SongListTest, OnlyThePlainRowOffersItsHatAndTheTutorialOnlyItsPuzzles) {
    player.SetScreen(720, 540);
    player.GoToHub();
    // The table is read before the list opens, as the rows show their reward from it. The deadline
    // lies far ahead so that the challenge is still running whenever the test is.
    AccessoryManager::Instance()->ReadTable(
        Join(R"([{"ID": "Pirate", "Song_ID": ")", Jasmine, R"(", "Song_Challenge_Deadline_Year": "2999",
        "Song_Challenge_Deadline_Month": "1", "Song_Challenge_Deadline_Day": "1"}])"));
    OpenIsland();
    ExpectSoundAtEveryShape(player, "song_list_hat");
    EXPECT_TRUE(Row(Jasmine).Child("Notes/Hat Reward")->IsActive());
    EXPECT_FALSE(Row(Jasmine, ESongMode::Extreme).Child("Notes/Hat Reward")->IsActive());
    EXPECT_FALSE(Row(Twinkle).Child("Notes/Hat Reward")->IsActive());

    // An item made by hand for the tutorial song. It has to be filled by Create before it is
    // selected, which then opens the choice as a tap on a row would.
    SongItem& tutorial = Object::Create("Song Item").AddComponent<SongItem>();
    tutorial.Create(SongDataManager::Instance()->GetSongPackFacts(SongData::TutorialSongId), ESongDifficulty::Easy,
                    ESongMode::Default);
    tutorial.OnButtonSelect();
    player.Wait(1);
    ExpectSoundAtEveryShape(player, "song_mode_tutorial");
    EXPECT_TRUE(player.CanTouch("Puzzles Button"));
    EXPECT_FALSE(player.Find("Choices/Concert Button").IsActive() || player.Find("Choices/Composer Button").IsActive());
}
