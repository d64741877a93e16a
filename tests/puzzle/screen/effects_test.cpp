/*
 * Checks the things that decorate a puzzle: effects, the block that is earned, the scenery at the
 * sides and the screenshots. Effects are counted by type in their shared cache, compared in
 * pictures with and without them, or collected frame by frame while a real answer is played. The
 * pupil's afterFrame hook does the collecting, so it has to be set before the bird is sent.
 * Scenery and screenshots are tested on objects whose settings the test changes itself.
 */
#include "engine/data/files.h"
#include "engine/drawing/particles/particle_system.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/outreach/screenshot_manager.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/screen/cache_puzzle_background.h"
#include "game/puzzle/screen/content_get.h"
#include "game/puzzle/types/interval/interval_animal_controller.h"
#include "tests/driver/effect_watch.h"
#include "tests/driver/mock_ups.h"
#include "tests/driver/recording.h"
#include "tests/puzzle/screen/screen_test.h"

using namespace testing;

namespace {
class PuzzleEffectsTest : public PuzzleScreenTest {
protected:
    static CachePuzzleEffects& Effects() { return *CachePuzzleEffects::Instance(); }
};
}  // namespace

TEST_F(PuzzleEffectsTest, SingleEffectsGrowGroupsDoNotAndAllComeFreeAgain) {
    player.GoToHub();
    // No frame passes within the loop, so nothing can end in between. Fifteen calls give fifteen
    // of Ground but 14 of the confetti group, which does not grow, and the invalid type must
    // simply be borne.
    for (int count = 0; count < 15; ++count) {
        for (const EffectType type : {EffectType::Ground, EffectType::ConfettiForegroundBig, EffectType::Invalid})
            Effects().ShowEffect(type, {});
    }
    EXPECT_EQ(Effects().ShownCount(EffectType::Ground), 15);
    EXPECT_EQ(Effects().ShownCount(EffectType::ConfettiForegroundBig), 14);
    Effects().Clear();
    EXPECT_EQ(Effects().ShownCount(EffectType::Ground), 0);

    for (const auto& kind : Effects().kinds) Effects().ShowEffect(kind.type, {});
    player.Wait(0.2f);
    // Exactly one of each type also means that no type may be listed twice among the kinds.
    for (const auto& kind : Effects().kinds) EXPECT_EQ(Effects().ShownCount(kind.type), 1) << Enum::Name(kind.type);
    player.Wait(3.5f);
    // After 3.7 seconds in all, every effect must have ended by itself, without Clear.
    for (const auto& kind : Effects().kinds) EXPECT_EQ(Effects().ShownCount(kind.type), 0) << Enum::Name(kind.type);
}

TEST_F(PuzzleEffectsTest, EachIsSeenInAPuzzle) {
    player.SetScreen(640, 360);
    pupil.StartPuzzle(ELevelType::Stairs);
    PictureStrip strip(player, "puzzle_effects");
    for (const auto& kind : Effects().kinds) {
        Effects().ShowEffect(kind.type, View().ViewportToWorld({0.5f, 0.6f}));
        player.Wait(0.2f);
        // Time stands still for both pictures, so the creature, the water and the like cannot
        // differ, and what is left is the effect that Clear removes.
        Time::Pause();
        const Picture with = player.Look();
        strip.Add();
        Effects().Clear();
        // At 640 by 360 there are 230400 pixels, so the limit of 0.0002 is about 46 of them.
        EXPECT_GT(ShareThatDiffers(with, player.Look()), 0.0002f) << Enum::Name(kind.type);
        Time::Resume();
    }
}

