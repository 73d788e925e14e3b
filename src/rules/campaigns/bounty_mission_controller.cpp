/*
 * Offers one bounty mission for each difficulty in the table, pays out a won one, gives tickets
 * back over time and works out the enemy's strength. Rolling, refreshing, winning and loading all
 * end in records_, which is keyed by difficulty and is what gets saved. The tickets rest on a
 * daily limit and one timestamp, from which the wait for the next ticket counts;
 * calculateCountDownReward and useTicket both move it, and nextTicketTime reads it.
 */
#include "rules/campaigns/bounty_mission_controller.h"

#include <numeric>

#include "core/random.h"
#include "engine/log.h"
#include "observable/map/reconcile.h"
#include "online/synchronized_time.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/items/random_draw.h"
#include "rules/items/treehouse_controller.h"
#include "rules/save/profile_data.h"
#include "rules/tower/prestige_controller.h"
#include "rules/tower/tower_level_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr auto tickets = DailyLimitType::BountyMission_tickets;
constexpr auto& lastTicket = StatisticController::LAST_REWARD_BOUNTY_TICKET_TIMESTAMP;

TimeSpan ticketTime() { return TimeSpan::fromMinutes(BountyMissionController::GiveBountyTicketInMin); }

}  // namespace

BountyMissionInfoManager::BountyMissionInfoManager() : ExcelConfigInfoManager(&BountyMissionInfo::difficulty) {}
RarityDpsInfoManager::RarityDpsInfoManager() : ExcelConfigInfoManager(&RarityDpsInfo::rarity) {}

BountyMissionController::BountyMissionController()
    : records_(make<KeyedSet<Difficulty, Record>>(&BountyMissionRecord::difficulty)),
      bountyMissionRecordMap(records_) {}

// The missions

BountyMissionController::Record BountyMissionController::rollNewBountyMission(const BountyMissionInfo& info) {
    return offer(info.difficulty, RandomPoolDrawer::drawRandom(info.list, &BountyMissionItemInfo::probability,
                                                               Random("bounty missions")));
}

BountyMissionController::Record BountyMissionController::offer(Difficulty difficulty,
                                                               const BountyMissionItemInfo& mission) {
    // Only the mission's index is stored along with the rewards, and restored later checks it
    // against the table's list.
    return std::make_shared<BountyMissionRecord>(
        BountyMissionRecord{difficulty, mission.index, rollReward(mission.rewardList, mission.rewardCount)});
}

// Takes the pool by value, so shuffling leaves the table's own list in order.
std::vector<std::string> BountyMissionController::rollReward(std::vector<std::string> pool, int count) {
    Random("bounty rewards").shuffle(pool);
    // Cutting a shuffled list draws without repeating an entry. A count of 3 from a pool of 2
    // gives both.
    pool.resize(std::min(pool.size(), static_cast<std::size_t>(count)));
    return pool;
}

void BountyMissionController::rollBountyMissionList() {
    for (const auto& info : BountyMissionInfoManager::instance()->allValues())
        records_->upsert(rollNewBountyMission(*info));
}

Validation<bool> BountyMissionController::refreshBountyMission() {
    // The limit is used up first, so a refused refresh leaves the present missions in place.
    auto used = DailyLimitController::instance()->useDailyLimit(DailyLimitType::BountyMission_resetList);
    if (!used.hasException()) rollBountyMissionList();
    return used;
}

void BountyMissionController::completeBountyMission(Difficulty difficulty, bool win) {
    if (win) {
        // Must come before the new roll, which replaces the record that holds these rewards. A win
        // renews the missions of all difficulties, while a loss leaves them as they are.
        const auto paid = RewardDispatcher::dispatch(records_->at(difficulty)->getRewards());
        if (paid.hasException()) engine::Log::exception(paid.exception());
        rollBountyMissionList();
    }
    onCompleteBountyMission.fire(win);
}

// The tickets

void BountyMissionController::calculateCountDownReward() {
    auto& statistics = *StatisticController::instance();
    auto& limits = *DailyLimitController::instance();
    const Moment last = statistics.getStatistic<Moment>(lastTicket);
    const int missing =
        DailyLimitInfoManager::instance()->getBuffedDailyLimit(tickets) - limits.dailyLimitMap->at(tickets);
    // With nothing missing the wait starts afresh, so time spent at the limit earns nothing. The
    // same goes for a timestamp that was never set, which would otherwise count as an immense
    // wait.
    if (missing <= 0 || last == DateTime::minimum())
        return statistics.setStatistic(lastTicket, Moment(SynchronizedTime::now()));
    // Whole tickets only. If a ticket took 60 minutes, 150 minutes with 5 missing would give 2.
    const auto due = std::min<std::int64_t>(missing, SynchronizedTime::timeSince(last).ticks / ticketTime().ticks);
    // Leaves the timestamp alone, so the part already waited is not lost.
    if (due < 1) return;
    limits.addDailyLimit(tickets, static_cast<int>(due));
    // Moves on by the time paid for and not to the present: in that example by 120 minutes, so the
    // other 30 count towards the next ticket.
    statistics.setStatistic(lastTicket, Moment(last + TimeSpan{due * ticketTime().ticks}));
}

