#pragma once

#include "game/ui/popups/pop_up_controller.h"

class AudioRecordAndWrite;
class RectTransform;

// Plays the song once into a sound file, and hands that to the device's sharing.
class SequencerRecordPopUp : public SingletonComponent<SequencerRecordPopUp, PopUpController> {
public:
    static constexpr const char* FilePath = "test.wav";

    Ref<RectTransform> progressFill;
    std::string messageFailed;

    SequencerRecordPopUp();
    ~SequencerRecordPopUp() override;

    void StartRecording();
    void OnStop();           // keeps what was played so far
    void OnExit() override;  // throws it away
    void ForceClose() override;
    bool IsRecording() const { return m_Writer != nullptr; }

protected:
    void OnFrame() override;
    void OnClosed() override;

private:
    void ShowProgress(float share);
    void StopRecording();

    std::unique_ptr<AudioRecordAndWrite> m_Writer;
    bool m_IsUserLoopToggled = false, m_HasFailed = false;
};
