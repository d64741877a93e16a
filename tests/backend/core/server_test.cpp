/*
 * Runs the backend's server and the parts around it under bad input, load, kills and full queues,
 * and checks what clients get to see. Most tests start a server, in the test or as a process of
 * its own, and talk to it through a client or a raw connection; others use the queue, the storage,
 * the options or the client's line directly. Tests of ServerTest run twice, on SQLite and on
 * Postgres. Where threads take part, order comes from promises or from polling with a time limit,
 * and threads are joined before the data they use is gone.
 */
#include <filesystem>
#include <future>
#include <thread>

#include "backend/core/content_files.h"
#include "backend/server/fair_queue.h"
#include "backend/server/server_options.h"
#include "backend/storage/storage.h"
#include "engine/data/http.h"
#include "tests/backend/core/backend_test.h"
#include "tests/driver/child_process.h"
#include "tests/driver/raw_connection.h"
#include "tests/driver/remote_client.h"

using enum EBackendOperation;
using enum Outcome;
using namespace std::chrono_literals;
using testing::HasSubstr;

namespace {
// With such short waits a line gives up on a silent server quickly, which keeps the tests of a
// lost connection short.
const LinePatience Hasty{.silence = 0.5, .pausesBeforeRepeats = {0.05, 0.1}, .healthWhileUp = 0.1, .healthWhileDown = 0.1};
const std::string Likes = "publishedSongs/Pancake Tuesday/likes", LikeOf = "publishedSongs/Pancake Tuesday/playerLikes/";

std::string PortOf(const std::string& address) { return address.substr(address.rfind(':') + 1); }
// An answer that is no whole number becomes -1, which none of the counts compared here can be.
int64_t Number(const BackendResponse& response) { return JsonDocument(response.value).Root().AsInteger().value_or(-1); }

// Gives up after 3000 pauses of 10 ms, about half a minute. The condition is asked once more after
// the loop, so it must stay true once it holds and bear being called often.
bool Eventually(const std::function<bool()>& holds) {
    for (int tries = 0; tries < 3000 && !holds(); ++tries) std::this_thread::sleep_for(10ms);
    return holds();
}

// Returns only when all the work is done, because the threads are joined as the vector goes. So
// work may refer to the caller's local variables.
void AllAtOnce(int count, const std::function<void(int)>& work) {
    std::vector<std::jthread> threads;
    for (int index = 0; index < count; ++index) threads.emplace_back(work, index);
}

// Real server processes, on either database.
class ServerTest : public testing::TestWithParam<bool> {
protected:
    // Postgres is started on first use and then kept, so that all processes of a test share one
    // database.
    std::vector<std::string> WithDatabase(std::vector<std::string> words) {
        if (GetParam() && !postgres) postgres.emplace();
        if (postgres) words.insert(words.end(), {"--database", postgres->Address()});
        return words;
    }
    // Every process gets the same folder, so a second one shares the SQLite file of the first, and
    // a restarted one finds what was stored.
    std::unique_ptr<ServerProcess> Start(std::vector<std::string> options = {}) {
        return std::make_unique<ServerProcess>(folder.Path(), WithDatabase(std::move(options)));
    }

    // Both belong to the fixture and so outlive the servers, which the tests hold as local
    // variables.
    TemporaryFolder folder;
    std::optional<TestPostgres> postgres;
};
}  // namespace

INSTANTIATE_TEST_SUITE_P(Backends, ServerTest, testing::Bool(), [](const auto& on) { return on.param ? "Postgres" : "Sqlite"; });

