#include "game/tower/bank_ui_panel.h"

#include "game/tower/battle_state.h"
#include "observable/seq/operators.h"
#include "rules/money/boosts.h"
#include "rules/shop/shop_controller.h"

namespace Kelmar::inline Hoardkeep {

BoostBuffIcon::BoostBuffIcon(int multiplier, int index) : multiplier_(multiplier) {
    updateMultiplierText(index);
    setLeftClick([] { BattleState::instance()->onClickBoosts(); });
}

void BoostBuffIcon::updateMultiplierText(int index) {
    write("multiplier", index == 0 ? "x" + std::to_string(multiplier_) : "");
}

BankUIPanel::BankUIPanel() : WorkplaceUIPanel(CharacterType::BankManager, "bank") {
    sprites_.setFinishCallback([this] { showLook(); });

    const auto& boosts = Boosts::instance()->activeBoostSeq;
    const auto icons = Observable::mapWithIndex(boosts, [](int index, const Ref<const BoostMultiplierRecord>& boost) {
        return make<BoostBuffIcon>(boost->multiplier, index);
    });
    const auto forever = Observable::mapWithFilter(
        ShopController::instance()->foreverIncomeMultiplier, [](int multiplier) { return multiplier > 0; },
        [boosts](int multiplier) { return make<BoostBuffIcon>(multiplier, boosts->count()); });
    const auto all = Observable::join(icons, forever);
    boostBuffIconList_.setSequence(all);
    onBoostIconReg_ = Observable::onAnyChange(*all, [this] {
        boostBuffIconList_.forEachIdx(
            [](int index, const Ref<BoostBuffIcon>& icon) { icon->updateMultiplierText(index); });
    });
}

void BankUIPanel::initialize(const std::string& mapID) {
    follow(mapID, UserProfileController::instance()->bankRecordMap, TowerModifiers::instance()->bank(mapID));
    const auto& firstBoost = Boosts::instance()->firstActiveBoostSingleSeq;
    onActiveBoostReg_ = Observable::onAnyChange(*firstBoost, [this] { updateActiveBoostTimer(); });
    updateActiveBoostTimer();
}

void BankUIPanel::clear() {
    WorkplaceUIPanel::clear();
    onActiveBoostReg_ = {};
    look_ = 0;
}

int BankUIPanel::lookOf(int level) {
    int look = 1;
    for (const int last : {100, 200, 400, 600}) look += level > last;
    return look;
}

// The old house shrinks before the new one takes its place.
void BankUIPanel::onLevelUp(int level) {
    const int old = std::exchange(look_, lookOf(level));
    if (old == 0)
        bankSpriteState_.setCurrentState(look_);
    else if (old != look_)
        sprites_.setAnimatorState("shrink");
}

void BankUIPanel::showLook() {
    if (bankSpriteState_.currentState() == look_) return;
    bankSpriteState_.setCurrentState(look_);
    sprites_.setAnimatorState("grow");
}

void BankUIPanel::updateActiveBoostTimer() {
    const auto boost = Boosts::instance()->firstActiveBoostSingleSeq->tryGetContent();
    bankBoostActiveFx_.setEnabled(boost.has_value());
    activeLeastTimeBoostTimer_.setEnabled(boost.has_value());
    activeLeastTimeBoostTimer_.reset();
    if (boost) activeLeastTimeBoostTimer_.start((*boost)->remainingSeconds());
}

void BankUIPanel::onClickManager() { BattleState::instance()->onClickBankManager(); }
void BankUIPanel::onClickUpgrade() { BattleState::instance()->onClickBankUpgrade(); }

}  // namespace Kelmar::inline Hoardkeep
