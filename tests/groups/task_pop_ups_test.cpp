/*
 * Plays a teacher's or a student's way through the study-group task pop-ups, with the signed-in
 * player "kim" tapping real screens against a test backend. A typical test seeds the backend
 * through a Classroom, enters the groups by way of OpenTasks, taps rows and buttons through
 * fingers, and then compares the listed rows, the server's records, the saved copies or the
 * player's own song library. Direct writes to the backend stand for the teacher or a second
 * device, and the game learns of them when it next reads or saves. Songs are told apart by their
 * tempo, so one number shows which version of a song has survived. The fields trouble, delayFrames
 * and isReachable of the backend stay as they are set, so a test that goes on must reset them
 * itself.
 */
#include "backend/core/backend_core.h"
#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/core/util/json_utils.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/required_instrument_pop_up.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/entry/study_mode_buttons.h"
#include "game/groups/pop_ups/create_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/create_study_group_pop_up.h"
#include "game/groups/pop_ups/create_study_group_task_complete_song_pop_up.h"
#include "game/groups/pop_ups/create_study_group_task_practice_pop_up.h"
#include "game/groups/pop_ups/edit_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/join_group_pop_up.h"
#include "game/groups/pop_ups/task_fields.h"
#include "game/groups/screen/group_page.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "tests/backend/online_game_test.h"
#include "tests/driver/classroom.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/screen_check.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using enum EGroupAction;

namespace {
// Code is in capitals without spaces, the form the join field brings typed codes into. LongName
// mixes wide Latin, Cyrillic and Japanese letters to strain the layout, and its leading WWW is
// what the last test uses to find its rows.
constexpr const char *Code = "K7M2QX", *LongName = "WWW Музыка и ритм 音楽 with a very long name";

// Most helpers end by letting the screen settle, so a test can check the result on its very next
// line. Helpers that use ASSERT leave just themselves when it fails, because GoogleTest returns
// from the current function; the test itself runs on.
class TaskPopUpsTest : public OnlineGameTest {
protected:
    // The order counts: the user id can be read once kim is signed in, and it is dereferenced
    // without a check. Classrooms are then built with this id as owner or as member, which decides
    // the role the player has in them.
    void SetUp() override {
        OnlineGameTest::SetUp();
        SignInAs("kim");
        me = *Server().GetUserId();
        Save().SavePlayerSocialName("Kim");
    }
    // The two role flags are set as opposites, so one call switches the player fully from teacher
    // to student or back. The read is restarted because tests write classrooms straight into the
    // backend, where the game would not notice them by itself.
    void Enter(bool isTeacher) {
        Save().SetStudyGroupTeacher(isTeacher);
        Save().SetStudyGroupStudent(!isTeacher);
        Groups().RestartDatabaseRead();
        Groups().ReadDatabase();
        CanvasHubManager::Instance()->GoToHubMain();
        player.Wait(0.5f);
        fingers.Enter();
    }
    // Needs a group named "Class 3b" that the player owns or belongs to. The kind is the label of
    // a task list, such as "Song Tasks".
    void OpenTasks(bool isTeacher, std::string_view kind) {
        Enter(isTeacher);
        fingers.Tap("Class 3b", Open);
        fingers.Tap(kind);
    }
    // The group belongs to another user, so the player is a plain member. The data lives in the
    // backend and not in the returned object: several tests drop the Classroom at once and still
    // find its tasks.
    Classroom MyClassAsStudent() {
        Classroom room(backend, "teacher", "Class 3b", Code);
        room.AddStudent(me, "Kim");
        return room;
    }
    void Tap(std::string_view button) {
        ASSERT_TRUE(player.Tap(button)) << button;
        player.Frames(2);
        fingers.Settle();
    }
    void CloseWindow() { Tap("Window/Close Button"); }
    // Stands for a visit's work: the composer has tests of its own.
    void Compose(
        std::string_view button, float tempo, const std::function<void()>& meanwhile = [] {}) {
        // The tempo marks this visit and is set before meanwhile runs, so the callback can save
        // it, replace it with another one, or change the server while the composer is still open.
        // The way back to the hub follows after that.
        ASSERT_TRUE(player.Tap(button));
        ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsSequencer));
        player.WaitForScreen();
        SequencerManager::Instance()->SetTempo(tempo);
        meanwhile();
        GUIController::Instance()->Hub();
        // A visit that ends elsewhere, for example at a question for the account, fails here.
        // Tests that expect such an end walk the steps by hand instead of using this helper.
        ASSERT_EQ(player.WaitForScreen(), ESceneType::Hub);
        fingers.Settle();
    }
    std::string TakeMessage() {
        // With no message open the result is an empty text, so a check with HasSubstr fails with a
        // readable report instead of reaching for a pop-up that is not there.
        if (!IsAnyOpen<MessagePopUp>()) return "";
        // The text is copied before the pop-up is closed, and closing it lets the test go on
        // tapping what lies beneath.
        const std::string message = MessagePopUp::Instance()->textMessage->GetText();
        MessagePopUp::Instance()->OnExit();
        Settle();
        return message;
    }
    // The first write fails; the pop-up says so and stays, and the second tap gets through.
    template <class PopUp>
    void TapWithAFailureFirst(std::string_view button) {
        // The rows are kept from before the first tap, to show that a failed write leaves no
        // half-made entry in the list.
        const std::vector<std::string> rows = Rows();
        // Just writes below studyGroups fail. Reads and the player's own record still get through,
        // so the failure hits the very step that the button stands for.
        backend.trouble = [](const BackendRequest& call) {
            return call.IsWrite() && call.path.starts_with("studyGroups") ? ELineTrouble::Fail : ELineTrouble::None;
        };
        Tap(button);
        // The line is mended before the message is read, so the second tap meets a working server.
        // What the player typed must still be in the pop-up, since nothing is typed again.
        backend.trouble = nullptr;
        EXPECT_THAT(TakeMessage(), HasSubstr("try again"));
        EXPECT_TRUE(IsAnyOpen<PopUp>());
        EXPECT_EQ(Rows(), rows);
        Tap(button);
        EXPECT_FALSE(IsAnyShowing<PopUp>());
    }
    void HandInOnAnotherDevice(const Classroom& room, MusicCollaborationData copy) {
        // The copy came in by value, so marking it as submitted leaves the caller's data alone.
        // The game is not told of this write and still believes that its own state is current.
        copy.SetMemberSubmitted(me);
        StoreChanges texts;
        // Texts() gives the fields as the server stores them. They are written under the copy's
        // own id, so they replace the fields of the member's existing copy instead of adding a
        // second one.
        for (const auto& [key, text] : copy.Texts()) texts.emplace(key, *text);
        backend.Write(Join(room.Node(), "/collaboration/", copy.uniqueId), texts);
    }
    // Works on its own copy and hands it back, so the original keeps its tempo. The song is
    // dereferenced, so the collaboration must already have one.
    static MusicCollaborationData WithTempo(MusicCollaborationData copy, float tempo) {
        SequencerSong song = *copy.Song();
        song.songMainData.tempo = tempo;
        copy.SetSong(song);
        return copy;
    }
    // The tempos come in the order of the song names, which matters to the callers that compare
    // them with ElementsAre.
    static std::vector<float> TemposOfOwnSongs() {
        std::vector<float> tempos;
        for (const std::string& name : UserSongManager::Instance()->GetMySongNames()) {
            tempos.push_back(UserSongManager::Instance()->GetMySongDataWithName(name)->GetSongTempo());
        }
        return tempos;
    }
    void GoOnAt(const std::string& device, float tempo) {  // with the saved compose task
        // A save of this device that is still under way could overwrite what is written below, and
        // the counts fetched next would be out of date.
        AwaitSaving();
        // Takes the first saved collaboration of the group, so a task must have been saved here
        // before. The list that is written holds this one entry with the new tempo.
        const std::vector list{WithTempo(*Groups().GetSavedCollaborations(Code).at(0), tempo)};
        // Adds a count for the other device at the end of the inner JSON object: a text that ends
        // in "a":2}} then ends in "a":2,"phone":1}}. The key is added without a look at those
        // already there, so a test should use a new device name for each call.
        const std::string counts =
            Unicode::Replace(Save().FetchData("SavedCollaborationsByDevice"), "}}", Join(",\"", device, "\":1}}"));
        // The list and its counts go out in one write together with a foreign Writer, so the game
        // meets a record that fits together, as another device would leave it.
        backend.Write(RecordOf("kim"), {{"Writer", device + "/"},
                                        {"SavedCollaborations", JsonUtils::ToJson(list)},
                                        {"SavedCollaborationsByDevice", counts}});
    }
    bool IsWarning() { return player.Find<Text>("Window/Warning").IsOn(); }
    std::string Typed(std::string_view field) { return player.Find<InputField>(field).GetText(); }

    // Being static, it can also be called from lambdas that capture nothing, as the conditions
    // given to WaitUntil sometimes are.
    static ServerStudyGroupManager& Groups() { return *ServerStudyGroupManager::Instance(); }
    static std::vector<std::string> Rows() { return GroupFingers::Rows(); }

    // Refers to the player of the base fixture, which is constructed before the members of this
    // class.
    GroupFingers fingers{player};
    std::string me;
};
}  // namespace

