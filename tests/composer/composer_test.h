/*
 * Gives the composer's tests a common start. A song is built from short lists of notes, stored
 * from the hub and then opened by entering the composer, with the two hints already switched off.
 * The song on the desk, the stored songs and the notes of the open editor are read straight from
 * the game, so they can be compared with what the hands did.
 */
#pragma once

#include "engine/sound/sound_log.h"
#include "game/core/save/save_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/game_test.h"

// GoogleTest finds this by the note's type, so a failed comparison shows {0, 10, 4} and not bytes.
inline void PrintTo(const GridNote& note, std::ostream* out) {
    *out << "{" << note.gridX << ", " << note.gridY << ", " << note.length << "}";
}

class ComposerTest : public GameTest {
protected:
    static constexpr const char *Piano = "Piano_Upright", *Bass = "Bass_Pop", *Drums = "Drum_Pop";
    using Notes = std::vector<GridNote>;

    ComposerHands hands{player};

    static SequencerManager& Model() { return *SequencerManager::Instance(); }
    static UserSongManager& Library() { return *UserSongManager::Instance(); }
    static const Notes& Shown() { return ComposerHands::Editor().Track().Notes(); }

    static SequencerSong SongOf(int bars, const std::vector<std::pair<std::string, Notes>>& tracks) {
        SequencerSong song{{.songLengthBars = bars, .tempo = 120, .scale = NoteScale::MaxCount}, {}};
        for (const auto& [instrument, notes] : tracks) {
            // Raised before use, so the tracks are numbered from 1 while the rows of the list
            // count from 0.
            song.songTracksData.emplace_back(instrument, ++song.songMainData.activeTracks, 0.75f).SetNotes(notes);
        }
        return song;
    }

    // As one who has seen the hints.
    void GoToHub() {
        player.GoToHub();
        SaveManager::Instance()->SetTutorialSequencerInfo(false);
        SaveManager::Instance()->SetTutorialSequencerTrack(false);
    }

    void LeaveWithoutSaving() {
        hands.Tap("Exit Button");
        hands.Tap("Exit Question/Pop-up/Window/Buttons/No Button");
        player.WaitForScreen();
    }

    void Open(const SequencerSong& song) {
        GoToHub();
        hands.Store(song);
        hands.Enter();
    }
};