TEST_F(PuzzleEffectsTest, EveryKindOfSuccessSparklesAndSounds) {
    using enum ELevelType;
    // Lists what a kind shows beyond the effects common to all, which are checked separately. The
    // comparison is for supersets, so further effects do no harm.
    const std::pair<ELevelType, std::vector<std::string>> kinds[] = {
        {Stairs, {"Note Block Jump", "Found Note", "Confetti Background Big"}},
        {RiverMelody, {"Note Block Jump", "Found Note", "Water Splash", "Drum Kick", "Ground Dust"}},
        {Interval, {"Found Note", "Burst"}},
        {Chord, {"Found Note", "Burst"}},
        {Compose, {"Note Block Jump"}}};
    for (const auto& [kind, own] : kinds) {
        SCOPED_TRACE(Enum::Name(kind));
        pupil.StartPuzzle(kind);
        ASSERT_EQ(Game().currentLevelType, kind);
        // Set for Stairs alone, the one row that asks for the big background confetti.
        Game().isLastMapLevelSelected = kind == Stairs;
        Save().SetTutorialPuzzleEndMessage(false);  // it waits for the end of the cheers
        EffectWatch watch;
        pupil.afterFrame = [&] { watch.Look(); };
        pupil.PlaceAnswer();
        pupil.SendBird();
        ASSERT_TRUE(pupil.WaitForVerdict());
        // Recording starts after the verdict, so the loudness is that of the cheers and not of the
        // tune before them.
        SoundRecorder recorder;
        pupil.Wait(2.5f);
        // The hook refers to watch, which ends with this round of the loop, so it must be taken
        // off before then.
        pupil.afterFrame = {};
        EXPECT_THAT(watch.Seen(), IsSupersetOf(own));
        EXPECT_THAT(watch.Seen(), IsSupersetOf({"Ready", "Note Play", "Bird Jump", "Bird Feather", "Celebration", "Sparkle"}));
        EXPECT_THAT(watch.Heard(), IsSupersetOf({"sounds/soundConfettiPop", "sounds/soundPuzzlePerfect"}));
        const Recording cheer = recorder.Take();
        EXPECT_GT(cheer.Loudness(), -30);
        // A peak of 1 is full scale; the sounds that play together have to stay below it.
        EXPECT_LT(cheer.Peak(), 1);
    }
}

TEST_F(PuzzleEffectsTest, AJokerRipplesAndACreatureGlittersForAsLongAsAHintPointsToIt) {
    pupil.StartPuzzle(ELevelType::Stairs);
    NoteObject& joker = *Pupil::LooseBlocks().at(0);
    Pupil::Puzzle().SetJokerNoteCount(0);
    joker.SetAsJokerNote();
    pupil.Touch(joker);
    EXPECT_EQ(Effects().ShownCount(EffectType::JokerNoteRippleSlim), 1);

    for (const ELevelType kind : {ELevelType::Melody, ELevelType::Interval}) {
        pupil.StartPuzzle(kind);
        ASSERT_EQ(Game().currentLevelType, kind);
        PuzzleCreature& creature = *Pupil::Puzzle().Creature();
        creature.ShowDictationTutorial();
        player.Wait(3);
        // After three seconds there must still be particles: the glitter goes on as long as the
        // hint and is no single burst.
        EXPECT_GT(creature.tutorialEffect->Count(), 0);
        creature.HideDictationTutorial();
        // Asks whether the effect is still playing and not for its count, since particles already
        // in the air may take a while to fade.
        EXPECT_FALSE(creature.tutorialEffect->IsPlaying());
    }
}

TEST_F(PuzzleEffectsTest, AnEarnedBlockFliesIntoTheCornerAndBurstsThere) {
    pupil.StartPuzzle(ELevelType::Interval);
    pupil.PlaceAnswer();
    pupil.SendBird();
    // The earned block is not there at once after the bird is sent, so the test waits until one
    // can be found.
    ASSERT_TRUE(player.WaitUntil([] { return Object::FindFirst<ContentGetNoteBlock>() != nullptr; }));
    const ContentGetNoteBlock& earned = *Object::FindFirst<ContentGetNoteBlock>();
    PictureStrip strip(player, "earned_block");
    pupil.afterFrame = strip.Every(0.4f, 11);
    ASSERT_TRUE(pupil.WaitUntil([&] { return earned.IsFinished(); }));
    // The depth is left out: just the place on the screen counts, within one unit of the corner.
    EXPECT_LT(Distance(earned.Owner().Position().XY(), player.Find("Earned Corner").Position().XY()), 1);
    player.Wait(0.2f);
    strip.Add();
    // Read 0.2 seconds after the arrival, when the burst must have spread wider than 1.5 units.
    // The earned object has to live at least that long.
    EXPECT_GT(earned.cornerEffect.at(0)->Bounds().Width(), 1.5f);
}

