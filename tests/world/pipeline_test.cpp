/*
 * Checks how scenery is strewn at random: strips of prefabs along a line, and single spots that
 * show one of their prefabs. A strip test gives Fill the spawner's remaining JSON fields; Fill
 * loads the objects, runs Init by hand and hands back the Strip's children. The spot tests load
 * their own objects and let frames run instead. As the choices are random, the checks ask for
 * ranges, sets and rough shares, and for exact values just where the numbers leave no choice.
 */
#include "engine/drawing/sprite_renderer.h"
#include "game/concert/stage/cache_audience.h"
#include "game/world/scenery/asset_pipeline.h"
#include "tests/driver/engine_test.h"

namespace {
class PipelineTest : public EngineTest {
protected:
    // A strip from -2 to 10 with these further fields, filled.
    const std::vector<Object*>& Fill(std::string_view fields) {
        // The fields become the tail of the spawner's object, so they must be JSON members without
        // a comma at the end. The result is the Strip's own list of children, not a copy, and a
        // test that empties the strip has to copy it first.
        player.LoadObjects(Join(R"([
            { "name": "Start" }, { "name": "End", "position": [10, 0] },
            { "name": "Cloud", "active": false, "SpriteRenderer": {},
              "AssetPipeline": { "sprites": ["world/cloud_a", "world/cloud_b"], "offsetMinY": 0.5, "scaleMin": 2, "scaleMax": 3 } },
            { "name": "Slots", "active": false, "AssetPipeline": { "slotAssets": ["Slots/A", "Slots/B"] },
              "children": [ { "name": "A" }, { "name": "B" } ] },
            { "name": "Plain", "active": false },
            { "name": "Strip", "position": [0, 1],
              "AssetPipelineSpawner": { "spawnStartPoint": "Start", "spawnEndPoint": "End", )",
                                fields, " } } ]"));
        player.Find<AssetPipelineSpawner>("Strip").Init();
        return player.Find("Strip").Children();
    }
};
}  // namespace

TEST_F(PipelineTest, NeighboursOfAStripTakeTurns) {
    const auto& strip = Fill(R"("assetPrefab": "Cloud", "spawnMarginMinX": 1, "spawnMarginMaxX": 1, "isAllowRepeatSprite": false,
                                "sortingLayer": "Middle", "sortingOrderMin": 7, "sortingOrderMax": 7)");
    // A margin of 1 puts copies at -2, -1 and so on up to 9, which makes twelve. The loop starts
    // at 1 because it compares each copy with the one before. The height is the Strip's 1 plus the
    // offset of 0.5.
    ASSERT_EQ(strip.size(), 12u);
    for (int index = 1; index < 12; ++index) {
        const SpriteRenderer& renderer = *strip[index]->Get<SpriteRenderer>();
        EXPECT_EQ(strip[index]->Position(), Vector3(index - 2, 1.5f));
        EXPECT_NEAR(strip[index]->LocalScale().x, 2.5f, 0.5f);
        EXPECT_NE(renderer.sprite.Get(), strip[index - 1]->Get<SpriteRenderer>()->sprite.Get());
        EXPECT_TRUE(renderer.IsOn() && renderer.order == 7 && renderer.layer == SortingLayer::Named("Middle"));
    }
}

TEST_F(PipelineTest, EachKindComesOnceBeforeAnyComesAgain) {
    const auto& strip =
        Fill(R"("assetPrefabs": ["Cloud", "Slots", "Plain"], "spawnMarginsMinX": [1, 2, 1], "spawnMarginsMaxX": [1, 2, 1])");
    // One round of the three kinds takes 1 + 2 + 1 = 4 units, so three rounds fill the 12 units
    // from -2 to 10. The order within a round is free.
    ASSERT_EQ(strip.size(), 9u);
    for (int first = 0; first < 9; first += 3) {
        EXPECT_THAT((std::vector{strip[first]->Name(), strip[first + 1]->Name(), strip[first + 2]->Name()}),
                    testing::UnorderedElementsAre("Cloud", "Slots", "Plain"));
    }
    const Object& slots = player.Find("Strip/Slots");
    // Two flags that differ mean that exactly one of the two slots is on.
    EXPECT_NE(slots.Child("A")->IsActive(), slots.Child("B")->IsActive());
}

TEST_F(PipelineTest, AStripWithoutGapsEnds) { EXPECT_LT(Fill(R"("assetPrefab": "Plain")").size(), 200u); }

TEST_F(PipelineTest, ASpotIsEmptyOneTimeInFiveAndLeansAwayFromItsFace) {
    player.LoadObjects(R"([
        { "name": "Tuft", "active": false, "SpriteRenderer": {},
          "SpritePipeline": { "sprites": ["world/cloud_a"], "enableRotation": [true], "enableFlip": [true], "spriteRenderer": "Tuft" } },
        { "name": "Spot", "SpriteRenderer": {}, "SpritePipelineGroup": { "prefabPipelines": ["Tuft"] } } ])");
    player.Frames();
    EXPECT_FALSE(player.Find<SpriteRenderer>("Spot").IsOn());
    for (int more = 1; more < 500; ++more) player.Find<SpritePipelineGroup>("Spot").ShowRandom();

