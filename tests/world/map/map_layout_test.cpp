/*
 * Checks the map of a song pack: what a save opens, where the bird and the camera stand, what a
 * tap, a drag or two fingers may set off, and how the rival, the band and the info bubble behave.
 * A test chooses a pack, writes stars into the save, opens the map and reads the result back from
 * the objects in the scene. The drums are condensed into a short string, so that a whole row can
 * be compared at once. Cards opened by a tap are closed again before the next touch, because an
 * open card keeps the map from being free.
 */
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"
#include "engine/input/input.h"
#include "game/concert/band/musician.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/cards/level_confirmation_pop_up.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/types/instrument_type.h"
#include "game/world/map/level_button.h"
#include "game/world/map/map_camera_swipe.h"
#include "game/world/map/map_character_antagonist.h"
#include "game/world/map/map_character_group.h"
#include "game/world/map/map_info_bubble_manager.h"
#include "game/world/map/map_sign_post.h"
#include "game/world/map/map_speech_bubble.h"
#include "game/world/scenery/decorations.h"
#include "tests/driver/map_test.h"
#include "tests/driver/screen_check.h"

using testing::ElementsAre;

namespace {
class MapLayoutTest : public MapTest {
protected:
    // A digit for each level: its stars, or "x" where it is locked.
    static std::string Drums() {
        std::string shown;
        for (const Ref<LevelButton>& button : Map().LevelButtons()) {
            const auto stars =
                std::ranges::count_if(button->iconStarFull, [](const Ref<Object>& star) { return star->IsActive(); });
            // The padlock wins over the stars, so a locked level reads as "x" even if stars were
            // set on its drum.
            shown += button->padlock->IsActive() ? "x" : Join(stars);
        }
        return shown;
    }
    static float CameraX() { return Camera::Main()->Owner().Position().x; }
    static bool IsAsked() { return IsAnyShowing<LevelConfirmationPopUp>(); }
    // The wait gives the card time to go before the next tap on the map.
    void Decline() {
        player.Tap("Level Confirmation Canvas/Pop-up/Window/Close Button");
        player.Wait(0.5f);
    }
};
}  // namespace

TEST_F(MapLayoutTest, TheSaveDecidesWhatIsOpenAndWhereTheBirdStands) {
    // Stars are listed from level 1 on, followed by the latest level as saved and what the map
    // must make of both. A latest level that is locked or too high falls back to the last open
    // one: 5 becomes 3, and 99 becomes 6. Winning level 3 opens the concert, winning all six the
    // composer.
    const struct {
        std::vector<int> stars;
        int latest;
        std::string drums;
        int bird;
        bool concert, composer;
    } saves[] = {{{}, 1, "0xxxxx", 1, false, false},
                 {{3, 1}, 5, "310xxx", 3, false, false},  // the latest is locked; the third was never saved as open
                 {{3, 1, 2}, 2, "3120xx", 2, true, false},
                 {{3, 1, 2, 3, 3, 1}, 99, "312331", 6, true, true}};
    for (const auto& save : saves) {
        SCOPED_TRACE(save.drums);
        player.GoToHub();
        ChoosePack(4, save.stars);
        Save().SaveLatestPlayedLevel(save.latest);
        OpenMap(4);
        EXPECT_EQ(Drums(), save.drums);
        EXPECT_EQ(LevelUnderBird(), save.bird);
        EXPECT_EQ(Map().signpostConcert->parentSignOpen->IsActive(), save.concert);
        EXPECT_EQ(Map().signpostComposer->parentSignOpen->IsActive(), save.composer);
        EXPECT_TRUE(player.CanTouch(Drum(save.bird)));
    }
    // Checked after the last save alone, whose bird stands at the end of the path. The camera then
    // rests 2.2 units to the left of the composer's signpost.
    EXPECT_NEAR(CameraX(), Map().signpostComposer->Owner().Position().x - 2.2f, 1e-3);
}

