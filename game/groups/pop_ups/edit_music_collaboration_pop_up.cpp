/*
 * Opens a copy of a compose task, takes it to the composer and back, and keeps it or hands it in.
 * m_CollaborationData holds the copy, the base class holds the song being worked on, and Work()
 * joins the two. KeepWork stores the joined copy; saving ends there, while handing in goes on to
 * send it.
 */
#include "game/groups/pop_ups/edit_music_collaboration_pop_up.h"

#include "engine/data/content.h"
#include "engine/interface/text.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/task_fields.h"
#include "game/library/songs/stored_songs.h"
#include "game/ui/popups/message_pop_up.h"

COMPONENT(EditMusicCollaborationPopUp, CollaborationPopUp, textName, textDescription, OnSave, OnSubmit)

void EditMusicCollaborationPopUp::ShowCollaboration(const MusicCollaborationData& copy, bool isSavedCollaboration) {
    m_CollaborationData = copy;
    Begin(copy.CollaborationType(), copy.groupId);
    NoteSaved();
    SetSongData(copy.Song());
    textName->SetText(copy.name);
    textDescription->Show(copy.description);
    ShowButtons(Song() && (isSavedCollaboration || copy.IsMemberSubmitted()));
    Open();
}

void EditMusicCollaborationPopUp::ReturnFromComposer() {
    if (!ComeBackFromComposer()) return;
    ShowButtons(Song() != nullptr);
    Open(true);
}

MusicCollaborationData EditMusicCollaborationPopUp::Work() const {
    MusicCollaborationData copy = m_CollaborationData;
    if (Song()) copy.SetSong(*Song());
    return copy;
}

void EditMusicCollaborationPopUp::KeepWork() {
    const MusicCollaborationData work = Work();
    // Until a hand-in replaces it, m_CollaborationData still has the song as it was opened, so the
    // two can be compared here.
    if (m_CollaborationData.IsMemberSubmitted() && work.Song()) NoteGoneOnWith(m_CollaborationData.Song(), *work.Song());
    ServerStudyGroupManager::Instance()->AddSavedCollaboration(work);
}

void EditMusicCollaborationPopUp::OnSave() {
    KeepWork();
    Finish();
}

void EditMusicCollaborationPopUp::OnSubmit() { OnSubmitAction(); }

// The song is on the device before it sets out, and leaves that only once the backend has it.
Routine EditMusicCollaborationPopUp::OnSubmitAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    // This first call needs the older song in m_CollaborationData; after the next line both songs
    // are the same.
    KeepWork();
    m_CollaborationData = Work();
    m_CollaborationData.SetMemberSubmitted(m_CollaborationData.GetFirstMemberId());  // it may arrive though its answer is lost
    // Stores the copy a second time, now with the mark that it was handed in.
    KeepWork();
    NoteSaved();
    const Waiting waiting;
    co_await groups.ModifyCollaborationTracks(m_GroupId, Work());
    const EGroupResult result = groups.LastResult();
    // Another try can't help when the task or the group is gone, so the pop-up finishes, has the
    // songs kept and gives the reason. Other failures leave it open.
    const bool isGone = result == EGroupResult::TaskGone || result == EGroupResult::GroupGone;
    if (!isGone && result != EGroupResult::Done) co_return OnFailure(result);
    Finish();
    if (!isGone) co_return;
    groups.KeepSongsOfGoneTasks(m_GroupId);
    const std::string reason = Content::Text(Join("groups/Failures/", Enum::Name(result)));
    MessagePopUp::Instance()->ShowPopUp(Join(reason, "\n", Content::Text("groups/EditMusicCollaborationPopUp/Song Kept")));
}