// A failed read must lead to a message and not to an empty list, which a student would take for
// having no groups. The second half checks the reverse: groups that are already known show even
// while every request fails.
TEST_F(TaskPopUpsTest, GroupsThatTheStartCouldNotReadAreNotTakenForNone) {
    MyClassAsStudent();
    Save().SetStudyGroupStudent(true);
    // The trouble is set before the restart so that it hits the read at the start. It matches the
    // one path "studyGroups" exactly, and the rest of the start runs as usual.
    backend.trouble = [](const BackendRequest& call) {
        return call.path == "studyGroups" ? ELineTrouble::Fail : ELineTrouble::None;
    };
    player.RestartGame();
    Tap("School");
    EXPECT_THAT(TakeMessage(), HasSubstr("try again"));
    // After the message the player must be back in the hub with the world taking input, not stuck
    // behind a screen that did not open.
    EXPECT_TRUE(!IsAnyOpen<UserGroupsScreen>() && IsWorldListening());
    backend.trouble = nullptr;
    // Goes in without the Enter helper, which would restart the read itself. Here the game has to
    // try again on its own.
    fingers.Enter();
    EXPECT_THAT(Rows(), ElementsAre("Class 3b"));

    fingers.Tap("Leave Button");
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Fail; };
    Groups().RestartDatabaseRead();  // as where the list is renewed
    fingers.Enter();
    EXPECT_THAT(Rows(), ElementsAre("Class 3b")) << "known groups wait for no line";
}

TEST_F(TaskPopUpsTest, AGroupNeedsAUsableNameThatIsFree) {
    // Another user owns this group, so the name is taken on the server though the player's own
    // list is empty.
    Classroom(backend, "another", "Class 3b", Code);
    Enter(true);
    fingers.Tap(CreateGroup);
    // The name has several characters but no letter or digit, so the button has to stay off, and
    // the Return key must not get round it.
    player.Type("Group Name", " _ *.");
    player.PressKey(EKey::Return);
    EXPECT_FALSE(player.Find<Button>("Create Group Button").IsInteractable());
    // The dot does not make the name a new one: "Class 3.b" must clash with the existing "Class
    // 3b". The clash shows as a warning after the tap.
    player.Type("Group Name", "Class 3.b");
    Tap("Create Group Button");
    EXPECT_TRUE(IsWarning());
    player.Type("Group Name", "Class 4a");
    // Typing another name takes the warning away at once, before the button is tapped again.
    EXPECT_FALSE(IsWarning());
    TapWithAFailureFirst<CreateStudyGroupPopUp>("Create Group Button");
    // The code of the new group is not known beforehand, so the expected row is put together from
    // the groupId that the server has stored.
    EXPECT_THAT(Rows(), ElementsAre("Class 4a | " + backend.ReadRecord("studyGroups/Class 4a")["groupId"]));
}

TEST_F(TaskPopUpsTest, AStudentJoinsOnceWithTheRightCodeInAnyCase) {
    Classroom(backend, "teacher", "Class 3b", Code);
    Enter(false);
    fingers.Tap(JoinGroup);
    EXPECT_FALSE(player.Find<Button>("Join Group Button").IsInteractable());
    // The first code is too short, the second differs from the right one in its last character
    // alone, and the third has six letters that are not ASCII.
    for (const char* wrong : {"k7m", "k7m2qy", "äöüäöü"}) {
        player.Type("Group Code", wrong);
        Tap("Join Group Button");
        EXPECT_TRUE(IsWarning()) << wrong;
    }
    // The field itself turns the text into the code's form: "k7m 2qx" loses its space and becomes
    // K7M2QX, so what the student sees is what is sent.
    player.Type("Group Code", "k7m 2qx");
    EXPECT_EQ(Typed("Group Code"), Code);
    TapWithAFailureFirst<JoinGroupPopUp>("Join Group Button");
    EXPECT_THAT(Rows(), ElementsAre("Class 3b"));
    // The right code is refused the second time, because the student is already a member.
    fingers.Tap(JoinGroup);
    player.Type("Group Code", Code);
    Tap("Join Group Button");
    EXPECT_TRUE(IsWarning());
}

TEST_F(TaskPopUpsTest, APracticeTaskIsSavedThenChangedThenHandedOut) {
    // "Taken" is handed out before the player comes, so its name must later be refused for a task
    // that is just being prepared.
    Classroom(backend, me, "Class 3b", Code).AddPracticeTask("Taken", 3, "Hard");
    OpenTasks(true, "Practice Tasks");
    fingers.Tap(NewTask);
    Tap("Practice Page/Back Button");
    // Both checks are needed: after the way back the pop-up may neither be seen nor stay active
    // unseen behind the list.
    EXPECT_FALSE(IsAnyActive<CreateStudyGroupTaskPracticePopUp>() || IsAnyShowing<CreateStudyGroupTaskPracticePopUp>());
    fingers.Tap(NewTask);
    Tap("Scale Tab");
    Tap("Practice Button");
    // The description is made from the chosen exercise. The number of steps is left open in the
    // pattern, so the test does not depend on it.
    EXPECT_THAT(
        Typed("Task Description"),
        testing::MatchesRegex("Theme: Scale, Difficulty: Easy, Number of Steps: .*, Scale Elements: Single Note, Major C, 4/4"));
    player.Type("Task Name", "Beats");
    // Zero runs would make a task that is done before it begins, so saving has to leave the list
    // of saved tasks empty.
    player.Type("Runs", "0");
    Tap("Save Task Button");
    EXPECT_THAT(Groups().GetSavedTeacherTaskPractice(Code), IsEmpty());
    // The field cuts the number down while it is typed: 12 becomes 5, and 5 is what the handed-out
    // task must ask for at the end.
    player.Type("Runs", "12");
    EXPECT_EQ(Typed("Runs"), "5");
    Tap("Save Task Button");
    EXPECT_THAT(Rows(), ElementsAre("Beats | Not handed out"));
    fingers.Tap(NewTask);
    Tap("Practice Button");
    player.Type("Task Name", "Beats");
    player.Type("Runs", "1");
    // The saved "Beats" blocks a second task of that name on both ways out, saving as well as
    // handing out.
    for (const char* button : {"Save Task Button", "Hand Out Button"}) {
        Tap(button);
        EXPECT_TRUE(IsWarning()) << button;
    }
    CloseWindow();

    fingers.Tap("Beats", Edit);
    // The teacher's own words follow the made-up part. When the exercise changes from scale to
    // rhythm, that first part is written anew and " Twice a day!" has to stay behind it.
    player.Type("Task Description", " Twice a day!");
    Tap("Change Exercise Button");
    Tap("Rhythm Tab");
    Tap("Practice Button");
    EXPECT_EQ(Typed("Task Description"), "Theme: Rhythm, Difficulty: Easy, 4/4 Twice a day!");
    for (const char* button : {"Save Task Button", "Hand Out Button"}) {
        // The name is typed again in both rounds, so that each button is tested against the
        // handed-out "Taken" from a fresh start without a warning.
        player.Type("Task Name", "Taken");
        Tap(button);
        EXPECT_TRUE(IsWarning()) << button;
    }
    player.Type("Task Name", "Drums");
    TapWithAFailureFirst<CreateStudyGroupTaskPracticePopUp>("Hand Out Button");
    // The saved draft has turned into the handed-out task: a "Beats" that still stood here as not
    // handed out would be a second row.
    EXPECT_THAT(Rows(), ElementsAre("Drums | 0%"));
    const PracticeTaskPtr task = Groups().GetSubmittedTeacherTaskPractice(Code).at(0);
    // Shows that the changed exercise and the limited number of runs have reached the group, and
    // not the values from when the task was first saved.
    EXPECT_EQ(std::pair(task->GameType(), task->RunsRequired()), std::pair(ELevelType::RiverMelody, 5));
    // The two are "Taken" from the start and "Drums"; the failed first try has added no third one.
    EXPECT_THAT(Groups().GetMyTeacherTasksPractice(), SizeIs(2));
}

