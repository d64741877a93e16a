/*
 * Plays one whole lesson through the game's screens: a teacher founds a group and hands out a
 * song, a practice and a compose task, two students join and do them, and the teacher checks what
 * came in. Play holds this script once and calls turnOf to change person; the two tests differ in
 * how that happens, with separate data folders against a server process or with sign-ins on one
 * shared device. What a turn leaves for later ones stays in the fixture: the group's code, the
 * song's name and the teacher's opening notes. The order of turns is therefore fixed, since Join
 * types the code that MakeGroup has read.
 */
#include "engine/sound/sound_log.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/player_name_pop_ups.h"
#include "game/backend/transport/http_line.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/screen/group_page.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "tests/backend/account/account_test.h"
#include "tests/driver/child_process.h"
#include "tests/driver/classroom.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/concert_ways.h"
#include "tests/driver/pupil.h"
#include "tests/driver/waited_line.h"

using testing::ElementsAre;
using testing::StartsWith;
using enum EGroupAction;

namespace {
// All by touch. Only the guide through a player's first minutes is passed over.
class LessonTest : public AccountScreensTest {
protected:
    // Leaves out the base class's set-up on purpose: both tests put their own backend in place
    // before they first start the game.
    void SetUp() override {}
    void TearDown() override {
        // A failure can come while no game is running, between Quit and the next start, and then
        // there is no screen to picture.
        if (HasFailure() && SceneLauncher::Instance()) player.Picture("lesson_failure");
        // The first test's opener refers to its local server, which is gone once the test body has
        // returned, so the opener must not outlive it.
        BackendLine::SetOpener(nullptr);
        AccountScreensTest::TearDown();
    }

    // Whose turn it is: ends on their list of groups.
    void Play(const std::function<void(const std::string& name, bool isNew)>& turnOf) {
        turnOf(Teacher, true);
        MakeGroup();
        turnOf("Anna", true);
        Join();
        turnOf(Teacher, false);
        HandOutTasks();
        turnOf("Anna", false);
        fingers.Tap("Class 3b", Open);
        PlaySongLevel();
        PlayPracticeRun();
        // Kept for Hear. Anna adds two notes to the teacher's and Benno one, so a mix-up of their
        // songs shows in the count already.
        const std::vector<GridNote> annas = HandInSong(2);
        // Benno leaves the song task out, which is why SeeResults expects "0 / " for him.
        turnOf("Benno", true);
        Join();
        fingers.Tap("Class 3b", Open);
        PlayPracticeRun();
        const std::vector<GridNote> bennos = HandInSong(1);
        turnOf(Teacher, false);
        SeeResults();
        Hear("Anna", annas);
        Hear("Benno", bennos);
    }

    // ---- Getting there
    void Tap(std::string_view button) {
        // Being there isn't enough: the button must be within reach of a finger, which may take
        // until the backend has answered.
        pupil.Await(
            button, [&] { return player.CanTouch(button); }, 10);
        player.Tap(button);
        player.Frames(2);
        fingers.Settle();
    }
    void Reach(ESceneType scene) {
        pupil.Await("the next screen", [&] { return SceneLauncher::CurrentSceneType() == scene; });
        player.WaitForScreen();
        fingers.Settle();
    }
    void OpenRoles() {
        Tap("Settings Button");
        Tap("Groups Button");
        if (IsAnyShowing<ParentAgeGate>()) PassParentGate(player);
    }
    void ChooseRole(std::string_view button) {
        Tap(button);
        // Roles are chosen from the hub, so Reach(Hub) could be content with the scene as it was
        // before the choice took effect.
        player.Wait(0.5f);
        Reach(ESceneType::Hub);
    }
    void EnterGroups(const std::string& name) {
        Tap("School");
        if (IsAnyOpen<PlayerNameIngamePopUp>()) {
            player.Type(PlayerNameIngamePopUp::Instance()->Owner().Path() + "/Window/Name/Field", name);
            Tap("Save Name Button");
        }
        pupil.Await("the groups", IsAnyOpen<UserGroupsScreen>, 10);
        fingers.Settle();
        fingers.Tap("Continue Button");
    }
    void TurnTo(std::string_view kind) {
        // If the kind can't be touched, a task list is open; one step back leads to the page with
        // the kinds.
        if (!player.CanTouch(kind)) fingers.Tap("Back Button");
        fingers.Tap(kind);
    }

