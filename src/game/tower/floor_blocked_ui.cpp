#include "game/tower/floor_blocked_ui.h"

#include "futures/concurrent_extension.h"
#include "observable/monitors.h"
#include "rules/flow/shell_service.h"
#include "rules/money/user_profile_controller.h"
#include "rules/texts/localization_resolver.h"

namespace Kelmar::inline Hoardkeep {
namespace {

UserProfileController& profile() { return *UserProfileController::instance(); }

}  // namespace

FloorBlockedUI::FloorBlockedUI(FloorController& floor) : floor_(floor) {
    removeButton_.setLeftClick([this] { tellFailure(profile().startUnblockFloor(floor_.mapID(), floor_.floor())); });
    watchAdButton_.setLeftClick([this] {
        const auto film = profile().skipUnblockWithAd(floor_.mapID(), floor_.floor());
        film->onFailure(tellFailure);
        return film;
    });
    speedUpButton_.setLeftClick([this] { speedUp(); });
    unlockFloorButton_.setLeftClick(
        [this] { tellFailure(profile().completeUnblockFloor(floor_.mapID(), floor_.floor())); });
}

void FloorBlockedUI::speedUp() {
    const std::string mapID = floor_.mapID();
    const int floor = floor_.floor();
    const auto asked = Service<IPopups>::get().inquireSpending(
        CurrencyType::HardCurrency, AdjustedEggRowInfo::get(mapID, floor)->unblockFastForwardCost);
    ConcurrentExtension::validateWith(asked, true, [mapID, floor] {
        return profile().skipUnblockWithCurrency(mapID, floor);
    })->onFailure(tellFailure);
}

void FloorBlockedUI::initialize() {
    const auto info = AdjustedEggRowInfo::get(floor_.mapID(), floor_.floor());
    setSpriteName("map_" + floor_.mapID() + "_floor_rock_" + (floor_.floor() > 15 ? "1" : "0"));
    unlockedBg_.setSpriteName(floor_.earthSprite());
    softCurrencyType_.setCurrentState(info->softCurrencyType);
    const float duration = static_cast<float>(info->softCurrencyUnlockTime.totalSeconds());
    removeButton_.write("cost", BigIntHelper::toDisplayString(info->blockageSoftCurrencyCost));
    removeButton_.write("time", LocalizationResolver::localizeDuration(static_cast<int>(duration)));
    speedUpButton_.write("cost", std::to_string(info->unblockFastForwardCost));
    unblockFloorTimer_.setTimeChangeCallback(
        [this, duration](const float& left) { unblockTimerBar_.setFillHorizontal(1 - left / duration); });
}

void FloorBlockedUI::updateFloorState(const FloorRecord& record) {
    using enum FloorBlockedState;
    if (record.status != FloorStatus::Blocked) return unregister();
    watchAdButton_.setInteractable(!record.watchedVideo);
    const bool unlockable = profile().isFloorUnlockable(record.mapID, record.row);
    const bool running = unlockable && record.isActive();
    state_.setCurrentState(!unlockable ? blocked : running ? removing : !record.isUnblocked() ? canRemove : removed);
    if (running) unblockFloorTimer_.start(record.remainingSeconds());
    watchBalances(unlockable);
}

void FloorBlockedUI::watchBalances(bool canRemove) {
    if (!canRemove) return unregister();
    const auto refresh = [this, info = AdjustedEggRowInfo::get(floor_.mapID(), floor_.floor())] {
        const auto& balances = *profile().currencyMap;
        removeButton_.setActive(balances.at(info->softCurrencyType) >= info->blockageSoftCurrencyCost);
        speedUpButton_.setInteractable(balances.at(CurrencyType::HardCurrency) >= info->unblockFastForwardCost);
    };
    currencyReg_ = Observable::onAnyChange(*profile().currencyMap, refresh);
    refresh();
}

}  // namespace Kelmar::inline Hoardkeep
