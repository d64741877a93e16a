/*
 * Carries the song of a compose task between a group's pop-up and the composer, and keeps
 * unfinished work on the device. Begin resets the state; m_IsActive then stays true through the
 * trip to the composer, until the task is left. m_Saved is what a discard goes back to, while
 * m_Kept is the text last known to lie on the device, so a difference shows that something else
 * was written there. m_Turn is taken in Begin, and once WaitingSaves has moved on to another turn
 * nothing is written any more.
 */
#include "game/groups/pop_ups/collaboration_pop_up.h"

#include "engine/device/application.h"
#include "engine/interface/text.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/waiting_saves.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/ui/popups/confirmation_pop_up.h"

COMPONENT(CollaborationPopUp, GroupPopUp, textTitle, templateTitleCommon, templateTitleStudyTaskComposer, templateDiscardSong,
          parentButtonComposerSmall, parentButtonComposerBig, parentButtonSave, parentButtonSubmit, OnOpenComposer)

namespace {
// Leave and not ForceClose, which would write this device's song over the one that has just
// arrived.
void LeaveOvertakenTask() {
    for (CollaborationPopUp* task : Object::FindAll<CollaborationPopUp>()) {
        if (task->IsShowing() && task->IsOvertaken()) task->Leave();
    }
}

const ReconnectionRow reconnection({.turn = EReconnection::GroupPopUps, .load = LeaveOvertakenTask});
}  // namespace

// A game in the background may be ended without a word. The composer looks after its song itself.
void CollaborationPopUp::OnCreate() {
    Application::OnPause().Add(this, [this](bool isPaused) {
        if (isPaused && !SceneLauncher::IsSequencer()) KeepWhatWasComposed();
    });
}

// While the child still composes, a length that it is only trying costs no notes, nor does a kill then.
void CollaborationPopUp::KeepFromComposer() {
    if (!m_IsActive) return;
    TakeSongFromComposer(SequencerManager::Instance()->Song());
    KeepWhatWasComposed();
}

void CollaborationPopUp::Begin(EMusicCollaborationType type, std::string groupId) {
    const GroupPtr group = ServerStudyGroupManager::Instance()->GetGroupData(groupId);
    m_GroupName = group ? group->name : "";
    m_GroupId = std::move(groupId);
    m_Turn = WaitingSaves::Turn();
    m_Type = type;
    // Begin drops the song, so SetSongData has to come after it.
    m_Song.reset();
    m_IsActive = true;
    m_IsVisitedComposer = false;
    textTitle->SetText(IsCollaborationStudy() ? templateTitleStudyTaskComposer : templateTitleCommon);
}

// Takes the smaller of the active count and the tracks there are: 3 active with 2 stored gives 2,
// and 2 active with 4 stored drops the last two. The argument must not point to this pop-up's own
// Song(), which is cleared before the copy is made.
void CollaborationPopUp::SetSongData(const SequencerSong* song) {
    m_Song.reset();
    if (!song) return;
    const int count = std::min<int>(song->songMainData.activeTracks, std::ssize(song->songTracksData));
    if (count <= 0) return;
    m_Song = *song;
    m_Song->songTracksData.resize(count);
    m_Song->songMainData.activeTracks = count;
}

void CollaborationPopUp::ShowButtons(bool isWorkedOn) {
    parentButtonComposerBig->SetActive(!isWorkedOn);
    for (const auto& button : {parentButtonComposerSmall, parentButtonSave, parentButtonSubmit}) button->SetActive(isWorkedOn);
}

// ---- The composer

Routine CollaborationPopUp::GoToComposer() {
    SongPreviewManager::Instance()->StopPreview(false);
    co_await SceneFader::Instance()->Cover();
    // The base version on purpose: the override here would clear m_IsActive, and the song would
    // not be taken back from the composer.
    GroupPopUp::ForceClose();
    GUIController::Instance()->Sequencer();
}