TEST_F(TaskPopUpsTest, ASongTaskIsHandedOutOnlyToAGroupThatIsStillThere) {
    Classroom room(backend, me, "Class 3b", Code);
    OpenTasks(true, "Song Tasks");
    fingers.Tap(NewTask);
    fingers.Tap("", Add);
    player.Type("Task Description", "Sing along");
    TapWithAFailureFirst<CreateStudyGroupTaskCompleteSongPopUp>("Hand Out Button");
    EXPECT_THAT(Rows(), SizeIs(1));
    EXPECT_EQ(Groups().GetMyTeacherTasksCompleteSong().at(0)->description, "Sing along");

    fingers.Tap(NewTask);
    fingers.Tap("", Add);
    // The pop-up is used a second time and must not bring along the description of the song handed
    // out before.
    EXPECT_EQ(Typed("Task Description"), "");
    // A change to std::nullopt removes the entry. The new group then has the same name but another
    // code, so a hand-out that went by the name would land in the wrong class.
    backend.Write("studyGroups", {{"Class 3b", std::nullopt}});
    const Classroom ofThisYear(backend, me, "Class 3b", "NEW234");
    Tap("Hand Out Button");
    EXPECT_THAT(TakeMessage(), HasSubstr("group is not here"));
    EXPECT_FALSE(IsAnyShowing<CreateStudyGroupTaskCompleteSongPopUp>());
    // Nothing may be written below the old group's node either, since that would leave tasks in a
    // group that no longer stands in the list.
    EXPECT_FALSE(backend.Read(room.Node() + "/taskCompleteSong").Root());
    EXPECT_THAT(Rows(), ElementsAre("Class 3b | NEW234"));
}

TEST_F(TaskPopUpsTest, ASongWhoseInstrumentIsMissingLeadsBackToItsTaskAgainAndAgain) {
    constexpr int Song = 3;
    MyClassAsStudent().AddSongTask(Song);
    // Taking away one of the song's instruments is enough to bring up the pop-up that asks for it
    // in place of the song.
    Save().SetInstrumentPurchased(SongDataManager::Instance()->GetSongInstruments(Song).at(0), false);
    OpenTasks(false, "Song Tasks");
    // The volume is taken before the first round, so music that the two tries turned down and did
    // not turn up again shows in the comparison at the end.
    const float volume = MusicManager::Instance()->CurrentVolume();
    // One round would not notice a way back that works once and leaves something behind which
    // spoils the next try.
    for (int round = 0; round < 2; ++round) {
        fingers.Tap("", Play);
        Tap("Play Task Button");
        ASSERT_TRUE(player.WaitUntil(IsAnyOpen<RequiredInstrumentPopUp>, 5));
        Settle();
        Tap("Required Instrument Canvas/Pop-up/Window/Close Button");
        ASSERT_THAT(Rows(), SizeIs(1));
    }
    // A fade of the music needs time to finish, so the volume is compared after two seconds.
    player.Wait(2);
    EXPECT_FLOAT_EQ(MusicManager::Instance()->CurrentVolume(), volume);
}

TEST_F(TaskPopUpsTest, AComposeTaskIsSavedRenamedAndHandedOutToEveryMember) {
    Classroom room(backend, me, "Class 3b", Code);
    // The names serve as ids as well, which is why Bea's copy can be looked up by "Bea" further
    // down.
    for (const char* name : {"Ann", "Bea", "Cleo"}) room.AddStudent(name, name);
    OpenTasks(true, "Compose Tasks");
    fingers.Tap(NewTask);
    // Without a song there is nothing to save or to hand out, so both buttons have to be out of
    // reach until the composer has been visited.
    EXPECT_FALSE(player.CanTouch("Teacher/Window/Hand Out Button") || player.CanTouch("Teacher/Window/Save Task Button"));
    Compose("Compose Button", 77);
    Tap("Save Task Button");
    EXPECT_TRUE(IsAnyOpen<CreateMusicCollaborationPopUp>()) << "it has no name";
    player.Type("Task Name", "Rain");
    Tap("Save Task Button");
    fingers.Tap("Rain", Edit);
    player.Type("Task Name", "Finish the Tune");
    Tap("Hand Out Button");
    EXPECT_TRUE(IsWarning()) << "a template has this name";
    player.Type("Task Name", "Snow");
    TapWithAFailureFirst<CreateMusicCollaborationPopUp>("Hand Out Button");
    EXPECT_THAT(Rows(), ElementsAre("Snow | 0%"));
    // Ann, Bea and Cleo have their own copies, and there is one more besides. The failed first try
    // must not have left further ones.
    EXPECT_EQ(backend.Read(room.Node() + "/collaboration").Root().Size(), 4u);
    EXPECT_EQ(Groups().GetGroupData(Code)->GetCollaborationOfMember("Snow", "Bea")->Song()->songMainData.tempo, 77);

    fingers.Tap(Templates);
    fingers.Tap("Finish the Tune", View);
    EXPECT_FALSE(player.Find<InputField>("Task Name").IsOn());
    // A template can be looked at in the composer, but the tempo of 60 set there must not stick:
    // the pop-up still has to show the template's 100.
    Compose("Open Song Button", 60);
    EXPECT_EQ(CreateMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo, 100);
    CloseWindow();
    EXPECT_THAT(Rows(), testing::Contains(HasSubstr("Finish the Tune")));
    // A preview that stayed switched on would make the next task look like a template, so closing
    // the window has to end it.
    EXPECT_FALSE(UserGroupsScreen::IsTeacherTemplatePreview() || IsAnyActive<CreateMusicCollaborationPopUp>());
}

TEST_F(TaskPopUpsTest, ATasksSongThatIsPutIntoTheLibraryLeavesTheDeskToTheSongThatLiesThere) {
    MyClassAsStudent().AddComposeTask("Rain");
    // "Moon" is made the song that lies open in the free composer, by its id and by its name. Both
    // entries have to come through the visit for the task unchanged.
    UserSongManager::Instance()->UpdateMySong("Moon", {});
    const std::string moon = UserSongManager::Instance()->GetMySongId("Moon");
    Save().SetUnnamedSequencerSong(moon), Save().SetMySequencerSong("Moon");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 77, [&] {
        // These taps happen within the visit: the task's song is saved as a new song of the
        // library, which makes two with "Moon".
        Tap("Main Bar/Save Button");
        Settle();
        Tap("Save Song/Pop-up/Window/Buttons/New Button");
    });
    EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), SizeIs(2));
    EXPECT_EQ(Save().UnnamedSequencerSong(), moon);
    EXPECT_EQ(Save().MySequencerSong(), "Moon");
}

