// The shop and its calendar open over the tower with all their rows, for the first time since the start, when
// everything in them is made and drawn.

#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/engine.h"
#include "engine/window.h"
#include "game/flow/shop_state_param.h"
#include "game/goals/daily_reward_ui_panel.h"
#include "rules/flow/dev_state_machine.h"
#include "tests/game/whole_game.h"

namespace {

using namespace Kelmar;

template <class Act>
double secondsOf(Act act) {
    const auto start = std::chrono::steady_clock::now();
    act();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void opening(benchmark::State& state, HoardkeepState screen, const Function<Ref<StateParam>>& param, double longest) {
    double fastest = 1;  // the others have waited for other programs
    for (auto _ : state) {
        WholeGame::start(WholeGame::options());
        for (int i = 0; i < 10; ++i) engine::Engine::step();
        engine::Window::draw();
        const double made = secondsOf([&] {
            DevStateMachine::instance()->goToState(screen, param());
            engine::Engine::step();
        });
        const double seconds = made + secondsOf([] { engine::Window::draw(); });
        state.SetIterationTime(seconds);
        state.counters["msMade"] = 1000 * made;
        fastest = std::min(fastest, seconds);
        engine::Engine::reset();
    }
    if (fastest > longest) state.SkipWithError("it opens too slowly");
}
BENCHMARK_CAPTURE(
    opening, shop, HoardkeepState::UI_Shop, [] { return make<ShopStateParam>(1.0f); }, 0.1)
    ->UseManualTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(
    opening, calendar, HoardkeepState::UI_DailyReward,
    [] { return make<DailyRewardStateParam>(DailyRewardType::Standard); }, 0.2)
    ->UseManualTime()
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);

}  // namespace