    // ---- The teacher
    void MakeGroup() {
        fingers.Tap(CreateGroup);
        player.Type("Group Name", "Class 3b");
        Tap("Create Group Button");
        // The teacher has just this one group, so the first row is the new one and its first cell
        // shows the code.
        code = GroupFingers::Page().rows.at(0).cells.at(0).text;
    }
    void HandOutTasks() {
        fingers.Tap("Class 3b", Open);
        TurnTo("Song Tasks");
        fingers.Tap(NewTask);
        song = SongDataManager::Instance()->GetSongPackName(2);
        fingers.Tap(song, Add);
        Tap("Hand Out Button");

        TurnTo("Practice Tasks");
        fingers.Tap(NewTask);
        Tap("Practice Button");
        player.Type("Task Name", "Steps");
        player.Type("Runs", "1");
        Tap("Hand Out Button");

        TurnTo("Compose Tasks");
        fingers.Tap(NewTask);
        player.Type("Task Name", "Rain");
        // The teacher's note lies on beat 0. Students begin at beat 1, so their taps don't land on
        // its cell.
        beginning = Compose(0, 1);
        Tap("Hand Out Button");
    }
    void SeeResults() {
        fingers.Tap("Class 3b", Open);
        TurnTo("Song Tasks");
        fingers.Tap(song, Open);
        // How many levels the song has depends on the catalogue, so the text is compared up to the
        // slash.
        EXPECT_THAT(Rows(), ElementsAre(StartsWith("Anna | 1 / "), StartsWith("Benno | 0 / ")));
        fingers.Tap("Back Button");
        TurnTo("Practice Tasks");
        EXPECT_THAT(Rows(), ElementsAre("Steps | 100%"));
        fingers.Tap("Steps", Open);
        EXPECT_THAT(Rows(), ElementsAre("Anna | 1 / 1", "Benno | 1 / 1"));
        fingers.Tap("Anna", Open);
        // The playing time differs from run to run; it is enough that some time was recorded.
        EXPECT_THAT(Rows(), ElementsAre(testing::AllOf(StartsWith("1 | 0 | "), testing::Not(testing::EndsWith(" 0m 0s")))));
        // From Anna's runs to the task's results, then to the task list; TurnTo takes the last
        // step back itself.
        for (int page = 0; page < 2; ++page) fingers.Tap("Back Button");
        TurnTo("Compose Tasks");
        EXPECT_THAT(Rows(), ElementsAre("Rain | 100%"));
        // Stays on Rain's results, the page on which Hear looks for the students' buttons.
        fingers.Tap("Rain", Open);
    }
    void Hear(const std::string& name, const std::vector<GridNote>& notes) {
        // The log keeps growing throughout, so what counts is the difference.
        const size_t before = SoundLog::Notes().size();
        fingers.Tap(name, Listen);
        player.Wait(3);
        EXPECT_EQ(SoundLog::Notes().size() - before, notes.size()) << name;
        fingers.Tap(name, Composer);
        Reach(ESceneType::Sequencer);
        EXPECT_EQ(FirstTrack(), notes) << name;
        Tap("Exit Button");
        Reach(ESceneType::Hub);
    }

    // ---- A student
    void Join() {
        fingers.Tap(JoinGroup);
        player.Type("Group Code", code);
        Tap("Join Group Button");
    }
    void PlaySongLevel() {
        TurnTo("Song Tasks");
        fingers.Tap(song, EGroupAction::Play);
        Tap("Play Task Button");
        pupil.Await("the song", [] { return !SceneLauncher::IsHub(); });
        player.WaitForScreen();
        PassPackIntro(player);
        player.Wait(2);
        Tap("Level Button_1");
        Tap("Start Level Button");
        pupil.Await("the level", Pupil::IsInLevel);
        pupil.PlayLevel();
        Tap("Onward Button");
        player.Wait(6);
        Tap("Home Button");
        Reach(ESceneType::Hub);
        EXPECT_THAT(Rows(), ElementsAre(testing::HasSubstr(" | 1 / ")));
    }
    void PlayPracticeRun() {
        TurnTo("Practice Tasks");
        fingers.Tap("Steps", EGroupAction::Play);
        Tap("Play Task Button");
        pupil.Await("the run", Pupil::IsInLevel);
        pupil.PlayUntilResult();
        // Read while the result card still shows: the run must be recorded before the player
        // leaves the card.
        const PracticeTaskPtr task = ServerStudyGroupManager::Instance()->GetSubmittedTeacherTaskPractice(code).at(0);
        EXPECT_EQ(task->GetTotalCompletionRate(1), 100) << "a child may close the game on the card";
        pupil.LeaveResult("Onward Button");
        Reach(ESceneType::Hub);
        EXPECT_THAT(Rows(), ElementsAre("Steps | 1 / 1"));
    }
    std::vector<GridNote> HandInSong(int newNotes) {
        TurnTo("Compose Tasks");
        fingers.Tap("Rain", EGroupAction::Play);
        const std::vector<GridNote> notes = Compose(1, newNotes);
        // A student's song starts from the teacher's notes: with one of those, Anna's two make
        // three.
        EXPECT_EQ(notes.size(), beginning.size() + newNotes);
        Tap("Hand In Button");
        EXPECT_THAT(Rows(), ElementsAre("Rain | SUBMITTED"));
        return notes;
    }

