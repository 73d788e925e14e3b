#pragma once

#include "futures/validation.h"
#include "host/tables/config_info.h"
#include "observable/map/keyed_set.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct DailyRewardReward;
struct IReward;
struct ProfileData;

// The two calendars of presents that wait for the player day by day.
enum class DailyRewardType { Standard, Premium };
BOOST_DESCRIBE_ENUM(DailyRewardType, Standard, Premium)

struct DailyRewardItemInfo {
    int day = 0;  // from 1 on
    std::string reward;

    Ref<const IReward> getReward() const;
};
BOOST_DESCRIBE_STRUCT(DailyRewardItemInfo, (), (day, reward))

struct DailyRewardInfo {
    DailyRewardType type = DailyRewardType::Standard;
    std::string productId;  // sells days of it; a calendar without one is free
    std::vector<DailyRewardItemInfo> list;

    bool free() const { return productId.empty(); }
};
BOOST_DESCRIBE_STRUCT(DailyRewardInfo, (), (type, productId, list))

class DailyRewardInfoManager final
    : public ExcelConfigInfoManager<DailyRewardType, Ref<const DailyRewardInfo>, DailyRewardInfoManager> {
public:
    DailyRewardInfoManager();
};

// A calendar that the player has.
struct DailyRewardRecord {
    explicit DailyRewardRecord(DailyRewardType type = {}, int quota = 0) : type(type), availableQuota(quota) {}
    Ref<const DailyRewardInfo> info() const { return DailyRewardInfoManager::instance()->get(type); }
    const DailyRewardItemInfo& currentRewardInfo() const;
    bool canClaim() const;  // once a day
    bool expired() const;

    DailyRewardType type;
    DateTime lastTimeStamp = DateTime::minimum();  // of the last present
    int lastRewardIndex = 0;                       // of the next one, which is how many were collected this month
    int availableQuota;                            // days that are left
};
BOOST_DESCRIBE_STRUCT(DailyRewardRecord, (), (type, lastTimeStamp, lastRewardIndex, availableQuota))

// Hands out one present a day from each calendar that the player has. Everybody has the free one, for good; the days of
// the other are bought, and it goes with the last of them.
class DailyRewardController final : public Object {
public:
    DailyRewardController();
    static const Ref<DailyRewardController>& instance() { return singleton<DailyRewardController>(); }

    Validation<bool> addDailyRewardQuota(const DailyRewardReward& reward);
    // Gives the day that was collected.
    Validation<DailyRewardItemInfo> claimDailyReward(DailyRewardType type);
    // How many presents were collected this month; none of a calendar that the player doesn't have.
    std::optional<int> lastRewardIndex(DailyRewardType type) const;

    void saveDailyRewardDataToLocal(ProfileData& profile) const;
    void loadDailyRewardDataFromLocal(const ProfileData& profile);

private:
    using Record = Ref<const DailyRewardRecord>;

    void refreshDailyReward();

    const Ref<KeyedSet<DailyRewardType, Record>> records_ =
        make<KeyedSet<DailyRewardType, Record>>(&DailyRewardRecord::type);
    Ref<Registration> dayReg_;

public:
    const Ref<Map<DailyRewardType, Record>> dailyRewardRecordMap = records_;
    const Ref<SingleSeq<bool>> dailyRewardNotifierCheckSeq;  // whether a present waits
};

}  // namespace Kelmar::inline Hoardkeep