void CollaborationPopUp::TakeSongFromComposer(SequencerSong song) {
    if (!SequencerManager::Instance()->MainData() || UserGroupsScreen::IsTeacherTemplatePreview()) return;
    song.KeepWhatIsSound(EUnplayable::Keep);  // as long as all its notes
    SetSongData(&song);
    // From here on closing asks first, and the song may be written to the device.
    m_IsVisitedComposer = true;
    // What has come from another device while the composer was open makes room.
    if (m_Turn != WaitingSaves::Turn() || !IsOvertaken()) return;
    // The other device's version is put aside before KeepWork can replace it. Renewing m_Kept
    // afterwards ends the overtaken state, so the same version isn't put aside twice.
    if (const CollaborationPtr others = KeptOnDevice()) ServerGroupManager::KeepDisplacedSong(*others);
    m_Kept = TextOnDevice();
}

// Without a visit to the composer there is nothing new to keep. m_Kept is read again after the
// write, or this device's own work would look like another's.
void CollaborationPopUp::KeepWhatWasComposed() {
    if (!m_IsActive || !m_IsVisitedComposer || !m_Song || m_Turn != WaitingSaves::Turn()) return;
    KeepWork();
    m_Kept = TextOnDevice();
}

CollaborationPtr CollaborationPopUp::KeptOnDevice() const {
    return ServerStudyGroupManager::Instance()->GetSavedCollaboration(m_GroupId, KeptName());
}

std::string CollaborationPopUp::TextOnDevice() const {
    const CollaborationPtr kept = KeptOnDevice();
    return kept ? ToJson(*kept) : "";
}

// The song is fetched before anything can fail, so that ForceClose can still keep it when the
// group can't be opened again.
bool CollaborationPopUp::ComeBackFromComposer() {
    TakeSongFromComposer(SequencerManager::Instance()->SongToItsEnd());
    const auto screen = UserGroupsScreen::Instance();
    if (screen) screen->Open(false);
    if (!screen || m_Turn != WaitingSaves::Turn() || !screen->OnReopenGroup(m_GroupId, m_GroupName)) {
        ForceClose();
        return false;
    }
    using enum UserGroupsScreen::ECategory;
    screen->OnCategory(SaveManager::Instance()->IsStudyGroupTeacherEnabled() ? GroupTasks : StudentTasks);
    screen->OnTaskTypeSelectedComposer();
    return true;
}

void CollaborationPopUp::LeaveOnArrival() {
    if (!m_IsActive) return;
    // After any other scene the composer's song isn't this task's latest, so only what is held
    // already is kept.
    if (SceneLauncher::PreviousSceneType() == ESceneType::Sequencer) TakeSongFromComposer(SequencerManager::Instance()->Song());
    ForceClose();
}

// ---- Closing

void CollaborationPopUp::OnExit() {
    if (!m_IsVisitedComposer || !m_Song) return Leave();
    // A second press while the question is open must not ask again.
    if (!ConfirmationPopUp::Instance()->IsShowing()) AskToDiscardSong();
}

Routine CollaborationPopUp::AskToDiscardSong() {
    ConfirmationPopUp& question = *ConfirmationPopUp::Instance();
    co_await question.AskToRemove(templateDiscardSong);
    if (!question.IsAnswerYes()) co_return;
    GoBackToSaved();
    Finish();
}

// Sets both marks to what lies on the device now: the state a discard restores, and the text that
// IsOvertaken compares with.
void CollaborationPopUp::NoteSaved() {
    m_Saved = KeptOnDevice();
    m_Kept = TextOnDevice();
}

// What was kept while the player composed has taken its place.
void CollaborationPopUp::GoBackToSaved() {
    // If the saved task was "Waltz" and the work was kept as "Waltz 2", the second is removed and
    // the first added again. Under an unchanged name the removal is skipped, and if nothing was
    // saved before, only the kept work goes.
    if (m_Turn != WaitingSaves::Turn()) return;
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const bool isInItsPlace = m_Saved && m_Saved->name == KeptName();
    if (!isInItsPlace) groups.RemoveSavedCollaboration(m_GroupId, KeptName(), Enum::Name(m_Type));
    if (m_Saved) groups.AddSavedCollaboration(*m_Saved);
}

void CollaborationPopUp::Leave() {
    m_IsActive = false;
    Close();
}

// Keeping comes first, because KeepWhatWasComposed does nothing once m_IsActive is false.
void CollaborationPopUp::ForceClose() {
    KeepWhatWasComposed();
    m_IsActive = false;
    GroupPopUp::ForceClose();
}

void CollaborationPopUp::Finish() {
    if (const auto screen = UserGroupsScreen::Instance()) screen->OnTaskTypeSelectedComposer();
    Leave();
}
