// The hub's share of a scene switch.

#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_arrival.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/core/sound/set_music_track.h"
#include "game/core/util/presence.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/create_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/edit_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/student_task_pop_ups.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/outreach/in_app_message_pop_up.h"
#include "game/outreach/in_app_messages_manager.h"
#include "game/outreach/rate_app_pop_up.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/progression/daily/daily_rewards_pop_up.h"
#include "game/progression/daily/log_in_date_manager.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/progression/profile/profile_manager.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_mini_games.h"

namespace {
// What Choose decides and Arrive carries out. Mission and Nothing share one branch there, which
// also looks for a waiting reward; CustomReturn goes by the stored way back.
enum class EArrival {
    Nothing,
    Mission,
    CreateCollaboration,
    EditCollaboration,
    TeacherResults,
    StudentCompleteSong,
    StudentPractice,
    InAppMessage,
    CustomReturn
};

constexpr float LongestReload = 2;  // seconds for which a slow line keeps the hub covered

// Tries the greetings in order of priority. It doesn't only choose: the daily rewards and the
// rating open right here, and Nothing then tells Arrive that no screen has to be reopened. So it
// is to be called once for an arrival.
EArrival ChooseGreeting() {
    if (LogInDateManager::Instance()->IsNextDayLogIn()) {
        if (const auto rewards = DailyRewardsPopUp::Instance()) rewards->Open();
        return EArrival::Nothing;
    }
    const EFirstTimeUserExperience step = SaveManager::Instance()->TutorialState_FTUE();
    const bool isFinished = step == EFirstTimeUserExperience::Finished;
    if (isFinished && RateAppPopUp::Instance() && RateAppPopUp::Instance()->ShowIfDue()) return EArrival::Nothing;
    // In the middle of the tutorial messages are held back, except at the step of the first song
    // choice.
    const bool takesMessages = isFinished || step == EFirstTimeUserExperience::SelectFirstSong;
    return takesMessages && InAppMessagesManager::Instance()->IsReadyToShow() ? EArrival::InAppMessage : EArrival::CustomReturn;
}

// The first match wins, so the order is the priority: a mission run comes before a waiting weekly
// reward, and a task before a greeting. It reads wayBack and the mission flag, so it has to run
// before ForgetWayBack clears them.
EArrival Choose() {
    const EWayBack wayBack = GameController::Instance()->wayBack.to;
    const SaveManager& save = *SaveManager::Instance();
    if (PlayerMissionManager::Instance()->isPlayerMissionRun) return EArrival::Mission;
    if (DailyChallengeManager::Instance()->IsWaitingWeeklyChallengeReward()) return EArrival::Nothing;
    if (IsAnyActive<CreateMusicCollaborationPopUp>()) return EArrival::CreateCollaboration;
    if (IsAnyActive<EditMusicCollaborationPopUp>()) return EArrival::EditCollaboration;
    if (wayBack == EWayBack::ComposeResults) {
        // Without the role the answer is Nothing; the search for a greeting isn't resumed.
        return save.IsStudyGroupTeacherEnabled() ? EArrival::TeacherResults : EArrival::Nothing;
    }
    // Reading the flag also clears it, so the task list is reopened once and not on each later
    // arrival.
    if (const auto task = AccessStudyGroupTaskCompleteSongPopUp::Instance();
        task && std::exchange(task->isReturnToTaskList, false)) {
        return save.IsStudyGroupStudentEnabled() ? EArrival::StudentCompleteSong : EArrival::Nothing;
    }
    if (wayBack == EWayBack::StudentPractice) {
        return save.IsStudyGroupStudentEnabled() ? EArrival::StudentPractice : EArrival::Nothing;
    }
    return ChooseGreeting();
}

// What was composed stays on the device. Without this the composer would go on opening the task's song.
void LeaveComposeTasks() {
    if (const auto teachers = CreateMusicCollaborationPopUp::Instance()) teachers->LeaveOnArrival();
    if (const auto students = EditMusicCollaborationPopUp::Instance()) students->LeaveOnArrival();
}

template <class PopUp>
void ReturnToComposeTask() {
    // An active task pop-up alone isn't enough: only a player who comes straight from the composer
    // goes back to the task. From elsewhere both kinds of task are left.
    if (SceneLauncher::PreviousSceneType() == ESceneType::Sequencer) return PopUp::Instance()->ReturnFromComposer();
    LeaveComposeTasks();
}

void ReturnToTeacherResults() {
    const WayBack& way = GameController::Instance()->wayBack;
    if (const auto screen = UserGroupsScreen::Instance()) screen->BackFromTeacherCollaborationStudentResultComposer(way);
}

// The teacher may have deleted the task, or the group, while it was played.
Routine ReloadGroup(std::string groupId) {
    const RoutineHandle load = ServerStudyGroupManager::Instance()->LoadStudyGroupData(groupId);
    // Gives up waiting after LongestReload, but the load itself isn't stopped here; the caller
    // goes on with the data that is there. Unscaled time keeps the limit true even if the game's
    // own time is slowed or stands still.
    for (float waited = 0; load.IsRunning() && waited < LongestReload; waited += Time::UnscaledDelta()) co_await Frame();
}

// The screen itself says so where the whole group is gone.
void TellOfGoneTask(const std::string& groupId, bool isThere) {
    if (!isThere && ServerStudyGroupManager::Instance()->IsGroupIdExist(groupId)) GroupPopUp::ShowFailure(EGroupResult::TaskGone);
}

Routine ReturnToPracticeTask() {
    const ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    // A copy, since frames pass in the reload, and the ids must still be those of the run that was
    // played.
    const ServerStudyGroupManager::StudentPracticeRun run = groups.StudentPracticeRunResults();
    co_await ReloadGroup(run.groupId);
    if (const auto screen = UserGroupsScreen::Instance()) screen->BackFromStudentTaskPractice(run.groupId);
    // Looked up after the reload, so that a task deleted by the teacher is noticed; before it the
    // old data could still have it.
    TellOfGoneTask(run.groupId, groups.GetPracticeTask(run.groupId, run.taskUniqueId) != nullptr);
}

Routine ReturnToSongTask() {
    const AccessStudyGroupTaskCompleteSongPopUp& task = *AccessStudyGroupTaskCompleteSongPopUp::Instance();
    const std::string groupId = task.previousGroupId;
    co_await ReloadGroup(groupId);
    if (const auto screen = UserGroupsScreen::Instance()) screen->BackFromStudentTaskCompleteSong(groupId);
    TellOfGoneTask(groupId, ServerStudyGroupManager::Instance()->IsSubmittedTeacherTaskCompleteSong(groupId, task.SongId()));
}

// The hub's music has only just begun, and songs are about to be previewed over it.
void BeginMusicQuietly() {
    MusicManager::Instance()->SetSilentVolume();
    MusicManager::Instance()->MusicFadeIn();
}

void ReturnToLibrary() {
    LibraryScreen* library = LibraryScreen::Instance();
    // With nothing to reopen the music isn't turned down either.
    if (!library) return;
    BeginMusicQuietly();
    library->OpenSongsLibrary();
    const ESongCategory list = GameController::Instance()->wayBack.songList;
    if (list != ESongCategory::MySongs) library->ShowSongs(list);  // those are open already
}

void ReturnToSongPack() {
    SongSelectionPopUp* selection = SongSelectionPopUp::Instance();
    if (!selection) return;
    const int packId = GameController::Instance()->currentSongPackID;
    BeginMusicQuietly();
    selection->OpenSongPackMode(SongDataManager::Instance()->GetSongPackGenre(packId), packId);
}

void ReturnToWhereThePlayerWas() {
    switch (GameController::Instance()->wayBack.to) {
        case EWayBack::SongPack: return ReturnToSongPack();
        case EWayBack::SongList: return ReturnToLibrary();
        case EWayBack::PracticeScreen:
            if (const auto practice = PracticeModePopUp::Instance()) practice->ShowPopUp();
            return;
        // No screen to return to, so the sign-in is tried. Its answer isn't needed, as nothing
        // follows that it could hold back.
        default: SceneLauncher::Instance()->ActivatePrivateStudyModeSignIn();
    }
}

void ShowRewardOrMissions(EArrival arrival) {
    LeaveComposeTasks();
    // Where the sign-in takes over, neither the reward nor the missions are shown.
    if (SceneLauncher::Instance()->ActivatePrivateStudyModeSignIn()) return;
    DailyChallengeManager& challenge = *DailyChallengeManager::Instance();
    if (!challenge.IsWaitingWeeklyChallengeReward()) {
        if (arrival == EArrival::Mission && ProfilePopUpOld::Instance()) ProfilePopUpOld::Instance()->BackToMyMissions();
        return;
    }
    DailyRewardsPopUp* rewards = DailyRewardsPopUp::Instance();
    // The weekly reward comes alone unless the daily rewards are due as well. Then their pop-up is
    // told of it before it opens, so that the two don't open separately.
    if (!rewards || !LogInDateManager::Instance()->IsNextDayLogIn()) return challenge.ShowWeeklyChallengeReward();
    rewards->isGiveWeeklyChallengeReward = true;
    rewards->Open();
}

void ForgetWayBack() {
    // Runs after the screens have been reopened, as they read wayBack; left standing, it would
    // send the player to the same place again on the next arrival.
    GameController::Instance()->wayBack = {};
    DailyChallengeManager::Instance()->isDailyChallenge = false;
    PlayerMissionManager::Instance()->isPlayerMissionRun = false;  // also where a reward came before the missions
}

// Refreshes what the hub shows, and waits until that is loaded.
Routine Prepare() {
    ProfileManager::Instance()->UpdatePlayerProfileScreenData();
    ServerPlayerSocialStatsManager::Instance()->StorePlayerIdentification();
    if (const auto canvases = CanvasHubManager::Instance()) canvases->Init();
    // Choose asks later whether a message is ready, so the loading has to be over before Arrive
    // begins.
    InAppMessagesManager::Instance()->LoadMessages(false);

    while (InAppMessagesManager::Instance()->IsLoading()) co_await ServiceStep();
    co_await ServiceStep();
}

// Reopens the screen that the player came from, or greets with a reward; then uncovers the hub.
Routine Arrive() {
    // Started first, because a return to the library or to a song pack turns it down and fades it
    // in.
    if (const auto music = SetMusicTrack::Instance()) music->Play();
    // Comes before Choose, which asks whether this reward is waiting.
    DailyChallengeManager::Instance()->RefreshWeeklyChallengeReward();
    const EArrival arrival = Choose();
    if (const auto corner = HubMiniGames::Instance()) corner->Activate();

    bool showsMessage = false;
    switch (arrival) {
        case EArrival::CreateCollaboration: ReturnToComposeTask<CreateMusicCollaborationPopUp>(); break;
        case EArrival::EditCollaboration: ReturnToComposeTask<EditMusicCollaborationPopUp>(); break;
        case EArrival::TeacherResults: ReturnToTeacherResults(); break;
        // Awaited, so that the hub stays covered while the group is loaded again.
        case EArrival::StudentCompleteSong: co_await ReturnToSongTask(); break;
        case EArrival::StudentPractice: co_await ReturnToPracticeTask(); break;
        // The sign-in goes before a message. The message is only noted here, and shown once the
        // cover has begun to lift.
        case EArrival::InAppMessage: showsMessage = !SceneLauncher::Instance()->ActivatePrivateStudyModeSignIn(); break;
        case EArrival::CustomReturn: ReturnToWhereThePlayerWas(); break;
        case EArrival::Mission:
        case EArrival::Nothing: ShowRewardOrMissions(arrival); break;
    }
    ForgetWayBack();
    co_await ServiceStep();

    if (const auto fader = SceneFader::Instance()) fader->SetSceneFadeIn();
    if (showsMessage && InAppMessagePopUp::Instance()) InAppMessagePopUp::Instance()->ShowPopUp();
}

const SceneArrivalRow hub({.scene = ESceneType::Hub, .prepare = Prepare, .arrive = Arrive});
}  // namespace