TEST_F(PuzzleEffectsTest, SideSceneryComesOnceEachAndOnlyWhereTheBackgroundIsNotSimple) {
    // Each template holds one object named by its letter, so the name of a child tells which file
    // it came from.
    for (const char* name : {"a", "b", "c"})
        player.WriteContent(Join("templates/side_", name, ".json"), Join(R"({"name": ")", name, R"("})"));
    player.GoToHub();
    auto& sides = Object::Create("Sides").AddComponent<CachePuzzleBackground>();
    sides.cameraContainer = &sides.Owner();
    sides.pathPopMelody = {"side_a", "side_b"}, sides.pathPopChord = {"side_c"};
    // Returns the name of the first piece of scenery, or an empty text if the container has no
    // children.
    const auto next = [&](EWorldType world, ELevelType kind) {
        Game().currentWorldType = world, Game().currentLevelType = kind;
        sides.UpdateBackground();
        return sides.Owner().Children().empty() ? "" : sides.Owner().Children().at(0)->Name();
    };
    EXPECT_EQ(next(EWorldType::Pop, ELevelType::Melody), "");
    TunerPuzzles::Instance()->isSimplePuzzleBackground = false;
    const std::string first = next(EWorldType::Pop, ELevelType::Melody);
    // Two draws from two pieces must give both in either order; "aa" or "bb" would mean a repeat.
    EXPECT_THAT(first + next(EWorldType::Pop, ELevelType::Melody), AnyOf("ab", "ba"));
    EXPECT_EQ(next(EWorldType::Pop, ELevelType::Chord), "c");
    // No pieces are listed for this world, so the one from the step before must also be gone.
    EXPECT_EQ(next(EWorldType::Rock, ELevelType::Chord), "");
}

TEST_F(PuzzleEffectsTest, AScreenshotHasTheSizeThatWasAskedFor) {
    player.SetScreen(640, 360);
    player.GoToHub();
    ScreenshotManager& camera = *ScreenshotManager::Instance();
    // Lets a frame pass and then decodes the file itself, so the size is that of the stored
    // picture.
    const auto sizeOfFile = [&] {
        player.Frames();
        const Picture picture = Picture::Decode(Files::Read(camera.ScreenshotPath()).value()).value();
        return Join(picture.Width(), "x", picture.Height());
    };
    camera.TakePreviewShot();
    EXPECT_EQ(sizeOfFile(), "640x360");
    // The budget is 57600 pixels. Half of each side, 320 by 180, would come to just that number,
    // but the preview expected here is a quarter of each side.
    camera.maxPixelsPreview = 640 * 360 / 4;
    camera.TakePreviewShot();
    EXPECT_EQ(sizeOfFile(), "160x90");
    // The argument multiplies the screen's size, and the small preview budget set above does not
    // hold it back.
    camera.TakeScreenshot(2);
    EXPECT_EQ(sizeOfFile(), "1280x720");

    Object::Create("Share").AddComponent<ShareScreenshot>().ShareScreenshotWithText("Look!");
    // Sharing takes the full screen size too, although the preview budget is still low.
    EXPECT_EQ(sizeOfFile(), "640x360");
    EXPECT_THAT(player.Shared(), ElementsAre(testing::Field(&Sharing::text, "Look!")));
}
