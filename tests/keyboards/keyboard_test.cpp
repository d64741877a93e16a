/*
 * Plays the on-screen piano, the drum pads and a virtual MIDI keyboard through simulated input,
 * and judges the result by the sound log, recorded audio, held voices and the camera. The concert
 * tests start from a stopped band with the keyboard open, while the later ones run inside puzzles,
 * where the keyboard has to share the screen with blocks, creatures and the view. A fixture
 * supplies the common steps: find a key, turn it into a pixel, act, then collect the notes that
 * were sounded or are still held. Keys are looked up anew on each call, because scrolling moves
 * them and a change of instrument can swap the keyboard.
 */
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/line_renderer.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/input/midi.h"
#include "engine/interface/image.h"
#include "engine/interface/rect_transform.h"
#include "engine/interface/text.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/sound/audio.h"
#include "engine/sound/sound_log.h"
#include "game/concert/stage/performance_manager.h"
#include "game/core/input/world_input.h"
#include "game/core/scenes/gui_controller.h"
#include "game/keyboards/key_look.h"
#include "game/keyboards/keyboards.h"
#include "game/keyboards/piano_keyboard_horizontal_scroller.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/instruments/note_play.h"
#include "game/music/song/sequencer_song.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "tests/driver/concert_ways.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/recording.h"
#include "tests/driver/screen_check.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {
using Notes = std::vector<Note>;

class KeyboardTest : public PuzzleTest {
protected:
    // A stopped band, so that only the keys are heard.
    void OpenPiano(ScaleType scale = ScaleType::Major, Note key = Note::C1) {
        // The scale given here is a placeholder, which SetScale replaces in the next line. One
        // track with a single note is enough, since the band is stopped right after the concert
        // opens.
        SequencerSong song{{.songLengthBars = 1, .activeTracks = 1, .tempo = 120, .scale = NoteScale::MaxCount}, {}};
        song.songMainData.SetScale(scale, key);
        song.songTracksData.emplace_back("Bass_Pop", 1, 0.75f).AddNote({0, 0, 1});
        OpenConcert(player, song);
        ASSERT_TRUE(player.Tap("Stop Button"));
        OpenKeyboard(player);
    }

    // The note must exist on the active keyboard: the search result is dereferenced directly, with
    // no check for the end.
    static const VirtualInstrumentKey& Key(Note note) {
        return *std::ranges::find(ActiveKeyboard()->Keys(), note, &VirtualInstrumentKey::note);
    }
    // The pixel holds for the current scroll position, so ask again after scrolling instead of
    // keeping it.
    Vector2 PixelOf(Note note) { return player.PixelOf(Key(note).look->face->Owner()); }
    // Counted in white keys and fractional while the keyboard is dragged, so round it before using
    // it as an index.
    static float FirstKey() { return ConcertPianoKeyboardManager::Instance()->Scroller().WhiteKeyIndex(); }

    // What was handed to the mixer meanwhile, each for that very moment.
    static Notes Sounded(const std::function<void()>& action) {
        // The log is not cleared. Its length before the action marks where the new entries begin,
        // so an action that adds nothing yields an empty span and an empty list.
        const size_t mark = SoundLog::All().size();
        action();
        Notes notes;
        for (const HandOver& sound : std::span(SoundLog::All()).subspan(mark)) {
            // Drops notes of other instruments. The name is read after the action has run, so an
            // action that changes the instrument is filtered by the new one.
            if (sound.instrument != ActiveKeyboard()->InstrumentName()) continue;
            // A sound scheduled even slightly ahead fails here, which is how callers check that a
            // key sounds in the frame of its touch.
            EXPECT_EQ(sound.time, sound.handedOverAt);
            notes.push_back(static_cast<Note>(sound.note));
        }
        return notes;
    }
    // Collects the voices that a key still holds, in the order the objects are found. Callers
    // therefore compare the whole list only when at most one note is expected, and otherwise just
    // its size.
    static Notes Held() {
        Notes notes;
        for (const NotePlay* voice : Object::FindAll<NotePlay>()) {
            if (voice->IsHeldByKey()) notes.push_back(voice->virtualInstrumentNote);
        }
        return notes;
    }

