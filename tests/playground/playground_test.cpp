/*
 * Plays the playground scene through simulated fingers, keys and screens. The fixture loads the
 * scene at 960 by 540, and most of the tests bring blocks to slots with Carry and then look at
 * where things came to rest. The melody test also records the sound and compares it with the beat
 * times that the bird itself reports. Waits between the steps give springs, particles and pop-up
 * time to settle.
 */
#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/text.h"
#include "engine/sound/audio.h"
#include "engine/sound/audio_source.h"
#include "tests/driver/engine_test.h"
#include "tests/driver/recording.h"
#include "tests/playground/floating_block.h"
#include "tests/playground/hopping_bird.h"

namespace {
struct PlaygroundTest : EngineTest {
    PlaygroundTest() {
        player.SetScreen(960, 540);
        player.LoadScene("Playground");
        player.Frames();
    }

    // Each block with a finger of its own, all at once; they are let go a little beside their places.
    void Carry(const std::vector<std::pair<const char*, const char*>>& blocksAndPlaces) {
        std::map<int, Vector2> goals;
        for (const auto& [block, place] : blocksAndPlaces) {
            // The size before the insertion numbers the fingers 0, 1, 2 and so on, and the same
            // number is the key in the map.
            const int finger = static_cast<int>(goals.size());
            player.Press(player.PixelOf(block), finger);
            // Let go off centre, so that the slot has to pull the block the rest of the way.
            goals[finger] = player.PixelOf(place) + Vector2{8, -15};
        }
        player.MoveTogether(goals, 20);
        player.Wait(0.3f);
        for (const auto& [finger, pixel] : goals) player.Lift(finger);
        player.Wait(0.6f);
    }

    float Apart(const char* a, const char* b) { return Distance(player.Find(a).Position(), player.Find(b).Position()); }
};
}  // namespace

TEST_F(PlaygroundTest, TwoFingersBringTwoBlocksIntoSlotsThatHoldThem) {
    Carry({{"Block G", "Slot 3"}, {"Block A", "Slot"}});
    EXPECT_LT(Apart("Block G", "Slot 3"), 0.01f);
    EXPECT_LT(Apart("Block A", "Slot"), 0.01f);

    // Pushes a held block out of place; the slot must draw it back without a finger.
    player.Find("Block A").Translate({0.4f, 0.4f});
    player.Wait(3);
    EXPECT_LT(Apart("Block A", "Slot"), 0.01f);
    EXPECT_FALSE(Object::FindFirst<ParticleSystem>()) << "the sparkles have ended";

    const Vector3 home = player.Find("Block D").Position();
    // Block A still holds "Slot", so D has to swim home, while G is carried out of Slot 3 and must
    // free it.
    Carry({{"Block D", "Slot"}, {"Block G", "Cloud A"}});
    player.Wait(5);
    EXPECT_LT(Distance(player.Find("Block D").Position(), home), 0.1f) << "the slot was taken";
    EXPECT_FALSE(player.Find<SpringSlot>("Slot 3").block);
}

