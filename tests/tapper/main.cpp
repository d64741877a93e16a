// tapper SEED [MINUTES]: random fingers play the game on a new device for so long. ./tapper runs several seeds.
// tapper family SEED [shorten]: a family plays on two devices, and nothing that a child has made or earned may be lost. Of a
// failure it can find the shortest history, which takes some minutes.
// tapper together SEED [shorten]: the same with two games that one account has open for an hour, and that nothing interrupts.
// tapper twice SHAPE: every control of every screen gets a double tap, on the 4:3, 16:9 or 20:9 screen (0, 1, 2).
#include <malloc.h>

#include <cstdio>
#include <fstream>
#include <set>

#include "game/core/save/save_manager.h"
#include "tests/driver/double_tap_walk.h"
#include "tests/driver/family/family_walk.h"
#include "tests/driver/level_exam.h"
#include "tests/driver/tapper.h"

namespace {
constexpr int MinutesOfARound = 10, RoundsOfAnHour = 6;
constexpr int DeedsOfAnHour = 1100;
constexpr double MostGrowth = 1.25;  // of the memory; a player who has played for long has more to keep

double Megabytes() {
    const auto memory = mallinfo2();
    return static_cast<double>(memory.uordblks + memory.hblkhd) / 1e6;
}

void Play(Tapper& tapper, int seed, int minutes) {
    std::vector<double> memory;  // on the hub, after each round
    for (int played = 0; played < minutes; played += MinutesOfARound) {
        tapper.Play(std::min(MinutesOfARound, minutes - played) * 60.f);
        memory.push_back(Megabytes());
    }
    const auto hour = std::min<ptrdiff_t>(RoundsOfAnHour, std::ssize(memory));
    const auto half = std::max(hour, std::ssize(memory) / 2);  // by then it has met the instruments, whose samples stay
    const double first = *std::max_element(memory.begin(), memory.begin() + half);
    const double last = *std::max_element(memory.end() - hour, memory.end());
    std::printf("seed %d: %d minutes, %zu kinds of thing touched, memory %.0f MB at first and %.0f MB in the last hour\n", seed,
                minutes, tapper.Touched().size(), first, last);
    if (last > first * MostGrowth) throw std::runtime_error("the memory grows");
}

int TapTwice(int shape) {
    int faults = 0;
    for (const bool isNewcomer : {true, false}) {
        Player player;
        const TestBackend backend(EBackendKind::InMemory);
        SetScreenShape(player, shape);
        if (isNewcomer) {
            player.StartGame();
        } else {
            player.GoToHub();
            SaveManager::Instance()->AddPlayerCoins(5000);
            SaveManager::Instance()->AddPlayerDiamonds(5000);
        }
        DoubleTapWalk walk(player);
        for (const std::string& fault : walk.Explore()) std::printf("FAILED %s\n", fault.c_str()), ++faults;
        std::printf("shape %d, %s: %d controls tapped twice\n", shape, isNewcomer ? "newcomer" : "player", walk.Tries());
    }
    return faults > 0;
}

// What has gone wrong; empty for nothing.
std::string FaultOf(FamilyWalk& family, std::vector<FamilyStep>& steps) {
    std::string fault;
    try {
        family.Play(steps);
    } catch (const std::exception& error) {
        fault = error.what();
    }
    steps = family.Steps();
    return fault;
}

// Anna's or Ben's, of this tune or that: what matters is how something went wrong.
std::string KindOf(const std::string& fault) {
    for (const char* kind : {"interrupted", " calls ", " times", " again", " misses", " of ", " coins", " diamonds"}) {
        if (fault.find(kind) != std::string::npos) return kind;
    }
    return fault;
}

// Leaves out whatever the fault doesn't need: first all deeds of a kind, then parts that get smaller.
void Shorten(std::vector<FamilyStep>& steps, const std::string& fault, FamilyWalk::EKind kind) {
    const auto leaveOut = [&](std::vector<FamilyStep> fewer) {
        if (fewer.size() == steps.size()) return false;
        FamilyWalk family(kind);
        const bool isNeedless = KindOf(FaultOf(family, fewer)) == KindOf(fault);
        if (isNeedless) steps = std::move(fewer);
        return isNeedless;
    };
    std::set<std::string> kinds;
    for (const FamilyStep& step : steps) kinds.insert(step.deed);
    for (const std::string& kind : kinds) {
        std::vector<FamilyStep> fewer = steps;
        std::erase_if(fewer, [&](const FamilyStep& step) { return step.deed == kind; });
        leaveOut(std::move(fewer));
    }
    for (size_t part = steps.size() / 2; part > 0; part /= 2) {
        for (size_t first = 0; first < steps.size();) {
            std::vector<FamilyStep> fewer = steps;
            fewer.erase(fewer.begin() + first, fewer.begin() + std::min(first + part, steps.size()));
            if (!leaveOut(std::move(fewer))) first += part;
        }
    }
}

int PlayAsFamily(int seed, FamilyWalk::EKind kind, bool isShortened) {
    const bool isTogether = kind == FamilyWalk::EKind::Together;
    const char* name = isTogether ? "together" : "family";
    std::vector<FamilyStep> steps = FamilyWalk::AnySteps(seed, isTogether ? DeedsOfAnHour : 100, kind);
    auto family = std::make_unique<FamilyWalk>(kind);
    std::string fault = FaultOf(*family, steps);
    if (!fault.empty() && isShortened) {
        Shorten(steps, fault, kind);
        family = std::make_unique<FamilyWalk>(kind);
        fault = FaultOf(*family, steps);
    }
    if (!fault.empty()) {
        for (const std::string& deed : family->Diary()) std::printf("    %s\n", deed.c_str());
        std::printf("FAILED %s %d: %s\n", name, seed, fault.c_str());
        return 1;
    }
    std::printf("%s %d: nothing lost in %.0f minutes", name, seed, family->PlayedMinutes());
    std::map<std::string, int> deeds;
    for (const FamilyStep& step : steps) ++deeds[step.deed];
    for (const auto& [deed, count] : deeds) std::printf(", %d x %s", count, deed.empty() ? "nothing" : deed.c_str());
    std::vector<float> seconds = family->SecondsUntilSeen();
    std::ranges::sort(seconds);
    if (!seconds.empty()) {
        std::printf("; what was won is seen on the other device after %.0f s, at most after %.0f s", seconds[seconds.size() / 2],
                    seconds.back());
    }
    std::printf("\n");
    return 0;
}
}  // namespace

