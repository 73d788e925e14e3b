#pragma once

#include "observable/map/group.h"
#include "observable/map/keyed_set.h"
#include "observable/map/mutable_map.h"
#include "rules/items/dragon_info.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// Who wears an accessory. Only the one that is worn has an effect.
enum class AccessoriesType { Bank, Elevator, Transporter, MoneyBox };
BOOST_DESCRIBE_ENUM(AccessoriesType, Bank, Elevator, Transporter, MoneyBox)
constexpr bool savedByName(AccessoriesType) { return true; }

struct AccessoriesInfo {
    std::string itemId;
    LocalizationKey name;
    int tier = 1;  // a `Rarity`
    AccessoriesType type = AccessoriesType::Bank;
    std::string iconPath;
    std::string spineDecorationPath;  // as it is worn
};
BOOST_DESCRIBE_STRUCT(AccessoriesInfo, (), (itemId, name, tier, type, iconPath, spineDecorationPath))

class AccessoriesInfoManager final
    : public ExcelConfigInfoManager<std::string, Ref<const AccessoriesInfo>, AccessoriesInfoManager> {
public:
    AccessoriesInfoManager();
};

struct AccessoriesInfoRow {
    int level = 0;
    float multiplier = 1;
    int numberToLevelUp = 0;  // copies for the next level
};
BOOST_DESCRIBE_STRUCT(AccessoriesInfoRow, (), (level, multiplier, numberToLevelUp))

// The levels of all accessories of one tier.
struct AccessoriesLevelInfo {
    int tier = 0;
    std::vector<AccessoriesInfoRow> list;  // from level 1 on
};
BOOST_DESCRIBE_STRUCT(AccessoriesLevelInfo, (), (tier, list))

class AccessoriesLevelInfoManager final
    : public ExcelConfigInfoManager<int, Ref<const AccessoriesLevelInfo>, AccessoriesLevelInfoManager> {
public:
    AccessoriesLevelInfoManager();
    bool recalculateExcel() const override { return false; }
};

// An accessory as the player has it. There is one for each row of the table, owned or not.
struct AccessoriesItem {
    AccessoriesItem() = default;
    explicit AccessoriesItem(const AccessoriesInfo& info) : id(info.itemId), tier(info.tier), type(info.type) {}

    Ref<const AccessoriesInfo> info() const { return AccessoriesInfoManager::instance()->get(id); }
    bool isMaxed() const;
    AccessoriesInfoRow levelInfo() const;
    int levelUpAmount() const { return levelInfo().numberToLevelUp; }
    float multiplier() const { return levelInfo().multiplier; }
    bool isLocked() const { return level < 2 && currentAmount < 1; }  // the player never had a copy
    bool isActive() const;
    // Copies that are too many for the highest level are lost.
    void add(int copies);

    int level = 1;
    int currentAmount = 0;  // copies towards the next level
    std::string id;
    int tier = 1;
    AccessoriesType type = AccessoriesType::Bank;
};
BOOST_DESCRIBE_STRUCT(AccessoriesItem, (), (level, currentAmount, id, tier, type))

// All accessories, and which ones are worn: always one of each type.
class AccessoriesController final : public Object {
public:
    AccessoriesController();
    static const Ref<AccessoriesController>& instance() { return singleton<AccessoriesController>(); }

    static const OrderedMap<AccessoriesType, std::string>& defaults();  // what a new player wears
    Ref<const AccessoriesItem> getActiveAccessories(AccessoriesType type) const;
    void setActiveAccessories(AccessoriesType type, const std::string& id);
    void addAccessoriesCount(const std::string& id, int count);

    void saveAccessoriesDataToLocal(ProfileData& profile) const;
    void loadAccessoriesDataFromLocal(const ProfileData& profile);

private:
    const Ref<KeyedSet<std::string, Ref<const AccessoriesItem>>> items_ =
        make<KeyedSet<std::string, Ref<const AccessoriesItem>>>(&AccessoriesItem::id);
    const Ref<MutableMap<AccessoriesType, std::string>> active_ = make<MutableMap<AccessoriesType, std::string>>();
    Ref<Registration> levelReg_;

public:
    const Ref<Map<std::string, Ref<const AccessoriesItem>>> accessoriesMap = items_;
    const Ref<Map<AccessoriesType, std::string>> activeAccessoriesMap = active_;  // the ids of those that are worn
    // Owned ones first, then the strongest.
    const Ref<Group<AccessoriesType, Ref<const AccessoriesItem>>> accessoriesGroup;
};

}  // namespace Kelmar::inline Hoardkeep
