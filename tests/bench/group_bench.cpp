#include <numeric>

#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/screen/group_page_view.h"
#include "game/groups/screen/user_groups_screen.h"
#include "tests/bench/bench.h"
#include "tests/bench/frame_cost.h"
#include "tests/driver/classroom.h"

namespace {
constexpr int Runs = 3;
using ECategory = UserGroupsScreen::ECategory;

// A teacher before the list of groups, one of which has 35 students, 30 tasks and all results.
struct FullClass {
    Player player;
    TestBackend backend;
    std::vector<std::string> answers;
    std::vector<double> frameTimes;
    bool withTriangles = false;
    Batch batch;

    explicit FullClass(EBackendKind kind) : backend(kind) {
        player.GoToHub();
        Classroom room(backend, *ServerManager::Instance()->GetUserId(), "Class 3b", "K7M2QX");
        room.FillUp();
        answers.push_back(backend.Read(room.Node()).Root().Serialized());
        for (const std::string& id : room.Students()) answers.push_back(backend.Read("playerStats/" + id).Root().Serialized());
        SaveManager::Instance()->SetStudyGroupTeacher(true);
        ServerStudyGroupManager::Instance()->ReadDatabase();
        UserGroupsScreen::Instance()->Open();
        GroupFingers(player).Settle();
    }

    // The frame of a tap, and all that follow until nothing connects any more.
    void Measure(std::function<void()> tap) {
        do {
            const double start = ThreadSeconds();
            if (tap) std::exchange(tap, nullptr)();
            player.Frames();
            const double time = ThreadSeconds() - start;
            frameTimes.push_back(time + (withTriangles ? SecondsForTriangles(batch) : 0));
        } while (IsAnyOpen<ServerConnectorPopUp>());
    }

    void OpenFirstRow() { Measure(GroupFingers::Page().rows.at(0).actions.back().onTap); }

    void OpenGroup() {
        OpenFirstRow();
        if (UserGroupsScreen::Instance()->GetCurrentGroupMemberCount() != 35) throw std::runtime_error("the class isn't whole");
    }

    void LookAround() {
        UserGroupsScreen& screen = *UserGroupsScreen::Instance();
        for (int kind = 0; kind < 3; ++kind) {
            Measure([&] { screen.OnCategory(ECategory::GroupTasks); });
            Measure(GroupFingers::Page().options.at(kind).onTap);
            OpenFirstRow();
        }
        Measure([&] { screen.OnCategory(ECategory::GroupDashboard); });
        for (float position = 1; position > 0; position -= 0.05f) Measure([&] { screen.View().SetPosition(position); });
        OpenFirstRow();
    }
};
}  // namespace

// The game's own work: the server has threads of its own, which don't count.
BENCH(groupOpen, 5) {
    Comparison fastest{1e9, 1e9};
    for (int run = 0; run < Runs; ++run) {
        FullClass room(EBackendKind::ServerOnSqlite);
        room.OpenGroup();
        const double start = ThreadSeconds();
        for (const std::string& answer : room.answers) benchmark::DoNotOptimize(JsonDocument(answer));
        fastest.againstSeconds = std::min(fastest.againstSeconds, ThreadSeconds() - start);
        fastest.measuredSeconds = std::min(fastest.measuredSeconds, std::reduce(room.frameTimes.begin(), room.frameTimes.end()));
    }
    return fastest;
}

// While the group opens, and on the first visit to its lists, results and statistics. On a shared device, whose backend works
// inside these frames, but reads the class itself on a thread.
BENCH(groupWorstFrame, 1) {
    double worst = 1e9;
    for (int run = 0; run < Runs; ++run) {
        FullClass room(EBackendKind::Embedded);
        room.withTriangles = true;
        room.OpenGroup();
        room.LookAround();
        worst = std::min(worst, std::ranges::max(room.frameTimes));
    }
    return {worst, Time::FrameSeconds};
}
