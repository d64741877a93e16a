/*
 * Keeps the list of benchmarks, times them and judges them. Each BENCH line registers its function
 * before main begins; main then runs them in the order of their names, prints a line for each and
 * returns 1 if a result is above its limit. Compare and SecondsPerCall both play their rounds
 * through MiddleRound, which picks one whole round with MiddleOf.
 */
#include "tests/bench/bench.h"

#include <chrono>
#include <cstdio>

namespace {
// Rounds of 0.1 s are played 31 times, though that takes 3 s; rounds of 0.1 ms stop at 2000, long
// before the second is over.
constexpr size_t FewestRounds = 31, MostRounds = 2000;
constexpr double SecondsForEach = 1;

struct Bench {
    double wanted;
    Measure run;
};

std::map<std::string, Bench>& Benches() {
    // Made at the first call, so it exists for whichever file registers first.
    static std::map<std::string, Bench> benches;
    return benches;
}

void Print(const std::string& name, double wanted, const Comparison& times) {
    const double ratio = times.measuredSeconds / times.againstSeconds;
    std::printf("%s ratio=%.*f wanted<=%.2f ms=%.*f\n", name.c_str(), ratio < 0.1 ? 4 : 2, ratio, wanted,
                times.measuredSeconds < 1e-4 ? 4 : 2, times.measuredSeconds * 1000);
}

void Print(const std::string& name, double wanted, const Count& count) {
    std::printf("%s count=%.4g wanted<=%.4g\n", name.c_str(), count.number, wanted);
}

double NumberOf(const Comparison& times) { return times.measuredSeconds / times.againstSeconds; }
double NumberOf(const Count& count) { return count.number; }

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

double SecondsOf(const Contender& contender) {
    if (contender.prepare) contender.prepare();
    const double start = Now();
    contender.call();
    return Now() - start;
}

Comparison MiddleRound(const std::function<Comparison()>& play) {
    std::vector<Comparison> rounds;
    const double end = Now() + SecondsForEach;
    while (rounds.size() < FewestRounds || (rounds.size() < MostRounds && Now() < end)) rounds.push_back(play());
    return MiddleOf(std::move(rounds));
}
}  // namespace

Comparison MiddleOf(std::vector<Comparison> rounds) {
    // Sorted by ratio, so that both times given back come from the same round.
    std::ranges::sort(rounds, {}, [](const Comparison& times) { return NumberOf(times); });
    return rounds.at(rounds.size() / 2);
}

double SecondsPerCall(const std::function<void()>& call, const std::function<void()>& prepare) {
    const Contender contender{call, prepare};
    // Against 1 the ratio is the time itself, so the middle round is the one with the middle time.
    return MiddleRound([&] { return Comparison{SecondsOf(contender), 1}; }).measuredSeconds;
}

Comparison Compare(const Contender& measured, const Contender& against) {
    return MiddleRound([&] { return Comparison{SecondsOf(measured), SecondsOf(against)}; });
}

bool RegisterBench(std::string name, double wanted, Measure run) {
    // If a name is taken, the first benchmark stays and this gives false.
    return Benches().emplace(std::move(name), Bench{wanted, std::move(run)}).second;
}

// With an argument, only the benchmarks that have it in their name.
int main(int count, char** arguments) {
    bool isAllFast = true;
    for (const auto& [name, bench] : Benches()) {
        if (count > 1 && name.find(arguments[1]) == std::string::npos) continue;
        std::visit(
            [&](const auto& result) {
                Print(name, bench.wanted, result);
                isAllFast &= NumberOf(result) <= bench.wanted;
            },
            bench.run());
        std::fflush(stdout);
    }
    return isAllFast ? 0 : 1;
}