    // Blocks that fly get out of its way by themselves.
    std::vector<std::string> UnderKeyboardButton() {
        // Searches all layers around the button's centre, to a distance of half its width. Names
        // are returned instead of a flag, so that a failed expectation tells which piece lies
        // there.
        const Rect button = RectTransform::WorldRectOf(player.Find("Keyboard Button"));
        std::vector<std::string> names;
        for (const Collider* collider : Physics::AllAt(button.Center(), LayerMask::All(), button.Width() / 2)) {
            const Object& part = collider->Owner();
            const bool isFigure = part.GetInParents<BirdieController>() || part.GetInParents<PuzzleNpcController>();
            const bool isBlock = part.GetInParents<NoteObject>() && !part.GetInParents<FloatingBirdBehaviour>();
            if (isFigure || isBlock || part.GetInParents<SnapController>()) names.push_back(part.Name());
        }
        return names;
    }

    // The wait gives the game time to notice the device before a key is sent.
    void PlugIn() {
        VirtualMidi::Plug("Keys");
        player.Wait(1.1f);
    }
    // 0x90 is a MIDI note-on for the first channel. A note-on with velocity 0 counts as a release,
    // so both directions share one status byte. The frame afterwards lets the game handle the
    // message before the caller looks at the result.
    void SendMidi(uint8_t key, bool isDown = true) {
        VirtualMidi::Send("Keys", {0x90, key, uint8_t(isDown ? 100 : 0)});
        player.Frames();
    }
    // Taps three levels in turn: the button, the category, the card. Each tap is followed by half
    // a second, so that the next level is ready to be touched.
    void ChooseInstrument(std::string_view category, std::string_view card) {
        for (const std::string_view name : {std::string_view("Instrument Button"), category, card}) {
            ASSERT_TRUE(player.Tap(name)) << name;
            player.Wait(0.5f);
        }
    }
};

TEST_F(KeyboardTest, EveryKeyAndPadSoundsItsOwnNoteInTheFrameOfTheTouch) {
    OpenPiano(ScaleType::Chromatic);
    const auto strike = [&](Note note) {
        EXPECT_THAT(Sounded([&] { player.Press(PixelOf(note)); }), ElementsAre(note));
        player.Lift();
    };
    PianoKeyboardManager& piano = *ConcertPianoKeyboardManager::Instance();
    for (const VirtualInstrumentKey& key : piano.Keys()) {
        // The piano also shows keys for which the instrument has no note; those cannot be struck.
        if (!InstrumentManager::Instance()->IsSupportedNote(piano.InstrumentName(), key.note)) continue;
        // Brings the key away from the left edge before it is touched: a key placed at 20 asks for
        // a scroll to 15.
        piano.Scroller().FocusOnWhiteKey(key.place.min.x - 5);
        strike(key.note);
    }
    for (const auto& [kit, pads] :
         {std::pair{"Drum_Pop", 7u}, {"Drum_Djembe", 2u}, {"Drum_Timpani", 2u}, {"Drum_Machine_1", 3u}}) {
        // The kit changes the set of pads, so the showing keyboard is asked for its keys again
        // after the switch.
        PerformanceManager::Instance()->ChangeVirtualPianoInstrument(kit);
        ASSERT_EQ(ShowingKeyboard()->Keys().size(), pads);
        for (const VirtualInstrumentKey& pad : ShowingKeyboard()->Keys()) strike(pad.note);
    }
}