    int hidden = 0;
    for (const Object* tuft : player.Find("Spot").Children()) {
        // Brings the angle into -180 to 180, so that 357 degrees counts as -3. A flipped tuft then
        // leans between 0 and 6, an unflipped one between -6 and 0.
        const float lean = std::remainder(tuft->LocalAngle(), 360.f);
        hidden += !tuft->IsActive();
        EXPECT_NEAR(lean, tuft->Get<SpriteRenderer>()->flipX ? 3 : -3, 3.01f);
    }
    // A fifth of 500 is 100. The standard deviation of such a count is about 9, so chance alone
    // hardly ever leaves the tolerance of 35.
    EXPECT_NEAR(hidden, 100, 35);
}

TEST_F(PipelineTest, AnAudienceFromThePoolTakesItsNewSeats) {
    CacheAudience& pool =
        CacheAudience::Instance() ? *CacheAudience::Instance() : Object::Create("Pool").AddComponent<CacheAudience>();
    pool.rockAudience = {"concert/audience/bull", "concert/audience/raven"};
    pool.cacheCount = 1;
    // Two pictures with one cached copy of each give just two fans, although a margin of 3 leaves
    // room for four.
    EXPECT_EQ(Fill(R"("cacheType": "RockAudience", "spawnMarginMinX": 3, "spawnMarginMaxX": 3)").size(), 2u);
    const std::vector<Object*> fans = player.Find("Strip").Children();

    pool.DisableObjects(ECachedAssetPipeline::RockAudience);
    EXPECT_TRUE(player.Find("Strip").Children().empty());
    player.Find<AssetPipelineSpawner>("Strip").Init();
    EXPECT_THAT(player.Find("Strip").Children(), testing::UnorderedElementsAreArray(fans));
    EXPECT_EQ(player.Find("Strip").Children().at(1)->Position(), Vector3(1, 1));
}

TEST_F(PipelineTest, AGroupPutsASpotSizedByItsHeightInPlaceOfItsOwnSprite) {
    player.LoadObjects(R"([
        { "name": "Spot", "active": false, "SpriteRenderer": {}, "YCorrespondsToScaleMultiplier": { "maxPosY": 4, "isReverse": true },
          "SpritePipeline": { "sprites": ["world/cloud_a"], "spriteRenderer": ".", "isRandomlyHidden": false } },
        { "name": "Group", "position": [0, 1], "SpriteRenderer": {}, "YCorrespondsToZ": {},
          "SpritePipelineGroup": { "prefabPipelines": ["Spot"] } } ])");
    player.Frames();
    const Object& spot = player.Find("Group/Spot");
    EXPECT_TRUE(spot.IsActive() && spot.Get<SpriteRenderer>()->sprite && !player.Find<SpriteRenderer>("Group").IsOn());
    EXPECT_EQ(spot.Position(), Vector3(0, 1, 1));
    // Height 1 of a maximum of 4 is a quarter, and reversed that leaves 1 - 1/4 = 0.75.
    EXPECT_FLOAT_EQ(spot.LocalScale().x, 0.75f);
}
