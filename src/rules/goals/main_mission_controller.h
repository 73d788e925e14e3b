#pragma once

#include "events/variable.h"
#include "futures/validation.h"
#include "host/tables/config_info.h"
#include "rules/items/reward.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// What a mission measures or counts.
enum class MainMissionType {
    LevelUpDragon,
    LevelUpBank,
    LevelUpElevator,
    UnlockFloor,
    UnlockWorld,
    Gacha,
    CollectCurrency,
    UseItem,
    ActivateSkill,
    Prestige,
    OpenChest,
    ClearExpedition,
    ClearBountyMission,
    Awaken,
    LevelUpTalent,
    SoulTransform
};
BOOST_DESCRIBE_ENUM(MainMissionType, LevelUpDragon, LevelUpBank, LevelUpElevator, UnlockFloor, UnlockWorld, Gacha,
                    CollectCurrency, UseItem, ActivateSkill, Prestige, OpenChest, ClearExpedition, ClearBountyMission,
                    Awaken, LevelUpTalent, SoulTransform)

struct MainMissionInfo {
    int missionId = 0;  // its place on the way, from 1 on
    MainMissionType type = MainMissionType::LevelUpDragon;
    LocalizationKey title, description;
    int value = 0;                        // the target
    std::vector<std::string> parameters;  // which world, gacha, currency, item or tier, where there is a choice
    std::string reward;

    std::string parameter() const { return parameters.empty() ? std::string() : parameters.front(); }
    Ref<const IReward> getReward() const { return RewardDispatcher::decodeReward(reward); }
};
BOOST_DESCRIBE_STRUCT(MainMissionInfo, (), (missionId, type, title, description, value, parameters, reward))

class MainMissionInfoManager final
    : public ExcelConfigInfoManager<int, Ref<const MainMissionInfo>, MainMissionInfoManager> {
public:
    MainMissionInfoManager();
    bool recalculateExcel() const override { return false; }
};

struct MainMissionRecord {
    MainMissionRecord() = default;
    explicit MainMissionRecord(int missionId) : missionId(missionId) {}
    Ref<const MainMissionInfo> info() const { return MainMissionInfoManager::instance()->get(missionId); }
    bool isValid() const { return MainMissionInfoManager::instance()->containsKey(missionId); }
    bool cleared() const { return progressValue >= info()->value; }

    int missionId = 1;
    BigInt progressValue;
};
BOOST_DESCRIBE_STRUCT(MainMissionRecord, (), (missionId, progressValue))

// Leads the player through the game, one mission after the other. The next one begins when the reward of the one before
// it is claimed, and what the player has reached by then counts.
class MainMissionController final : public Object {
public:
    static const Ref<MainMissionController>& instance() { return singleton<MainMissionController>(); }

    // Fails before the target is reached. False at the end of the way.
    Validation<bool> claimReward();

    void saveMainMissionDataToLocal(ProfileData& profile) const;
    void loadMainMissionDataFromLocal(const ProfileData& profile);
    void reset() { progressReg_ = {}; }

private:
    void begin(const MainMissionRecord& mission);
    Ref<Registration> registerMainMission(const MainMissionInfo& mission);
    void updateProgressIfHigher(const BigInt& progress);
    void incrementProgress(int amount);
    void updateMainMissionRecord(const BigInt& progress);

    const Ref<Variable<Ref<const MainMissionRecord>>> currentMission_ = make<Variable<Ref<const MainMissionRecord>>>();
    Ref<Registration> progressReg_;  // until the target is reached

public:
    const Ref<IVariable<Ref<const MainMissionRecord>>> currentMission = currentMission_;  // none at the end of the way
};

}  // namespace Kelmar::inline Hoardkeep
