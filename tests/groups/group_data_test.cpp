/*
 * Drives the study group manager against a test backend and compares what it reports, what it
 * lists and what is stored. Become starts a session under another name, Do starts a job and waits
 * for its result, and Group() and Stored() then show the two sides. Direct writes to the backend
 * play another device, while trouble, nextCalls and intercept disturb the line. The members code
 * and practiceId are shared by the helpers: MakeClass sets the first and HandOutAll the second,
 * and both outlast a change of player.
 */
#include "backend/core/backend_core.h"
#include "game/core/context/game_controller.h"
#include "game/core/util/json_utils.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/practice/options/practice_preset.h"
#include "game/progression/statistics/server_player_statistics.h"
#include "tests/core/save/save_fixture.h"

using enum EGroupResult;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {
// A group is stored under its name, not under its groupId. A later group of the same name
// therefore lies at the same path, and only the groupId tells the two apart.
constexpr const char *Class = "Class 3b", *Node = "studyGroups/Class 3b";

// Fetches the instance at each call, so no test holds on to a manager across the restarts.
ServerStudyGroupManager& Groups() { return *ServerStudyGroupManager::Instance(); }

// The tempo serves as the mark by which tests recognise a song: 100 is what the teacher hands out,
// 77 mostly a student's work, 60 a version that must not win.
SequencerSong SongAt(float tempo) {
    SequencerSong song{{.songLengthBars = 2, .activeTracks = 1, .tempo = tempo}, {{"Piano_Upright", 1, 0.8f}}};
    song.songTracksData[0].AddNote({0, 9, 4});
    return song;
}

MusicCollaborationData ComposeTask(const std::string& name, float tempo = 100) {
    MusicCollaborationData task;
    task.Create(EMusicCollaborationType::StudyComposeTask, EMusicCollaborationEditType::FreeEdit);
    task.name = name;
    task.SetSong(SongAt(tempo));
    return task;
}

// Two tasks with one name and different runs differ in content, which the test of saved tasks
// uses. The uniqueId stays empty here, so the tests read it from the group after the task is
// created.
TeacherTaskPracticeData PracticeTask(const std::string& name, int runs = 2) {
    TeacherTaskPracticeData task;
    task.name = name;
    task.SetRequiredRuns(runs);
    task.SetPreset({});
    return task;
}

// Each player has a device of their own.
class GroupDataTest : public SaveTest {
protected:
    void SetUp() override {
        // Has to be kept before the first Become, which replaces dataFolder with a folder below
        // it. Otherwise the second player's folder would lie inside the first one's.
        m_Folder = player.settings.dataFolder;
        Become("teacher");
        Save().SetStudyGroupTeacher(true);
    }
    // Account and folder change only after Quit, so no running session sees half of the change.
    // Calling it with the current name restarts the same player on the same folder, which is how
    // tests check what outlasts a session. The closing Result only waits, and its value is
    // dropped.
    void Become(const std::string& name) {
        player.Quit();
        account = name;
        player.settings.dataFolder = m_Folder + "/" + name;
        RestartOnline();
        Groups().ReadDatabase();
        Settle();
        Result();
    }
    // A job runs over several frames, so LastResult counts only once the manager is neither
    // occupied nor busy. Running out of time marks the test as failed but does not end it.
    EGroupResult Result() {
        EXPECT_TRUE(player.WaitUntil([] { return !Groups().IsOccupied() && !Groups().IsBusy(); }, 120));
        return Groups().LastResult();
    }
    // type_identity_t keeps the arguments out of the deduction, so the job's own signature sets
    // the types and a literal or a braced list converts to them. The converted temporaries live
    // until Do returns, which is after the job has ended, so a job that takes references may use
    // them throughout.
    template <class... Parameters, class Manager>
    EGroupResult Do(Routine (Manager::*job)(Parameters...), std::type_identity_t<Parameters>... arguments) {
        (Groups().*job)(arguments...);
        return Result();
    }
    // GoogleTest allows ASSERT_EQ only in functions that return void, so the new group's code goes
    // into a member. A failed assertion leaves this helper, not the test that called it.
    void MakeClass() {
        ASSERT_EQ(Do(&Manager::CreateGroup, Class, "Mondays"), Done);
        code = Groups().GetGroupByName(Class)->groupId;
    }
    // Leaves the test running as the new member. It also hides the free function that joins texts,
    // which is why the tests write ::Join for that one.
    void Join(const std::string& name) {
        Become(name);
        ASSERT_EQ(Do(&Manager::JoinGroup, code), Done);
    }
    // Has the name of the song that HandOutAll gives out, so handing it in finds the student's
    // copy. Needs code to be set first.
    MusicCollaborationData Work(float tempo) const {
        MusicCollaborationData work = ComposeTask("Rain", tempo);
        work.groupId = code;
        return work;
    }
    // The mistakes travel through the GameController and not as an argument, so they are set
    // between activating the run and pushing it. The result is dropped; a test that needs it asks
    // LastResult afterwards.
    void FinishRun(int run, int mistakes) {
        Groups().ActivateStudentPracticeRunResults({run, code, practiceId});
        GameController::Instance()->currentMistakes = mistakes;
        Groups().PushStudentResultsTaskPractice();
        Result();
    }
    // Creates one task of each kind: the song "Rain", the practice "Steps" and the library song 2.
    // The removal tests refer to them by exactly these values.
    void HandOutAll() {
        ASSERT_EQ(Do(&Manager::CreateCollaboration, code, ComposeTask("Rain")), Done);
        ASSERT_EQ(Do(&Manager::CreateTeacherTaskPractice, code, PracticeTask("Steps")), Done);
        ASSERT_EQ(Do(&Manager::CreateTeacherTaskCompleteSong, code, 2, "Sing along"), Done);
        practiceId = Group()->practiceTasks.at(0)->uniqueId;
    }
    // Looks the group up anew each time and gives null once the manager has dropped it, so tests
    // use it as a yes or no as well.
    GroupPtr Group() const { return Groups().GetGroupData(code); }
    // The statistics have a manager with busy flags of its own, so Result would not wait for them.
    bool SeesStatisticsOf(const std::string& name) {
        ServerPlayerStatistics& statistics = *ServerPlayerStatistics::Instance();
        statistics.LoadPlayerData({IdOf(name)});
        EXPECT_TRUE(player.WaitUntil([&] { return !statistics.IsOccupied() && !statistics.IsBusy(); }, 120));
        return statistics.GetPlayerData(IdOf(name)) != nullptr;
    }
    std::string IdOf(const std::string& name) { return backend.UserIdOf(name + "@pupils.invalid"); }
    // Counts the direct children of a place below the group. The path is appended as it stands, so
    // it begins with a slash, or is empty for the group itself.
    size_t Stored(const std::string& path) { return backend.Read(Node + path).Root().Size(); }

    // Runs the job with its first call failing, then its second, and so on, until it has got through undisturbed.
    void FailEachCall(const std::function<EGroupResult()>& job, const std::function<void()>& expectNothingDone) {
        for (int failing = 0;; ++failing) {
            SCOPED_TRACE(failing);
            // Comes before the counter is installed, so that calls made while settling are not
            // counted as the job's.
            Settle();
            int calls = 0;
            // Exactly one call fails in a round: with failing at 2, calls 0 and 1 get through, the
            // third fails and later ones work again. The lambda refers to the local counter, so it
            // is taken out before the round ends.
            backend.trouble = [&](const BackendRequest&) { return calls++ == failing ? ELineTrouble::Fail : ELineTrouble::None; };
            const EGroupResult result = job();
            backend.trouble = nullptr;
            // If the very first call may fail and the job still reports Done, the failure was
            // swallowed.
            ASSERT_TRUE(failing > 0 || result != Done);
            if (result == Done) return;
            ASSERT_EQ(result, Failed);
            // Ends the loop for a job that would never get through.
            ASSERT_LT(failing, 10);
            expectNothingDone();
        }
    }

    using Manager = ServerStudyGroupManager;
    std::string code, practiceId;

private:
    std::string m_Folder;
};
}  // namespace

