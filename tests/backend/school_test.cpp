#include <latch>
#include <thread>

#include "game/backend/transport/http_line.h"
#include "game/groups/screen/group_page.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "tests/driver/child_process.h"
#include "tests/driver/classroom.h"
#include "tests/driver/game_test.h"
#include "tests/driver/raw_connection.h"
#include "tests/driver/remote_client.h"
#include "tests/driver/waited_line.h"

using enum EBackendOperation;
using testing::Each;
using testing::ElementsAre;
using testing::EndsWith;

namespace {
// Sends what a pupil's game sends, from a device of its own.
class ClassPupil {
public:
    // Checked builds on a busy machine take their time.
    ClassPupil(const std::string& server, int number) : m_Client(server, {.silence = 100}), m_Name(Join("Pupil ", 10 + number)) {}

    void SignUp() {
        m_Client.SignIn(m_Name);
        Write("playerStats/" + m_Client.userId, {{"playerName", m_Name}});
    }

    void JoinBy(const std::string& code) {
        const JsonDocument key = Ask({Call, "openGroup", StoreValue(StoreChanges{{"code", code}}).AsJson()});
        m_Group = Join("studyGroups/", key.Root().Text());
        Write(m_Group, {{"members/" + m_Client.userId, ""}});
        EXPECT_TRUE(Ask({Read, m_Group}).Root()["members"][m_Client.userId]);
    }

    void HandInAll(const StoreChanges& song) {
        Write("playerStats/" + m_Client.userId, song);
        const JsonDocument group = Ask({Read, m_Group});
        for (const auto [task, node] : group.Root()["taskPractice"]) {
            const JsonDocument content(node["contentData"].Text());
            Write(
                Join(m_Group, "/taskPractice/", task, "/results/", m_Client.userId, "/RUN001"),
                {{"run", content.Root()["runsRequired"].Text()}, {"mistakes", "1"}, {"playTime", "40"}, {"practiceRunId", "1"}});
        }
        HandInSong(group.Root()["collaboration"]);
    }

private:
    // Who has joined after the task was handed out finds only the teacher's copy, and makes its own of it.
    void HandInSong(Json copies) {
        const std::string members =
            Join(R"({"array":[{"memberId":")", m_Client.userId, R"(","trackNumber":"0","isSubmitted":"True"}]})");
        StoreChanges own;
        for (const auto [key, copy] : copies) {
            if (copy["memberData"]) return Write(Join(m_Group, "/collaboration/", key), {{"memberData", members}});
            for (const auto [field, value] : copy) own.emplace(field, value);
        }
        own["memberData"] = members;
        own["uniqueId"] = m_Client.userId.substr(0, 10);
        Write(Join(m_Group, "/collaboration/", m_Client.userId.substr(0, 10)), own);
    }

    JsonDocument Ask(const BackendRequest& request) {
        const BackendResponse response = m_Client.Ask(request);
        EXPECT_EQ(response.error, "") << m_Name << ": " << request.path;
        return JsonDocument(response.value);
    }
    void Write(const std::string& path, const StoreChanges& changes) { Ask({Update, path, StoreValue(changes).AsJson()}); }

    RemoteClient m_Client;
    std::string m_Name, m_Group;
};

// Somebody with a small script and a whole IPv6 network, who tries all that costs the server something, on many lines at once.
class Vandal {
public:
    explicit Vandal(const std::string& server) : m_Server(server) {
        for (int line = 0; line < Lines; ++line) m_Threads.emplace_back([this, line](std::stop_token stop) { Rage(line, stop); });
    }

    int CallsSoFar() const { return m_Calls; }

private:
    static constexpr int Lines = 4, MostRounds = 500, RoundsOfAnAccount = 25;

    void Rage(int line, const std::stop_token& stop) {
        const std::string notes(250'000, 'x'), picture = "iVBORw0KGgoA" + std::string(1'000'000, 'A');
        std::deque<RawConnection> halfSent;
        for (int round = 0; round < MostRounds && !stop.stop_requested(); ++round) {
            if (round % RoundsOfAnAccount == 0) {
                halfSent.clear();
                BeginAccount(line);
            }
            halfSent.emplace_back(m_Server, RawConnection::Post(notes, 12 << 20, Address()));
            const std::string name = Join("Noise ", line, " ", round), &userId = m_Sessions[line].userId;
            Ask(line, {Set, "publishedSongs/" + name,
                       StoreValue(StoreChanges{{"uniqueId", name},
                                               {"userId", userId},
                                               {"userName", "Nobody"},
                                               {"songName", name},
                                               {"serverPath", name},
                                               {"jsonMainData", R"({"songLengthBars":8,"timeSignature":0})"},
                                               {"jsonTracksData", notes}})
                           .AsJson()});
            Ask(line, {Read, "publishedSongs"});
            Ask(line, {SignIn, "password", R"({"address":"kim@example.com","password":"guessed"})"});
            Ask(line, {Upload, Join("gs://files-usa/Screenshots/", userId, "_", round),
                       StoreValue(StoreChanges{{"type", "image/png"}, {"base64", picture}}).AsJson()});
        }
    }

    void BeginAccount(int line) {
        const JsonDocument session(Ask(line, {SignIn, "anonymous"}).value);
        if (!session.Root()) return;  // there were too many
        m_Sessions[line] = {std::string(session.Root()["userId"].Text()), std::string(session.Root()["accessToken"].Text())};
    }

    std::string Address() { return Join("2001:db8:7:7::", ++m_Calls % 9999); }
    BackendResponse Ask(int line, BackendRequest request) {
        request.token = m_Sessions[line].token;
        const std::string answer = RawConnection(m_Server, RawConnection::Post(Wire::Encode(request), 0, Address())).Answer();
        return Wire::DecodeResponse(answer.substr(std::min(answer.size(), answer.find("\r\n\r\n") + 4)))
            .value_or(BackendResponse());
    }

    struct Session {
        std::string userId, token;
    };
    std::string m_Server;
    std::atomic<int> m_Calls = 0;
    std::array<Session, Lines> m_Sessions;
    std::vector<std::jthread> m_Threads;
};

class SchoolTest : public GameTest {
protected:
    using enum EGroupAction;

