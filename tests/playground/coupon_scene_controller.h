#pragma once

#include "engine/components.h"
#include "rules/account/redeem_package_controller.h"
#include "ui/display_elements.h"
#include "ui/panel_elements.h"

namespace playground {

using namespace Kelmar;
using namespace TorqStage::UI;

// Where whoever runs the game makes coupons, at the service that redeems them.
class CouponSceneController final : public engine::Component {
public:
    using Coupon = RedeemPackageProtocol::CouponPackageRecord;

    static Ref<Future<Coupon>> createPackage(ServiceMode serviceMode, const std::string& redeemCode, bool reusable,
                                             const std::vector<std::string>& rewards);

private:
    void onCreated() override;
    void generateUUID();
    void generateCodeClicked();
    void setStatus(const std::string& inputText, Colour color);

    UIPanelElement panel_;
    Part<ValueInputElement> couponCodeField_{panel_, "couponCodeField"}, rewardsField_{panel_, "rewardsField"};
    Part<ToggleElement> oneTimeUseToggle_{panel_, "oneTimeUseToggle"},
        forDevelopmentToggle_{panel_, "forDevelopmentToggle"};
    Part<TextElement> statusText_{panel_, "statusText"};
    Part<ButtonElement> newCodeButton_{panel_, "newCodeButton"}, createButton_{panel_, "createButton"};

    BOOST_DESCRIBE_CLASS(CouponSceneController, (engine::Component), (), (), ())
};

}  // namespace playground