TEST_F(GroupDataTest, ARunOutlastsTheSessionThatANewPasswordEnds) {
    MakeClass();
    HandOutAll();
    Join("anna");
    backend.Core().SetPassword("anna@pupils.invalid", Password);
    // The session has ended by now, so the result has to wait on the device until the restart
    // below.
    FinishRun(1, 2);
    RestartOnline();
    Groups().ReadDatabase();
    Settle();
    Result();
    // The children of results are students, each with their runs below, so this 1 is Anna and not
    // a count of runs.
    EXPECT_EQ(Stored("/taskPractice/" + practiceId + "/results"), 1u);
}

TEST_F(GroupDataTest, NamesOfOneKeyAreOneGroup) {
    // Blanks at the ends go, inner ones stay, repeated underscores shrink to one, and letters of
    // other scripts are kept. A name of nothing but signs leaves an empty key.
    for (const auto& [name, key] : std::map<std::string, std::string>{
             {"  a  b ", "a  b"}, {"__a*_b__", "_a_b_"}, {"3.b/é€", "3bé"}, {"音楽", "音楽"}, {" .#? ", ""}}) {
        EXPECT_EQ(Manager::SanitizeServerPath(name), key);
    }
    MakeClass();
    EXPECT_THAT(backend.ReadRecord(Node), ElementsAre(testing::Pair("description", "Mondays"), testing::Pair("groupId", code),
                                                      testing::Pair("name", Class), testing::Pair("ownerId", IdOf("teacher"))));
    Become("other");
    // The blank and the dot drop out, which leaves "Class 3b" and so the place of the teacher's
    // group.
    EXPECT_EQ(Do(&Manager::CreateGroup, " Class 3.b", ""), NameTaken);
    EXPECT_EQ(Do(&Manager::CreateGroup, "sexy class", ""), Refused);
    EXPECT_THAT(Groups().BaseGroups(), IsEmpty());
}

