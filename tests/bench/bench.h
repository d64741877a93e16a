#pragma once

#include <benchmark/benchmark.h>

#include <functional>
#include <string>
#include <variant>

// One line of ./bench: the time of `measured` over the time of `against`, both taken in one run.
struct Comparison {
    double measuredSeconds, againstSeconds;
};

// What is counted, not timed: its limit is the number itself.
struct Count {
    double number;
};

// Seconds for one call: the middle one of many. `prepare` runs before each, outside the clock.
double SecondsPerCall(const std::function<void()>& call, const std::function<void()>& prepare = {});

struct Contender {
    std::function<void()> call, prepare = {};
};
// The same for two, in turns, so that a busy machine slows both alike.
Comparison Compare(const Contender& measured, const Contender& against);

// The one whose ratio is in the middle. The machine changes its speed now and then, but seldom between two times of one round.
Comparison MiddleOf(std::vector<Comparison> rounds);

using Measure = std::function<std::variant<Comparison, Count>()>;
bool RegisterBench(std::string name, double wanted, Measure run);

// BENCH(moving10000, 5.0) { ...; return Compare({frame}, {plainCalls}); }
#define BENCH(name, wantedRatio)                                                           \
    static Comparison Bench_##name();                                                      \
    static const bool registered_##name = RegisterBench(#name, wantedRatio, Bench_##name); \
    static Comparison Bench_##name()
