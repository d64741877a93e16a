#include <sys/inotify.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "engine/drawing/drawing.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/json_utils.h"
#include "game/folders.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/played_packs.h"
#include "game/progression/trophies/milestones.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"

namespace {
// The content files that are opened during a call, as the system sees it.
std::set<std::string> FilesOpenedBy(const std::function<void()>& call) {
    const int watcher = inotify_init1(IN_NONBLOCK);
    std::map<int, std::string> folders;
    for (const std::string& root : ContentFolders()) {
        folders[inotify_add_watch(watcher, root.c_str(), IN_OPEN)] = root;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root)) {
            if (entry.is_directory()) folders[inotify_add_watch(watcher, entry.path().c_str(), IN_OPEN)] = entry.path();
        }
    }
    call();

    std::set<std::string> files;
    alignas(inotify_event) char events[1 << 16];
    for (ssize_t size; (size = read(watcher, events, sizeof events)) > 0;) {
        for (const char* at = events; at < events + size;) {
            const auto& event = *reinterpret_cast<const inotify_event*>(at);
            if (event.len > 0 && !(event.mask & IN_ISDIR)) files.insert(folders[event.wd] + "/" + event.name);
            at += sizeof event + event.len;
        }
    }
    close(watcher);
    return files;
}

// Sounds and fonts count as nothing: the game only opens them, so reading them whole would flatter it.
void ReadDecodeAndParse(const std::string& file) {
    if (file.ends_with(".flac") || file.ends_with(".ogg") || file.ends_with(".ttf")) return;
    std::string bytes(std::filesystem::file_size(file), 0);
    std::ifstream(file, std::ios::binary).read(bytes.data(), std::ssize(bytes));
    if (file.ends_with(".png")) benchmark::DoNotOptimize(Picture::Decode(bytes));
    if (file.ends_with(".json")) benchmark::DoNotOptimize(JsonDocument(bytes));
}

void Paint(Player& player) {
    player.Frames(1, Engine::EPicture::Draw);
    Drawing::WaitForPicture();
}

// Frames follow each other without waiting. Of their pictures only the first of the launch, the cover and the hub are
// painted: those read their pages.
void StartToHub(Player& player) {
    player.StartEngine();
    player.LaunchGame();
    Paint(player);
    if (!player.WaitUntil(SceneLauncher::IsHub)) throw std::runtime_error("the game doesn't reach the hub");
    Paint(player);
    player.WaitForScreen();
    Paint(player);
}

// Years of play: every pack finished, 2,000 practice runs, and a road with all that they brought.
void BecomeVeteran(Player& player) {
    constexpr int Runs = 2000, Levels = 100, Gifts = 2000;
    SaveManager& save = *SaveManager::Instance();
    GameController& game = *GameController::Instance();
    Milestones::List road = TrophyRoadManager::Instance()->GetMilestoneData();
    for (const PlayedPack& played : PlayedPack::All()) {
        game.currentSongPackID = played.pack.songId;
        game.mapSongDifficulty = played.pack.difficulty, game.mapSongMode = played.mode;
        save.PurchaseSongPack(played.pack.songId, played.pack.difficulty, played.mode);
        for (int level = 1; level <= played.pack.levelCount; ++level) save.SaveLevelStars(level, 3);
        for (int medal = 1; medal <= 3; ++medal)
            road.push_back(Milestones::SongCompleted(played.pack.songId, played.mode, medal));
    }
    for (int level = 2; level <= Levels; ++level) road.push_back(Milestones::LevelUp(level));
    road.insert(road.end(), Gifts, Milestones::Gems(2));
    save.SetTrophyRoadMilestoneData(JsonUtils::ToJson(road));

    PlayerPracticeRunData run;
    run.instrument = "Piano_Upright", run.theme = "Melody", run.difficulty = "Easy", run.scaleType = "Major";
    run.timeSignature = "FourByFour", run.tempo = "90", run.completed = "True", run.mistakes = "1", run.playTime = "81.5";
    run.timestamp = Join(Clock::UtcNow().ticks), run.melodyPattern = "Random";
    for (int number = 0; number < Runs; ++number) {
        run.practiceRunId = Join("run", number), run.scaleKey = Join(number % 12);
        save.SaveData(Join("PracticeRunData_", number), run.Json());
    }
    player.RestartGame();
    player.Wait(5);  // the statistics go up once
    if (std::ssize(PracticeModeManager::Instance()->GetPlayerPracticeRunData()) != Runs)
        throw std::runtime_error("runs are missing");
}
}  // namespace

BENCH(veteranStart, 1.5) {
    Player player;
    const std::string newcomer = player.settings.dataFolder, veteran = newcomer + "/veteran";
    const auto takeDevice = [&](const std::string& folder) {
        player.StopEngine();
        player.settings.dataFolder = folder;
    };
    player.GoToHub();
    takeDevice(veteran);
    player.GoToHub();
    BecomeVeteran(player);
    const auto start = [&] { StartToHub(player); };
    return Compare({start, [&] { takeDevice(veteran); }}, {start, [&] { takeDevice(newcomer); }});
}

BENCH(startToHub, 1.5) {
    Player player;
    player.GoToHub();
    const auto start = [&] { StartToHub(player); };
    const std::set<std::string> files = FilesOpenedBy(start);
    if (files.empty()) throw std::runtime_error("the system doesn't tell which files are opened");
    return Compare({start, [&] { player.StopEngine(); }}, {[&] { std::ranges::for_each(files, ReadDecodeAndParse); }});
}

// From the tap on the confirmation's play button until the first puzzle is uncovered. As above, frames follow each other
// without waiting, and only the first pictures of the puzzle are painted.
BENCH(mapToPuzzle, 1.5) {
    Player player;
    const auto ask = [&] {
        player.GoTo(ESceneType::MapRock);
        Paint(player);
        player.Tap("Level Button_1");
        player.Wait(1);
    };
    const auto enter = [&] {
        if (!player.Tap("Start Level Button")) throw std::runtime_error("the level can't be started");
        if (!player.WaitUntil(SceneLauncher::IsPuzzle)) throw std::runtime_error("the game doesn't reach the puzzle");
        Paint(player);
        player.WaitForScreen();
        Paint(player);
    };
    ask();
    enter();  // what is read only once in a run belongs to neither side
    ask();
    const std::set<std::string> files = FilesOpenedBy(enter);
    if (files.empty()) throw std::runtime_error("the system doesn't tell which files are opened");
    return Compare({enter, ask}, {[&] { std::ranges::for_each(files, ReadDecodeAndParse); }});
}