int main(int count, char** arguments) {
    if (count > 2 && arguments[1] == std::string_view("twice")) return TapTwice(std::atoi(arguments[2]));
    const bool isShortened = count > 3 && arguments[3] == std::string_view("shorten");
    if (count > 2 && arguments[1] == std::string_view("family"))
        return PlayAsFamily(std::atoi(arguments[2]), FamilyWalk::EKind::Any, isShortened);
    if (count > 2 && arguments[1] == std::string_view("together"))
        return PlayAsFamily(std::atoi(arguments[2]), FamilyWalk::EKind::Together, isShortened);
    const int seed = count > 1 ? std::atoi(arguments[1]) : 1, minutes = count > 2 ? std::atoi(arguments[2]) : 60;
    Player player;
    TestBackend backend;
    player.settings.seed = seed;
    SetScreenShape(player, seed);
    player.StartEngine();
    Tapper tapper(player, backend, seed);
    int status = 0;
    try {
        Play(tapper, seed, minutes);
    } catch (const std::exception& error) {
        std::printf("FAILED seed %d: %s; see build/pictures/tapper_%d.png, and the end of its diary in build/tapper_%d.txt\n",
                    seed, error.what(), seed, seed);
        player.Picture(Join("tapper_", seed));
        status = 1;
    }
    std::ofstream report(Join("build/tapper_", seed, ".txt"));
    for (const auto& [path, touches] : tapper.Touched()) report << touches << " x " << path << '\n';
    for (const std::string& deed : tapper.Diary()) report << deed << '\n';
    player.StopEngine();
    return status;
}
