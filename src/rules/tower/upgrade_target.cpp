/*
 * Answers a screen's questions about raising one dragon, bank or elevator: what more levels cost,
 * what they bring and what they pay out. A target stores no level, only the key to look it up by,
 * so levels raised elsewhere show in the next answer. TableTarget answers from the level table
 * that its key selects, WorldTarget adds what bank and elevator share, and the final classes get
 * costs and purchases from the inventory or the user profile. The base class caches the price list
 * used by affordable and rebuilds it when the cost factors change.
 */
#include "rules/tower/upgrade_target.h"

#include "core/number_pattern.h"
#include "observable/monitors.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/modifiers.h"

namespace Kelmar::inline Hoardkeep {
namespace {

UserProfileController& profile() { return *UserProfileController::instance(); }
InventoryController& inventory() { return *InventoryController::instance(); }

// Compares the record after an update with the one before it, so updates that leave the level
// alone or lower it are passed over. A jump from 3 to 5 gives one call, act(5, 3), not one for
// each level.
template <class K, class T>
Ref<Registration> onRise(const Ref<Map<K, Ref<const T>>>& records, const K& key, Procedure<int, int> act) {
    return Observable::monitorUpdateOnly(*records, key, [act](const Ref<const T>& now, const Ref<const T>& before) {
        if (now->level > before->level) act(now->level, before->level);
    });
}

// What follows from the table of levels, `Info`, that `Key` chooses.
template <class Info, class... Key>
class TableTarget : public UpgradeTarget {
protected:
    TableTarget(CharacterType type, CurrencyType currency, Key... key)
        : UpgradeTarget(type, currency), key_(std::move(key)...) {}
    Ref<const Info> info(int level) const { return with(Info::get, level); }

private:
    // Puts the stored key in front of the other arguments: with(Info::get, 7) becomes get(awaken,
    // rarity, 7) for a dragon and get(mapID, 7) for a bank or elevator. The decltype(auto) on both
    // levels hands on a reference as a reference, without copying what it refers to.
    template <class F, class... A>
    auto with(F function, const A&... more) const -> decltype(auto) {
        return std::apply([&](const Key&... key) -> decltype(auto) { return function(key..., more...); }, key_);
    }
    LevelPrices plainPrices() const override { return with(Info::prices); }
    // Cost factors change what levels cost but not how many there are, so the plain list is enough
    // here.
    int maxLevel() const override { return plainPrices().maxLevel(); }
    int lastPayoutLevel() const override {
        const auto last = with(Info::getLastPayoutInfo, level());
        // The table answers with a null reference where there is no such payout, which becomes the
        // 0 that callers expect.
        return last ? last->level : 0;
    }
    int nextPayoutLevel() const override {
        const auto next = with(Info::getNextPayoutInfo, level());
        return next ? next->level : 0;
    }

    const std::tuple<Key...> key_;
};

class DragonTarget final : public TableTarget<AdjustedDragonLevelInfo, Awaken, Rarity> {
public:
    // The dragon is remembered by its item id and not by its floor: if the floor gets another
    // dragon later, this target still speaks of the first one. The modifier, in contrast, belongs
    // to the floor's key. Tier and rarity are fixed here as the table's key, and the tier also
    // decides the currency.
    DragonTarget(const FloorRecord& floor, const BaseCharacterInfo& info)
        : TableTarget(CharacterType::Dragon, AwakenExtension::toCurrencyType(info.awaken), info.awaken,
                      static_cast<Rarity>(info.rarity)),
          itemID_(floor.characterID),
          modifier_(TowerModifiers::instance()->dragon(floor.key())) {}

private:
    const Ref<const DragonItem>& dragon() const { return inventory().dragonMap->at(itemID_); }
    Ref<const CharacterItem> character() const override { return dragon(); }
    int level() const override { return dragon()->level; }
    BigInt cost(int levels) const override { return inventory().getDragonUpgradeCost(itemID_, levels).amount; }
    Validation<bool> levelUp(int levels) override { return inventory().upgradeDragon(itemID_, levels); }
    std::vector<BigIntFloat> costFactors() const override { return inventory().dragonCostFactors(itemID_); }
    std::vector<Figure> figures(int levels) const override {
        const auto item = dragon();
        const BigIntFloat damage = item->getTotalDamage(), dps = item->getDps();
        const BigIntFloat bonus = item->getRewardMultiplier();
        // Each gain is the later value minus the present one. Attack speed is taken from the
        // dragon's info and not from its level, so its gain is a fixed zero.
        return {{damage.toString(), (item->getTotalDamage(levels) - damage).toString()},
                {formatNumber(item->dragonInfo()->attackSpeed, "F2"), "0"},
                {dps.toString(), (item->getDps(levels) - dps).toString()},
                {bonus.toString(), (item->getRewardMultiplier(levels) - bonus).toString()}};
    }
    int payout(int fromLevel, int toLevel) const override { return dragon()->getPayout(fromLevel, toLevel); }
    Ref<Registration> onLevelUp(Procedure<int, int> act) const override {
        return onRise(inventory().dragonMap, itemID_, std::move(act));
    }
    // The call carries no numbers, so a listener has to ask for the prices again.
    Ref<Registration> onCostFactor(Procedure<> act) const override {
        return Observable::onAnyChange(*modifier_, std::move(act));
    }

