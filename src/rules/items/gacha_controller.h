#pragma once

#include "futures/validation.h"
#include "host/tables/config_info.h"
#include "observable/map/keyed_set.h"
#include "observable/map/mutable_map.h"
#include "rules/items/inventory_item.h"
#include "rules/money/currency.h"

namespace Kelmar::inline Hoardkeep {

struct ProfileData;

// One of the things that a gacha can give. The shares of all its rows add up to 1.
struct GachaInfoRow {
    int rewardID = 0;
    std::string rewardType;  // "BankManager" or "ElevatorManager" where one is hired
    std::string reward;      // the manager's id; of a dragon its rarity, such as "rarity3"
    float percentage = 0;    // as a fraction
};
BOOST_DESCRIBE_STRUCT(GachaInfoRow, (), (rewardID, rewardType, reward, percentage))

struct GachaInfo {
    std::string gachaID;
    StringIntPair cost;        // a currency and the price of one draw
    int increasePerGacha = 1;  // by how much each hire makes the next one dearer
    InventoryItemType type = InventoryItemType::Dragon;
    std::vector<GachaInfoRow> rewards;

    int costAmount() const { return cost.value; }
    CurrencyType currencyType() const;
    BigInt costAfter(int hires) const;
};
BOOST_DESCRIBE_STRUCT(GachaInfo, (), (gachaID, cost, increasePerGacha, type, rewards))

class GachaInfoManager final : public ExcelConfigInfoManager<std::string, Ref<const GachaInfo>, GachaInfoManager> {
public:
    GachaInfoManager();
    bool recalculateExcel() const override { return false; }
};

// Draws dragons and hires managers, and counts how often.
class GachaController final : public Object {
public:
    static const Ref<GachaController>& instance() { return singleton<GachaController>(); }

    // A dragon. The price stays the same.
    Validation<Ref<const DragonInfo>> gachaTower(const std::string& gachaID, bool free);
    // A manager, whose id is returned. Each one makes the next dearer.
    Validation<std::string> hireManager(const std::string& gachaID);
    BigInt getGachaCost(const std::string& gachaID) const;  // of the next hire
    int getGachaCount(const std::string& gachaID) const;
    void increaseGachaCount(const std::string& gachaID, int amount);
    // The gacha that hires managers of this kind for this tier.
    static std::string getSoftGachaID(InventoryItemType type, Awaken awaken);
    // Draws a row. Fails when the shares don't reach 1.
    static const GachaInfoRow& startGacha(const GachaInfo& gacha);

    void saveGachaDataToLocal(ProfileData& profile) const;
    void loadGachaDataFromLocal(const ProfileData& profile);
    void initAfterLoad();

private:
    Validation<bool> buy(const GachaInfo& gacha, const BigInt& price, CharacterType type, const std::string& id);

    const Ref<MutableMap<std::string, int>> counts_ = make<MutableMap<std::string, int>>();
    const Ref<KeyedSet<std::string, Ref<const GachaInfo>>> gachaSet_ =
        make<KeyedSet<std::string, Ref<const GachaInfo>>>(&GachaInfo::gachaID);

public:
    const Ref<Map<std::string, int>> softGachaMap = counts_;                 // how often each was drawn
    const Ref<Map<std::string, Ref<const GachaInfo>>> gachaMap = gachaSet_;  // those that give dragons
};

}  // namespace Kelmar::inline Hoardkeep