TEST_F(KeyboardTest, OnlyTheScaleSoundsAndAFingerMaySlideOverIt) {
    OpenPiano(ScaleType::Major, Note::F1_Sharp);
    ConcertPianoKeyboardManager::Instance()->Scroller().FocusOnWhiteKey(21);
    EXPECT_EQ(Key(Note::F4_Sharp).look->label->GetText(), "F#4");
    // F sharp major holds E sharp, which is the F key, but not E. So F4 carries the sign and E4
    // does not.
    EXPECT_TRUE(Key(Note::F4).look->sign->IsOn() && !Key(Note::E4).look->sign->IsOn());
    EXPECT_THAT(Sounded([&] { player.TapAt(PixelOf(Note::E4)); }), IsEmpty());
    // A key outside the scale stays silent but is still reported, marked False.
    EXPECT_THAT(analytics.events.back(), testing::EndsWith("E4 False"));

    // From the bar onto the keys, along them, and up to the stage.
    const Vector2 start = PixelOf(Note::F4), up{0, Screen::Height() * 0.22f};
    const auto slide = [&] {
        player.Press(player.PixelOf("Key Colors Caption"));
        player.Move(start);
        player.Move(PixelOf(Note::F5), 0, 30);
    };
    // Between F4 and F5 the finger crosses the white keys F, G, A, B, C, D, E, F. In F sharp major
    // only F (as E sharp) and B belong to the scale, which leaves F4, B4 and F5.
    EXPECT_THAT(Sounded(slide), ElementsAre(Note::F4, Note::B4, Note::F5));
    EXPECT_THAT(Held(), ElementsAre(Note::F5));
    // A second finger on a key that is already held must not strike it again.
    EXPECT_THAT(Sounded([&] { player.Press(PixelOf(Note::F5), 1), player.Lift(1); }), IsEmpty());
    // Twice 22% of the screen height takes the finger off the keys, and the note it held has to
    // end without a lift.
    player.Move(start + up * 2);
    EXPECT_THAT(Held(), IsEmpty());
    player.Lift();
    // Where the touch begins decides: one that starts on the stage and slides down plays nothing,
    // unlike the one from the bar above.
    EXPECT_THAT(Sounded([&] { player.Swipe(start + up * 2, start); }), IsEmpty());
}

TEST_F(KeyboardTest, NoNoteHangs) {
    OpenPiano();
    PerformanceManager::Instance()->ChangeVirtualPianoInstrument("Keytar_Pad");  // it would sound on
    const auto liftAll = [&] {
        for (int finger = 1; finger <= 10; ++finger) player.Lift(finger);
    };
    // Each entry is one way in which ten held notes can lose their fingers. Some of them leave the
    // simulated fingers on the screen, which the end of the loop clears up.
    const std::pair<const char*, std::function<void()>> endings[] = {
        {"lifted", liftAll},
        {"closed", [&] { player.Tap("Close Keyboard Button"); }},
        {"in the background", [&] { player.Pause(), player.Resume(); }},
        {"taken by a pop-up", [] { GUIController::Instance()->FindInputController()->RemoveAllTouches(); }},
        {"another instrument", [&] { PerformanceManager::Instance()->ChangeVirtualPianoInstrument("Synth_Lead_1"), liftAll(); }},
    };
    for (const auto& [name, end] : endings) {
        SCOPED_TRACE(name);
        if (!ShowingKeyboard()) OpenKeyboard(player);
        for (int finger = 1; finger <= 10; ++finger) {
            // With the first key at 21, the fingers take entries 22 to 31. All ten must sound in C
            // major, so this relies on Keys() listing the white keys first and in order.
            player.Press(PixelOf(ActiveKeyboard()->Keys().at(std::lround(FirstKey()) + finger).note), finger);
        }
        EXPECT_EQ(Held().size(), 10u);
        end();
        // Leaves time for the release to fade. The tenth of a second recorded after it must be
        // practically silent, which works as a test because the band is stopped.
        player.Wait(0.4f);
        SoundRecorder recorder;
        player.Wait(0.1f);
        EXPECT_LT(recorder.Take().Peak(), 1e-4);
        EXPECT_FALSE(std::ranges::any_of(ActiveKeyboard()->Keys(), &VirtualInstrumentKey::isLit));
        // Fingers left down would carry over into the next round and spoil its count of ten.
        if (!Input::Touches().empty()) liftAll();
    }
}

