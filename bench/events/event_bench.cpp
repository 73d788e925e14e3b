// What it costs to tell somebody: our events beside a bare loop over functions, and beside Boost's signals.
#include <benchmark/benchmark.h>

#include <boost/signals2.hpp>
#include <functional>
#include <vector>

#include "events/smart_event.h"

namespace TorqEngine {
namespace {

// What listeners do: each counts for itself.
struct Counter {
    void operator()(int value) { heard += value; }
    long heard = 0;
};

void fire(benchmark::State& state) {
    SmartEvent<int> event;
    std::vector<Ref<Registration>> handles;
    for (int i = 0; i < state.range(0); ++i) handles.push_back(event.register_(Counter()));
    for (auto _ : state) event.fire(1);
}

void bareLoop(benchmark::State& state) {
    std::vector<std::function<void(const int&)>> listeners;
    for (int i = 0; i < state.range(0); ++i) listeners.emplace_back(Counter());
    for (auto _ : state)
        for (const auto& listener : listeners) listener(1);
}

void signals2(benchmark::State& state) {
    boost::signals2::signal<void(int)> signal;
    for (int i = 0; i < state.range(0); ++i) signal.connect(Counter());
    for (auto _ : state) signal(1);
}

void registerUnregister(benchmark::State& state) {
    SmartEvent<int> event;
    for (auto _ : state) benchmark::DoNotOptimize(event.register_([](int) {}));
}

BENCHMARK(fire)->Name("Event/Fire")->Arg(1)->Arg(10);
BENCHMARK(bareLoop)->Name("Event/BareLoop")->Arg(1)->Arg(10);
BENCHMARK(signals2)->Name("Event/Signals2")->Arg(1)->Arg(10);
BENCHMARK(registerUnregister)->Name("Event/RegisterUnregister");

}  // namespace
}  // namespace TorqEngine
