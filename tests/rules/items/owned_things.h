#pragma once

#include "engine/files.h"
#include "host/tables/config_info.h"
#include "online/server_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "rules/tower/egg_info.h"
#include "rules/tower/prestige_controller.h"
#include "rules/tower/world_info.h"
#include "tests/engine/running_engine.h"

namespace Kelmar {

// A small game: two dragons, of which one can awaken, some managers and two floors. Dragons have 600 levels; level n
// costs 10 n and multiplies damage and money by n.
class SmallTables : public RunningEngine {
protected:
    SmallTables() {
        WallClock::set(DateTime::of(2024, 5, 1, 12));
        SynchronizedTime::setInitialized(true);
        SchedulerFactory::use<SynchronizedScheduler>();
        loadGamesOwn<AccessoriesInfoManager, AccessoriesLevelInfoManager, PrestigeInfoManager, TreehouseInfoManager,
                     BankLevelInfoManager, ElevatorLevelInfoManager, EggLevelInfoManager>();
        load<WorldInfoManager>(R"([{"worldID": "1", "currency": "Soft0", "rowSoftCurrencyCostMultiplier": 1,
            "rockBlockedLevelCostMultiplier": 1, "eggHealthMultiplier": 1, "eggRewardMultiplier": 1,
            "elevatorSoftCostMultiplier": 1, "elevatorLoadMultiplier": 1, "elevatorLoadingSpeedMultiplier": 1,
            "bankSoftCostMultiplier": 1, "loadPerTruckMultiplier": 1, "truckLoadingSpeedMultiplier": 1}])");
        load<EggRowInfoManager>(R"([{"row": 1}, {"row": 2}])");
        load<DragonInfoManager>(R"([
            {"id": "ember", "dragonIndex": 1, "rarity": 1, "category": "Gacha", "attackDamage": 10, "attackSpeed": 4,
             "skillType": "instantKill", "skillDuration": 30, "skillCooldown": 60, "displayName": "Name_ember"},
            {"id": "frost", "dragonIndex": 2, "rarity": 2, "category": "Gacha", "attackDamage": 30, "attackSpeed": 0},
            {"id": "ember_proud", "dragonIndex": 1, "rarity": 1, "awaken": "Awaken1", "attackDamage": 100}])");
        std::string levels, table;
        for (int level = 1; level <= 600; ++level) {
            const std::string n = toText(level);
            levels += (level > 1 ? "," : "") + (R"({"level": )" + n) + R"(, "softCurrencyCost": )" + n +
                      R"(0, "damageMultiplier": )" + n + R"(, "rewardMultiplierInt": )" + n + "}";
        }
        for (const char* kind : {R"("Awaken0", "rarity": "rarity1")", R"("Awaken0", "rarity": "rarity2")",
                                 R"("Awaken1", "rarity": "rarity1")"})
            table +=
                (table.empty() ? "" : ",") + (R"({"awaken": )" + std::string(kind)) + R"(, "list": [)" + levels + "]}";
        load<DragonLevelInfoManager>("[" + table + "]");
        load<TowerPriceInfoManager>(R"([{"rarity": 1, "hardcurrency": 5}, {"rarity": 2, "hardcurrency": 9}])");
        load<DragonTalentInfoManager>(R"talents([
            {"type": "DamageMultiplier", "tier": 1, "increment": 0.05,
             "costs": [["DragonSoul(2)"], ["DragonSoul(3)", "Currency(HardCurrency,1)"], ["DragonSoul(4)"]]},
            {"type": "DamageMultiplier", "tier": 2, "increment": 0.1, "costs": [["DragonSoul(1)"]]},
            {"type": "CostReduction", "tier": 1, "increment": 0.25, "costs": [["DragonSoul(1)"]]}])talents");
        load<BankManagerInfoManager>(R"([{"id": "hodge", "attribute": "loadExpansion"}, {"id": "abel"}])");
        load<ElevatorManagerInfoManager>(R"([{"id": "skitter"}])");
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

    template <class T>
    static void load(const std::string& rows) {
        const auto loading = T::instance()->loadConfig(make<Table>(rows));
        if (!loading->isSuccess()) loading->exception().rethrow();
    }

private:
    template <class... T>
    static void loadGamesOwn() {
        const auto folder = make<DiskStorage>(engine::Paths::streaming() + "/ConfigData");
        (T::instance()->loadConfig(folder), ...);
    }

    struct Table final : IAssetStorage {
        explicit Table(std::string rows) : rows(std::move(rows)) {}
        FileFuture getContent(const std::string&, const std::string&) override {
            return FutureWithProgress<>::success(rows);
        }
        void addContent(const std::string&, const std::string&, std::string_view, bool) override {}
        bool exists(const std::string&, const std::string&) const override { return true; }
        std::string rows;
    };
};

// A new player in it.
class OwnedThings : public SmallTables {
protected:
    OwnedThings() { start({}); }

    // In the order in which the game does it.
    void start(ProfileData profile) {
        profile.complete();
        purse->resetUserProfileData();
        inventory->resetInventoryData();
        gallery->resetGalleryData();
        inventory->loadInventoryDataFromLocal(profile);
        purse->loadUserProfileFromLocal(profile);
        GachaController::instance()->loadGachaDataFromLocal(profile);
        gallery->loadGalleryDataFromLocal(profile);
        GachaController::instance()->initAfterLoad();
    }
    ProfileData saved() const {
        ProfileData profile;
        profile.Version = "1.2.3";
        profile.TimeStamp = WallClock::now();
        purse->saveUserProfileToLocal(profile);
        inventory->saveInventoryDataToLocal(profile);
        gallery->saveGalleryDataToLocal(profile);
        GachaController::instance()->saveGachaDataToLocal(profile);
        return profile;
    }

    Guid dragon(const std::string& id) const {
        return inventory->addCharacterItem(id, CharacterType::Dragon).value()->itemID;
    }
    BigInt balance(CurrencyType type) const { return purse->currencyMap->getOrElse(type, 0); }

    const Ref<UserProfileController> purse = UserProfileController::instance();
    const Ref<InventoryController> inventory = InventoryController::instance();
    const Ref<GalleryController> gallery = GalleryController::instance();
};

}  // namespace Kelmar
