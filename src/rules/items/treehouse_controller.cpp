/*
 * Keeps the treehouse rooms and runs their building work against the clock. An upgrade is paid
 * first, then raises the level at once and notes start and duration; the effect follows when that
 * time is over, which no field records. `ends_` therefore waits for the expiry times and calls
 * followRooms(), so that watchers read the rooms again. Changes to a single room go through
 * edit(), while loading replaces all rooms together and then starts the watch.
 */
#include "rules/items/treehouse_controller.h"

#include "core/localized_exception.h"
#include "engine/log.h"
#include "observable/map/reconcile.h"
#include "online/ad_service.h"
#include "online/synchronized_time.h"
#include "rules/money/cost_handler.h"
#include "rules/save/profile_data.h"
#include "rules/save/saved_records.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {

TreehouseInfoManager::TreehouseInfoManager() : ExcelConfigInfoManager(&TreehouseInfo::type) {}

BigInt TreehouseRecord::upgradeCost() const {
    // The list begins with level 1, so list[level] is the level after this one: at level 2 it is
    // the entry of level 3.
    const auto row = info();
    return level < row->maxLevel() ? row->list[static_cast<std::size_t>(level)].buildCost : BigInt(-1);
}

TreehouseController::TreehouseController()
    : rooms_(make<KeyedSet<TreehouseType, Ref<const TreehouseRecord>>>(&TreehouseRecord::type)), treehouseMap(rooms_) {
    // Each room of the table exists from the start at level 0, so rooms_->at() finds it even
    // before a save is loaded.
    for (const auto& row : TreehouseInfoManager::instance()->allValues())
        rooms_->add(std::make_shared<TreehouseRecord>(row->type));
}

float TreehouseController::getTreehouseRoomBuff(TreehouseType type) const {
    const auto* room = rooms_->tryGetValue(type);
    // The check must come first, because levelInfo() fails at level 0. While level 3 is being
    // built, the factor of level 2 still holds.
    return room && (*room)->isUnlocked() ? (*room)->levelInfo().effectValue : 1;
}

// A listener that fails is logged: who has paid for a room gets it.
template <class F>
void TreehouseController::edit(TreehouseType type, F change) {
    engine::guarded(this, [&] { rooms_->update(type, change); });
}

Validation<bool> TreehouseController::startUpgrade(TreehouseType type) {
    const auto room = rooms_->at(type);
    const auto info = room->info();
    if (room->level >= info->maxLevel()) return LocalizedException("Exception_Treehouse_MaxUpgrade");
    if (room->isActive()) return LocalizedException("Exception_Treehouse_AlreadyUpgrading");
    // The refusals stand before the purchase, so a refused upgrade costs nothing.
    return CostHandler::purchase({info->buildCurrency, room->upgradeCost()}, [&] {
        const TimeSpan time = TimeSpan::fromMinutes(room->nextLevelInfo().buildingTimeInMinute);
        edit(type, [time](TreehouseRecord& room) {
            room.startUpgradeTime = SynchronizedTime::now();
            // Skips shorten constructionTime only; originalTimeSpan keeps the full time.
            room.constructionTime = room.originalTimeSpan = time;
            // currentLevel() takes one off while the work runs, so going from 2 to 3 still counts
            // as 2 until the expiry.
            ++room.level;
        });
        // Looked up again, since `room` was fetched before the edit.
        ends_.expect(rooms_->at(type)->expiryTime());
        return true;
    });
}

Ref<Future<bool>> TreehouseController::skipUpgradeTimeWithAd(TreehouseType type, TimeSpan span) {
    // Asked before the advertisement, so that nobody watches one for a room without building work.
    if (!rooms_->at(type)->isActive())
        return Future<>::failure<bool>(LocalizedException("Exception_Treehouse_SkipFailed"));
    const auto shown = Service<IAdService>::get().showRewardedAd(AdPlacementID::TREEHOUSE_SKIP);
    return shown->map([this, type, span](bool watched) {
        if (watched) skipUpgradeTime(type, span);
        return watched;
    });
}

Validation<bool> TreehouseController::skipUpgradeTimeWithCurrency(TreehouseType type, TimeSpan span) {
    const auto room = rooms_->at(type);
    if (!room->isActive()) return LocalizedException("Exception_Treehouse_SkipFailed");
    // While work runs, nextLevelInfo() is the level being built, so the price is that level's.
    return CostHandler::purchase({room->info()->skipCurrency, room->nextLevelInfo().skipCost}, [&] {
        skipUpgradeTime(type, span);
        return true;
    });
}

void TreehouseController::skipUpgradeTime(TreehouseType type, TimeSpan span) {
    // Never below zero: 20 minutes less 30 gives 0, and the work ends at its own start time.
    edit(type,
         [span](TreehouseRecord& room) { room.constructionTime = std::max(room.constructionTime - span, TimeSpan()); });
    // The cut may have moved the end into the past, so the watch must look now.
    ends_.look();
}

// Whoever watches a room reads its level again.
void TreehouseController::followRooms() {
    // The callback doesn't say which room is finished, so all are gone through.
    for (const auto& row : TreehouseInfoManager::instance()->allValues()) {
        ends_.expect(rooms_->at(row->type)->expiryTime());
        // The record itself is the same as before, only time has passed. The empty change makes
        // the set report the room.
        edit(row->type, [](TreehouseRecord&) {});
        engine::guarded(this, [&] { AdjustedFactors::changed(row->type); });
    }
}

void TreehouseController::saveTreehouseDataToLocal(ProfileData& profile) const {
    // Adds to the list without clearing it, so the profile must come with an empty one.
    for (const auto& [type, room] : *rooms_) profile.Treehouse.push_back(room);
}

void TreehouseController::loadTreehouseDataFromLocal(const ProfileData& profile) {
    std::vector<Ref<const TreehouseRecord>> rooms;
    for (const auto& row : TreehouseInfoManager::instance()->allValues())
        rooms.push_back(std::make_shared<const TreehouseRecord>(row->type));
    rooms = edited(completed(rooms, profile.Treehouse, &TreehouseRecord::type), [](TreehouseRecord& room) {
        // A save may hold more levels than the table: 7 becomes 5 where there are five. Beyond
        // that, levelInfo() would fail.
        room.level = std::clamp(room.level, 0, room.info()->maxLevel());
        // A running time at level 0 would make currentLevel() -1.
        if (room.level == 0) room.constructionTime = {};  // the first level is what is built first
    });
    Observable::replaceAll(rooms_, rooms);
    ends_.start();
}

}  // namespace Kelmar::inline Hoardkeep
