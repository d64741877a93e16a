/*
 * Drives the groups screens by finger against a backend that the tests fill themselves, then
 * compares rows, titles and backend nodes. GroupScreenTest signs in one user, whose id is me; a
 * test writes Classrooms, calls EnterAs or OpenAs for the role it needs, taps its way with fingers
 * and reads the page back through Rows and Page. What is written before entering is what the
 * screens first read; what is written later has to arrive through a refresh, a turn of the page or
 * waking up, and many tests are about just that. The backend's trouble, delayFrames and
 * isReachable make the line fail, lag or go dead, and they stay in force until changed.
 * GroupShapesTest repeats two long walks for the different screen shapes.
 */
#include "engine/interface/button.h"
#include "engine/sound/sound_log.h"
#include "game/backend/connection/online_to_offline_prompt_pop_up.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/number_utils.h"
#include "game/core/util/presence.h"
#include "game/flow/settings_pop_up.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/entry/education_material_screen.h"
#include "game/groups/pop_ups/confirmation_study_group_pop_up.h"
#include "game/groups/pop_ups/student_task_pop_ups.h"
#include "game/groups/rows/group_buttons.h"
#include "game/groups/rows/row_texts.h"
#include "game/groups/screen/group_page_view.h"
#include "game/groups/screen/group_statistics.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/practice/screen/practice_options_panel.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/ui/widgets/reusing_list.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "tests/backend/online_game_test.h"
#include "tests/driver/classroom.h"
#include "tests/driver/screen_check.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using enum EGroupAction;

namespace {
class GroupScreenTest : public OnlineGameTest {
protected:
    // Virtual so that GroupShapesTest can put in its parameter. SetUp reads it before the base
    // class's set-up, so the game comes up in that shape.
    virtual std::pair<int, int> Shape() const { return ScreenShapes[0]; }
    void SetUp() override {
        player.SetScreen(Shape().first, Shape().second);
        OnlineGameTest::SetUp();
        SignInAs("kim");
        // There is an id only after signing in. A Classroom made with me belongs to this player as
        // teacher; AddStudent(me, ...) makes them a student in someone else's.
        me = *Server().GetUserId();
    }
    // With what stands on the backend by now.
    void EnterAs(bool isTeacher) {
        // Both flags are written each time, as opposites, so a test can change from teacher to
        // student midway.
        Save().SetStudyGroupTeacher(isTeacher);
        Save().SetStudyGroupStudent(!isTeacher);
        Save().SavePlayerName("Kim");
        // Forgets what was read before and reads anew, so that Classrooms written since signing in
        // are known when the screen opens.
        Groups().RestartDatabaseRead();
        Groups().ReadDatabase();
        CanvasHubManager::Instance()->GoToHubMain();
        player.Wait(0.5f);
        fingers.Enter();
    }
    void OpenAs(bool isTeacher) {
        EnterAs(isTeacher);
        fingers.Tap("Class 3b", Open);
    }
    Classroom ClassOfThree() {
        Classroom room(backend, me, "Class 3b", "K7M2QX");
        // Neither in order nor in the same case: the lists are expected to sort them as ann, Bea,
        // Cleo, where a plain comparison of bytes would put ann last.
        for (const char* name : {"Cleo", "ann", "Bea"}) room.AddStudent(name, name);
        return room;
    }
    void Answer(bool isYes) {
        // A failed ASSERT leaves just this helper, not the test that called it; the test goes on
        // with the failure noted.
        ASSERT_TRUE(IsAnyOpen<ConfirmationStudyGroupPopUp>());
        ConfirmationStudyGroupPopUp& question = *ConfirmationStudyGroupPopUp::Instance();
        // Looked up below the question itself, so a button of the same name elsewhere can't be
        // hit.
        EXPECT_TRUE(player.Tap(*question.Owner().DeepChild(isYes ? "Remove Button" : "Cancel Button")));
        Settle();
        fingers.Settle();
    }
    void DismissMessage() {
        ASSERT_TRUE(IsAnyOpen<MessagePopUp>());
        MessagePopUp::Instance()->OnExit();
        Settle();
    }
    void FailWrites() {
        backend.trouble = [](const BackendRequest& call) {
            // Reads still get through, so a page can be compared before and after the failed
            // write. Writes outside studyGroups pass as well. Tests that need a write to succeed
            // afterwards set trouble back to nullptr.
            const bool isWrite = call.operation == EBackendOperation::Update || call.operation == EBackendOperation::Remove;
            return isWrite && call.path.starts_with("studyGroups") ? ELineTrouble::Fail : ELineTrouble::None;
        };
    }

    // These are looked up at each use instead of being kept, because tests load other scenes
    // between their steps.
    static ServerStudyGroupManager& Groups() { return *ServerStudyGroupManager::Instance(); }
    static GroupPageView& View() { return UserGroupsScreen::Instance()->View(); }
    static const GroupPage& Page() { return GroupFingers::Page(); }
    static std::vector<std::string> Rows() { return GroupFingers::Rows(); }
    static SongPackFacts Song(ESongDifficulty difficulty, int number) {
        // Counts from 0 within one difficulty and starts behind song 1, the tutorial. The number
        // goes down only on a song of the right difficulty, thanks to the short-circuit:
        // Song(Easy, 1) passes the first easy song with 1 and returns the second with 0. The
        // catalogue must hold that many, as the loop has no other end.
        for (int songId = 2;; ++songId) {
            const SongPackFacts song = SongDataManager::Instance()->GetSongPackFacts(songId);
            if (song.difficulty == difficulty && number-- == 0) return song;
        }
    }

    GroupFingers fingers{player};
    std::string me;
};
}  // namespace

TEST_F(GroupScreenTest, EachRoleSeesItsOwnGroupsAndOnlyTheTeacherTheirCodes) {
    // The temporaries end at once, but what they wrote stays on the backend. This player teaches
    // two groups and is a student in the third, so the role alone decides which are listed.
    Classroom(backend, me, "beta", "BBBBBB");
    Classroom(backend, me, "Alpha", "AAAAAA");
    Classroom(backend, "another", "Gamma", "CCCCCC").AddStudent(me, "Kim");
    EnterAs(true);
    EXPECT_THAT(Rows(), ElementsAre("Alpha | AAAAAA", "beta | BBBBBB"));
    EXPECT_THAT(analytics.events, Contains(HasSubstr("OpenUserGroups")));
    EXPECT_TRUE(Save().IsScreenVisitedStudyGroups());
    // While the groups are open, the hub's world behind them must not react to touches; leaving
    // gives it back.
    EXPECT_FALSE(IsWorldListening());
    fingers.Tap("Lesson Tab");
    // The lesson material lies over the groups and covers their way out until it is hidden.
    EXPECT_FALSE(player.CanTouch("Leave Button"));
    EducationMaterialScreen::Instance()->Hide();
    fingers.Settle();
    fingers.Tap("Leave Button");
    EXPECT_TRUE(IsWorldListening() && CanvasHubManager::Instance()->IsHubMainCanvasEnabled());

    EnterAs(false);
    EXPECT_THAT(Rows(), ElementsAre("Gamma"));
    // One action is all a student gets in the row, and the row shows no code.
    EXPECT_EQ(Page().rows.at(0).actions.size(), 1);
    EXPECT_TRUE(Save().IsTutorialStudyGroupAdd());
    fingers.Tap(JoinGroup);
    // Entering leaves the hint for joining in place; the tap on the button uses it up.
    EXPECT_FALSE(Save().IsTutorialStudyGroupAdd());
}

