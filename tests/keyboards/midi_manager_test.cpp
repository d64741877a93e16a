/*
 * Takes the MIDI manager through a scene change and a virtual keyboard, and reads its debug lines
 * back as a player would see them.
 */
#include "game/keyboards/midi_manager.h"

#include "engine/input/midi.h"
#include "engine/interface/text.h"
#include "game/core/scenes/scene_launcher.h"
#include "tests/driver/game_test.h"

namespace {

class MidiManagerTest : public CoreTest {
protected:
    // The scene type is set between the two events, so that handlers of the second already find
    // the new scene.
    void Enter(ESceneType scene) {
        player.Frames();
        SceneLauncher::OnStartLoading().Raise(scene);
        SceneLauncher::Instance()->currentSceneType = scene;
        SceneLauncher::OnFinishLoading().Raise();
        player.Frames();
    }
    // A release goes out as Note On with velocity 0, which MIDI defines as Note Off.
    void Send(uint8_t key, bool isDown) {
        VirtualMidi::Send("Keyboard", {0x90, key, uint8_t(isDown ? 100 : 0)});
        player.Frames();
    }
};

TEST_F(MidiManagerTest, TheDevelopersOverlayShowsKeyboardsAndTheirLastNotes) {
    const auto line = [&](const char* name) { return player.Find<Text>(name).GetText(); };
    MidiManager::Instance()->enableMidiDebugOutput = true;
    Enter(ESceneType::Concert);
    EXPECT_EQ(line("MIDI Error"), "MIDI not initialized");

    VirtualMidi::Plug("Keyboard");
    player.Wait(1.1f);
    for (uint8_t key = 60; key < 65; ++key) Send(key, true);
    EXPECT_EQ(line("MIDI Status"), "connected");
    EXPECT_EQ(line("MIDI Event A"), "Note On: 64");
    EXPECT_EQ(line("MIDI Event B"), "");
}

}  // namespace
