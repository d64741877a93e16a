// tapper SEED [MINUTES]: random fingers play the game on a new device for so long. ./tapper runs several seeds.
#include <malloc.h>

#include <cstdio>
#include <fstream>

#include "tests/driver/level_exam.h"
#include "tests/driver/tapper.h"

namespace {
constexpr int MinutesOfARound = 10, RoundsOfAnHour = 6;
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
    const auto quarter = std::max(hour, std::ssize(memory) / 4);  // by then it has met the instruments, whose samples stay
    const double first = *std::max_element(memory.begin(), memory.begin() + quarter);
    const double last = *std::max_element(memory.end() - hour, memory.end());
    std::printf("seed %d: %d minutes, %zu kinds of thing touched, memory %.0f MB at first and %.0f MB in the last hour\n", seed,
                minutes, tapper.Touched().size(), first, last);
    if (last > first * MostGrowth) throw std::runtime_error("the memory grows");
}
}  // namespace

int main(int count, char** arguments) {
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