TEST_F(GroupScreenTest, ADoubleTapTurnsOnePage) {
    ClassOfThree();
    EnterAs(true);
    // The pixel is worked out once, before the first tap, so the second lands on the same spot
    // whatever page has come up there by then.
    TapTwice(player.PixelOf(View().list->RowAt(0)->Get<GroupRowView>()->buttons->Find(Open)->Owner()));
    EXPECT_EQ(Page().title, "Class 3b") << "a kind of task lies where the group's button was";
    TapTwice(player.PixelOf("Leave Button"));
    EXPECT_EQ(Page().title, "Study Groups");
    TapTwice(player.PixelOf("Leave Button"));
    EXPECT_TRUE(player.CanTouch("Settings Button")) << "they lie where the groups' way out was";
}

TEST_F(GroupScreenTest, TheTeacherSeesWhoHasFinishedEachSong) {
    const SongPackFacts song = Song(ESongDifficulty::Easy, 0), newer = Song(ESongDifficulty::Easy, 1),
                        medium = Song(ESongDifficulty::Medium, 0);
    Classroom room = ClassOfThree();
    for (const SongPackFacts& each : {song, newer, medium}) room.AddSongTask(each.songId);
    // Bea has finished every level and Cleo just one. Started songs don't count towards the rate:
    // one of three students is 33%.
    room.SetSong("Bea", song.songId, song.levelCount, 2);
    room.SetSong("Cleo", song.songId, 1, 0);
    OpenAs(true);
    fingers.Tap("Song Tasks");
    // The newer task comes first, and the medium song is left out because the list opens on the
    // easy ones.
    EXPECT_THAT(Rows(), ElementsAre(newer.name + " | 0%", song.name + " | 33%"));
    fingers.Tap(song.name, Open);
    EXPECT_EQ(Page().headline->description, "No Description");
    EXPECT_THAT(Rows(), ElementsAre(Join("ann | 0 / ", song.levelCount, " | "), "Bea | Completed | **",
                                    Join("Cleo | 1 / ", song.levelCount, " | ")));

    fingers.Tap("Back Button");
    room.AddStudent("Dao", "Dao");
    // Now two of four have finished, hence 50% after the refresh.
    room.SetSong("Dao", song.songId, song.levelCount, 3);
    fingers.Tap("Refresh Button");
    EXPECT_THAT(Rows(), Contains(song.name + " | 50%"));
    fingers.Choose("Medium");
    EXPECT_THAT(Rows(), ElementsAre(medium.name + " | 0%"));
    fingers.Tap(NewTask);
    EXPECT_THAT(Rows(), Not(IsEmpty()));
    for (const GroupRow& row : Page().rows)
        EXPECT_THAT(row.songId, Not(testing::AnyOf(1, song.songId, newer.songId, medium.songId)));
    fingers.Tap("Back Button");
    EXPECT_THAT(Rows(), ElementsAre(medium.name + " | 0%"));
}

TEST_F(GroupScreenTest, WhoeverJoinsWhileTheGroupIsOpenCountsAndIsListed) {
    Classroom room(backend, me, "Class 3b", "K7M2QX");
    // The one member known when the group is opened; the others join behind the screen's back.
    room.AddStudent("early", "Early");
    OpenAs(true);
    fingers.Tap("Practice Tasks");
    // Added after the list was opened, so the page doesn't show it yet. Handing out a template
    // below makes the list read anew, and that brings in this task and the new members.
    room.AddPracticeTask("Steps", 1);
    for (const char* name : {"Ada", "Bo", "Cy"}) room.AddStudent(name, name);
    for (const std::string& student : room.Students()) room.AddResult("Steps", student, 1);
    fingers.Tap(Templates);
    fingers.Tap("", Select);
    fingers.Tap(HandOut);
    EXPECT_THAT(Rows(), Contains("Steps | 100%"));
    // One more member without a result: the results page has to find Dao, and the rate in the list
    // drops from 4 of 4 to 4 of 5, which is 80%.
    room.AddStudent("Dao", "Dao");
    fingers.Tap("Steps", Open);
    EXPECT_THAT(Rows(), ElementsAre("Ada | 1 / 1", "Bo | 1 / 1", "Cy | 1 / 1", "Dao | 0 / 1 | Pending", "Early | 1 / 1"));
    fingers.Tap("Back Button");
    EXPECT_THAT(Rows(), Contains("Steps | 80%"));
}

TEST_F(GroupScreenTest, AStudentWhoHasTheGroupOpenFindsANewTask) {
    Classroom room(backend, "teacher", "Class 3b", "K7M2QX");
    room.AddStudent(me, "Kim");
    OpenAs(false);
    // Written after the group was opened, so turning to the page must ask the backend. As the one
    // task there is medium, the page also has to show that difficulty without being told.
    room.AddPracticeTask("Steps", 1, "Medium");
    fingers.Tap("Practice Tasks");
    EXPECT_THAT(Rows(), ElementsAre("Steps | 0 / 1"));
}

TEST_F(GroupScreenTest, AListThatIsKnownWaitsForNoServerAndLosesNothing) {
    const SongPackFacts song = Song(ESongDifficulty::Easy, 0);
    Classroom room = ClassOfThree();
    room.AddSongTask(song.songId);
    room.SetSong("Bea", song.songId, song.levelCount, 2);
    OpenAs(true);
    // From here on statistics get no answer. They were read when the group opened, so the pages
    // have to come up from what is known, without the connecting overlay.
    backend.trouble = [](const BackendRequest& call) {
        return call.path.starts_with("playerStats") ? ELineTrouble::Stall : ELineTrouble::None;
    };
    // In, out and in again: a second visit mustn't wait either.
    for (const char* way : {"Song Tasks", "Back Button", "Song Tasks"}) {
        player.Tap(way);
        player.Wait(0.5f);
        EXPECT_FALSE(IsAnyOpen<ServerConnectorPopUp>());
    }
    EXPECT_THAT(Rows(), ElementsAre(song.name + " | 33%"));
}

