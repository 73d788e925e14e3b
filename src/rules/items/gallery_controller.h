#pragma once

#include "events/variable.h"
#include "observable/map/keyed_set.h"
#include "observable/map/mutable_map.h"
#include "observable/map/observable_set.h"
#include "rules/items/inventory_item.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// How far the player has trained one talent of a dragon. Both tiers of the dragon share it.
struct DragonTalentRecord {
    using Key = Triplet<DragonTalentType, int, int>;

    Key tripletKey() const { return {type, tier, dragonIndex}; }
    Ref<const DragonTalentInfo> info() const;
    const std::vector<std::string>& levelUpCost() const;  // only below the highest level
    int maxLevel() const { return info()->maxLevel(); }
    float increment() const { return info()->increment; }

    DragonTalentType type = DragonTalentType::DamageMultiplier;
    int tier = 0;
    int level = 0;
    int dragonIndex = 0;
};
BOOST_DESCRIBE_STRUCT(DragonTalentRecord, (), (type, tier, level, dragonIndex))

// What the player has achieved with dragons: those ever owned, their talents, and the tiers that are open. It watches
// the inventory from the start, so it has to exist before a save is loaded.
class GalleryController final : public Object {
public:
    static constexpr int UNLOCK_AWAKEN_REQUIRE_LV = 500;
    using TalentMap = Ref<Map<DragonTalentRecord::Key, Ref<const DragonTalentRecord>>>;
    using TalentBuffs = Ref<Map<DragonTalentType, double>>;

    GalleryController();
    static const Ref<GalleryController>& instance() { return singleton<GalleryController>(); }

    TalentMap getTalentMap(int dragonIndex);
    float getTalentBuff(DragonTalentType type, int dragonIndex);  // a factor, 1 without a talent
    float levelCostFactor(int dragonIndex) { return 2 - getTalentBuff(DragonTalentType::CostReduction, dragonIndex); }
    int getTalentLevel(DragonTalentType type, int tier, int dragonIndex) const;
    int getTotalTalentLevel() const;
    // Does nothing when the player can't pay, or at the highest level.
    void levelUpTalent(DragonTalentType type, int tier, int dragonIndex);

    void saveGalleryDataToLocal(ProfileData& profile) const;
    void loadGalleryDataFromLocal(const ProfileData& profile);
    void resetGalleryData();

private:
    void collect(const DragonItem& dragon);
    void unlockAwaken();

    const Ref<ObservableSet<std::string>> collection_ = make<ObservableSet<std::string>>();
    const Ref<KeyedSet<DragonTalentRecord::Key, Ref<const DragonTalentRecord>>> talentRecords_ =
        make<KeyedSet<DragonTalentRecord::Key, Ref<const DragonTalentRecord>>>(&DragonTalentRecord::tripletKey);
    const Ref<MutableMap<int, TalentBuffs>> talentValues_ = make<MutableMap<int, TalentBuffs>>();
    const Ref<Variable<Awaken>> unlockedAwaken_ = make<Variable<Awaken>>(Awaken::Awaken0);

public:
    const Ref<Set<std::string>> collectionSet = collection_;  // ids of all dragons ever owned
    const TalentMap talentRecordMap = talentRecords_;
    const Ref<Map<int, TalentBuffs>> talentValueDict = talentValues_;  // sums of increments, by dragon index
    const Ref<IVariable<Awaken>> unlockedAwakenVar = unlockedAwaken_;  // the highest open tier

private:
    OrderedMap<int, TalentMap> talentRecordGroup_;
    Ref<Registration> collectionReg_, notifierReg_, unlockAwakenReg_;
};

}  // namespace Kelmar::inline Hoardkeep
