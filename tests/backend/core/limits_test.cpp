/*
 * Checks that limits on sign-ins, storage and time stop whoever takes too much and leave a normal
 * class alone. A Visitor speaks to the core directly and so chooses its network address, and a
 * Lesson builds the group that pupils join and hand their work in to. Tests lower a limit through
 * the server's options where reaching the real one would take too much. Sizes and counts sit just
 * below and just above a limit, so changing one number often means changing its neighbours.
 */
#include "backend/core/backend_core.h"
#include "backend/server/server_options.h"
#include "backend/storage/storage.h"
#include "tests/backend/core/backend_test.h"

using enum Outcome;
using enum EBackendOperation;

namespace {
constexpr std::string_view School = "203.0.113.7";

// Somebody at a network address, past the game.
class Visitor {
public:
    std::string id, token;

    // Without a name this is a guest, otherwise an account is made with SignIn's default password.
    // Visitors share one network address unless told otherwise.
    Visitor(TestBackend& server, const std::string& name, std::string_view network = School)
        : m_Core(server.Core()), m_Network(network), m_Name(name) {
        SignIn(name.empty() ? "anonymous" : "create");
    }

    BackendResponse Ask(BackendRequest request) {
        request.token = token;
        return m_Core.Serve(request, {.networkAddress = m_Network});
    }
    std::string Write(const std::string& path, const StoreValue& value) { return Ask({Set, path, value.AsJson()}).error; }
    std::string SignIn(std::string_view way, std::string_view password = "do-re-mi") {
        const StoreValue proof(
            StoreChanges{{"address", m_Name + "@pupils.invalid"}, {"password", password}, {"device", "tablet of " + m_Name}});
        // The operation is written out in full, as SignIn alone means the method in here.
        const BackendResponse response = Ask({EBackendOperation::SignIn, std::string(way), proof.AsJson()});
        // A failed sign-in leaves id and token as they were, so a visitor who mistypes stays
        // signed in as before.
        if (response.outcome != Done) return response.error;
        const JsonDocument session(response.value);
        id = session.Root()["userId"].Text();
        token = session.Root()["accessToken"].Text();
        return "";
    }

private:
    BackendCore& m_Core;
    std::string m_Network, m_Name;
};

std::string Text(size_t size) { return std::string(size, 'x'); }

// The bytes go into one field only, so the whole song is a little larger than asked for.
StoreValue SongOf(const Visitor& author, const std::string& name, size_t bytes) {
    return StoreValue(StoreChanges{{"uniqueId", name},
                                   {"userId", author.id},
                                   {"userName", "Anna"},
                                   {"songName", name},
                                   {"jsonMainData", R"({"songLengthBars":8,"timeSignature":0})"},
                                   {"jsonTracksData", Text(bytes)},
                                   {"serverPath", name}});
}

// A teacher's group with a song to compose.
struct Lesson {
    static constexpr const char* Code = "ABC123";
    const std::string group = "studyGroups/Band";
    std::string teacherId;

    // Writes the group first and then a task named "Waltz", which is what HandIn hands in unless
    // told otherwise.
    explicit Lesson(Visitor& teacher) : teacherId(teacher.id) {
        teacher.Ask({Call, "isCodeFree", R"({"code":"ABC123"})"});
        const StoreChanges head{{"groupId", Code}, {"ownerId", teacher.id}, {"name", "Band"}, {"description", ""}};
        EXPECT_EQ(teacher.Write(group, StoreValue(head)), "");
        EXPECT_EQ(teacher.Write(group + "/collaboration/task/name", "Waltz"), "");
        EXPECT_EQ(teacher.Write(group + "/taskPractice/runs/contentData", "{}"), "");
    }

