// The shop opens with all its rows, for the first time since the start, when everything in it is made and drawn.

#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/engine.h"
#include "game/features.h"
#include "game/flow/shop_state_param.h"
#include "rules/flow/dev_state_machine.h"

namespace {

using namespace Kelmar;

void opening(benchmark::State& state) {
    constexpr double longest = 0.1;
    Features::instance();
    engine::Options options;
    options.headless = true;
    options.scene = "main";
    options.settings["tutorial"] = "off";
    for (auto _ : state) {
        engine::Engine::start(options);
        const auto& flow = DevStateMachine::instance();
        engine::Engine::runUntil([&] { return flow->currentState() == HoardkeepState::Battle; });
        for (int i = 0; i < 10; ++i) engine::Engine::step();
        const auto start = std::chrono::steady_clock::now();
        flow->goToState(HoardkeepState::UI_Shop, make<ShopStateParam>(1.0f));
        engine::Engine::step();
        const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        state.SetIterationTime(seconds);
        engine::Engine::reset();
        if (seconds > longest) state.SkipWithError("the shop opens too slowly");
    }
}
BENCHMARK(opening)->Name("Opening the shop")->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
