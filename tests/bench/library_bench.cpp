#include "engine/drawing/batch.h"
#include "engine/drawing/drawing.h"
#include "game/library/screen/library_screen.h"
#include "game/ui/widgets/reusing_list.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"
#include "tests/driver/published_songs.h"

namespace {
ServerPublishedSongsManager& Published() { return *ServerPublishedSongsManager::Instance(); }

void OpenPublishedSongs(Player& player) {
    player.GoToHub();
    LibraryScreen::Instance()->OpenSongsLibrary();
    LibraryScreen::Instance()->ShowPublishedSongs();
    player.Wait(1);
}

// The backend's answer: the shipped songs again and again, most of them with few likes.
std::string AnswerOf(int count) {
    const std::vector shipped(Published().PublishedSongs().begin(), Published().PublishedSongs().end());
    StoreChanges all;
    for (int index = 0; index < count; ++index) {
        const UserSongData& song = *Published().GetPublishedSongData(shipped[index % shipped.size()].uniqueId);
        const std::string name = Join(song.songName, " ", 1000 + index * 7 % count);
        all[name] = StoreValue(PublishedRecord(Join("song-number-", 10'000'000 + index), name, song, 100 + index * 13 % 50));
    }
    return StoreValue(all).AsJson();
}
}  // namespace

// Frames up to their finished triangles, while the list runs through its middle and a new row comes in every fifth.
BENCH(library2000, 1.2) {
    constexpr int Frames = 30;
    constexpr float PerFrame = 30;
    Player player;
    OpenPublishedSongs(player);
    const JsonDocument few(AnswerOf(40)), many(AnswerOf(2000));
    ReusingList& list = player.Find<ReusingList>("Library List");
    Batch batch;
    const auto scroll = [&] {
        for (int frame = 0; frame < Frames; ++frame) {
            list.SetScrolled(list.Scrolled() + PerFrame);
            player.Frames();
            Drawing::Build(batch);
        }
    };
    const auto show = [&](const JsonDocument& songs) {
        Published().TakeIn(songs.Root());
        list.ScrollTo(static_cast<int>(songs.Root().Size() / 2));
        player.Frames();
        Drawing::Build(batch);
    };
    return Compare({scroll, [&] { show(many); }}, {scroll, [&] { show(few); }});
}

// From the parsed answer to the two ordered lists, with the library open on them.
BENCH(publishedLoad, 3.0) {
    Player player;
    OpenPublishedSongs(player);
    const std::string text = AnswerOf(2000);
    const JsonDocument answer(text);
    return Compare({[&] { Published().TakeIn(answer.Root()); }}, {[&] { benchmark::DoNotOptimize(JsonDocument(text).Root()); }});
}
