/*
 * Turns the command line into settings and plays the game in one of two ways: in a window until it
 * quits, or without one for some seconds, after which the screen is written to a picture. Launch
 * first finds and locks the folder for the player's progress; only a picture as a new player goes
 * without that, in a temporary folder removed afterwards. Both ways make the Engine, then check
 * that progress can be kept, and only then load the first scene. What goes wrong comes back as the
 * exit status.
 */
#include "engine/device/launcher.h"

#include <SDL.h>
#include <fcntl.h>
#include <sys/file.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "engine/data/files.h"
#include "engine/data/numbers.h"
#include "engine/data/preferences.h"
#include "engine/data/unicode.h"
#include "engine/device/application.h"
#include "engine/device/frame_pacer.h"
#include "engine/device/screen.h"
#include "engine/device/secrets.h"
#include "engine/device/window.h"
#include "engine/drawing/drawing.h"
#include "engine/engine.h"
#include "engine/objects/scene.h"
#include "engine/time/date_time.h"

namespace fs = std::filesystem;

namespace {
constexpr int LongestSide = 8192;  // pixels
constexpr int WrongUsage = 2;
constexpr std::string_view Usage = R"( [OPTION VALUE]...
  --size 1920x1080    the screen in pixels; beyond the shapes from 4:3 to 21:9 it gets bars
  --dpi 160           in place of the display's
  --platform Android  behave as on Desktop, Android or IPhone
  --data FOLDER       where the player's progress is kept
  --picture FILE.png  play without a window and write the screen; as a new player, unless --data is given
  --seconds 5         how long to play before that picture)";

struct Options {
    EngineSettings settings;
    std::string picture;
    float seconds = 5;
};

int Fail(const std::string& line, int status = EXIT_FAILURE) {
    std::fprintf(stderr, "%s\n", line.c_str());
    return status;
}

// False for a missing value or one out of range. The latter is stored all the same, so the caller
// has to give up on false. A NaN fails the comparisons and is refused too.
template <class T>
bool Take(T& target, std::optional<T> value, T lowest, T highest) {
    target = value.value_or(target);
    return value && target >= lowest && target <= highest;
}

// False for an unknown name as well as for a wrong value; TakeArguments reports both alike.
bool TakeOption(Options& options, std::string_view name, std::string_view value) {
    EngineSettings& settings = options.settings;
    if (name == "--data") return !(settings.dataFolder = value).empty();
    if (name == "--picture") return !(options.picture = value).empty();
    if (name == "--seconds") return Take(options.seconds, Numbers::ParseFloat(value), 0.f, 86400.f);
    if (name == "--dpi") return Take(settings.dpi, Numbers::ParseFloat(value), 1.f, 2000.f);
    if (name == "--platform") return Take(settings.platform, Enum::Find<EPlatform>(value), EPlatform::Desktop, EPlatform::IPhone);
    // "1920x1080" gives two sides. "1920" gives one and "1x2x3" three, and both are refused.
    const auto sides = Unicode::Split(value, "x");
    return name == "--size" && sides.size() == 2 && Take(settings.screenWidth, Numbers::ParseInt(sides[0]), 1, LongestSide) &&
           Take(settings.screenHeight, Numbers::ParseInt(sides[1]), 1, LongestSide);
}

std::string UsageOf(const Program& program) {
    std::string usage = Join("usage: ", program.command, Usage);
    for (const ProgramOption& option : program.options) usage += Join("\n  ", option.usage);
    return usage;
}

// SDL allocates the path, so SDL_free has to release it. Without one the result is empty, and
// Launch asks for --data.
std::string FolderOfTheUser(const Program& program) {
    const std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetPrefPath("", program.name.c_str()), SDL_free);
    return folder ? folder.get() : "";
}