TEST_F(TaskPopUpsTest, AStudentsSongOutlastsAKillALostLineANewCopyAndAFailedHandIn) {
    Classroom room = MyClassAsStudent();
    room.AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    EXPECT_FALSE(player.CanTouch("Hand In Button"));
    // Opened by hand instead of through Compose, because the game is to be killed inside the
    // composer and must not come back to the hub first.
    player.Tap("Compose Button");
    ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsSequencer));
    player.WaitForScreen();
    SequencerManager::Instance()->SetTempo(66);
    // The second note starts at 48, and the song is then cut to a length of 1. The note lies
    // beyond the end but must still be there after the restart.
    SequencerManager::Instance()->GetTrack(1)->SetNotes({{0, 10, 4}, {48, 10, 4}});
    SequencerManager::Instance()->SetSongLength(1);
    SequencerScreenMain::Instance()->SetSongChanged();
    // The change has to be saved by itself within this time, since StopEngine gives the game no
    // chance to leave the composer in good order.
    player.Wait(2.1f);
    player.StopEngine();

    player.StartGame();
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo, 66);
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->Song()->songTracksData[0].Notes().size(), 2u) << "also beyond the end";
    // Two changes come close together: 68 is reported, and two frames later 70. The kill follows
    // right after the way back, so a save that held just the first change would show 68.
    Compose("Compose Again Button", 68, [&] {
        SequencerScreenMain::Instance()->SetSongChanged();
        player.Frames(2);
        SequencerManager::Instance()->SetTempo(70);
        SequencerScreenMain::Instance()->SetSongChanged();
    });
    player.StopEngine();

    player.StartGame();
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo, 70) << "its last change, too";
    // The line is lost during the visit. The song of 77 must still be kept on the device, and it
    // is this version that is handed in at the end.
    Compose("Compose Again Button", 77, [&] { backend.isReachable = false; });
    EXPECT_FALSE(IsAnyActive<EditMusicCollaborationPopUp>()) << "or the composer would open this song for ever";

    backend.isReachable = true;
    player.RestartGame();
    const std::string copy = Groups().GetGroupData(Code)->GetCollaborationOfMember("Rain", me)->uniqueId;
    // Takes the student's copy off the server while the task was begun with it, so the game has to
    // go on with a new copy under another id.
    backend.Write(room.Node(), {{"collaboration/" + copy, std::nullopt}});
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Again Button", 88, [&] {
        SequencerScreenMain::Instance()->SetSongChanged();
        player.Frames(2);
    });
    CloseWindow();
    Tap("Confirmation Canvas/Pop-up/Window/Buttons/No Button");
    EXPECT_TRUE(IsAnyActive<EditMusicCollaborationPopUp>()) << "a slip of the finger costs no song";
    CloseWindow();
    // Yes throws away what came after the last save: the 88 is dropped, and the song goes back to
    // 77.
    Tap("Confirmation Canvas/Pop-up/Window/Buttons/Yes Button");
    EXPECT_FALSE(IsAnyActive<EditMusicCollaborationPopUp>());
    fingers.Tap("Rain", Play);
    const std::string newCopy = Groups().GetGroupData(Code)->GetCollaborationOfMember("Rain", me)->uniqueId;
    // The id is asked for again, because the game made this copy after the first was removed. Now
    // it vanishes while the pop-up is open, so handing in has to manage without it, and with a
    // failed write on top.
    backend.Write(room.Node(), {{"collaboration/" + newCopy, std::nullopt}});
    TapWithAFailureFirst<EditMusicCollaborationPopUp>("Hand In Button");
    EXPECT_THAT(Rows(), ElementsAre("Rain | SUBMITTED"));
    EXPECT_EQ(Groups().GetGroupData(Code)->GetCollaborationOfMember("Rain", me)->Song()->songMainData.tempo, 77);
    // Once the song is handed in, a saved copy would offer the student a second, outdated version
    // of the same task.
    EXPECT_THAT(Groups().GetSavedCollaborations(Code), IsEmpty());
}

TEST_F(TaskPopUpsTest, ANewPasswordIsAskedForOnceTheSongIsBackAndCostsNoNote) {
    MyClassAsStudent().AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 77, [&] {
        // The password changes on the server while the child composes. Adding a coin gives the
        // game something to save, and that is how it finds out that its session has ended.
        backend.Core().SetPassword("kim@example.org", "new secret");
        Save().AddPlayerCoins(1);
        player.Wait(2);
        // The game knows that the session is over but must leave the composer open and not start
        // to connect, or the song would be interrupted.
        EXPECT_TRUE(SceneLauncher::IsSequencer() && Server().HasSessionEnded() && !Watchdog().IsConnecting());
    });
    ASSERT_TRUE(player.WaitUntil([&] { return player.CanTouch("Sign In Button"); }));
    EXPECT_THAT(PlayerAccountScreen::Instance()->playerSignInModule->textDescription->GetText(), HasSubstr("new password"));
    player.Type("Form/Address/Field", "kim@example.org");
    player.Type("Form/Password/Field", "new secret");
    player.Tap("Sign In Button");
    AwaitConnection();
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo, 77);
}

TEST_F(TaskPopUpsTest, OnASharedDeviceANewPasswordLeavesTheSongToTheChildWhoseItIs) {
    const auto awaitQuestion = [&] {
        // On a shared device the game stops at the choice of pupils. The object is looked for
        // first, so the button is not asked for before its canvas exists.
        ASSERT_TRUE(player.WaitUntil([&] { return Object::Find("Shared Canvases") && player.CanTouch("New Pupil Button"); }));
        Settle();
    };
    MyClassAsStudent().AddComposeTask("Rain");
    Save().SetMultiAccountEnabled(true);
    // The game is quit and launched again so that it begins with several accounts switched on, and
    // asks who is playing.
    player.Quit();
    player.LaunchGame();
    awaitQuestion();
    SignInPupil(player, "kim@example.org", Password);
    ASSERT_EQ(player.WaitForScreen(), ESceneType::Hub);
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    ASSERT_TRUE(player.Tap("Compose Button"));
    ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsSequencer));
    player.WaitForScreen();
    SequencerManager::Instance()->SetTempo(77);
    backend.Core().SetPassword("kim@example.org", "new secret");
    // The way back ends at the question for the pupil and not in the hub, so Compose with its
    // check for the hub cannot be used here.
    GUIController::Instance()->Hub();
    awaitQuestion();

    ASSERT_TRUE(player.Tap("New Pupil Button"));
    Settle();
    SignInPupil(player, "Ben B", Password, "Create Button");
    AwaitConnection();
    player.GoToHub();
    // Ben uses the same device right after kim. Her song was kept on it, but it must not turn up
    // in his account.
    EXPECT_THAT(Save().GetSavedCollaborations(), testing::Not(HasSubstr("Rain")));
    OpenSettings();
    for (const char* button : {"Account Button", "Sign Out Button"}) {
        ASSERT_TRUE(player.Tap(button));
        player.Wait(1);
    }
    awaitQuestion();
    SignInPupil(player, "kim@example.org", "new secret");
    AwaitConnection();
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    // Kim finds her 77 again after Ben has played and signed out, so the song has waited for her
    // account.
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo, 77);
}

