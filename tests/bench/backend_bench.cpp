/*
 * Measures what the game's backend costs in time and memory, through a core in this process or
 * through a server process with a RemoteClient for each pupil. Each benchmark first sets up its
 * players and records, then gives back two numbers whose ratio is held against the limit in its
 * BENCH line. Checked turns a refused call into an exception, so that it can't pass for a quick
 * one. Folders, databases and servers are declared before the clients that use them, and so
 * outlive them.
 */
#include <curl/curl.h>
#include <libpq-fe.h>
#include <sqlite3.h>

#include <deque>
#include <fstream>
#include <thread>

#include "backend/core/codes.h"
#include "backend/storage/storage.h"
#include "engine/time/date_time.h"
#include "game/backend/transport/embedded_line.h"
#include "game/folders.h"
#include "tests/bench/bench.h"
#include "tests/driver/child_process.h"
#include "tests/driver/remote_client.h"

using enum EBackendOperation;

namespace {
constexpr int KeysOfASave = 400;

// Key 43 becomes PuzzleState_1_10:3. The last two numbers, key / 4 and key % 4, differ for every
// key, so emplace drops none.
std::string Save(int keys) {
    StoreChanges values;
    for (int key = 0; key < keys; ++key) values.emplace(Join("PuzzleState_", key / 40, "_", key / 4, ":", key % 4), "perfect");
    return StoreValue(values).AsJson();
}

// What a second of play changes.
std::string MergedWrite(int64_t turn) {
    // For turns from 0 up, Save writes this puzzle key too, so in a full save a value is replaced
    // and none added. The key comes round after ten turns with another value: turn 2 writes "state
    // 2" into PuzzleState_0_2:0, turn 12 "state 5".
    return StoreValue(StoreChanges{{"PlayerCoins", Join(turn)},
                                   {"PlayerExperience", Join(7 * turn)},
                                   {"PlayTime", Join(turn, ".5")},
                                   {Join("PuzzleState_0_", turn % 10, ":0"), Join("state ", turn % 7)}})
        .AsJson();
}

BackendResponse Checked(BackendResponse response) {
    if (response.outcome != Outcome::Done) throw std::runtime_error(response.error);
    return response;
}

const BackendRequest SignUp{SignIn, "create", R"({"address":"anna@example.org","password":"open sesame","isKept":true})"};

// Among so many others, each with an account, a session, a name, a save and statistics.
class PlayerAmong {
public:
    // Writes the others straight into the storage, seven rows for each, without signing them up.
    // `players` has to be a multiple of 500, since only full batches are committed: 1'000 players
    // make two commits of 3,500 rows.
    explicit PlayerAmong(int players) {
        const auto storage = OpenPostgres(m_Postgres.Address());
        const std::string save = Save(KeysOfASave / 10);
        std::vector<StoredRow> rows;
        for (int player = 1; player <= players; ++player) {
            const std::string id = Codes::Random(28);
            rows.push_back({"D/users/" + id, save});
            for (const char* kind : {"accounts/", "sessions/", "nameHolders/", "D/playerStats/", "D/playerSocial/playerNames/",
                                     "D/playerSocial/playerIdentification/"}) {
                rows.push_back({kind + id, R"({"userId":")" + id + "\"}"});
            }
            if (player % 500) continue;
            storage->Begin(true);
            storage->Commit(std::exchange(rows, {}));
        }
        // The player who is measured signs up through the core, which gives the tokens that Start
        // needs, and gets a save with ten times as many keys as the others have.
        m_Session = JsonDocument(Checked(m_Core.Serve(SignUp, {})).value);
        Checked(m_Core.ServeUnchecked({Set, Join("users/", m_Session.Root()["userId"].Text()), Save(KeysOfASave)}));
    }

