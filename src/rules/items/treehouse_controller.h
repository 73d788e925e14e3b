#pragma once

#include "core/scheduling/scheduler.h"
#include "futures/future.h"
#include "host/tables/config_info.h"
#include "observable/map/keyed_set.h"
#include "rules/money/currency.h"
#include "rules/timed.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// The rooms, by what each is good for.
enum class TreehouseType {
    dragonCooldownReduction,
    rewardMultiplier,
    increaseIdleCash,
    increaseDamage,
    increaseElevatorLoad,
    increaseBankLoad
};
BOOST_DESCRIBE_ENUM(TreehouseType, dragonCooldownReduction, rewardMultiplier, increaseIdleCash, increaseDamage,
                    increaseElevatorLoad, increaseBankLoad)

struct TreehouseLevelInfo {
    int level = 0;
    BigInt buildCost;
    int buildingTimeInMinute = 0;
    BigInt skipCost;        // of each cut in the building time
    float effectValue = 1;  // the factor that the finished level gives
};
BOOST_DESCRIBE_STRUCT(TreehouseLevelInfo, (), (level, buildCost, buildingTimeInMinute, skipCost, effectValue))

struct TreehouseInfo {
    TreehouseType type = TreehouseType::dragonCooldownReduction;
    CurrencyType buildCurrency = CurrencyType::Soft0;
    CurrencyType skipCurrency = CurrencyType::HardCurrency;
    std::vector<TreehouseLevelInfo> list;  // from level 1 on

    int maxLevel() const { return static_cast<int>(list.size()); }
};
BOOST_DESCRIBE_STRUCT(TreehouseInfo, (), (type, buildCurrency, skipCurrency, list))

class TreehouseInfoManager final
    : public ExcelConfigInfoManager<TreehouseType, Ref<const TreehouseInfo>, TreehouseInfoManager> {
public:
    TreehouseInfoManager();
};

// A room as the player has it. The level that is being built counts in `level`, but has no effect yet.
struct TreehouseRecord : ITimed {
    explicit TreehouseRecord(TreehouseType type = {}) : type(type) {}
    // The time of the building work.
    DateTime startTime() const override { return startUpgradeTime; }
    DateTime expiryTime() const override { return startUpgradeTime + constructionTime; }

    Ref<const TreehouseInfo> info() const { return TreehouseInfoManager::instance()->get(type); }
    int currentLevel() const { return isActive() ? level - 1 : level; }  // that is finished
    bool isUnlocked() const { return currentLevel() > 0; }
    // Both fail where there is no such level.
    TreehouseLevelInfo levelInfo() const { return info()->list.at(static_cast<std::size_t>(currentLevel()) - 1); }
    TreehouseLevelInfo nextLevelInfo() const { return info()->list.at(static_cast<std::size_t>(currentLevel())); }
    BigInt upgradeCost() const;  // -1 at the highest level
    int dragonDisplayCount() const { return currentLevel() - (currentLevel() > 2 ? 1 : 0); }

    TreehouseType type;
    int level = 0;
    Moment startUpgradeTime;
    TimeSpan constructionTime;
    TimeSpan originalTimeSpan;  // the same before any cut
};
BOOST_DESCRIBE_STRUCT(TreehouseRecord, (), (type, level, startUpgradeTime, constructionTime, originalTimeSpan))

// The house of six rooms. Its levels cost money and time, and make the whole game more profitable.
class TreehouseController final : public Object {
public:
    TreehouseController();
    static const Ref<TreehouseController>& instance() { return singleton<TreehouseController>(); }

    float getTreehouseRoomBuff(TreehouseType type) const;  // a factor; 1 before the first level is finished
    Validation<bool> startUpgrade(TreehouseType type);
    // Both cut the building time, for an advertisement or for money. False when the advertisement was left early.
    Ref<Future<bool>> skipUpgradeTimeWithAd(TreehouseType type, TimeSpan span);
    Validation<bool> skipUpgradeTimeWithCurrency(TreehouseType type, TimeSpan span);

    void saveTreehouseDataToLocal(ProfileData& profile) const;
    void loadTreehouseDataFromLocal(const ProfileData& profile);

private:
    template <class F>
    void edit(TreehouseType type, F change);
    void skipUpgradeTime(TreehouseType type, TimeSpan span);
    void followRooms();

    const Ref<KeyedSet<TreehouseType, Ref<const TreehouseRecord>>> rooms_ =
        make<KeyedSet<TreehouseType, Ref<const TreehouseRecord>>>(&TreehouseRecord::type);
    EndWatch ends_{[this] { followRooms(); }};

public:
    const Ref<Map<TreehouseType, Ref<const TreehouseRecord>>> treehouseMap = rooms_;
};

}  // namespace Kelmar::inline Hoardkeep