TEST_F(MapLayoutTest, AnOpenMapShowsAndOpensWhatAnotherDeviceHasWon) {
    OpenMap(4, {3});
    Save().SaveLevelStars(2, 1);
    Save().SaveLevelStars(3, 2);
    // The stars went into the save while the map was open. This load step has to refresh the drums
    // and the signpost in place, without opening the map again.
    ReconnectionRow::Do(&Reconnection::load);
    EXPECT_EQ(Drums(), "3120xx");
    EXPECT_TRUE(Map().signpostConcert->parentSignOpen->IsActive());
    // The fourth drum has to answer a tap as well, not just lose its padlock.
    TapOnMap(Drum(4));
    EXPECT_TRUE(IsAsked());
}

TEST_F(MapLayoutTest, EveryPackHasAllItsLevelsAndSignpostsInReachAtEveryShape) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.StartEngine();
        player.GoToHub();
        for (const SongData& song : SongDataManager::Instance()->GetSongPacks()) {
            SCOPED_TRACE(Join("pack ", song.songId, " at ", width));
            const int count = song.SongLevelCount();
            player.GoToHub();
            ChoosePack(song.songId);
            // Acts on the current pack, so it has to follow ChoosePack, and it comes before the
            // map is opened so that each drum can be tapped without winning levels first.
            Save().UnlockCurrentSongPack();
            OpenMap(song.songId);
            ASSERT_EQ(std::ssize(Map().LevelButtons()), count);
            for (int level = 1; level <= count; ++level) {
                TapOnMap(Drum(level));
                ASSERT_TRUE(IsAsked()) << level;
                Decline();
                const size_t instruments =
                    SongDataManager::Instance()->GetOldCustomSongLevelInstruments(song.songId, level, false).size();
                // The last drum is left out; the instruments of that level are looked for at the
                // composer's signpost below.
                if (level < count) EXPECT_EQ(Drum(level).GetAllInChildren<Musician>().size(), instruments);
            }
            // Unlocking the pack opens its levels but not its signposts, as no level has been won.
            // A tap on the padlock must bring up the message.
            for (MapSignPost* signpost : {Map().signpostComposer, Map().signpostConcert}) {
                TapOnMap(*signpost->parentSignClosed->Child("Padlock"));
                EXPECT_TRUE(signpost->lockedMessage->IsShowing());
            }
            // Pack 1 has nobody at this signpost. In the other packs there is one musician for
            // each instrument of the last level.
            const size_t band =
                song.songId == 1 ? 0
                                 : SongDataManager::Instance()->GetOldCustomSongLevelInstruments(song.songId, count, true).size();
            EXPECT_EQ(Map().signpostComposer->Owner().GetAllInChildren<Musician>().size(), band);
        }
    }
}

TEST_F(MapLayoutTest, EachWorldLooksSound) {
    const std::pair<int, std::vector<int>> packs[] = {
        {2, {3, 2, 1}}, {4, {3, 2}}, {6, {3, 2, 3, 1}}, {8, {3, 3, 2, 3, 1}}, {10, {3, 3, 3, 3, 3, 3}}};
    for (int shape = 0; const auto& [pack, stars] : packs) {
        // Spreads the shapes over the packs: packs 2, 4 and 6 take shapes 0, 1 and 2, then packs 8
        // and 10 take 0 and 1 again. Five pictures are enough this way.
        const auto [width, height] = ScreenShapes[shape++ % 3];
        player.SetScreen(width, height);
        player.StartEngine();
        OpenMap(pack, stars);
        player.Wait(1.6f);
        ExpectSoundScreen(player, Join("map_pack_", pack));
    }
}

