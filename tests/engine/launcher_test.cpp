/*
 * Launches whole games in child processes and judges them by exit status and by what they print. A
 * test describes the objects of a first scene and passes them to LaunchAndExit, which swaps the
 * test's engine for a real launch. WindowVisitor and Sharer then act from inside the game and log
 * what they see, and EXPECT_EXIT matches those lines in order.
 */
#include <SDL.h>

#include "engine/data/files.h"
#include "engine/device/application.h"
#include "engine/device/launcher.h"
#include "engine/device/screen.h"
#include "engine/device/window.h"
#include "engine/drawing/picture.h"
#include "tests/driver/engine_test.h"

using testing::ExitedWithCode;

namespace {
// SDL copies the event into its queue, so the address of a parameter is good enough.
void Push(SDL_Event event) { SDL_PushEvent(&event); }

void Resize(int width, int height) { SDL_SetWindowSize(Window::Handle(), width, height); }

// Does to the window what a person would, and prints what the game sees of it.
struct WindowVisitor : Component {
protected:
    void OnStart() override {
        Application::OnPause().Add(this, [](bool isPaused) { Log::Info(isPaused ? "pause" : "resume"); });
        Application::OnQuit().Add(this, [] { Log::Info("quit"); });
        Visit();
    }

private:
    Routine Visit() {
        // The game is launched at 400x200 and keeps that shape, so a window of 400x100 holds a
        // picture of 200x100 with a bar of 100 on either side.
        for (const auto& [width, height] : {std::pair(1, 1), {400, 100}}) {
            Resize(width, height);
            co_await RealSeconds(0.1f);
            Log::Info("screen ", Screen::Width(), "x", Screen::Height());
        }
        // Less the bar, x 110 becomes 10. Window y counts down and game y counts up, so 30 becomes
        // 100 - 30 = 70.
        Push({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .state = SDL_PRESSED, .x = 110, .y = 30}});
        // Here positions are fractions of the window: 0.5 of 400 less the bar is 100, and 1 is the
        // bottom edge, 0.
        Push({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 9, .x = 0.5f, .y = 1}});
        while (Input::Touches().empty()) co_await Frame();
        for (const Touch& touch : Input::Touches()) {
            Log::Info("finger ", touch.id, " at ", RoundToInt(touch.position.x), ",", RoundToInt(touch.position.y));
        }
        Input::SetTyping(true);
        while (!SDL_IsTextInputActive()) co_await Frame();
        SDL_StopTextInput();  // as by the key that puts a tablet's keyboard away
        co_await RealSeconds(0.1f);
        Log::Info("typing ", Input::IsTyping());
        // Losing the focus already pauses, so minimizing must not report a second pause before the
        // focus returns and resumes.
        for (const Uint8 event : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_FOCUS_GAINED}) {
            Push({.window = {.type = SDL_WINDOWEVENT, .windowID = SDL_GetWindowID(Window::Handle()), .event = event}});
        }
        Push({SDL_QUIT});
    }
};

struct Sharer : Component {
protected:
    void OnStart() override {
        Log::Info("shared: ", Device::Share({.file = "song.wav"}));
        Application::Quit();
    }
};

// A window stays to the end of its process, so each launch gets a process of its own.
class LaunchTest : public EngineTest {
protected:
    void SetUp() override { GTEST_FLAG_SET(death_test_style, "threadsafe"); }

    [[noreturn]] void LaunchAndExit(
        std::string_view objects, std::vector<const char*> arguments, const char* videoDriver = "offscreen",
        const std::function<void()>& afterwards = [] {}) {
        player.WriteContent("scenes/first.json", Join("{\"children\":", objects, "}"));
        player.StopEngine();
        // With the test's sink gone, log lines reach the error stream, which is what EXPECT_EXIT
        // reads.
        Log::SetSink({});
        // Otherwise a launch with an empty driver name could find the display of the machine
        // running the tests.
        for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY"}) unsetenv(name);
        setenv("SDL_VIDEODRIVER", videoDriver, true);
        setenv("SDL_AUDIODRIVER", "dummy", true);
        arguments.insert(arguments.begin(), {"game", "--data", player.settings.dataFolder.c_str()});
        const Program program{"Test", "./play", "First", player.settings.contentFolders};
        const int status = Launch(program, static_cast<int>(arguments.size()), arguments.data());
        afterwards();
        // _exit runs no destructors, so the player has to be taken down by hand first.
        std::destroy_at(&player);
        _exit(status);
    }
};
}  // namespace

