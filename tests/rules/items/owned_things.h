/*
 * Builds a miniature game with small round figures, so that rule tests can work out their expected
 * numbers by hand. The first fixture sets the clock to a fixed moment and fills the info managers,
 * a few from the game's own config folder and the rest from rows written here. The second adds the
 * player's controllers, loads an empty profile into them, and can turn their state into a profile
 * and back, which is how a test plays a restart. Tables must be in place before the controllers
 * are fetched, and the order of base class and members ensures that.
 */
#pragma once

#include "engine/files.h"
#include "host/tables/config_info.h"
#include "online/server_controller.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/money/boosts.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "rules/tower/egg_info.h"
#include "rules/tower/prestige_controller.h"
#include "rules/tower/world_info.h"
#include "tests/engine/running_engine.h"

namespace Kelmar {

// A small game: two dragons, of which one can awaken, some managers, and three worlds with three floors each. Dragons
// have 600 levels; level n costs 10 n and multiplies damage and money by n. Levels 50 to 52 pay 10, 1 and 6 gems.
class SmallTables : public RunningEngine {
protected:
    // The clock starts at a fixed noon, so a test that moves it forward by a duration knows
    // exactly which moment it reaches.
    SmallTables() {
        WallClock::set(DateTime::of(2024, 5, 1, 12));
        SynchronizedTime::setInitialized(true);
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        loadGamesOwn<AccessoriesInfoManager, AccessoriesLevelInfoManager, TreehouseInfoManager,
                     DailyLimitInfoManager>();
        // Writes one world row in which all ten multiplier columns have the same factor. World 2
        // with factor 10 is thus ten times world 1 in each of them, whichever column a rule reads.
        // The caller's own columns come in through rest, which must be JSON members without a
        // comma at either end.
        const auto world = [](const std::string& id, const std::string& factor, const std::string& rest) {
            std::string row = R"({"worldID": ")" + id + R"(", )" + rest;
            for (const char* column :
                 {"rowSoftCurrencyCostMultiplier", "rockBlockedLevelCostMultiplier", "eggHealthMultiplier",
                  "eggRewardMultiplier", "elevatorSoftCostMultiplier", "elevatorLoadMultiplier",
                  "elevatorLoadingSpeedMultiplier", "bankSoftCostMultiplier", "loadPerTruckMultiplier",
                  "truckLoadingSpeedMultiplier"})
                row += ", \"" + std::string(column) + "\": " + factor;
            return row + "}";
        };
        load<WorldInfoManager>("[" + world("1", "1", R"("currency": "Soft0")") + "," +
                               world("2", "10", R"("currency": "Soft0", "unlockWorldCostOnMap": 1000)") + "," +
                               world("4", "1", R"("currency": "Soft1", "awaken": "Awaken1")") + "]");
        // Floor 1 has no price, floors 2 and 3 cost 70 before multipliers, and only floor 3 has a
        // blockage with a price and an unlock time of its own. A test picks the floor by the case
        // it needs.
        load<EggRowInfoManager>(R"([
            {"row": 1, "eggRewardIncreaseMultiplier": 10, "eggHealth": 2, "walkingTime": 1, "distance": 2},
            {"row": 2, "eggRewardIncreaseMultiplier": 10, "eggHealth": 2, "walkingTime": 1, "distance": 2,
             "softCurrencyCost": 70, "rowSoftCurrencyCostMultiplier": 2, "hardCurrencyCost": 9},
            {"row": 3, "eggRewardIncreaseMultiplier": 10, "eggHealth": 2, "walkingTime": 1, "distance": 2,
             "softCurrencyCost": 70, "rowSoftCurrencyCostMultiplier": 2, "blockage": true,
             "blockageSoftCurrencyCost": 40, "softCurrencyUnlockTime": 2, "unlockFastForwardCost": 20}])");
        load<EggLevelInfoManager>(R"([{"level": 1, "respawnTime": 2, "eggReward": 1, "eggs": 3}])");
        // From level to level only the load per transporter grows, 100, 200, 300, so the effect of
        // an upgrade can be read from that one figure. Level 2 is the only one with a gem payout.
        load<BankLevelInfoManager>(R"([
            {"level": 1, "transporter": 3, "loadPerTransporter": 100, "loadingSpeed": 50, "walkingSpeed": 2,
             "distance": 10},
            {"level": 2, "softCurrencyCost": 15, "transporter": 3, "loadPerTransporter": 200, "loadingSpeed": 50,
             "walkingSpeed": 2, "distance": 10, "hardCurrencyPayout": 5},
            {"level": 3, "softCurrencyCost": 18, "transporter": 3, "loadPerTransporter": 300, "loadingSpeed": 50,
             "walkingSpeed": 2, "distance": 10}])");
        load<ElevatorLevelInfoManager>(R"([
            {"level": 1, "load": 100, "loadingSpeed": 50, "movementSpeed": 2},
            {"level": 2, "softCurrencyCost": 11, "load": 200, "loadingSpeed": 50, "movementSpeed": 2}])");
        // Awaken0 can rise twice, with rewards times 3 and then 9. Awaken1 has nothing but the
        // empty starting entry, so there is no further level to rise to.
        load<PrestigeInfoManager>(R"([
            {"awaken": "Awaken0", "info": [{}, {"level": 1, "rewardMultiplier": 3, "damageMultiplier": 2},
                                           {"level": 2, "rewardMultiplier": 9, "damageMultiplier": 4}]},
            {"awaken": "Awaken1", "info": [{}]}])");
        // The two ember rows share dragonIndex 1 and rarity 1 and differ in their awaken stage,
        // which makes the second the awakened form of the first. Rows without a category lack the
        // "Gacha" mark that ember and frost carry, and frost has an attack speed of 0 as an edge
        // case.
        load<DragonInfoManager>(R"([
            {"id": "ember", "dragonIndex": 1, "rarity": 1, "category": "Gacha", "attackDamage": 10, "attackSpeed": 4,
             "skillType": "instantKill", "skillDuration": 30, "skillCooldown": 60, "displayName": "Name_ember",
             "uiModelName": "ember"},
            {"id": "frost", "dragonIndex": 2, "rarity": 2, "category": "Gacha", "attackDamage": 30, "attackSpeed": 0},
            {"id": "idler", "dragonIndex": 3, "rarity": 1, "attackSpeed": 1},
            {"id": "ember_proud", "dragonIndex": 1, "rarity": 1, "awaken": "Awaken1", "attackDamage": 100}])");
        std::string levels, table;
        for (int level = 1; level <= 600; ++level) {
            const std::string n = toText(level);
            // Only three neighbouring levels pay gems, and their amounts differ, so a sum shows
            // which of them were counted: 50 and 51 give 11, 51 and 52 give 7, all three give 17.
            const int payout = level == 50 ? 10 : level == 51 ? 1 : level == 52 ? 6 : 0;
            // The cost is the level's digits followed by a literal 0 at the start of the next
            // piece, which makes it 10 n: level 50 becomes "50" and "0", so 500. Level 1 gets no
            // comma before it, as JSON allows none there.
            levels += (level > 1 ? "," : "") + (R"({"level": )" + n) + R"(, "softCurrencyCost": )" + n +
                      R"(0, "damageMultiplier": )" + n + R"(, "rewardMultiplierInt": )" + n +
                      R"(, "hardCurrencyPayout": )" + toText(payout) + "}";
        }
        // Each piece completes the text that begins with the awaken key, so it holds the stage's
        // value and then the rarity. The same 600 levels serve all three combinations; a dragon
        // with another pair of stage and rarity would have no levels here.
        for (const char* kind : {R"("Awaken0", "rarity": "rarity1")", R"("Awaken0", "rarity": "rarity2")",
                                 R"("Awaken1", "rarity": "rarity1")"})
            table +=
                (table.empty() ? "" : ",") + (R"({"awaken": )" + std::string(kind)) + R"(, "list": [)" + levels + "]}";
        load<DragonLevelInfoManager>("[" + table + "]");
        load<TowerPriceInfoManager>(R"([{"rarity": 1, "hardcurrency": 5}, {"rarity": 2, "hardcurrency": 9}])");
        // The raw string needs a delimiter of its own, because entries such as "DragonSoul(2)"
        // contain a closing bracket followed by a quote, which would end a plain raw string. Each
        // inner list is the price of one step and may hold several rewards: the second step of
        // tier 1 damage takes three souls and one gem.
        load<DragonTalentInfoManager>(R"talents([
            {"type": "DamageMultiplier", "tier": 1, "increment": 0.05,
             "costs": [["DragonSoul(2)"], ["DragonSoul(3)", "Currency(HardCurrency,1)"], ["DragonSoul(4)"]]},
            {"type": "DamageMultiplier", "tier": 2, "increment": 0.1, "costs": [["DragonSoul(1)"]]},
            {"type": "CostReduction", "tier": 1, "increment": 0.25, "costs": [["DragonSoul(1)"]]}])talents");
        load<BankManagerInfoManager>(R"([{"id": "hodge", "attribute": "loadExpansion"}, {"id": "abel"}])");
        load<ElevatorManagerInfoManager>(R"([{"id": "skitter"}])");
        // The last two draws lead nowhere on purpose: no manager row is called ghost, and no
        // dragon above has rarity 6. They let tests see what happens when a draw finds its prize
        // missing. The shares of each of the four add up to 1.
        load<GachaInfoManager>(R"([
            {"gachaID": "dragon", "cost": {"key": "HardCurrency", "value": 60}, "type": "Dragon",
             "rewards": [{"reward": "rarity1", "percentage": 0.7}, {"reward": "rarity2", "percentage": 0.3}]},
            {"gachaID": "bankAwaken0", "cost": {"key": "Soft0", "value": 100}, "increasePerGacha": 3,
             "type": "BankManager", "rewards": [{"rewardType": "bankmanager", "reward": "hodge", "percentage": 1}]},
            {"gachaID": "nobody", "cost": {"key": "Soft0", "value": 100}, "type": "BankManager",
             "rewards": [{"rewardType": "BankManager", "reward": "ghost", "percentage": 1}]},
            {"gachaID": "empty", "cost": {"key": "HardCurrency", "value": 60}, "type": "Dragon",
             "rewards": [{"reward": "rarity6", "percentage": 1}]}])");
    }

    // Feeds the rows to the manager as if they had come from storage. A failed load is thrown
    // again at once, so a mistake in a table stops the test here and not later in some rule that
    // finds a row missing.
    template <class T>
    static void load(const std::string& rows) {
        const auto loading = T::instance()->loadConfig(make<Table>(rows));
        if (!loading->isSuccess()) loading->exception().rethrow();
    }

    // Reads the real tables from the streaming folder, one manager after the other in the order of
    // the template arguments, which the fold over the comma operator guarantees.
    template <class... T>
    static void loadGamesOwn() {
        const auto folder = make<DiskStorage>(engine::Paths::streaming() + "/ConfigData");
        (T::instance()->loadConfig(folder), ...);
    }