// Two runs on one folder would each save over the other's progress. The system lets go of the lock when the process ends.
bool IsTakenByAnotherRun(const std::string& folder) {
    // Stays open, because closing it would give up the lock. O_CLOEXEC keeps it from programs that
    // the game starts, which could otherwise hold the lock after the game has ended.
    const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Doesn't wait for the lock. Only a lock held elsewhere counts as taken; any other failure, as
    // on a disk without locks, lets the game start.
    return flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

// Rather no game than one that begins anew over a healthy save, or keeps nothing.
bool CanKeepProgress() {
    std::vector<std::string> troubles;
    // Holds the log lines back, so that a refusal can give the last of them as its reason. When
    // all is well they are logged after the check.
    Log::SetSink([&](ELogLevel, std::string_view line) { troubles.emplace_back(line); });
    const bool canKeep = NewFile("probe").Write("?") && Preferences::IsReadable() && Secrets::IsReadable();
    // The sink writes to a local vector, so it has to go before the function returns, and before
    // the loop below, whose warnings would otherwise grow the vector it walks through.
    Log::SetSink({});
    if (canKeep) {
        for (const std::string& trouble : troubles) Log::Warning(trouble);
        return true;
    }
    Fail(Join("The player's progress in ", Files::Locate("").value_or("its folder"),
              " is out of reach, and was left as it is: ", troubles.empty() ? "" : troubles.back()));
    return false;
}

// Puts the picture in the middle of a black one. With 1000x750 in 1000x1000, bottom is 125, and
// the rows 125 to 874 come from the picture. An odd pixel left over goes to the right or the top.
Picture WithBars(const Picture& picture, int width, int height) {
    Picture whole(width, height);
    const int left = (width - picture.Width()) / 2, bottom = (height - picture.Height()) / 2;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const bool isInside = x >= left && x < left + picture.Width() && y >= bottom && y < bottom + picture.Height();
            whole.Set(x, y, isInside ? picture.At(x - left, y - bottom) : Color::Black());
        }
    }
    return whole;
}

void RunUntilQuit(Engine& engine) {
    FramePacer pacer;
    // Events are polled before each check, so a pause or a quit takes effect before more frames
    // run.
    for (Window::PollEvents(); !Application::HasQuit(); Window::PollEvents()) {
        if (Application::IsPaused()) {
            // Sleeps until something happens instead of turning the loop at full speed; the poll
            // that follows handles it.
            Window::WaitForEvent();
            continue;
        }
        // Of several due frames only the last is drawn: with 3, due is 2, 1 and 0 inside the loop
        // below, and 0 draws. The others still run, so the game keeps its pace on a slow display.
        int due = pacer.TakeDueFrames(Clock::SteadySeconds());
        if (due == 0) std::this_thread::sleep_for(std::chrono::duration<double>(pacer.NextFrameTime() - Clock::SteadySeconds()));
        while (due-- > 0 && !Application::HasQuit()) engine.RunFrame(due == 0 ? Engine::EPicture::Draw : Engine::EPicture::Skip);
    }
}

int PlayInWindow(const Program& program, EngineSettings settings) {
    settings.isHeadless = false;
    // A new seed for each run in a window; a run for a picture keeps the one in its settings.
    settings.seed = std::random_device()();
    Engine engine(settings);
    // Before the window and the scene, so that a refusal opens neither and no scene runs on a save
    // that couldn't be read.
    if (!CanKeepProgress()) return EXIT_FAILURE;
    if (!Window::Open(program.name, settings.dpi) || !Drawing::UseWindow(Window::Handle())) return EXIT_FAILURE;
    if (!Scene::LoadNow(program.firstScene)) return EXIT_FAILURE;
    RunUntilQuit(engine);
    return EXIT_SUCCESS;
}

