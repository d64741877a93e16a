#pragma once

#include "game/groups/pop_ups/collaboration_pop_up.h"

class TaskDescription;

// A student reads a compose task, works on it in the composer, and hands it in.
class EditMusicCollaborationPopUp : public SingletonComponent<EditMusicCollaborationPopUp, CollaborationPopUp> {
public:
    Ref<Text> textName;
    Ref<TaskDescription> textDescription;

    void ShowCollaboration(const MusicCollaborationData& copy, bool isSavedCollaboration);
    void ReturnFromComposer();
    void OnSave();
    void OnSubmit();

protected:
    void KeepWork() override;
    std::string KeptName() const override { return m_CollaborationData.name; }

private:
    MusicCollaborationData Work() const;  // the copy with the pop-up's song
    Routine OnSubmitAction();

    MusicCollaborationData m_CollaborationData;
};
