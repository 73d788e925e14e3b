#include "game/shell/confirm_spending_popup_ui_panel.h"

#include "rules/money/big_int_float.h"

namespace Kelmar::inline Hoardkeep {

ConfirmSpendingPopupUIPanel::ConfirmSpendingPopupUIPanel() {
    confirmButton.setLeftClick([this] { answer(true); });
    cancelButton.setLeftClick([this] { answer(false); });
}

Ref<Future<bool>> ConfirmSpendingPopupUIPanel::inquire(CurrencyType type, const BigInt& amount) {
    if (amount <= 0) return Future<>::success(true);
    return question_.ask(false, [&] {
        cost_ = BigIntHelper::toDisplayString(amount) + CurrencyHelper::toRichSpriteText(type);
        showPanel();
    });
}

void ConfirmSpendingPopupUIPanel::answer(bool spend) {
    hidePanel();
    question_.answer(spend);
}

}  // namespace Kelmar::inline Hoardkeep