TEST_F(GroupDataTest, RecordsKeepTheirStoredForm) {
    TeacherTaskPracticeData task = PracticeTask("Steps", 3);
    task.SetPreset({.theme = ELevelType::Chord, .scaleKey = Note::G1, .tempo = 92.5f, .patternIndex = 2});
    // Numbers are stored as texts too. The pattern index goes to melodyPatternIndex while
    // intervalDegreeIndex stays at -1, and the scale key is the number 7 with key left empty.
    EXPECT_EQ(
        ToJson(task),
        R"({"uniqueId":"","timestamp":"","runsRequired":"3","groupId":"","name":"Steps","description":"","gameType":"Chord",)"
        R"("difficulty":"Easy","instrument":"Piano_Upright","scale":"Major","key":"","timeSignature":"FourByFour",)"
        R"("tempo":"92.5","scaleNoteAmount":"0","scaleNoteType":"0","melodyPatternIndex":"2","intervalDegreeIndex":"-1",)"
        R"("scaleKey":"7"})");
    // A filled key wins over scaleKey, which still says 7 here. A decimal comma is read like a
    // point, and fewer than one required run counts as one.
    task.key = "Minor_A", task.tempo = "1,5", task.runsRequired = "0";
    EXPECT_EQ(task.ScaleKey(), Note::A1);
    EXPECT_EQ(task.Tempo(), 1.5f);
    EXPECT_EQ(task.RunsRequired(), 1);

    MusicCollaborationData copy = ComposeTask("Rain");
    copy.AddMember("anna");
    copy.SetMemberSubmitted("anna");
    EXPECT_EQ(copy.memberData, R"({"array":[{"memberId":"anna","trackNumber":"","isSubmitted":"True"}]})");
    // Exchanges two track slots, so the song reads back right only if it does not depend on the
    // slot its track lies in.
    std::swap(copy.jsonTrackData[0], copy.jsonTrackData[2]);
    const auto read = FromJson<MusicCollaborationData>(ToJson(copy));
    EXPECT_TRUE(read->IsMemberSubmitted("anna") && !read->IsMemberSubmitted("ben"));
    EXPECT_EQ(read->Song()->songTracksData.at(0).Notes(), SongAt(100).songTracksData[0].Notes());
}

TEST_F(GroupDataTest, WhatCannotBeReadCostsOnlyItself) {
    UserGroupBaseData group;
    // Each entry breaks in a different place. Two of the three song keys are numbers and two tasks
    // remain; the practice with unreadable content and the one with results alone both fall away,
    // and "good" stays.
    group.Load(JsonDocument(R"({"groupId":"ABC123","members":{"anna":""},
        "collaboration":{"c":{"name":"Rain","memberData":"[","jsonMainData":"?","collaborationType":"Other"}},
        "taskCompleteSong":{"2":"5","x":"6","3":"soon"},
        "taskPractice":{"bad":{"contentData":"{"},"orphan":{"results":{"anna":{"r":{"run":"1"}}}},
                        "good":{"contentData":"{\"tempo\":\"1,5\"}","results":{"anna":{"a":{"run":"1","mistakes":"4"},
                                                                      "b":{"run":"1","mistakes":"x","playTime":"1,5"}}}}}})")
                   .Root());
    EXPECT_THAT(group.songTasks, SizeIs(2));
    ASSERT_THAT(group.practiceTasks, SizeIs(1));
    EXPECT_EQ(group.practiceTasks[0]->tempo, "1.5");
    // Both runs say number 1 and carry no practiceRunId, so one remains. Its play time of 1.5 is
    // that of "b", whose unreadable mistakes did not cost the run.
    ASSERT_THAT(group.practiceTasks[0]->GetStudentResults("anna"), SizeIs(1));
    EXPECT_EQ(group.practiceTasks[0]->GetStudentResults("anna")[0].playTime, 1.5f);
    const CollaborationPtr copy = group.GetCollaborationWithId("c");
    // The copy itself survives with no members, no song and MaxCount as its type.
    EXPECT_TRUE(!copy->HasMember() && !copy->Song() && copy->CollaborationType() == EMusicCollaborationType::MaxCount);
}

TEST_F(GroupDataTest, EachSeesOnlyWhatIsTheirsAndALateStudentGetsTheTeachersSong) {
    MakeClass();
    Join("anna");
    EXPECT_EQ(Do(&Manager::JoinGroup, code), NameTaken);
    Become("teacher");
    HandOutAll();
    Become("anna");
    EXPECT_EQ(Do(&Manager::ModifyCollaborationTracks, code, Work(77)), Done);
    FinishRun(2, 5);
    // Anna holds the group but does not own it, so she is refused. The stranger further down gets
    // GroupGone instead, even for a group that exists.
    EXPECT_EQ(Do(&Manager::CreateTeacherTaskCompleteSong, code, 3, ""), Refused);
    EXPECT_EQ(Do(&Manager::RemoveTeacherTaskPractice, code, practiceId), Refused);
    EXPECT_EQ(Do(&Manager::DeleteGroup, code), Refused);

    Become("stranger");
    EXPECT_THAT(Groups().BaseGroups(), IsEmpty());
    EXPECT_EQ(Do(&Manager::LoadStudyGroupData, code), GroupGone);
    // Picks a code that is certain to differ from the real one, whatever code the class was given.
    EXPECT_EQ(Do(&Manager::JoinGroup, code == "AAAAAA" ? "BBBBBB" : "AAAAAA"), GroupGone);
    EXPECT_EQ(Do(&Manager::RemoveFromGroup, code, IdOf("anna")), GroupGone);
    backend.Write("playerStats/" + IdOf("anna"), {{"playerName", "Anna"}});
    EXPECT_FALSE(SeesStatisticsOf("anna"));

    Join("benno");
    backend.Write("playerStats/" + IdOf("benno"), {{"playerName", "Benno"}});
    // The same question was refused to the stranger. Sharing a group is what opens Anna's
    // statistics, and leaving it closes them again at the end of the test.
    EXPECT_TRUE(SeesStatisticsOf("anna"));
    // He sees the teacher's copy and his own, but not Anna's.
    EXPECT_THAT(Group()->Collaborations(), SizeIs(2));
    // Anna has already handed in 77, so a copy taken from any song but the teacher's could show
    // here.
    EXPECT_EQ(Group()->GetCollaborationOfMember("Rain", IdOf("benno"))->Song()->songMainData.tempo, 100);
    EXPECT_THAT(Group()->practiceTasks.at(0)->GetStudentResults(IdOf("anna")), IsEmpty());
    EXPECT_EQ(Group()->songTasks.at(0)->description, "Sing along");

    Become("teacher");
    const CollaborationPtr annas = Group()->GetCollaborationOfMember("Rain", IdOf("anna"));
    EXPECT_TRUE(annas->IsMemberSubmitted());
    EXPECT_EQ(annas->Song()->songMainData.tempo, 77);
    const PracticeTaskPtr practice = Group()->practiceTasks.at(0);
    EXPECT_EQ(practice->GetStudentResults(IdOf("anna")).at(0).mistakes, 5);
    // Anna's run bears number 2 of the 2 required and Benno has none, so one of two students gives
    // 50.
    EXPECT_EQ(practice->GetTotalCompletionRate(2), 50);
    EXPECT_EQ(Do(&Manager::RemoveFromGroup, code, IdOf("anna")), Done);
    // The pointer dates from before the removal, so the object already handed out has to lose her
    // results as well.
    EXPECT_EQ(practice->GetTotalCompletionRate(1), 0);
    EXPECT_EQ(Groups().GetCreatedCollaborationCount(code, "Rain", EMusicCollaborationType::StudyComposeTask), 1);

    Become("anna");
    EXPECT_THAT(Groups().BaseGroups(), IsEmpty());
    EXPECT_EQ(Do(&Manager::LoadStudyGroupData, code), GroupGone);
    EXPECT_FALSE(SeesStatisticsOf("benno"));
}

