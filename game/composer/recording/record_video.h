#pragma once

#include "engine/objects/component.h"

// The place where a device that can film its screen joins the puzzle's pause menu. None does yet, so nothing is ever recorded.
class RecordVideo : public SingletonComponent<RecordVideo> {
public:
    std::string videoName = "tavelo";
    int videoWidth = 1280, framerate = 30, recordEveryNthFrame = 1;
    float bitsPerPixel = 0.1f;

    int VideoHeight() const;
    int Bitrate() const;

    void OnRecord();  // starts or stops
    void StopRecording() { m_IsRecording = false; }
    bool IsRecording() const { return m_IsRecording; }
    Routine OnVideo(std::string path);  // shares a finished file of the data folder, and returns to the pause menu
    bool IsShareDialogOpen() const { return m_IsShareDialogOpen; }

private:
    bool m_IsRecording = false, m_IsShareDialogOpen = false;
};
