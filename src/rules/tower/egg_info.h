#pragma once

#include "host/tables/config_info.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A floor of every tower, and the eggs on it. World factors come on top.
struct EggRowInfo {
    int row = 0;              // 1 is at the top
    BigInt softCurrencyCost;  // of the floor, times the next but one
    int hardCurrencyCost = 0;
    BigInt rowSoftCurrencyCostMultiplier;
    BigInt eggHealth;
    BigInt eggRewardIncreaseMultiplier;
    int walkingTime = 0;
    int distance = 0;
    bool blockage = false;  // rocks have to be cleared before the floor can be bought
    BigInt blockageSoftCurrencyCost;
    int softCurrencyUnlockTime = 0;  // hours of clearing
    int unlockFastForwardCost = 0;   // of skipping them, in hard currency
};
BOOST_DESCRIBE_STRUCT(EggRowInfo, (),
                      (row, softCurrencyCost, hardCurrencyCost, rowSoftCurrencyCostMultiplier, eggHealth,
                       eggRewardIncreaseMultiplier, walkingTime, distance, blockage, blockageSoftCurrencyCost,
                       softCurrencyUnlockTime, unlockFastForwardCost))

// The floors from the top down.
class EggRowInfoManager final : public ExcelConfigInfoManager<int, Ref<const EggRowInfo>, EggRowInfoManager> {
public:
    EggRowInfoManager();
    bool recalculateExcel() const override { return false; }
};

// What all eggs have in common.
struct EggLevelInfo {
    int level = 0;
    float respawnTime = 0;  // seconds that a floor waits after each new egg
    BigInt eggReward;
    int eggs = 0;  // in a row
};
BOOST_DESCRIBE_STRUCT(EggLevelInfo, (), (level, respawnTime, eggReward, eggs))

class EggLevelInfoManager final : public ExcelConfigInfoManager<int, Ref<const EggLevelInfo>, EggLevelInfoManager> {
public:
    EggLevelInfoManager();
    bool recalculateExcel() const override { return false; }
    Ref<const EggLevelInfo> get() const { return InfoManager::get(1); }  // eggs have a single level
};

}  // namespace Kelmar::inline Hoardkeep