TEST_F(GroupDataTest, AHandOutAndItsRemovalReachWhoHasJoinedSinceTheLastLoad) {
    MakeClass();
    // Adds a member behind the manager's back. Handing out therefore has to look at the stored
    // members, not only at those in its list.
    backend.Write(Node, {{"members/late", ""}});
    HandOutAll();
    EXPECT_TRUE(Group()->IsCollaborationWithMemberId("Rain", "late"));
    // The teacher's own copy is the one stored without memberData.
    EXPECT_FALSE(backend.ReadRecord(::Join(Node, "/collaboration/", Group()->GetCollaborationWithName("Rain")->uniqueId))
                     .contains("memberData"));
    EXPECT_EQ(Do(&Manager::CreateCollaboration, code, ComposeTask("Rain")), NameTaken);
    EXPECT_EQ(Do(&Manager::CreateTeacherTaskPractice, code, PracticeTask("Steps")), NameTaken);

    // This copy is unknown to the manager and has a name only. The removal has to find it in the
    // store by that name, or the count of five below would be six.
    backend.Write(Node, {{"collaboration/later/name", "Rain"}});
    EXPECT_EQ(Do(&Manager::RemoveServerCollaboration, code, "Rain"), Done);
    EXPECT_EQ(Do(&Manager::RemoveTeacherTaskPractice, code, practiceId), Done);
    EXPECT_EQ(Do(&Manager::RemoveTeacherTaskCompleteSong, code, 2), Done);
    EXPECT_EQ(Stored(""), 5u) << "its four texts and the members";
    EXPECT_TRUE(Group()->Collaborations().empty() && Group()->songTasks.empty() && Group()->practiceTasks.empty());
    EXPECT_EQ(Do(&Manager::CreateCollaboration, code, ComposeTask("Snow")), Done);
    EXPECT_EQ(Do(&Manager::DeleteGroup, code), Done);
    EXPECT_TRUE(!Group() && Stored("") == 0);
    // Deleting the group also has to clear the song from the player's save, though it was never
    // removed as a task.
    EXPECT_EQ(SaveManager::Instance()->GetCreatedCollaborations().find("Snow"), std::string::npos);
}

TEST_F(GroupDataTest, WhereverTheLineFailsNothingCountsAsDoneAndNoWorkIsLost) {
    FailEachCall([&] { return Do(&Manager::CreateGroup, Class, ""); },
                 [&] { EXPECT_TRUE(Groups().BaseGroups().empty() && Stored("") == 0); });
    code = Groups().GetGroupByName(Class)->groupId;
    // The draft may go only once the song has been handed out, so each failed round checks that it
    // is still there.
    Groups().AddSavedCollaboration(Work(100));
    FailEachCall([&] { return Do(&Manager::CreateCollaboration, code, Work(100)); },
                 [&] { EXPECT_TRUE(Group()->Collaborations().empty() && Groups().GetSavedCollaborations(code).size() == 1); });
    EXPECT_THAT(Groups().GetSavedCollaborations(code), IsEmpty());
    FailEachCall([&] { return Do(&Manager::CreateTeacherTaskPractice, code, PracticeTask("Steps")); },
                 [&] { EXPECT_THAT(Group()->practiceTasks, IsEmpty()); });
    FailEachCall([&] { return Do(&Manager::CreateTeacherTaskCompleteSong, code, 2, ""); },
                 [&] { EXPECT_THAT(Group()->songTasks, IsEmpty()); });
    practiceId = Group()->practiceTasks.at(0)->uniqueId;

    Become("anna");
    // Joining counts as Done once the membership is stored, even if a later call fails. The loop
    // stops in that round, with Anna a member but without a copy of the song; the next load makes
    // up for it and the count goes from 1 to 2.
    FailEachCall([&] { return Do(&Manager::JoinGroup, code); },
                 [&] { EXPECT_FALSE(Groups().IsExistGroupMemberInGroupId(code, IdOf("anna"))); });
    EXPECT_EQ(Stored("/collaboration"), 1u) << "the line failed right behind the joining";
    EXPECT_EQ(Do(&Manager::LoadStudyGroupData, code), Done);
    EXPECT_EQ(Stored("/collaboration"), 2u);

    // The saved work must outlast each failed round with its tempo of 77, and goes only when the
    // song has been handed in.
    Groups().AddSavedCollaboration(Work(77));
    FailEachCall([&] { return Do(&Manager::ModifyCollaborationTracks, code, Work(77)); },
                 [&] {
                     EXPECT_FALSE(Group()->GetCollaborationOfMember("Rain", IdOf("anna"))->IsMemberSubmitted());
                     EXPECT_EQ(Groups().GetSavedCollaborations(code).at(0)->Song()->songMainData.tempo, 77);
                 });
    EXPECT_THAT(Groups().GetSavedCollaborations(code), IsEmpty());

    Become("teacher");
    FailEachCall([&] { return Do(&Manager::RemoveFromGroup, code, IdOf("anna")); },
                 [&] { EXPECT_THAT(Group()->Members(), SizeIs(1)); });
    FailEachCall([&] { return Do(&Manager::DeleteGroup, code); }, [&] { EXPECT_TRUE(Group()); });
}

