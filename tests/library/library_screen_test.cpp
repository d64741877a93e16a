#include <gmock/gmock.h>

#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "tests/driver/library_test.h"
#include "tests/driver/screen_check.h"

using testing::Contains, testing::ElementsAre, testing::IsEmpty;

class LibraryTest : public LibraryWays {
protected:
    static std::string PublishedId(int place) { return Published().PublishedSongs()[place].uniqueId; }
};

TEST_F(LibraryTest, EveryListIsSoundAtEveryShape) {
    for (const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.StopEngine();
        player.GoToHub();
        OpenLibrary();
        if (Own().UserSongs().empty()) {
            ExpectSoundScreen(player, "library_empty");
            for (const char* name : {"c", "A very long name for such a little song", "b"}) AddOwnSong(name);
        }
        EXPECT_THAT(NamesShown(), ElementsAre(testing::StartsWith("A very"), "b", "c"));
        ExpectSoundScreen(player, "library_own");

        Save().PurchaseMyNewSong(PublishedId(0));
        OpenTab("Published");
        Tap(*SongRow(PublishedId(1)).Child("Names"));
        EXPECT_TRUE(player.Find("Author Panel/Content").IsActive());
        TapOn(PublishedId(1), "Preview");
        ExpectSoundScreen(player, "library_published");
        Tap("Search Button");
        ExpectSoundScreen(player, "library_search");
        player.TapAt({5, 5});
        player.Wait(0.5f);
        OpenTab("Templates");
        ExpectSoundScreen(player, "library_templates");
        Tap("Songs Page/Back Button");
        EXPECT_FALSE(LibraryScreen::Instance()->IsOpen());
    }
    EXPECT_THAT(analytics.events, Contains(testing::HasSubstr("OpenMainLibrary")));
}