    void Start() {
        const std::string id(m_Session.Root()["userId"].Text()), save = "users/" + id, statistics = "playerStats/" + id;
        const StoreValue renewal(StoreChanges{{"renewalToken", m_Session.Root()["renewalToken"]}});
        // The answer to the renewal isn't kept: every call carries the access token of the
        // sign-up. So Start can run many times with the same requests, except the last, which
        // ++m_Starts changes.
        const BackendRequest calls[] = {
            {SignIn, "renew", renewal.AsJson()},
            {Get, "/headers"},
            {Exists, save},
            {Exists, statistics, "", EDatabase::Europe},
            {Read, save},
            {Read, "combinedData/splitData/1"},
            {Read, "dailyChallenge/splitData"},
            {Read, "songPacks"},
            {Read, "songTemplates"},
            {Read, "publishedSongs"},
            {Read, "studyGroups"},
            {Read, statistics},
            {Update, statistics, R"({"playerName":"Anna","practiceRuns/0":"{}","customSongStars/1":3})"},
            {Set, "playerSocial/playerNames/Anna", R"("")"},
            {Update, "playerSocial/playerIdentification/Anna", R"({"PlayerLevel":"3"})"},
            {Update, save, MergedWrite(++m_Starts)}};
        for (BackendRequest call : calls) {
            call.token = m_Session.Root()["accessToken"].Text();
            Checked(m_Core.Serve(call, {}));
        }
    }

private:
    // Has to stand before the core, whose initializer asks it for the address. It is also
    // destroyed after the core.
    TestPostgres m_Postgres;
    BackendCore m_Core{{.openStorage = std::bind_front(OpenPostgres, m_Postgres.Address()), .contentFolders = ContentFolders()}};
    JsonDocument m_Session;
    int64_t m_Starts = 0;
};

double Median(std::vector<double> values) {
    std::ranges::sort(values);
    // Of an even number this takes the upper of the two in the middle: 30 values give the
    // sixteenth. For an empty list `at` throws.
    return values.at(values.size() / 2);
}

std::string NotesOfASong(int song) {
    std::string notes;
    // Song 1, note 2 gives row 11, step 9, length 3 and volume 0.77. The volume's digits stay
    // between 50 and 99, since they are put behind "0." as text, where a single digit would count
    // ten times as much.
    for (int note = 0; note < 60; ++note)
        notes += Join(R"({"row":)", (song * 7 + note * note) % 24, R"(,"step":)", 4 * note + song % 4, R"(,"length":)",
                      1 + song * note % 8, R"(,"volume":0.)", 50 + (song + note * 13) % 50, "},");
    return notes;
}

void PublishSongs(const std::string& database, int count) {
    // This core is gone when the function returns, so a server started later has none of the songs
    // in its own memory.
    BackendCore core({.openStorage = std::bind_front(OpenPostgres, database), .contentFolders = ContentFolders()});
    for (int song = 0; song < count; ++song) {
        const std::string name = Join("Song ", song);
        Checked(core.ServeUnchecked({Set, "publishedSongs/" + name,
                                     StoreValue(StoreChanges{{"uniqueId", name},
                                                             {"userId", Join("author", song % 100)},
                                                             {"userName", Join("Author ", song % 100)},
                                                             {"songName", name},
                                                             {"likes", Join(song % 300)},
                                                             {"jsonMainData", R"({"songLengthBars":8,"timeSignature":0})"},
                                                             {"jsonTracksData", NotesOfASong(song)},
                                                             {"publishedTimestamp", Join(song)},
                                                             {"serverPath", name}})
                                         .AsJson()}));
    }
}

// Reads as a game does, but keeps nothing of it. Gives the bytes that came.
double BytesOfAnswer(const std::string& address, const BackendRequest& request) {
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> call(curl_easy_init(), curl_easy_cleanup);
    // Asked for by hand, gzip isn't unpacked by curl, and the bytes counted are the packed ones.
    // Curl keeps only a pointer to this list, so it must live until the call is over.
    const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(curl_slist_append(nullptr, "Accept-Encoding: gzip"),
                                                                              curl_slist_free_all);
    // Curl takes any number but the one it offered as a failed write; `size` is 1, so `count`
    // alone is right. The plus makes a plain function pointer, which the variadic curl_easy_setopt
    // needs.
    const auto forget = +[](char*, size_t, size_t count, void*) { return count; };
    curl_easy_setopt(call.get(), CURLOPT_URL, (address + "/call").c_str());
    // With CURLOPT_POSTFIELDS curl would keep a pointer into a string that is gone after this
    // line.
    curl_easy_setopt(call.get(), CURLOPT_COPYPOSTFIELDS, Wire::Encode(request).c_str());
    curl_easy_setopt(call.get(), CURLOPT_HTTPHEADER, headers.get());
    curl_easy_setopt(call.get(), CURLOPT_WRITEFUNCTION, forget);
    curl_off_t bytes = 0;
    if (curl_easy_perform(call.get()) != CURLE_OK) throw std::runtime_error("no answer");
    curl_easy_getinfo(call.get(), CURLINFO_SIZE_DOWNLOAD_T, &bytes);
    return static_cast<double>(bytes);
}

