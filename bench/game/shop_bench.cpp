// The shop opens over the tower with all its rows, for the first time since the start, when everything in it is made
// and drawn.

#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/engine.h"
#include "engine/window.h"
#include "game/features.h"
#include "game/flow/shop_state_param.h"
#include "rules/flow/dev_state_machine.h"

namespace {

using namespace Kelmar;

template <class Act>
double secondsOf(Act act) {
    const auto start = std::chrono::steady_clock::now();
    act();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void opening(benchmark::State& state) {
    constexpr double longest = 0.1;
    double fastest = 1;  // the others have waited for other programs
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
        engine::Window::draw();
        const double made = secondsOf([&] {
            flow->goToState(HoardkeepState::UI_Shop, make<ShopStateParam>(1.0f));
            engine::Engine::step();
        });
        const double seconds = made + secondsOf([] { engine::Window::draw(); });
        state.SetIterationTime(seconds);
        state.counters["msMade"] = 1000 * made;
        fastest = std::min(fastest, seconds);
        engine::Engine::reset();
    }
    if (fastest > longest) state.SkipWithError("the shop opens too slowly");
}
BENCHMARK(opening)->Name("Opening the shop")->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
