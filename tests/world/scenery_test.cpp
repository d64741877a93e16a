/*
 * Runs the whole game and checks that its scenery fills the screen, drifts, sounds and answers
 * taps, and that the birds wear their hats properly. A test goes to the hub, a map or a puzzle
 * through the player, then reads the state of objects, a rendered picture or recorded sound.
 * Coverage is measured by recolouring the sky and the camera background and counting pixels of the
 * wrong colour. The controller and the caches are reached through the running game, so a scene has
 * to be entered before a test uses them.
 */
#include <set>

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/draw_order.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/still_scenery.h"
#include "engine/physics/collider.h"
#include "engine/sound/audio.h"
#include "engine/sound/sound_log.h"
#include "game/core/assets/cache_clouds.h"
#include "game/core/assets/cache_level_ground.h"
#include "game/core/assets/cache_player_accessories.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/ui/behaviours/beat_animation.h"
#include "game/ui/widgets/player_accessories.h"
#include "game/world/scenery/decorations.h"
#include "game/world/scenery/sheets.h"
#include "tests/driver/band.h"
#include "tests/driver/effect_watch.h"
#include "tests/driver/game_test.h"
#include "tests/driver/mock_ups.h"
#include "tests/driver/pixels.h"
#include "tests/driver/pupil.h"
#include "tests/driver/recording.h"
#include "tests/driver/screen_check.h"

namespace {
// Each world with the scene of its map. The tests of the maps, the puzzle scenery and the grounds
// loop over this table, so a world that is added here is covered by them too.
constexpr std::pair<EWorldType, ESceneType> Maps[] = {{EWorldType::Natural, ESceneType::MapUniversal},
                                                      {EWorldType::Pop, ESceneType::MapPop},
                                                      {EWorldType::Classic, ESceneType::MapClassical},
                                                      {EWorldType::Rock, ESceneType::MapRock},
                                                      {EWorldType::Electronic, ESceneType::MapElectronic}};

class SceneryTest : public GameTest {
protected:
    // The hub comes first, so that there is a GameController to tell the world to. The world has
    // to be set before the map is entered, because the map is built for the current world.
    void Enter(EWorldType world, ESceneType scene) {
        player.GoToHub();
        GameController::Instance()->currentWorldType = world;
        player.GoTo(scene);
    }

    // The sky reaches over all of the screen, and nothing of it shows through the ground.
    void ExpectFilled(std::string_view name) {
        // Two loud colours that the scenery is not expected to have, so that a pixel of either one
        // can be told from the artwork. The named picture is taken before they are put in and
        // shows the true colours.
        const Color backgroundMark(1, 0, 1), skyMark(0, 1, 0);
        player.Picture(name);
        SkyRings& sky = *Object::FindFirst<SkyRings>();
        // The sky gets a single colour for one picture and its own colours back right after it.
        // The camera is not put back: its background keeps the mark after this call.
        const auto colors = std::exchange(sky.colors, {skyMark});
        Camera::Main()->background = backgroundMark;
        const Picture picture = player.Look();
        sky.colors = colors;

        int gaps = 0;
        // Every 49th row is enough to find a gap and keeps the scan short. In a picture 540 high
        // the rows run from 0 to 539, as 11 * 49 = 539, so both edges are looked at.
        for (int y = 0; y < picture.Height(); y += 49) {
            // The first eighth of the rows is taken for ground, where the sky must not show; in
            // the rest the background must not. With a height of 540 the limit is 67, so rows 0
            // and 49 are ground and rows from 98 on are sky.
            const auto isGap = LooksLike(y < picture.Height() / 8 ? skyMark : backgroundMark);
            for (int x = 0; x < picture.Width(); ++x) gaps += testing::Value(picture.At(x, y), isGap);
        }
        EXPECT_EQ(gaps, 0) << name;
    }

    static int CloudsInSight() {
        // A cloud counts as soon as the bounds of its first sprite touch the camera's view, even
        // if it is mostly outside.
        return std::ranges::count_if(Object::FindAll<WrapAround>(), [](const WrapAround* cloud) {
            return cloud->Owner().GetInChildren<SpriteRenderer>()->Bounds().Overlaps(Camera::Main()->View());
        });
    }

