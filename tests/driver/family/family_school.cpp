// The compose tasks that a FamilyGame's students and their teacher work on.

#include "engine/interface/text.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/groups/pop_ups/create_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/edit_music_collaboration_pop_up.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/music/song/sequencer_manager.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/world/hub/hub_mini_games.h"
#include "tests/driver/classroom.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/family/family_game.h"
#include "tests/driver/family/family_tunes.h"

namespace {
bool IsTeacher() { return SaveManager::Instance()->IsStudyGroupTeacherEnabled(); }

CollaborationPopUp& Task() {
    if (IsTeacher()) return *CreateMusicCollaborationPopUp::Instance();
    return *EditMusicCollaborationPopUp::Instance();
}

std::string Button(std::string_view name) { return Join(IsTeacher() ? "Teacher" : "Student", "/Window/", name); }
}  // namespace

void FamilyGame::TakeRole() {
    SaveManager& save = *SaveManager::Instance();
    if (save.GetPlayerSocialName().empty()) save.SavePlayerSocialName(m_Report.player);
    if (save.IsStudyGroupStudentEnabled() || save.IsStudyGroupTeacherEnabled()) return;
    m_Report.player == Teacher ? save.SetStudyGroupTeacher(true) : save.SetStudyGroupStudent(true);
    HubMiniGames::Instance()->InitSpinWheel();
}

// By the school to the task's pop-up, and into the composer.
void FamilyGame::OpenTask() {
    if (!m_Report.isShared && !PlayerSignInManager::Instance()->IsSocialLoggedIn()) return;  // only the save is a pupil's
    TakeRole();
    if (Task().IsOpen()) {
        if (Below(2) == 0) return EndTask();
    } else {
        try {
            OpenTaskPopUp();
        } catch (const std::exception&) {  // the line has gone, or the server has ended the session
            LeaveSchool();
            return;
        }
        if (!Task().IsOpen() || Below(4) == 0) return;  // the other device has handed it in, or it stays as it is
    }
    const bool isBegun = Sees(Button("Compose Again Button"));
    m_Player.Tap(Button(isBegun ? "Compose Again Button" : "Compose Button"));
    if (!m_Player.WaitUntil(SceneLauncher::IsSequencer)) throw std::runtime_error("a task leads to no composer");
    m_Player.WaitForScreen();
    if (!m_Player.WaitUntil([] { return ComposerHands::List().IsOpen(); })) throw std::runtime_error("no composer for a task");
    WriteTune();
}

void FamilyGame::OpenTaskPopUp() {
    const std::string& task = (IsTeacher() ? Drafts : Tasks)[Below(2)];
    Note(Join("opens the task ", task));
    GroupFingers fingers{m_Player};
    if (!IsAnyOpen<UserGroupsScreen>()) {
        fingers.Enter();
        fingers.Tap(ClassName, EGroupAction::Open);
        fingers.Tap("Compose Tasks");
    }
    const std::vector<std::string> rows = GroupFingers::Rows();
    const auto row = std::ranges::find_if(rows, [&](const std::string& line) { return line.starts_with(task); });
    if (IsTeacher() && row == rows.end()) {
        fingers.Tap(EGroupAction::NewTask);
        m_Player.Type("Teacher/Window/Task Name", task);
        return;
    }
    if (IsTeacher()) return fingers.Tap(task, EGroupAction::Edit);
    if (row == rows.end()) throw std::runtime_error("it was taken back");
    const bool isHandedIn = row->find("SUBMITTED") != std::string::npos;
    fingers.Tap(task, isHandedIn ? EGroupAction::Results : EGroupAction::Play);
}

void FamilyGame::LeaveSchool() {
    UserGroupsScreen::Instance()->ForceClosePopUps();
    if (UserGroupsScreen::Instance()->IsOpen()) UserGroupsScreen::Instance()->Close();
    m_Player.Wait(0.5f);
}

// Back to its pop-up.
void FamilyGame::LeaveTask() {
    KeepNotes();
    ComposerHands{m_Player}.Tap("Exit Button");
    m_Player.WaitForScreen();
    GroupFingers{m_Player}.Settle();
    const int choice = Below(4);
    if (!Task().IsOpen()) return;  // the line has gone meanwhile
    if (choice == 0 && m_MayBeKilled) return Crash();
    if (choice > 1) EndTask();  // else it stays open
}

// It is saved or handed in.
void FamilyGame::EndTask() {
    const std::string tune = Task().Song() ? FamilyTunes::NameOf(*Task().Song()) : "";
    const std::string task = EditMusicCollaborationPopUp::Instance()->textName->GetText();
    const bool isHandedIn = !IsTeacher() && Below(2) == 0;
    const std::string button = Button(isHandedIn ? "Hand In Button" : "Save Task Button");
    if (!Sees(button)) return;  // below a notice that the server is silent
    Note(Join(isHandedIn ? "hands in " : "keeps ", tune));
    if (!isHandedIn) m_Report.laidAside.push_back(tune);  // also one that was handed in before
    ComposerHands{m_Player}.Tap(button);
    GroupFingers{m_Player}.Settle();
    const bool isGone = IsAnyShowing<MessagePopUp>();
    if (isHandedIn && m_AreAnswersLost) m_Report.handedIn[task] = "";  // the class may have it all the same
    if (isHandedIn && !Task().IsShowing() && !isGone) m_Report.handedIn[task] = tune;
    if (Below(3) == 0) LeaveSchool();  // else the list stays open
}
