/*
 * Shows balances as a sprite and a text, and builds the row of them for whole screens. Both
 * constructors end in follow, which picks the sprite, listens to the balance and passes amounts to
 * setCurrency. An item for a tier also listens to the worlds, and these alone decide whether it is
 * visible.
 */
#include "game/shell/currency_item_element.h"

#include "game/flow/shop_state_param.h"
#include "observable/map/operators.h"
#include "observable/monitors.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/money/big_int_float.h"
#include "rules/money/user_profile_controller.h"

namespace Kelmar::inline Hoardkeep {

CurrencyItemElement::CurrencyItemElement(CurrencyType currency, bool canDisable) : canDisable_(canDisable) {
    follow(currency);
}

CurrencyItemElement::CurrencyItemElement(Awaken awaken) {
    const CurrencyType currency = AwakenExtension::toCurrencyType(awaken);
    const auto worlds = UserProfileController::instance()->worldRecordMap->values();
    const auto show = [this, currency, worlds] {
        // A world counts only if it is unlocked and pays in this currency; a negative index means
        // that there is none, and the item hides.
        setEnabled(Observable::firstIndexOf(worlds, [currency](const auto& world) {
                       return world->unlocked && world->currencyType() == currency;
                   }) >= 0);
    };
    onWorldUnlockReg_ = Observable::onAnyChange(*worlds, show);
    show();
    // canDisable_ stays false on this path, so a balance of zero does not hide an item that an
    // open world has brought up.
    follow(currency);
}

void CurrencyItemElement::follow(CurrencyType currency) {
    setSpriteName("item_currency_" + toText(currency));
    const auto& balances = UserProfileController::instance()->currencyMap;
    onCurrencyChangeReg_ =
        Observable::monitorNewValue(*balances, currency, [this](const BigInt& amount) { setCurrency(amount); });
    // The monitor reports later values, so the present balance is written once by hand.
    setCurrency(balances->at(currency));
}

void CurrencyItemElement::setCurrency(const BigInt& amount) {
    if (canDisable_) setEnabled(amount > 0);
    amount_ = BigIntHelper::toDisplayString(amount);
}

ShopButton::ShopButton() : ScreenButton(HoardkeepState::UI_Shop, make<ShopStateParam>(1.0f)) {}

CurrencyItems::CurrencyItems() {
    const std::vector items{make<CurrencyItemElement>(Awaken::Awaken0), make<CurrencyItemElement>(Awaken::Awaken1),
                            make<CurrencyItemElement>(CurrencyType::HardCurrency, false)};
    // One button serves all three items.
    for (const auto& item : items) item->attach(plusButton_, "plusButton");
    setSequence(items);
}

}  // namespace Kelmar::inline Hoardkeep
