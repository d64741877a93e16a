/*
 * Lets a teacher compose a new task, save it as a draft or hand it out to the group. The ways of
 * opening it meet in ShowNewCollaborationFromTemplate, and after the composer ReturnFromComposer
 * shows it again with the new song. Saving and submitting check the name on this side first and
 * then ask the backend, and a taken name leaves the pop-up open with a warning.
 * m_PreviousCollaborationName links the pop-up to its draft on the device, so a renamed draft
 * replaces the old one.
 */
#include "game/groups/pop_ups/create_music_collaboration_pop_up.h"

#include "engine/data/unicode.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/save/save_manager.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/task_fields.h"
#include "game/groups/screen/user_groups_screen.h"

COMPONENT(CreateMusicCollaborationPopUp, CollaborationPopUp, inputName, inputDescription, textWarningMessage,
          parentButtonTemplatePreview, parentButtonAdminSaveTemplate, OnNameInputChange, OnSave, OnSubmit,
          OnButtonAdminSaveTemplate)

// ---- Opening and closing

void CreateMusicCollaborationPopUp::ShowNewCollaboration(EMusicCollaborationType type, std::string groupId) {
    // An empty template with only a type, so that a new task takes the same path as a copied one.
    MusicCollaborationData blank;
    blank.collaborationType = Enum::Name(type);
    ShowNewCollaborationFromTemplate(blank, std::move(groupId));
}

void CreateMusicCollaborationPopUp::ShowNewCollaborationFromTemplate(const MusicCollaborationData& copy) {
    ShowNewCollaborationFromTemplate(copy, copy.groupId);
}

void CreateMusicCollaborationPopUp::ShowNewCollaborationFromTemplate(const MusicCollaborationData& copy, std::string groupId) {
    // Begin has to be first: it clears the song and sets the group in which NoteSaved looks for
    // the draft.
    Begin(copy.CollaborationType(), std::move(groupId));
    SetSongData(copy.Song());
    m_PreviousCollaborationName = copy.name;
    NoteSaved();
    inputName->Reset(copy.name);
    inputDescription->SetText(copy.description);
    ShowPopUp(false);
}

void CreateMusicCollaborationPopUp::ReturnFromComposer() {
    // On false the task has already been left, so there is nothing to show.
    if (!ComeBackFromComposer()) return;
    if (UserGroupsScreen::IsTeacherTemplatePreview()) UserGroupsScreen::Instance()->OnButtonShowTeacherTemplates();
    ShowPopUp(true);
}

void CreateMusicCollaborationPopUp::ShowPopUp(bool immediate) {
    const bool isPreview = UserGroupsScreen::IsTeacherTemplatePreview();
    const bool isReady = Song() && !isPreview;
    ShowButtons(isReady);
    // ShowButtons(false) has just switched the big composer button on, and a preview must not
    // offer it.
    if (isPreview) parentButtonComposerBig->SetActive(false);
    parentButtonTemplatePreview->SetActive(isPreview);
    parentButtonAdminSaveTemplate->SetActive(isReady && SaveManager::Instance()->IsDeveloperCustomSongsEnabled());
    inputName->Input().SetOn(!isPreview);
    inputDescription->SetOn(!isPreview);
    // Called without any typing, to clear a warning from an earlier showing.
    OnNameInputChange();
    Open(immediate);
}

void CreateMusicCollaborationPopUp::OnClosed() { UserGroupsScreen::SetTeacherTemplatePreview(false); }

// The preview flag belongs to the screen and not to this pop-up, so it is reset on this way out
// too.
void CreateMusicCollaborationPopUp::ForceClose() {
    CollaborationPopUp::ForceClose();
    OnClosed();
}

// ---- Typing

void CreateMusicCollaborationPopUp::OnNameInputChange() {
    textWarningMessage->SetOn(false);
    inputName->ShowWarning(false);
}

void CreateMusicCollaborationPopUp::ShowNameTaken() {
    textWarningMessage->SetOn(true);
    inputName->ShowWarning(true);
}

// ---- Saving and handing out. Their buttons show only with a song.

MusicCollaborationData CreateMusicCollaborationPopUp::CreateCollaborationData() const {
    MusicCollaborationData task;
    task.Create(m_Type, EMusicCollaborationEditType::FreeEdit);
    task.groupId = m_GroupId;
    task.name = inputName->GetText();
    task.description = inputDescription->GetText();
    task.SetSong(*Song());
    return task;
}

void CreateMusicCollaborationPopUp::OnSave() {
    if (Song() && inputName->RequireText()) OnSaveAction();
}

void CreateMusicCollaborationPopUp::OnSubmit() {
    // The connection is checked first; where that pop-up comes up, nothing is sent. OnSave has no
    // such check, as its draft lies on the device.
    if (!LostWifiPopUp::Instance()->Show(nullptr, true) && Song() && inputName->RequireText()) OnSubmitAction();
}

