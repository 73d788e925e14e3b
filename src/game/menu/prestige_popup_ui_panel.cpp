#include "game/menu/prestige_popup_ui_panel.h"

#include "game/flow/shop_state_param.h"
#include "game/menu/world_map_ui_panel.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "observable/monitors.h"
#include "rules/money/big_int_float.h"
#include "rules/money/user_profile_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

UserProfileController& profile() { return *UserProfileController::instance(); }

}  // namespace

// The offer

PrestigePopupUIPanel::PrestigePopupUIPanel() {
    cancelBtn_.setLeftClick([this] { cleanUpAndHide(); });
}

void PrestigePopupUIPanel::inquire(Awaken awaken) {
    currInfo_ = PrestigeInfoManager::instance()->getCurrent(awaken);
    nextInfo_ = PrestigeInfoManager::instance()->getNext(awaken);
    setPanelText(awaken);
    const auto setPrestigeButton = [this](const BigInt& balance) { prestigeBtn_.setActive(balance >= nextInfo_.cost); };
    setPrestigeButton(profile().currencyMap->at(currInfo_.currency));
    prestigeBtn_.setLeftClick([this, awaken] { onPrestigeClicked(awaken); });
    onCurrencyReg_ = Observable::monitorNewValue(*profile().currencyMap, currInfo_.currency, setPrestigeButton);
    NotifyController::instance()->deactivateNotifier(NotifyController::PRESTIGE);
    showPanel();
}

void PrestigePopupUIPanel::setPanelText(Awaken awaken) {
    const auto factor = [](const AwakenPrestigeInfo& info) { return std::to_string(info.rewardMultiplier) + "x"; };
    level_ = currInfo_.level;
    currentMultiplier_ = factor(currInfo_);
    nextMultiplier_ = factor(nextInfo_);
    description_ = LocalizationKey("PrestigeUI_Text_" + toText(awaken)).localized();
    cost_ =
        CurrencyHelper::setRichSpritePrefix(currInfo_.currency, BigIntHelper::toDisplayString(nextInfo_.cost));
}

void PrestigePopupUIPanel::onPrestigeClicked(Awaken awaken) {
    const auto bought = CostHandler::purchase({nextInfo_.currency, nextInfo_.cost}, [awaken] {
        PrestigeController::instance()->prestige(awaken);
        return true;
    });
    if (bought.hasException()) {
        ConfirmationPopupUIPanel::instance()
            ->inquireException(bought.exception())
            ->onSuccess([](ConfirmationResponse response) {
                if (response == ConfirmationResponse::Confirm)
                    DevStateMachine::instance()->goToStateIfNotCurrentState(HoardkeepState::UI_Shop,
                                                                            make<ShopStateParam>(1.0f));
            });
        return;
    }
    PrestigeCongratsPopUpUIPanel::instance()
        ->inquire(std::to_string(nextInfo_.rewardMultiplier))
        ->onSuccess([this](bool) { cleanUpAndHide(); });
}

// The celebration

PrestigeCongratsPopUpUIPanel::PrestigeCongratsPopUpUIPanel() {
    backBtn_.setLeftClick([this] { cleanUpAndHide(); });
}

Ref<Future<bool>> PrestigeCongratsPopUpUIPanel::inquire(const std::string& multiplier) {
    if (question_.isOpen()) return Future<>::failure<bool>("Duplicated Prestige Congrats");
    return question_.ask(false, [&] {
        multiplier_ = multiplier;
        PrestigePopupUIPanel::instance()->hidePanel();
        WorldMapUIPanel::instance()->hideSidePanels();
        showPanel();
    });
}

}  // namespace Kelmar::inline Hoardkeep
