#pragma once

#include "engine/objects/component.h"

class Button;
class DictationCreatureController;
class Image;
class LoopingScale;
class RecordVideo;
class SingleScale;
class TransparentScale;

// The pause button and the options that unfold below it. Open, it holds the whole level still.
class PuzzlePauseMenuController : public SingletonComponent<PuzzlePauseMenuController> {
public:
    Ref<Button> backgroundFaderButton;
    Ref<Image> backgroundFaderImage;
    Ref<TransparentScale> backgroundFaderScaler;
    Ref<Object> parentControls;  // the other buttons, which it covers
    Ref<Object> iconPause, iconPlay, parentPauseButton;
    Ref<Button> buttonPause, buttonBackToMap, buttonScreenshot, buttonSettings, buttonSongInfo;
    Ref<SingleScale> scaleBackToMap, scaleScreenshot, scaleSettings, scaleSongInfo;
    // These four are none where no video can be recorded.
    Ref<Button> buttonRecordVideo;
    Ref<SingleScale> scaleRecordVideo;
    Ref<Object> buttonRecordVideoReady, buttonRecordVideoActive;
    std::vector<Ref<LoopingScale>> effectLoopingScalePauseButton;
    int pauseButtonAreaPixels = 160;

    // ---- The buttons
    void OnPauseClick();
    void OnBackToMap();
    void OnSettings();
    void OnSongInfo();
    void OnScreenshot();
    void OnRecordVideo();

    // ---- From the game
    void OnButtonPause();  // with the one-by-one button
    void OnPause();        // opens the menu, or closes it and resumes
    void CommitBackToMap();
    void SetExitPuzzleConfirmed(bool isConfirmed);  // it leaves with its next frame
    void EnableButton();
    void DisableButton();
    void SetDictationController(DictationCreatureController* creature);
    void StopRecording();

    bool IsOpen() const { return m_IsOpen; }
    bool IsExitingPuzzle() const { return m_IsExitingPuzzle; }
    RecordVideo* RecordVideoScript() const;  // may be none

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void PauseLevel();
    void ResumeLevel();
    void Open();
    void Close(bool immediate);
    void CloseForPopUp();
    void EnablePuzzleMelody(bool enable);
    void EnableBackgroundFader(bool enable);
    void EnablePauseSelectionHitBoxes(bool enable);
    void CoverControls(bool isCovered);
    void ShowPauseIcon(bool isPause);
    void SetRecordingVideo(bool isRecording);
    std::vector<SingleScale*> OptionScalers() const;
    Routine Unfold();
    Routine Screenshot();
    Routine ExitLevel();

    Ref<DictationCreatureController> m_DictationCreatureController;
    RoutineHandle m_Unfolding, m_Screenshot;
    bool m_IsMelodyEnabled = true;
    bool m_IsOpen = false, m_IsRecordingVideo = false, m_IsExitPuzzleConfirmed = false, m_IsExitingPuzzle = false;
};
