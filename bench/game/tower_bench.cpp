// The full tower: thirty floors at work, the cage and the carriers on their way, and everything that a player would
// see.

#include "bench/beside.h"
#include "engine/engine.h"
#include "game/tower/tower_states.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "rules/tower/adjusted_level_info.h"
#include "tests/game/whole_game.h"

namespace {

using namespace Kelmar;

// Starts a whole game and brings it to the state to be measured; the destructor resets the engine.
// Keep the object alive for as long as anything reads the controllers.
struct FullTower {
    FullTower() {
        engine::Options options = WholeGame::options();
        // A fixed seed, so that chance does not differ from run to run.
        options.seed = 1;
        WholeGame::start(options);
        openAllFloors();
        DevStateMachine::instance()->goToState(HoardkeepState::BattleCleanUp,
                                               std::make_shared<BattleCleanUpStateParam>("1"));
        untilBattle();
        // The condition is never met, so only the limit of 120 ends this. It gives the tower time
        // to get going before anything is measured.
        engine::Engine::runUntil([] { return false; }, 120);
    }
    ~FullTower() { engine::Engine::reset(); }

    static void untilBattle() {
        engine::Engine::runUntil([] { return DevStateMachine::instance()->currentState() == HoardkeepState::Battle; });
    }

    // Each with a dragon that breaks its eggs within a few blows.
    static void openAllFloors() {
        constexpr int level = 400;
        auto& profile = *UserProfileController::instance();
        auto& inventory = *InventoryController::instance();
        ProfileData full;
        full.complete();
        for (auto& floor : full.Floors) {
            // The record is copied, and the copy is changed and put in its place, so whoever
            // shares the old record sees no change.
            const auto open = std::make_shared<FloorRecord>(*floor);
            open->status = FloorStatus::Normal;
            floor = open;
        }
        // The profile has to be loaded before the loop below, which reads the floors from the
        // controller.
        profile.loadUserProfileFromLocal(full);
        const auto& dragons = DragonInfoManager::instance()->allValues();
        for (const auto& floor : *profile.floorRecordByWorldMap->at("1")) {
            // The remainder starts again at the first dragon when there are more floors than
            // dragons.
            const auto& dragon = dragons[static_cast<std::size_t>(floor->row) % dragons.size()];
            const Guid worker = inventory.addCharacterItem(dragon->id, CharacterType::Dragon).value()->itemID;
            profile.setDragon("1", floor->row, worker);
            const CurrencyCost cost = inventory.getDragonUpgradeCost(worker, level);
            // Pays in exactly what the upgrade costs, in its own currency, just before it is
            // bought.
            profile.addMoney(cost.currencyType, cost.amount);
            inventory.upgradeDragon(worker, level);
        }
    }
};

// A second of play, beside a loop that only adds up what thirty floors earn in it. An hour of play has to fit into
// twenty seconds.
void frame(benchmark::State& state) {
    constexpr int frames = 60;
    // In seconds, so 0.09 ms a frame. An hour has 216,000 frames, which at this pace take 19.4
    // seconds.
    constexpr double longest = 0.09e-3;
    const FullTower tower;

    struct Floor {
        BigInt health, left, reward, pile;
    };
    std::vector<Floor> floors;
    for (const auto& floor : *UserProfileController::instance()->floorRecordByWorldMap->at("1")) {
        const auto info = AdjustedEggRowInfo::get("1", floor->row);
        floors.push_back({info->eggHealth, info->eggHealth, static_cast<BigInt>(info->eggReward), 0});
    }
    BigInt balance;
    double seconds = 0;
    beside(
        state, 200, frames,
        [&] {
            // Our side is timed here once more, because beside keeps its sums to itself and the
            // frame limit needs them.
            const auto start = std::chrono::steady_clock::now();
            for (int i = 0; i < frames; ++i) engine::Engine::step();
            seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        },
        [&] {
            for (int i = 0; i < frames; ++i)
                for (Floor& floor : floors) {
                    // With a health of 120, each frame takes off 2 and the egg is broken in the
                    // sixtieth.
                    floor.left -= floor.health / 60;
                    if (floor.left > 0) continue;
                    floor.left = floor.health;
                    floor.pile += floor.reward;
                    // The pile is emptied into the balance in the frame that fills it, so it is
                    // back at 0 each time.
                    balance += std::exchange(floor.pile, 0);
                }
        });
    // One round more than the iterations: beside runs ours once before its loop, and that round is
    // in the seconds as well.
    const double perFrame = seconds / static_cast<double>((state.iterations() + 1) * frames);
    state.counters["msPerFrame"] = perFrame * 1000;
    // The limit is absolute, beside the bar of 200 times above. As in beside, runs too short to
    // tell cannot fail.
    if (seconds > 0.1 && perFrame > longest) state.SkipWithError("a frame takes too long");
}
BENCHMARK(frame)->Name("A second of the full tower")->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