double BytesOfProcess(int id, std::string_view field) {
    std::ifstream status(Join("/proc/", id, "/status"));
    // `field` includes the colon. The file counts in kB: "VmRSS: 2048 kB" gives 2,097,152 bytes.
    // If the process has gone, there is nothing to read and the throw follows.
    for (std::string word; status >> word;) {
        double kilobytes = 0;
        if (word == field && status >> kilobytes) return 1024 * kilobytes;
    }
    throw std::runtime_error("no memory of the server");
}
}  // namespace

// A merged write into a save of 400 keys, against SQLite merging the same values into the same row of the same file.
BENCH(embeddedWrite, 3.0) {
    Clock::Set(Clock::SystemUtc());
    Clock::BeginFrame();
    const TemporaryFolder folder;
    EmbeddedLine line(folder.Path(), EmbeddedLine::CoreIn(folder.Path()), "US");
    const auto ask = [&line](const BackendRequest& request) {
        // The comma sends first and then waits, so only one request is under way at a time.
        return line.Send(0, request), Checked(line.Receive(60).at(0).response);
    };
    const JsonDocument session(ask(SignUp).value);
    const std::string path = Join("users/", session.Root()["userId"].Text()), token(session.Root()["accessToken"].Text());
    ask({.operation = Set, .path = path, .value = Save(KeysOfASave), .token = token});

    sqlite3* file = nullptr;
    sqlite3_stmt* update = nullptr;
    sqlite3_open((folder.Path() + "/backend.sqlite").c_str(), &file);
    sqlite3_exec(file, "pragma synchronous = normal", nullptr, nullptr, nullptr);
    sqlite3_prepare_v2(file, "update records set data = json_patch(data, ?) where path = 'D/' || ?", -1, &update, nullptr);

    constexpr int Writes = 50;  // in a row, since each connection forgets its pages when the other has written
    int64_t turn = 0;
    const auto throughTheBackend = [&] {
        for (int write = 0; write < Writes; ++write)
            ask({.operation = Update, .path = path, .value = MergedWrite(++turn), .token = token});
    };
    const auto straight = [&] {
        for (int write = 0; write < Writes; ++write) {
            // The merged text is a temporary, so SQLite must copy it; `path` outlives the
            // statement and is only pointed to.
            sqlite3_bind_text(update, 1, MergedWrite(++turn).c_str(), -1, SQLITE_TRANSIENT);
            sqlite3_bind_text(update, 2, path.c_str(), -1, SQLITE_STATIC);
            // An update that finds no row ends with SQLITE_DONE too. Without the count of changes,
            // a wrong path would be timed as a quick write.
            if (sqlite3_step(update) != SQLITE_DONE || sqlite3_changes(file) != 1) throw std::runtime_error(sqlite3_errmsg(file));
            // Without the reset, the next bind would be refused.
            sqlite3_reset(update);
        }
    };
    const Comparison times = Compare({throughTheBackend}, {straight});
    // The statement goes first, since sqlite3_close refuses while one is left.
    sqlite3_finalize(update);
    sqlite3_close(file);
    return {times.measuredSeconds / Writes, times.againstSeconds / Writes};
}

