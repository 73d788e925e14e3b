#pragma once

#include "futures/validation.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Takes the code of a coupon and hands out what it is worth.
class RedeemCouponPopupUIPanel final : public PopupPanel<RedeemCouponPopupUIPanel> {
public:
    static constexpr std::size_t minLength = 6;

    RedeemCouponPopupUIPanel();
    void showPanel() override;
    void cleanUp() override { couponInputField_.setValue(""); }

private:
    void claimCouponClicked();
    void onRedeemed(const Validation<std::vector<std::string>>& rewards);

    Part<ButtonElement> cancelBtn_{*this, "cancel"}, claimBtn_{*this, "claimButton"};
    Part<ValueInputElement> couponInputField_{*this, "InputField"};
};

}  // namespace Kelmar::inline Hoardkeep
