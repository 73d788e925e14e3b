#pragma once

#include "game/shell/question.h"
#include "rules/money/currency.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Asks before money is spent.
class ConfirmSpendingPopupUIPanel final : public AnimatedPopupPanel<ConfirmSpendingPopupUIPanel> {
public:
    ConfirmSpendingPopupUIPanel();
    // Nobody is asked about nothing: that is a yes.
    Ref<Future<bool>> inquire(CurrencyType type, const BigInt& amount);
    void cleanUp() override { question_.answer(false); }

    Part<ButtonElement> cancelButton{*this, "cancelButton"}, confirmButton{*this, "confirmButton"};

private:
    void answer(bool spend);

    Property<std::string> cost_{*this, "cost"};
    Question<bool> question_;
};

}  // namespace Kelmar::inline Hoardkeep