TEST_F(KeyboardTest, AMidiKeyboardMayComeAndGoAtAnyTimeAndPlaysPadsFromMiddleC) {
    OpenPiano();
    ASSERT_TRUE(player.Tap("Close Keyboard Button"));
    // The second round shows that the device is recognised again after it was unplugged.
    for (int round = 0; round < 2; ++round) {
        PlugIn();
        SoundRecorder recorder;
        const double time = Audio::Time();
        // No release is sent for key 69, so unplugging has to end the note; the empty list of held
        // notes below checks that.
        for (const uint8_t key : {69, 23, 109}) SendMidi(key);  // the last two lie outside all notes
        player.Wait(0.2f);
        const Recording heard = recorder.Take().Between(time, time + 0.2);
        // The sound has to begin one game frame after the key was sent, give or take 48 audio
        // frames.
        EXPECT_NEAR(heard.Onsets().at(0), Recording::FrameAt(time + Time::FrameSeconds), 48);
        EXPECT_THAT(heard.Keys(60, 75), ElementsAre(69));
        VirtualMidi::Unplug("Keys");
        player.Wait(1.6f);
        EXPECT_THAT(Held(), IsEmpty());
    }

    PlugIn();
    PerformanceManager::Instance()->ChangeVirtualPianoInstrument("Drum_Pop");
    const auto play = [&] {
        for (const uint8_t key : {59, 60, 61, 65}) SendMidi(key);
    };
    // Pads lie on the white keys from 60 upwards: 60 gives C1 and 65 gives F1. Key 59 lies below
    // the first pad and 61 is a black key between two, so both stay silent.
    EXPECT_THAT(Sounded(play), ElementsAre(Note::C1, Note::F1));
    EXPECT_THAT(analytics.events.back(), StartsWith("ConcertMidiKeyboardPressKey"));
}

TEST_F(KeyboardTest, APadThatIsLetGoRingsOut) {
    OpenPiano();
    PlugIn();
    for (const auto& [kit, pad, key] : {std::tuple{"Drum_Pop", Note::B1, 71}, {"Drum_Timpani", Note::C1, 60}}) {
        PerformanceManager::Instance()->ChangeVirtualPianoInstrument(kit);
        const std::function<void()> strikes[] = {[&] { player.TapAt(PixelOf(pad)); },
                                                 [&] { SendMidi(uint8_t(key)), SendMidi(uint8_t(key), false); }};
        for (const auto& strike : strikes) {
            // Lets the previous stroke die away, so that its tail is not taken for the ring of
            // this one.
            player.Wait(3);
            SoundRecorder recorder;
            const double start = Audio::Time();
            strike();
            player.Wait(1);
            const Recording heard = recorder.Take();
            // Half a second after the stroke the pad must still reach a twentieth of its peak,
            // although finger or key was let go at once.
            EXPECT_GT(heard.Between(start + 0.5, start + 0.6).Peak(), heard.Peak() / 20) << kit;
        }
    }
    // A roll on one kettledrum is no louder than its strokes.
    SoundRecorder recorder;
    // The timpani, last in the loop above, are still chosen here.
    player.TapAt(PixelOf(Note::C1));
    player.Wait(0.1f);
    const float stroke = recorder.Take().Peak();
    for (int tap = 0; tap < 12; ++tap) player.TapAt(PixelOf(Note::C1)), player.Wait(0.1f);
    // The strokes come a tenth of a second apart, so each falls into the ring of the one before.
    // If one stroke peaks at 0.4, the whole roll has to stay below 0.6.
    EXPECT_LT(recorder.Take().Peak(), 1.5f * stroke);
}

