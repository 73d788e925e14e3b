#pragma once

#include "observable/map/mutable_map.h"
#include "rules/tower/world_info.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// A prestige level of a tier. Its factors hold while it is the current one.
struct AwakenPrestigeInfo {
    int level = 0;
    CurrencyType currency = CurrencyType::Soft0;
    BigInt cost;  // of reaching it from the level before
    int rewardMultiplier = 1;
    int damageMultiplier = 1;
};
BOOST_DESCRIBE_STRUCT(AwakenPrestigeInfo, (), (level, currency, cost, rewardMultiplier, damageMultiplier))

struct PrestigeInfo {
    Awaken awaken = Awaken::Awaken0;
    std::vector<AwakenPrestigeInfo> info;  // from level 0 on

    int maxLevel() const { return static_cast<int>(info.size()) - 1; }
};
BOOST_DESCRIBE_STRUCT(PrestigeInfo, (), (awaken, info))

class PrestigeInfoManager final : public ExcelConfigInfoManager<Awaken, Ref<const PrestigeInfo>, PrestigeInfoManager> {
public:
    PrestigeInfoManager();
    bool recalculateExcel() const override { return false; }

    using InfoManager::get;
    // All three fail for a level that doesn't exist.
    const AwakenPrestigeInfo& get(Awaken awaken, int level) const;
    const AwakenPrestigeInfo& getCurrent(Awaken awaken) const;
    const AwakenPrestigeInfo& getNext(Awaken awaken) const;
};

// How often the player has begun each tier of dragons anew, for higher damage and rewards from then on.
class PrestigeController final : public Object {
public:
    PrestigeController();
    static const Ref<PrestigeController>& instance() { return singleton<PrestigeController>(); }

    int getPrestigeLevel(Awaken awaken) const { return levels_->getOrElse(awaken, 0); }
    int getTotalPrestigeLv() const;
    bool isPrestigeMax(Awaken awaken) const;
    void prestige(Awaken awaken);      // the price has been paid already
    void prestigeLvUp(Awaken awaken);  // and nothing else

    void savePrestigeDataToLocal(ProfileData& profile) const;
    void loadPrestigeDataFromLocal(const ProfileData& profile);

private:
    const Ref<MutableMap<Awaken, int>> levels_ = make<MutableMap<Awaken, int>>();

public:
    const Ref<Map<Awaken, int>> prestigeLevelMap = levels_;
};

}  // namespace Kelmar::inline Hoardkeep