// 32 clients write so through the server, against 32 connections on which PostgreSQL merges the same values.
BENCH(serverWrite, 3.0) {
    constexpr int Clients = 32, Writes = 20;
    const TemporaryFolder folder;
    const TestPostgres postgres(true);
    const ServerProcess server(folder.Path(), {"--database", postgres.Address()});
    std::deque<RemoteClient> clients;
    std::vector<std::unique_ptr<PGconn, decltype(&PQfinish)>> connections;
    for (int index = 0; index < Clients; ++index) {
        RemoteClient& client = clients.emplace_back(server.Address()).SignIn(Join("pupil", index));
        Checked(client.Ask({Set, "users/" + client.userId, Save(KeysOfASave)}));
        PGconn* connection = connections.emplace_back(PQconnectdb(postgres.Address().c_str()), PQfinish).get();
        // The statement without a name stays on its connection until another replaces it, so
        // `straight` can run it under "" without parsing it again.
        PQclear(
            PQprepare(connection, "", "update records set data = (data::jsonb || $1::jsonb)::text where path = $2", 0, nullptr));
    }

    // Both sides and all threads count on this one number, so no two writes have the same turn.
    std::atomic<int64_t> turn = 0;
    // Makes a round out of one client's write: 32 threads with 20 writes each. The jthreads join
    // when their vector is destroyed, so the round lasts as long as its slowest client, and the
    // threads may hold `write` by reference.
    const auto byAllClients = [](std::function<void(int)> write) {
        return [write] {
            std::vector<std::jthread> threads;
            for (int index = 0; index < Clients; ++index) {
                threads.emplace_back([&write, index] {
                    for (int count = 0; count < Writes; ++count) write(index);
                });
            }
        };
    };
    const auto throughTheServer = [&](int index) {
        Checked(clients[index].Ask({Update, "users/" + clients[index].userId, MergedWrite(++turn)}));
    };
    const auto straight = [&](int index) {
        const std::string changes = MergedWrite(++turn), row = "D/users/" + clients[index].userId;
        const char* values[] = {changes.c_str(), row.c_str()};
        PGresult* result = PQexecPrepared(connections[index].get(), "", 2, values, nullptr, nullptr, 0);
        // PQcmdTuples gives text: "0" if no row was found and nothing after an error, so one
        // comparison catches both.
        if (std::string_view(PQcmdTuples(result)) != "1") throw std::runtime_error(PQresultErrorMessage(result));
        PQclear(result);
    };
    const Comparison times = Compare({byAllClients(throughTheServer)}, {byAllClients(straight)});
    // The round shared out among 640 writes, not the wait of a client: a round of 0.64 s gives 1
    // ms, though each client waited about 32 ms for a write.
    return {times.measuredSeconds / (Clients * Writes), times.againstSeconds / (Clients * Writes)};
}

// The calls of one player's start, on PostgreSQL.
BENCH(players100000, 1.3) {
    // Each has a database of its own, and both are filled before the first start is timed.
    PlayerAmong many(100'000), few(1'000);
    return Compare({[&] { many.Start(); }}, {[&] { few.Start(); }});
}

// The first answer on a new connection while 200 clients write without pause, against the middle one of their writes.
BENCH(newcomerAtFullLoad, 2.0) {
    constexpr int Clients = 200, Newcomers = 31;
    const TemporaryFolder folder;
    const TestPostgres postgres(true);
    const ServerProcess server(folder.Path(), {"--database", postgres.Address()});
    std::deque<RemoteClient> clients;
    for (int index = 0; index < Clients; ++index) clients.emplace_back(server.Address()).SignIn(Join("pupil", index));

    const auto secondsOfWrite = [](RemoteClient& by, const std::string& userId, int64_t turn) {
        const double start = Clock::SteadySeconds();
        Checked(by.Ask({Update, "users/" + userId, MergedWrite(turn)}));
        return Clock::SteadySeconds() - start;
    };
    std::atomic<bool> isOver = false;
    // Each thread appends to its own list without a lock; the outer vector has its full size
    // beforehand and never moves them.
    std::vector<std::vector<double>> writes(Clients);
    std::vector<double> newcomers;
    {
        std::vector<std::jthread> load;
        for (int index = 0; index < Clients; ++index) {
            load.emplace_back([&, index] {
                for (int64_t turn = 1; !isOver; ++turn)
                    writes[index].push_back(secondsOfWrite(clients[index], clients[index].userId, turn));
            });
        }
        std::this_thread::sleep_for(std::chrono::seconds(1));
        for (int count = 0; count < Newcomers; ++count) {
            RemoteClient newcomer(server.Address());
            // With the token of a client that has signed in, the newcomer's first request is the
            // write itself. Its turns run from 0 down and the load's from 1 up, so their values
            // differ in the record they share.
            newcomer.token = clients[count].token;
            newcomers.push_back(secondsOfWrite(newcomer, clients[count].userId, -count));
        }
        // Has to come before the brace below, where the threads are joined: their loops end only
        // by this.
        isOver = true;
    }
    std::vector<double> all;
    for (const auto& ofClient : writes) all.insert(all.end(), ofClient.begin(), ofClient.end());
    return {Median(newcomers), Median(all)};
}