TEST_F(PlaygroundTest, TheMelodyIsExactToTheSampleAndTheBirdLandsOnEachNote) {
    SoundRecorder recorder;
    Carry({{"Block D", "Slot"}, {"Block E", "Slot 2"}});
    // A second round for the other two; the first pair is already in its slots.
    Carry({{"Block G", "Slot 3"}, {"Block A", "Slot 4"}});
    EXPECT_GT(recorder.Take().Level(), -40) << "music";
    player.Wait(3);

    auto& bird = player.Find<HoppingBird>("Bird");
    ASSERT_TRUE(player.Tap("Play Button"));
    for (size_t beat = 0; beat < bird.slots.size(); ++beat) {
        // A late frame of 0.3 seconds in the middle of the melody: neither the notes nor the bird
        // may drift from the audio clock.
        if (beat == 2) player.Stall(0.3);
        ASSERT_TRUE(player.WaitUntil([&] { return Audio::Time() >= bird.TimeOfBeat(beat); }));
        EXPECT_NEAR(bird.Owner().Position().x, bird.slots[beat]->Owner().Position().x, 1e-4) << beat;
        if (beat == 3) player.Picture("playground_melody");
        player.Wait(0.15f);
        bird.slots[beat]->block->Get<AudioSource>()->Stop();  // so that the next note rises out of silence
    }
    ASSERT_TRUE(player.WaitUntil([&] { return !bird.IsPlaying(); }));
    // Starts 0.2 seconds early to have silence before the first note, and ends at beat 6, when the
    // bird reaches its goal after six slots.
    const Recording melody = recorder.Take().Between(bird.TimeOfBeat(0) - 0.2, bird.TimeOfBeat(6));

    // MIDI keys of C, D, E, F, G and A, one for each beat.
    const int keys[] = {72, 74, 76, 77, 79, 81};
    const std::vector<int64_t> onsets = melody.Onsets(1e-6f);
    ASSERT_EQ(onsets.size(), std::size(keys));
    for (size_t beat = 0; beat < onsets.size(); ++beat) {
        const double time = bird.TimeOfBeat(beat);
        EXPECT_NEAR(onsets[beat], Recording::FrameAt(time), 1) << "a sample may begin with a 0; beat " << beat;
        // Skips the first 0.02 seconds of the note and ends at 0.15, the earliest moment at which
        // the loop above stops it. The pitch may be off by 5 cents.
        EXPECT_NEAR(melody.Between(time + 0.02, time + 0.15).CentsAbove(keys[beat]), 0, 5) << beat;
    }
    EXPECT_LT(melody.Peak(), 0.8f);
    EXPECT_TRUE(player.Find<AudioSource>("Music").IsPlaying());
}

TEST_F(PlaygroundTest, ThePopUpWorksInThePausedGameAndShieldsIt) {
    ASSERT_TRUE(player.Tap("Pause Button"));
    // Longer than the 0.3 seconds in which the window grows.
    player.Wait(0.5f);
    const Vector3 blockPlace = player.Find("Block G").Position();
    // The tap must fail because the window lies over the button; the same goes for the block.
    EXPECT_FALSE(player.Tap("Play Button"));
    EXPECT_FALSE(player.Tap("Block G"));

    player.Drag("Music Volume", 0.3f);
    EXPECT_NEAR(player.Find<AudioSource>("Music").Volume(), 0.3f, 0.01f);
    // A letter outside ASCII, which takes two bytes in UTF-8, has to survive typing and greeting.
    player.Type("Name Field", "Åsa");
    player.PressKey(EKey::Return);
    EXPECT_EQ(player.Find<Text>("Title").GetText(), "Hello, Åsa!");
    ASSERT_TRUE(player.Tap("Song 500"));
    EXPECT_EQ(player.Find<Text>("Title").GetText(), "Song 500");
    player.Picture("playground_options");

    // Compared exactly: in a paused game the block may not even bob.
    EXPECT_EQ(player.Find("Block G").Position(), blockPlace);
    ASSERT_TRUE(player.Tap("Close Button"));
    EXPECT_TRUE(player.Tap("Block G"));
}

TEST_F(PlaygroundTest, OutlastsAHundredFingersAndAScreenOfOnePixel) {
    for (int finger = 0; finger < 100; ++finger) player.Press({Random::Float(150, 800), Random::Float(0, 200)}, finger);
    // The fingers are still down while the screen shrinks to one pixel and grows back.
    player.SetScreen(1, 1);
    player.Look();
    player.SetScreen(960, 540);
    for (int finger = 0; finger < 100; ++finger) player.Lift(finger);
    player.Wait(6);
    // After all that, a block must still be able to find its slot.
    Carry({{"Block E", "Slot 2"}});
    EXPECT_LT(Apart("Block E", "Slot 2"), 0.01f);
}
