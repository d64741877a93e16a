/*
 * Works the composer by taps and drags. Each change between the hub, the track list and the editor
 * waits until the target is open, then pauses before the next tap. What can't be tapped or doesn't
 * open in time throws.
 */
#include "tests/driver/composer_hands.h"

#include "engine/drawing/camera.h"
#include "game/composer/editor/sequencer_editor_tutorial.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_fader.h"
#include "game/types/composer_types.h"

namespace {
void Require(bool holds, std::string_view what) {
    if (!holds) throw std::runtime_error(Join("the composer: ", what));
}
}  // namespace

void ComposerHands::Store(const SequencerSong& song, const std::string& name) {
    SaveManager& save = *SaveManager::Instance();
    save.SetNewSequencerSong(""), save.SetUnnamedSequencerSong("");
    // The song is stored first, because the next call refers to it by name alone.
    UserSongManager::Instance()->UpdateMySong(name, song);
    save.SetMySequencerSong(name);
}

void ComposerHands::Enter() {
    player.Tap("Composer Building");
    Require(player.WaitUntil([] { return SequencerScreenMain::Instance() && List().IsOpen(); }, 5), "doesn't open");
    player.WaitForScreen();
    player.Wait(0.6f);
}

void ComposerHands::Tap(std::string_view name, float seconds) {
    Require(player.Tap(name), Join(name, " can't be tapped"));
    player.Wait(seconds);
}

void ComposerHands::TapInRow(int row, std::string_view path, float seconds) {
    // The row counts active tracks only, and at() throws where there are fewer. The path has to
    // exist below that row.
    Require(player.Tap(*List().ActiveTracks().at(row)->Owner().Child(path)), Join(path, " can't be tapped"));
    player.Wait(seconds);
}

void ComposerHands::EditTrack(int row) {
    // Set before the tap, since that tap opens the editor.
    SequencerEditorTutorial::Instance()->isOffered = takesLesson;
    TapInRow(row, "Card", 0);
    Require(player.WaitUntil([] { return Editor().IsOpen(); }, 3), "the editor doesn't open");
    player.Wait(0.6f);
}

void ComposerHands::BackToList() {
    Tap("Tracks Button", 0);
    Require(player.WaitUntil([] { return List().IsOpen(); }, 3), "the list doesn't come back");
    player.Wait(0.6f);
}

// Whole numbers are the edges of cells, so callers add a half for the middle: cell 3, 2 is pressed
// at 3.5, 2.5.
Vector2 ComposerHands::PixelOf(float step, float row) {
    return Camera::Main()->WorldToScreen(Editor().grid->WorldPointOf({step, row}));
}

// The finger stays down afterwards, so a test can look at the state in mid-drag. The caller has to
// lift it, as Drag does.
void ComposerHands::Hold(Vector2 from, Vector2 to) {
    player.Press(PixelOf(from.x + 0.5f, from.y + 0.5f));
    player.Move(PixelOf(to.x + 0.5f, to.y + 0.5f), 0, 4);
}

void ComposerHands::Drag(Vector2 from, Vector2 to) {
    Hold(from, to);
    player.Lift();
}
