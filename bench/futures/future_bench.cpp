// Resolving a chain of ten steps, beside ten callbacks on the heap that each call the next.

#include "futures/future.h"

#include "bench/beside.h"

namespace {

using namespace TorqEngine;

void tenSteps(benchmark::State& state) {
    long sum = 0;
    beside(
        state, 3, 10,
        [&] {
            // Making the chain is measured too, on both sides, and not just the call through it.
            for (int round = 0; round < 100; ++round) {
                const Promise<int> promise;
                auto future = promise.future();
                for (int i = 0; i < 10; ++i) future = future->map([](int value) { return value + 1; });
                future->onSuccess([&sum](int value) { sum += value; });
                // Every step is attached before the value arrives. The 1 then goes through ten
                // additions, and the sum grows by 11 for each chain.
                promise.resolve(1);
            }
        },
        [&] {
            for (int round = 0; round < 100; ++round) {
                std::function<void(int)> last = [&sum](int value) { sum += value; };
                // Each new function owns the one before it, so the function made last is called
                // first.
                for (int i = 0; i < 10; ++i) last = [next = std::move(last)](int value) { next(value + 1); };
                last(1);
            }
        });
    benchmark::DoNotOptimize(sum);
}

BENCHMARK(tenSteps)->Name("Future/TenMaps")->UseManualTime();

}  // namespace