// The player has gone on meanwhile, holds a finger on the screen, is asked something, or has opened another group.
TEST_F(GroupScreenTest, WhatArrivesLateRenewsWhateverPageShowsButNotUnderAFinger) {
    Classroom room = ClassOfThree();
    room.AddPracticeTask("Slides");
    room.AddPracticeTask("Steps", 1, "Medium");
    Classroom(backend, me, "Other", "OTHER1").AddPracticeTask("Leaps", 1, "Medium");
    OpenAs(true);
    // The answers take 30 frames each, so the page first shows the old rate although the results
    // are already on the backend.
    backend.delayFrames = 30;
    for (const char* student : {"ann", "Bea", "Cleo"}) room.AddResult("Steps", student, 1);
    player.Tap("Practice Tasks");
    player.Wait(0.2f);
    fingers.Choose("Medium");
    // The finger rests on the screen while the answers come in. Six seconds later the list still
    // reads 0%, as rows mustn't change under a touch; lifting it lets the new rate in.
    player.Press(Screen::Size() / 2);
    player.Wait(6);
    EXPECT_THAT(Rows(), ElementsAre("Steps | 0%"));
    player.Lift();
    player.Wait(0.2f);
    EXPECT_THAT(Rows(), ElementsAre("Steps | 100%"));

    room.AddPracticeTask("Newer", 1, "Medium");
    fingers.Tap("Steps", Open);
    fingers.Tap("Back Button");
    // A question is now open over the list. Newer has arrived by the end of the wait, yet the list
    // stays at one row until the question has been answered.
    player.Tap(View().list->RowAt(0)->Get<GroupRowView>()->buttons->Find(Delete)->Owner());
    player.Wait(6);
    EXPECT_EQ(Rows().size(), 1);
    Answer(false);
    EXPECT_EQ(Rows().size(), 2);

    // Starts a read for Steps and leaves at once for another group. The late answer belongs to the
    // first group and mustn't pull the player back to it.
    fingers.Tap("Steps", Open);
    fingers.Tap("Leave Button");
    fingers.Tap("Other", Open);
    player.Wait(6);
    EXPECT_EQ(UserGroupsScreen::Instance()->CurrentGroupId(), "OTHER1");
}

// After the long sleep the game signs in anew; after the short one its line comes late.
TEST_F(GroupScreenTest, AListThatSleptShowsWhatIsHandedOutNow) {
    Classroom room(backend, "teacher", "Class 3b", "K7M2QX");
    room.AddStudent(me, "Kim");
    room.AddPracticeTask("Old", 1);
    OpenAs(false);
    fingers.Tap("Practice Tasks");
    room.AddPracticeTask("New", 1);
    // Too short an absence to read anew: the task that was added meanwhile stays unseen.
    player.StayAway(TimeSpan::FromMinutes(1));
    player.Wait(2);
    EXPECT_EQ(Rows().size(), 1) << "a glance away asks for nothing";

    // The game wakes up without a line, so its read can't succeed at first. It must be made up for
    // once the line is back, without another sleep or a tap.
    backend.isReachable = false;
    player.StayAway(TimeSpan::FromMinutes(5));
    player.Wait(2);
    backend.isReachable = true;
    player.Wait(6);
    EXPECT_EQ(Rows().size(), 2);

    room.AddPracticeTask("Newest", 1);
    player.StayAway(TimeSpan::FromDays(7));
    player.Wait(10);
    EXPECT_EQ(Rows().size(), 3);

    fingers.Tap("Back Button");
    // An empty optional erases the node. Below studyGroups the groups lie under their names,
    // whereas the game's managers ask for them by code.
    backend.Write("studyGroups", {{"Class 3b", std::nullopt}});
    player.StayAway(TimeSpan::FromMinutes(5));
    player.Wait(2);
    DismissMessage();
    // The group vanished while its page was open, so after the message the player stands on the
    // list of groups.
    EXPECT_EQ(Page().title, "Study Groups");
}

TEST_F(GroupScreenTest, WhoDeletesAGroupThatIsStillBeingReadIsNotToldThatItIsGone) {
    Classroom(backend, me, "Class 3b", "K7M2QX");
    OpenAs(true);
    // Slow enough that the reads begun by these taps are still under way when the group is
    // deleted.
    backend.delayFrames = 60;
    for (const char* button : {"Compose Tasks", "Back Button", "Leave Button"}) {
        ASSERT_TRUE(player.Tap(button));
        player.Frames(3);
    }
    // Calls the row's action directly, without the settling that a tap by fingers brings, which
    // would give the reads time to finish.
    Page().rows.at(0).actions.at(0).onTap();
    player.Wait(0.4f);
    Answer(true);
    // Long enough for the late answers, which now find no group. The player deleted it themselves,
    // so no message may say that it is gone.
    player.Wait(12);
    EXPECT_THAT(Rows(), IsEmpty());
    EXPECT_FALSE(IsAnyOpen<MessagePopUp>());
}

TEST_F(GroupScreenTest, ADeviceThatSleptKnowsTheGroupsOfNow) {
    Classroom(backend, me, "Class 3b", "K7M2QX");
    EnterAs(true);
    // Written while the list is open; waking after five minutes must bring it in, sorted among the
    // others.
    Classroom(backend, me, "Choir", "NEW234");
    player.StayAway(TimeSpan::FromMinutes(5));
    player.Wait(4);
    EXPECT_THAT(Rows(), ElementsAre("Choir | NEW234", "Class 3b | K7M2QX"));

    // A look at the library first, while it has no tasks, so that the later visit has something
    // outdated to renew.
    fingers.Tap("Library Tab");
    // This time the device sleeps outside the hub, where the groups screen can't renew itself; the
    // next visit has to show the changes.
    player.GoTo(ESceneType::EmptyScene);
    backend.Write("studyGroups", {{"Class 3b", std::nullopt}});
    backend.Write(Join("teacherTasks/", me, "/complete-song"), {{"A1", R"({"songId":3})"}});
    player.StayAway(TimeSpan::FromMinutes(5));
    player.GoToHub();
    fingers.Enter();
    player.Wait(4);
    EXPECT_THAT(Rows(), ElementsAre("Choir | NEW234"));
    fingers.Tap("Library Tab");
    // The library has three sections, and an empty one says "No tasks yet". With one song task
    // there may be at most two such rows.
    EXPECT_THAT(Rows(), Not(Contains("No tasks yet").Times(3)));
}

