#include "game/items/gacha_ui_panel.h"

#include "core/scheduling/scheduler.h"
#include "game/items/inventory_ui_panel.h"
#include "game/items/portrait_popup_ui_panel.h"
#include "game/items/roster_popup_ui_panel.h"
#include "observable/map/operators.h"
#include "observable/monitors.h"
#include "online/ad_service.h"
#include "rules/flow/hoardkeep_event_manager.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/auto_save_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

const auto& balances() { return *UserProfileController::instance()->currencyMap; }
bool tutorialActive() { return Service<IShellService>::get().tutorialActive(); }
void tell(const char* event) { HoardkeepEventManager::instance()->triggerEvent(event); }

}  // namespace

// The screen

UIPanelElement* GachaState::myPanel() const { return GachaUIPanel::instance().get(); }

void GachaState::showPanel(const Ref<StateParam>& param, HoardkeepState prevState) {
    UIPanelGameState::showPanel(param, prevState);
    isForNest_ = prevState == HoardkeepState::UI_Inventory;
    NotifyController::instance()->deactivateNotifier(NotifyController::GACHA);
}

void GachaState::onExit(HoardkeepState nextState) {
    UIPanelGameState::onExit(nextState);
    GachaUIPanel::instance()->onClickGachaResult();
}

void GachaState::physicalBackButton() {
    const TutorialID step = Service<IShellService>::get().tutorialStep();
    if (GachaUIPanel::instance()->isGacha() || step == TutorialID::T3_RollFreeGacha ||
        step == TutorialID::T3B_PostRollGachaState)
        return;
    goToState(HoardkeepState::Battle);
    if (tutorialActive()) tell(HoardkeepTutorialEventID::onGachaToBattleMapResumed);
}

// One kind of egg

GachaButtonElement::GachaButtonElement(const Ref<const GachaInfo>& gachaInfo) : gachaInfo_(gachaInfo) {
    const CurrencyType currency = gachaInfo->currencyType();
    gachaBtn_.write("cost", CurrencyHelper::setRichSpritePrefix(currency, toText(gachaInfo->costAmount())));
    gachaBtn_.setLeftClick([this] { startGacha(false); });
    freeGachaBtn_.setLeftClick([this] { startFreeGacha(); });
    availableReg_ = Observable::monitor(balances(), currency, [this] { setGachaBtnState(); });
    onDailyLimitChangeReg_ = Observable::monitor(*DailyLimitController::instance()->dailyLimitMap,
                                                 DailyLimitType::DailyGacha, [this] { setFreeGachaBtnState(); });
    setGachaBtnState();
    setFreeGachaBtnState();
}

void GachaButtonElement::setGachaBtnState() {
    const bool affordable = balances().getOrElse(gachaInfo_->currencyType(), 0) >= gachaInfo_->costAmount();
    gachaBtn_.setCurrentState(activeIf(affordable));
}

void GachaButtonElement::setFreeGachaBtnState() {
    freeGachaBtn_.setEnabled(DailyLimitController::instance()->dailyLimitMap->getOrElse(DailyLimitType::DailyGacha, 0) >
                             0);
}

void GachaButtonElement::startGacha(bool free) {
    if (GachaUIPanel::instance()->startGacha(gachaInfo_->gachaID, free))
        tell(HoardkeepTutorialEventID::onRollGachaTicketSelected);
}

// Only one advertisement at a time, and only one that was watched to its end uses up today's egg. Whoever has left
// meanwhile comes back for it.
void GachaButtonElement::startFreeGacha() {
    GachaUIPanel::instance()->toggleUIBtns(false);
    const auto useUp = [] {
        const auto used = DailyLimitController::instance()->useDailyLimit(DailyLimitType::DailyGacha);
        if (used.hasException()) used.exception().rethrow();
    };
    Service<IAdService>::get()
        .earn(AdPlacementID::DAILY_FREE_GACHA, useUp)
        ->onComplete([self = refTo(this)](const Validation<bool>& used) {
            GachaUIPanel::instance()->toggleUIBtns(true);
            if (used.hasException()) {
                Service<IPopups>::get().inquireException(used.exception());
            } else if (used.value()) {
                DevStateMachine::instance()->goToStateIfNotCurrentState(HoardkeepState::UI_Gacha);
                self->startGacha(true);
            }
        });
}

// The draw

GachaUIPanel::GachaUIPanel() {
    gachaBtnUISeq_.setMap(
        Observable::mapValue(GachaController::instance()->gachaMap,
                             [](const Ref<const GachaInfo>& info) { return make<GachaButtonElement>(info); }));
    rosterBtn_.setLeftClick([] { RosterPopupUIPanel::instance()->inspect(); });
    for (const CurrencyType currency : CurrencyHelper::gachaCurrencyTypes()) {
        const auto& view = currencyUIs_.emplace_back(make<CurrencyItemElement>(currency, false));
        view->attach(plusIAPBtn_, "plusButton");
        attach(*view, toText(currency));
    }
    cancelBtn_.setLeftClick([] { GachaState::instance()->physicalBackButton(); });
    resetGachaAnimation();
}

bool GachaUIPanel::startGacha(const std::string& gachaID, bool free) {
    const auto drawn = GachaController::instance()->gachaTower(gachaID, free);
    if (drawn.hasException()) {
        Service<IPopups>::get().inquireException(drawn.exception());
        return false;
    }
    const Ref<const DragonInfo> dragon = drawn.value();
    isGacha_ = true;
    gachaEgg_.setSpriteName("egg_" + gachaID);
    gachaEgg_.setEnabled(true);
    gachaAnimation_.setParameter("rarity", dragon->rarity);
    gachaAnimation_.setParameter("Gacha", true);
    toggleUIBtns(false);
    skipBtnSchedule_.dispatch();
    skipBtnSchedule_ = SchedulerFactory::getScheduler()->addFrameTimeSchedule(
        animationDuration, [this, dragon] { showGachaResult(dragon); });
    if (tutorialActive()) return true;
    skipBtn_.setLeftClick([this, dragon] { onSkipClick(dragon); });
    skipBtn_.setEnabled(true);
    AutoSaveController::instance()->save(false)->onFailure(
        [](const Exception& error) { engine::Log::exception(error); });
    return true;
}

void GachaUIPanel::onSkipClick(const Ref<const DragonInfo>& dragon) {
    showGachaResult(dragon);
    gachaAnimation_.setTrigger("Skip");
}

void GachaUIPanel::showGachaResult(const Ref<const DragonInfo>& dragon) {
    skipBtnSchedule_.dispatch();
    PortraitPopupUIPanel::instance()->introduce(dragon);
    skipBtn_.setLeftClick([this] {
        if (PortraitPopupUIPanel::instance()->hasJustCome()) return;
        onClickGachaResult();
        if (GachaState::instance()->isForNest() && !tutorialActive()) InventoryState::instance()->fillNest();
    });
    skipBtn_.setEnabled(true);
}

void GachaUIPanel::onClickGachaResult() {
    resetGachaAnimation();
    PortraitPopupUIPanel::instance()->cleanUpAndHide();
    tell(HoardkeepTutorialEventID::onGachaResultSelected);
}

void GachaUIPanel::resetGachaAnimation() {
    isGacha_ = false;
    skipBtnSchedule_.dispatch();
    gachaEgg_.setEnabled(false);
    skipBtn_.setEnabled(false);
    gachaAnimation_.setParameter("Gacha", false);
    toggleUIBtns(true);
}

}  // namespace Kelmar::inline Hoardkeep
