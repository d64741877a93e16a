/*
 * Sends raw MIDI messages through a virtual port and checks which on-screen keyboard receives
 * them, and when. The MIDI manager picks messages up frame by frame and passes them to an open
 * piano or drum keyboard, depending on the scene, the instrument and the state of the puzzle. The
 * tests create these keyboards before entering the scene, and let a frame pass after each message.
 */
#include "game/music/midi/midi_manager.h"

#include "engine/input/midi.h"
#include "engine/interface/text.h"
#include "engine/sound/audio.h"
#include "engine/sound/sound_log.h"
#include "game/concert/concert.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "tests/driver/bare_builder.h"
#include "tests/driver/game_test.h"
#include "tests/driver/recording.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Wraps a keyboard of either kind, holds it open and writes down what it is told instead of
// playing. The touch ID is the MIDI key plus 76, so key 60 arrives as 136.
template <class Instrument>
struct Keys : Instrument {
    Keys() { this->isOpen = true; }
    bool MidiNoteOn(Note note, int touchId) override { return played.push_back(Join(Enum::Name(note), " down ", touchId)), true; }
    void MidiNoteOff(Note note, int touchId) override { played.push_back(Join(Enum::Name(note), " up ", touchId)); }
    // Empties the list as it is read, so each check sees only what came since the last one.
    std::vector<std::string> Take() { return std::exchange(played, {}); }

    std::vector<std::string> played;
};

class MidiManagerTest : public CoreTest {
protected:
    void Enter(ESceneType scene) {
        player.Frames();
        SceneLauncher::OnStartLoading().Raise(scene);
        // Set between the two events, so that whoever handles the end of loading already sees the
        // new scene.
        SceneLauncher::Instance()->currentSceneType = scene;
        SceneLauncher::OnFinishLoading().Raise();
        player.Frames();
    }
    void Send(uint8_t key, bool isDown) {
        // 0x90 is a note-on message; by the MIDI standard a velocity of 0 makes it a release.
        VirtualMidi::Send("Keyboard", {0x90, key, uint8_t(isDown ? 100 : 0)});
        player.Frames();
    }
};

TEST_F(MidiManagerTest, AKeyboardPlaysInTheNextFrameAndMayComeAndGoAtAnyTime) {
    Keys<ConcertPianoKeyboardManager> piano;
    Enter(ESceneType::Concert);
    for (int round = 0; round < 2; ++round) {
        VirtualMidi::Plug("Keyboard");
        // A newly plugged or removed keyboard is noticed only after a while, so the wait is a
        // little over a second. Entering the concert finds a plugged one without it.
        player.Wait(1.1f);
        for (const uint8_t key : {60, 23, 109}) Send(key, true);  // the last two lie outside all notes
        EXPECT_THAT(piano.Take(), ElementsAre("C4 down 136"));

        VirtualMidi::Unplug("Keyboard");
        player.Wait(1.1f);
        // The key was never released, so pulling the plug has to send the release itself or the
        // note would hang.
        EXPECT_THAT(piano.Take(), ElementsAre("C4 up 136"));
        EXPECT_THAT(MidiManager::Instance()->ConnectedKeyboards(), IsEmpty());
    }

    VirtualMidi::Plug("Keyboard");
    Keys<ConcertDrumKeyboardManager> pads;
    // The piano is still open, but with a drum kit as the instrument the pads get the key.
    GameController::Instance()->currentPuzzleInstrument = "Drum_Pop";
    Enter(ESceneType::Concert);
    Send(62, true);
    EXPECT_THAT(pads.Take(), ElementsAre("D4 down 138"));
    Enter(ESceneType::Hub);
    EXPECT_THAT(MidiManager::Instance()->ConnectedKeyboards(), IsEmpty());
}

TEST_F(GameTest, AMidiKeyboardSoundsInTheConcertWithinAFrameAndNowhereBefore) {
    struct Piano : ConcertPianoKeyboardManager {
        bool MidiNoteOn(Note note, int) override { return InstrumentManager::Instance()->PlayNote("Misc_Marimba", note); }
    } piano;
    piano.isOpen = true;
    const auto strike = [&] {
        // A scene switch leaves instruments silent until they are enabled, so a missing sound in
        // the hub could otherwise have the wrong cause.
        InstrumentManager::Instance()->EnableAudioSources("Misc_Marimba", true);
        SoundRecorder recorder;
        const double time = Audio::Time();
        VirtualMidi::Send("Keyboard", {0x90, 69, 100});
        player.Wait(0.2f);
        return recorder.Take().Between(time, time + 0.2);
    };
    VirtualMidi::Plug("Keyboard");
    player.GoToHub();
    strike();
    EXPECT_THAT(SoundLog::Notes(), IsEmpty());

    player.GoTo(ESceneType::Concert);
    player.Wait(3);  // until the hub's music has gone
    // Worked out before the strike, because striking moves the time on.
    const int64_t nextFrame = Recording::FrameAt(Audio::Time() + Time::FrameSeconds);
    const Recording heard = strike();
    EXPECT_THAT(heard.Onsets(), ElementsAre(nextFrame));
    EXPECT_THAT(heard.Keys(60, 84), ElementsAre(69));
}

TEST_F(MidiManagerTest, InAPuzzleKeysWaitForTheBirdButAlwaysComeUp) {
    Keys<PuzzlePianoKeyboardManager> piano;
    Keys<PuzzleDrumKeyboardManager> pads;
    BareBuilder& puzzle = BareBuilder::Make();
    BirdieController& bird = Object::Create("Bird").AddComponent<BirdieController>();
    puzzle.m_IsPuzzleStarted = true;
    VirtualMidi::Plug("Keyboard");
    Enter(ESceneType::Puzzle);

    // Dropped, as the bird is not ready; key 64 is dropped because the game is paused. The release
    // of 62 comes through although both obstacles apply by then, so no key stays down.
    Send(60, true);
    bird.Ready(true);
    Send(62, true);
    Time::Pause();
    Send(64, true);
    bird.Ready(false);
    Send(62, false);
    EXPECT_THAT(piano.Take(), ElementsAre("D4 down 138", "D4 up 138"));

    Time::Resume();
    // In the end scenario keys are free again even though the bird is not ready, and with the
    // piano closed they go to the pads.
    puzzle.m_IsPuzzleEndScenario = true;
    piano.isOpen = false;
    Send(60, true);
    EXPECT_THAT(pads.Take(), ElementsAre("C4 down 136"));
}

TEST_F(MidiManagerTest, TheDevelopersOverlayShowsKeyboardsAndTheirLastNotes) {
    const auto line = [&](const char* name) { return player.Find<Text>(name).GetText(); };
    MidiManager::Instance()->enableMidiDebugOutput = true;
    Enter(ESceneType::Concert);
    EXPECT_EQ(line("MIDI Error"), "MIDI not initialized");

    VirtualMidi::Plug("Keyboard");
    player.Wait(1.1f);
    for (uint8_t key = 60; key < 65; ++key) Send(key, true);
    EXPECT_EQ(line("MIDI Status"), "connected");
    // The newest of the five notes stands in A while B is empty rather than showing 63, so older
    // notes are not pushed down the lines.
    EXPECT_EQ(line("MIDI Event A"), "Note On: 64");
    EXPECT_EQ(line("MIDI Event B"), "");
}

}  // namespace
