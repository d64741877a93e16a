/*
 * Checks the creature that plays the tune on a tap: the times of its notes, the pulses of the
 * steps, stopping and pausing, and the mode that asks for one step after another. What was played
 * is found by setting a sound mark, acting, waiting and reading everything since the mark. The
 * tests of the mode go on to send the bird, because its verdict moves the mode to the next step or
 * ends it. Two further tests look at the creatures' moving parts and at the instruments they hold.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "engine/drawing/sprite_renderer.h"
#include "engine/sound/audio.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_guide_controller.h"
#include "game/puzzle/types/creatures/cache_puzzle_npc.h"
#include "game/puzzle/types/creatures/creature_visuals.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/types/instrument_type.h"
#include "tests/driver/analytics_recorder.h"
#include "tests/driver/builder_test.h"
#include "tests/driver/engine_test.h"
#include "tests/driver/pupil.h"

using namespace testing;

namespace {
constexpr double OneFrame = 1.0 / 60;

class DictationTest : public BuilderTest {
protected:
    static DictationCreatureController& Musician() { return *DictationCreatureController::Instance(); }
    // Length of a quarter in seconds, from the tempo in beats a minute.
    static double Beat() { return 60.0 / GameController::Instance()->currentPuzzleTempo; }

    // What it plays from then on.
    size_t TapMusician() {
        // Finding the pixel comes before the mark, so nothing that sounds while the musician is
        // brought into reach is counted.
        const Vector2 pixel = pupil.Reach(Musician().Owner());
        const size_t mark = Pupil::SoundMark();
        player.TapAt(pixel);
        return mark;
    }

    std::string HeardOnTap() {
        const size_t mark = TapMusician();
        // The wait ends in the first frame without playing, so this relies on the tap starting the
        // tune at once.
        pupil.Await("its silence", [] { return !Musician().IsPlayingDictation(); });
        return Names(Pupil::HeardSince(mark));
    }
};
}  // namespace

TEST_F(DictationTest, EachNoteSoundsAtItsTimeAndItsStepPulsesThen) {
    StartMelody({"G4 F4 Z E4-G4 D4 C4", "1/4 1/8 1/4 1/16 1/16 1/4"});
    const size_t mark = TapMusician();
    // The tempo is locked while the tune runs, and free again after its end.
    EXPECT_FALSE(player.CanTouch("Tempo Button"));
    std::map<int, double> pulses;
    pupil.Await("its end", [&] {
        // Slot 0 is left out as the start of the measurement. emplace keeps the first time seen,
        // so later frames of the same pulse do not overwrite it.
        for (int slot = 1; slot < 5; ++slot) {
            if (Slot(slot).snapGuideEffect->IsActive()) pulses.emplace(slot, Audio::Time());
        }
        return !Musician().IsPlayingDictation();
    });

    const HeardTune heard = Pupil::HeardSince(mark);
    ASSERT_EQ(Names(heard), "G4 F4 E4-G4 D4 C4");
    // In quarters: F4 comes at 1, lasts half and is followed by a rest of 1, so the chord comes at
    // 2.5. The two sixteenths add 0.25 each, which gives 2.75 and 3.
    const double beats[] = {0, 1, 2.5, 2.75, 3};
    for (int note = 1; note < 5; ++note) {
        EXPECT_NEAR(heard[note].time - heard[0].time, beats[note] * Beat(), 1e-6) << note;
        // Accepts a pulse from the moment of the sound up to one frame later, as pulses are seen
        // once a frame.
        EXPECT_NEAR(pulses[note] - heard[note].time, OneFrame / 2, OneFrame / 2 + 1e-5) << note;
    }
    EXPECT_TRUE(player.CanTouch("Tempo Button"));
}

TEST_F(DictationTest, ASecondTapStopsItAPauseHoldsItAndTheBirdEndsIt) {
    StartMelody({"C4 D4 E4 F4 G4 A4", "1/8 1/8 1/8 1/8 1/8 1/8"});
    size_t mark = TapMusician();
    // Eighths are half a beat apart, so after 0.7 beats C4 and D4 have begun and E4, due at 1, has
    // not.
    pupil.Wait(Beat() * 0.7);
    TapMusician();
    pupil.Wait(3);
    EXPECT_EQ(Names(Pupil::HeardSince(mark)), "C4 D4");
    EXPECT_TRUE(player.CanTouch("Tempo Button"));

    mark = TapMusician();
    pupil.Wait(Beat() * 0.7);
    ASSERT_TRUE(player.Tap("Pause Button"));
    pupil.Wait(3);
    EXPECT_EQ(Names(Pupil::HeardSince(mark)), "C4 D4");
    ASSERT_TRUE(player.Tap("Pause Button"));
    pupil.Wait(3);
    // After the pause the tune goes on where it was held, with no note lost or repeated.
    EXPECT_EQ(Names(Pupil::HeardSince(mark)), "C4 D4 E4 F4 G4 A4");

    mark = TapMusician();
    ASSERT_TRUE(player.Tap("Play Button"));
    pupil.Wait(3);
    EXPECT_EQ(Names(Pupil::HeardSince(mark)), "C4");
    // A tune that was cut short starts from its beginning at the next tap.
    EXPECT_EQ(HeardOnTap(), "C4 D4 E4 F4 G4 A4");
}

TEST_F(DictationTest, OneByOneAsksForASingleStepUntilItIsSwitchedOff) {
    for (const bool isOnPillars : {false, true}) {
        SCOPED_TRACE(isOnPillars);
        StartScale({}, {.isOnPillars = isOnPillars});  // C4 (D4) (E4) F4 (G4)
        const size_t mark = Pupil::SoundMark();
        ASSERT_TRUE(player.Tap("One By One Button"));
        // Switching the mode on plays the first open step by itself, without a tap on the
        // musician.
        EXPECT_EQ(Names(Pupil::HeardSince(mark)), "D4");
        pupil.Wait(1);
        EXPECT_EQ(HeardOnTap(), "D4");

        // The bird stops at that step, and a wrong one further on costs nothing yet.
        if (isOnPillars) {
            PuzzleNotePillarController& pillar = *Slot(0).PillarController();
            // Turns the pillar until it shows D4. The loop has no other end, so D4 must be among
            // its notes.
            for (int index = 0; pillar.CurrentlySelectedNote()->GetNote() != Note::D4; ++index) pillar.SetPillarNoteIndex(index);
        } else {
            pupil.PutInto(BlockFor(Slot(0)), Slot(0));
            // The block of G4 lies in the slot of E4, one step beyond the one asked for.
            pupil.PutInto(BlockFor(Slot(2)), Slot(1));
        }
        pupil.SendBird();
        // The verdict is false because the puzzle is not solved yet, not because a mistake was
        // counted.
        EXPECT_FALSE(pupil.WaitForVerdict());
        EXPECT_EQ(GameController::Instance()->currentMistakes, 0);
        EXPECT_EQ(HeardOnTap(), "E4");

        ASSERT_TRUE(player.Tap("One By One Button"));
        // Switched off, the mode no longer cuts the tune down to one step.
        EXPECT_EQ(HeardOnTap(), "C4 D4 E4 F4 G4");

        // A whole answer is taken in that mode too, and ends it.
        pupil.PlaceAnswer();
        ASSERT_TRUE(player.Tap("One By One Button"));
        pupil.SendBird();
        EXPECT_TRUE(pupil.WaitForVerdict());
        EXPECT_FALSE(ButtonOneByOneMode::Instance()->IsModeOn());
    }
}

TEST_F(DictationTest, TheThirdMistakeSwitchesOneByOneOnUntilABlockIsRight) {
    // Has to exist before the puzzle starts, so that it records the events of the whole test.
    AnalyticsRecorder analytics;
    StartScale({});
    for (int mistake = 0; mistake < 3; ++mistake) {
        // Checked before each of the three tries, which shows that two mistakes are not yet
        // enough.
        EXPECT_FALSE(Puzzle().IsOneByOneModeActivated());
        pupil.Wait(2);
        pupil.PutInto(BlockFor(Slot(2)), Slot(0));
        pupil.SendBird();
        ASSERT_FALSE(pupil.WaitForVerdict());
    }
    EXPECT_TRUE(ButtonOneByOneMode::Instance()->IsModeOn());
    pupil.Wait(0.5f);
    player.Picture("puzzle_one_by_one");

    pupil.PutInto(BlockFor(Slot(0)), Slot(0));
    pupil.SendBird();
    // One right block does not solve the puzzle, but it is enough to end the mode that was forced
    // on.
    ASSERT_FALSE(pupil.WaitForVerdict());
    EXPECT_FALSE(Puzzle().IsOneByOneModeActivated());
    EXPECT_THAT(analytics.events,
                IsSupersetOf({StartsWith("ButtonPuzzleOneByOneAutoEnabled"), StartsWith("ButtonPuzzleOneByOneAutoDisabled")}));
}

TEST_F(DictationTest, OfPhrasesOneByOneNoNoteOfTheNextIsHeard) {
    pupil.StartPuzzle(ELevelType::Compose);
    const size_t mark = Pupil::SoundMark();
    ASSERT_TRUE(player.Tap("One By One Button"));
    // Makes sure that playing has begun, or the wait for its end would be over at once.
    ASSERT_TRUE(Musician().IsPlayingDictation());
    pupil.Await("its end", [] { return !Musician().IsPlayingDictation(); });
    // Listens a second longer, so that a note of the next phrase would be caught.
    pupil.Wait(1);

    const int id = Puzzle().SolutionMelodyBlockData().at(Puzzle().PhraseBlockIndexToSolve()).melodyId;
    // A step whose first note is Z is a rest and makes no sound; a chord is one step and is heard
    // as one.
    const auto sounds = [](const NoteGroup& step) { return step.notes.at(0) != Note::Z; };
    EXPECT_THAT(Pupil::HeardSince(mark),
                SizeIs(std::ranges::count_if(SongDataManager::Instance()->GetMelodyWithID(id)->Notes(), sounds)));
}

TEST_F(EngineTest, ATailWagsBackToRestAndAWingTurnsAtItsBounds) {
    player.LoadObjects(
        R"([{ "name": "Tail", "BearpantsTailController": {} }, { "name": "Wing", "rotation": 1, "WingFlutter": { "rate": 60 } },
        { "name": "Eye", "SpriteRenderer": {}, "EyeLogic": { "open": "bird/eye", "closed": "band/lid_closed", "blinkMinTime": 1, "blinkMaxTime": 1 } }])");
    // Brings an angle into -180 to 180, so that a small turn to the other side reads as small: 350
    // becomes -10.
    const auto tilt = [&](const char* name) { return Repeat(player.Find(name).Angle() + 180, 360) - 180; };
    player.Find<BearpantsTailController>("Tail").Wiggle();
    player.Steps(4);
    EXPECT_GT(tilt("Tail"), 30);
    // After 41 steps in all the tail has to be at exactly 0, not merely close to it.
    player.Steps(37);
    EXPECT_EQ(tilt("Tail"), 0);

    int closedFrames = 0;
    for (int frame = 0; frame < 60; ++frame, player.Frames()) {
        closedFrames += player.Find<SpriteRenderer>("Eye").sprite == player.Find<EyeLogic>("Eye").closed;
        EXPECT_LT(std::abs(tilt("Wing")), 20);
    }
    // With both blink times at 1, the eye is shut in two of the 60 frames.
    EXPECT_EQ(closedFrames, 2);
}

TEST_F(DictationTest, TheMusicianHoldsTheInstrumentThatSounds) {
    pupil.EnterLevel({});
    for (int index = 0; index < static_cast<int>(EInstrumentType::Max); ++index) {
        const auto instrument = static_cast<EInstrumentType>(index);
        // The joker is a value of the enum without a musician of its own. Other values before Max
        // are tested as they are added, and need a picture in "band/" under their enum name.
        if (instrument == EInstrumentType::Special_Joker_Notes) continue;
        const Object* musician = CachePuzzleNpc::Instance()->CreateNpcCharacter(instrument, ENpcType::Dictation, {});
        const auto picture = Asset<Sprite>::Load(Join("band/", Enum::Name(instrument)));
        const auto shows = [&](const SpriteRenderer* part) { return part->sprite == picture; };
        EXPECT_TRUE(std::ranges::any_of(NotNone(musician)->GetAllInChildren<SpriteRenderer>(), shows)) << Enum::Name(instrument);
    }
}

TEST_F(DictationTest, RestsThatWereShovedPastEachOtherComeBackAndSpoilNoAnswer) {
    StartMelody({"C4 Z Z E4", "1/4 1/4 1/8 1/4"});
    Object &first = *Puzzle().SongNoteStepObjects().at(1), &second = *Puzzle().SongNoteStepObjects().at(2);
    const Vector3 home = first.Position(), beside = second.Position();
    // Puts each rest a little to the left of the other's place, so their order on the staircase is
    // reversed.
    const auto swapRests = [&] {
        second.SetPosition(home - Vector3{0.2f, 0});
        first.SetPosition(beside - Vector3{0.3f, 0});
    };
    pupil.Grab(*Pupil::LooseBlocks().front());
    // The rests are moved while a block is held, and have to be home soon after it is let go.
    swapRests();
    pupil.Wait(0.5f);
    pupil.LetGo();
    pupil.Wait(1.5f);
    EXPECT_NEAR(first.Position().x, home.x, 0.05f);
    EXPECT_NEAR(second.Position().x, beside.x, 0.05f);

    pupil.PlaceAnswer();
    // Swapped again right before the bird starts, so it meets them out of order and must still
    // find the answer right.
    swapRests();
    pupil.SendBird();
    EXPECT_TRUE(pupil.WaitForVerdict());
}