TEST_F(GroupScreenTest, PracticeResultsGoDownToOneStudentsRunsAndComeBackFromThePreview) {
    Classroom room = ClassOfThree();
    room.AddPracticeTask("Steps");
    room.AddResult("Steps", "Bea", 1, 4, 60);
    // Bea has runs 1 and 3 but not 2 and still counts as 3 / 3: progress follows the highest run
    // number. That makes her the one of three students who has finished, hence 33%. 3725 seconds
    // read as 1h 2m 5s.
    room.AddResult("Steps", "Bea", 3, 0, 3725);
    room.AddResult("Steps", "Cleo", 1);
    OpenAs(true);
    fingers.Tap("Practice Tasks");
    TeacherTaskPracticeData saved = *Groups().GetSubmittedTeacherTaskPractice("K7M2QX").at(0);
    // A saved task that was never handed out, made from a copy. It needs an id of its own, and a
    // timestamp one later puts it at the top.
    saved.uniqueId = saved.name = "Later";
    saved.SetTimestamp(saved.Timestamp() + 1);
    Groups().AddSavedTeacherTaskPractice(saved);
    fingers.Tap("Refresh Button");
    EXPECT_THAT(Rows(), ElementsAre("Later | Not handed out", "Steps | 33%"));
    // Writes to the groups fail from here on, yet Later can be deleted: it was never handed out,
    // so there is nothing in the group to remove.
    FailWrites();
    fingers.Tap("Later", Delete);
    Answer(true);
    EXPECT_THAT(Rows(), ElementsAre("Steps | 33%"));

    fingers.Tap("Steps", Open);
    EXPECT_THAT(Rows(), ElementsAre("ann | 0 / 3 | Pending", "Bea | 3 / 3", "Cleo | 1 / 3"));
    fingers.Tap("Bea", Open);
    // One matcher for the same page before and after the preview, which must leave it as it was.
    const auto runs = ElementsAre("1 | 4 | 1m 0s", "3 | 0 | 1h 2m 5s");
    EXPECT_THAT(Rows(), runs);
    fingers.Tap(EGroupAction::View);
    ASSERT_TRUE(IsAnyOpen<PracticeModePopUp>());
    EXPECT_TRUE(
        player.Tap(PracticeModePopUp::Instance()->Owner().GetAllInChildren<PracticeOptionsPanel>().at(0)->buttonPlay->Owner()));
    Settle();
    EXPECT_THAT(Rows(), runs);
    // Arrives while Bea's runs are showing. After waking up, the page above must show it too, with
    // Cleo at 2 / 3.
    room.AddResult("Steps", "Cleo", 2);
    player.StayAway(TimeSpan::FromMinutes(5));
    player.Wait(2);
    fingers.Tap("Back Button");
    EXPECT_THAT(Rows(), ElementsAre("ann | 0 / 3 | Pending", "Bea | 3 / 3", "Cleo | 2 / 3"));

    // The first tap leads from the group to the list of groups, the second out to the hub.
    fingers.Tap("Leave Button");
    fingers.Tap("Leave Button");
    EXPECT_TRUE(CanvasHubManager::Instance()->hubParentObject->IsActive());
    fingers.Enter();
}

TEST_F(GroupScreenTest, SubmittedSongsComeFirstAndCanBeHeardAndOpened) {
    Classroom room = ClassOfThree();
    for (const char* name : {"Dao", "Elif", "Finn", "Gus"}) room.AddStudent(name, name);
    room.AddComposeTask("Lullaby", {"Cleo", "Bea", "Dao", "Elif", "Finn", "Gus"});
    // Dao has left the group, but the song that was handed in stays on the backend. It must be
    // neither listed nor counted: of six members five have handed in, which is 83%.
    backend.Write(room.Node(), {{"members/Dao", std::nullopt}});
    OpenAs(true);
    fingers.Tap("Compose Tasks");
    EXPECT_THAT(Rows(), ElementsAre("Lullaby | 83%"));
    fingers.Tap("Lullaby", Open);
    // Those who have handed in come first, sorted by name; ann would otherwise stand at the top.
    EXPECT_THAT(Rows(), ElementsAre("Bea", "Cleo", "Elif", "Finn", "Gus", "ann | Pending"));

    // The first button of Bea's row and of Cleo's. At most one of them may read Pause, because
    // starting a song ends the one before.
    const auto icons = [] { return std::pair(Page().rows.at(0).actions.at(0).kind, Page().rows.at(1).actions.at(0).kind); };
    const size_t notesBefore = SoundLog::Notes().size();
    fingers.Tap("Bea", Listen);
    player.Wait(2);
    EXPECT_GT(SoundLog::Notes().size(), notesBefore);
    EXPECT_EQ(icons(), std::pair(Pause, Listen));
    fingers.Tap("Cleo", Listen);
    player.Wait(1.5f);
    EXPECT_EQ(icons(), std::pair(Listen, Pause));
    fingers.Tap("Cleo", Pause);
    player.Wait(1.5f);
    EXPECT_EQ(icons(), std::pair(Listen, Listen));
    EXPECT_FALSE(SongPreviewManager::Instance()->IsPlaying());

    fingers.Tap("Gus", Composer);
    ASSERT_EQ(player.WaitForScreen(), ESceneType::Sequencer);
    player.GoToHub();
    EXPECT_EQ(Page().headline->name, "Lullaby");
    // Position 0 is the end of the list. Gus stands down there, and coming back from the composer
    // must keep both the page and the place.
    EXPECT_NEAR(View().Position(), 0, 0.01f);
}

TEST_F(GroupScreenTest, TheQuestionBeforeATaskOrItsGroupGoesAlsoNamesSongsThatTheListDoesNotShowYet) {
    Classroom room = ClassOfThree();
    room.AddComposeTask("Lullaby");
    OpenAs(true);
    fingers.Tap("Compose Tasks");
    // The same task again, now with Bea's song, after the list was read. The question must
    // therefore ask the backend and not rely on what the list knows.
    room.AddComposeTask("Lullaby", {"Bea"});
    // First the task in its list, then, after leaving, the group in the list of groups: both would
    // take Bea's song along.
    for (const char* gone : {"Lullaby", "Class 3b"}) {
        fingers.Tap(gone, Delete);
        EXPECT_THAT(ConfirmationStudyGroupPopUp::Instance()->textMessage->GetText(), HasSubstr("handed in"));
        Answer(false);
        fingers.Tap("Leave Button");
    }
}