void CreateMusicCollaborationPopUp::OnButtonAdminSaveTemplate() {
    if (!LostWifiPopUp::Instance()->Show(nullptr, true) && Song() && inputName->RequireText()) OnAdminSaveTemplateAction();
}

// Nobody was asked, so it must neither replace another saved task nor hide behind one that is handed out.
void CreateMusicCollaborationPopUp::KeepWork() {
    MusicCollaborationData task = CreateCollaborationData();
    // A name of nothing but spaces is replaced by the title text, so a draft has a name to lie
    // under.
    const std::string stem = Unicode::Trim(task.name).empty() ? templateTitleStudyTaskComposer : task.name;
    task.name = stem;
    // Numbers are added to the stem and not to the last try: with "Waltz" and "Waltz 2" taken the
    // result is "Waltz 3", not "Waltz 2 3".
    for (int number = 2; IsNameOfAnotherTask(task.name); ++number) task.name = Join(stem, " ", number);
    SaveOnDevice(task);
}

// A name that has been handed out is taken even if it is this draft's own, while among the saved
// drafts its own previous name is free.
bool CreateMusicCollaborationPopUp::IsNameOfAnotherTask(const std::string& name) const {
    const ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    if (groups.IsCollaborationExistWithName(m_GroupId, name)) return true;
    return name != m_PreviousCollaborationName &&
           std::ranges::count(groups.GetSavedCollaborations(m_GroupId), name, &MusicCollaborationData::name) > 0;
}

void CreateMusicCollaborationPopUp::SaveOnDevice(const MusicCollaborationData& task) {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    // Under a new name the old draft is removed first, or the task would lie there twice. Callers
    // have made sure that the new name isn't another task's.
    if (task.name != m_PreviousCollaborationName) ForgetSavedTask();
    // One that hasn't changed must not count as gone on with, beside what another device has made of it.
    const CollaborationPtr saved = groups.GetSavedCollaboration(m_GroupId, task.name);
    if (!saved || !IsSameTask(*saved, task)) groups.AddSavedCollaboration(task);
    m_PreviousCollaborationName = task.name;
}

void CreateMusicCollaborationPopUp::ForgetSavedTask() {
    ServerStudyGroupManager::Instance()->RemoveSavedCollaboration(m_GroupId, m_PreviousCollaborationName, Enum::Name(m_Type));
}

Routine CreateMusicCollaborationPopUp::OnSaveAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    // Taken before the first wait, so the name that is checked and the task that is saved are the
    // same, whatever is typed meanwhile.
    const MusicCollaborationData task = CreateCollaborationData();
    if (IsNameOfAnotherTask(task.name)) co_return ShowNameTaken();
    const Waiting waiting(false);
    co_await groups.IsExistTeacherTemplateComposer(task.name);
    // The answer is that of the call just awaited, so it is read before the next one starts.
    if (groups.ReturnBoolean()) co_return ShowNameTaken();
    SaveOnDevice(task);
    // Only after the write, so that a later discard comes back to this version.
    NoteSaved();
    co_await groups.SaveMyTeacherTaskCompose(task);
    Finish();
}

Routine CreateMusicCollaborationPopUp::OnSubmitAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const MusicCollaborationData task = CreateCollaborationData();
    if (IsNameOfAnotherTask(task.name)) co_return ShowNameTaken();
    // Lives until the routine ends, so each early return ends the waiting too.
    const Waiting waiting;
    co_await groups.IsExistTeacherTemplateComposer(task.name);
    if (groups.ReturnBoolean()) co_return ShowNameTaken();
    co_await groups.CreateCollaboration(m_GroupId, task);
    // Looked at before the general failure, because the teacher can mend it in the name field.
    if (groups.LastResult() == EGroupResult::NameTaken) co_return ShowNameTaken();
    if (!groups.ReturnBoolean()) co_return OnFailure(groups.LastResult());
    // Only once the task is handed out; after a failure the draft and the song are still there for
    // another try.
    ForgetSavedTask();
    SetSongData(nullptr);  // or it would be kept as a draft where the game is put away now
    co_await groups.SaveMyTeacherTaskCompose(task);
    Finish();
}

// Has no name check on this side and relies on the backend's NameTaken. It ends with Leave, so
// neither the draft nor the list behind the pop-up is touched.
Routine CreateMusicCollaborationPopUp::OnAdminSaveTemplateAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const Waiting waiting(false);
    co_await groups.CreateTeacherTemplateComposer(CreateCollaborationData());
    if (groups.LastResult() == EGroupResult::NameTaken) co_return ShowNameTaken();
    if (!groups.ReturnBoolean()) co_return OnFailure(groups.LastResult());
    Leave();
}