int PlayForPicture(const Program& program, Options options) {
    options.settings.utcTicks = Clock::SystemUtc().ticks;  // it may be a real player's save, with its timers
    options.settings.zone = "";
    Engine engine(options.settings);
    if (!CanKeepProgress()) return EXIT_FAILURE;
    // The game gets only the part it can play on, while the settings keep the full size that was
    // asked for; WithBars fills the difference.
    const Vector2 size = Screen::PlayablePart(Screen::Size());
    Screen::Set(RoundToInt(size.x), RoundToInt(size.y), Screen::Dpi());
    if (!Scene::LoadNow(program.firstScene)) return EXIT_FAILURE;
    // Runs at least one frame, even with --seconds 0, so that there is something to capture.
    do {
        engine.RunFrame();
    } while (Time::RealUnits() < Time::ToUnits(options.seconds) && !Application::HasQuit());
    // Captured before quitting, so that nothing the pause and quit handlers do shows in it.
    // Quitting then flushes the preferences, which matters for a folder given with --data.
    const Picture picture = WithBars(Drawing::Capture(), options.settings.screenWidth, options.settings.screenHeight);
    Application::Quit();
    Application::QuitIfAsked();
    std::ofstream file(options.picture, std::ios::binary);
    // The flush brings out write errors, such as a full disk, while they can still change the exit
    // status.
    return (file << picture.ToPng()).flush() ? EXIT_SUCCESS : Fail(Join("Could not write ", options.picture, "."));
}

int PlayForPictureAsNewPlayer(const Program& program, Options options) {
    std::string& folder = options.settings.dataFolder = fs::temp_directory_path() / "new-player-XXXXXX";
    // mkdtemp replaces the six X in place, and folder refers to the setting itself, so the Engine
    // gets the real name.
    if (!mkdtemp(folder.data())) return Fail("Could not make a temporary folder.");
    const int status = PlayForPicture(program, options);
    std::error_code ignored;
    // The Engine ended with PlayForPicture, so nothing of it uses the folder now. A failed removal
    // doesn't change the status.
    fs::remove_all(folder, ignored);
    return status;
}

// Gives the exit status where it ends there.
std::optional<int> TakeArguments(const Program& program, std::span<const char* const> arguments, Options& options) {
    const std::string usage = UsageOf(program);
    const auto refuse = [&](std::string_view wrong) {
        return Fail(Join("This is no option, or its value is wrong: ", wrong, "\n", usage), WrongUsage);
    };
    // Starts behind the program's own name and takes a name and its value at each step.
    for (size_t index = 1; index < arguments.size(); index += 2) {
        const std::string_view name = arguments[index];
        // Gives 0 where the usage could be printed, else 1.
        if (name == "--help" || name == "-h") return std::puts(usage.c_str()) < 0;
        if (index + 1 == arguments.size()) return refuse(name);
        const char* value = arguments[index + 1];
        // The program's own options are looked up first, so one of them hides an engine option
        // with the same name.
        if (const auto own = std::ranges::find(program.options, name, &ProgramOption::name); own != program.options.end()) {
            own->take(value);
        } else if (!TakeOption(options, name, value)) {
            return refuse(Join(name, " ", value));
        }
    }
    return {};
}
}  // namespace

int Launch(const Program& program, int argumentCount, const char* const* arguments) {
    Options options{{program.contentFolders}};
    const auto status = TakeArguments(program, {arguments, static_cast<size_t>(argumentCount)}, options);
    // Asks whether there is a status, not whether it is 0: --help ends here with 0.
    if (status) return *status;

    const bool wantsPicture = !options.picture.empty();
    std::string& folder = options.settings.dataFolder;
    if (wantsPicture && folder.empty()) return PlayForPictureAsNewPlayer(program, options);
    if (!wantsPicture && !Window::HasDisplay()) {
        return Fail(Join("There is no display; to look at the game all the same: ", program.command, " --picture game.png"));
    }

    std::error_code error;
    if (folder.empty()) folder = FolderOfTheUser(program);
    if (folder.empty()) return Fail("There is no home folder to keep the player's progress in. Choose one: --data FOLDER");
    // An absolute path still leads to the same folder if the working directory changes.
    folder = fs::absolute(folder, error);
    fs::create_directories(folder, error);
    if (error) return Fail(Join("There is no folder to keep the player's progress in: ", error.message()));
    // After the folder has been made, since the lock is on the folder itself, and before an Engine
    // could touch the save.
    if (IsTakenByAnotherRun(folder)) return Fail(Join(program.name, " is running already."));
    return wantsPicture ? PlayForPicture(program, options) : PlayInWindow(program, options.settings);
}