TEST_F(KeyboardTest, ThePianoScrollsAsFarAsItsInstrumentHasNotes) {
    OpenPiano();
    const float start = FirstKey();
    player.Tap("Lower Button"), player.Tap("Lower Button");
    player.Wait(0.5f);
    // Each tap on the button moves the view down by two white keys.
    EXPECT_EQ(FirstKey(), start - 4);

    // Beside the frame, the keys go with the finger, and a little further when it is thrown.
    const Vector2 strip = player.PixelOf("All Keys") - Vector2{Screen::Height() * 0.2f, 0},
                  twoKeys{Screen::Width() * 2.f / 11, 0};
    player.Press(strip);
    player.Move(strip + twoKeys, 0, 10);
    // Eleven white keys span the screen, so on a width of 1100 pixels the finger moves 200 to the
    // right. That uncovers two lower keys, on top of the four from the button.
    EXPECT_NEAR(FirstKey(), start - 6, 0.01);
    player.Lift();
    player.Wait(1);
    EXPECT_NEAR(FirstKey(), start - 7, 0.3);

    PerformanceManager::Instance()->ChangeVirtualPianoInstrument("Guitar_Acoustic");
    for (const float side : {-1.f, 1.f}) {
        const Vector2 frame = player.PixelOf("All Keys/Range/Frame");
        EXPECT_THAT(Sounded([&] { player.Swipe(frame, {Screen::Width() * (0.5f + side * 0.45f), 20}); }), IsEmpty());
        const Notes edge = Sounded([&] { player.TapAt({Screen::Width() * (0.5f + side * 0.48f), 20}); });
        ASSERT_EQ(edge.size(), 1u);
        // Neighbouring white keys are at most two semitones apart. If the note two semitones
        // beyond the edge key is unsupported, the scroll has reached the end of the instrument's
        // range.
        EXPECT_FALSE(InstrumentManager::Instance()->IsSupportedNote("Guitar_Acoustic", edge[0] + static_cast<int>(side * 2)));
    }
}

TEST_F(KeyboardTest, TheBarChoosesInstrumentAndVolumeAndRemembersItsSwitches) {
    OpenPiano();
    // A copy of the colour, not a reference, so it can still be compared after the restart below.
    const Color plain = Key(Note::C4).look->fill->color;
    EXPECT_EQ(player.Find<Text>("Key Colors Caption").GetText(), "Colored");
    player.TapAt(PixelOf(Note::C4));
    player.Wait(0.2f);
    EXPECT_TRUE(Object::Find("Stage Note"));
    player.Tap("Key Colors Button"), player.Tap("Effects Button");
    EXPECT_NE(Key(Note::C4).look->fill->color, plain);

    // The button starts the band in the first round and stops it in the second. Choosing an
    // instrument must leave either state as it is.
    for (const bool isPlaying : {true, false}) {
        ASSERT_TRUE(player.Tap("Small Play Button"));
        ChooseInstrument("Drums Card", "Instrument Card_Timpani");
        EXPECT_EQ(ShowingKeyboard()->InstrumentName(), "Drum_Timpani");
        EXPECT_EQ(PerformanceManager::Instance()->IsCurrentlyPlaying(), isPlaying);
    }
    player.TapAt(PixelOf(Note::C1));
    const float loud = SoundLog::All().back().volume;
    ASSERT_TRUE(player.Tap("Mixer Button"));
    player.Wait(0.3f);
    player.Drag("Volume Slider", 0.5f);
    player.TapAt(PixelOf(Note::C1));
    // Half the slider gives half the volume: a stroke of 0.8 has to come out between 0.37 and
    // 0.43.
    EXPECT_NEAR(SoundLog::All().back().volume, loud / 2, 0.03);

    // Both switches were flipped before. After the restart the keys must still have the changed
    // colour, and a tap must still leave no note on the stage.
    player.RestartGame();
    OpenPiano();
    EXPECT_NE(Key(Note::C4).look->fill->color, plain);
    player.TapAt(PixelOf(Note::C4));
    EXPECT_FALSE(Object::Find("Stage Note"));
}

// ---- In a puzzle

