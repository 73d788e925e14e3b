#pragma once

#include "futures/validation.h"
#include "host/tables/config_info.h"
#include "observable/map/keyed_set.h"
#include "rules/items/reward.h"
#include "rules/money/big_int_float.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// What is measured.
enum class AchievementType {
    BankLevel,
    ElevatorLevel,
    DragonLevel,
    UniqueDragons,
    CurrentSoftCurrency,
    UnlockedWorld,
    LoginDay,
    UniqueWeapons,
    WorldProgress
};
BOOST_DESCRIBE_ENUM(AchievementType, BankLevel, ElevatorLevel, DragonLevel, UniqueDragons, CurrentSoftCurrency,
                    UnlockedWorld, LoginDay, UniqueWeapons, WorldProgress)

struct AchievementLevelInfo {
    BigInt value;             // the target
    LocalizationKey display;  // the title
    std::string reward;

    Ref<const IReward> getReward() const { return RewardDispatcher::decodeReward(reward); }
};
BOOST_DESCRIBE_STRUCT(AchievementLevelInfo, (), (value, display, reward))

struct AchievementInfo {
    int order = 0;  // the greatest comes first
    AchievementType type = AchievementType::BankLevel;
    std::string id;               // the currency or the world, where there is one of each
    LocalizationKey description;  // with a gap for the target
    std::vector<AchievementLevelInfo> progress;

    static std::string getKey(AchievementType type, const std::string& id);
    std::string key() const { return getKey(type, id); }
};
BOOST_DESCRIBE_STRUCT(AchievementInfo, (), (order, type, id, description, progress))

class AchievementInfoManager final
    : public ExcelConfigInfoManager<std::string, Ref<const AchievementInfo>, AchievementInfoManager> {
public:
    AchievementInfoManager();
    bool recalculateExcel() const override { return false; }
};

// How far the player has come with an achievement, level by level.
struct AchievementRecord {
    explicit AchievementRecord(AchievementType type = {}, std::string id = {}) : type(type), id(std::move(id)) {}
    std::string key() const { return AchievementInfo::getKey(type, id); }
    Ref<const AchievementInfo> info() const { return AchievementInfoManager::instance()->get(key()); }
    // The next one to claim. There is none once it is cleared.
    const AchievementLevelInfo& levelInfo() const { return info()->progress.at(lastClaimedIndex + 1); }
    bool cleared() const { return lastClaimedIndex + 1 >= static_cast<int>(info()->progress.size()); }
    bool canClaim() const { return !cleared() && progressValue >= levelInfo().value; }

    AchievementType type;
    std::string id;
    int lastClaimedIndex = -1;
    BigInt progressValue;  // the best so far
};
BOOST_DESCRIBE_STRUCT(AchievementRecord, (), (type, id, lastClaimedIndex, progressValue))

// Goals for a long time, one for each row of their table. The best value counts, whatever becomes of it. A red dot
// tells of a reward that waits.
class AchievementController final : public Object {
public:
    AchievementController();
    static const Ref<AchievementController>& instance() { return singleton<AchievementController>(); }

    // The next level. Fails before its target is reached.
    Validation<Ref<const IReward>> claimReward(const std::string& key);

    void saveAchievementDataToLocal(ProfileData& profile) const;
    void loadAchievementDataFromLocal(const ProfileData& profile);
    void lookAtRewards();  // once the saved badges are there

private:
    using Record = Ref<const AchievementRecord>;

    Ref<Registration> registerAchievement(const AchievementRecord& achievement);
    void updateProgressIfHigher(const std::string& key);

    const Ref<KeyedSet<std::string, Record>> achievements_ =
        make<KeyedSet<std::string, Record>>(&AchievementRecord::key);

public:
    const Ref<Map<std::string, Record>> achievementMap = achievements_;
    const Ref<Seq<Record>> unclearedAchievementSeq;

private:
    const Ref<Seq<Record>> waitingRewards_;
    RegistrationGroup progressRegs_, rewardRegs_;
};

}  // namespace Kelmar::inline Hoardkeep
