#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/picture.h"
#include "engine/engine.h"
#include "engine/objects/component.h"
#include "engine/objects/scene.h"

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
    void StartEngine();  // ends the run before; the data folder stays
    void StopEngine();   // without pause or quit, as a kill does
    // A content file for this test alone, in front of the game's own.
    void WriteContent(std::string_view path, std::string_view bytes);
    Scene& LoadScene(std::string_view name);
    Scene& LoadObjects(std::string_view jsonList, std::string_view sceneName = "Test");  // a scene of these children

    // ---- Time
    void Frames(int count = 1, Engine::EPicture picture = Engine::EPicture::Skip);
    void Steps(int count = 1);  // until so many physics steps have run
    void Wait(float seconds);   // of real time
    [[nodiscard]] bool WaitUntil(const std::function<bool()>& holds, float atMostSeconds = 30);

    // ---- Seeing. Each runs one frame and gives what is then on the screen; pixels count from the lower left.
    ::Picture Look();
    ::Picture Picture(std::string_view name);  // also writes build/pictures/name.png

    // ---- Sound. A SoundRecorder (recording.h) hears it, the SoundLog tells what was handed over.
    void Stall(double seconds);  // no frame runs, while the sound device plays on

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