TEST_F(TaskPopUpsTest, DraftsThatSomethingElseInterruptsAllStay) {
    Classroom(backend, me, "Class 3b", Code);
    // Two rounds with a restart between them: the second draft, which has no typed name either,
    // must not take the place of the first.
    for (const float tempo : {66.0f, 77.0f}) {
        OpenTasks(true, "Compose Tasks");
        fingers.Tap(NewTask);
        // The hub shows the missions, as it does a week's reward, before any task.
        Compose("Compose Button", tempo, [] { PlayerMissionManager::Instance()->isPlayerMissionRun = true; });
        EXPECT_FALSE(IsAnyActive<CreateMusicCollaborationPopUp>());
        player.RestartGame();
    }
    const std::vector<CollaborationPtr> drafts = Groups().GetSavedCollaborations(Code);
    ASSERT_THAT(drafts, SizeIs(2));
    EXPECT_EQ(drafts[0]->Song()->songMainData.tempo, 66);
    // A draft without a name gets a number of its own, so both can stand in the list side by side.
    EXPECT_EQ(drafts[1]->name, "Composer Task 2");
}

TEST_F(TaskPopUpsTest, ANewTaskLeavesASavedOneOfItsNameAlone) {
    Classroom(backend, me, "Class 3b", Code);
    OpenTasks(true, "Compose Tasks");
    // The first round saves "Rain" with 66 and closes the pop-up. In the second the name is
    // refused, so the pop-up stays open for the checks after the loop.
    for (const float tempo : {66.0f, 77.0f}) {
        fingers.Tap(NewTask);
        Compose("Compose Button", tempo);
        player.Type("Task Name", "Rain");
        Tap("Save Task Button");
    }
    for (const char* button : {"Save Task Button", "Hand Out Button"}) {
        Tap(button);
        EXPECT_TRUE(IsWarning()) << button;
    }
    // Had one of the refused taps gone through, the saved task would now have the new song's 77.
    EXPECT_EQ(Groups().GetSavedCollaboration(Code, "Rain")->Song()->songMainData.tempo, 66);
}

TEST_F(TaskPopUpsTest, TheLibraryHandsOutATaskAsItWasLastSavedAndCostsNoNoteOfWhatCameAfterThat) {
    Classroom(backend, me, "Class 3b", Code);
    OpenTasks(true, "Compose Tasks");
    fingers.Tap(NewTask);
    Compose("Compose Button", 66);
    player.Type("Task Name", "Rain");
    Tap("Save Task Button");
    fingers.Tap("Rain", Edit);
    Compose("Compose Again Button", 77);
    Tap("Save Task Button");
    fingers.Tap("Rain", Edit);
    Compose("Compose Again Button", 88);
    // The pop-up is still open with an unsaved 88 when the game starts anew. The last version that
    // the teacher saved on purpose is 77.
    player.RestartGame();
    Enter(true);
    fingers.Tap("Library Tab");
    fingers.Tap("Rain", Assign);
    fingers.Tap("Class 3b", Select);
    fingers.Tap(HandOut);
    // What she saved goes to the class, and what she left unsaved goes into her own library: 77 is
    // handed out and 88 is kept as a song.
    EXPECT_EQ(Groups().GetGroupCollaborations(Code).at(0)->Song()->songMainData.tempo, 77);
    EXPECT_THAT(TemposOfOwnSongs(), ElementsAre(88));
}

TEST_F(TaskPopUpsTest, WhatATeacherTypesForATaskStaysWhileTheGameSignsInAnew) {
    Classroom(backend, me, "Class 3b", Code);
    OpenTasks(true, "Compose Tasks");
    fingers.Tap(NewTask);
    Compose("Compose Button", 77, [] { ComposerHands::List().SetSongChanged(); });
    player.Type("Task Description", "Like rain on a roof");
    // The save has to be finished before the other device writes, or it would replace the stars
    // written below.
    AwaitSaving();
    backend.Write(RecordOf("kim"), {{"Writer", "phone/"}, {"PlayerStars", "7"}});
    Watchdog().ForceConnect();
    AwaitConnection();
    // Shows that the new record has really been loaded. Without that, the open pop-up and its text
    // would prove nothing about signing in anew.
    EXPECT_EQ(Save().PlayerStars(), 7);
    EXPECT_TRUE(IsAnyOpen<CreateMusicCollaborationPopUp>());
    EXPECT_EQ(Typed("Task Description"), "Like rain on a roof");
}

TEST_F(TaskPopUpsTest, AnAdministratorWithTheDevelopersSwitchSavesTemplates) {
    backend.MakeAdministrator("kim@example.org");
    // The account was made an administrator on the server, so the game is started again to learn
    // of its new rights.
    player.RestartGame();
    Save().SetDeveloperToolCustomSongs(true);
    Classroom(backend, me, "Class 3b", Code);
    OpenTasks(true, "Compose Tasks");
    fingers.Tap(NewTask);
    Compose("Compose Button", 77);
    player.Type("Task Name", "Rain");
    Tap("Template Button");
    fingers.Tap("Back Button");
    fingers.Tap("Practice Tasks");
    fingers.Tap(NewTask);
    Tap("Practice Button");
    player.Type("Task Name", "Steps");
    player.Type("Runs", "2");
    Tap("Template Button");
    // A template belongs to no class and no teacher, so both ids are stored empty. The record's
    // key has an underscore where the name has a star, as "Steps _" and "Steps *" show below.
    EXPECT_THAT(backend.ReadRecord("taskTemplates/composer")["Rain _"], HasSubstr(R"("groupId":"","ownerId":"")"));
    EXPECT_THAT(backend.ReadRecord("taskTemplates/practice")["Steps _"], HasSubstr(R"("name":"Steps *")"));
}

TEST_F(TaskPopUpsTest, ATaskOrGroupThatIsDeletedUnderAStudentsHandsEndsInAPlainMessageAndCostsNoSong) {
    Classroom room = MyClassAsStudent();
    // Naming the player makes this a task that has been handed in already, which is why its row
    // opens with Results and not with Play.
    room.AddComposeTask("Rain", {me});
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Results);
    backend.Write(room.Node(), {{"collaboration", std::nullopt}});
    Tap("Hand In Button");
    EXPECT_THAT(TakeMessage(), HasSubstr("task is not here"));
    EXPECT_THAT(Rows(), IsEmpty());

    room.AddComposeTask("Snow", {me});
    fingers.Tap("Refresh Button");
    fingers.Tap("Snow", Results);
    Compose("Compose Again Button", 77);
    backend.Write("studyGroups", {{"Class 3b", std::nullopt}});
    // The new group has the same name and a task of the same name, but another code. The old song
    // must not be handed in there by mistake.
    Classroom ofThisYear(backend, "teacher", "Class 3b", "NEW234");
    ofThisYear.AddStudent(me, "Kim");
    ofThisYear.AddComposeTask("Snow");
    Tap("Hand In Button");
    EXPECT_THAT(TakeMessage(), HasSubstr("group is not here"));
    EXPECT_EQ(GroupFingers::Page().title, "Study Groups");
    EXPECT_FALSE(IsAnyShowing<EditMusicCollaborationPopUp>() || IsAnyShowing<ConfirmationPopUp>());
    // The task in the new group has to be untouched, while both songs of the vanished tasks stand
    // in the library.
    EXPECT_FALSE(Groups().GetGroupData("NEW234")->GetCollaborationOfMember("Snow", me)->IsMemberSubmitted());
    EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), ElementsAre("Rain", "Snow"));
}

