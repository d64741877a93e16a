#pragma once

#include "game/groups/data/music_collaboration_data.h"
#include "game/groups/pop_ups/group_pop_up.h"

// A pop-up that holds the song of a compose task, takes it to the composer and brings it back: the teacher's and the student's.
class CollaborationPopUp : public GroupPopUp {
public:
    Ref<Text> textTitle;
    std::string templateTitleCommon, templateTitleStudyTaskComposer, templateDiscardSong;
    Ref<Object> parentButtonComposerSmall, parentButtonComposerBig, parentButtonSave, parentButtonSubmit;

    bool IsActive() const { return m_IsActive; }  // also while the song is in the composer
    const SequencerSong* Song() const { return m_Song ? &*m_Song : nullptr; }
    bool IsCollaborationStudy() const { return m_Type == EMusicCollaborationType::StudyComposeTask; }
    void SetSongData(const SequencerSong* song);  // a copy of its active tracks; none without any

    void OnOpenComposer() { GoToComposer(); }
    void KeepFromComposer();     // on the device, while the child goes on, and as it leaves
    void LeaveOnArrival();       // where the hub shows something else than this task: like ForceClose, with the composer's song
    void OnExit() override;      // asks first where what was composed would be lost
    void ForceClose() override;  // the task is left, and what was composed is kept on the device
    void Leave();                // as it lies there
    bool IsOvertaken() const { return TextOnDevice() != m_Kept; }  // another device has gone on with what this one has kept

protected:
    void OnCreate() override;
    virtual void KeepWork() = 0;               // on the device
    virtual std::string KeptName() const = 0;  // under which it lies there
    void NoteSaved();                          // what lies there now is what the player wants

    void Begin(EMusicCollaborationType type, std::string groupId);
    bool ComeBackFromComposer();  // to the group's compose tasks; false where that can't be done, and the task is left
    void ShowButtons(bool isWorkedOn);
    void Finish();  // with the list behind it made anew

    std::string m_GroupId;
    EMusicCollaborationType m_Type = EMusicCollaborationType::StudyComposeTask;

private:
    Routine GoToComposer();
    Routine AskToDiscardSong();
    void TakeSongFromComposer(SequencerSong song);
    void KeepWhatWasComposed();
    CollaborationPtr KeptOnDevice() const;
    std::string TextOnDevice() const;
    void GoBackToSaved();

    std::optional<SequencerSong> m_Song;
    CollaborationPtr m_Saved;
    std::string m_GroupName, m_Kept;
    int m_Turn = 0;  // whose it is
    bool m_IsActive = false, m_IsVisitedComposer = false;
};