// A class's saves on SQLite, the slow ones included, while a stranger changes a record of 15 MB without a pause, against the same
// without the stranger.
BENCH(savesBesideALargeRecord, 5.0) {
    constexpr int Pupils = 10, Saves = 15, TextsAtOnce = 900, TextLength = 8000;
    const TemporaryFolder folder;
    const ServerProcess server(folder.Path(), {});
    std::deque<RemoteClient> pupils;
    for (int index = 0; index < Pupils; ++index) pupils.emplace_back(server.Address()).SignIn(Join("pupil", index));
    RemoteClient stranger(server.Address());
    stranger.SignIn("stranger");
    // Keys a0 to a899 and b0 to b899 add up in one record: 2 * 900 * 8,000 = 14.4 million
    // characters, half of them in each request.
    for (const char* half : {"a", "b"}) {
        StoreChanges texts;
        for (int text = 0; text < TextsAtOnce; ++text) texts.emplace(Join(half, text), std::string(TextLength, 'x'));
        Checked(stranger.Ask({Update, "users/" + stranger.userId, StoreValue(texts).AsJson()}));
    }

    const auto save = [](RemoteClient& by, int64_t turn) { Checked(by.Ask({Update, "users/" + by.userId, MergedWrite(turn)})); };
    const auto secondsOfSave = [&] {
        std::atomic<double> seconds = 0;
        {
            std::vector<std::jthread> threads;
            for (RemoteClient& pupil : pupils) {
                threads.emplace_back([&] {
                    for (int count = 0; count < Saves; ++count) {
                        // The pause is outside the clock and keeps ten pupils to at most 50 saves
                        // a second.
                        std::this_thread::sleep_for(std::chrono::milliseconds(200));
                        const double start = Clock::SteadySeconds();
                        save(pupil, count);
                        seconds += Clock::SteadySeconds() - start;
                    }
                });
            }
        }
        // The mean, not the median: among 150 saves, a single one held up for 1.5 s adds 10 ms.
        return seconds / (Pupils * Saves);
    };
    // Has to be taken before the stranger's thread starts, so the two can't go in turns through
    // Compare.
    const double alone = secondsOfSave();
    const std::jthread writing([&](const std::stop_token& stop) {
        for (int64_t turn = 0; !stop.stop_requested(); ++turn) save(stranger, turn);
    });
    // The saves are timed before the locals are destroyed. Then `writing` is asked to stop and
    // joined, while the stranger and the server still exist.
    return {secondsOfSave(), alone};
}

// Memory in gigabytes, so that the line shows megabytes: how much a server grows while thirty players start at once and read
// 2,000 songs that it hasn't packed yet, against the packed answer.
BENCH(thirtyStarts, 5.0) {
    constexpr int Starts = 30, Songs = 2000;
    const TemporaryFolder folder;
    const TestPostgres postgres;
    PublishSongs(postgres.Address(), Songs);
    const ServerProcess server(folder.Path(), {"--database", postgres.Address()});
    std::vector<BackendRequest> reads;
    for (int start = 0; start < Starts; ++start) {
        // Each client signs in and reads once before the baseline is taken, so that this cost
        // isn't counted as growth. Only its token is kept.
        RemoteClient client(server.Address());
        reads.push_back({.path = "publishedSongs", .token = client.SignIn().token});
        client.Ask({Read, "songPacks"});
    }
    const double before = BytesOfProcess(server.Id(), "VmRSS:");
    std::vector<double> answers(Starts);
    {
        std::vector<std::jthread> threads;
        for (int start = 0; start < Starts; ++start)
            threads.emplace_back([&, start] { answers[start] = BytesOfAnswer(server.Address(), reads[start]); });
    }
    // VmHWM is the highest VmRSS so far, so it also holds a peak that has passed. Print multiplies
    // by 1000, so a growth of 50 MB shows as ms=50.00.
    return {(BytesOfProcess(server.Id(), "VmHWM:") - before) / 1e9, Median(answers) / 1e9};
}