// The teacher deletes the task while its row still shows, and the child goes on with it. Later she removes the child.
TEST_F(TaskPopUpsTest, ASongWhoseTaskOrGroupIsGoneStandsInTheLibraryOnce) {
    Classroom room = MyClassAsStudent();
    room.AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 66);
    Tap("Student/Window/Save Task Button");
    fingers.Tap("Back Button");
    backend.Write(room.Node(), {{"collaboration", std::nullopt}});
    // The list now takes a while to be read again, so the row of the deleted task can still be
    // tapped in the meantime.
    backend.delayFrames = 60;
    player.Tap("Compose Tasks");
    player.Wait(0.5f);
    fingers.Tap("Rain", Play);
    Groups().RestartDatabaseRead();  // as a server in the place of another does
    Groups().ReadDatabase();
    player.Wait(5);
    // The row may not vanish under the open pop-up, even though the groups have been read anew
    // without the task.
    EXPECT_THAT(Rows(), SizeIs(1));
    Compose("Compose Again Button", 77);
    Tap("Hand In Button");
    EXPECT_THAT(TakeMessage(), HasSubstr("task is not here"));
    // The song was saved with 66 and went on to 77. It has to stand in the library one time, with
    // the later tempo, and not once for each version.
    EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), ElementsAre("Rain"));
    EXPECT_EQ(UserSongManager::Instance()->GetMySongDataWithName("Rain")->GetSongTempo(), 77);

    backend.delayFrames = 0;
    room.AddComposeTask("Snow");
    fingers.Tap("Refresh Button");
    fingers.Tap("Snow", Play);
    Compose("Compose Button", 88);
    Tap("Student/Window/Save Task Button");
    // Here the student leaves the group instead of the task leaving the server. The saved song of
    // 88 is found to be without a group at the next start.
    backend.Write(room.Node(), {{"members/" + me, std::nullopt}});
    player.RestartGame();
    EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), ElementsAre("Rain", "Snow"));
}

// As where a school begins a year with an empty server, and the account gets another id.
TEST_F(TaskPopUpsTest, ASongForATaskOfAnEarlierServerStandsInTheLibrary) {
    MyClassAsStudent().AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 66);
    Tap("Student/Window/Save Task Button");
    // The old password no longer opens the account, so the restart leaves the player as a guest
    // and the song must wait.
    backend.Core().SetPassword("kim@example.org", "new secret");
    player.RestartGame();
    EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), IsEmpty()) << "it waits for its owner, not for a guest";
    // The construction itself is what matters: this backend takes the place of the first one and
    // has to live until the end of the test. Signing in there gives kim another id.
    const TestBackend next;
    player.RestartGame();
    SignInAs("kim");
    EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), ElementsAre("Rain"));
}

// Until the composer has opened, it still holds what was last on it.
TEST_F(TaskPopUpsTest, ATaskKeepsItsSongWhereTheGameIsPutAwayWhileTheComposerOpens) {
    MyClassAsStudent().AddComposeTask("Rain");
    // Leaves a song of 77 on the composer, which has nothing to do with the task and must not get
    // into it.
    player.GoTo(ESceneType::Sequencer);
    SequencerManager::Instance()->SetTempo(77);
    player.GoToHub();
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    const int tempo = EditMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo;
    ASSERT_TRUE(player.Tap("Compose Button"));
    ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsSequencer));
    // The game is put away before the composer's screen is ready. A save at this moment would
    // store the old 77 as the task's song.
    player.StayAway(TimeSpan::FromMinutes(1));
    player.WaitForScreen();
    EXPECT_EQ(SequencerManager::Instance()->Tempo(), tempo);
}

TEST_F(TaskPopUpsTest, ATaskOfWhichTwoDevicesHaveEachMadeACopyIsListedOnce) {
    Classroom room = MyClassAsStudent();
    room.AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    const std::string copies = room.Node() + "/collaboration/";
    const auto copy = backend.ReadRecord(copies + Groups().GetGroupData(Code)->GetCollaborationOfMember("Rain", me)->uniqueId);
    // The same fields are written again under a second id, so the student has two copies of one
    // task on the server.
    backend.Write(copies + "second", {copy.begin(), copy.end()});
    fingers.Tap("Refresh Button");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 66);
    Tap("Hand In Button");
    // A second row would be the other copy, still waiting to be handed in though the task is done.
    EXPECT_THAT(Rows(), ElementsAre("Rain | SUBMITTED"));
}

TEST_F(TaskPopUpsTest, ATeachersTaskThatIsOnlyPutAwayGivesWayToWhatAnotherDeviceHasMadeOfIt) {
    Classroom(backend, me, "Class 3b", Code);
    OpenTasks(true, "Compose Tasks");
    fingers.Tap(NewTask);
    player.Type("Task Name", "Rain");
    Compose("Compose Button", 66, [] { ComposerHands::List().SetSongChanged(); });
    GoOnAt("phone", 77);
    // Pausing makes the game save, and so it meets the phone's version while its own pop-up is
    // still open.
    player.Pause(), player.Resume();
    Tap("Save Task Button");
    AwaitSaving();
    // Nothing was changed here after the phone went on with the task. Its 77 therefore wins, and
    // the 66 is no separate work that would have to go into the library.
    EXPECT_EQ(Groups().GetSavedCollaborations(Code).at(0)->Song()->songMainData.tempo, 77);
    EXPECT_THAT(UserSongManager::Instance()->GetMySongNames(), IsEmpty());
}

// Its list, the task itself or the composer stands open here, or its news is on the way while the child opens the task.
TEST_F(TaskPopUpsTest, WhatAnotherDeviceHasMadeOfAComposeTaskIsNotBuried) {
    MyClassAsStudent().AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 66);
    Tap("Student/Window/Save Task Button");
    GoOnAt("tablet", 77);
    // Changes the record so that there is something to save. It is by this save that the game
    // comes upon the tablet's version.
    Save().AddPlayerCoins(1);
    AwaitSaving();
    fingers.Tap("Rain", Play);
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo, 77);
    // The 79 is work of this device, and the laptop's 80 goes on from it. The 80 therefore takes
    // its place, and 79 needs no copy in the library.
    Compose("Compose Again Button", 79, [] { ComposerHands::List().SetSongChanged(); });
    GoOnAt("laptop", 80);
    Save().AddPlayerCoins(1);
    Watchdog().ForceConnect();  // as where the session has ended
    AwaitConnection();
    fingers.Tap("Rain", Play);
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo, 80);
    Compose("Compose Again Button", 81, [&] {
        // This time both devices have changed the song independently: 81 here and 82 there. The 81
        // stays with the task, and 82 has to be kept in the library.
        GoOnAt("computer", 82);
        Save().AddPlayerCoins(1);
        Watchdog().ForceConnect();
        AwaitConnection();
    });
    Tap("Student/Window/Save Task Button");

    // Answers are now slow. The wait below ends when the game has asked for its own record, so the
    // child opens the task while the 88 is still on its way.
    backend.delayFrames = 90;
    GoOnAt("phone", 88);
    Save().AddPlayerCoins(1);
    ASSERT_TRUE(
        player.WaitUntil([&] { return backend.calls.back().path == RecordOf("kim") && !backend.calls.back().IsWrite(); }));
    fingers.Tap("Rain", Play);
    backend.delayFrames = 0;
    player.Wait(2);
    Compose("Compose Again Button", 99);
    Tap("Student/Window/Save Task Button");
    AwaitSaving();
    // The library holds just the versions that were pushed aside by work done here. 77 and 80 were
    // continued, and 99 stays with the task.
    EXPECT_THAT(TemposOfOwnSongs(), ElementsAre(82, 88));
}

TEST_F(TaskPopUpsTest, ASongThatAnotherDeviceHasHandedInIsShownInsteadOfAnEmptyTask) {
    Classroom room = MyClassAsStudent();
    room.AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 66);
    Tap("Student/Window/Save Task Button");
    AwaitSaving();
    HandInOnAnotherDevice(room, *Groups().GetSavedCollaborations(Code).at(0));
    const std::string counts = Unicode::Replace(Save().FetchData("SavedCollaborationsByDevice"), "}}", R"(,"phone":1}})");
    // The phone has handed the song in and so has emptied its list of saved ones. The changed
    // counts show that the empty list is newer, not merely missing.
    backend.Write(RecordOf("kim"),
                  {{"Writer", "phone/"}, {"SavedCollaborations", R"({"array":[]})"}, {"SavedCollaborationsByDevice", counts}});
    Save().AddPlayerCoins(1);
    AwaitSaving();
    fingers.Tap("Rain", Play);
    // Play belongs to the row that was listed before the news came. It must not open an empty task
    // when the song is already with the teacher.
    EXPECT_FALSE(IsAnyShowing<EditMusicCollaborationPopUp>());
    fingers.Tap("Rain", Results);
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo, 66);
}

