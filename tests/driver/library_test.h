/*
 * Works the library screen by taps, pulls and typed letters, and reads back what its rows show.
 * OpenLibrary leads to the screen on which the tab, row and search helpers then act. TapOn and
 * LikesShown go through ButtonOf, and that through SongRow, which pulls the list until the song
 * has a row. Songs of the player's own skip the screen: they are put straight into the manager and
 * saved.
 */
#pragma once

#include "engine/interface/text.h"
#include "game/library/screen/library_screen.h"
#include "game/library/screen/my_song_item.h"
#include "game/library/songs/user_song_manager.h"
#include "game/ui/widgets/reusing_list.h"
#include "tests/driver/map_test.h"
#include "tests/driver/published_songs.h"

// The library, with fingers.
class LibraryWays : public MapTest {
protected:
    static UserSongManager& Own() { return *UserSongManager::Instance(); }
    static ServerPublishedSongsManager& Published() { return *ServerPublishedSongsManager::Instance(); }
    ReusingList& Rows() { return player.Find<ReusingList>("Library List"); }

    // A bar of four rising notes.
    static SequencerSong Tune(int firstRow = 14) {
        SequencerSong song{{.songLengthBars = 1, .activeTracks = 1, .tempo = 160, .scale = NoteScale::MaxCount},
                           {{"Piano_Upright", 1, 0.8f}}};
        // The notes start at 0, 4, 8 and 12, on rows 14, 15, 16 and 17 unless another first row is
        // given.
        for (int beat = 0; beat < 4; ++beat) song.songTracksData[0].AddNote({beat * 4, firstRow + beat, 4});
        return song;
    }
    static std::string AddOwnSong(const std::string& name, const SequencerSong& song = Tune()) {
        const std::string id = Own().AddMySongToList(name, song).uniqueId;
        Own().SaveMySongs();
        return id;
    }

    // ASSERT_TRUE needs a void function and leaves only this one: where the screen stays shut, the
    // failure is recorded, no tab is tapped, and the test goes on.
    void OpenLibrary(std::string_view tab = {}) {
        player.Wait(0.3f);
        Tap("Library Building");
        ASSERT_TRUE(LibraryScreen::Instance()->IsOpen());
        if (!tab.empty()) OpenTab(tab);
    }
    void OpenTab(std::string_view tab) { Tap(Join(tab, " Tab/Loose"), 0.2f); }

    // Pulls the list on until that song's row is there.
    Object& SongRow(std::string_view songId) {
        // Looks before it pulls, so a row that is already made costs no scrolling. The finger goes
        // up each time, which leads towards the list's end: start from a place at or above the
        // song's row.
        for (int pulls = 0; pulls < 40; ++pulls) {
            for (MySongItem* row : Object::FindAll<MySongItem>()) {
                if (row->MySongId() == songId) return row->Owner();
            }
            player.Scroll("Library List", {0, 150});
        }
        throw std::runtime_error(Join("no row for song ", songId));
    }
    Object& ButtonOf(std::string_view songId, std::string_view button) {
        return *SongRow(songId).Child(Join("Buttons/", button, " Button"));
    }
    void TapOn(std::string_view songId, std::string_view button) { Tap(ButtonOf(songId, button)); }
    std::string LikesShown(std::string_view songId) {
        return ButtonOf(songId, "Like").Child("Top/Label")->Get<Text>()->GetText();
    }
    void Confirm() { Tap("Confirmation Canvas/Pop-up/Window/Buttons/Yes Button", 0.7f); }

    // Of the rows that are made, from the top.
    std::vector<std::string> NamesShown() {
        std::vector<std::string> names;
        // Indexes run from the top, which gives the names their order. Indexes without a row, and
        // rows of another kind, are passed over.
        for (int index = 0; index < 2100; ++index) {
            const Object* row = Rows().RowAt(index);
            if (row && row->Get<LibraryRow>()) names.push_back(row->Get<LibraryRow>()->textName->GetText());
        }
        return names;
    }
    void Search(std::string_view kind, std::string_view text) {
        Tap("Search Button");
        Tap(Join("By ", kind, " Button"));
        // No field is tapped here, so the letters go to the one that has the keyboard after the
        // two taps.
        player.TypeText(text);
        player.PressKey(EKey::Return);
        player.Frames(2);
    }
    ESceneType Open(std::string_view songId, std::string_view mode) {
        TapOn(songId, "Select");
        Tap(Join("Choices/", mode, " Button"), 0);
        return WaitForNextScreen();
    }
};
