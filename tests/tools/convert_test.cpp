/*
 * Runs the art converter and checks that what it makes looks like the drawings it came from.
 * Screens are compared with their mock-ups as whole pictures, characters by the rectangles of
 * their visible sprites at one moment of a clip. The converter's output is written into the
 * player's content as a template and then loaded by that template's name, so each write has to
 * come before the load that names it.
 */
#include <filesystem>

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/folders.h"
#include "tests/driver/engine_test.h"
#include "tests/driver/mock_ups.h"

namespace {
class ConvertTest : public EngineTest {
protected:
    // An interface screen gets a Canvas on its parent object, a world screen gets none. The engine
    // has to run before anything can be loaded into it.
    void Show(std::string_view form, std::string_view screen) {
        player.StartEngine();
        player.LoadObjects(R"([{ "template": "core/tuner" }])", "Styles");
        player.WriteContent("templates/converted.json", RunArtTool(Join("convert.mjs ", form, " ", screen)));
        player.LoadObjects(Join(R"([{ "name": "Camera", "tag": "MainCamera", "Camera": {} }, { "name": "Screen", )",
                                form == "interface" ? R"("Canvas": {}, )" : "",
                                R"("children": [{ "template": "converted" }] }])"));
    }

    // Where each sprite that shows has its corners.
    static std::vector<Rect> Pose(const Object& character) {
        std::vector<Rect> pose;
        for (const SpriteRenderer* part : character.GetAllInChildren<SpriteRenderer>()) {
            // Parts that are switched off, have no sprite or are no taller than 0.05 are left out
            // on both sides of the comparison.
            if (part->IsOn() && part->sprite && part->Bounds().Size().y > 0.05f) pose.push_back(part->Bounds());
        }
        return pose;
    }

    // The clip, stopped at that moment, against a still that tools/art puts together by itself.
    void ExpectPose(std::string_view character, std::string_view clip, float seconds, std::string_view still) {
        player.WriteContent(Join("templates/still_", clip, ".json"), RunArtTool(Join("convert.mjs world ", still)));
        Object& played = *Instantiate(character);
        Animator& animator = *played.Get<Animator>();
        EXPECT_EQ(animator.FirstBadPart(), "");
        // With speed 0 the clip stays where Play puts it while the frames run. Play takes a share
        // of the clip's length: 0.5 seconds of a 2 second clip is 0.25.
        animator.speed = 0;
        animator.Play(clip, seconds / animator.ClipLength(clip));
        player.Frames();

        const std::vector<Rect> pose = Pose(played);
        // Goes from the still to the clip, so the order of the sprites doesn't matter; each
        // rectangle of the still needs a near one in the played pose.
        for (const Rect& wanted : Pose(*Instantiate(Join("still_", clip)))) {
            const auto isThere = [&](const Rect& r) {
                // Both corners share one allowance: 0.01 off at one and 0.005 at the other makes
                // 0.015 and passes.
                return (r.min - wanted.min).Length() + (r.max - wanted.max).Length() < 0.02f;
            };
            EXPECT_TRUE(std::ranges::any_of(pose, isThere)) << clip << ": nothing at " << wanted.min.x << ", " << wanted.min.y;
        }
    }
};
}  // namespace

TEST_F(ConvertTest, AConvertedScreenLooksLikeItsMockUp) {
    for (const auto& [form, screen, width] :
         {std::tuple{"world", "hub", 1440}, {"interface", "library", 1440}, {"interface", "profile", 2400}}) {
        Show(form, screen);
        player.SetScreen(width, 1080);
        EXPECT_LT(ShareThatDiffers(player.Picture(Join("converted_", screen)), MockUp(screen, width)), 0.015f) << screen;
    }
}

TEST_F(ConvertTest, TheBirdMovesAsItWasDrawn) {
    for (const auto& [clip, ms] :
         {std::pair{"sad", 700}, {"landing", 50}, {"singing", 200}, {"walking", 330}, {"back_flip", 330}}) {
        // The float divisor matters: 330 / 1000.0f is 0.33, where whole numbers would give 0.
        ExpectPose("bird", clip, ms / 1000.0f, Join("bird/moves birdAt ", clip, " ", ms));
    }
}

TEST_F(ConvertTest, AMusicianStrikesItsPoses) {
    const std::string folder = SourceFolder() + "/build/converted/";
    // Clears the results of an earlier run, so that the files read below must come from this one.
    std::filesystem::remove_all(folder);
    RunArtTool("convert.mjs character ../../build/converted Drum_Pop");
    for (const char* file : {"templates/musicians/drum_pop.json", "animations/musicians/drum_pop.json"}) {
        player.WriteContent(file, BytesOf(folder + file));
    }
    for (const auto& [clip, seconds, pose] :
         {std::tuple{"play1", 0.08f, "play1"}, {"play2", 0.08f, "play2"}, {"asleep", 0.5f, "rest"}}) {
        ExpectPose("musicians/drum_pop", clip, seconds, Join("band/musicians musician Drum_Pop '{\"pose\":\"", pose, "\"}'"));
    }
}
