#pragma once

#include "host/tables/config_info.h"
#include "observable/map/keyed_set.h"
#include "rules/campaigns/balance_unlock.h"
#include "rules/flow/notify_controller.h"
#include "rules/items/reward.h"
#include "rules/money/big_int_float.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

enum class Difficulty { easy, normal, hard, expert };
BOOST_DESCRIBE_ENUM(Difficulty, easy, normal, hard, expert)
constexpr bool savedByName(Difficulty) { return true; }

enum class EnemyType { boss, monster };
BOOST_DESCRIBE_ENUM(EnemyType, boss, monster)

// An outlaw, the place where he is found, and what is paid for him.
struct BountyMissionItemInfo {
    int index = 0;  // its place in the list of its difficulty
    LocalizationKey displayMissionName;
    LocalizationKey eggName;
    std::string bgSprite;  // the place
    std::string rockColor;
    EnemyType enemyType = EnemyType::monster;
    std::string templateName;
    std::string spriteName;  // on his poster
    int fightDuration = 0;   // seconds that there are to win
    int rarity = 1;          // a `Rarity`: he is as strong as a dragon of it
    float hpMultiplier = 1;
    int maxAgent = 1;     // dragons that may go
    int rewardCount = 0;  // that are drawn from the list
    std::vector<std::string> rewardList;
    double probability = 0;  // within its difficulty

    std::string mapSprite() const { return "bountyMission_map_" + bgSprite; }
};
BOOST_DESCRIBE_STRUCT(BountyMissionItemInfo, (),
                      (index, displayMissionName, eggName, bgSprite, rockColor, enemyType, templateName, spriteName,
                       fightDuration, rarity, hpMultiplier, maxAgent, rewardCount, rewardList, probability))

struct BountyMissionInfo {
    Difficulty difficulty = Difficulty::easy;
    LocalizationKey displayDifficulty;
    std::vector<BountyMissionItemInfo> list;
};
BOOST_DESCRIBE_STRUCT(BountyMissionInfo, (), (difficulty, displayDifficulty, list))

class BountyMissionInfoManager final
    : public ExcelConfigInfoManager<Difficulty, Ref<const BountyMissionInfo>, BountyMissionInfoManager> {
public:
    BountyMissionInfoManager();
    bool recalculateExcel() const override { return false; }
};

// How hard a dragon of a rarity hits, which an enemy of it has to stand.
struct RarityDpsInfo {
    int rarity = 0;
    int dps = 0;
};
BOOST_DESCRIBE_STRUCT(RarityDpsInfo, (), (rarity, dps))

class RarityDpsInfoManager final : public ExcelConfigInfoManager<int, Ref<const RarityDpsInfo>, RarityDpsInfoManager> {
public:
    RarityDpsInfoManager();
    bool recalculateExcel() const override { return false; }
};

// The mission on offer for a difficulty.
struct BountyMissionRecord {
    Ref<const BountyMissionInfo> info() const { return BountyMissionInfoManager::instance()->get(difficulty); }
    BountyMissionItemInfo missionInfo() const { return info()->list.at(static_cast<std::size_t>(index)); }
    std::vector<Ref<const IReward>> getRewards() const { return RewardDispatcher::decodeRewards(rewards); }

    Difficulty difficulty = Difficulty::easy;
    int index = 0;  // of the mission in the difficulty's list
    std::vector<std::string> rewards;
};
BOOST_DESCRIBE_STRUCT(BountyMissionRecord, (), (difficulty, index, rewards))

// The bounty fights: one mission for each difficulty, what is paid for it, and the tickets that a fight costs. A win
// replaces all missions. There is no mission before a save has been loaded.
class BountyMissionController final : public Object {
public:
    static constexpr int GiveBountyTicketInMin = 60;  // a missing ticket comes back in this time

    BountyMissionController();
    static const Ref<BountyMissionController>& instance() { return singleton<BountyMissionController>(); }

    Validation<bool> refreshBountyMission();  // uses up one of today's; fails when none is left
    void rollBountyMissionList();
    void completeBountyMission(Difficulty difficulty, bool win);
    void calculateCountDownReward();  // gives the tickets that have come back since the last look
    static DateTime nextTicketTime();
    Validation<bool> useTicket();  // fails when there is none

    // An enemy stands as much as the player's best dragons deal, whatever their own rarity.
    static BigIntFloat getEggHP(const BigIntFloat& baseHP, Awaken awaken, int rarity);
    static BigIntFloat getEggHP(const BountyMissionItemInfo& mission) {
        return getEggHP(BigIntFloat(mission.hpMultiplier), Awaken::Awaken0, mission.rarity);
    }
    static BigIntFloat getHighestLevelTowerMultiplier(Awaken awaken, int rarity);

    void saveBountyMissionDataToLocal(ProfileData& profile) const;
    void loadBountyMissionDataFromLocal(const ProfileData& profile);

    BalanceUnlock unlock{StatisticController::BOUNTY_MISSION_UNLOCKED, NotifyController::BOUNTY_MISSION,
                         120'000'000'000'000};
    SmartEvent<bool> onCompleteBountyMission{this};  // a fight has ended: whether it was won

private:
    using Record = Ref<const BountyMissionRecord>;

    static Record rollNewBountyMission(const BountyMissionInfo& info);
    static Record offer(Difficulty difficulty, const BountyMissionItemInfo& mission);
    static std::vector<std::string> rollReward(std::vector<std::string> pool, int count);
    static Record restored(const BountyMissionInfo& info, const std::vector<Record>& saved);

    const Ref<KeyedSet<Difficulty, Record>> records_;

public:
    const Ref<Map<Difficulty, Record>> bountyMissionRecordMap;
};

}  // namespace Kelmar::inline Hoardkeep