TEST_F(MapLayoutTest, TheBirdAndItsSignOpenTheirLevelButNoLockedDrumNorADragNorAMusician) {
    OpenMap(2);
    // The second drum is locked in a fresh save, and the musician stands beside an open drum
    // without being part of its button. Both taps are judged together with the drag, by the check
    // after the lift.
    TapOnMap(Drum(2));
    TapOnMap(*Drum(1).Child("Right Place")->DeepChild("Head"));
    // The map moves along with the finger, so being over the same drum at the end is not enough to
    // tell a tap from a drag.
    player.Press(player.PixelOf(Drum(1)));
    player.Move(player.PixelOf(Drum(1)) - Vector2{120, 0}, 0, 10);
    player.Wait(1);  // the drum is under the finger again
    player.Lift();
    EXPECT_FALSE(IsAsked());
    player.Wait(1);
    TapOnMap(player.Find("Play Sign"));
    ASSERT_TRUE(IsAsked());
    Decline();

    // Without hearts the open drum must offer hearts in place of the level card, and paying with
    // coins must lead straight on into the level.
    Save().RemovePlayerHearts(Save().PlayerHearts());
    TapOnMap(Drum(1));
    ASSERT_TRUE(IsAnyOpen<LostHeartsPopUp>() && !IsAsked());
    player.Tap(*LostHeartsPopUp::Instance()->buttonCoinCenter);
    EXPECT_TRUE(pupil.WaitUntil(Pupil::IsInLevel, 5));
}

TEST_F(MapLayoutTest, TheCameraOnlyGoesSidewaysGlidesAndStopsDeadAtTheEnds) {
    OpenMap(2);
    const Rect bounds = Map().cameraSwipeInput->Bounds();
    // The finger moves 300 pixels along both axes, but just the sideways part may move the camera;
    // the height is checked at the end.
    player.Swipe({1200, 800}, {900, 500});
    const float atRelease = CameraX();
    player.Wait(2);
    // The camera must travel more than one unit after the finger has left, which is the glide.
    EXPECT_GT(CameraX(), atRelease + 1);
    // The wheel must change nothing: the camera's size is still 5.4 at the end.
    player.TurnWheel({960, 540}, 5);
    // A negative pull drags the finger from x 1410 to 510, which takes the camera to the right end
    // at the composer's signpost. The positive one brings it back to 0. Four flicks are meant to
    // reach the end and push on against it.
    for (const float pull : {-900, 900}) {
        for (int flick = 0; flick < 4; ++flick) {
            player.Swipe({960 - pull / 2, 800}, {960 + pull / 2, 600});
            // The loop's step runs one frame, so the view is compared with the bounds on each of
            // 20 frames of the glide, not just where it comes to rest.
            for (int frame = 0; frame < 20; ++frame, player.Frames()) {
                const Rect seen = Camera::Main()->View();
                ASSERT_TRUE(seen.min.x > bounds.min.x - 1e-4 && seen.max.x < bounds.max.x + 1e-4);
            }
        }
        EXPECT_NEAR(CameraX(), pull < 0 ? Map().signpostComposer->Owner().Position().x : 0, 1e-3);
    }
    EXPECT_EQ(Camera::Main()->View().Center().y, 0);
    EXPECT_EQ(Camera::Main()->Size(), 5.4f);
}

TEST_F(MapLayoutTest, ALockedSignpostSaysWhatOpensItAndAnOpenOneLeadsOn) {
    player.SetScreen(720, 540);
    OpenMap(2, {3, 3});
    const MapSignPost& concert = *Map().signpostConcert;
    TapOnMap(concert.Owner());
    EXPECT_EQ(concert.lockedMessage->text->GetText(), "Finish level 3\nto open the stage.");
    player.Picture("map_locked_concert");
    // The second tap puts the message away again, and at once, as there is no wait before the
    // check.
    TapOnMap(concert.Owner());
    EXPECT_FALSE(concert.lockedMessage->Owner().IsActive());
    for (const MapDecorationFilter* plant : Object::FindAll<MapDecorationFilter>()) {
        EXPECT_GT(std::abs(plant->Owner().Position().x - concert.Owner().Position().x), 5);
    }

    for (const auto& [name, scene] :
         {std::pair{"Concert Signpost", ESceneType::Concert}, {"Composer Signpost", ESceneType::Sequencer}}) {
        // Opened anew for each signpost, because the one before has led to another scene.
        OpenMap(2, {3, 3, 3, 3, 3, 3});
        TapOnMap(player.Find(name));
        EXPECT_EQ(player.WaitForScreen(), scene);
    }
}

