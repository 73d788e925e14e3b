#pragma once

#include "rules/account/community_controller.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/goals/achievement_controller.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/goals/daily_mission_controller.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/goals/main_mission_controller.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_item.h"
#include "rules/items/treehouse_controller.h"
#include "rules/money/boosts.h"
#include "rules/save/misc_data_controller.h"
#include "rules/shop/package_controller.h"
#include "rules/shop/subscription_info.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/elevator_info.h"
#include "rules/tower/floor_record.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {

// The player's whole progress as one document. Its members stand in the file in this order and under these very names,
// so neither may change. Each belongs to one controller, which writes it when the game is saved and reads it back.
// Records are shared with the running game, not copied: they are never edited once they are stored.
struct ProfileData {
    template <class T>
    using Records = std::vector<Ref<const T>>;

    std::string Version = "0.0.0";  // of the game that saved it
    DateTime TimeStamp;
    OrderedMap<CurrencyType, BigInt> Currency;
    Records<InventoryItem> Inventory;
    Records<WorldRecord> Worlds;
    Records<FloorRecord> Floors;
    Records<BankRecord> Banks;
    Records<ElevatorRecord> Elevators;
    Records<BoostMultiplierRecord> Boost;
    Records<ExpeditionRecord> Expedition;
    Records<TreehouseRecord> Treehouse;
    OrderedMap<std::string, int> GachaRecord;
    std::vector<std::string> Collection;
    std::string CurrentMap = "1";
    std::string TutorialProgress = "None";
    int UnlockedAwaken = 0;
    OrderedMap<ChestTier, int> Chest;
    Records<AccessoriesItem> Accessories;
    OrderedMap<AccessoriesType, std::string> ActiveAccessories;
    OrderedMap<Awaken, int> Prestige;
    OrderedMap<DailyLimitType, int> DailyLimit;
    std::optional<StatisticsRecord> Statistics;
    Hoardkeep::StatisticDisplay StatisticDisplay;
    Records<DailyRewardRecord> DailyReward;
    Records<BountyMissionRecord> BountyMission;
    Records<AchievementRecord> Achievement;
    MainMissionRecord MainMission;
    Records<DailyMissionRecord> DailyMission;
    OrderedMap<std::string, int> ProductBought;
    Records<SubscriptionRecord> Subscription;
    IntPair ForeverMultiplier;  // of income and of idle cash
    Records<DragonTalentRecord> Talent;
    std::vector<std::string> Notifier;
    MiscRecord miscRecord;
    Hoardkeep::PackageRecord PackageRecord;
    Hoardkeep::CommunityRecord CommunityRecord;
    std::string Account;   // that the game belongs to; empty as long as there is none
    bool InDoubt = false;  // another device plays on from that account's save, too, and the player has yet to choose

    // Gives what is missing the content that it has for a new player. Needs the tables.
    void complete();
};
BOOST_DESCRIBE_STRUCT(ProfileData, (),
                      (Version, TimeStamp, Currency, Inventory, Worlds, Floors, Banks, Elevators, Boost, Expedition,
                       Treehouse, GachaRecord, Collection, CurrentMap, TutorialProgress, UnlockedAwaken, Chest,
                       Accessories, ActiveAccessories, Prestige, DailyLimit, Statistics, StatisticDisplay, DailyReward,
                       BountyMission, Achievement, MainMission, DailyMission, ProductBought, Subscription,
                       ForeverMultiplier, Talent, Notifier, miscRecord, PackageRecord, CommunityRecord, Account,
                       InDoubt))

// The save of an account, as it lies in the cloud.
struct CloudSave : ProfileData {
    std::size_t fingerprint = 0;                         // by which it is known again
    enum { Readable, Damaged, Newer } state = Readable;  // than this game; only the first has a content
};

}  // namespace Kelmar::inline Hoardkeep