TEST_F(GroupScreenTest, TheStatisticsCountSongsAndRuns) {
    const SongPackFacts first = Song(ESongDifficulty::Easy, 0), second = Song(ESongDifficulty::Easy, 1),
                        hard = Song(ESongDifficulty::Hard, 0);
    Classroom room = ClassOfThree();
    // The last number is how often the song was played. Added up over the students, the first song
    // has 3 + 2 = 5 and the second 4, so the first leads the top list, though ann alone played the
    // second more often.
    room.SetSong("ann", first.songId, 1, 0, 3);
    room.SetSong("ann", second.songId, second.levelCount, 3, 4);
    room.SetSong("ann", hard.songId, hard.levelCount, 1);
    room.SetSong("Bea", first.songId, 1, 0, 2);
    room.SetSong("Bea", 1, 1, 3, 9);  // the tutorial never counts
    // Key 9 is A, counted in semitones from C, so this run has a row of its own beside the two in
    // C major.
    room.AddRun("ann", {.scale = "Minor", .key = 9});
    room.AddRun("ann", {.mistakes = 3, .seconds = 40});
    room.AddRun("ann", {.mistakes = 1, .seconds = 35});
    // This theme is listed under Rhythm.
    room.AddRun("ann", {.theme = "RiverMelody"});
    // Unfinished runs leave Bea's own count at 0 but do count for the themes: Melody with three
    // stands before Rhythm with one.
    for (int run = 0; run < 3; ++run) room.AddRun("Bea", {.theme = "Melody", .isCompleted = false});
    OpenAs(true);
    fingers.Tap("Game Stats Tab");
    const int total = SongDataManager::Instance()->GetSongPackCountTotal(false);
    EXPECT_THAT(Rows(), ElementsAre(Join("ann | 2 / ", total, " | 4"), Join("Bea | 0 / ", total, " | 0"),
                                    Join("Cleo | 0 / ", total, " | 0")));
    const auto named = [](const std::string& name) { return testing::Field(&GroupTopLists::Entry::name, name); };
    EXPECT_THAT(Page().topLists->songs, ElementsAre(named(first.name), named(second.name)));
    EXPECT_THAT(Page().topLists->themes, ElementsAre(named("Scale"), named("Melody"), named("Rhythm")));

    fingers.Tap("ann", Open);
    // The finished song comes before the one just begun.
    EXPECT_THAT(Rows(), ElementsAre(second.name + " | Completed | ***", StartsWith(first.name)));
    UserGroupsScreen::Instance()->OnCategory(UserGroupsScreen::ECategory::StudentDashboard);
    fingers.Settle();
    // The three numbers are songs finished with one, two and three stars. The second song gave
    // three and the hard one a single star; the first song isn't finished and appears nowhere.
    EXPECT_THAT(Rows(), testing::IsSupersetOf({"Easy | 0 | 0 | 1", "Medium | 0 | 0 | 0", "Hard | 1 | 0 | 0"}));
    fingers.Tap("Practice Tab");
    EXPECT_FALSE(Page().rows.at(0).actions.at(1).onTap);
    fingers.Tap("Scale", Count);
    // The two runs in C major are added up: 3 + 1 mistakes, and 40 + 35 = 75 seconds, which is 1m
    // 15s.
    EXPECT_THAT(Rows(), ElementsAre("C Major | 2 | 4 | 0h 1m 15s", "A Minor | 1 | 0 | 0h 0m 40s"));
    fingers.Tap("C Major", Open);
    EXPECT_EQ(Page().title, "Scale / Easy / C Major");
    EXPECT_THAT(Rows(), ElementsAre("1 | 3 | 0m 40s", "2 | 1 | 0m 35s"));
    // Back climbs one page at a time, from the key to the scales and from there to the student.
    for (const char* title : {"Scale / Easy", "ann"}) {
        fingers.Tap("Back Button");
        EXPECT_EQ(Page().title, title);
    }
    fingers.Tap("Rhythm", Count);
    EXPECT_THAT(Rows(), ElementsAre("1 | 0 | 0m 40s"));
    fingers.Tap("Back Button");
    fingers.Tap("Back Button");
    EXPECT_TRUE(Page().topLists);
}

TEST_F(GroupScreenTest, RemovingAsksFirstAndShowsOnlyWhatHasHappened) {
    Classroom room = ClassOfThree();
    room.AddSongTask(Song(ESongDifficulty::Easy, 0).songId);
    room.AddPracticeTask("Steps");
    room.AddComposeTask("Lullaby");
    OpenAs(true);
    // The taps that lead from one list to the next. The last way leaves the group, so what gets
    // removed there is the group itself, after its tasks and a member.
    const std::vector<const char*> ways[] = {{"Song Tasks"},
                                             {"Back Button", "Practice Tasks"},
                                             {"Back Button", "Compose Tasks"},
                                             {"Manage Group Tab"},
                                             {"Leave Button"}};
    for (const auto& way : ways) {
        SCOPED_TRACE(way.back());
        for (const char* step : way) fingers.Tap(step);
        const std::vector<std::string> before = Rows();
        // Three attempts on the same row: declined, accepted while the write fails, and accepted
        // with a working line. The first two must leave the list exactly as it was.
        fingers.Tap("", Delete);
        Answer(false);
        EXPECT_EQ(Rows(), before);

        FailWrites();
        fingers.Tap("", Delete);
        Answer(true);
        // The failure has to be told; the row may go only after the backend has agreed.
        DismissMessage();
        EXPECT_EQ(Rows(), before);

        backend.trouble = nullptr;
        fingers.Tap("", Delete);
        Answer(true);
        // Just the first row is gone and the rest keep their order. The list needs at least one
        // row beforehand for this to hold.
        EXPECT_EQ(Rows(), std::vector(before.begin() + 1, before.end()));
    }
    // Reading a node that has been erased gives no root.
    EXPECT_FALSE(backend.Read(room.Node()).Root());
}

TEST_F(GroupScreenTest, TemplatesGoToTheGroupAndLibraryTasksToSeveralGroups) {
    ClassOfThree();
    Classroom second(backend, me, "Class 4a", "AAAAAA"), third(backend, me, "Class 5c", "CCCCCC");
    OpenAs(true);
    fingers.Tap("Practice Tasks");
    fingers.Tap(Templates);
    // With nothing selected yet, there is nothing to hand out and the button has no action.
    EXPECT_FALSE(Page().tools.at(0).onTap);
    fingers.Tap("Five Steps", EGroupAction::View);
    ASSERT_TRUE(IsAnyOpen<PracticeModePopUp>());
    EXPECT_TRUE(
        player.Tap(PracticeModePopUp::Instance()->Owner().GetAllInChildren<PracticeOptionsPanel>().at(0)->buttonPlay->Owner()));
    Settle();
    for (const char* name : {"Five Steps", "Small Tunes", "Clap Along"}) fingers.Tap(name, Select);
    // A second tap on a chosen template takes it back, so two of the three are handed out.
    fingers.Tap("Small Tunes", Selected);
    // The choice must survive a failed attempt: after the message, handing out works without
    // selecting anew.
    FailWrites();
    fingers.Tap(HandOut);
    DismissMessage();
    backend.trouble = nullptr;
    fingers.Tap(HandOut);
    EXPECT_THAT(Rows(), testing::UnorderedElementsAre("Five Steps | 0%", "Clap Along | 0%"));

    fingers.Tap("Back Button");
    fingers.Tap("Compose Tasks");
    fingers.Tap(Templates);
    const std::string name = Page().rows.at(0).name;
    fingers.Tap(name, Select);
    fingers.Tap(HandOut);
    EXPECT_THAT(Rows(), ElementsAre(name + " | 0%"));
    fingers.Tap(Templates);
    // A template that the group already has is marked and can't be selected a second time.
    EXPECT_EQ(Page().rows.at(0).actions.back().kind, Submitted);

    // Puts the handed-out task among the teacher's own, which is where the library gets its rows.
    Groups().SaveMyTeacherTaskCompose(*Groups().GetGroupCollaborations("K7M2QX").at(0));
    fingers.Tap("Leave Button");
    fingers.Tap("Library Tab");
    EXPECT_THAT(Rows(), ElementsAre("Compose", name, "Practice", "No tasks yet", "Complete Song", "No tasks yet"));
    fingers.Tap(name, Assign);
    fingers.Tap("Class 4a", Select);
    fingers.Tap(HandOut);
    const auto state = [](int row) { return Page().rows.at(row).actions.at(0).kind; };
    // In order of name: Class 3b had the task before, Class 4a has just received it, and Class 5c
    // can still be chosen. The backend must agree, with a node for 4a and none for 5c.
    EXPECT_THAT((std::array{state(0), state(1), state(2)}), ElementsAre(Submitted, Submitted, Select));
    EXPECT_TRUE(backend.Read(second.Node() + "/collaboration").Root());
    EXPECT_FALSE(backend.Read(third.Node() + "/collaboration").Root());
}

