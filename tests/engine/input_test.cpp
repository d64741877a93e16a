/*
 * Feeds fingers, mouse, keys and MIDI bytes into the engine and checks what the next frame
 * reports. InputTest pushes events through InputFeed and reads touches back as text from
 * NextTouches, which runs the frame itself. MidiTest sends through VirtualMidi and collects what
 * the note events call back, until NextNotes runs a frame and empties the list. Several tests
 * pause the player to check what becomes of touches, keys and notes meanwhile.
 */
#include <set>

#include "engine/data/numbers.h"
#include "engine/input/midi.h"
#include "tests/driver/engine_test.h"

using testing::ElementsAre;

namespace {
class InputTest : public EngineTest {
protected:
    // The touches of the next frame: "0 began 10,20" and, where it has moved, " by 1,2".
    std::string NextTouches() {
        // The phase is used as the index, so this order must match the enum's.
        constexpr const char* phases[] = {"began", "moved", "rests", "ended", "canceled"};
        const auto pair = [](Vector2 v) { return Join(Numbers::Fixed(v.x, 0), ",", Numbers::Fixed(v.y, 0)); };
        player.Frames();
        std::string text;
        for (const Touch& touch : Input::Touches()) {
            text +=
                Join(text.empty() ? "" : "; ", touch.id, " ", phases[static_cast<int>(touch.phase)], " ", pair(touch.position));
            if (touch.delta != Vector2()) text += " by " + pair(touch.delta);
        }
        return text;
    }
};

class MidiTest : public EngineTest {
protected:
    void SetUp() override {
        Midi::OnNoteOn().Add(this,
                             [this](MidiNote n) { m_Heard.push_back(Join("on ", n.key, " ", n.velocity, " ", n.channel)); });
        Midi::OnNoteOff().Add(this, [this](MidiNote n) { m_Heard.push_back(Join("off ", n.key)); });
    }
    std::vector<std::string> NextNotes() {
        player.Frames();
        return std::exchange(m_Heard, {});
    }

    std::vector<std::string> m_Heard;
};
}  // namespace

TEST_F(InputTest, EachFingerIsReportedInEveryFrameFromItsBeginningToItsEnd) {
    InputFeed::FingerDown(700, {10, 20});
    // A move in the frame of the beginning isn't reported there; the next step counts from 10,20,
    // so 15,22 gives 5,2.
    InputFeed::FingerMove(700, {11, 20});
    EXPECT_EQ(NextTouches(), "0 began 10,20");
    InputFeed::FingerMove(700, {15, 22});
    InputFeed::FingerDown(-3, {50, 50});
    EXPECT_EQ(NextTouches(), "0 moved 15,22 by 5,2; 1 began 50,50");
    InputFeed::FingerUp(700);
    EXPECT_EQ(NextTouches(), "0 ended 15,22; 1 rests 50,50");
    // Finger 700 has ended, so its id 0 is free for finger 8, which is still listed after the
    // older 1.
    InputFeed::FingerDown(8, {1, 1});
    EXPECT_EQ(NextTouches(), "1 rests 50,50; 0 began 1,1");
    player.Pause();
    player.Resume();
    EXPECT_EQ(NextTouches(), "1 canceled 50,50; 0 canceled 1,1");
    EXPECT_EQ(NextTouches(), "");
}

TEST_F(InputTest, ClicksWithinOneFrameAreTapsOfFingerZeroOneAfterTheOther) {
    for (const float x : {5.f, 6.f}) {
        InputFeed::MouseButton(true, {x, 0});
        InputFeed::MouseButton(false, {x, 0});
    }
    // Four events fed before one frame are spread over four frames, so no tap is lost; the fifth
    // frame shows that nothing is left.
    for (const char* touches : {"0 began 5,0", "0 ended 5,0", "0 began 6,0", "0 ended 6,0", ""})
        EXPECT_EQ(NextTouches(), touches);
}

TEST_F(InputTest, AHeldKeyGivesTheMouseASecondFinger) {
    // Control mirrors the mouse about the centre of the 1920 by 1080 screen: 910,500 gives 1920 -
    // 910 = 1010 and 1080 - 500 = 580, so the second finger moves the other way. Shift keeps it 58
    // higher in y, so both move alike.
    for (const auto& [key, moved] :
         {std::pair(EKey::Control, "1 moved 1010,580 by -10,0"), {EKey::Shift, "1 moved 910,558 by 10,0"}}) {
        InputFeed::Key(key, true);
        InputFeed::MouseButton(true, {900, 500});
        player.Frames();
        // The key goes up before the move, yet the second finger stays until the button is
        // released.
        InputFeed::Key(key, false);
        InputFeed::MouseMove({910, 500});
        EXPECT_EQ(NextTouches(), Join("0 moved 910,500 by 10,0; ", moved));
        EXPECT_EQ(Input::PointerPosition(), (Vector2{910, 500}));
        InputFeed::MouseButton(false, {910, 500});
        player.Frames();
        EXPECT_EQ(NextTouches(), "");
    }
}

TEST_F(InputTest, AHundredFingersGetIdsOfTheirOwnAndFurtherOnesAreNotSeen) {
    for (int finger = 0; finger < 130; ++finger) InputFeed::FingerDown(finger * 1000, {});
    player.Frames();
    std::set<int> ids;
    for (const Touch& touch : Input::Touches()) ids.insert(touch.id);
    EXPECT_EQ(ids.size(), 100);
    EXPECT_EQ(*ids.rbegin(), 99);
    for (int finger = 0; finger < 130; ++finger) InputFeed::FingerUp(finger * 1000);
    player.Frames();
    EXPECT_EQ(NextTouches(), "");
}

