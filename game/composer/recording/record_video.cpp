/*
 * Works out the size and bitrate of a screen video, keeps the recording and sharing flags, and
 * shares a finished file before bringing back the pause menu.
 */
#include "game/composer/recording/record_video.h"

#include "engine/data/files.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"

COMPONENT(RecordVideo, Component, videoName, videoWidth, framerate, recordEveryNthFrame, bitsPerPixel)

int RecordVideo::VideoHeight() const { return static_cast<int>(std::lround(float(videoWidth) / Screen::Aspect())); }

int RecordVideo::Bitrate() const {
    // With the defaults on a 16:9 screen the height is 720, which gives 0.1 * 1280 * 720 * 30 =
    // 2764800 bits a second.
    return static_cast<int>(std::lround(double(bitsPerPixel) * videoWidth * VideoHeight() * (framerate / recordEveryNthFrame)));
}

void RecordVideo::OnRecord() {
    if (m_IsRecording) return StopRecording();
    m_IsShareDialogOpen = false;
    m_IsRecording = Device::CanRecordScreen();
}

Routine RecordVideo::OnVideo(std::string path) {
    const std::string file = videoName + ".mp4";
    if (Files::Move(path, file)) Device::Share({.file = file});
    co_await Frame();  // the sharing dialog lies between the two
    // The menu may not exist, and one already open is left alone, so that the pause button isn't
    // pressed twice.
    if (const auto menu = PuzzlePauseMenuController::Instance(); menu && !menu->IsOpen()) menu->OnButtonPause();
    m_IsShareDialogOpen = true;
}
