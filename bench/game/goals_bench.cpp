// What the goals of the player cost while money comes in: every coin may be a new best balance.

#include <benchmark/benchmark.h>

#include "engine/engine.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/money/user_profile_controller.h"
#include "tests/game/whole_game.h"

namespace {

using namespace Kelmar;

// 1,000 coins with the tower on screen, or with the achievements over it.
void bestBalance(benchmark::State& state, HoardkeepState screen) {
    constexpr int coins = 1000;
    constexpr double most = 0.01;  // seconds
    WholeGame::start(WholeGame::options());
    const auto& flow = DevStateMachine::instance();
    flow->goToState(HoardkeepState::UI_Achievement);
    engine::Engine::runUntil([] { return false; }, 1);
    flow->goToState(screen);
    engine::Engine::runUntil([] { return false; }, 1);
    double took = 0;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < coins; ++i) UserProfileController::instance()->addMoney(CurrencyType::Soft0, 1000);
        const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        state.SetIterationTime(seconds);
        took += seconds;
    }
    if (took > most * static_cast<double>(state.iterations())) state.SkipWithError("1,000 coins take more than 10 ms");
    engine::Engine::reset();
}

BENCHMARK_CAPTURE(bestBalance, closed, HoardkeepState::Battle)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(bestBalance, open, HoardkeepState::UI_Achievement)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