TEST_F(KeyboardTest, AKeyPointsToItsBlocksAndEndsADictationThatLightsKeys) {
    pupil.StartPuzzle(ELevelType::Melody);
    OpenKeyboard(player);
    DictationCreatureController& creature = *Pupil::Puzzle().DictationAnimalController();
    EXPECT_TRUE(creature.Owner().DeepChild("Hair")->Get<SpriteRenderer>()->IsOn());
    player.TapAt(pupil.Reach(*creature.Owner().Child("Hand Target")));
    ASSERT_TRUE(player.WaitUntil([] { return ActiveKeyboard()->IsActiveKeyColorFade(); }, 3));

    NoteObject& block = *Pupil::LooseBlocks().at(0);
    PuzzlePianoKeyboardManager::Instance()->Scroller().FocusOnWhiteKey(Key(block.GetNote()).place.min.x - 3);
    // The key stays pressed, because the stream to the block shows only while it is held.
    const Notes byKey = Sounded([&] { player.Press(PixelOf(block.GetNote())); });
    EXPECT_FALSE(creature.IsPlayingDictation());
    // Counts the lit streams whose last point lies within 0.1 of the block, so a stream that ends
    // elsewhere does not count.
    const auto streamsToBlock = [&] {
        return std::ranges::count_if(Object::FindAll<LineRenderer>(), [&](const LineRenderer* line) {
            return line->Owner().Name() == "Stream" && line->IsOn() &&
                   Distance(line->points.back().XY(), block.Owner().Position().XY()) < 0.1f;
        });
    };
    EXPECT_EQ(streamsToBlock(), 1);
    player.Picture("piano_stream");
    player.Lift();
    EXPECT_EQ(streamsToBlock(), 0);
    // Touching the block itself has to give the same note as its key did.
    EXPECT_THAT(byKey, ElementsAre(static_cast<Note>(pupil.Touch(block).notes.at(0))));
}

TEST_F(KeyboardTest, InAPuzzleMidiKeysWaitForTheBirdAndAPauseLetsThemGo) {
    pupil.StartPuzzle(ELevelType::Stairs);
    PlugIn();
    // MIDI key 60 stands for C4, so a block with E4, four semitones higher, is played by key 64.
    const auto key = static_cast<uint8_t>(Pupil::LooseBlocks().at(0)->GetNote() - Note::C4 + 60);
    SendMidi(key);
    EXPECT_EQ(Held().size(), 1u);
    // The key was never released, so the pause itself has to silence it. Keys sent during the
    // pause must not sound either.
    ASSERT_TRUE(player.Tap("Pause Button"));
    player.Wait(0.5f);
    SoundRecorder recorder;
    player.Wait(0.1f);
    EXPECT_LT(recorder.Take().Peak(), 1e-4);
    EXPECT_THAT(Sounded([&] { SendMidi(key); }), IsEmpty());
    ASSERT_TRUE(player.Tap("Pause Button"));
    player.Wait(0.5f);

    pupil.PlaceAnswer();
    pupil.SendBird();
    SendMidi(key);
    // Once the bird is on its way, a MIDI key must not even register as a touch.
    EXPECT_FALSE(ActiveKeyboard()->IsActiveTouches());
}

TEST_F(KeyboardTest, ComingBackFromTheBackgroundClosesItAndGivesThePuzzleItsViewBack) {
    pupil.StartPuzzle(ELevelType::RiverBasic);
    // Taken before the river zoom and the keyboard change the view, since this is the state that
    // has to come back.
    const float size = Camera::Main()->Size(), middle = Camera::Main()->View().Center().x;
    ASSERT_TRUE(player.Tap("River Zoom Button"));
    player.Wait(1);
    OpenKeyboard(player);
    EXPECT_GT(Camera::Main()->Size(), size);
    player.Press(PixelOf(Note::C1));
    player.Pause(), player.Resume();
    player.Wait(0.6f);
    player.Lift();
    ASSERT_TRUE(player.Tap("Pause Button"));
    player.Wait(0.6f);
    EXPECT_FLOAT_EQ(Camera::Main()->Size(), size);
    EXPECT_NEAR(Camera::Main()->View().Center().x, middle, 0.01);
    EXPECT_TRUE(player.CanTouch("Keyboard Button") && player.CanTouch("River Zoom Button"));
    pupil.SolvePuzzle();
}

