#pragma once

#include "core/localized_exception.h"
#include "core/pair.h"
#include "rules/tower/world_info.h"

namespace Kelmar::inline Hoardkeep {

enum class Rarity { rarity1 = 1, rarity2, rarity3, rarity4, rarity5, rarity6 };
BOOST_DESCRIBE_ENUM(Rarity, rarity1, rarity2, rarity3, rarity4, rarity5, rarity6)

// Where a dragon comes from.
enum class DragonCategory { Unavailable, Gacha, Invasion };
BOOST_DESCRIBE_ENUM(DragonCategory, Unavailable, Gacha, Invasion)

enum class DragonSkillType {  // beside each: what `skillValue1` to `3` mean
    increaseDamage,           // the factor
    reduceUpgradeCost,        // the factor
    increaseAttackSpeed,      // the factor
    increaseEggDrop,          // the factor
    increaseEggCount,         // how many more eggs
    instantGainMoney,         // nothing
    reduceEggUpgradeCost,     // the factor
    reduceRespawnTime,        // the factor
    dealDamage,               // the chance of each blow, times the damage, to so many eggs
    multipleHit,              // the chance, how many hits
    instantKill               // the chance, how many eggs break
};
BOOST_DESCRIBE_ENUM(DragonSkillType, increaseDamage, reduceUpgradeCost, increaseAttackSpeed, increaseEggDrop,
                    increaseEggCount, instantGainMoney, reduceEggUpgradeCost, reduceRespawnTime, dealDamage,
                    multipleHit, instantKill)

// What a dragon can be trained in.
enum class DragonTalentType { DamageMultiplier, MoneyMultiplier, CostReduction, SkillExtension };
BOOST_DESCRIBE_ENUM(DragonTalentType, DamageMultiplier, MoneyMultiplier, CostReduction, SkillExtension)
constexpr bool savedByName(DragonTalentType) { return true; }

// Who somebody is that works in the tower: a dragon or a manager.
struct BaseCharacterInfo {
    std::string id;
    Awaken awaken = Awaken::Awaken0;
    int rarity = 1;  // a `Rarity`
    std::string iconName;
    std::string uiModelName;  // of the figure on screens
    LocalizationKey displayName;
    LocalizationKey skillDescription;
    int skillDuration = 0;  // seconds
    int skillCooldown = 0;
    std::string modelPath;      // of the figure in the tower
    std::string greetingSound;  // said when the portrait is touched
    LocalizationKey greetingDisplay;
};
BOOST_DESCRIBE_STRUCT(BaseCharacterInfo, (),
                      (id, awaken, rarity, iconName, uiModelName, displayName, skillDescription, skillDuration,
                       skillCooldown, modelPath, greetingSound, greetingDisplay))

// A dragon in one of its tiers.
struct DragonInfo : BaseCharacterInfo {
    // The souls that it turns into. A dragon of the second tier was made of five.
    int soulCount() const { return awaken == Awaken::Awaken0 ? 1 : 5; }

    int dragonIndex = 0;  // the same in every tier
    DragonCategory category = DragonCategory::Unavailable;
    int attackDamage = 0;        // of one hit
    float attackSpeed = 1;       // attacks a second
    float attackAnimLength = 0;  // seconds
    DragonSkillType skillType = DragonSkillType::increaseDamage;
    float skillValue1 = 0, skillValue2 = 0, skillValue3 = 0;
    std::string projectilePath;
};
BOOST_DESCRIBE_STRUCT(DragonInfo, (BaseCharacterInfo),
                      (dragonIndex, category, attackDamage, attackSpeed, attackAnimLength, skillType, skillValue1,
                       skillValue2, skillValue3, projectilePath))

class DragonInfoManager final : public ExcelConfigInfoManager<std::string, Ref<const DragonInfo>, DragonInfoManager> {
public:
    using Rows = std::vector<Ref<const DragonInfo>>;

    DragonInfoManager();

    using InfoManager::get;
    // Fails for a dragon that doesn't exist.
    Ref<const DragonInfo> get(int dragonIndex, Awaken awaken) const;
    bool tryGetValue(int dragonIndex, Awaken awaken, Ref<const DragonInfo>& info) const;
    // Dragons of the first tier.
    const Rows& categorized(DragonCategory category) const;
    const Rows& gachaRarity(Rarity rarity) const;  // those that can be drawn

private:
    void onLoadComplete() override;

    OrderedMap<Pair<int, Awaken>, Ref<const DragonInfo>> pairDictionary_;
    OrderedMap<DragonCategory, Rows> categorized_;
    OrderedMap<Rarity, Rows> gachaRarityLookup_;
};

// What a dragon of a rarity is sold for.
struct TowerPriceInfo {
    int rarity = 0;
    int hardcurrency = 0;
};
BOOST_DESCRIBE_STRUCT(TowerPriceInfo, (), (rarity, hardcurrency))

class TowerPriceInfoManager final
    : public ExcelConfigInfoManager<int, Ref<const TowerPriceInfo>, TowerPriceInfoManager> {
public:
    TowerPriceInfoManager();
};

// One tier of a talent. All tiers of a talent add up.
struct DragonTalentInfo {
    DragonTalentType type = DragonTalentType::DamageMultiplier;
    int tier = 0;
    LocalizationKey description;
    float increment = 0;  // for each level
    LocalizationKey displayName;
    std::vector<std::vector<std::string>> costs;  // of each level

    Pair<DragonTalentType, int> key() const { return {type, tier}; }
    int maxLevel() const { return static_cast<int>(costs.size()); }
    std::string getKey() const;  // as its picture is named
};
BOOST_DESCRIBE_STRUCT(DragonTalentInfo, (), (type, tier, description, increment, displayName, costs))

class DragonTalentInfoManager final
    : public ExcelConfigInfoManager<Pair<DragonTalentType, int>, Ref<const DragonTalentInfo>, DragonTalentInfoManager> {
public:
    DragonTalentInfoManager();
    bool recalculateExcel() const override { return false; }

    using InfoManager::get;
    Ref<const DragonTalentInfo> get(DragonTalentType type, int tier) const { return InfoManager::get({type, tier}); }
    int getLastTier(DragonTalentType type) const;
};

}  // namespace Kelmar::inline Hoardkeep