TEST_F(GroupScreenTest, TheHubThatIsLoadedAnewUnderALookAtATemplateOffersPractice) {
    ClassOfThree();
    OpenAs(true);
    fingers.Tap("Practice Tasks");
    fingers.Tap(Templates);
    fingers.Tap("Five Steps", EGroupAction::View);
    // Loads the hub anew while the preview is still open, so nobody closes it in the usual way.
    // The state in which options can merely be looked at mustn't carry over to the player's own
    // practice.
    SettingsPopUp::Instance()->WithdrawConsentAction();
    AwaitConnection();
    ASSERT_TRUE(player.Tap("Practice Building"));
    Settle();
    EXPECT_TRUE(player.Find("Practice Page/Back Button").IsActive()) << "the options can only be looked at";
}

TEST_F(GroupScreenTest, TroubleEndsInAPlainMessageAndNeverBehindTheOverlay) {
    Classroom room = ClassOfThree();
    Classroom gone(backend, me, "Class 4a", "AAAAAA");
    EnterAs(true);
    // The list was read before this, so it still offers the group. Opening it must give a message
    // and take the row away.
    backend.Write("studyGroups", {{"Class 4a", std::nullopt}});
    fingers.Tap("Class 4a", Open);
    DismissMessage();
    EXPECT_THAT(Rows(), ElementsAre("Class 3b | K7M2QX"));

    backend.trouble = [](const BackendRequest& call) {
        // The statistics of one student fail. That costs a message but not the group, whose pages
        // can be opened right after.
        return call.path == "playerStats/Bea" ? ELineTrouble::Fail : ELineTrouble::None;
    };
    fingers.Tap("Class 3b", Open);
    DismissMessage();

    fingers.Tap("Song Tasks");
    // The refresh now hangs with the waiting overlay up, and then the line dies as well. The
    // prompt to go offline must lie above that overlay, or the player would be stuck.
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Stall; };
    player.Tap("Groups Page/Refresh Button");
    backend.isReachable = false;
    player.Wait(1);
    ASSERT_TRUE(IsAnyOpen<OnlineToOfflinePromptPopUp>());
    ASSERT_TRUE(player.WaitUntil([&] { return player.CanTouch("Online To Offline Prompt Canvas/Pop-up/Window/Button"); }));
    Tap("Online To Offline Prompt Canvas/Pop-up/Window/Button");
    EXPECT_FALSE(IsAnyOpen<UserGroupsScreen>());
    // Going offline closes the groups, and the world and its buttons must take touches again.
    EXPECT_TRUE(IsWorldListening() && player.CanTouch("Settings Button"));
}

TEST_F(GroupScreenTest, ResultsAreReloadedInPlaceUntilTheirTaskIsGone) {
    const SongPackFacts song = Song(ESongDifficulty::Easy, 0);
    Classroom room = ClassOfThree();
    // Seven students make the list long enough to have an end that differs from its beginning.
    for (const char* name : {"Dao", "Elif", "Finn", "Gus"}) room.AddStudent(name, name);
    room.AddSongTask(song.songId);
    room.AddPracticeTask("Steps");
    room.AddComposeTask("Lullaby");
    OpenAs(true);
    // For each kind of task: the button that opens it, its node below the group, the row expected
    // after a refresh, and the work that brings that row about.
    const struct {
        const char *kind, *node, *row;
        std::function<void()> work;
    } cases[] = {
        {"Song Tasks", "taskCompleteSong", "Gus | Completed | *", [&] { room.SetSong("Gus", song.songId, song.levelCount, 1); }},
        {"Practice Tasks", "taskPractice", "Gus | 1 / 3", [&] { room.AddResult("Steps", "Gus", 1); }},
        {"Compose Tasks", "collaboration", "Gus", [&] { room.AddComposeTask("Lullaby", {"Gus"}); }}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.kind);
        fingers.Tap(each.kind);
        fingers.Tap("", Open);
        // Scrolled to the end, which the refresh must keep although the rows are built again.
        View().SetPosition(0);
        each.work();
        fingers.Tap("Refresh Button");
        EXPECT_THAT(Rows(), Contains(each.row));
        EXPECT_NEAR(View().Position(), 0, 0.01f);

        // Erases the group's tasks of this kind while one of them is open. After the message the
        // player stands on the empty list, from which a single step back reaches the kinds again.
        backend.Write(room.Node(), {{each.node, std::nullopt}});
        fingers.Tap("Refresh Button");
        DismissMessage();
        EXPECT_THAT(Rows(), IsEmpty());
        fingers.Tap("Back Button");
    }
}

TEST_F(GroupScreenTest, AMemberWithoutStatisticsAndATaskWithoutItsSongCanBeRemoved) {
    Classroom room(backend, me, "Class 3b", "K7M2QX");
    // A member with no statistics to take a name from and, below, a song number that the catalogue
    // doesn't have. Both need a substitute text, and their rows must still offer removal.
    backend.Write(room.Node(), {{"members/hidden", ""}});
    room.AddSongTask(9999);
    OpenAs(true);
    for (const auto& [way, row] : {std::pair("Song Tasks", "Song not available"), std::pair("Manage Group Tab", "No name yet")}) {
        fingers.Tap(way);
        fingers.Tap(row, Delete);
        Answer(true);
        EXPECT_THAT(Rows(), IsEmpty());
    }
    // Each was the last entry of its node, and with it the node itself disappears.
    EXPECT_FALSE(backend.Read(room.Node() + "/members").Root());
    EXPECT_FALSE(backend.Read(room.Node() + "/taskCompleteSong").Root());
}