TEST_F(GroupDataTest, AfterALostAnswerTheSecondTryEndsAsDoneAndMakesNothingTwice) {
    // Expects three different answers to the same request. The first try is stored but hears
    // nothing, the second finds its own trace and ends as Done, and the third is a new request for
    // a name in use.
    const auto tryThrice = [&](const std::function<EGroupResult()>& job) {
        backend.trouble = [](const BackendRequest& call) {
            // Only writes below studyGroups lose their answer, so the job can still read what it
            // needs.
            return call.IsWrite() && call.path.starts_with("studyGroups") ? ELineTrouble::LoseAnswer : ELineTrouble::None;
        };
        EXPECT_EQ(job(), Failed);
        backend.trouble = nullptr;
        EXPECT_EQ(job(), Done);
        EXPECT_EQ(job(), NameTaken);
    };
    tryThrice([&] { return Do(&Manager::CreateGroup, Class, ""); });
    ASSERT_THAT(Groups().BaseGroups(), SizeIs(1));
    code = Groups().GetGroupByName(Class)->groupId;
    Groups().AddSavedCollaboration(Work(100));
    tryThrice([&] { return Do(&Manager::CreateCollaboration, code, Work(100)); });
    tryThrice([&] { return Do(&Manager::CreateTeacherTaskPractice, code, PracticeTask("Steps")); });
    EXPECT_THAT(Groups().GetSavedCollaborations(code), IsEmpty());
    EXPECT_EQ(Stored("/collaboration") + Stored("/taskPractice"), 2u);

    // The name alone matches, with no song behind it, so it cannot pass for the trace of an
    // earlier try.
    backend.Write(Node, {{"collaboration/elsewhere/name", "Snow"}});
    EXPECT_EQ(Do(&Manager::CreateCollaboration, code, ComposeTask("Snow")), NameTaken) << "it is another song";

    Become("anna");
    tryThrice([&] { return Do(&Manager::JoinGroup, code); });
    EXPECT_TRUE(Group()->IsCollaborationWithMemberId("Rain", IdOf("anna")));
}

TEST_F(GroupDataTest, ALargeSongReachesAWholeClass) {
    MakeClass();
    Join("anna");
    for (int student = 0; student < 34; ++student) backend.Write(Node, {{::Join("members/", student), ""}});
    Become("teacher");
    MusicCollaborationData task = ComposeTask("Rain");
    // Trailing blanks leave the JSON valid. With Anna and 34 others, 35 copies and the teacher's
    // come to about nine million characters, far more than any other test sends.
    task.jsonTrackData[0].append(250'000, ' ');
    EXPECT_EQ(Do(&Manager::CreateCollaboration, code, task), Done);
    Become("anna");
    Do(&Manager::LoadStudyGroupData, code);
    EXPECT_TRUE(Group()->IsCollaborationWithMemberId("Rain", IdOf("anna")));
}

TEST_F(GroupDataTest, RunsThatWaitKeepTheirOwnNumbersAndGoOutWithTheNextConnection) {
    MakeClass();
    HandOutAll();
    Join("anna");
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Fail; };
    // Both runs claim number 1, yet neither may replace the other. They count as two, arrive as
    // two records, and 2 of 2 required runs for one student make 100.
    for (const int mistakes : {3, 0}) FinishRun(1, mistakes);  // begun from a list that knew of none
    EXPECT_EQ(Group()->practiceTasks.at(0)->GetStudentRunCount(IdOf("anna")), 2);
    backend.trouble = nullptr;
    Groups().ReadDatabase();
    Result();
    EXPECT_EQ(Stored("/taskPractice/" + practiceId + "/results/" + IdOf("anna")), 2u);
    EXPECT_EQ(Group()->practiceTasks.at(0)->GetTotalCompletionRate(1), 100);
}

