#pragma once

#include "futures/validation.h"
#include "host/tables/config_info.h"
#include "observable/map/keyed_set.h"
#include "rules/items/reward.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// What is counted for the missions of a day.
enum class DailyMissionType {
    LevelUpDragon,
    LevelUpBank,
    LevelUpElevator,
    CollectIdleCash,
    ApplyBoost,
    ClearBountyMission
};
BOOST_DESCRIBE_ENUM(DailyMissionType, LevelUpDragon, LevelUpBank, LevelUpElevator, CollectIdleCash, ApplyBoost,
                    ClearBountyMission)

struct DailyMissionInfo {
    DailyMissionType type = DailyMissionType::LevelUpDragon;
    LocalizationKey title, description;  // the description has a gap for the target
    int value = 0;                       // the target
    std::string reward;

    Ref<const IReward> getReward() const { return RewardDispatcher::decodeReward(reward); }
};
BOOST_DESCRIBE_STRUCT(DailyMissionInfo, (), (type, title, description, value, reward))

class DailyMissionInfoManager final
    : public ExcelConfigInfoManager<DailyMissionType, Ref<const DailyMissionInfo>, DailyMissionInfoManager> {
public:
    DailyMissionInfoManager();
    bool recalculateExcel() const override { return false; }
};

// How far the player has come with one of them today.
struct DailyMissionRecord {
    explicit DailyMissionRecord(DailyMissionType type = {}) : _type(static_cast<int>(type)) {}
    DailyMissionType type() const { return static_cast<DailyMissionType>(_type); }
    Ref<const DailyMissionInfo> info() const { return DailyMissionInfoManager::instance()->get(type()); }
    bool cleared() const { return progressValue >= info()->value; }
    bool canClaim() const { return cleared() && !claimed; }

    int progressValue = 0;
    bool claimed = false;
    int _type;  // named as it is saved
};
BOOST_DESCRIBE_STRUCT(DailyMissionRecord, (), (progressValue, claimed, _type))

// The missions of today, one for each row of their table. At midnight all of them begin anew. A red dot tells of a
// reward that waits, but only by the server's clock.
class DailyMissionController final : public Object {
public:
    DailyMissionController();
    static const Ref<DailyMissionController>& instance() { return singleton<DailyMissionController>(); }

    // Fails before the target is reached. That it hasn't been claimed yet is the caller's to know.
    Validation<Ref<const IReward>> claimReward(DailyMissionType type);

    void saveDailyMissionDataToLocal(ProfileData& profile) const;
    void loadDailyMissionDataFromLocal(const ProfileData& profile);
    void initAfterLoad();

private:
    using Record = Ref<const DailyMissionRecord>;

    void begin(const std::vector<Record>& saved);
    void lookAtRewards();
    Ref<Registration> registerDailyMission(DailyMissionType type);
    void incrementProgress(DailyMissionType type, int amount);

    const Ref<KeyedSet<DailyMissionType, Record>> missions_ =
        make<KeyedSet<DailyMissionType, Record>>(&DailyMissionRecord::type);
    DateTime lastLook_;  // at the day
    const Ref<SingleSeq<bool>> rewardWaits_;
    RegistrationMap<DailyMissionType> progressRegs_;  // of those that are still open
    Ref<Registration> rewardReg_, dayReg_;

public:
    const Ref<Map<DailyMissionType, Record>> dailyMissionMap = missions_;
};

}  // namespace Kelmar::inline Hoardkeep