    static std::vector<std::string> ShownHats(const PlayerAccessories& bird) {
        std::vector<std::string> shown;
        for (const PlayerAccessoryHat& hat : bird.HatAccessories()) {
            // Goes by the active flag of each hat's object, so a bird without a hat gives an empty
            // list and two hats shown at once would give two names.
            if (hat.itemObject->IsActive()) shown.push_back(hat.itemObject->Name());
        }
        return shown;
    }
};
}  // namespace

// The mock-up also has a notice, and everything moves: hence the tolerance.
TEST_F(SceneryTest, TheHubLooksLikeItsMockUpAndFillsEveryScreen) {
    player.GoToHub();
    EXPECT_LT(ShareThatDiffers(player.Picture("hub"), MockUp("hub")), 0.15f);
    // At a height of 540 these widths go from 4:3 (720) to 7:3 (1260).
    for (const int width : {720, 1200, 1260}) {
        player.SetScreen(width, 540);
        ExpectFilled(Join("hub_", width));
    }
}

TEST_F(SceneryTest, ABirdThatFacesLeftKeepsItsPartsInOrder) {
    player.GoToHub();
    player.SetScreen(480, 270);
    player.Look();
    const auto part = [&](std::string_view name) -> Renderer& {
        return *player.Find("Corner Bird").DeepChild(name)->Get<Renderer>();
    };
    for (const auto* name : {"Left Eye", "Right Eye", "Wing"})
        EXPECT_TRUE(DrawOrder::IsInFront(part(name), part("Body"))) << name;
}

TEST_F(SceneryTest, ThingsOfTheHubAnswerATapAndComeToRest) {
    player.GoToHub();
    // The music is silenced in the save and the game started again, so that the recorder below
    // hears the tapped thing and no music.
    SaveManager::Instance()->SaveMusicVolume(0);
    player.RestartGame();
    player.Wait(1);
    for (const auto* name : {"Corner Bird", "Library Building"}) {
        const Animator& animator = player.Find<Animator>(name);
        SoundRecorder recorder;
        // Aims 1.5 units above the origin of the object, in its own space, and turns that into a
        // place on the screen.
        player.TapAt(Camera::Main()->WorldToScreen(player.Find(name).ToWorld({0, 1.5f})));
        player.Frames(5);
        // Either sign of an answer will do: the animation has left idle, or the object has been
        // hidden. After four more seconds it must be back in idle in both cases.
        EXPECT_TRUE(animator.State() != AnimationId("idle") || !animator.Owner().IsActiveInTree()) << name;
        player.Wait(4);
        EXPECT_NEAR(recorder.Take().Loudness(), -19, 5) << name;
        EXPECT_EQ(animator.State(), AnimationId("idle")) << name;
    }
    EXPECT_GT(player.Find<SortingGroup>("Practice Building").order, player.Find<SortingGroup>("Composer Building").order);
}

TEST_F(SceneryTest, IslandAndBuildingsOfTheHubAreHeardAsTheyOpenTheirPages) {
    for (const auto* name :
         {"Universal Island", "Library Building", "Composer Building", "Practice Building", "Spin Wheel", "Daily Sign"}) {
        // Each tap opens a page that would cover the other things, so every round begins with a
        // fresh engine and a fresh hub.
        player.StopEngine();
        player.GoToHub();
        player.Wait(0.3f);
        // Has to exist before the tap, or the sound of the tap would go unnoticed.
        const EffectWatch watch;
        EXPECT_TRUE(player.Tap(name));
        EXPECT_THAT(watch.Heard(), testing::Contains("instruments/Misc")) << name;
    }
}

