// The compose tasks that a FamilyGame's students work on.

#include "engine/interface/text.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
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
EditMusicCollaborationPopUp& Task() { return *EditMusicCollaborationPopUp::Instance(); }
}  // namespace

// By the school to the task's pop-up, and into the composer.
void FamilyGame::OpenTask() {
    SaveManager& save = *SaveManager::Instance();
    if (!m_Report.isShared && !PlayerSignInManager::Instance()->IsSocialLoggedIn()) return;  // only the save is a pupil's
    if (save.GetPlayerSocialName().empty()) save.SavePlayerSocialName(m_Report.player);
    if (!save.IsStudyGroupStudentEnabled()) {
        save.SetStudyGroupStudent(true);
        HubMiniGames::Instance()->InitSpinWheel();
    }
    const std::string& task = Tasks[Below(2)];
    Note(Join("opens the task ", task));
    try {
        OpenTaskPopUp(task);
    } catch (const std::exception&) {  // the line has gone, or the server has ended the session
        LeaveSchool();
        return;
    }
    const bool isBegun = Sees("Student/Window/Compose Again Button");
    m_Player.Tap(isBegun ? "Student/Window/Compose Again Button" : "Student/Window/Compose Button");
    if (!m_Player.WaitUntil(SceneLauncher::IsSequencer)) throw std::runtime_error("a task leads to no composer");
    m_Player.WaitForScreen();
    if (!m_Player.WaitUntil([] { return ComposerHands::List().IsOpen(); })) throw std::runtime_error("no composer for a task");
    WriteTune();
}

void FamilyGame::OpenTaskPopUp(const std::string& task) {
    GroupFingers fingers{m_Player};
    fingers.Enter();
    fingers.Tap(ClassName, EGroupAction::Open);
    fingers.Tap("Compose Tasks");
    const std::vector<std::string> rows = GroupFingers::Rows();
    const auto row = std::ranges::find_if(rows, [&](const std::string& line) { return line.starts_with(task); });
    if (row == rows.end()) throw std::runtime_error("it was taken back");
    const bool isHandedIn = row->find("SUBMITTED") != std::string::npos;
    fingers.Tap(task, isHandedIn ? EGroupAction::Results : EGroupAction::Play);
}

void FamilyGame::LeaveSchool() {
    UserGroupsScreen::Instance()->ForceClosePopUps();
    if (UserGroupsScreen::Instance()->IsOpen()) UserGroupsScreen::Instance()->Close();
    m_Player.Wait(0.5f);
}

// Back to its pop-up, where it is saved or handed in.
void FamilyGame::LeaveTask() {
    const std::string tune = FamilyTunes::NameOf(SequencerManager::Instance()->Song());
    const std::string task = Task().textName->GetText();
    KeepNotes();
    ComposerHands hands{m_Player};
    hands.Tap("Exit Button");
    m_Player.WaitForScreen();
    GroupFingers fingers{m_Player};
    fingers.Settle();
    const int choice = Below(3);
    if (!Task().IsOpen()) return;  // the line has gone meanwhile
    if (choice == 0) return Crash();
    const bool isHandedIn = choice == 1;
    const char* button = isHandedIn ? "Student/Window/Hand In Button" : "Student/Window/Save Task Button";
    if (!Sees(button)) return;  // below a notice that the server is silent
    Note(Join(isHandedIn ? "hands in " : "keeps ", tune));
    hands.Tap(button);
    fingers.Settle();
    const bool isGone = IsAnyShowing<MessagePopUp>();
    if (isHandedIn && m_AreAnswersLost) m_Report.handedIn[task] = "";  // the class may have it all the same
    if (isHandedIn && !Task().IsShowing() && !isGone) m_Report.handedIn[task] = tune;
    LeaveSchool();
}