TEST_F(MapLayoutTest, APlayersLongSongHasRoomForEveryLevelAndBothSignpostsOpen) {
    player.SetScreen(1200, 540);
    player.GoToHub();
    // These fields have to be set before the map scene is loaded: the pack number -1 goes with the
    // player's own song, which is found by its id and not in the catalogue.
    Game().currentSongPackID = -1, Game().currentMySondID = "mine", Game().currentMySongLevelCount = 70;
    // Level 69 has stars and level 70 has none. Still the bird must stand on 70 and both signposts
    // must be open.
    Save().SaveMyNewSongLevelStars("mine", 69, 2);
    Save().SaveMyNewSongLatestPlayedLevel("mine", 70);
    player.GoTo(ESceneType::MapRock);
    EXPECT_EQ(LevelUnderBird(), 70);
    EXPECT_TRUE(player.CanTouch(Drum(70)) && Map().signpostConcert->IsUnlocked() && Map().signpostComposer->IsUnlocked());
    player.Picture("map_long_song");
}

TEST_F(MapLayoutTest, QuickTapsAndTwoFingersNeverOpenTwoThingsNorLockTheMap) {
    const std::string things[] = {"Level Button_3", "Level Button_4", "Concert Signpost", "Home Button", "Song Info Button"};
    for (const std::string& first : things) {
        for (const std::string& second : things) {
            // Five things in ordered pairs with three gaps make 75 cases. Gaps of 0 and 2 hold
            // both fingers down together; with 12 they are two separate taps.
            for (const int gap : {0, 2, 12}) {  // frames between the two releases
                SCOPED_TRACE(Join(first, ", ", second, ", ", gap));
                // The map is kept from case to case and opened again just when the last one led
                // away, so a lock left behind by one case would show in the next.
                if (!SceneLauncher::IsMap()) OpenMap(2, {3, 3, 3});
                const Vector2 one = player.PixelOf(first), other = player.PixelOf(second);
                if (gap < 12) {
                    player.Press(one, 0), player.Press(other, 1);
                    // Goes straight to the input feed, so that the gap between the releases is set
                    // by the next line.
                    InputFeed::FingerUp(0);
                    player.Frames(gap);
                    player.Lift(1);
                } else {
                    player.TapAt(one), player.Frames(gap), player.TapAt(other);
                }
                if (GUIController::Instance()->IsSwitchRequested()) player.Swipe({900, 900}, {300, 900});
                player.Wait(0.6f);
                player.WaitForScreen();
                const int open = IsAsked() + IsAnyShowing<PuzzleSongInfoPopUp>();
                // Having left the map counts as one thing, like an open card, so a card together
                // with a scene change would make 2. A sum of 0 is allowed, as two touches may
                // cancel each other.
                ASSERT_LE(open + !SceneLauncher::IsMap(), 1);
                if (IsAsked()) Decline();
                if (IsAnyShowing<PuzzleSongInfoPopUp>()) PuzzleSongInfoPopUp::Instance()->OnExit();
                player.Wait(0.5f);
                if (SceneLauncher::IsMap()) ASSERT_TRUE(IsMapFree() && player.CanTouch("Home Button"));
                // Brings the view back to the current level, so that the next pair is measured
                // from there.
                if (SceneLauncher::IsMap()) Map().FocusOnCurrentLevel();
            }
        }
    }
}

TEST_F(MapLayoutTest, TheRivalSaysEachLineOnceARoundAndNoneTwiceInARow) {
    player.SetScreen(960, 540);
    OpenMap(6, {3, 3, 3, 3, 3});
    MapCharacterAntagonist& rival = *Object::FindFirst<MapCharacterAntagonist>();
    PictureStrip strip(player, "map_rival");
    strip.Film(6, 1);
    ASSERT_TRUE(player.WaitUntil([&] { return rival.speechBubble->IsShowing(); }, 6));
    ASSERT_TRUE(player.WaitUntil([&] { return !rival.speechBubble->Owner().IsActive(); }, 3));

    const size_t count = rival.messageCommon.size();
    std::map<std::string, int> said;
    // Starts from the line in the bubble, so that the first one drawn must already differ from it.
    std::string last = rival.speechBubble->text->GetText();
    for (size_t line = 0; line < 50 * count; ++line) {
        // Puts the new line into last and hands back the old one, so the two compared are
        // neighbours.
        const std::string before = std::exchange(last, rival.NextMessage());
        ASSERT_NE(before, last);
        ++said[last];
    }
    // The line in the bubble began the first round, so the draws start one line into it and end
    // one line into another. With each line said once a round, a line can come up 49, 50 or 51
    // times.
    for (const std::string& line : rival.messageCommon) EXPECT_NEAR(said[line], 50, 1);
}