// It does so while the child composes here: first what it has begun anew, then what it has handed in before.
TEST_F(TaskPopUpsTest, AHandInDoesNotBuryTheSongThatAnotherDeviceHasHandedIn) {
    Classroom room = MyClassAsStudent();
    room.AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    // Asks the group anew at each call, because the handed-in version changes between the rounds,
    // and returns a copy that can be altered.
    const auto copy = [&] { return *Groups().GetGroupData(Code)->GetCollaborationOfMember("Rain", me); };
    for (const float tempo : {66.0f, 77.0f}) {
        fingers.Tap("Rain", tempo == 66 ? Play : Results);
        Compose(tempo == 66 ? "Compose Button" : "Compose Again Button", tempo,
                [&] { HandInOnAnotherDevice(room, WithTempo(copy(), tempo + 1)); });
        Tap("Hand In Button");
        EXPECT_EQ(copy().Song()->songMainData.tempo, tempo);
    }
    EXPECT_THAT(TemposOfOwnSongs(), ElementsAre(67, 78));
}

// The group was read before the task was handed out, and waits for the students' statistics, or for the finger, to show itself.
TEST_F(TaskPopUpsTest, ASongOfAnotherDeviceStaysWithItsTaskThoughThisOneDoesNotKnowThatYet) {
    MyClassAsStudent().AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Back Button");
    backend.delayFrames = 30;
    ASSERT_TRUE(player.Tap("Compose Tasks"));
    // The finger stays down, which keeps the newly read list from showing until it is lifted.
    player.Press(Screen::Size() / 2);
    // The group itself has been read by now, and the students' statistics are still under way.
    ASSERT_TRUE(player.WaitUntil([&] { return backend.calls.back().path.starts_with("playerStats"); }));
    MusicCollaborationData copy = *Groups().GetGroupData(Code)->GetCollaborationOfMember("Rain", me);
    // The group that was read knows neither name. "Snow" arrives while the statistics are awaited,
    // "Hail" when the finger alone holds the list back. Neither may be taken for the song of a
    // deleted task.
    for (const char* name : {"Snow", "Hail"}) {
        copy.name = name;
        Groups().AddSavedCollaboration(copy);
        player.Wait(2);
    }
    player.Lift();
    player.Wait(1);
    EXPECT_THAT(Groups().GetSavedCollaborations(Code), SizeIs(2));
}

TEST_F(TaskPopUpsTest, WhatWasComposedForATaskBeforeTheGameIsPutAwayIsThereForTheNextDevice) {
    MyClassAsStudent().AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 66, [&] {
        AwaitSaving();
        // The record on the server is changed by someone else just before the pause, so the save
        // has to deal with that and still finish in time.
        backend.Write(RecordOf("kim"), {{"Writer", "phone/"}, {"PlayerStars", "7"}});
        ComposerHands::List().SetSongChanged();
        player.Pause();
        ASSERT_THAT(Groups().GetSavedCollaborations(Code), SizeIs(1));
        // The comparison comes before Resume: the song must be on the server while the game is put
        // away, when the child may already be picking up the next device.
        EXPECT_EQ(backend.ReadRecord(RecordOf("kim"))["SavedCollaborations"], Save().FetchData("SavedCollaborations"));
        player.Resume();
    });
}

// The line dies once the song has arrived, twice, and the teacher has handed the task out anew with other words.
TEST_F(TaskPopUpsTest, AHandInWhoseAnswerIsLostBringsNoOlderVersionIntoTheLibrary) {
    Classroom room = MyClassAsStudent();
    room.AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 66);
    const std::string copy = Groups().GetGroupData(Code)->GetCollaborationOfMember("Rain", me)->uniqueId;
    backend.Write(Join(room.Node(), "/collaboration/", copy), {{"description", "Let it pour"}});
    // Reads work throughout. Writes to the group arrive but seem to fail, and writes to the
    // player's own record do fail, so the game cannot note that the song was handed in.
    backend.trouble = [](const BackendRequest& call) {
        if (!call.IsWrite()) return ELineTrouble::None;
        return call.path.starts_with("studyGroups") ? ELineTrouble::LoseAnswer : ELineTrouble::Fail;
    };
    for (int tries = 0; tries < 2; ++tries) {
        Tap("Hand In Button");
        ASSERT_TRUE(player.WaitUntil(IsAnyOpen<MessagePopUp>, 60));
        TakeMessage();
    }
    // The song on the server is this device's own 66. With its new description it may look like
    // another version, but it must not be filed as someone else's work.
    EXPECT_THAT(TemposOfOwnSongs(), IsEmpty());
    Compose("Compose Again Button", 77, [] { ComposerHands::List().SetSongChanged(); });
    backend.trouble = nullptr;
    Tap("Hand In Button");
    EXPECT_THAT(Rows(), ElementsAre("Rain | SUBMITTED"));
    // The 66 that 77 replaces is an older state of the same song, so it is not worth a place in
    // the library either.
    EXPECT_THAT(TemposOfOwnSongs(), IsEmpty());
}

TEST_F(TaskPopUpsTest, ATaskThatAStudentHasBegunSaysWhatTheTeacherWantsNow) {
    Classroom room = MyClassAsStudent();
    room.AddComposeTask("Rain");
    OpenTasks(false, "Compose Tasks");
    fingers.Tap("Rain", Play);
    Compose("Compose Button", 66);
    Tap("Save Task Button");
    const std::string copy = Groups().GetGroupData(Code)->GetCollaborationOfMember("Rain", me)->uniqueId;
    // Just the description is changed on the server. The open task has to show the new words
    // together with the song of 66 that the student has already saved.
    backend.Write(Join(room.Node(), "/collaboration/", copy), {{"description", "Let it pour"}});
    fingers.Tap("Refresh Button");
    fingers.Tap("Rain", Play);
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->textDescription->Get<Text>()->GetText(), "Let it pour");
    EXPECT_EQ(EditMusicCollaborationPopUp::Instance()->Song()->songMainData.tempo, 66);
}

TEST_F(TaskPopUpsTest, ATaskThatIsHandedOutAsTheGameIsPutAwayLeavesNoDraft) {
    Classroom(backend, me, "Class 3b", Code);
    OpenTasks(true, "Compose Tasks");
    fingers.Tap(NewTask);
    player.Type("Task Name", "Rain");
    Compose("Compose Button", 66);
    backend.delayFrames = 20;
    ASSERT_TRUE(player.Tap("Hand Out Button"));
    // The group knows the task by now, but with the delay the hand-out may not be finished. The
    // pause falls into this gap, where the draft could be saved once more.
    ASSERT_TRUE(player.WaitUntil([] { return Groups().IsCollaborationExistWithName(Code, "Rain"); }));
    player.Frames(10);
    player.Pause(), player.Resume();
    backend.delayFrames = 0;
    player.Wait(2);
    // A draft saved by the pause would show as a second row that is not handed out.
    EXPECT_THAT(Rows(), ElementsAre("Rain | 0%"));
}

