/*
 * Holds an item for each row of the accessories table and the id of the one worn for each type.
 * Loading merges saved levels and copies into fresh items built from the table, then settles what
 * is worn, and only then listens for level changes. From there on, wearing another item or
 * levelling up a worn one reports its type to AdjustedFactors. The sorted groups are derived from
 * the same items.
 */
#include "rules/items/accessories_controller.h"

#include "core/extensions/enum_extension.h"
#include "observable/map/operators.h"
#include "observable/map/reconcile.h"
#include "observable/seq/operators.h"
#include "rules/save/profile_data.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Item = Ref<const AccessoriesItem>;

Ref<Group<AccessoriesType, Item>> grouped(const Ref<Seq<Item>>& items) {
    // Items are sorted before they are grouped, so each group takes over the order. The final
    // false sorts downwards, which puts unlocked items (true) ahead of locked ones.
    const auto type = [](const Item& item) { return item->type; };
    // No two of one type share a tier, so the last key tells all of them apart.
    const auto best = Observable::sortBy(
        items, [](const Item& item) { return !item->isLocked(); }, [](const Item& item) { return item->multiplier(); },
        [](const Item& item) {
            return Pair{item->tier, item->type};
        },
        false);
    return Observable::groupBy(best, type, EnumExtension::getValuesAs<AccessoriesType>());
}

}  // namespace

AccessoriesInfoManager::AccessoriesInfoManager() : ExcelConfigInfoManager(&AccessoriesInfo::itemId) {}
AccessoriesLevelInfoManager::AccessoriesLevelInfoManager() : ExcelConfigInfoManager(&AccessoriesLevelInfo::tier) {}

bool AccessoriesItem::isMaxed() const {
    // With 10 rows, level 10 is the highest.
    return level >= static_cast<int>(AccessoriesLevelInfoManager::instance()->get(tier)->list.size());
}

AccessoriesInfoRow AccessoriesItem::levelInfo() const {
    const auto rows = AccessoriesLevelInfoManager::instance()->get(tier);
    // A level beyond the table uses the last row: level 12 of 10 rows reads index 9. Levels start
    // at 1; a 0 would wrap around to a huge index and make at() throw, which is why loading raises
    // saved levels to at least 1.
    return rows->list.at(static_cast<std::size_t>(std::min(level, static_cast<int>(rows->list.size()))) - 1);
}

bool AccessoriesItem::isActive() const {
    return AccessoriesController::instance()->activeAccessoriesMap->at(type) == id;
}

void AccessoriesItem::add(int copies) {
    currentAmount += copies;
    // The price is that of the current level, so it must be taken off before the level rises. If
    // levels 1 and 2 cost 2 and 4 copies, 7 copies on a fresh item leave 5 at level 2, then 1 at
    // level 3.
    while (!isMaxed() && currentAmount >= levelUpAmount()) {
        currentAmount -= levelUpAmount();
        ++level;
    }
    if (isMaxed()) currentAmount = std::min(currentAmount, levelUpAmount());
}

AccessoriesController::AccessoriesController() : accessoriesGroup(grouped(items_->values())) {
    // Loading an empty profile fills in all items and the defaults, so lookups work before a real
    // profile arrives.
    loadAccessoriesDataFromLocal({});
}

const OrderedMap<AccessoriesType, std::string>& AccessoriesController::defaults() {
    // Each id has to be a row of the accessories table, because getActiveAccessories() looks it up
    // with at().
    static const OrderedMap<AccessoriesType, std::string> ids = {{AccessoriesType::Transporter, "1"},
                                                                 {AccessoriesType::Elevator, "7"},
                                                                 {AccessoriesType::Bank, "13"},
                                                                 {AccessoriesType::MoneyBox, "19"}};
    return ids;
}

Ref<const AccessoriesItem> AccessoriesController::getActiveAccessories(AccessoriesType type) const {
    return items_->at(active_->at(type));
}

void AccessoriesController::setActiveAccessories(AccessoriesType type, const std::string& id) {
    // The new id is stored before the change is reported, so whoever recalculates in response
    // finds it in place.
    active_->upsert(type, id);
    AdjustedFactors::changed(type);
}

void AccessoriesController::addAccessoriesCount(const std::string& id, int count) {
    // If the copies raise the level of a worn item, the listener set up on load reports it.
    items_->update(id, [count](AccessoriesItem& item) { item.add(count); });
}

void AccessoriesController::saveAccessoriesDataToLocal(ProfileData& profile) const {
    for (const auto& [id, item] : *items_) profile.Accessories.push_back(item);
    profile.ActiveAccessories = *active_;
}

void AccessoriesController::loadAccessoriesDataFromLocal(const ProfileData& profile) {
    // The listener is dropped first, so that replacing the items doesn't report level changes one
    // by one.
    levelReg_.reset();
    OrderedMap<std::string, Item> saved;
    for (const Item& item : profile.Accessories) saved.set(item->id, item);
    std::vector<Item> items;
    // The table decides which items exist: a saved item without a row is dropped, and a row
    // without a saved item starts locked at level 1. Tier and type come from the table too.
    for (const auto& row : AccessoriesInfoManager::instance()->allValues()) {
        auto item = std::make_shared<AccessoriesItem>(*row);
        if (const Item* known = saved.find(row->itemId)) {
            item->level = std::max((*known)->level, 1);
            item->currentAmount = (*known)->currentAmount;
        }
        const std::string* given = defaults().find(row->type);
        // A default item that was never owned gets one copy, so that nobody wears a locked one.
        if (given && *given == row->itemId && item->isLocked()) item->add(1);
        items.push_back(std::move(item));
    }
    Observable::replaceAll(items_, items);

    OrderedMap<AccessoriesType, std::string> active;
    // This needs the new items in place, since a worn id that is no longer among them gives way to
    // the default below.
    for (const auto& [type, id] : profile.ActiveAccessories)
        if (items_->containsKey(id)) active.add(type, id);
    for (const auto& [type, id] : defaults())
        if (!active.contains(type)) active.add(type, id);
    Observable::replaceAll(active_, active);
    levelReg_ = items_->onUpdated().register_([this](const std::string& id, const Item& item, const Item& old) {
        // More copies at the same level leave the multiplier as it was, and an item that isn't
        // worn has no effect.
        if (item->level != old->level && active_->at(item->type) == id) AdjustedFactors::changed(item->type);
    });
}

}  // namespace Kelmar::inline Hoardkeep