TEST_F(MapLayoutTest, TheRivalIsSilentWhileItIsOutOfThePicture) {
    player.SetScreen(720, 540);
    OpenMap(6);
    const MapCharacterAntagonist& rival = *Object::FindFirst<MapCharacterAntagonist>();
    // Seven seconds are longer than the six within which the rival has to speak on the wider
    // screen above, so silence here is not just a matter of waiting too briefly.
    EXPECT_FALSE(player.WaitUntil([&] { return rival.speechBubble->IsShowing(); }, 7));
}

TEST_F(MapLayoutTest, ABandSeatsDrumsThenBassOnItsBestPlacesDressedForTheWorld) {
    OpenMap(8);
    // Three places for four instruments, with A ranked 1 and both B and C ranked 2.
    player.LoadObjects(
        R"([{"name": "Trio", "children": [{"name": "A"}, {"name": "B"}, {"name": "C"}], "MapCharacterGroup": {"stagePosData": [
        {"myTransform": "Trio/A", "priority": 1}, {"myTransform": "Trio/B", "priority": 2}, {"myTransform": "Trio/C", "priority": 2}]}}])");
    player.Find<MapCharacterGroup>("Trio").CreateNpc({"Keytar_Pad", "Guitar_Rock", "Bass_Upright", "Drum_Djembe"});
    std::vector<EInstrumentType> seated;
    for (const Musician* musician : player.Find("Trio").GetAllInChildren<Musician>())
        seated.push_back(musician->InstrumentType());
    // Read in the order A, B, C. Drum and bass choose first and take the places ranked 2, the
    // keytar as the first of the others gets A, and the guitar is left without a place.
    EXPECT_THAT(seated, ElementsAre(EInstrumentType::Keytar_Pad, EInstrumentType::Drum_Djembe, EInstrumentType::Bass_Upright));
    EXPECT_EQ(player.Find("Trio").DeepChild("Hair")->Get<SpriteRenderer>()->sprite, Asset<Sprite>::Load("band/hair_rock"));
}

TEST_F(MapLayoutTest, AnInfoBubbleHoldsTheMapUntilATap) {
    OpenMap(2);
    // The catcher is stretched over the whole canvas and its button calls the manager, so a tap at
    // any spot reaches the bubble's manager before the map.
    player.WriteContent("templates/info.json",
                        R"({"name": "Info", "Canvas": {"order": 5}, "children": [{"template": "kit/bubble"},
        {"name": "Catcher", "RectTransform": {"anchor": "Stretch"}, "Button": {"onClick": ".:MapInfoBubbleManager.OnClick"}}],
        "MapInfoBubbleManager": {"touchCatcher": "Catcher",
            "bubbleContent": [{"message": "Here", "myTransform": "Bubble", "text": "Bubble/Message"}]}})");
    Instantiate("info");
    player.Frames();
    MapInfoBubbleManager::Instance()->Show(EMapInfoBubbleType::Invalid, Drum(2));
    EXPECT_TRUE(player.Find("Info/Bubble").IsActive() && !IsMapFree());
    EXPECT_NEAR(player.Find("Info/Bubble").Position().x, Drum(2).Position().x, 1e-3);
    // Aimed at an open drum on purpose: the tap must close the bubble and free the map, but must
    // not open the level under it.
    player.TapAt(player.PixelOf(Drum(1)));
    EXPECT_TRUE(!player.Find("Info/Bubble").IsActive() && IsMapFree() && !IsAsked());
}