TEST_F(KeyboardTest, AboveTheKeyboardTheViewIsDraggedAlongALongPuzzle) {
    player.SetScreen(720, 540);
    pupil.StartLevel({.pack = 9, .level = 1, .firstPuzzle = 2});
    OpenKeyboard(player);
    // A precondition: the creature must lie beyond the right edge of this narrow screen, otherwise
    // the answer could be placed without moving the view.
    ASSERT_LT(Camera::Main()->View().max.x, Pupil::Puzzle().Creature()->Owner().Position().x);
    pupil.PlaceAnswer();
    EXPECT_TRUE(ShowingKeyboard());
    pupil.SendBird();
    EXPECT_TRUE(pupil.WaitForVerdict());
}

struct ShippedPuzzle {
    ELevelType kind;
    bool isOnPillars;
    EWorldType world;
};

// Melody is listed twice, on the ground and on pillars; the other kinds stand on the ground.
const ShippedPuzzle ShippedPuzzles[] = {
    {ELevelType::Stairs, false, EWorldType::Natural},   {ELevelType::RiverMelody, false, EWorldType::Pop},
    {ELevelType::Melody, false, EWorldType::Rock},      {ELevelType::Melody, true, EWorldType::Electronic},
    {ELevelType::Interval, false, EWorldType::Natural}, {ELevelType::Chord, false, EWorldType::Classic},
};

// The parameter pairs a puzzle with a screen shape, given as width and height.
class OpenKeyboardTest : public KeyboardTest,
                         public testing::WithParamInterface<std::tuple<ShippedPuzzle, std::pair<int, int>>> {};

TEST_P(OpenKeyboardTest, ThePuzzleCanStillBeSolved) {
    const auto [puzzle, shape] = GetParam();
    const auto [kind, isOnPillars, world] = puzzle;
    player.SetScreen(shape.first, shape.second);
    pupil.StartPuzzle(kind, isOnPillars, world);
    EXPECT_THAT(UnderKeyboardButton(), IsEmpty());
    const float size = Camera::Main()->Size();
    OpenKeyboard(player);
    // River puzzles must show the drum pads and the others must not, so the two conditions have to
    // agree.
    EXPECT_EQ(ShowingKeyboard() == PuzzleDrumKeyboardManager::Instance(), IsRiver(kind));
    player.Wait(1);
    // The suffix keeps the pictures of the two Melody puzzles apart.
    ExpectSoundScreen(player, Join("keyboard_", Enum::Name(kind), isOnPillars ? "_pillars" : ""),
                      {"Zoom", "Puzzle Info", "Piano Keys"});  // they reach beyond the edges
    pupil.PlaceAnswer();
    EXPECT_TRUE(ShowingKeyboard());
    // On this width the keyboard is closed by hand and the camera must return to its old size. On
    // the other shapes it stays open, so that sending the bird has to close it.
    if (shape.first == 960) {
        ASSERT_TRUE(player.Tap("Close Keyboard Button"));
        player.Wait(0.8f);
        EXPECT_FLOAT_EQ(Camera::Main()->Size(), size);
    }
    pupil.SendBird();
    EXPECT_TRUE(pupil.WaitForVerdict());
    EXPECT_FALSE(ShowingKeyboard());

    // Opened once more after the verdict, to check that leaving the puzzle closes it too.
    OpenKeyboard(player);
    ASSERT_TRUE(player.Tap("Continue Button"));
    pupil.LeavePuzzle();
    EXPECT_FALSE(ShowingKeyboard());
}

// Runs each puzzle on each screen shape: with three shapes, the six puzzles would make 18 tests.
INSTANTIATE_TEST_SUITE_P(Kinds, OpenKeyboardTest,
                         testing::Combine(testing::ValuesIn(ShippedPuzzles), testing::ValuesIn(ScreenShapes)));
}  // namespace