TEST_F(GroupScreenTest, EachListenButtonPlaysThatStudentsNotes) {
    ClassOfThree().AddComposeTask("Lullaby", {"ann", "Bea", "Cleo"});
    OpenAs(true);
    const auto compose = [](const char* student, const std::vector<GridNote>& notes) {
        // At tempo 120 a beat lasts half a second. Four columns make a beat, so notes in columns 0
        // and 4 sound 0.5 seconds apart.
        SequencerSong song{{.songLengthBars = 4, .activeTracks = 1, .tempo = 120}, {{"Piano_Upright", 1, 1}}};
        song.songTracksData[0].SetNotes(notes);
        // Changes the game's own copy and not the backend, so it has to come after the page has
        // read the songs.
        Groups().GetGroupData("K7M2QX")->GetCollaborationOfMember("Lullaby", student)->SetSong(song);
    };
    fingers.Tap("Compose Tasks");
    fingers.Tap("Lullaby", Open);
    compose("ann", {});
    compose("Bea", {{0, 7, 2}, {4, 11, 2}});
    compose("Cleo", {{0, 14, 2}, {4, 7, 2}});
    // Rows are steps of the scale, seven to an octave: from 7 up to 11 is a fifth, 7 semitones,
    // and from 14 down to 7 an octave, -12. The two students thus can't be confused.
    for (const auto& [student, semitones] : {std::pair("Bea", 7), std::pair("Cleo", -12)}) {
        const size_t before = SoundLog::Notes().size();
        fingers.Tap(student, Listen);
        player.Wait(2.5f);
        const std::vector<HandOver> notes = SoundLog::Notes();
        // Exactly two new notes: neither the other student's nor a second round.
        ASSERT_EQ(notes.size(), before + 2) << student;
        EXPECT_EQ(notes.back().note - notes[before].note, semitones);
        EXPECT_NEAR(notes.back().time - notes[before].time, 0.5, 1e-4);
    }
    // A song without notes gives a message instead of silence.
    fingers.Tap("ann", Listen);
    DismissMessage();
}

TEST_F(GroupScreenTest, TemplatesThatDontLoadSaySoAndAGoneGroupIsLeft) {
    ClassOfThree();
    OpenAs(true);
    fingers.Tap("Practice Tasks");
    fingers.Tap(Templates);
    backend.trouble = [](const BackendRequest& call) {
        // Group data still loads; the templates alone fail. The page stays open after the message,
        // and the next refresh fills it.
        return call.path.starts_with("taskTemplates") ? ELineTrouble::Fail : ELineTrouble::None;
    };
    fingers.Tap("Refresh Button");
    DismissMessage();
    backend.trouble = nullptr;
    fingers.Tap("Refresh Button");
    fingers.Tap("Five Steps", Select);
    // The group disappears while a template is being chosen, and handing out is the moment when
    // the game finds out.
    backend.Write("studyGroups", {{"Class 3b", std::nullopt}});
    fingers.Tap(HandOut);
    DismissMessage();
    EXPECT_EQ(Page().title, "Study Groups");
}

TEST_F(GroupScreenTest, TheLoadTestReadsEachStudentAgainAndAgain) {
    ClassOfThree();
    Groups().isStressTestStudentLoad = true;
    // More reads than there are students, so they go round again.
    Groups().stressTestStudentLoadCount = 11;
    EnterAs(true);
    int reads = 0;
    backend.trouble = [&](const BackendRequest& call) {
        // Counts the requests for one student and lets them through unchanged.
        reads += call.path == "playerStats/Bea";
        return ELineTrouble::None;
    };
    fingers.Tap("Class 3b", Open);
    // The hook holds a reference to the local counter, so it is taken away before the test ends.
    backend.trouble = nullptr;
    EXPECT_EQ(reads, 3);
    // Reading students repeatedly must not make the group look bigger.
    EXPECT_EQ(UserGroupsScreen::Instance()->GetCurrentGroupMemberCount(), 3);
}

namespace {
class GroupShapesTest : public GroupScreenTest, public testing::WithParamInterface<std::pair<int, int>> {
    std::pair<int, int> Shape() const override { return GetParam(); }
};
}  // namespace

TEST_P(GroupShapesTest, AFullClassWithLongNamesFitsOnEveryPage) {
    const std::string group = "Music with the whole of year three on Wednesday";
    // A full group with a long name beside an empty one, so that both extremes are checked in one
    // walk.
    Classroom(backend, me, group, "WM0WQM").FillUp();
    Classroom(backend, me, "Class 3b", "K7M2QX");
    const auto check = [&](const char* page) { ExpectSoundScreen(player, Join("groups_", page)); };
    EnterAs(true);
    // Leaves and comes in by hand, because the welcome page with its Continue button has to stay
    // up long enough to be checked.
    fingers.Tap("Leave Button");
    player.Tap("School");
    player.Wait(1);
    check("welcome");
    fingers.Tap("Continue Button");
    check("list");
    fingers.Tap(group, Delete);
    check("remove");
    Answer(false);
    fingers.Tap("Class 3b", Open);
    fingers.Tap("Game Stats Tab");
    // A group without students shows its code in place of rows, for them to join with.
    EXPECT_EQ(Page().codeWhileEmpty, "K7M2QX");
    check("empty");
    fingers.Tap("Leave Button");
    fingers.Tap(group, Open);
    check("kinds");
    fingers.Tap("Song Tasks");
    fingers.Tap(NewTask);
    check("chooser");
    fingers.Tap("Back Button");
    fingers.Tap("", Open);
    check("song_results");
    fingers.Tap("Back Button");
    fingers.Tap("Back Button");
    fingers.Tap("Practice Tasks");
    check("tasks");
    fingers.Tap(Templates);
    fingers.Tap("Five Steps", Select);
    check("templates");
    fingers.Tap("Back Button");
    fingers.Tap("Walk", Open);
    check("practice_results");
    fingers.Tap("Ben", Open);
    check("runs");
    fingers.Tap("Back Button");
    fingers.Tap("Back Button");
    fingers.Tap("Back Button");
    fingers.Tap("Compose Tasks");
    fingers.Tap("Walk", Open);
    check("compose_results");
    fingers.Tap("Manage Group Tab");
    check("members");
    fingers.Tap("Game Stats Tab");
    EXPECT_EQ(Rows().size(), 35);
    check("dashboard");
    // The end of the list is checked as well, in case the last row is cut off there.
    View().SetPosition(0);
    player.Frames(2);
    check("dashboard_end");
    fingers.Tap("Anna", Open);
    check("member_songs");
    fingers.Tap("Practice Tab");
    check("member_practice");
    fingers.Tap("Scale", Count);
    check("member_scales");
    UserGroupsScreen::Instance()->OnCategory(UserGroupsScreen::ECategory::StudentDashboard);
    check("member_dashboard");
    UserGroupsScreen::Instance()->OnCategory(UserGroupsScreen::ECategory::StudentComposer);
    check("member_composer");
    fingers.Settle();
    // The library lists the teacher's own tasks, so one is saved first; otherwise there would be
    // no Walk to assign.
    Groups().SaveMyTeacherTaskPractice(*Groups().GetSubmittedTeacherTaskPractice("WM0WQM").at(0));
    fingers.Tap("Leave Button");
    fingers.Tap("Library Tab");
    check("library");
    fingers.Tap("Walk", Assign);
    check("assign");
    UserGroupsScreen::Instance()->Open(true);
    check("welcome");
}