    void SetUp() override {
        BackendLine::SetOpener(
            [this] { return std::make_unique<WaitedFor<HttpLine>>(LineSettings{.address = server.Address()}); });
        player.GoToHub();
        SignInAs("kim");
        Save().SetStudyGroupTeacher(true);
        CanvasHubManager::Instance()->GoToHubMain();
        player.Wait(0.5f);
        fingers.Enter();
    }
    void TearDown() override {
        if (HasFailure()) player.Picture("school_failure");
        player.Quit();
        BackendLine::SetOpener(nullptr);
        GameTest::TearDown();
    }

    static void AllAtOnce(std::span<std::unique_ptr<ClassPupil>> pupils, const std::function<void(ClassPupil&)>& work) {
        std::latch start(std::ssize(pupils));
        std::vector<std::jthread> threads;
        for (const std::unique_ptr<ClassPupil>& pupil : pupils) {
            threads.emplace_back([&] {
                start.arrive_and_wait();
                work(*pupil);
            });
        }
    }

    void MakeGroup() {
        fingers.Tap(CreateGroup);
        player.Type("Group Name", "Class 3b");
        Tap("Create Group Button");
        fingers.Settle();
        code = GroupFingers::Page().rows.at(0).cells.at(0).text;
    }

    void HandOutTasks() {
        fingers.Tap("Class 3b", Open);
        fingers.Tap("Song Tasks");
        fingers.Tap(NewTask);
        song = SongDataManager::Instance()->GetSongPackName(SongId);
        fingers.Tap(song, Add);
        Tap("Hand Out Button");
        fingers.Settle();
        for (const char* kind : {"Practice Tasks", "Compose Tasks"}) {
            fingers.Tap("Back Button");
            fingers.Tap(kind);
            fingers.Tap(Templates);
            fingers.Tap("", Select);
            fingers.Tap(HandOut);
        }
    }

    // What a teacher sees who opens each kind of task.
    std::vector<std::string> SharesOfFinished() {
        std::vector<std::string> shares;
        for (const char* kind : {"Song Tasks", "Practice Tasks", "Compose Tasks"}) {
            fingers.Tap("Back Button");
            fingers.Tap(kind);
            const std::string row = GroupFingers::Rows().at(0);
            shares.push_back(row.substr(row.rfind(' ') + 1));
        }
        return shares;
    }

    static StoreChanges FinishedSong() {
        const SongDataManager& catalogue = *SongDataManager::Instance();
        const int id =
            SongDataManager::GetSongPackIdByDifficulty(SongId, catalogue.GetSongPackDifficulty(SongId), ESongMode::Default);
        return {{Join("customSongMapLevelProgress/", id), Join(catalogue.GetSongPackLevelCount(SongId))},
                {Join("customSongStars/", id), 3}};
    }

    static constexpr int SongId = 2;
    TemporaryFolder folder;
    TestPostgres postgres;
    ServerProcess server{folder.Path(), {"--database", postgres.Address()}};
    GroupFingers fingers{player};
    std::string code, song;
};
}  // namespace

TEST_F(SchoolTest, AClassJoinsAtOnceAndHandsInWhileSomebodyTriesToStopTheServer) {
    const Vandal vandal(server.Address());
    std::vector<std::unique_ptr<ClassPupil>> pupils;
    for (int number = 0; number < 25; ++number) pupils.push_back(std::make_unique<ClassPupil>(server.Address(), number));
    const auto from = [&](int first, int last) { return std::span(pupils).subspan(first, last - first); };

    MakeGroup();
    AllAtOnce(from(0, 20), [&](ClassPupil& pupil) { pupil.SignUp(), pupil.JoinBy(code); });
    HandOutTasks();
    EXPECT_THAT(SharesOfFinished(), Each("0%"));
    AllAtOnce(from(0, 5), [&](ClassPupil& pupil) { pupil.HandInAll(FinishedSong()); });
    EXPECT_THAT(SharesOfFinished(), Each("25%"));
    AllAtOnce(from(20, 25), [&](ClassPupil& pupil) { pupil.SignUp(), pupil.JoinBy(code); });
    EXPECT_THAT(SharesOfFinished(), Each("20%"));
    AllAtOnce(from(5, 25), [&](ClassPupil& pupil) { pupil.HandInAll(FinishedSong()); });
    EXPECT_THAT(SharesOfFinished(), Each("100%"));
    fingers.Tap("", Open);
    EXPECT_EQ(GroupFingers::Rows().size(), pupils.size());
    EXPECT_GT(vandal.CallsSoFar(), 10);
}
