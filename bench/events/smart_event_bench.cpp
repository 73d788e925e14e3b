// What a fire costs beside a bare loop over functions and beside Boost.Signals2. With ten listeners it shall take at
// most 1.5 times as long as the loop, and at most an eighth of what Signals2 takes.

#include "events/smart_event.h"

#include <benchmark/benchmark.h>

#include <boost/signals2/signal.hpp>

namespace {

using TorqEngine::Ref;
using TorqEngine::Registration;
using TorqEngine::SmartEvent;

// A listener: each counts for itself.
struct Purse {
    void operator()(int coins) { sum += coins; }
    long sum = 0;
};

void fire(benchmark::State& state) {
    SmartEvent<int> event;
    std::vector<Ref<Registration>> handles;
    for (int i = 0; i < state.range(0); ++i) handles.push_back(event.register_(Purse()));
    for (auto _ : state) event.fire(3);
}

void bareLoop(benchmark::State& state) {
    std::vector<std::function<void(const int&)>> listeners;
    for (int i = 0; i < state.range(0); ++i) listeners.emplace_back(Purse());
    for (auto _ : state) {
        benchmark::DoNotOptimize(listeners.data());
        for (const auto& listener : listeners) listener(3);
    }
}

void signals2(benchmark::State& state) {
    boost::signals2::signal<void(const int&)> signal;
    for (int i = 0; i < state.range(0); ++i) signal.connect(Purse());
    for (auto _ : state) signal(3);
}

void registerUnregister(benchmark::State& state) {
    SmartEvent<int> event;
    long sum = 0;
    for (auto _ : state) event.register_([&sum](const int& coins) { sum += coins; })->unregister();
}

BENCHMARK(fire)->Name("Event/Fire")->Arg(1)->Arg(10);
BENCHMARK(bareLoop)->Name("Event/BareLoop")->Arg(1)->Arg(10);
BENCHMARK(signals2)->Name("Event/Signals2")->Arg(1)->Arg(10);
BENCHMARK(registerUnregister)->Name("Event/RegisterUnregister");

}  // namespace
