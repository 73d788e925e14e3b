/*
 * Sells random draws: a row is drawn from a gacha's rewards, then buy pays for it, puts the
 * character into the inventory and raises the gacha's count. Dragons have a flat price, while a
 * manager's price is worked out from that count. The counts are saved with the profile, but the
 * set of dragon gachas is rebuilt from the table by initAfterLoad.
 */
#include "rules/items/gacha_controller.h"

#include "core/extensions/enum_extension.h"
#include "core/extensions/list_extension.h"
#include "futures/concurrent_extension.h"
#include "observable/map/reconcile.h"
#include "rules/items/inventory_controller.h"
#include "rules/items/random_draw.h"
#include "rules/money/cost_handler.h"
#include "rules/save/profile_data.h"

namespace Kelmar::inline Hoardkeep {
namespace {

Ref<const GachaInfo> gachaOf(const std::string& gachaID) { return GachaInfoManager::instance()->get(gachaID); }

}  // namespace

CurrencyType GachaInfo::currencyType() const { return EnumExtension::parseAsEnum<CurrencyType>(cost.key, true); }
// The price is multiplied by increasePerGacha once per earlier hire: 100 with a factor of 2 costs
// 100, 200, then 400. A negative count is taken as 0.
BigInt GachaInfo::costAfter(int hires) const {
    // Nobody hires thousands: only a damaged save says so, and the number would never be ready.
    return cost.value *
           boost::multiprecision::pow(BigInt(increasePerGacha), static_cast<unsigned>(std::clamp(hires, 0, 1000)));
}

GachaInfoManager::GachaInfoManager() : ExcelConfigInfoManager(&GachaInfo::gachaID) {}

Validation<Ref<const DragonInfo>> GachaController::gachaTower(const std::string& gachaID, bool free) {
    return [&]() -> Validation<Ref<const DragonInfo>> {
        const auto gacha = gachaOf(gachaID);
        // The row names only a rarity, so a second draw picks the dragon from those of that
        // rarity. Both happen before payment, and the dragon is handed over only if buy succeeds.
        const auto rarity = EnumExtension::parseAsEnum<Rarity>(startGacha(*gacha).reward, true);
        const Ref<const DragonInfo> dragon = ListExtension::random(DragonInfoManager::instance()->gachaRarity(rarity));
        // A free draw also goes through buy, at price 0, so it is counted like a paid one.
        const auto drawn = buy(*gacha, free ? 0 : gacha->costAmount(), CharacterType::Dragon, dragon->id);
        return ConcurrentExtension::map(drawn, [&](bool) { return dragon; });
    };
}

Validation<std::string> GachaController::hireManager(const std::string& gachaID) {
    return [&]() -> Validation<std::string> {
        const auto gacha = gachaOf(gachaID);
        // This refers into the gacha's own rewards, so `gacha` has to be held for as long as `row`
        // is used.
        const GachaInfoRow& row = startGacha(*gacha);
        const auto type = EnumExtension::parseAsEnum<CharacterType>(row.rewardType, true);
        // The price is read before buy raises the count, so this hire doesn't pay for its own
        // increase.
        const auto hired = buy(*gacha, getGachaCost(gachaID), type, row.reward);
        return ConcurrentExtension::map(hired, [&](bool) { return row.reward; });
    };
}

Validation<bool> GachaController::buy(const GachaInfo& gacha, const BigInt& price, CharacterType type,
                                      const std::string& id) {
    return CostHandler::purchase({gacha.currencyType(), price}, [&]() -> Validation<bool> {
        // Counting comes last: a character that the inventory refuses must not make the next one
        // dearer.
        const auto added = InventoryController::instance()->addCharacterItem(id, type);
        if (added.hasException()) return added.exception();
        increaseGachaCount(gacha.gachaID, 1);
        return true;
    });
}

BigInt GachaController::getGachaCost(const std::string& gachaID) const {
    return gachaOf(gachaID)->costAfter(getGachaCount(gachaID));
}

int GachaController::getGachaCount(const std::string& gachaID) const { return counts_->getOrElse(gachaID, 0); }

void GachaController::increaseGachaCount(const std::string& gachaID, int amount) {
    counts_->upsert(gachaID, getGachaCount(gachaID) + amount);
}

// Manager gachas in the table have to be named by this pattern to be found. Dragons have no such
// gacha, so their type throws.
std::string GachaController::getSoftGachaID(InventoryItemType type, Awaken awaken) {
    if (type == InventoryItemType::BankManager) return "bank" + toText(awaken);
    if (type == InventoryItemType::ElevatorManager) return "elevator" + toText(awaken);
    throw NotSupportedError("Nobody hires a " + toText(type));
}

const GachaInfoRow& GachaController::startGacha(const GachaInfo& gacha) {
    return RandomPoolDrawer::drawRandom(gacha.rewards, &GachaInfoRow::percentage);
}

void GachaController::saveGachaDataToLocal(ProfileData& profile) const { profile.GachaRecord = *counts_; }

void GachaController::loadGachaDataFromLocal(const ProfileData& profile) {
    // Refills the existing map, because softGachaMap refers to that same object.
    Observable::replaceAll(counts_, profile.GachaRecord);
}

void GachaController::initAfterLoad() {
    std::vector<Ref<const GachaInfo>> ofDragons;
    for (const auto& gacha : GachaInfoManager::instance()->allValues())
        if (gacha->type == InventoryItemType::Dragon) ofDragons.push_back(gacha);
    Observable::replaceAll(gachaSet_, ofDragons);
}

}  // namespace Kelmar::inline Hoardkeep