TEST_F(TaskPopUpsTest, ATeachersSavedTaskOpensAsAnotherDeviceHasLeftIt) {
    Classroom room(backend, me, "Class 3b", Code);
    Enter(true);
    TeacherTaskPracticeData practice;
    practice.uniqueId = "A1", practice.groupId = Code, practice.name = "Scales", practice.description = "old";
    practice.difficulty = "Easy";
    Groups().AddSavedTeacherTaskPractice(practice);
    Groups().AddSavedTeacherTaskCompleteSong({.groupId = Code, .songId = 3, .description = "old"});
    fingers.Tap("Class 3b", Open);
    // Does for both kinds of task what GoOnAt does for songs: it waits for the last save, puts in
    // a list and a new count for the device, and lets the game meet them with its next save.
    const auto changeElsewhere = [&](const std::string& key, const std::string& device, const std::string& list) {
        AwaitSaving();
        const std::string counts = Unicode::Replace(Save().FetchData(key + "ByDevice"), "}}", Join(",\"", device, "\":1}}"));
        // The key is part of the Writer, so the phone's change to the practice list and its change
        // to the song list come from different writers.
        backend.Write(RecordOf("kim"), {{"Writer", Join(device, key, "/")}, {key, list}, {key + "ByDevice", counts}});
        Save().AddPlayerCoins(1);
        AwaitSaving();
    };
    const std::tuple<const char*, const char*, std::function<void()>> cases[] = {
        {"Practice Tasks", "SavedTeacherTasksPractice", [&] { room.AddPracticeTask("Scales"); }},
        {"Song Tasks", "SavedTeacherTasksCompleteSong", [&] { room.AddSongTask(3); }}};
    for (const auto& [kind, key, handOut] : cases) {
        fingers.Tap(kind);
        // The other device's edit is made directly in the stored text: the description "old"
        // becomes "new", and the rest stays as it was.
        changeElsewhere(key, "phone", Unicode::Replace(Save().FetchData(key), "old", "new"));
        fingers.Tap("", Edit);
        EXPECT_EQ(Typed("Task Description"), "new") << kind;
        CloseWindow();

        handOut();
        // The laptop has handed the task out and so has no saved one left. Tapping Edit on the row
        // that stood here must lead to the handed-out task with its 0% and not bring back the
        // saved one.
        changeElsewhere(key, "laptop", R"({"array":[]})");
        fingers.Tap("", Edit);
        EXPECT_THAT(Rows(), ElementsAre(HasSubstr("0%"))) << kind;
        fingers.Tap("Back Button");
    }
}

TEST_F(TaskPopUpsTest, ATaskThatIsDeletedWhileItIsPlayedIsToldOnTheWayBack) {
    Classroom room = MyClassAsStudent();
    room.AddSongTask(2);
    room.AddPracticeTask("Steps");
    OpenTasks(false, "Song Tasks");
    // The first round plays the song task, and the taps at the end of the loop lead on to the
    // practice task for the second.
    for (const char* node : {"taskCompleteSong", "taskPractice"}) {
        fingers.Tap("", Play);
        player.Tap("Play Task Button");
        ASSERT_TRUE(player.WaitUntil([] { return !SceneLauncher::IsHub(); }));
        player.WaitForScreen();
        // The whole node is removed while the task is played, so the message has to come on the
        // way back, before the student looks for the result.
        backend.Write(room.Node(), {{node, std::nullopt}});
        player.GoToHub();
        Settle();
        EXPECT_THAT(TakeMessage(), HasSubstr("task is not here")) << node;
        EXPECT_THAT(Rows(), IsEmpty());
        fingers.Tap("Back Button");
        fingers.Tap("Practice Tasks");
    }
}

TEST_F(TaskPopUpsTest, ButtonsHideByRoleDeviceAndAge) {
    struct Case {
        bool isStudent, isShared;
        int age;
        std::string shown;
    };
    // The letters name the buttons that must be on. A teacher of 10 on a device of her own sees b,
    // d and u; a student of 40 sees a and d. The third case is also 10 but has no u, since age
    // alone does not bring it up.
    for (const Case& each : {Case{false, false, 10, "bdu"}, {true, false, 40, "ad"}, {true, true, 10, "ac"}}) {
        Save().SetStudyGroupStudent(each.isStudent);
        Save().SetMultiAccountEnabled(each.isShared);
        Save().SetPlayerAge(each.age);
        // Buttons a and b are opposites for study mode, as are c and d for a shared device, so
        // exactly one of each pair is on in every case.
        player.WriteContent("templates/marks.json", R"({"name": "Marks", "children": [
            {"name": "a", "StudyModeButton": {}}, {"name": "b", "StudyModeButton": {"isActiveWithStudyMode": false}},
            {"name": "c", "MultiAccountButton": {}}, {"name": "d", "MultiAccountButton": {"isActiveWithMultiAccount": false}},
            {"name": "u", "UnderageButton": {}}]})");
        const Ref<Object> marks = &Instantiate(*Asset<Template>::Load("marks"));
        player.Frames(2);
        std::string shown;
        for (const char* name : {"a", "b", "c", "d", "u"}) shown += marks->Child(name)->IsActive() ? name : "";
        EXPECT_EQ(shown, each.shown);
    }
}

TEST_F(TaskPopUpsTest, ItsScreensAreSound) {
    Classroom room(backend, me, "Class 3b", Code);
    // The player owns the class and is also its student, so one room serves both halves of the
    // test and Enter can switch between them.
    room.AddStudent(me, "Kim");
    room.AddSongTask(2);
    room.AddPracticeTask(LongName);
    room.AddComposeTask("Rain");
    // Handed in by the player already, so that the long name can also be seen in the pop-up for
    // results.
    room.AddComposeTask(LongName, {me});
    const auto look = [&](std::string_view name, std::string_view leave = "Window/Close Button") {
        ExpectSoundScreen(player, Join("task_", name));
        Tap(leave);
    };
    // Goes over to another tab and back, which returns the Tasks tab to the choice of kinds
    // whatever list was open before.
    const auto turnTo = [&](std::string_view kind) {
        fingers.Tap("Game Stats Tab"), fingers.Tap("Tasks Tab"), fingers.Tap(kind);
    };
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.RestartGame();
        Enter(true);
        fingers.Tap("Lesson Tab");
        look("lesson", "Lesson Plan/Back Button");
        fingers.Tap(CreateGroup);
        // The name is taken, so the tap brings up the warning and the screen is checked with it,
        // at its fullest.
        player.Type("Group Name", "Class 3b");
        Tap("Create Group Button");
        look("new_group");
        fingers.Tap("Class 3b", Open);
        fingers.Tap("Song Tasks");
        fingers.Tap(NewTask);
        fingers.Tap("", Add);
        look("new_song");
        turnTo("Practice Tasks");
        fingers.Tap(NewTask);
        Tap("Practice Button");
        Tap("Save Task Button");
        look("new_practice");
        turnTo("Compose Tasks");
        // Finds the row of LongName by its beginning, so the question is checked with the longest
        // name in it.
        fingers.Tap("WWW", Delete);
        look("question", "Cancel Button");
        fingers.Tap(NewTask);
        look("new_compose");
        // Opened directly with a template, to show the pop-up with a song in it without a visit to
        // the composer for each screen shape.
        CreateMusicCollaborationPopUp::Instance()->ShowNewCollaborationFromTemplate(
            *Groups().TeacherTemplatesCollaboration().at(0), Code);
        Settle();
        look("saved_compose");

        // The teacher's screens are closed before the role changes, so that the student's list is
        // built anew.
        UserGroupsScreen::Instance()->Close();
        Enter(false);
        fingers.Tap(JoinGroup);
        // Six of the widest letters fill the field, and as the code belongs to no group here, the
        // warning is on the screen as well.
        player.Type("Group Code", "WWWWWW");
        Tap("Join Group Button");
        look("join");
        fingers.Tap("Class 3b", Open);
        for (const auto& [kind, row, action, name] : {std::tuple("Song Tasks", "", Play, "song"),
                                                      {"Practice Tasks", "", Play, "practice"},
                                                      {"Compose Tasks", "Rain", Play, "compose"},
                                                      {"Compose Tasks", "WWW", Results, "hand_in"}}) {
            turnTo(kind);
            fingers.Tap(row, action);
            look(name);
        }
    }
}
