/*
 * Tests the backend that runs inside the game on a file in the data folder: how long it holds up a
 * frame, and what survives damaged files, failed reads, new content and the passing of years. Each
 * Start opens the same folder anew, as a new start of the game would, so a test prepares files or
 * the clock first and then looks at what the next Start finds. Failed reads are made by a pread64
 * of the test's own.
 */
#include <sys/syscall.h>
#include <unistd.h>

#include "engine/data/files.h"
#include "engine/data/unicode.h"
#include "game/backend/transport/embedded_line.h"
#include "tests/backend/core/backend_test.h"
#include "tests/bench/frame_cost.h"

static int readsUntilFault = 0;  // of a file; 0: none fails

// Stands in for the C library's function of this name in the test program. Being weak, it gives
// way to another definition instead of clashing with it.
extern "C" [[gnu::weak]] ssize_t pread64(int file, void* to, size_t size, off64_t at) {
    // With 3, two reads pass and the third fails. The count is then 0, so the reads after it work
    // again.
    if (readsUntilFault > 0 && --readsUntilFault == 0) {
        errno = EIO;
        return -1;
    }
    // Goes to the kernel directly, as a call of pread64 would end up here again.
    return syscall(SYS_pread64, file, to, size, at);
}

// The line that the game opens when nothing else is set.
class EmbeddedTest : public EngineTest {
protected:
    // Puts a new Person in the place of the former one. The new line is made before emplace lets
    // the old one go. With isTroubled the sign-in may fail without failing the test.
    Person& Start(bool isTroubled = false) {
        BackendSettings settings = EmbeddedLine::CoreIn(player.settings.dataFolder);
        settings.contentFolders = player.settings.contentFolders;
        m_Person.emplace(player, std::make_unique<EmbeddedLine>(player.settings.dataFolder, settings, "US"));
        const Answer signIn = m_Person->Ask(m_Person->backend, &Backend::SignInAnonymously);
        EXPECT_TRUE(isTroubled || signIn.error.empty()) << signIn.error;
        return *m_Person;
    }

    std::optional<Person> m_Person;
};

TEST_F(EmbeddedTest, NoFrameWaitsForAPasswordsHash) {
    Backend& backend = Start().backend;
    double longestFrame = 0;
    const auto timed = [&](const auto& work) {
        const double before = ThreadSeconds();
        work();
        longestFrame = std::max(longestFrame, ThreadSeconds() - before);
    };
    int frames = 0;
    timed([&] { backend.CreateUserWithEmail("anna@example.org", "open sesame", {}); });
    for (; backend.HasOpenCalls(); ++frames) {
        player.Frames();
        // Only the call itself and the backend's own frames are timed, not the rest of the game.
        timed([&] { backend.BeginFrame(); });
    }
    EXPECT_TRUE(backend.User());
    // More than one frame must pass before the reply, or the hash would have been worked out
    // within a single one.
    EXPECT_GT(frames, 1);
    EXPECT_LT(longestFrame, Time::FrameSeconds);
}

TEST_F(EmbeddedTest, ADamagedFileIsSetAsideAndANewOneSeeded) {
    // Written before the first Start, so the backend meets a file that is no database.
    Files::Write("backend.sqlite", std::string(5000, '?'));
    EXPECT_GE(Start().Read("publishedSongs").value.Root().Size(), 40u);
    EXPECT_THAT(Files::List(""), testing::Contains(testing::StartsWith("backend.sqlite.damaged")));
}

TEST_F(EmbeddedTest, AReadThatFailsOnceCostsNobodyTheirAccount) {
    const std::string id = Start().Id();
    // Lets the first read fail, then in a new start the second, and so on to the eighth, and stops
    // at the first loss.
    for (int read = 1; read <= 8 && !HasFailure(); ++read) {
        readsUntilFault = read;
        Start(/*isTroubled=*/true);
        // A start with fewer reads would leave the rest of the count to the next one, which has to
        // run without a fault.
        readsUntilFault = 0;
        EXPECT_EQ(Start().Id(), id) << "after a start in which read " << read << " failed";
    }
}

TEST_F(EmbeddedTest, NewSeedsReplaceWhatAdministratorsWriteAndNothingOfThePlayers) {
    const std::string nextId = Start().Text("songPacks/_nextSongId");
    m_Person->Set("playerSocial/playerIdentification/Dr Noodle/PlayerLevel", "77");
    // The new seed says "1" where a player's data holds "77". The 77 must stay, while the song
    // packs written below take the place of the old ones.
    player.WriteContent("backend/playerSocial.json", R"({"playerIdentification": {"Dr Noodle": {"PlayerLevel": "1"}}})");
    // First with a counter of its own, then with none. In both cases the number from before must
    // stand.
    for (const std::string counter : {R"("_nextSongId": "15", )", ""}) {
        player.WriteContent("backend/songPacks.json", "{" + counter + R"("Universal_Easy_ThisOldMan": {"songId": "14"}})");
        EXPECT_EQ(Start().Text("songPacks/_nextSongId"), nextId) << counter;
    }

    Person& anna = Start();
    EXPECT_EQ(anna.Text("playerSocial/playerIdentification/Dr Noodle/PlayerLevel"), "77");
    // Only songId is left, so the pack was replaced and not merged with its former fields. The 2
    // below are this pack and the counter.
    EXPECT_EQ(anna.Read("songPacks/Universal_Easy_ThisOldMan").value.Root().Size(), 1u);
    EXPECT_EQ(anna.Read("songPacks").value.Root().Size(), 2u) << "a pack that has another title or difficulty now stands once";
}

TEST_F(EmbeddedTest, TheDailyChallengesNeverRunOut) {
    for (const int year : {2031, 2032, 2033}) {
        player.SetClock(*DateTime::From(year, 3, 5));
        std::string text;
        const Answer cells = Start().Read("dailyChallenge/splitData");
        // The data is one text cut into cells, so it has to be put together in their order before
        // it can be split.
        for (const auto [number, cell] : cells.value.Root()) text += cell.Text();
        const std::vector<std::string> parts = Unicode::Split(text, "...");
        ASSERT_EQ(parts.size(), 8u);

        const JsonDocument weeks(parts[0]), presets(parts[2]);
        int past = 0, coming = 0;
        for (size_t index = 0; index < weeks.Root().Size(); ++index) {
            const Json week = weeks.Root()[index];
            // Week 1 starts on 1 January 2024 and each id adds seven days: id 3 gives 1 January +
            // 14 days, the 15th.
            const DateTime start = *DateTime::From(2024, 1, 1) + TimeSpan::FromDays(7. * double(*week["ID"].AsInteger() - 1));
            EXPECT_EQ(week["Start_Date"].Text(), start.Format("y-M-d"));
            EXPECT_EQ(presets.Root()[index]["ID"].AsInteger(), week["ID"].AsInteger());
            // Picks the counter to raise. A week that starts at this very moment counts as past.
            ++(start > Clock::UtcNow() ? coming : past);
        }
        EXPECT_GE(past, 13) << "what was played before the summer holiday is still paid";
        EXPECT_GE(coming, 2);
    }
}