TEST_P(ServerTest, BadRequestsGetAClearRefusalWhileOthersAreServed) {
    TestBackend server(GetParam() ? EBackendKind::ServerOnPostgres : EBackendKind::ServerOnSqlite,
                       [](ServerOptions& options) { options.http.headerTime = 1s; });
    RemoteClient anna(server.Address());
    anna.SignIn();
    std::deque<RawConnection> slow;  // far more than it has threads
    // Odd ones stop within the request line, even ones announce 100 bytes and send a single one,
    // so both the header and the body are left waiting.
    for (int count = 0; count < 40; ++count)
        slow.emplace_back(server.Address(), count % 2 ? "POST /ca" : RawConnection::Post("{", 100));

    // Some 60,000 bytes, nested only a few levels deep: it is the number of values that has to be
    // refused here, not size or depth.
    std::string manyValues;
    for (int value = 0; value < 10'000; ++value) manyValues += "[[0]],";
    const std::string call = Wire::Encode({.path = "users/../../accounts", .token = anna.token});
    // A second argument to Post announces a length other than that of the text. So "too large" has
    // to come from the 13 MB announced, as one byte is all that is sent. The path with a zero byte
    // gives its length of 9, or the text would end at that byte.
    const std::pair<std::string, std::string> cases[] = {
        {RawConnection::Post(call.substr(0, 20), call.size()), "cut off"},
        {RawConnection::Post(call.substr(0, 20)), "no call"},
        {RawConnection::Post("{", 13 << 20), "too large"},
        {RawConnection::Post(R"({"operation":"Set","value":)" + std::string(100'000, '[')), "nested too deeply"},
        {RawConnection::Post(R"({"operation":"Read","value":[)" + manyValues + "0]}"), "no call"},
        {RawConnection::Post(call), "a key is not valid"},
        {RawConnection::Post(Wire::Encode({.path = std::string("users/a\0b", 9), .token = anna.token})), "a key is not valid"},
        {"GET /f/../backend.sqlite HTTP/1.1\r\n\r\n", "404"},
        {"GET /health HTTP/1.1\r\nPadding: " + std::string(100'000, 'x') + "\r\n\r\n", "400"},
        {"\x16\x03\x01 no HTTP at all\r\n\r\n", "400"},
        {"GET /headers HTTP/1.1\r\nX-Country: FI\r\n\r\n", R"({"x-appengine-country":"FI"})"},
    };
    for (const auto& [request, answer] : cases) {
        EXPECT_THAT(RawConnection(server.Address(), request).Answer(), HasSubstr(answer)) << request.substr(0, 80);
        // Asked after each bad request, to see that it has cost the others nothing.
        EXPECT_EQ(anna.Ask({Read, "songPacks"}).outcome, Done);
    }
    for (const RawConnection& connection : slow) EXPECT_THAT(connection.Answer(false), HasSubstr("too slowly"));
}

TEST_P(ServerTest, HalfSentRequestsTakeNobodysRoom) {
    TestBackend server(GetParam() ? EBackendKind::ServerOnPostgres : EBackendKind::ServerOnSqlite,
                       [](ServerOptions& options) { options.http.mostBytesHeld = 4 << 20; });
    RemoteClient anna(server.Address());
    const std::string save = "users/" + anna.SignIn("anna").userId;
    std::deque<RawConnection> halfSent;
    // Each announces 12 MB, three times what may be held, so only bytes that have arrived can
    // count. The first five send one byte; the other 55 send 100,000 each, 5.5 million together,
    // which is more than the 4 MB allowed.
    for (int count = 0; count < 60; ++count) {
        halfSent.emplace_back(server.Address(),
                              RawConnection::Post(std::string(count < 5 ? 1 : 100'000, ' '), 12 << 20, "203.0.113.7"));
    }
    for (int count = 0; count < 3; ++count)
        EXPECT_EQ(anna.Ask({Set, save + "/Songs", Join('"', std::string(700'000, 'x'), '"')}).error, "");
    // The sixth is the first of those that sent much. It has had to give way, while anna's three
    // large writes went through.
    EXPECT_THAT(halfSent[5].Answer(false), HasSubstr(BackendError::Busy));
}

TEST_P(ServerTest, AnswersThatNobodyTakesFillNoMemory) {
    TestBackend server(GetParam() ? EBackendKind::ServerOnPostgres : EBackendKind::ServerOnSqlite, [](ServerOptions& options) {
        // An answer with the whole record has over 12 million bytes. Two of them fit into these 31
        // million, but not the four that are asked for below.
        options.http.mostBytesHeld = 30 << 20;
        // With a single thread, anna's later calls are served only after the answer before them
        // has been made.
        options.http.threads = 1;
    });
    RemoteClient anna(server.Address());
    const std::string record = "playerStats/" + anna.SignIn("anna").userId;
    for (int part = 0; part < 3; ++part) {
        const std::string path = Join(record, "/customSongPuzzles_", part);
        ASSERT_EQ(anna.Ask({Set, path, Join('"', std::string(4'000'000, 'x'), '"')}).error, "");
    }
    std::deque<RawConnection> untaken;
    for (int count = 0; count < 4; ++count) {
        untaken.emplace_back(server.Address(), RawConnection::Post(Wire::Encode({.path = record, .token = anna.token})));
        for (int later = 0; later < 3; ++later) EXPECT_EQ(anna.Ask({Exists, record}).outcome, Done);  // it is served by then
    }
    // The newest answer arrives whole and the oldest is cut short, so room is made at the cost of
    // whoever has left an answer lying longest.
    EXPECT_GT(untaken.back().Answer().size(), 12'000'000u);
    EXPECT_LT(untaken.front().Answer().size(), 12'000'000u);
}

TEST(FairQueue, WhoeverAsksAThousandTimesHoldsUpNobodyElse) {
    std::mutex mutex;
    std::string order;
    const auto write = [&](char letter) {
        const std::lock_guard lock(mutex);
        order += letter;
    };
    std::promise<void> isBusy, start;
    // One thread, and room for four waiting calls. Being declared after all that its calls refer
    // to, the queue is also destroyed before it.
    FairQueue queue(1, 4);
    // Holds the only thread until start is set, so that the calls added meanwhile all have to
    // wait. Waiting for isBusy makes sure that this one no longer counts as waiting itself.
    queue.Add("first", {.run = [&] { isBusy.set_value(), start.get_future().wait(); }});
    isBusy.get_future().wait();
    for (const char letter : std::string("aaaaaba")) {
        queue.Add({letter}, {.run = [&, letter] { write(letter); }, .refuse = [&] { write('-'); }});
    }
    start.set_value();
    // The lock is a temporary that lives to the end of the whole expression, so the size is still
    // compared under it.
    EXPECT_TRUE(Eventually([&] { return std::lock_guard(mutex), order.size() == 7; }));
    // Four calls of a fill the queue. The fifth, then b's and then a's last each cost a one call,
    // hence three refusals. Of the four left, b's comes second although three of a's were there
    // before it.
    EXPECT_EQ(order, "---abaa");
}

TEST(FairQueue, WhoeverHasTakenLongComesAfterWhoeverAsksOftenAndGoesFirstWhereAllIsFull) {
    std::promise<void> isBusy, start, isDone;
    std::string order;
    FairQueue queue(1, 3);
    // Builds up a history of time used: 100 ms, 20 ms, and next to nothing in three calls. Each
    // call is awaited before the next, so they don't compete yet.
    for (const auto& [asker, time] :
         {std::pair("longest", 100ms), {"long", 20ms}, {"often", 0ms}, {"often", 0ms}, {"often", 0ms}}) {
        std::promise<void> isServed;
        queue.Add(asker, {.run = [&] { std::this_thread::sleep_for(time), isServed.set_value(); }});
        isServed.get_future().wait();
    }
    queue.Add("last", {.run = [&] { isBusy.set_value(), start.get_future().wait(); }});
    isBusy.get_future().wait();
    queue.Add("longest", {.run = [] {}, .refuse = [&] { order += "no longest, "; }});
    queue.Add("long", {.run = [&] { order += "long", isDone.set_value(); }});
    queue.Add("often", {.run = [&] { order += "often, "; }});
    // Three calls wait already, so this one needs room, and the call of whoever has used the most
    // time is refused for it. The others then run by time used, least first: new, often, long.
    queue.Add("new", {.run = [&] { order += "new, "; }});
    start.set_value();
    // The call expected last ends the wait. If it ran earlier, the text would lack what comes
    // after it.
    isDone.get_future().wait();
    EXPECT_EQ(order, "no longest, new, often, long");
}

TEST(FairQueue, StrangersWhoComeUnderNewNamesHoldUpNobodyElsewhere) {
    std::promise<void> isBusy, start, isDone;
    std::string order;
    FairQueue queue(1);
    for (const auto& [asker, network, time] : {std::tuple("teacher", "school", 20ms), {"guest 1", "elsewhere", 100ms}}) {
        std::promise<void> isServed;
        queue.Add(asker, {.run = [&] { std::this_thread::sleep_for(time), isServed.set_value(); }}, network);
        isServed.get_future().wait();
    }
    queue.Add("last", {.run = [&] { isBusy.set_value(), start.get_future().wait(); }});
    isBusy.get_future().wait();
    // Guest 2 has used no time and comes before the teacher, but from the network where guest 1
    // took 100 ms. The school has used 20, so the teacher goes first.
    queue.Add("guest 2", {.run = [&] { order += "guest", isDone.set_value(); }}, "elsewhere");
    queue.Add("teacher", {.run = [&] { order += "teacher, "; }}, "school");
    start.set_value();
    isDone.get_future().wait();
    EXPECT_EQ(order, "teacher, guest");
}

TEST_P(ServerTest, LimitsCountANetworkWhereItIsIPv6) {
    TestBackend server(GetParam() ? EBackendKind::ServerOnPostgres : EBackendKind::ServerOnSqlite,
                       [](ServerOptions& options) { options.core.limits.newAccounts.count = 2; });
    const std::pair<const char*, const char*> cases[] = {
        {"2001:db8:1:2::1", "Done"},           {"2001:db8:1:2:ffff::9", "Done"},
        {"2001:db8:1:2::3", "too many tries"}, {"2001:db8:1:3::1", "Done"},
        {"::ffff:203.0.113.7", "Done"},        {"203.0.113.7", "Done"},
        {"203.0.113.7", "too many tries"},     {"203.0.113.8", "Done"},
        {"203.0.113.8:4711", "Done"},          {"203.0.113.8:4712", "too many tries"},
        {"[2001:db8:1:3::2]:4711", "Done"},    {"[2001:db8:1:3::3]", "too many tries"}};
    for (const auto& [address, answer] : cases) {
        const std::string signIn = RawConnection::Post(Wire::Encode({SignIn, "anonymous"}), 0, address);
        EXPECT_THAT(RawConnection(server.Address(), signIn).Answer(), HasSubstr(answer)) << address;
    }
}

TEST_P(ServerTest, ExpiredRowsGoInPortions) {
    const auto storage = GetParam() ? OpenPostgres(postgres.emplace().Address()) : OpenSqlite(folder.Path() + "/rows", {});
    storage->Begin(true);
    // The number is the time at which a row expires; b has none and stays for good.
    storage->Commit(std::vector<StoredRow>{{"a", "1", 5}, {"b", "1"}, {"c", "1", 7}, {"d", "1", 8}, {"e", "1", 6}});
    // At time 7 the rows a, e and c have expired, c just now. With at most two a call, the first
    // takes two and the second the one left; d, with 8, stays.
    EXPECT_EQ(storage->RemoveExpired(7, 2), 2);
    EXPECT_EQ(storage->RemoveExpired(7, 2), 1);
    storage->Begin(false);
    const std::vector<StoredRow> rows = storage->After("", 10);
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0].path + rows[1].path, "bd");
    // The search starts behind the path given, so b itself isn't found again.
    EXPECT_EQ(storage->After("b", 10).size(), 1u);
    storage->Commit({});
}

TEST_P(ServerTest, WhatAllShareTravelsOnlyWhenItHasChanged) {
    TestBackend server(GetParam() ? EBackendKind::ServerOnPostgres : EBackendKind::ServerOnSqlite);
    const std::string token = RemoteClient(server.Address()).SignIn().token;
    const auto readAtAStart = [&] {
        // A new line each time has nothing in memory, as after a start of the program, and can
        // only use what an earlier one left in the folder.
        HttpLine line({.address = server.Address(), .answersFolder = folder.Path()});
        line.Send(0, {.path = "songPacks", .token = token});
        return line.Receive(10).at(0).response;
    };
    const BackendResponse first = readAtAStart();
    const auto kept = std::filesystem::directory_iterator(folder.Path())->path();
    const auto keptAt = std::filesystem::last_write_time(kept);
    // A tag that still fits brings an empty value instead of the content. It doesn't replace the
    // right to read: without a token the same tag is denied.
    EXPECT_EQ(server.Core().Serve({.path = "songPacks", .token = token, .tag = first.tag}, {}).value, "");
    EXPECT_EQ(server.Core().Serve({.path = "songPacks", .tag = first.tag}, {}).outcome, Denied);
    EXPECT_EQ(readAtAStart().value, first.value);
    EXPECT_EQ(std::filesystem::last_write_time(kept), keptAt);

    // A kept answer that has been damaged must not be used, so the whole content has to come from
    // the server again.
    std::filesystem::resize_file(kept, 100);
    EXPECT_EQ(readAtAStart().value, first.value);
    server.Write("songPacks", {{"_nextSongId", "777"}});
    EXPECT_THAT(readAtAStart().value, HasSubstr(R"("_nextSongId":"777")"));
}

TEST_P(ServerTest, ThroughTwoProcessesEveryLikeCountsOnceAndANameHasOneHolder) {
    constexpr int Clients = 24, Names = 5;
    const std::unique_ptr<ServerProcess> servers[] = {Start(), Start()};
    RemoteClient watcher(servers[0]->Address());
    const int64_t likesBefore = Number(watcher.SignIn().Ask({Read, Likes}));
    std::array<std::atomic<int>, Names> holders{};

    AllAtOnce(Clients, [&](int index) {
        RemoteClient here(servers[index % 2]->Address()), there(servers[1 - index % 2]->Address());
        // A token given out by one process has to hold in the other as well.
        there.token = here.SignIn().token;
        EXPECT_EQ(here.Ask({Set, LikeOf + here.userId, R"("1")"}).error, "");
        // Both processes are asked to count the same like at the same time, and both answer
        // without an error. So 48 calls are made, but the count below may rise only by the 24
        // clients.
        AllAtOnce(2, [&](int which) { EXPECT_EQ((which ? here : there).Ask({Add, Likes, "1"}).error, ""); });
        for (int name = 0; name < Names; ++name) {
            // All clients want the same five names at once, and the sum tells how many got each.
            // Two holders would mean that the processes didn't see each other's write.
            holders[name] += here.Ask({Set, Join("playerSocial/playerNames/Robin ", name), R"("")"}).outcome == Done;
        }
    });
    EXPECT_EQ(Number(watcher.Ask({Read, Likes})), likesBefore + Clients);
    for (const auto& count : holders) EXPECT_EQ(count, 1);
    for (const auto& server : servers) EXPECT_EQ(server->End(SIGTERM), 0) << server->Output();
}

TEST_P(ServerTest, KilledUnderLoadItHasEveryConfirmedWriteAndAppliesARepeatedOneOnce) {
    constexpr int Clients = 6, Kills = 2;
    auto server = Start();
    const std::string address = server->Address();
    std::atomic<int> confirmed = 0;
    std::atomic<bool> isOver = false;
    std::deque<RemoteClient> clients;
    for (int index = 0; index < Clients; ++index) {
        // So many repeats carry a client over the restarts: a call that meets a dead server is
        // sent again until the new one answers.
        const LinePatience patient{.silence = 100, .pausesBeforeRepeats = std::vector(2000, 0.05)};
        RemoteClient& client = clients.emplace_back(address, patient).SignIn(Join("pupil", index));
        client.Ask({Set, "users/" + client.userId + "/Count", "0"});
    }
    // Runs beside the kills below. It is declared after the clients and the flags, so it is joined
    // before they are gone.
    std::jthread load(AllAtOnce, Clients, [&](int index) {
        RemoteClient& client = clients[index];
        BackendRequest step{Add, "users/" + client.userId + "/Count", "1"};
        for (int count = 1; !isOver; ++count, ++confirmed) {
            step.id = Join("step ", count);
            // The server's count must equal the client's own. A smaller one means that a confirmed
            // write was lost, a larger one that a repeated write was applied twice. The id marks a
            // step as the same when it is sent again.
            ASSERT_EQ(Number(client.Ask(step)), count);
            if (count % 3 == 0) ASSERT_EQ(Number(client.Ask(step)), count) << "as if the answer had been lost";
        }
    });
    // Goes round once more than it kills, so that the last restart too must be followed by over 60
    // confirmed steps.
    for (int kill = 0; kill <= Kills; ++kill) {
        EXPECT_TRUE(Eventually([&, before = confirmed.load()] { return confirmed > before + 60; }));
        if (kill == Kills) break;
        server->End(SIGKILL);
        // The clients know only the old address, so the new process must take the same port.
        server = Start({"--port", PortOf(address)});
        // The new server is already running by now, so it also has to get over losing its
        // database.
        if (postgres && kill == 0) postgres->Restart();
    }
    // Without this the load would never end, and joining it would wait forever.
    isOver = true;
}

TEST_P(ServerTest, TheCommandLineMakesAnAdministratorAndSetsALostPassword) {
    const auto server = Start();
    RemoteClient anna(server->Address());
    anna.SignIn("anna");
    const auto run = [&](std::vector<std::string> words) {
        // The shell pipes "a new one" to the program as its input, with the program's path as $0
        // and the remaining words as $@. Only the commands about a password have a use for it.
        words.insert(words.begin(),
                     {"/bin/sh", "-c", R"(echo a new one | "$0" "$@")", ServerProcess::Program(), "--data", folder.Path()});
        return ChildProcess({WithDatabase(words), folder.Path() + "/command.log"}).End(0);
    };
    EXPECT_EQ(run({"password", "nobody@example.org"}), 1);
    // The running server holds this port, so a second one must end with an error and say why as
    // its last words.
    EXPECT_EQ(run({"--port", PortOf(server->Address())}), 1);
    EXPECT_THAT(*ContentFiles::Read({folder.Path()}, "command.log"), testing::EndsWith(": Address already in use\n"));
    EXPECT_EQ(run({"password", "anna@example.org"}), 0);
    EXPECT_EQ(run({"administrator", "anna@example.org", "Anna"}), 0);

    const BackendResponse session = anna.Ask({SignIn, "password", R"({"address":"anna@example.org","password":"a new one"})"});
    anna.token = JsonDocument(session.value).Root()["accessToken"].Text();
    // The list of names is closed to other players, so reading it shows that anna is an
    // administrator now.
    EXPECT_EQ(anna.Ask({Read, "playerSocial/playerNames"}).outcome, Done);
}

TEST(HttpServerTest, APlayersRecordWaitsForNoClassAndASmallOrSharedValueForNoLongCall) {
    constexpr int Teachers = 3, Removing = 4;
    const TemporaryFolder folder;
    const ServerProcess server(folder.Path(), {});
    std::deque<RemoteClient> clients;
    // Eight clients: 0 to 2 found groups, 3 to 6 remove their records, and the last one only
    // reads.
    for (int index = 0; index <= Teachers + Removing; ++index) {
        RemoteClient& client = clients.emplace_back(server.Address()).SignIn(Join("player", index));
        EXPECT_EQ(client.Ask({Set, "users/" + client.userId + "/Coins", "1"}).outcome, Done);
        EXPECT_EQ(client.Ask({Call, "isCodeFree", Join(R"({"code":"ABC12)", index, "\"}")}).value, "true");
    }
    const auto readsAtOnce = [&](const std::string& path) {
        const auto start = std::chrono::steady_clock::now();
        EXPECT_EQ(clients.back().Ask({Read, path}).outcome, Done);
        EXPECT_LT(std::chrono::steady_clock::now() - start, 4s) << path;
    };
    const std::string record = "users/" + clients.back().userId;
    const auto writer = OpenSqlite(folder.Path() + "/backend.sqlite", EDurability::SurvivesKill);
    // SQLite lets one connection write at a time, so this open transaction keeps the server's
    // writes waiting until the commit at the end.
    writer->Begin(true);
    const std::jthread founding(AllAtOnce, Teachers, [&](int index) {
        const std::string name = Join("Band ", index), code = Join("ABC12", index);
        const StoreChanges group{{"groupId", code}, {"ownerId", clients[index].userId}, {"name", name}, {"description", ""}};
        EXPECT_EQ(clients[index].Ask({Set, "studyGroups/" + name, StoreValue(group).AsJson()}).error, "");
    });
    // Time for the calls to reach the server and get stuck there. The record must then be read
    // within 4 seconds, although three groups wait to be founded.
    std::this_thread::sleep_for(500ms);
    readsAtOnce(record);
    const std::jthread removing(AllAtOnce, Removing, [&](int index) {
        RemoteClient& client = clients[Teachers + index];
        EXPECT_EQ(client.Ask({Remove, "users/" + client.userId}).outcome, Done);
    });
    std::this_thread::sleep_for(500ms);
    // Now four removals wait as well. What is still promised is a small value and what all players
    // share.
    for (const std::string& path : {record + "/Coins", std::string("songPacks"), std::string("publishedSongs")})
        readsAtOnce(path);
    // Has to come before the end of the test, where the threads are joined: their calls can finish
    // only when the writer lets go.
    writer->Commit({});
}

TEST(SqliteStorageTest, ItsLogStaysShortWhileSomebodyAlwaysReads) {
    constexpr int Writes = 24;
    constexpr size_t RowSize = 4 << 20, LongestLog = 100 << 20;
    const TemporaryFolder folder;
    const std::string file = folder.Path() + "/backend.sqlite";
    const auto open = [&] { return OpenSqlite(file, EDurability::SurvivesKill); };
    const auto writer = open();
    const std::jthread reading([&](const std::stop_token& stop) {
        // The next reader begins before the last one ends, so there is no moment without somebody
        // reading. SQLite can't start its log over while a reader still uses it, so a log left to
        // itself would go on growing.
        for (auto reader = open(), next = open(); !stop.stop_requested(); std::swap(reader, next)) {
            next->Begin(false);
            next->WithPrefix("row/", 1);
            reader = open();  // which ends the last one's reading
            std::this_thread::sleep_for(300ms);
        }
    });
    for (int write = 0; write < Writes; ++write) {
        // Each text is one byte longer than the last, so no write finds its value already there.
        const StoredRow row{"row", std::string(RowSize + write, 'x')};
        writer->Begin(true);
        writer->Commit({&row, 1});
    }
    EXPECT_LT(std::filesystem::file_size(file + "-wal"), LongestLog);
}

TEST(ServerOptionsTest, WhatIsRefusedIsNamedButNoPassword) {
    // Each message has to name what was wrong, but for an address with a password only the option
    // may be named.
    const std::pair<std::vector<std::string>, std::string> refused[] = {
        {{"--prot", "80"}, "--prot"},
        {{"--port", "eighty"}, "eighty"},
        {{"--limit", "newSong=5"}, "newSong=5"},
        {{"--database"}, "--database"},
        {{"--database=postgresql://kim:secret@db"}, "--database"}};
    for (const auto& [words, named] : refused) {
        EXPECT_THAT([&] { ServerOptions::Parse(words); },
                    testing::ThrowsMessage<std::invalid_argument>(AllOf(HasSubstr(named), Not(HasSubstr("secret")))));
    }
    // The second password has a slash in it. Taking the address apart at the first slash would
    // show the rest of the password as the database's name.
    for (const char* address : {"postgresql://kim:secret@db/school", "postgresql://kim:top/secret@db/school"}) {
        EXPECT_THAT(ServerOptions{.database = address}.DatabaseInWords(),
                    AllOf(HasSubstr("db"), HasSubstr("school"), Not(HasSubstr("secret"))));
    }
}

TEST(ServerMoveTest, OneCommandTakesEverythingFromSqliteToPostgres) {
    const TemporaryFolder folder;
    const TestPostgres postgres;
    const std::vector<std::string> onPostgres{"--database", postgres.Address()};
    const auto move = [&] {
        // Moves what is in the folder to Postgres and gives the exit code, 0 only where everything
        // was moved.
        return ChildProcess({{ServerProcess::Program(), "move", "--data", folder.Path(), "--database", postgres.Address()},
                             folder.Path() + "/move.log"})
            .End(0);
    };
    EXPECT_EQ(move(), 1) << "there is nothing to move";
    auto server = std::make_unique<ServerProcess>(folder.Path(), std::vector<std::string>());
    RemoteClient anna(server->Address());
    anna.SignIn("anna").Ask({Set, "users/" + anna.userId + "/Coins", R"("5")"});
    EXPECT_EQ(move(), 1) << "it is still in use";
    server->End(SIGTERM);
    EXPECT_EQ(move(), 0);

    server = std::make_unique<ServerProcess>(folder.Path(), onPostgres);
    RemoteClient there(server->Address());
    // The session from before the move must still hold, and the password below as well: accounts
    // move along with the records.
    there.token = anna.token;
    EXPECT_EQ(there.Ask({Read, "users/" + anna.userId + "/Coins"}).value, R"("5")");
    EXPECT_EQ(there.Ask({SignIn, "password", R"({"address":"anna@example.org","password":"open sesame"})"}).error, "");
    // Moving again would put the old state over what has been written since.
    EXPECT_EQ(move(), 1) << "a server has used the database since";
}

TEST_F(EngineTest, HealthTellsWhenNothingCanBeStored) {
    TestBackend server(EBackendKind::ServerOnSqlite);
    const auto health = [&] {
        player.StayAway(TimeSpan::FromSeconds(10));
        server.OpenLine()->Send(0, {Get, "/time"});  // brings the game's clock
        const HttpCall call = Http::Get(server.Address() + "/health");
        while (!call.IsDone()) player.Frames();
        return std::string(call.Answer().body);
    };
    EXPECT_EQ(health(), "ok");
    {
        // Nothing can be written while this lives. The question after the block shows that the
        // server recovers by itself.
        const FullDisk disk;
        EXPECT_EQ(health(), "nothing can be stored");
    }
    EXPECT_EQ(health(), "ok");
}

TEST(HttpLineTest, ItNoticesWhenTheServerGoesOrFallsSilentAndWhenItReturns) {
    const TemporaryFolder folder;
    auto server = std::make_unique<ServerProcess>(folder.Path(), std::vector<std::string>());
    const std::string address = server->Address();
    RemoteClient anna(address, Hasty);

    server->End(SIGTERM);
    EXPECT_TRUE(Eventually([&] { return !anna.line.IsReachable(); }));
    EXPECT_EQ(anna.Ask({Get, "/time"}).outcome, Offline);
    server = std::make_unique<ServerProcess>(folder.Path(), std::vector<std::string>{"--port", PortOf(address)});
    // Asks again and again, since the line learns only from its next check that the server is
    // back.
    EXPECT_TRUE(Eventually([&] { return anna.Ask({Get, "/time"}).outcome == Done; }));

    const HttpServer silent({.port = 0});  // it listens, but is never started
    RemoteClient ben(Join("http://127.0.0.1:", silent.Port()), Hasty);
    for (int number = 1; number <= 2; ++number) ben.line.Send(number, {Set, "users/ben/Coins", "1"});
    const auto arrivals = ben.line.Receive(30);
    // The first write has gone out and never got an answer, so it is TimedOut. The one behind it
    // ends as Offline, since by then the server counts as gone.
    EXPECT_EQ(arrivals.at(0).response.outcome, TimedOut);
    EXPECT_EQ(arrivals.at(1).response.outcome, Offline);
}

TEST(HttpLineTest, AWriteIsNotRepeatedOnceOthersMayHaveWrittenSince) {
    const TemporaryFolder folder;
    ServerProcess server(folder.Path(), {});
    // The pause before the repeat is longer than the time after which a write is outdated, so it
    // is given up instead of being sent late over somebody else's value.
    RemoteClient anna(server.Address(), {.pausesBeforeRepeats = {2}, .untilOutdated = 1});
    anna.SignIn();
    server.End(SIGTERM);
    EXPECT_EQ(anna.Ask({Set, "users/anna/Coins", "1"}).outcome, TimedOut);
    EXPECT_TRUE(anna.line.IsReachable());
}

TEST(HttpLineTest, ABusyServerIsAskedAgainAndNotTakenForASilentOne) {
    // With a wait below zero every call has waited too long and is refused as busy.
    TestBackend server(EBackendKind::ServerOnSqlite, [](ServerOptions& options) { options.http.longestWait = -1ms; });
    // The pause is longer than the silence allowed, so a line that took the pause for silence
    // would report the server as gone.
    RemoteClient anna(server.Address(), {.silence = 2, .pausesBeforeRepeats = {2.5}});
    EXPECT_EQ(anna.Ask({SignIn, "password", "{}"}).error, BackendError::Busy);
    EXPECT_TRUE(anna.line.IsReachable());
}

TEST(HttpLineTest, WritesKeepTheirOrderAndEuropeMayHaveADatabaseOfItsOwn) {
    const TemporaryFolder folder;
    const TestPostgres europe;
    const ServerProcess server(folder.Path(), {"--europe-database", europe.Address()});
    RemoteClient anna(server.Address());
    const std::string coins = "users/" + anna.SignIn("anna").userId + "/Coins";
    // Sent without waiting for answers: even numbers write their number plus one, odd ones read.
    // So call 2 writes 3, and call 3 must read at least 3. It may read more if a later write got
    // there first.
    for (int number = 0; number < 40; ++number) {
        anna.line.Send(number, {number % 2 ? Read : Set, coins, Join(number + 1), EDatabase::Europe, anna.token});
    }
    const auto arrivals = anna.line.Receive(60);
    EXPECT_EQ(arrivals.size(), 40u);
    for (const auto& [number, response] : arrivals) {
        if (number % 2) EXPECT_GE(Number(response), number);
    }
    // The same folder without the second database: the session is known there, but the coins are
    // not, so they were never stored in the folder.
    const ServerProcess withoutEurope(folder.Path(), {});
    RemoteClient there(withoutEurope.Address());
    there.token = anna.token;
    EXPECT_EQ(there.Ask({Exists, coins, "", EDatabase::Europe}).value, "false");
}

TEST(HttpLineTest, OnlyThisMachineIsSpokenToWithoutEncryption) {
    for (const char* address : {"https://music.example.org", "http://127.0.0.1:8080", "http://localhost"}) {
        EXPECT_TRUE(HttpLine::IsSafeAddress(address)) << address;
    }
    // Some of these only look like this machine: in the second it is the beginning of another
    // host's name, and in the third it is the user name before the "@", with example.org as the
    // host.
    for (const char* address :
         {"http://10.0.0.1", "http://localhost.example.org", "http://127.0.0.1@example.org", "file:///etc", "example.org"}) {
        EXPECT_FALSE(HttpLine::IsSafeAddress(address)) << address;
    }
}