TEST_F(GroupDataTest, ARunThatWaitedCountsBesideTheOneOfAnotherDevice) {
    MakeClass();
    HandOutAll();
    Join("anna");
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Fail; };
    FinishRun(1, 3);
    backend.trouble = nullptr;
    const std::string results = ::Join(Node, "/taskPractice/", practiceId, "/results/", IdOf("anna"));
    // Has the same number as the run still waiting but another practiceRunId, so the two are
    // different runs and both count.
    backend.Write(results + "/other", {{"run", "1"}, {"practiceRunId", "elsewhere"}});
    Do(&Manager::LoadStudyGroupData, code);
    EXPECT_EQ(Group()->practiceTasks.at(0)->GetStudentRunCount(IdOf("anna")), 2);
    // The numbers are now 3, 1 and 1, and the count is three. Reading the highest first must not
    // push the other two beyond it.
    backend.Write(results + "/0", {{"run", "3"}, {"practiceRunId", "later"}});  // it is read first
    Do(&Manager::LoadStudyGroupData, code);
    EXPECT_EQ(Group()->practiceTasks.at(0)->GetStudentRunCount(IdOf("anna")), 3);
}

TEST_F(GroupDataTest, ARemovedStudentWhoStillHoldsTheGroupWritesNothingAndLosesIt) {
    MakeClass();
    HandOutAll();
    Join("anna");
    const std::string copy = ::Join(Node, "/collaboration/", Group()->GetCollaborationOfMember("Rain", IdOf("anna"))->uniqueId);
    // Taken before the removal, so that the comparison at the end shows any field a late write
    // would have changed.
    const auto before = backend.ReadRecord(copy);
    Groups().AddSavedCollaboration(*Group()->GetCollaborationOfMember("Rain", IdOf("anna")));
    // A value of nullopt deletes the entry. Anna's own list still holds the group until her next
    // job finds out.
    backend.Write(Node, {{"members/" + IdOf("anna"), std::nullopt}});
    FinishRun(1, 0);
    EXPECT_FALSE(Group());
    EXPECT_TRUE(UserSongManager::Instance()->IsExistsMySong("Rain")) << "she has begun it";
    EXPECT_EQ(Do(&Manager::ModifyCollaborationTracks, code, Work(77)), GroupGone);
    EXPECT_EQ(Stored("/taskPractice/" + practiceId + "/results"), 0u);
    EXPECT_EQ(backend.ReadRecord(copy), before);
}

TEST_F(GroupDataTest, ARunsResultWaitsOverARestartAndArrivesOnce) {
    MakeClass();
    HandOutAll();
    Join("anna");
    const std::string results = "/taskPractice/" + practiceId + "/results/" + IdOf("anna");
    // Run 1 reaches the store without the device learning of it, so it stays in the queue. Run 2
    // then fails outright and is not stored at all.
    backend.trouble = [](const BackendRequest& call) {
        return call.path.starts_with("studyGroups") ? ELineTrouble::LoseAnswer : ELineTrouble::None;
    };
    FinishRun(1, 3);
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Fail; };
    FinishRun(2, 0);
    EXPECT_EQ(Group()->practiceTasks.at(0)->GetStudentRunCount(IdOf("anna")), 2) << "she has played them";
    backend.trouble = nullptr;
    // Answers each write that carries run 1 with an error, while other calls go on as usual. Run 2
    // must still get out, which makes two with the run 1 stored earlier.
    backend.intercept = [](const BackendRequest& call) {
        const bool isFirst = call.IsWrite() && call.value.find(R"("run":"1")") != std::string::npos;
        return isFirst ? std::optional(BackendResponse{.error = "there is no room"}) : std::nullopt;
    };
    Do(&Manager::LoadStudyGroupData, code);
    EXPECT_EQ(Stored(results), 2u) << "one that has to wait holds up no other";
    backend.intercept = {};

    Become("anna");
    // Run 1 can be sent again now and must land on its own record instead of making a third.
    EXPECT_EQ(Stored(results), 2u);
    EXPECT_EQ(Group()->practiceTasks.at(0)->GetStudentRunCount(IdOf("anna")), 2);
    backend.calls.clear();
    Do(&Manager::LoadStudyGroupData, code);
    // With both runs delivered nothing is waiting any more, so a further load writes nothing to
    // the groups.
    EXPECT_EQ(
        std::ranges::count_if(backend.calls, [](const auto& call) { return call.IsWrite() && call.path.starts_with("study"); }),
        0);
}