DateTime BountyMissionController::nextTicketTime() {
    // Lies in the past while a ticket is due that calculateCountDownReward has not yet credited.
    return StatisticController::instance()->getStatistic<Moment>(lastTicket) + ticketTime();
}

// Below the limit the wait is already running and is not restarted, since that would throw away
// the time that has passed.
Validation<bool> BountyMissionController::useTicket() {
    auto& limits = *DailyLimitController::instance();
    // The first one that is missing begins to come back now.
    if (limits.isDailyLimitMaxed(tickets))
        StatisticController::instance()->setStatistic(lastTicket, Moment(SynchronizedTime::now()));
    return limits.useDailyLimit(tickets);
}

// The enemy's strength

BigIntFloat BountyMissionController::getEggHP(const BigIntFloat& baseHP, Awaken awaken, int rarity) {
    // The player's own damage bonuses are factors here, so the enemy grows along with them.
    return baseHP * getHighestLevelTowerMultiplier(awaken, rarity) *
           PrestigeInfoManager::instance()->getCurrent(Awaken::Awaken0).damageMultiplier *
           RarityDpsInfoManager::instance()->get(rarity)->dps *
           BigIntFloat(TreehouseController::instance()->getTreehouseRoomBuff(TreehouseType::increaseDamage)) *
           BigIntFloat(
               AccessoriesController::instance()->getActiveAccessories(AccessoriesType::MoneyBox)->multiplier());
}

// The best dragon counts most, so a team of weak ones makes no enemy weak.
BigIntFloat BountyMissionController::getHighestLevelTowerMultiplier(Awaken awaken, int rarity) {
    constexpr int bestDragons = 5;
    constexpr float partOfBest = 0.8f, partOfOthers = 0.2f;
    std::vector<BigInt> multipliers;
    // The list is expected to have the highest level first, as the front is taken for the best
    // below. Only the level comes from the player's dragons; awaken and rarity are the same for
    // all of them.
    for (const int level : InventoryController::instance()->getHighestLevelTowerList(bestDragons))
        multipliers.push_back(
            DragonLevelInfoManager::instance()->get(awaken, static_cast<Rarity>(rarity), level).damageMultiplier);
    // Without dragons the factor is neutral.
    if (multipliers.empty()) return 1;
    const BigIntFloat best = multipliers.front();
    // A single dragon counts in full; going on would divide by zero others.
    if (multipliers.size() == 1) return best;
    const BigInt sum = std::accumulate(multipliers.begin() + 1, multipliers.end(), BigInt());
    const BigIntFloat average = BigIntFloat(sum) / static_cast<int>(multipliers.size() - 1);
    // For multipliers 100, 60 and 40 the others average 50, which gives 80 + 10 = 90.
    return best * BigIntFloat(partOfBest) + average * BigIntFloat(partOfOthers);
}

// The save

void BountyMissionController::saveBountyMissionDataToLocal(ProfileData& profile) const {
    // Appends without clearing, so the profile's list should be empty beforehand. The records are
    // shared with the profile, not copied.
    for (const auto& [difficulty, record] : *records_) profile.BountyMission.push_back(record);
}

void BountyMissionController::loadBountyMissionDataFromLocal(const ProfileData& profile) {
    std::vector<Record> records;
    // Goes by the table and not by the save, so a new difficulty gets a mission and a saved one
    // that the table has dropped disappears.
    for (const auto& info : BountyMissionInfoManager::instance()->allValues())
        records.push_back(restored(*info, profile.BountyMission));
    Observable::replaceAll(records_, records);
}

// A mission that the table no longer has is rolled anew, and so are rewards that can't be read.
BountyMissionController::Record BountyMissionController::restored(const BountyMissionInfo& info,
                                                                  const std::vector<Record>& saved) {
    const auto found = std::find_if(saved.begin(), saved.end(),
                                    [&](const Record& record) { return record->difficulty == info.difficulty; });
    // Guards the lookup by index below: a list of 4 missions accepts 0 to 3.
    if (found == saved.end() || (*found)->index < 0 || (*found)->index >= static_cast<int>(info.list.size()))
        return rollNewBountyMission(info);
    try {
        // Called only to see whether it throws; the titles are not used.
        for (const auto& reward : (*found)->getRewards()) reward->localizedTitle();  // fails for a dragon that has left
        return *found;
    } catch (...) {
        // Keeps the saved mission and rolls only its rewards again.
        return offer(info.difficulty, (*found)->missionInfo());
    }
}

}  // namespace Kelmar::inline Hoardkeep
