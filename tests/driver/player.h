#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/picture.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/objects/component.h"
#include "engine/objects/scene.h"
#include "engine/time/date_time.h"

enum class ESceneType;

// Plays the engine headless, as a person would, on a data folder of its own. Nothing is drawn or mixed unless asked for.
class Player {
public:
    struct LogLine {
        ELogLevel level;
        std::string text;
    };

    EngineSettings settings;  // for the next start

    Player();
    ~Player();

    // ---- Runs
    void StartEngine();  // ends the run before; the data folder stays, and the wall clock goes on
    void StopEngine();   // without pause or quit, as a kill does
    // A content file for this test alone, in front of the game's own.
    void WriteContent(std::string_view path, std::string_view bytes);
    Scene& LoadScene(std::string_view name);
    Scene& LoadObjects(std::string_view jsonList, std::string_view sceneName = "Test");  // a scene of these children

    // ---- The game. Those that answer wait until a screen is uncovered and takes touches, and say which it is.
    void LaunchGame();  // only shows the launch picture; no frame has run
    ESceneType StartGame();
    ESceneType RestartGame();     // quits first, unless the run has ended already
    ESceneType WaitForScreen();   // after a tap that leads elsewhere
    void GoToHub();               // as one who has finished the tutorial; starts the game where it doesn't run
    void GoTo(ESceneType scene);  // the same for any screen

    // ---- Time
    void Frames(int count = 1, Engine::EPicture picture = Engine::EPicture::Skip);
    void Steps(int count = 1);  // until so many physics steps have run
    void Wait(float seconds);   // of real time
    [[nodiscard]] bool WaitUntil(const std::function<bool()>& holds, float atMostSeconds = 30);

    // ---- Seeing. Each runs one frame and gives what is then on the screen; pixels count from the lower left.
    ::Picture Look();
    ::Picture Picture(std::string_view name);                           // also writes build/pictures/name.png
    static void Keep(const ::Picture& picture, std::string_view name);  // there, too

    // ---- Fingers and keys, in pixels from the lower left. Each runs the frames in which the game sees it. A finger that
    // is down rests. For two that come down in one frame, or a held key, there is InputFeed.
    void Press(Vector2 pixel, int finger = 0);
    void Move(Vector2 pixel, int finger = 0, int frames = 1);  // evenly
    void MoveTogether(const std::map<int, Vector2>& pixelOfFinger, int frames = 1);
    void Lift(int finger = 0);
    void TapAt(Vector2 pixel);
    void Swipe(Vector2 from, Vector2 to, int frames = 10);
    void TurnWheel(Vector2 pixel, float notches);
    void PressKey(EKey key);               // down and up
    void TypeText(std::string_view text);  // a letter a frame

    // ---- The device. What is set holds for this run and the next.
    void SetScreen(int width, int height, float dpi = 96);
    void SetClock(DateTime utc);
    void SetZone(std::string_view zone);  // "Europe/Helsinki"
    void Pause();                         // into the background
    void Resume();
    void StayAway(TimeSpan time);  // in the background, or between two runs: only the wall clock moves
    void Quit();                   // closes the window: pause, quit, and the run ends
    const std::vector<Sharing>& Shared() const { return Device::Shared(); }
    const std::vector<std::string>& Opened() const { return Device::Opened(); }

    // ---- Sound. A SoundRecorder (recording.h) hears it, the SoundLog tells what was handed over.
    void Stall(double seconds);  // no frame runs, while the sound device plays on

    // ---- The interface, by name or path. All of it is done with a finger, so blockers, locks and disabled buttons count.
    // Taps its middle, after scrolling to it; also a collider in the world. False where the tap can't arrive; throws where it
    // is inactive.
    bool Tap(std::string_view name) { return Tap(Find(name)); }
    bool Tap(Object& object);
    bool CanTouch(std::string_view name) const { return CanTouch(Find(name)); }
    bool CanTouch(const Object& object) const;
    void Drag(std::string_view slider, float share);           // its handle, to that share of its track
    void Scroll(std::string_view list, Vector2 pixels);        // pulls from its middle, and rests before lifting
    void ScrollTo(std::string_view name);                      // pulls the lists around it until it is in view
    void Type(std::string_view field, std::string_view text);  // after a tap on it; it keeps the keyboard
    Vector2 PixelOf(std::string_view name) const { return PixelOf(Find(name)); }  // of its middle
    Vector2 PixelOf(const Object& object) const;

    // ---- Finding: by name, or by path where names repeat. Active objects first; throws where there is none.
    Object& Find(std::string_view name) const;
    template <class T>
    T& Find(std::string_view name) const {
        T* component = Find(name).Get<T>();
        if (!component) throw std::runtime_error(Join(name, " has no such component"));
        return *component;
    }

    // ---- The log
    const std::vector<LogLine>& LogLines() const { return m_Log; }
    bool HasLogged(std::string_view part) const;
    std::vector<std::string> TakeFaults();  // a fault that nobody takes fails the test

private:
    std::string m_Folder;
    std::vector<LogLine> m_Log;
    std::unique_ptr<Engine> m_Engine;
};

// While it lives, the system lets no file of this process grow beyond so many bytes.
class FullDisk {
public:
    explicit FullDisk(size_t roomForEachFile = 0);
    FullDisk(const FullDisk&) = delete;
    ~FullDisk();

private:
    uint64_t m_LimitBefore;
};
