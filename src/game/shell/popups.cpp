#include "game/shell/popups.h"

#include "game/shell/confirm_spending_popup_ui_panel.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "game/shell/input_text_popup_ui_panel.h"
#include "game/shell/loading_popup_ui_panel.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {

bool Popups::back() { return UIController::instance()->back(); }

Popups::Answer Popups::inquire(const std::string& messageKey, const std::string& confirmKey, ConfirmationType type,
                               bool watchEnable) {
    return ConfirmationPopupUIPanel::instance()->inquire(messageKey, confirmKey, type, watchEnable);
}
Popups::Answer Popups::inquireException(const Exception& error, const std::string& confirmKey) {
    return ConfirmationPopupUIPanel::instance()->inquireException(error, confirmKey);
}
Ref<Future<bool>> Popups::inquireSpending(CurrencyType type, const BigInt& amount) {
    return ConfirmSpendingPopupUIPanel::instance()->inquire(type, amount);
}
Ref<Future<std::string>> Popups::inquireText(int maxLength, const std::string& title, const std::string& description,
                                             bool canCancel) {
    return InputTextPopupUIPanel::instance()->inquire(maxLength, title, description, canCancel);
}

void Popups::showLoading(const std::string& messageKey) { LoadingPopupUIPanel::instance()->inquire(messageKey); }
void Popups::hideLoading() { LoadingPopupUIPanel::instance()->hidePanel(); }

}  // namespace Kelmar::inline Hoardkeep
