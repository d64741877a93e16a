#include "tests/bench/bench.h"

#include <chrono>
#include <cstdio>

namespace {
constexpr size_t FewestRounds = 31, MostRounds = 2000;
constexpr double SecondsForEach = 1;

struct Bench {
    double wanted;
    Measure run;
};

std::map<std::string, Bench>& Benches() {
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

std::vector<double> MiddleTimes(const std::vector<Contender>& contenders) {
    std::vector<std::vector<double>> times(contenders.size());
    const double end = Now() + SecondsForEach;
    for (size_t round = 0; round < FewestRounds || (round < MostRounds && Now() < end); ++round) {
        for (size_t index = 0; index < contenders.size(); ++index) {
            if (contenders[index].prepare) contenders[index].prepare();
            const double start = Now();
            contenders[index].call();
            times[index].push_back(Now() - start);
        }
    }
    std::vector<double> middles;
    for (auto& taken : times) {
        std::ranges::sort(taken);
        middles.push_back(taken[taken.size() / 2]);
    }
    return middles;
}
}  // namespace

double SecondsPerCall(const std::function<void()>& call, const std::function<void()>& prepare) {
    return MiddleTimes({{call, prepare}})[0];
}

Comparison Compare(const Contender& measured, const Contender& against) {
    const auto times = MiddleTimes({measured, against});
    return {times[0], times[1]};
}

bool RegisterBench(std::string name, double wanted, Measure run) {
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
