#pragma once

#include "events/smart_event.h"
#include "rules/money/big_int_float.h"
#include "rules/tower/tower_level_info.h"

namespace Kelmar::inline Hoardkeep {

enum class AccessoriesType;
enum class TreehouseType;

// What levels cost together. The sums from level 1 on are kept, so that a price takes one subtraction, however many
// levels it is for.
class LevelPrices {
public:
    struct Purchase {
        int levels = 0;
        BigInt price;
    };

    // The costs of reaching levels 1, 2, …, each times all factors and then cut to six decimals.
    explicit LevelPrices(const std::vector<BigInt>& costs = {}, const std::vector<BigIntFloat>& factors = {});
    // The same levels, if these are whole prices, at other factors.
    LevelPrices times(const std::vector<BigIntFloat>& factors) const;
    // So many times as dear, with the same sums behind them.
    LevelPrices times(const BigInt& factor) const;

    int maxLevel() const { return static_cast<int>(sums_->size()) - 1; }
    // Of the next `levelInc` levels. Fails for levels that don't exist.
    BigInt price(int level, int levelInc) const;
    // As many of the next levels as `balance` pays for.
    Purchase affordable(int level, const BigInt& balance) const;

private:
    std::shared_ptr<const std::vector<BigInt>> sums_;  // up to each level from 0 on, in millionths
    BigInt factor_ = 1;
};

// Levels and floors as the game works with them: the tables' numbers times what the world, treehouse, accessories,
// prestige and friends add to them. Each entry is made on first use and kept until one of its factors changes; whoever
// holds numbers from it then takes new ones. `Key` is what an entry is found by, besides its level or floor.
template <class T, class... Key>
class AdjustedInfo {
public:
    static Ref<const T> get(const Key&... key, int number);
    static void clear();
    static Event<>& onRecalculateInfo();
};

template <class T, class... Key>
class AdjustedLevels : public AdjustedInfo<T, Key...> {
public:
    static LevelPrices prices(const Key&... key);
    // Levels that pay out hard currency: the last one not above `level`, and the first one above it, or none.
    static Ref<const T> getLastPayoutInfo(const Key&... key, int level);
    static Ref<const T> getNextPayoutInfo(const Key&... key, int level);
    // All those that a climb passes or reaches.
    static std::vector<Ref<const T>> getAllPayoutInfoWithinRange(const Key&... key, int currentLevel, int targetLevel);
    static int getPayout(const Key&... key, int currentLevel, int targetLevel);  // of all those together
};

// What all levels have. The cost is the world's.
struct AdjustedUpgradeInfoBase : BaseUpgradeLevelInfoRow {};

// A level of the bank, by world.
struct AdjustedBankLevelInfo : AdjustedUpgradeInfoBase, AdjustedLevels<AdjustedBankLevelInfo, std::string> {
    AdjustedBankLevelInfo(const std::string& mapID, int level);
    static int count();  // the highest level

    int transporter = 0;
    float walkingSpeed = 0;
    BigIntFloat loadPerTransporter;
    BigIntFloat loadingSpeed;         // money a second
    BigIntFloat totalTransportation;  // the same for all transporters, with their ways
};

// A level of the elevator, by world.
struct AdjustedElevatorLevelInfo : AdjustedUpgradeInfoBase, AdjustedLevels<AdjustedElevatorLevelInfo, std::string> {
    AdjustedElevatorLevelInfo(const std::string& mapID, int level);
    static int count();

    float movementSpeed = 0;  // floors a second
    BigIntFloat maxLoad;
    BigIntFloat loadingSpeed;
    BigIntFloat totalTransportation;
};

// A level of all dragons of one tier and rarity.
struct AdjustedDragonLevelInfo : AdjustedUpgradeInfoBase, AdjustedLevels<AdjustedDragonLevelInfo, Awaken, Rarity> {
    AdjustedDragonLevelInfo(Awaken awaken, Rarity rarity, int level);
    static int rarityMaxLvCount(Awaken awaken, Rarity rarity);

    Awaken awaken;
    Rarity rarity;
    BigIntFloat damageMultiplier;
    BigIntFloat rewardMultiplier;
};

// A floor and its eggs, by world.
struct AdjustedEggRowInfo : AdjustedInfo<AdjustedEggRowInfo, std::string> {
    AdjustedEggRowInfo(const std::string& mapID, int row);

    std::string mapID;
    int floor = 0;
    CurrencyType softCurrencyType;
    BigInt softCurrencyCost;  // of the floor
    int hardCurrencyCost = 0;
    BigInt eggHealth;
    BigIntFloat eggReward;
    int eggCount = 0;       // in a row
    float respawnTime = 0;  // seconds
    float walkingSpeed = 0;

    // Of clearing a floor of its rocks
    bool blockage = false;
    BigInt blockageSoftCurrencyCost;
    TimeSpan softCurrencyUnlockTime;
    int unblockFastForwardCost = 0;  // of skipping that time, in hard currency
};

// Whoever changes a factor says so here. The numbers that it is part of are forgotten, and made anew on their next use.
struct AdjustedFactors {
    static void changed(TreehouseType room);
    static void changed(AccessoriesType worn);
    static void prestigeChanged();
    static void referralsChanged();
    static void allChanged();  // another player's hold from now on
};

}  // namespace Kelmar::inline Hoardkeep