    void Join(Visitor& pupil) const {
        pupil.Ask({Call, "openGroup", R"({"code":"ABC123"})"});
        EXPECT_EQ(pupil.Write(group + "/members/" + pupil.id, ""), "");
    }
    std::string HandIn(Visitor& pupil, size_t bytes, std::string_view task = "Waltz") const {
        // The leading colons reach the function that joins texts, as Join alone is the method
        // above.
        const std::string members = ::Join(R"({"array":[{"memberId":")", pupil.id, R"("}]})");
        const StoreChanges copy{
            {"groupId", Code}, {"ownerId", teacherId}, {"name", task}, {"memberData", members}, {"jsonMainData", Text(bytes)}};
        // The key is the pupil's id, a space and the task, so each task has its own copy, and
        // handing in again replaces it. The task has to exist in the group, or the write is
        // refused.
        return pupil.Write(::Join(group, "/collaboration/", pupil.id, " ", task), StoreValue(copy));
    }
};
}  // namespace

// Plays through a morning of 30 pupils under the default limits. Each step must pass, so a limit
// set too tight fails here.
TEST_F(EngineTest, ANormalClassBehindOneAddressMeetsNoLimitInAMorning) {
    TestBackend server;
    Visitor teacher(server, "teacher");
    const Lesson lesson(teacher);
    constexpr int Tasks = 5, Songs = 3;
    for (int task = 0; task < Tasks; ++task)
        EXPECT_EQ(teacher.Write(Join(lesson.group, "/collaboration/", task, "/name"), Join("Task ", task)), "");

    std::deque<Visitor> pupils;
    for (int number = 0; number < 30; ++number) {
        const std::string name = Join("Pupil ", number);
        Visitor(server, "");  // the tablet's guest
        Visitor& pupil = pupils.emplace_back(server, name);
        // Comes to 150 wrong passwords from one address, half of the 300 that accounts_test.cpp
        // lets through.
        for (int mistyped = 0; mistyped < 5; ++mistyped) EXPECT_EQ(pupil.SignIn("password", "oops"), "password is invalid");
        EXPECT_EQ(pupil.SignIn("password"), "");
        EXPECT_EQ(pupil.Write("playerSocial/playerNames/" + name, ""), "");
        EXPECT_EQ(pupil.Write(Join("users/", pupil.id, "/UserSongDataNew"), Text(100'000)), "");
        for (int mistyped = 0; mistyped < 3; ++mistyped)
            EXPECT_EQ(pupil.Ask({Call, "openGroup", R"({"code":"ABC12O"})"}).error, "");
        lesson.Join(pupil);
        for (int task = 0; task < Tasks; ++task) EXPECT_EQ(lesson.HandIn(pupil, 10'000, Join("Task ", task)), "");
        for (int run = 0; run < 20; ++run) {
            const StoreValue result(StoreChanges{{"run", Join(run)}, {"mistakes", "0"}, {"playTime", "61.5"}});
            EXPECT_EQ(pupil.Write(Join(lesson.group, "/taskPractice/runs/results/", pupil.id, "/", run), result), "");
        }
        for (int song = 0; song < Songs; ++song) {
            const std::string title = Join(name, "s song ", song);
            EXPECT_EQ(pupil.Write("publishedSongs/" + title, SongOf(pupil, title, 20'000)), "");
        }
    }
    // The lesson's own task, the five made here and a copy of each from 30 pupils: 1 + 5 + 150 =
    // 156, which is 1 + 5 * 31.
    EXPECT_EQ(JsonDocument(teacher.Ask({Read, lesson.group}).value).Root()["collaboration"].Size(), 1u + Tasks * 31);
}

// The game asks for an account before it makes one, and tries to make one after a wrong password.
TEST_F(EngineTest, OnlyGuessesAndNewAccountsCountAgainstTheLimitsOfSignIns) {
    TestBackend server(EBackendKind::Embedded, [](ServerOptions& options) {
        options.core.limits.signIns.count = 1;
        options.core.limits.newAccounts.count = 3;
    });
    for (int pupil = 0; pupil < 3; ++pupil) {
        for (const auto& [way, error] :
             {std::pair("password", BackendError::NoUser), {"create", ""}, {"create", BackendError::AddressInUse}}) {
            const std::string proof = Join(R"({"address":"pupil)", pupil, R"(@example.org","password":"do-re-mi"})");
            EXPECT_EQ(server.Core().Serve({EBackendOperation::SignIn, way, proof}, {std::string(School)}).error, error);
        }
    }
}

TEST_F(EngineTest, NoStudentTakesTheRoomOfTheClass) {
    TestBackend server(EBackendKind::Embedded, [](ServerOptions& options) { options.core.limits.megabytesOfGroups = 1; });
    Visitor teacher(server, "teacher"), greedy(server, "greedy"), anna(server, "anna");
    const Lesson lesson(teacher);
    for (Visitor* pupil : {&greedy, &anna}) lesson.Join(*pupil);
    const auto isFull = testing::HasSubstr("no room");
    // A pupil's share is smaller than the group's megabyte: 200,000 bytes are too many at once,
    // and so are two copies of 100,000. Anna's copy of the same size still fits.
    EXPECT_THAT(lesson.HandIn(greedy, 200'000), isFull);
    EXPECT_EQ(lesson.HandIn(greedy, 100'000), "");
    EXPECT_EQ(teacher.Write(lesson.group + "/collaboration/more/name", "Polka"), "");
    EXPECT_THAT(lesson.HandIn(greedy, 100'000, "Polka"), isFull);
    EXPECT_EQ(lesson.HandIn(anna, 100'000), "");

    // Removing the group has to give back what was counted for it, also to the pupil who had used
    // up a share.
    EXPECT_EQ(teacher.Ask({Remove, lesson.group}).error, "");
    const Lesson next(teacher);
    next.Join(greedy);
    EXPECT_EQ(next.HandIn(greedy, 100'000), "") << "what is gone takes no room";
}

// Whatever others have filled before, and against what it takes to read that: a few slow calls at once hold up everybody.
TEST_F(EngineTest, ASmallCallTakesLittleTime) {
    constexpr int Groups = 100, Stars = 5000, Texts = 3, Small = 10, Most = 5;
    TestBackend server;
    Visitor teacher(server, "teacher"), pupil(server, "pupil"), stranger(server, "");
    const Lesson lesson(teacher);
    lesson.Join(pupil);
    const std::string save = "users/" + pupil.id, statistics = "playerStats/" + pupil.id, stars = statistics + "/customSongStars";
    // Three texts of 2 MiB each put about 6 MiB into each of the three places read below.
    for (int number = 0; number < Texts; ++number) {
        EXPECT_EQ(pupil.Write(Join(save, "/Songs", number), Text(2 << 20)), "");
        EXPECT_EQ(pupil.Write(Join(statistics, "/customSongPuzzles_", number), Text(2 << 20)), "");
        EXPECT_EQ(teacher.Write(Join(lesson.group, "/collaboration/", number, "/jsonMainData"), Text(2 << 20)), "");
    }
    StoreChanges ofSongs, groups;
    for (int song = 0; song < Stars; ++song) ofSongs.emplace(Join(song), 1);
    EXPECT_EQ(pupil.Write(stars, StoreValue(ofSongs)), "");
    for (int group = 0; group < Groups; ++group) groups.emplace(Join("studyGroups/", group, "/members/", pupil.id), "");
    // Written past the rules, as neither visitor could add the pupil to 100 groups at once.
    server.Write("", groups);

    const auto timeOf = [](Visitor& caller, const BackendRequest& request, Outcome outcome) {
        const std::clock_t start = std::clock();
        EXPECT_EQ(caller.Ask(request).outcome, outcome);
        return std::clock() - start;
    };
    std::clock_t whole = 0;
    for (const auto& [path, reader] : {std::pair(save, &pupil), {statistics, &pupil}, {lesson.group, &teacher}}) {
        // The permitted read sets the measure. A refusal at the same path must be far quicker, so
        // it cannot have loaded the data before deciding.
        whole = timeOf(*reader, {Read, path}, Done);
        for (const EBackendOperation operation : {Read, Set, Remove})
            EXPECT_LT(Small * timeOf(stranger, {operation, path, "1"}, Denied), whole) << Wire::Name(operation) << " " << path;
    }
    const std::clock_t start = std::clock();
    EXPECT_EQ(lesson.HandIn(pupil, 1, "No task"), "there is no such task");
    // Here whole is still the time of the last path, the lesson's group, which is where this write
    // goes.
    EXPECT_LT(Small * (std::clock() - start), whole);
    // The pupil is in 101 groups by now, and that may make the teacher's read of the same stars at
    // most five times as dear as the pupil's own.
    EXPECT_LT(timeOf(teacher, {Read, stars}, Done), Most * timeOf(pupil, {Read, stars}, Done));
}

TEST_F(EngineTest, AWriteThatIsRefusedOrChangesNothingHoldsUpNobodyHoweverLongItTakes) {
    TestBackend server;
    std::string file;
    // Changes nothing. It is used to learn the folder in which the server keeps its file.
    server.ChangeData([&](const std::string& folder) { file = folder + "/backend.sqlite"; });
    Visitor teacher(server, "teacher");
    const Lesson lesson(teacher);
    const auto writer = OpenSqlite(file, EDurability::SurvivesKill);
    // SQLite lets one connection write at a time, and this one holds that place until the Commit
    // below. The Commit comes later on the same thread, so a call that waited for it could not get
    // through.
    writer->Begin(true);
    EXPECT_EQ(teacher.Ask({Swap, lesson.group, R"({"to":"1"})"}).value, "false");
    EXPECT_EQ(teacher.Ask({Update, "studyGroups", R"({"Band":{"description":"Louder"}})"}).outcome, Denied);
    writer->Commit({});
}

TEST_F(EngineTest, GuestsFillNoDiskAndWhoeverStoresLittleHasRoom) {
    TestBackend server(EBackendKind::Embedded, [](ServerOptions& options) {
        options.core.limits.megabytesStored.count = 1;
        options.core.limits.megabytesStoredOfAddress.count = 1;
    });
    const auto store = [](Visitor& guest, int part, size_t bytes) {
        return guest.Write(Join("playerStats/", guest.id, "/customSongPuzzles_", part), Text(bytes));
    };
    const auto isFull = testing::HasSubstr("no room");
    Visitor first(server, ""), second(server, ""), honest(server, ""), elsewhere(server, "", "203.0.113.8");
    EXPECT_EQ(store(first, 0, 700'000), "");
    // The text replaces the one before, so only the difference may count. The size grows by a byte
    // each time, so each write really changes something.
    for (int again = 0; again < 3; ++again) EXPECT_EQ(store(first, 0, 699'000 + again), "") << "it is no more than before";
    EXPECT_THAT(store(first, 1, 400'000), isFull);
    // The first guest's 699,002 bytes and these come to nearly a million for the address, so the
    // next 400,000 are refused although this guest has stored little more than a quarter of that.
    EXPECT_EQ(store(second, 0, 300'000), "");
    EXPECT_THAT(store(second, 1, 400'000), isFull);
    // The address is as good as full, yet a guest with little of its own still gets its 50,000
    // bytes.
    EXPECT_EQ(store(honest, 0, 50'000), "");
    EXPECT_EQ(store(elsewhere, 0, 900'000), "");
}

TEST_F(EngineTest, GuestsTakeNeitherTheSongsNorTheNamesOfAll) {
    TestBackend server(EBackendKind::Embedded, [](ServerOptions& options) {
        options.core.limits.megabytesOfSongs.count = 1;
        options.core.limits.newNamesOfAddress.count = 15;
    });
    int songs = 0, names = 0;
    for (int account = 0; account < 2; ++account) {
        Visitor guest(server, "");
        for (int number = 0; number < 11; ++number) {
            const std::string name = Join("Artist ", account, " ", number);
            // An empty error counts as one success, so the sums tell how many of the 22 tries got
            // through.
            songs += guest.Write("publishedSongs/" + name, SongOf(guest, name, 100'000)).empty();
            names += guest.Write("playerSocial/playerNames/" + name, "").empty();
        }
    }
    // Ten songs take about 1,000,000 bytes and an eleventh would pass the megabyte, from whichever
    // account it comes.
    EXPECT_EQ(songs, 10);
    // The first account takes 11 names and the second only 4 more, as both come from one address.
    EXPECT_EQ(names, 15);
}