TEST_F(SceneryTest, EveryMapIsFilledFromEndToEnd) {
    for (const auto& [world, scene] : Maps) {
        const int width = world == EWorldType::Pop ? 720 : world == EWorldType::Rock ? 960 : 1200;
        player.SetScreen(width, 540);
        Enter(world, scene);
        ExpectFilled(Join("map_", Enum::Name(world), "_start"));
        // Four swipes from right to left carry the view towards the far end. The finger that is
        // then pressed stays down until the second picture is taken, so that the view is checked
        // while it is being pulled against its limit.
        for (int swipe = 0; swipe < 4; ++swipe) player.Swipe({width - 20.f, 300}, {20, 300});
        player.Press({width - 20.f, 300});
        player.Move({20, 60}, 0, 10);  // held against the bounds
        EXPECT_GT(Camera::Main()->View().max.x, 29);
        ExpectFilled(Join("map_", Enum::Name(world), "_end"));
        player.Lift();
    }
}

TEST_F(SceneryTest, TheToyOfEveryMapPlaysWhenItIsTapped) {
    player.SetScreen(960, 540);
    player.GoToHub();
    SaveManager::Instance()->SaveMusicVolume(0);
    for (const auto& [world, scene] : Maps) {
        Enter(world, scene);
        player.Wait(2);
        SoundRecorder recorder;
        ASSERT_TRUE(player.Tap("Toys/Toy"));
        player.Frames(12);
        EXPECT_EQ(player.Find<Animator>("Toys/Toy").State(), AnimationId("active"));
        const Recording heard = recorder.Take();
        EXPECT_GT(heard.Loudness(), -22);  // about as loud as the music
        EXPECT_LT(heard.Peak(), 0.8f);
        player.Wait(2);
        // This result is thrown away, so that the next one holds just the last 0.2 seconds. By
        // then the sound must have faded to less than a third of its peak.
        recorder.Take();
        player.Wait(0.2f);
        EXPECT_LT(recorder.Take().Peak(), heard.Peak() / 3) << "a sample that is made to loop drones, and ends with a click";
    }
}

TEST_F(SceneryTest, TheSkyOfAMapStaysAKeptPictureWhileItIsDragged) {
    player.SetScreen(480, 270);
    Enter(EWorldType::Pop, ESceneType::MapPop);
    player.Frames(5, Engine::EPicture::Draw);
    player.Press({400, 150});
    // The finger is not lifted, so the look below happens in the middle of the drag. The camera
    // position proves that the drag has really moved the view.
    player.Move({133, 150}, 0, 7);
    player.Look();
    EXPECT_GT(Camera::Main()->Owner().Position().x, 3);
    EXPECT_TRUE(Object::FindFirst<StillScenery>()->ShowsKeptPicture());
}

TEST_F(SceneryTest, CloudsDriftOnLayersNeverRunOutAndGoWithTheirScene) {
    Enter(EWorldType::Rock, ESceneType::MapRock);
    const std::vector<Object*> clouds = player.Find("WorldCloudContainer").Children();
    ASSERT_GE(clouds.size(), 5u);
    const auto orderOf = [&](int cloud) { return clouds[cloud]->GetInChildren<SpriteRenderer>()->order; };
    // The first three clouds lie on three different layers, in whatever order. The count asserted
    // above keeps these indexes within the list.
    EXPECT_THAT((std::vector{orderOf(0), orderOf(1), orderOf(2)}), testing::UnorderedElementsAre(-101, -102, -103));

    const float before = clouds[0]->Position().x;
    player.Wait(2);
    EXPECT_GT(std::abs(clouds[0]->Position().x - before), 0.1f);
    // Twelve seconds at fifty times the speed make ten minutes of drift, long enough for clouds
    // that do not come round again to be gone. The scale is static, so it has to be set back to 1
    // afterwards.
    Time::SetScale(50);
    player.Wait(12);
    Time::SetScale(1);
    EXPECT_GT(CloudsInSight(), 0);

    GameController::ClearCachedObjects();
    EXPECT_THAT(player.Find("WorldCloudContainer").Children(), testing::IsEmpty());
}

