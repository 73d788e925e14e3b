/*
 * Keeps one record for each calendar type the player has and pays out its presents. A claim checks
 * the stored record, works on a copy, dispatches the reward, then advances the copy and stores it
 * or removes the record. Time passing changes no record by itself, so the day registration made on
 * load stores them again, which lets observers look at canClaim() anew. Until a profile is loaded
 * there is no such daily refresh.
 */
#include "rules/goals/daily_reward_controller.h"

#include "core/extensions/enum_extension.h"
#include "core/localized_exception.h"
#include "observable/map/reconcile.h"
#include "observable/seq/operators.h"
#include "online/synchronized_time.h"
#include "rules/items/reward.h"
#include "rules/save/profile_data.h"
#include "rules/save/saved_records.h"

namespace Kelmar::inline Hoardkeep {

Ref<const IReward> DailyRewardItemInfo::getReward() const { return RewardDispatcher::decodeReward(reward); }

DailyRewardInfoManager::DailyRewardInfoManager() : ExcelConfigInfoManager(&DailyRewardInfo::type) {}

const DailyRewardItemInfo& DailyRewardRecord::currentRewardInfo() const {
    // The modulo keeps an index from a longer list usable: index 29 in a list of 28 days gives
    // entry 1. The list must not be empty, since its size is the divisor.
    const auto& days = info()->list;
    return days.at(static_cast<std::size_t>(lastRewardIndex) % days.size());  // it may have lost some
}
bool DailyRewardRecord::canClaim() const {
    // A new record carries the minimum time stamp, so its first present can be collected at once.
    return availableQuota > 0 && lastTimeStamp < SynchronizedTime::startOfDay();
}
bool DailyRewardRecord::expired() const {
    return availableQuota <= 0 && lastTimeStamp < SynchronizedTime::startOfDay();
}

DailyRewardController::DailyRewardController()
    : dailyRewardNotifierCheckSeq(
          Observable::any(records_->values(), [](const Record& record) { return record->canClaim(); })) {}

Validation<bool> DailyRewardController::addDailyRewardQuota(const DailyRewardReward& reward) {
    // An existing record keeps its index and time stamp: 5 days left and 30 more make 35, and the
    // calendar goes on where it was.
    if (records_->containsKey(reward.dailyRewardType))
        records_->update(reward.dailyRewardType,
                         [&](DailyRewardRecord& record) { record.availableQuota += reward.quota; });
    else
        records_->add(std::make_shared<const DailyRewardRecord>(reward.dailyRewardType, reward.quota));
    return true;
}

Validation<DailyRewardItemInfo> DailyRewardController::claimDailyReward(DailyRewardType type) {
    const Record* found = records_->tryGetValue(type);
    if (!found || !(*found)->canClaim()) return LocalizedException("Exception_ClaimReward_ProductNotReady");
    const auto record = std::make_shared<DailyRewardRecord>(**found);
    const auto info = record->info();
    const DailyRewardItemInfo collected = record->currentRewardInfo();
    // The reward goes out before the copy is changed, so on failure the claim ends without using
    // up the day or the quota.
    const auto given = RewardDispatcher::dispatch(collected.getReward());
    if (given.hasException()) return given.exception();

    record->lastTimeStamp = SynchronizedTime::now();
    // In a list of 30, index 29 becomes 30 % 30 = 0, so the calendar starts over and
    // lastRewardIndex() gives 0.
    record->lastRewardIndex = (record->lastRewardIndex + 1) % static_cast<int>(info->list.size());
    // canClaim() has ensured a quota above zero, and a free calendar keeps it, so it is never
    // removed below.
    if (!info->free()) --record->availableQuota;
    if (record->availableQuota > 0)
        records_->update(record);
    else
        records_->remove(type);
    return collected;
}

std::optional<int> DailyRewardController::lastRewardIndex(DailyRewardType type) const {
    const Record* record = records_->tryGetValue(type);
    return record ? std::optional((*record)->lastRewardIndex) : std::nullopt;
}

// Each record is stored again, since a new day changes what can be collected.
void DailyRewardController::refreshDailyReward() {
    // Going through the enum instead of records_ lets the loop remove and replace entries as it
    // goes.
    for (const DailyRewardType type : EnumExtension::getValuesAs<DailyRewardType>()) {
        if (!records_->containsKey(type)) continue;
        const auto record = std::make_shared<DailyRewardRecord>(*records_->at(type));
        // The device's clock may have been ahead when the last present was collected.
        record->lastTimeStamp = std::min(record->lastTimeStamp, SynchronizedTime::now());
        if (record->expired())
            records_->remove(type);
        else
            records_->update(record);
    }
}

void DailyRewardController::saveDailyRewardDataToLocal(ProfileData& profile) const {
    for (const auto& [type, record] : *records_)
        if (!record->expired()) profile.DailyReward.push_back(record);
}

void DailyRewardController::loadDailyRewardDataFromLocal(const ProfileData& profile) {
    std::vector<Record> records = stillKnown(profile.DailyReward, *DailyRewardInfoManager::instance());
    // A profile without a Standard record, such as an empty one, gets one here, ready to be
    // claimed.
    if (std::none_of(records.begin(), records.end(),
                     [](const Record& record) { return record->type == DailyRewardType::Standard; }))
        records.push_back(std::make_shared<const DailyRewardRecord>(DailyRewardType::Standard, 30));
    Observable::replaceAll(records_, records);
    dayReg_ = SynchronizedTime::registerOnDay([this] { refreshDailyReward(); });
}

}  // namespace Kelmar::inline Hoardkeep
