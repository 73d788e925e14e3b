#pragma once

#include <benchmark/benchmark.h>

#include <chrono>
#include <string>

namespace TorqEngine {

// Measures our way of doing something beside the same thing written by hand, by turns in one run. Both do a whole round
// of work at each call. Shows how many times as long ours takes, and fails when that is above the bar. `prepare` is
// told what comes next, true for ours, and takes no part in the times.
template <class Ours, class ByHand, class Prepare>
void beside(benchmark::State& state, double bar, int perRound, Ours ours, ByHand byHand, Prepare prepare) {
    const auto secondsOf = [](auto& round) {
        const auto start = std::chrono::steady_clock::now();
        round();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    prepare(true);
    ours();
    prepare(false);
    byHand();
    double oursTook = 0, byHandTook = 0;
    for (auto _ : state) {
        prepare(true);
        const double seconds = secondsOf(ours);
        state.SetIterationTime(seconds);
        oursTook += seconds;
        prepare(false);
        byHandTook += secondsOf(byHand);
    }
    state.SetItemsProcessed(state.iterations() * perRound);
    const double times = oursTook / byHandTook;
    state.counters["timesByHand"] = times;
    const bool warm = oursTook > 0.1;  // the first runs only find out how long a round takes
    if (warm && times > bar)
        state.SkipWithError(("takes " + std::to_string(times) + " times as long as by hand").c_str());
}

template <class Ours, class ByHand>
void beside(benchmark::State& state, double bar, int perRound, Ours ours, ByHand byHand) {
    beside(state, bar, perRound, std::move(ours), std::move(byHand), [](bool) {});
}

}  // namespace TorqEngine
