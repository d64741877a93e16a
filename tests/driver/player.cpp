/*
 * Runs the engine frame by frame on a temporary folder and collects its log. The settings outlive
 * each engine: StopEngine notes the wall clock in them and StartEngine builds the next run from
 * them, on the same data. The waiting methods come down to Frames, so game time passes only while
 * a test asks for it.
 */
#include "tests/driver/player.h"

#include <filesystem>
#include <fstream>

#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/sound/audio.h"
#include "game/folders.h"

namespace fs = std::filesystem;

Player::Player() : m_Folder((fs::temp_directory_path() / "tavelo-test-XXXXXX").string()) {
    // Replaces the X's in the string itself, so the folder's real name is known from here on.
    if (!mkdtemp(m_Folder.data())) throw std::runtime_error("no temporary folder");
    settings.dataFolder = m_Folder + "/data";
    settings.contentFolders = ContentFolders();
    // In front, so a file of the test's own is found before one of the playground or the game.
    settings.contentFolders.insert(settings.contentFolders.begin(),
                                   {m_Folder + "/content", SourceFolder() + "/tests/playground"});
    // Set before the engine starts, so that lines from the start are caught too.
    Log::SetSink([this](ELogLevel level, std::string_view line) { m_Log.push_back({level, std::string(line)}); });
    StartEngine();
}

Player::~Player() {
    // The engine goes first, while the log and its folder are still there. The sink points to this
    // player and has to be taken away before it is gone.
    StopEngine();
    Log::SetSink({});
    std::error_code error;
    fs::remove_all(m_Folder, error);
}

void Player::StartEngine() {
    // The assignment below alone would build the new engine while the old one still lives.
    StopEngine();
    m_Engine = std::make_unique<Engine>(settings);
    Files::SkipsWaitsForDisk() = true;
}

void Player::StopEngine() {
    if (m_Engine) settings.utcTicks = Clock::UtcNow().ticks;
    m_Engine.reset();
}

void Player::WriteContent(std::string_view path, std::string_view bytes) {
    const fs::path file = fs::path(m_Folder) / "content" / path;
    fs::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << bytes;
}

Scene& Player::LoadScene(std::string_view name) {
    Scene* scene = Scene::LoadNow(name);
    if (!scene) throw std::runtime_error(Join("no scene ", name));
    return *scene;
}

Scene& Player::LoadObjects(std::string_view jsonList, std::string_view sceneName) {
    // The list becomes the children of a root, as in a scene file. Text that doesn't parse throws
    // with the parser's message.
    const JsonDocument document = Content::ParseJson(Join("{\"children\":", jsonList, "}"), sceneName);
    if (!document.Root()) throw std::runtime_error(document.Error());
    return *Scene::LoadNow(sceneName, document.Root());
}

void Player::Frames(int count, Engine::EPicture picture) {
    while (count-- > 0) m_Engine->RunFrame(picture);
}

void Player::Steps(int count) {
    // A paused game makes no steps, so without the second condition this would never end.
    const int64_t last = Time::StepCount() + count;
    while (Time::StepCount() < last && !Time::IsPaused()) Frames();
}

// Rounds up to whole frames: 10 units with frames of 4 would take 3.
void Player::Wait(float seconds) { Frames(static_cast<int>((Time::ToUnits(seconds) + Time::FrameUnits - 1) / Time::FrameUnits)); }

bool Player::WaitUntil(const std::function<bool()>& holds, float atMostSeconds) {
    const int64_t end = Time::RealUnits() + Time::ToUnits(atMostSeconds);
    // Asks before the first frame, so what holds already costs no time, and once more after the
    // last.
    while (!holds()) {
        if (Time::RealUnits() >= end) return false;
        Frames();
    }
    return true;
}

void Player::Stall(double seconds) { Audio::PlayOn(seconds); }

Object& Player::Find(std::string_view name) const {
    for (const EFind find : {EFind::Active, EFind::AlsoInactive}) {
        if (Object* object = Object::Find(name, find)) return *object;
    }
    throw std::runtime_error(Join("no object is called ", name));
}

bool Player::HasLogged(std::string_view part) const {
    return std::ranges::any_of(m_Log, [part](const LogLine& line) { return line.text.find(part) != std::string::npos; });
}

std::vector<std::string> Player::TakeFaults() {
    std::vector<std::string> faults;
    // Other lines stay. Faults that were taken are no longer found by HasLogged.
    std::erase_if(m_Log, [&](const LogLine& line) {
        if (line.level == ELogLevel::Fault) faults.push_back(line.text);
        return line.level == ELogLevel::Fault;
    });
    return faults;
}