TEST_P(GroupShapesTest, AStudentSeesTheTasksWithTheOwnProgress) {
    const SongPackFacts open = Song(ESongDifficulty::Easy, 0), done = Song(ESongDifficulty::Easy, 1);
    Classroom room(backend, "teacher", "Class 3b", "K7M2QX");
    room.AddStudent(me, "Kim");
    room.AddStudent("Bea", "Bea");
    room.AddSongTask(open.songId);
    room.AddSongTask(done.songId);
    room.SetSong(me, done.songId, done.levelCount, 2);
    room.AddPracticeTask("Steps", 2, "Medium");
    room.AddPracticeTask("Leaps", 3, "Medium");
    for (int run = 1; run <= 2; ++run) room.AddResult("Steps", me, run, run);
    // Someone else's run, which must not count for this player: Leaps stays at 0 / 3.
    room.AddResult("Leaps", "Bea", 1);
    room.AddComposeTask("Lullaby", {me});
    room.AddComposeTask("March", {"Bea"});
    OpenAs(false);
    EXPECT_FALSE(player.Find("Manage Group Tab").IsActive());
    fingers.Tap("Song Tasks");
    EXPECT_THAT(Rows(), ElementsAre(done.name + " | Completed | **", Join(open.name, " | 0 / ", open.levelCount)));
    ExpectSoundScreen(player, "groups_student_songs");
    fingers.Tap(open.name, Play);
    EXPECT_TRUE(IsAnyOpen<AccessStudyGroupTaskCompleteSongPopUp>());
    // The pop-up was merely to be seen; closing it keeps the player in the groups instead of
    // starting the song.
    UserGroupsScreen::Instance()->ForceClosePopUps();

    fingers.Tap("Back Button");
    fingers.Tap("Compose Tasks");
    // Bea's song for March must not pass for the player's own, so that task is still pending.
    EXPECT_THAT(Rows(), ElementsAre("March | PENDING", "Lullaby | SUBMITTED"));
    ExpectSoundScreen(player, "groups_student_compose");
    fingers.Tap("Game Stats Tab");
    ExpectSoundScreen(player, "groups_student_stats");
    fingers.Tap("Songs finished", Open);
    EXPECT_EQ(Page().title, "Song Stats");
    fingers.Tap("Tasks Tab");
    fingers.Tap("Practice Tasks");
    EXPECT_THAT(Rows(), ElementsAre("Leaps | 0 / 3", "Steps | 2 / 2")) << "the only ones must not hide behind another button";
    // Choosing by hand is respected even when that difficulty has no tasks.
    fingers.Choose("Easy");
    EXPECT_THAT(Rows(), IsEmpty());
    fingers.Choose("Medium");
    fingers.Tap("Steps", Results);
    EXPECT_THAT(Rows(), ElementsAre("1 | 1 | 0m 40s", "2 | 2 | 0m 40s"));

    player.GoTo(ESceneType::EmptyScene);
    // Sets by hand what a practice run leaves behind, the group and the way back. Loading the hub
    // must then open that group's practice tasks, with no tap.
    Groups().ActivateStudentPracticeRunResults({.groupId = "K7M2QX"});
    GameController::Instance()->wayBack = {.to = EWayBack::StudentPractice};
    player.GoToHub();
    EXPECT_THAT(Rows(), ElementsAre("Leaps | 0 / 3", "Steps | 2 / 2"));
}

INSTANTIATE_TEST_SUITE_P(Shapes, GroupShapesTest, testing::ValuesIn(ScreenShapes));

TEST_F(GroupScreenTest, ADeadLineHoldsNobodyUpOnTheWayBackToTheTasks) {
    Classroom(backend, "teacher", "Class 3b", "K7M2QX").AddStudent(me, "Kim");
    OpenAs(false);
    player.GoTo(ESceneType::EmptyScene);
    Groups().ActivateStudentPracticeRunResults({.groupId = "K7M2QX"});
    GameController::Instance()->wayBack = {.to = EWayBack::StudentPractice};
    // Set just before returning, so whatever the hub asks for on the way gets no answer. The
    // screen has to open from what is known, within the limit of five.
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Stall; };
    GUIController::Instance()->Hub();
    EXPECT_TRUE(player.WaitUntil([] { return SceneLauncher::IsHub() && !SceneLauncher::IsSceneLoading(); }, 5));
    EXPECT_TRUE(UserGroupsScreen::Instance()->IsOpen());
}

TEST_F(GroupScreenTest, ARunThatEndedWithoutALineGoesOutAsSoonAsItIsBack) {
    Classroom room(backend, "teacher", "Class 3b", "K7M2QX");
    room.AddStudent(me, "Kim");
    room.AddPracticeTask("Steps");
    OpenAs(false);
    // The id is taken while the line is up; it names both the run and the node to look at
    // afterwards.
    const std::string task = Groups().GetSubmittedTeacherTaskPractice("K7M2QX").at(0)->uniqueId;
    backend.isReachable = false;
    player.Wait(1);
    Groups().ActivateStudentPracticeRunResults({.runNumber = 1, .groupId = "K7M2QX", .taskUniqueId = task});
    // There is no line at this moment, so the result must be kept and sent on reconnecting,
    // without a second push.
    Groups().PushStudentResultsTaskPractice();
    backend.isReachable = true;
    player.Wait(2);
    EXPECT_TRUE(backend.Read(Join(room.Node(), "/taskPractice/", task, "/results")).Root());
}

TEST_F(GroupScreenTest, TimesAndRatesRoundHalvesToEven) {
    const std::pair<float, const char*> times[] = {
        {59.5f, "1m 0s"}, {94.5f, "1m 34s"}, {3600, "1h 0m 0s"}, {90'000, "1h 0m 0s"}, {-5, "0m 0s"}};
    for (const auto& [seconds, text] : times) EXPECT_EQ(RowTexts::Playtime(seconds), text);
    // One in eight is 12.5 and goes to the even 12. A total of zero gives 0 and no division.
    EXPECT_EQ(NumberUtils::GetPercentage(1, 8), 12);
    EXPECT_EQ(NumberUtils::GetPercentage(1, 0), 0);
}