TEST_F(SceneryTest, ThePuzzleHasTheSceneryOfItsWorldFromNearAndFromAfar) {
    Pupil pupil(player);
    for (const auto& [world, map] : Maps) {
        // The remainders spread screen shapes and level kinds over the worlds without running
        // every combination. A world with the number 5, for example, gets shape 5 % 3 = 2 and kind
        // 5 % 4 = 1, which is RiverMelody.
        player.SetScreen(ScreenShapes[static_cast<int>(world) % 3].first, 540);
        constexpr ELevelType Kinds[] = {ELevelType::Stairs, ELevelType::RiverMelody, ELevelType::Chord, ELevelType::Melody};
        pupil.StartPuzzle(Kinds[static_cast<int>(world) % 4], false, world);
        ExpectFilled(Join("puzzle_", Enum::Name(world)));
        Camera::Main()->SetSize(9);
        ExpectFilled(Join("puzzle_from_afar_", Enum::Name(world)));
    }
    EXPECT_EQ(CacheLevelGround::Instance()->GetRiver(EWorldType::MaxCount), nullptr);

    CacheClouds::Instance()->CreatePuzzleForegroundClouds();
    const std::vector<Object*>& row = player.Find("PuzzleFrontCloudContainer").Children();
    ASSERT_GT(row.size(), 20u);
    // The distance between two neighbours less the width of the first is the space between them,
    // given that both are equally wide. The tolerance lets it go from -0.275 to 1.025, as the
    // pulse changes the widths.
    const float gap = row[1]->Position().x - row[0]->Position().x - row[0]->GetInChildren<SpriteRenderer>()->Bounds().Width();
    EXPECT_NEAR(gap, 0.375f, 0.65f);  // its pulse has begun

    Tuner::Instance()->enablePuzzleBackgroundClouds = true;
    CacheClouds::Instance()->CreatePuzzleBackgroundClouds();
    EXPECT_GT(player.Find("WorldCloudContainer").Children().size(), 3u);
}

TEST_F(SceneryTest, AllTwentyGroundsCarryTheBirdAndHaveWhatABuilderLooksFor) {
    player.GoToHub();
    const CacheLevelGround& cache = *CacheLevelGround::Instance();
    for (const auto& [world, map] : Maps) {
        Object *bridge = cache.GetBridge(world), *river = cache.GetRiver(world);
        // Four grounds for each of the five worlds make the twenty.
        for (Object* ground : {bridge, river, cache.GetInterval(world), cache.GetChordPress(world)}) {
            for (const auto* name : {"StartPosition", "EndPosition"}) {
                const Object& feet = *ground->DeepChild(name);
                const auto& platform = *feet.Parent()->Get<BoxCollider>();
                // A point 0.05 below the marker lies in the platform and one 0.05 above it does
                // not, so the marker sits on the top edge. A bird placed there neither sinks in
                // nor floats.
                EXPECT_TRUE(platform.Contains(feet.Position().XY() - Vector2(0, 0.05f))) << name;
                EXPECT_FALSE(platform.Contains(feet.Position().XY() + Vector2(0, 0.05f))) << name;
            }
            for (const auto* side : {"Top", "Left", "Right", "Left Bottom", "Right Bottom"})
                EXPECT_FALSE(ground->DeepChild(Join(side, " Border Collider"))->Get<Collider>()->Contains({0, -1})) << side;
        }
        EXPECT_TRUE(bridge->Child("Post") && !river->Child("Post") && river->Child("WaterContainer/WaterContent"));
    }
}