private:
    // A storage that holds a single text and returns it whatever folder or name is asked for, so a
    // manager's own file name does not matter. It claims that everything exists and drops whatever
    // is written to it.
    struct Table final : IAssetStorage {
        explicit Table(std::string rows) : rows(std::move(rows)) {}
        FileFuture getContent(const std::string&, const std::string&) override {
            return FutureWithProgress<>::success(FileBytes(rows));
        }
        void addContent(const std::string&, const std::string&, std::string_view, bool) override {}
        bool exists(const std::string&, const std::string&) const override { return true; }
        std::string rows;
    };
};

// A new player in it.
class OwnedThings : public SmallTables {
protected:
    // By now the base class has loaded the tables and the members below have been initialized, so
    // start can use both. An empty profile stands for a new player.
    OwnedThings() { start({}); }

    // In the order in which the game does it.
    void start(ProfileData profile) {
        // The profile was passed by value, so completing it leaves the caller's copy alone. The
        // resets come before the loads because the controllers are shared instances that may still
        // hold the state of an earlier start in the same test.
        profile.complete();
        purse->resetUserProfileData();
        inventory->resetInventoryData();
        gallery->resetGalleryData();
        inventory->loadInventoryDataFromLocal(profile);
        purse->loadUserProfileFromLocal(profile);
        boosts->loadBoostsFromLocal(profile);
        GachaController::instance()->loadGachaDataFromLocal(profile);
        gallery->loadGalleryDataFromLocal(profile);
        // Comes last, when the purse, the inventory and the gallery already hold the loaded
        // profile.
        GachaController::instance()->initAfterLoad();
    }
    // The counterpart of start: start(saved()) takes the current state through a profile and back
    // into the same controllers. The time stamp is that of the test's clock, so time passed after
    // saving counts as time away.
    ProfileData saved() const {
        ProfileData profile;
        profile.Version = "1.2.3";
        profile.TimeStamp = WallClock::now();
        purse->saveUserProfileToLocal(profile);
        boosts->saveBoostsToLocal(profile);
        inventory->saveInventoryDataToLocal(profile);
        gallery->saveGalleryDataToLocal(profile);
        GachaController::instance()->saveGachaDataToLocal(profile);
        return profile;
    }

    // Gives the player one more dragon of this kind and returns the ID of that very item, which is
    // what placing it on a floor requires.
    Guid dragon(const std::string& id) const {
        return inventory->addCharacterItem(id, CharacterType::Dragon).value()->itemID;
    }
    // A currency the player has never had counts as 0, so a test need not add it first.
    BigInt balance(CurrencyType type) const { return purse->currencyMap->getOrElse(type, 0); }

    // These are fetched after the base class constructor has filled the tables. They are constant
    // references to the shared controllers, so they stay valid through every start.
    const Ref<UserProfileController> purse = UserProfileController::instance();
    const Ref<Boosts> boosts = Boosts::instance();
    const Ref<InventoryController> inventory = InventoryController::instance();
    const Ref<GalleryController> gallery = GalleryController::instance();
};

}  // namespace Kelmar
