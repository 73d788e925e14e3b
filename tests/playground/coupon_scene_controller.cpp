#include "tests/playground/coupon_scene_controller.h"

#include <boost/algorithm/string/split.hpp>

#include "core/guid.h"
#include "core/parse.h"
#include "engine/device.h"
#include "engine/log.h"
#include "game/account/redeem_coupon_popup_ui_panel.h"
#include "host/web_request_client.h"
#include "rules/items/reward.h"
#include "rules/money/info_util.h"
#include "tests/playground/screen_preview.h"
#include "ui/ui_controller.h"

namespace playground {
namespace {

constexpr Colour red{0.75f, 0.25f, 0.24f}, green{0.18f, 0.55f, 0.2f};

bool isReward(const std::string& line) {
    try {
        std::vector<std::string> arguments;
        InfoUtil::parseCommand<RewardType>(line, arguments);
        return arguments.size() >= 2 && parseInteger(arguments[1]);
    } catch (const std::exception&) {
        return false;
    }
}

}  // namespace

void CouponSceneController::onCreated() {
    statusText_.setEnabled(false);
    newCodeButton_.setLeftClick([this] { generateUUID(); });
    createButton_.setLeftClick([this] { generateCodeClicked(); });
    whenScreensAreReady([this] {
        UIController::instance()->loadPanel("Coupons/coupon_panel");
        UIController::instance()->attachUI("coupon_panel", panel_);
        panel_.showPanel();
    });
}

void CouponSceneController::generateUUID() { couponCodeField_.setValue(Guid::make().toString()); }

void CouponSceneController::generateCodeClicked() {
    const std::string& code = couponCodeField_.currentValue();
    if (textLength(code) < RedeemCouponPopupUIPanel::minLength)
        return setStatus("Coupon needs to be at least 6 characters long", red);
    std::vector<std::string> rewards;
    boost::split(rewards, trimmed(rewardsField_.currentValue()), [](char c) { return c == '\n'; });
    for (const std::string& line : rewards) {
        if (isReward(line)) continue;
        engine::Log::error(line + " has wrong format");
        return setStatus("FAILED: " + line + " has wrong format", red);
    }
    createButton_.setInteractable(false);  // until the service has answered
    const auto mode = forDevelopmentToggle_.currentValue() ? ServiceMode::Development : ServiceMode::Production;
    createPackage(mode, code, !oneTimeUseToggle_.currentValue(), rewards)
        ->onComplete([this, where = "\nEnd point mode: " + toText(mode)](const Validation<Coupon>& made) {
            createButton_.setInteractable(true);
            if (made.hasException()) return setStatus("FAILED: " + made.exception().message() + where, red);
            engine::Device::share(made.value().redeemCode);  // into the clipboard: nobody types a code like these
            setStatus("SUCCESS" + where, green);
        });
}

Ref<Future<CouponSceneController::Coupon>> CouponSceneController::createPackage(
    ServiceMode serviceMode, const std::string& redeemCode, bool reusable, const std::vector<std::string>& rewards) {
    using namespace TorqStage;
    return WebRequestClient::instance()->makeRequest<Coupon, Coupon>(
        HTTPRequest::POST, ServiceEndpoint::getEndpoint(serviceMode) + "/createPackage",
        Coupon{redeemCode, reusable, rewards});
}

void CouponSceneController::setStatus(const std::string& inputText, Colour color) {
    statusText_.setText("<color=" + color.toString() + ">" + inputText + "</color>");
    statusText_.setEnabled(true);
}

}  // namespace playground