    const Guid itemID_;
    const TowerModifiers::Current<DragonModifier> modifier_;
};

// The bank or the elevator of a world.
template <class Info, class Record, class Modifier>
class WorldTarget : public TableTarget<Info, std::string> {
public:
    using Records = UserProfileController::Records<std::string, Record>;
    WorldTarget(CharacterType type, const std::string& mapID, Records records,
                TowerModifiers::Current<Modifier> modifier)
        : TableTarget<Info, std::string>(type, currencyOf(mapID), mapID),
          mapID_(mapID),
          records_(std::move(records)),
          modifier_(std::move(modifier)) {}

protected:
    const Ref<const Record>& record() const { return records_->at(mapID_); }
    // Amounts of money go with the currency's picture.
    UpgradeTarget::Figure money(const BigIntFloat& now, const BigIntFloat& later) const {
        // Only the present value gets the picture; the gain next to it is a bare number.
        return {CurrencyHelper::setRichSpritePrefix(this->currency, now.toString()), (later - now).toString()};
    }

    // The base class holds the same id, but in a private member, so it is kept again for the
    // lookups here.
    const std::string mapID_;

private:
    int level() const override { return record()->level; }
    int payout(int fromLevel, int toLevel) const override { return Info::getPayout(mapID_, fromLevel, toLevel); }
    // A single factor, in a list because the base class compares and applies factors as lists.
    std::vector<BigIntFloat> costFactors() const override { return {modifier_->content().upgradeCostMultiplier}; }
    Ref<Registration> onLevelUp(Procedure<int, int> act) const override {
        return onRise(records_, mapID_, std::move(act));
    }
    Ref<Registration> onCostFactor(Procedure<> act) const override {
        return Observable::onAnyChange(*modifier_, std::move(act));
    }

    const Records records_;
    const TowerModifiers::Current<Modifier> modifier_;
};

// A record may name a character that is not among the managers; the result is then a null
// reference, which callers of character() must check.
template <class Items>
Ref<const CharacterItem> managerOf(const GameRecord& record, const Items& managers) {
    const auto* manager = managers->tryGetValue(record.characterID);
    return manager ? *manager : Ref<const CharacterItem>();
}

class BankTarget final : public WorldTarget<AdjustedBankLevelInfo, BankRecord, BankModifier> {
public:
    explicit BankTarget(const std::string& mapID)
        : WorldTarget(CharacterType::BankManager, mapID, profile().bankRecordMap,
                      TowerModifiers::instance()->bank(mapID)) {}

private:
    Ref<const CharacterItem> character() const override { return managerOf(*record(), inventory().bankManagerMap); }
    BigInt cost(int levels) const override { return profile().getBankLevelUpCost(mapID_, levels); }
    Validation<bool> levelUp(int levels) override { return profile().levelUpBank(mapID_, levels); }
    std::vector<Figure> figures(int levels) const override {
        // info takes a level and not a count: at level 10 with 5 more levels, the second row is
        // that of level 15.
        const auto now = info(record()->level), later = info(record()->level + levels);
        // Screens find the figures by position, so the order must stay. The number of transporters
        // and their walking speed are not money and go without the currency's picture.
        return {money(now->totalTransportation, later->totalTransportation),
                {toText(now->transporter), toText(later->transporter - now->transporter)},
                money(now->loadPerTransporter, later->loadPerTransporter),
                money(now->loadingSpeed, later->loadingSpeed),
                {toText(now->walkingSpeed), FloatHelper::toDisplayString(later->walkingSpeed - now->walkingSpeed, 6)}};
    }
};

class ElevatorTarget final : public WorldTarget<AdjustedElevatorLevelInfo, ElevatorRecord, WarehouseModifier> {
public:
    explicit ElevatorTarget(const std::string& mapID)
        : WorldTarget(CharacterType::ElevatorManager, mapID, profile().elevatorRecordMap,
                      TowerModifiers::instance()->warehouse(mapID)) {}

private:
    Ref<const CharacterItem> character() const override { return managerOf(*record(), inventory().elevatorManagerMap); }
    BigInt cost(int levels) const override { return profile().getElevatorLevelUpCost(mapID_, levels); }
    Validation<bool> levelUp(int levels) override { return profile().levelUpElevator(mapID_, levels); }
    std::vector<Figure> figures(int levels) const override {
        const auto now = info(record()->level), later = info(record()->level + levels);
        return {
            money(now->totalTransportation, later->totalTransportation),
            money(now->maxLoad, later->maxLoad),
            {toText(now->movementSpeed), FloatHelper::toDisplayString(later->movementSpeed - now->movementSpeed, 2)},
            money(now->loadingSpeed, later->loadingSpeed)};
    }
};

}  // namespace

Ref<UpgradeTarget> UpgradeTarget::dragon(const FloorRecord& floor) {
    // The info is needed only while the target is being built; afterwards the dragon is looked up
    // by its id.
    return make<DragonTarget>(floor, *inventory().dragonMap->at(floor.characterID)->info());
}
Ref<UpgradeTarget> UpgradeTarget::bank(const std::string& mapID) { return make<BankTarget>(mapID); }
Ref<UpgradeTarget> UpgradeTarget::elevator(const std::string& mapID) { return make<ElevatorTarget>(mapID); }

LevelPrices::Purchase UpgradeTarget::next(int levels) const {
    // At level 95 of 100, a wish for 10 levels becomes 5, so the cost is never asked for levels
    // past the end. At the top nothing is left, and the purchase is empty.
    levels = std::min(levels, maxLevel() - level());
    if (levels < 1) return {};
    return {levels, cost(levels)};
}

LevelPrices::Purchase UpgradeTarget::affordable(const BigInt& balance) {
    // The level and the balance are not part of the cache, as both are passed anew on each call.
    // The one factor of a bank or elevator differs from the empty list at the start, so its first
    // call fills the prices.
    if (const Factors factors = costFactors(); factors != factors_) {
        prices_ = plainPrices().times(factors);
        // Stored after the prices, so that a failure while computing them leaves the old factors
        // and the next call tries again.
        factors_ = factors;
    }
    return prices_.affordable(level(), balance);
}

}  // namespace Kelmar::inline Hoardkeep