TEST_F(SceneryTest, TheBirdWearsTheSavedHatWithItsGlowInPlaceOfItsCrest) {
    player.GoToHub();
    EXPECT_THAT(ShownHats(player.Find<PlayerAccessories>("Corner Bird")), testing::IsEmpty());
    // The hat is only written to the save. After the restart the bird has to find it there by
    // itself.
    SaveManager::Instance()->SavePlayerAccessoryHat(EPlayerAccessoryHat::Wizard);
    player.RestartGame();
    player.Wait(1);

    PlayerAccessories& bird = player.Find<PlayerAccessories>("Corner Bird");
    const ParticleSystem& glow = *bird.Owner().GetInChildren<ParticleSystem>();
    EXPECT_THAT(ShownHats(bird), testing::ElementsAre("Wizard"));
    EXPECT_FALSE(bird.soloCrest->Owner().IsActive());
    EXPECT_GT(glow.Count(), 0);

    bird.InitEffects();
    // The order that is passed in is added to the bird's own base order for the glow and does not
    // replace it.
    bird.SetHatGlowSortingOrder(5);
    EXPECT_EQ(glow.order, bird.sortingOrderHatGlow + 5);
    // Has to be read before the camera changes, as half of this value is expected at a camera size
    // of 2.7.
    const float size = glow.size.max;
    Camera::Main()->SetSize(2.7f);
    bird.UpdateHatGlowParticleSize();
    EXPECT_FLOAT_EQ(glow.size.max, size / 2);
    bird.StopHatEffects();
    EXPECT_EQ(glow.Count(), 0);
    bird.PlayActiveHatEffect();
    EXPECT_TRUE(glow.IsPlaying());
}

TEST_F(SceneryTest, AHatOrdersTheWingAndGivesItBack) {
    player.GoToHub();
    auto& hats = CachePlayerAccessories::Instance()->prefabHats;
    // The list is a reference into the cache, so these flags reach the bird. They have to be set
    // before the hats are put on, since EnableAccessoryHat goes by them.
    hats[0].isSoloWingInFront = true, hats[1].isSoloWings = false;
    PlayerAccessories& bird = player.Find<PlayerAccessories>("Corner Bird");

    bird.EnableAccessoryHat(hats[0].itemType);
    EXPECT_EQ(bird.soloWing->order, bird.sortingOrderHat + 1);
    bird.EnableAccessoryHat(hats[1].itemType);
    EXPECT_FALSE(bird.soloWing->IsOn());
    // Invalid stands for no hat. It must undo what both hats before it did: the first changed the
    // order of the wing, the second switched it off.
    bird.EnableAccessoryHat(EPlayerAccessoryHat::Invalid);
    EXPECT_TRUE(bird.soloWing->IsOn() && bird.soloCrest->Owner().IsActive());
    EXPECT_EQ(bird.soloWing->order, 0);
}

TEST_F(SceneryTest, AllSevenHatsComeInBothPoses) {
    player.GoToHub();
    player.Find("Planet").SetActive(false);
    std::set<const Sprite*> sprites;
    for (int place = 0; place < 14; ++place) {
        const bool isHappy = place < 7;
        // The types of the hats begin at 1. Place 9, for example, is in the sad row with 9 % 7 =
        // 2, so it gets type 3 and stands at x = 2 * 2.7 - 8 = -2.6.
        const auto type = static_cast<EPlayerAccessoryHat>(place % 7 + 1);
        Object& bird = *Instantiate("bird_with_hat", {.position = Vector3(place % 7 * 2.7f - 8, isHappy ? 1.2f : -2.4f)});
        bird.SetLocalScale({0.7f, 0.7f, 1});
        bird.Get<SortingGroup>()->layer = SortingLayer::Named("Foreground_05");
        if (!isHappy) bird.Get<Animator>()->Play("sad");
        auto& hats = *bird.Get<PlayerAccessories>();
        // The pose has to be known before the hat is put on, because it decides which sprite the
        // hat gets.
        hats.isSoloHappy = isHappy;
        hats.EnableAccessoryHat(type);

        EXPECT_THAT(ShownHats(hats), testing::ElementsAre(Enum::Name(type)));
        const Sprite* sprite = hats.HatAccessories()[place % 7].itemObject->GetInChildren<SpriteRenderer>()->sprite.Get();
        // A happy bird must have the happy sprite and a sad one must not, so one comparison covers
        // both rows. That all 14 sprites differ is checked after the loop.
        EXPECT_EQ(sprite == CachePlayerAccessories::Instance()->GetSpriteHat_SoloHappy(type).Get(), isHappy);
        sprites.insert(sprite);
    }
    EXPECT_EQ(sprites.size(), 14u);
    player.Wait(2);
    player.Picture("hats");
}
