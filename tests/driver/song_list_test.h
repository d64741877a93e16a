#pragma once

#include "game/core/scenes/scene_launcher.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_row.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "tests/driver/concert_ways.h"
#include "tests/driver/game_test.h"

// The way from the hub into a song, with fingers.
class SongListTest : public GameTest {
protected:
    static SongSelectionPopUp& List() { return *SongSelectionPopUp::Instance(); }

    // The one in front.
    void OpenIsland(std::string_view island = "Universal Island") {
        ASSERT_TRUE(player.Tap(island));
        player.Wait(0.6f);
    }

    // Pulls the list on, and then back, until that row is there.
    Object& Row(int songId, ESongMode mode = ESongMode::Default) {
        for (int pulls = 0; pulls < 45; ++pulls) {
            for (SongRow* row : Object::FindAll<SongRow>()) {
                if (row->Item()->SongId() == songId && row->Item()->SongMode() == mode) return row->Owner();
            }
            player.Scroll("Song List", {0, pulls < 20 ? 150.f : -150.f});
        }
        throw std::runtime_error(Join("no row for pack ", songId));
    }

    void Select(int songId, ESongMode mode = ESongMode::Default) {
        ASSERT_TRUE(player.Tap(*Row(songId, mode).Child("Select Button")));
        player.Wait(0.8f);
    }

    // A choice first closes its pop-up. A pack's intro is tapped through.
    ESceneType WaitForNextScreen() {
        const ESceneType from = SceneLauncher::CurrentSceneType();
        EXPECT_TRUE(player.WaitUntil([from] { return SceneLauncher::CurrentSceneType() != from; }, 5));
        player.WaitForScreen();
        return PassPackIntro(player);
    }
};
