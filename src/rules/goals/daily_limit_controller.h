#pragma once

#include "futures/future.h"
#include "host/tables/config_info.h"
#include "observable/map/mutable_map.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

struct ProfileData;

// What the player may do a few times a day. Those that end in "Ads" cost an advertisement each.
enum class DailyLimitType {
    AdBoost_watchAd,
    BountyMission_tickets,
    BountyMission_ticketsAds,
    BountyMission_resetList,
    BountyMission_resetListAds,
    Expedition_resetList,
    Expedition_resetListAds,
    DailyGacha
};
BOOST_DESCRIBE_ENUM(DailyLimitType, AdBoost_watchAd, BountyMission_tickets, BountyMission_ticketsAds,
                    BountyMission_resetList, BountyMission_resetListAds, Expedition_resetList, Expedition_resetListAds,
                    DailyGacha)

struct DailyLimitInfo {
    DailyLimitType type = DailyLimitType::AdBoost_watchAd;
    int dailyLimit = 0;
};
BOOST_DESCRIBE_STRUCT(DailyLimitInfo, (), (type, dailyLimit))

class DailyLimitInfoManager final
    : public ExcelConfigInfoManager<DailyLimitType, Ref<const DailyLimitInfo>, DailyLimitInfoManager> {
public:
    DailyLimitInfoManager();
    bool recalculateExcel() const override { return false; }
    int getBuffedDailyLimit(DailyLimitType type) const;  // with what the player has bought
};

// Counts what is left of each today. At midnight everything starts anew.
class DailyLimitController final : public Object {
public:
    static const Ref<DailyLimitController>& instance() { return singleton<DailyLimitController>(); }

    Validation<bool> useDailyLimit(DailyLimitType type);     // fails when none is left
    bool addDailyLimit(DailyLimitType type, int increment);  // all or nothing, up to the limit
    bool isDailyLimitMaxed(DailyLimitType type) const;
    // Only an advertisement that was watched to its end uses one up, and then it gives what the type stands for.
    Ref<Future<bool>> watchAdAndUseDailyLimit(DailyLimitType type);

    void saveDailyLimitDataToLocal(ProfileData& profile) const;
    void loadDailyLimitDataFromLocal(const ProfileData& profile);

private:
    void resetAllDailyLimit();

    const Ref<MutableMap<DailyLimitType, int>> left_ = make<MutableMap<DailyLimitType, int>>();
    DateTime lastLook_;  // whether a new day has begun
    Ref<Registration> dayReg_;

public:
    const Ref<Map<DailyLimitType, int>> dailyLimitMap = left_;
};

}  // namespace Kelmar::inline Hoardkeep