    // Into the composer, a note on each of so many beats, and back.
    std::vector<GridNote> Compose(int firstBeat, int count) {
        Tap("Compose Button");
        Reach(ESceneType::Sequencer);
        ComposerHands hands{player};
        hands.EditTrack(0);
        // The row in the middle of the visible grid, cut to a whole number, so that the cells to
        // tap are on the screen.
        const int row = static_cast<int>(ComposerHands::View().ToPlace(ComposerHands::Editor().grid->LocalRect().Size() / 2).y);
        // Four columns make a beat: Compose(1, 2) taps columns 4 and 8.
        for (int beat = firstBeat; beat < firstBeat + count; ++beat) hands.TapCell(4 * beat, row);
        hands.BackToList();
        // Taken before leaving, as a copy that outlasts the sequencer scene.
        const std::vector<GridNote> notes = FirstTrack();
        Tap("Exit Button");
        Reach(ESceneType::Hub);
        return notes;
    }
    static std::vector<GridNote> FirstTrack() { return SequencerManager::Instance()->Tracks().at(0)->Notes(); }
    static std::vector<std::string> Rows() { return GroupFingers::Rows(); }

    static constexpr const char* Teacher = "Mr Kim";
    Pupil pupil{player};
    GroupFingers fingers{player};
    // These belong to the test and not to the game, so they survive its restarts between turns.
    std::string code, song;
    std::vector<GridNote> beginning;
};
}  // namespace

TEST_F(LessonTest, OnThreeDevicesWithAServer) {
    const TemporaryFolder folder;
    // Declared after the folder, so the server stops before its folder is removed.
    const ServerProcess server(folder.Path(), {});
    BackendLine::SetOpener([&] { return std::make_unique<WaitedFor<HttpLine>>(LineSettings{.address = server.Address()}); });
    // A copy of the common root, because each turn overwrites the setting with a folder below it.
    const std::string devices = player.settings.dataFolder;
    Play([&](const std::string& name, bool isNew) {
        player.Quit();
        player.settings.dataFolder = devices + "/" + name;
        if (!isNew) {
            player.StartGame();
            // Account and role were kept in this person's folder, so they go straight to the
            // groups.
            return EnterGroups(name);
        }
        player.GoToHub();
        SaveManager::Instance()->SavePlayerName(name);  // as the welcome does
        OpenRoles();
        ChooseRole(name == Teacher ? "Teacher Button" : "Student Button");
        FillInNew(name, "do-re-mi");
        EnterGroups(name);
    });
    // The game has to stop before the server, a local, goes away.
    player.Quit();
}

TEST_F(LessonTest, InTurnsOnOneClassroomDevice) {
    const WaitedBackend backend(player.settings.dataFolder);
    player.GoToHub();
    OpenRoles();
    Tap("Shared Device/Switch");
    Play([&](const std::string& name, bool isNew) {
        // On a shared device a turn begins with a restart, up to the choice of who is playing.
        RestartUntil("New Pupil Button");
        if (isNew) Tap("New Pupil Button");
        SignInPupil(player, name, "do-re-mi", isNew ? "Create Button" : "Enter Button");
        player.WaitForScreen();
        if (isNew) player.GoToHub();
        // Students take no step here; the teacher's role is the one that has to be chosen.
        if (isNew && name == Teacher) {
            OpenRoles();
            ChooseRole("Teacher Button");
        }
        EnterGroups(name);
    });
}