TEST_F(GroupDataTest, WhatIsMeantForAnOldGroupSparesTheNewOneOfItsName) {
    MakeClass();
    HandOutAll();
    Join("anna");
    const JsonDocument old = backend.Read(Node);
    // The heir has the old group's name, owner and contents and differs in groupId and
    // description. A job that checks anything but the groupId would take it for the old one.
    StoreChanges heir{{"groupId", "NEW234"}, {"ownerId", IdOf("teacher")}, {"name", Class}, {"description", ""}};
    for (const char* same : {"members", "collaboration", "taskPractice", "taskCompleteSong"})
        heir.emplace(same, old.Root()[same]);

    const auto expectSpared = [&](const std::map<std::string, std::function<EGroupResult()>>& jobs) {
        // The map runs its jobs in the alphabetical order of their names, not in the order they
        // are written in.
        for (const auto& [name, job] : jobs) {
            SCOPED_TRACE(name);
            // Each job loses the old group, so the store and the manager's list are both set back
            // before the next one.
            backend.Write("studyGroups", {{Class, old.Root()}});
            Groups().RestartDatabaseRead();
            Groups().ReadDatabase();
            Result();
            // Another device is faster, by as little as can be.
            backend.intercept = [&](const BackendRequest& call) {
                // Waits for the job's first write, so the group is exchanged after the job has
                // read and before it changes anything.
                if (call.IsWrite() && call.path.starts_with("studyGroups")) {
                    backend.intercept = {};
                    backend.Write("studyGroups", {{Class, StoreValue(heir)}});
                }
                // No response of its own lets the call go on to the store, where it now meets the
                // heir.
                return std::optional<BackendResponse>();
            };
            // The old group is gone either way, which is all that a deletion asks for. The heir
            // still has to remain.
            EXPECT_EQ(job(), name == "delete" ? Done : GroupGone);
            EXPECT_TRUE(!Group() && Groups().GetGroupData("NEW234")) << "the list is right";
            // Compares the whole record, so a single field written into the heir would show.
            EXPECT_EQ(backend.Read(Node).Root().Serialized(), StoreValue(heir).AsJson());
        }
    };
    Groups().AddSavedCollaboration(Work(77));
    expectSpared({{"open", [&] { return Do(&Manager::CheckStudyGroupExist, code); }},
                  {"hand in", [&] { return Do(&Manager::ModifyCollaborationTracks, code, Work(77)); }},
                  {"end a run", [&] { return FinishRun(1, 0), Groups().LastResult(); }}});
    EXPECT_THAT(Groups().GetSavedCollaborations(code), SizeIs(1)) << "nobody has taken the song";

    Become("teacher");
    expectSpared({{"compose", [&] { return Do(&Manager::CreateCollaboration, code, ComposeTask("Snow")); }},
                  {"practice", [&] { return Do(&Manager::CreateTeacherTaskPractice, code, PracticeTask("Scales")); }},
                  {"song", [&] { return Do(&Manager::CreateTeacherTaskCompleteSong, code, 3, ""); }},
                  {"no compose", [&] { return Do(&Manager::RemoveServerCollaboration, code, "Rain"); }},
                  {"no practice", [&] { return Do(&Manager::RemoveTeacherTaskPractice, code, practiceId); }},
                  {"no song", [&] { return Do(&Manager::RemoveTeacherTaskCompleteSong, code, 2); }},
                  {"no member", [&] { return Do(&Manager::RemoveFromGroup, code, IdOf("anna")); }},
                  {"delete", [&] { return Do(&Manager::DeleteGroup, code); }}});
}

TEST_F(GroupDataTest, AGroupThatIsMadeAnewTakesThePlaceOfTheOldOneInTheList) {
    MakeClass();
    for (const bool isAnswerLost : {false, true}) {
        // The manager is not told, so its list still holds the group with the old groupId.
        backend.Write("studyGroups", {{Class, std::nullopt}});  // on another device
        if (isAnswerLost) {
            backend.trouble = [](const BackendRequest& call) {
                return call.IsWrite() ? ELineTrouble::LoseAnswer : ELineTrouble::None;
            };
            // The new group is stored although the job reports Failed. The next call has to adopt
            // it, and the list must end up with the stored groupId and no second entry.
            EXPECT_EQ(Do(&Manager::CreateGroup, Class, ""), Failed);
            backend.trouble = nullptr;
        }
        EXPECT_EQ(Do(&Manager::CreateGroup, Class, ""), Done);
        ASSERT_THAT(Groups().BaseGroups(), SizeIs(1));
        EXPECT_EQ(Groups().BaseGroups()[0]->groupId, backend.ReadRecord(Node)["groupId"]);
    }
}

TEST_F(GroupDataTest, WhoHasJustJoinedLosesAGroupThatIsGone) {
    MakeClass();
    Join("anna");
    backend.Write("studyGroups", {{Class, std::nullopt}});
    EXPECT_EQ(Do(&Manager::LoadStudyGroupData, code), GroupGone);
    EXPECT_FALSE(Group());
}

TEST_F(GroupDataTest, WorkOnWhatWasDeletedEndsWithItsReason) {
    MakeClass();
    HandOutAll();
    Join("anna");
    // The group stays while its tasks go, so the answer is TaskGone and not GroupGone. A result
    // written now would bring the practice back as a record without content.
    backend.Write(Node, {{"collaboration", std::nullopt}, {"taskPractice", std::nullopt}});
    FinishRun(1, 0);
    EXPECT_THAT(Group()->practiceTasks, IsEmpty());
    EXPECT_EQ(Do(&Manager::ModifyCollaborationTracks, code, Work(77)), TaskGone);
    EXPECT_EQ(Stored("/collaboration") + Stored("/taskPractice"), 0u);

    backend.Write("studyGroups", {{Class, std::nullopt}});
    backend.nextCalls = {ELineTrouble::Fail, ELineTrouble::Fail};
    EXPECT_EQ(Do(&Manager::CheckStudyGroupExist, code), Failed);
    // Drops whatever the job has not used up, so that no failure is left over for the next check.
    backend.nextCalls.clear();
    ASSERT_TRUE(Group()) << "no answer is not 'gone'";
    EXPECT_EQ(Do(&Manager::CheckStudyGroupExist, code), GroupGone);
    EXPECT_FALSE(Group());
}

