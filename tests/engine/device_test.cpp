/*
 * Checks what the game is told when it pauses, resumes, quits or shares, and how FramePacer
 * spreads game frames over pictures. The fixture's listeners write each message into one list, so
 * the order of pause, resume and quit can be compared. The pacing tests need no display: a loop
 * with a made-up clock plays its part.
 */
#include <numeric>

#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/device/application.h"
#include "engine/device/frame_pacer.h"
#include "engine/device/screen.h"
#include "tests/driver/engine_test.h"

using testing::ElementsAre;

namespace {
class DeviceTest : public EngineTest {
protected:
    void SetUp() override {
        Application::OnPause().Add(this, [this](bool isPaused) { told.push_back(isPaused ? "pause" : "resume"); });
        Application::OnQuit().Add(this, [this] { told.push_back("quit"); });
    }

    std::vector<std::string> told;
};

// The game frames before each picture of a minute, on a display that takes one at each of its beats.
std::vector<int> FramesOfPictures(double hertz, double firstBeat = 0) {
    FramePacer pacer;
    std::vector<int> frames;
    for (double now = 0; now < 60;) {
        if (const int due = pacer.TakeDueFrames(now)) {
            frames.push_back(due);
            // A picture takes 2 ms to make and then waits for the next beat. At 60 Hz one begun at
            // 0 is shown at 1/60 s, but one begun at 0.0157 misses that beat and is shown at 2/60.
            now = firstBeat + std::ceil((now + 0.002 - firstBeat) * hertz) / hertz;
        } else {
            now = pacer.NextFrameTime();
        }
        // Wakes up to 1 ms late, as a real sleep does, so the pacer cannot rely on exact times.
        now += Random::Float(0, 0.001f);
    }
    return frames;
}
}  // namespace

TEST_F(DeviceTest, EachChangeIsToldOnceAndClosingIsAPauseFirst) {
    // Resuming a running game, pausing a paused one and resuming after the quit must add nothing
    // to the list.
    player.Resume();
    player.Pause();
    player.Pause();
    player.Resume();
    Application::Quit();
    player.Frames(2);
    player.Resume();
    EXPECT_THAT(told, ElementsAre("pause", "resume", "pause", "quit"));
}

TEST_F(DeviceTest, WhatIsStoredOnTheWayOutReachesTheDisk) {
    Application::OnPause().Add(this, [] { Preferences::SetInt("Paused", 1); });
    player.Pause();
    // Starts anew with no quit in between, so the value must have been written during the pause
    // itself.
    player.StartEngine();
    Application::OnQuit().Add(this, [] { Preferences::SetInt("Quit", 1); });
    player.Quit();
    player.StartEngine();
    EXPECT_TRUE(Preferences::Has("Paused") && Preferences::Has("Quit"));
}

TEST_F(DeviceTest, TheScreenMaySleepSomeMinutesAfterTheLastTouch) {
    player.Wait(3 * 60);
    EXPECT_FALSE(Screen::MaySleep());
    player.Wait(2 * 60);
    EXPECT_TRUE(Screen::MaySleep());
    player.TapAt({10, 10});
    EXPECT_FALSE(Screen::MaySleep());
}

TEST_F(DeviceTest, SharingSendsTheGameToTheBackgroundAndBack) {
    EXPECT_FALSE(Device::Share({.file = "song.wav"}));
    Files::Write("song.wav", "RIFF");
    EXPECT_TRUE(Device::Share({"Listen!", "song.wav"}));
    // The call itself tells nothing; pause and resume come with the frames that follow.
    EXPECT_TRUE(told.empty());
    player.Frames(2);
    EXPECT_THAT(told, ElementsAre("pause", "resume"));
    EXPECT_THAT(player.Shared(), ElementsAre(Sharing{"Listen!", "song.wav"}));
}

TEST_F(DeviceTest, OnlyWebAddressesAreOpened) {
    for (const char* address : {"file:///etc/passwd", "javascript:x", "--help", " https://a.example", "https://a.example/\nx", "",
                                "HTTPS://a.example/x --y"}) {
        Device::OpenAddress(address);
    }
    // The scheme may be in capitals and an inner space becomes %20, but a leading space or a line
    // break rules an address out.
    EXPECT_THAT(player.Opened(), ElementsAre("HTTPS://a.example/x%20--y"));
}

TEST_F(DeviceTest, ThereAreSixtyGameFramesASecondOnAnyDisplay) {
    for (const double hertz : {20.0, 30.0, 50.0, 59.94, 60.0, 75.0, 144.0}) {
        const auto frames = FramesOfPictures(hertz);
        // 60 seconds make 3600 frames: at 20 Hz that is about three for each picture, while at 144
        // Hz many beats bring no new one.
        EXPECT_NEAR(std::accumulate(frames.begin(), frames.end(), 0), 3600, 3) << hertz;
    }
    // Shifts the beats through one whole period of 1/60 s; wherever they fall, at most one picture
    // may have other than one frame.
    for (double firstBeat = 0; firstBeat < 0.017; firstBeat += 0.0005) {
        const auto frames = FramesOfPictures(60, firstBeat);
        EXPECT_GE(std::ranges::count(frames, 1), std::ssize(frames) - 1) << "it stutters at " << firstBeat;
    }
}

TEST_F(DeviceTest, ASlowPictureHasFourFramesAndALongLoadIsNotMadeUpFor) {
    // At 6 Hz ten frames fall due between two pictures, and the pacer hands out no more than four.
    EXPECT_EQ(std::ranges::max(FramesOfPictures(6)), 4);
    FramePacer pacer;
    pacer.TakeDueFrames(1);
    // Three seconds would be 180 frames. One is given and the rest forgotten, so 10 ms later, less
    // than a frame, nothing is due.
    EXPECT_EQ(pacer.TakeDueFrames(4), 1);
    EXPECT_EQ(pacer.TakeDueFrames(4.01), 0);
}
