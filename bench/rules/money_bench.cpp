// The player's money in a full game: six worlds with all floors at work, and everybody who follows a balance.

#include "bench/beside.h"
#include "bench/running_engine.h"
#include "engine/files.h"
#include "host/storage/asset_storage.h"
#include "observable/monitors.h"
#include "online/server_controller.h"
#include "rules/config_data_loader.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/save_steps.h"
#include "rules/tower/adjusted_level_info.h"
#include "rules/tower/upgrade_target.h"

namespace {

using namespace Kelmar;

// What stands before anything of a game can be made.
struct LoadedTables : RunningEngine {
    LoadedTables() {
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        const auto tables =
            ConfigDataLoader::instance()->load(make<DiskStorage>(engine::Paths::streaming() + "/ConfigData"));
        engine::Engine::runUntil([&]() -> bool { return tables->isCompleted(); });
    }
};

struct FullGame : LoadedTables {
    FullGame() {
        const auto& dragons = DragonInfoManager::instance()->allValues();
        std::size_t next = 0;
        for (const auto& [key, floor] : *profile->floorRecordMap) {
            const auto worker = InventoryController::instance()->addCharacterItem(dragons[next++ % dragons.size()]->id,
                                                                                  CharacterType::Dragon);
            profile->setDragon(key.key, key.value, worker.value()->itemID);
        }
        IdleCashController::instance()->initialize();
    }
    const Ref<UserProfileController> profile = UserProfileController::instance();
};

// Ten screens show the balance, buttons and red dots among them.
void balance(benchmark::State& state) {
    const FullGame game;
    constexpr int coins = 1000, screens = 10;
    BigInt shown = 0;
    const auto show = [&shown](const BigInt& balance) { shown = balance; };
    std::vector<Ref<Registration>> following;
    for (int i = 0; i < screens; ++i)
        following.push_back(Observable::monitorNewValue(*game.profile->currencyMap, CurrencyType::Soft0, show));

    std::unordered_map<CurrencyType, BigInt> balances;
    const std::vector<std::function<void(const BigInt&)>> listeners(screens, show);
    const BigInt coin("123456789012345678901234567890");
    beside(
        state, 6, coins,
        [&] {
            for (int i = 0; i < coins; ++i) game.profile->addMoney(CurrencyType::Soft0, coin);
        },
        [&] {
            for (int i = 0; i < coins; ++i) {
                BigInt& balance = balances[CurrencyType::Soft0];
                balance += coin;
                for (const auto& listener : listeners) listener(balance);
            }
        });
}

// Beside editing a copy of the record.
void coinOnAFloor(benchmark::State& state) {
    const FullGame game;
    constexpr int coins = 1000;
    auto byHand = std::make_shared<const FloorRecord>("1", 5);
    beside(
        state, 100, coins,
        [&] {
            for (int i = 0; i < coins; ++i) game.profile->floorGenerateMoney("1", 5, 1000);
        },
        [&] {
            for (int i = 0; i < coins; ++i) {
                const auto copy = std::make_shared<FloorRecord>(*byHand);
                copy->currentMoney += 1000;
                byHand = copy;
            }
        });
}

// 1,000 levels of the bank one by one, each with its price, beside a balance and a level. Each tells everybody who
// follows the balance, the bank and what the worlds earn, which takes 80 to 95 times as long. The bar is there to
// notice a level-up that walks through all levels: that takes hundreds of times as long.
void levelUps(benchmark::State& state) {
    const FullGame game;
    constexpr int levels = 999;
    const auto& prices = AdjustedBankLevelInfo::prices("1");
    const BigInt all = prices.price(1, levels);
    beside(
        state, 150, levels,
        [&] {
            for (int i = 0; i < levels; ++i) game.profile->levelUpBank("1", 1);
        },
        [&] {
            BigInt balance = all;
            int level = 1;
            for (const auto& row : BankLevelInfoManager::instance()->allValues()) {
                if (row->level != level + 1 || balance < row->softCurrencyCost) continue;
                balance -= row->softCurrencyCost;
                ++level;
            }
            benchmark::DoNotOptimize(balance);
        },
        [&](bool ours) {
            if (!ours) return;
            game.profile->resetUserProfileData();
            game.profile->loadUserProfileFromLocal({});
            game.profile->addMoney(CurrencyType::Soft0, all);
        });
    if (game.profile->bankRecordMap->at("1")->level != 1 + levels) state.SkipWithError("levels are missing");
}

// How much a thousand levels cost, as a button asks at each change of the balance, beside adding them up.
void priceOfAllLevels(benchmark::State& state) {
    const FullGame game;
    const auto& prices = AdjustedBankLevelInfo::prices("1");
    const BigInt balance = prices.price(1, 900);
    beside(
        state, 0.1, 1, [&] { benchmark::DoNotOptimize(prices.affordable(1, balance)); },
        [&] {
            BigInt total = 0;
            int level = 1;
            for (const auto& row : BankLevelInfoManager::instance()->allValues())
                if (total + row->softCurrencyCost <= balance) total += row->softCurrencyCost, ++level;
            benchmark::DoNotOptimize(total);
        });
}

// What the upgrade screen works out at each change of the balance while the player buys as much as possible: with money
// for 500 levels beside money for one.
void asMuchAsPossible(benchmark::State& state) {
    const FullGame game;
    struct Shown {
        Ref<UpgradeTarget> target;
        BigInt one = target->next(1).price, many = target->next(500).price;
    };
    const Shown all[] = {{UpgradeTarget::dragon(*game.profile->getFloorRecord("1", 1))},
                         {UpgradeTarget::bank("1")},
                         {UpgradeTarget::elevator("1")}};
    const auto work = [&](BigInt Shown::*balance) {
        for (const Shown& shown : all) {
            const int levels = shown.target->affordable(shown.*balance).levels;
            benchmark::DoNotOptimize(shown.target->figures(levels));
            benchmark::DoNotOptimize(shown.target->payout(1, 1 + levels));
        }
    };
    beside(
        state, 1.5, 3, [&] { work(&Shown::many); }, [&] { work(&Shown::one); });
}

// What a save takes of the main thread, with 500 dragons in the six worlds, beside copying the records it is made of.
void save(benchmark::State& state) {
    const FullGame game;
    const auto& inventory = *InventoryController::instance();
    const auto& dragons = DragonInfoManager::instance()->allValues();
    for (std::size_t next = 0; inventory.dragonMap->count() < 500; ++next)
        InventoryController::instance()->addCharacterItem(dragons[next % dragons.size()]->id, CharacterType::Dragon);
    const auto copyAll = [](const auto& records) {
        for (const auto& [key, record] : *records)
            benchmark::DoNotOptimize(std::make_shared<std::decay_t<decltype(*record)>>(*record));
    };
    beside(
        state, 2, 1,
        [] {
            ProfileData profile;
            SaveSteps::saving(profile);
            benchmark::DoNotOptimize(profile);
        },
        [&] {
            copyAll(inventory.dragonMap);
            copyAll(game.profile->floorRecordMap);
            copyAll(game.profile->elevatorRecordMap);
            copyAll(game.profile->bankRecordMap);
            copyAll(game.profile->worldRecordMap);
        });
}

BENCHMARK(balance)->Name("Money/BalanceWithAllListeners")->UseManualTime();
BENCHMARK(coinOnAFloor)->Name("Money/CoinOnAFloor")->UseManualTime();
BENCHMARK(levelUps)->Name("Money/1000LevelUps")->UseManualTime();
BENCHMARK(priceOfAllLevels)->Name("Money/PriceOf1000Levels")->UseManualTime();
BENCHMARK(save)->Name("Money/Save")->UseManualTime();
BENCHMARK(asMuchAsPossible)->Name("Money/500LevelsBesideOne")->UseManualTime();

}  // namespace