COMPONENT(WindowVisitor, Component)
COMPONENT(Sharer, Component)

TEST_F(LaunchTest, AWindowKeepsThePicturesShapeHandsOnItsEventsAndEndsWithPauseAndQuit) {
    EXPECT_EXIT(LaunchAndExit(R"([{"name":"Eye","tag":"MainCamera","Camera":{},"WindowVisitor":{}}])", {"--size", "400x200"}),
                ExitedWithCode(0),
                "screen 1x1\nscreen 200x100\nfinger 0 at 10,70\nfinger 1 at 100,0\ntyping 0\npause\nresume\npause\nquit\n");
}

TEST_F(LaunchTest, AFileThatCantBeCopiedForSharingIsNotShared) {
    Files::Write("song.wav", "RIFF");
    // A plain file holds the folder's name, so the copy has nowhere to go although song.wav itself
    // exists.
    Files::Write("shared", "in the way of the folder");
    EXPECT_EXIT(LaunchAndExit(R"([{"name":"Eye","tag":"MainCamera","Camera":{},"Sharer":{}}])", {}), ExitedWithCode(0),
                "shared: 0\n");
}

TEST_F(LaunchTest, WithoutADisplayItSaysHowToGetAPictureAndGivesOne) {
    EXPECT_EXIT(LaunchAndExit("[]", {}, ""), ExitedWithCode(1), "no display.*./play --picture");
    EXPECT_EXIT(LaunchAndExit("[]", {"--size", "0x5"}), ExitedWithCode(2), "wrong: --size 0x5\nusage: ./play");
    EXPECT_EXIT(LaunchAndExit("[]", {"--help"}), ExitedWithCode(0), "^$");

    const std::string file = *Files::Locate("a.png");
    const auto describe = [this] {
        // LaunchAndExit has stopped the test's engine, so it is started again to read the picture
        // back.
        player.StartEngine();
        const Picture picture = Picture::Decode(Files::Read("a.png").value()).value();
        // Row 9 is in the green picture and row 7 still in the bar, which pins the edge between
        // them.
        std::fprintf(stderr, "%dx%d, green %.1f, bar %.1f", picture.Width(), picture.Height(), picture.At(5, 9).g,
                     picture.At(5, 7).g);
    };
    EXPECT_EXIT(LaunchAndExit(R"([{"name":"Eye","Camera":{"background":"#00ff00"}}])",
                              {"--picture", file.c_str(), "--size", "64x64"}, "", describe),
                ExitedWithCode(0), "64x64, green 1.0, bar 0.0");
}

TEST_F(LaunchTest, ItRefusesToStartWhereProgressCantBeReadOrKept) {
    const auto refusal = [](std::string_view why) {
        // Anchored at both ends and held to one line, so further output of any kind fails the
        // match.
        return Join("^The player's progress in [^\n]* is out of reach[^\n]*", why, "[^\n]*\n$");
    };
    Files::Write("probe.draft/in_the_way", "");
    // This turns probe.draft into a folder, so no file can be written under that name; preferences
    // gets the same treatment below, against reading.
    EXPECT_EXIT(LaunchAndExit("[]", {}), ExitedWithCode(1), refusal("could not write"));
    Files::Delete("probe.draft");
    Files::Write("preferences/in_the_way", "");
    EXPECT_EXIT(LaunchAndExit("[]", {}), ExitedWithCode(1), refusal("could not read preferences"));
}
