#include "game/items/reward_views.h"

#include "observable/bulk_change_extension.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"

namespace Kelmar::inline Hoardkeep {

void InstantCashWorth::follow(int duration, const Show& show) {
    const auto tell = [duration, show](const CurrencyType& currency) {
        show(currency, InventoryController::instance()->calculateInstantCash(duration, currency).toString());
    };
    const auto& displayed = InventoryController::instance()->currencyDisplayVar;
    tell(displayed->getValue());
    onCurrencyTypeChange_ = displayed->explicitHandle(tell);
    onIdleCashChange_ = BulkChangeExtension::registerNewValue(
        *IdleCashController::instance()->totalMultipliedIdleCash,
        [displayed, tell](const CurrencyType& currency, const BigIntFloat&, const BigIntFloat&) {
            if (currency == displayed->getValue()) tell(currency);
        });
}

RewardItemInnerElement::RewardItemInnerElement(const Ref<const IReward>& reward) : StateControl(reward->type()) {
    const std::string duration = reward->durationText();
    content_ = duration.empty() ? reward->amountText() : "<sprite name=clock3>" + duration;
    if (const auto souls = as<const DragonSoulReward>(reward)) {
        icon_.setEnabled(false);
        dragonSoul_.setContent(make<DragonSoulItemElement>(*souls));
        return;
    }
    icon_.setSpriteName(reward->spriteName());
    if (const auto money = as<const CurrencyReward>(reward)) currencyType_.setCurrentState(money->currencyType);
    if (const auto cash = as<const InstantCashReward>(reward))
        worth_.follow(cash->duration, [this](CurrencyType currency, const std::string& amount) {
            currencyType_.setCurrentState(currency);
            amount_ = amount;
        });
}

}  // namespace Kelmar::inline Hoardkeep
