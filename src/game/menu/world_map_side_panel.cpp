#include "game/menu/world_map_side_panel.h"

#include "game/menu/prestige_popup_ui_panel.h"
#include "observable/map/operators.h"
#include "rules/flow/notify_controller.h"
#include "rules/flow/shell_service.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/items/gallery_controller.h"
#include "rules/money/boosts.h"
#include "rules/money/user_profile_controller.h"
#include "rules/texts/localization.h"
#include "rules/tower/prestige_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

UserProfileController& profile() { return *UserProfileController::instance(); }

}  // namespace

WorldMapSidePanel::WorldMapSidePanel() {
    setLeftClick([this] { hidePanel(); });
    hidePanel();
}

// Earnings

WorldCollectItemUI::WorldCollectItemUI(const WorldRecord& world)
    : StateControl(world.currencyType()), mapID_(world.mapID) {
    value_ = BigIntHelper::toDisplayString(world.savedIdleCash);
    world_ = mapID_;
    mapIcon_.setSpriteName("icon_world" + mapID_);
    updateState(mapID_ == profile().mapID());
}

void WorldCollectItemUI::updateState(bool current) { state_.setCurrentState(activeIf(current)); }

WorldCollectPanel::WorldCollectPanel() {
    using World = Ref<const WorldRecord>;
    collectBtn_.setLeftClick([this] { return onClickCollectButton(); });
    boostBtn_.setLeftClick([this] { return onClickBoostButton(); });
    collectItemList_.setSequence(Observable::mapWithFilter(
        profile().worldRecordMap->values(), [](const World& world) { return world->unlocked; },
        [](const World& world) { return make<WorldCollectItemUI>(*world); }));
    collectableReg_ = Observable::onAnyChange(*profile().worldRecordMap, [this] { updateCollectable(); });
    updateCollectable();
}

// Nobody should watch an advertisement for twice nothing.
void WorldCollectPanel::updateCollectable() {
    bool earned = false;
    for (const auto& [mapID, world] : *profile().worldRecordMap)
        earned |= world->unlocked && mapID != profile().mapID() && world->savedIdleCash > 0;
    collectBtn_.setInteractable(earned);
}

void WorldCollectPanel::showPanel() {
    boostBtn_.setActive(DailyLimitController::instance()->dailyLimitMap->at(DailyLimitType::AdBoost_watchAd) >= 1);
    WorldMapSidePanel::showPanel();
}

void WorldCollectPanel::updateWorldChange(const std::string& newMapID) {
    collectItemList_.forEach(
        [&](const Ref<WorldCollectItemUI>& item) { item->updateState(item->mapID() == newMapID); });
}

Ref<Future<bool>> WorldCollectPanel::onClickCollectButton() {
    const auto film = profile().collectAllWorldIdleCashWithAd();
    film->onFailure(tellFailure);
    return film;
}

Ref<Future<bool>> WorldCollectPanel::onClickBoostButton() {
    const auto film = Boosts::instance()->watchAdAndGiveAdBoost(2, 7200);
    film->onComplete([this](const Validation<bool>& boosted) {
        if (tellFailure(boosted) || !boosted.value()) return;
        TorqStage::UI::WidgetAudioManager::playOneShot("event:/Game/Power");
        showPanel();
    });
    return film;
}

// Prestige

WorldPrestigeItemUI::WorldPrestigeItemUI(Awaken awaken) : StateControl(awaken) {
    const auto& prestige = *PrestigeController::instance();
    prestigeBtn_.setLeftClick([awaken] { PrestigePopupUIPanel::instance()->inquire(awaken); });
    prestigeBtn_.setActive(!prestige.isPrestigeMax(awaken));
    awaken_ = static_cast<int>(awaken);
    level_ = prestige.getPrestigeLevel(awaken);
    prestige_ = std::to_string(PrestigeInfoManager::instance()->getCurrent(awaken).damageMultiplier) + "x";
    const auto& open = GalleryController::instance()->unlockedAwakenVar;
    const auto show = [this, awaken](Awaken highest) { setEnabled(highest >= awaken); };
    onUnlockAwakenReg_ = open->explicitHandle(show);
    show(open->getValue());
}

WorldPrestigePanel::WorldPrestigePanel() {
    prestigeList_.setSequence(
        Observable::map(PrestigeController::instance()->prestigeLevelMap->pairs(),
                        [](const Pair<Awaken, int>& level) { return make<WorldPrestigeItemUI>(level.a); }));
}

void WorldPrestigePanel::showPanel() {
    NotifyController::instance()->deactivateNotifier(NotifyController::PRESTIGE);
    WorldMapSidePanel::showPanel();
}

}  // namespace Kelmar::inline Hoardkeep