TEST_F(InputTest, KeysAndLettersLastOneFrameAndKeepTheirOrder) {
    // Comes before SetTyping, so it must not show among the keystrokes.
    InputFeed::Text("unasked");
    Input::SetTyping(true);
    InputFeed::Text("ä");
    InputFeed::Key(EKey::Backspace, true);
    InputFeed::Wheel(2);
    player.Frames();
    EXPECT_THAT(Input::Keystrokes(), ElementsAre(testing::FieldsAre(EKey::None, "ä"), testing::FieldsAre(EKey::Backspace, "")));
    EXPECT_TRUE(Input::WasPressed(EKey::Backspace) && Input::Wheel() == 2);

    InputFeed::Key(EKey::Backspace, true);  // it repeats
    player.Frames();
    // A repeat counts as a keystroke but not as a new press.
    EXPECT_EQ(Input::Keystrokes().size(), 1);
    EXPECT_TRUE(Input::IsHeld(EKey::Backspace) && !Input::WasPressed(EKey::Backspace) && Input::Wheel() == 0);

    player.Pause();  // its release goes to another window
    player.Frames();
    EXPECT_TRUE(Input::WasReleased(EKey::Backspace) && !Input::IsHeld(EKey::Backspace));
}

TEST_F(MidiTest, WithoutASystemThereIsNoKeyboardAndNoHarm) {
    Midi::Refresh();
    EXPECT_FALSE(Midi::IsInitialized() || Midi::Connect("Piano"));
    Midi::UseSystem();  // whatever this machine has
    Midi::Refresh();
    EXPECT_FALSE(Midi::Connect("No such piano"));
    EXPECT_NE(Midi::TakeLastError(), "");
    EXPECT_EQ(Midi::TakeLastError(), "");
}

TEST_F(MidiTest, NotesArriveInTheNextFrameAndNoneIsLostToAReconnection) {
    VirtualMidi::Plug("Piano");
    // Sent before the connection, so key 1 is not among the expected notes.
    VirtualMidi::Send("Piano", {0x90, 1, 1});
    ASSERT_TRUE(Midi::Connect("Piano"));
    // The low half of the first byte is the channel, so 0x92 is a note-on for channel 2. The
    // control change 0xb0 and the cut-off 0x90 are passed over, and a note-on with velocity 0
    // counts as a release.
    for (const auto& message : {std::vector<uint8_t>{0x92, 60, 99}, {0xb0, 64, 127}, {0x90}, {0x92, 60, 0}, {0x80, 61, 40}}) {
        VirtualMidi::Send("Piano", message);
    }
    // The notes are still waiting for a frame here and must survive the disconnection.
    Midi::DisconnectAll();
    Midi::Refresh();
    EXPECT_THAT(Midi::DeviceNames(), ElementsAre("Piano"));
    ASSERT_TRUE(Midi::Connect("Piano"));
    EXPECT_THAT(NextNotes(), ElementsAre("on 60 99 2", "off 60", "off 61"));
}

TEST_F(MidiTest, AKeyboardThatIsPulledOutLetsGoOfItsKeysAndMayComeBack) {
    for (int round = 0; round < 2; ++round) {
        VirtualMidi::Plug("Piano");
        ASSERT_TRUE(Midi::Connect("Piano"));
        VirtualMidi::Send("Piano", {0x90, 64, 80});
        EXPECT_THAT(NextNotes(), ElementsAre("on 64 80 0"));
        // No release was sent for key 64, so the "off 64" below has to come from the engine.
        VirtualMidi::Unplug("Piano");
        Midi::Refresh();
        EXPECT_FALSE(Midi::Connect("Piano"));
        EXPECT_THAT(NextNotes(), ElementsAre("off 64"));
    }
}

TEST_F(MidiTest, KeysThatWereStruckInTheBackgroundStaySilentAndHeldOnesAreLetGo) {
    VirtualMidi::Plug("Piano");
    ASSERT_TRUE(Midi::Connect("Piano"));
    VirtualMidi::Send("Piano", {0x90, 60, 80});
    EXPECT_THAT(NextNotes(), ElementsAre("on 60 80 0"));
    player.Pause();
    // Key 60 is released and 64 struck while paused: the release must be heard after the resume,
    // the strike must not.
    for (const auto& message : {std::vector<uint8_t>{0x80, 60, 0}, {0x90, 64, 80}}) VirtualMidi::Send("Piano", message);
    player.Resume();
    EXPECT_THAT(NextNotes(), ElementsAre("off 60"));
    VirtualMidi::Send("Piano", {0x90, 65, 80});
    EXPECT_THAT(NextNotes(), ElementsAre("on 65 80 0"));
}

TEST_F(MidiTest, AKeyboardThatWasSwitchedOffAndOnInTheBackgroundPlaysOn) {
    VirtualMidi::Plug("Piano");
    ASSERT_TRUE(Midi::Connect("Piano"));
    player.Pause();
    // Neither Refresh nor Connect follows, so the engine itself has to bring the connection back.
    VirtualMidi::Unplug("Piano");
    VirtualMidi::Plug("Piano");
    player.Resume();
    VirtualMidi::Send("Piano", {0x90, 60, 80});
    EXPECT_THAT(NextNotes(), ElementsAre("on 60 80 0"));
}
