#pragma once

#include "game/composer/editor/note_grid.h"
#include "game/composer/editor/sequencer_screen_track_editor.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/composer/sequencer_track.h"
#include "game/composer/tracks/sequencer_track_panel.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "tests/driver/player.h"

// Works the composer with fingers. Rows of the list count from 0.
struct ComposerHands {
    Player& player;
    bool takesLesson = false;  // which the game as shipped doesn't offer

    static SequencerScreenMain& List() { return *SequencerScreenMain::Instance(); }
    static SequencerScreenTrackEditor& Editor() { return *SequencerScreenTrackEditor::Instance(); }
    static const GridView& View() { return Editor().grid->View(); }

    void Store(const SequencerSong& song, const std::string& name = "Tune");  // as the one that the composer opens
    void Enter();                                                             // from the hub's desk
    void Tap(std::string_view name, float seconds = 0.5f);                    // throws where it can't
    void TapInRow(int row, std::string_view path, float seconds = 0.6f);
    void EditTrack(int row);
    void BackToList();

    static Vector2 PixelOf(float step, float row);  // of a place on the grid
    void TapCell(int step, int row) { player.TapAt(PixelOf(float(step) + 0.5f, float(row) + 0.5f)); }
    void Hold(Vector2 from, Vector2 to);  // presses in the middle of one cell, and moves to another
    void Drag(Vector2 from, Vector2 to);
};