TEST_F(GroupDataTest, TheLibraryHoldsOneTaskOfEachNameAndOnlyAnAdministratorWritesTemplates) {
    for (const char* name : {"zebra", "Älg", "zebra"}) Do(&Manager::SaveMyTeacherTaskPractice, PracticeTask(name));
    Become("teacher");
    // Saved from a new session, this has to replace the "zebra" already stored, which leaves two
    // practices.
    Do(&Manager::SaveMyTeacherTaskPractice, PracticeTask("zebra"));
    Do(&Manager::SaveMyTeacherTaskCompose, ComposeTask("Rain"));
    MusicCollaborationData ofAnotherGroup = ComposeTask("Rain", 60);
    // With a groupId the song belongs to a group, and saving it leaves the library's version at
    // 100.
    ofAnotherGroup.groupId = "ABC123";
    Do(&Manager::SaveMyTeacherTaskCompose, ofAnotherGroup);
    Do(&Manager::SaveMyTeacherTaskCompleteSong, {.songId = 2});
    EXPECT_EQ(backend.Read("teacherTasks/" + IdOf("teacher")).Root()["practice"].Size(), 2u);
    Become("teacher");
    // True means that a read was started. The second call gives false, as the tasks are already
    // there.
    EXPECT_TRUE(Groups().ReadMyTeacherTasks());
    Result();
    EXPECT_FALSE(Groups().ReadMyTeacherTasks());
    EXPECT_EQ(Groups().GetMyTeacherTasksPractice().at(0)->name, "Älg");
    EXPECT_EQ(Groups().GetMyTeacherTasksCompose().at(0)->Song()->songMainData.tempo, 100);
    EXPECT_EQ(Groups().GetMyTeacherTasksCompleteSong().at(0)->songId, 2);

    Do(&Manager::LoadTeacherTemplatePractice);
    const size_t shipped = Groups().TeacherTemplatesPractice().size();
    EXPECT_GE(shipped, 12u);
    EXPECT_EQ(Do(&Manager::CreateTeacherTemplatePractice, PracticeTask("Mine")), Refused);
    // Comes before Become, so the session that tries again has begun with the rights.
    backend.MakeAdministrator(Address());
    Become("teacher");
    EXPECT_EQ(Do(&Manager::CreateTeacherTemplatePractice, PracticeTask("Mine")), Done);
    EXPECT_EQ(Do(&Manager::CreateTeacherTemplatePractice, PracticeTask("Mine")), NameTaken);
    EXPECT_TRUE(backend.ReadRecord("taskTemplates/practice").contains("Mine _"));
}

TEST_F(GroupDataTest, TheLibraryHoldsATaskAsItWasLastSavedWhateverAnswerWasLost) {
    const auto expectTempo = [&](float tempo) {
        Groups().ReadMyTeacherTasks();
        Result();
        EXPECT_EQ(Groups().GetMyTeacherTasksCompose().at(0)->Song()->songMainData.tempo, tempo);
    };
    const std::string library = "teacherTasks/" + IdOf("teacher") + "/compose";
    const MusicCollaborationData older = ComposeTask("Rain", 60);
    // The first round adds the song and the second replaces it, each without an answer. One entry
    // must remain, with the newer tempo.
    for (const float tempo : {66.0f, 77.0f}) {
        backend.trouble = [](const BackendRequest& call) {
            return call.IsWrite() ? ELineTrouble::LoseAnswer : ELineTrouble::None;
        };
        Do(&Manager::SaveMyTeacherTaskCompose, ComposeTask("Rain", tempo));
        backend.trouble = nullptr;
        expectTempo(tempo);
    }
    EXPECT_EQ(backend.Read(library).Root().Size(), 1u);

    // One key sorts low and the other high, so taking simply the first or the last entry of the
    // name would give 60.
    for (const char* place : {"0", "zzz"}) backend.Write(library, {{place, ToJson(older)}});
    Become("teacher");
    expectTempo(77);
}

TEST_F(GroupDataTest, ATaskFromTheLibraryOrATemplateLeavesAnotherSavedOneOfItsNameAlone) {
    MakeClass();
    TeacherTaskPracticeData saved = PracticeTask("Steps", 3);
    // The saved task has an id of its own, so the later match with a newly created one can only
    // rest on content.
    saved.groupId = code, saved.uniqueId = "saved";
    Groups().AddSavedTeacherTaskPractice(saved);
    ASSERT_EQ(Do(&Manager::CreateTeacherTaskPractice, code, PracticeTask("Steps", 2)), Done);
    EXPECT_THAT(Groups().GetSavedTeacherTaskPractice(code), SizeIs(1));

    // The name has to be free again, or the next creation would end as NameTaken.
    ASSERT_EQ(Do(&Manager::RemoveTeacherTaskPractice, code, Group()->practiceTasks.at(0)->uniqueId), Done);
    ASSERT_EQ(Do(&Manager::CreateTeacherTaskPractice, code, PracticeTask("Steps", 3)), Done);
    EXPECT_THAT(Groups().GetSavedTeacherTaskPractice(code), IsEmpty()) << "it is the same";
}

TEST_F(GroupDataTest, SongsThatWereSavedOnTwoDevicesBothStay) {
    // No such group is stored. Saved songs need nothing but a code to be found by.
    code = "ABC123";
    Settle();
    backend.isReachable = false;
    Groups().AddSavedCollaboration(Work(77));
    Settle();
    MusicCollaborationData elsewhere = Work(60);
    elsewhere.name = "Snow";
    // Plays the other device, whose save holds an older "Rain" and a "Snow" that this one has
    // never seen.
    WriteRecord({{"SavedCollaborations", JsonUtils::ToJson(std::vector{Work(60), elsewhere})}});
    // The engine stops while the backend is still out of reach, so the two saves first meet at the
    // restart. There "Rain" keeps this device's 77 and "Snow" is added.
    player.StopEngine();
    backend.isReachable = true;
    RestartOnline();
    const std::vector<CollaborationPtr> saved = Groups().GetSavedCollaborations(code);
    ASSERT_THAT(saved, SizeIs(2));
    EXPECT_EQ(saved[0]->Song()->songMainData.tempo, 77);
    EXPECT_EQ(saved[1]->name, "Snow");
}
