#include "game/goals/daily_reward_ui_panel.h"

#include "core/scheduling/scheduler.h"
#include "game/account/rating_popup_ui_panel.h"
#include "observable/monitors.h"
#include "online/synchronized_time.h"
#include "rules/flow/receipt_service.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {

DailyRewardItemElement::DailyRewardItemElement(DailyRewardType track, const DailyRewardItemInfo& day, ClaimState state)
    : StateControl(state) {
    day_ = day.day;
    typeState_.setCurrentState(track);
    reward_.setContent(make<RewardItemInnerElement>(day.getReward()));
}

DailyRewardUIPanel::DailyRewardUIPanel() {
    cancelButton_.setLeftClick([] { DailyRewardState::instance()->physicalBackButton(); });
    typeState_.setCurrentState(DailyRewardType::Standard);
    collectButton_.setLeftClick([this] { onClickedCollectButton(); });
    const auto gems = make<CurrencyItemElement>(CurrencyType::HardCurrency, false);
    gems->attach(plusButton_, "plusButton");
    currencies_.setSequence({gems});
    timer_.setTimerFormatter(LocalizationInfoManager::instance()->getLocalizedTimerSpriteDisplay("clock3"));
}

void DailyRewardUIPanel::showPanel(DailyRewardType type) {
    typeState_.setCurrentState(type);
    showPanel();
}

void DailyRewardUIPanel::showPanel() {
    inquire();
    onRecordChangeReg_ = Observable::monitor(*DailyRewardController::instance()->dailyRewardRecordMap,
                                             typeState_.currentState(), [this] { inquire(); });
    AnimatedUIPanelElement::showPanel();
    // Once the rows have their places.
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(0.2f, [this] { scrollRect_.scrollToTop(); });
}

void DailyRewardUIPanel::hidePanel() {
    timer_.pause();
    onRecordChangeReg_ = {};
    AnimatedUIPanelElement::hidePanel();
    dailyRewardList_.setSequence(std::vector<Ref<DailyRewardItemElement>>());
}

void DailyRewardUIPanel::inquire() {
    const DailyRewardType type = typeState_.currentState();
    const auto* found = DailyRewardController::instance()->dailyRewardRecordMap->tryGetValue(type);
    const bool owned = found && !(*found)->expired(), canClaim = owned && (*found)->canClaim();
    const int collected = owned ? (*found)->lastRewardIndex : 0;
    std::vector<Ref<DailyRewardItemElement>> days;
    for (const auto& day : DailyRewardInfoManager::instance()->get(type)->list) {
        const bool today = canClaim && day.day == collected + 1;
        const ClaimState state = day.day <= collected ? ClaimState::Claimed
                                 : today              ? ClaimState::Current
                                                      : ClaimState::Normal;
        days.push_back(make<DailyRewardItemElement>(type, day, state));
    }
    state_.setCurrentState(owned ? DailyRewardView::Normal : DailyRewardView::Preview);
    dailyRewardList_.setSequence(days);
    collectButton_.setActive(canClaim);
    timer_.setEnabled(owned && !canClaim);
    if (owned && !canClaim)
        timer_.start(SynchronizedTime::endOfDay());
    else
        timer_.pause();
}

void DailyRewardUIPanel::onClickedCollectButton() {
    const auto collected = DailyRewardController::instance()->claimDailyReward(typeState_.currentState());
    if (tellFailure(collected)) return;
    const auto seen = Service<IReceipts>::get().showQueue();
    if (collected.value().day > 1) seen->onComplete([](const auto&) { RatingPopupUIPanel::instance()->inquire(); });
}

void DailyRewardState::showPanel(const Ref<StateParam>& param, HoardkeepState prevState) {
    if (const auto wanted = as<DailyRewardStateParam>(param))
        return DailyRewardUIPanel::instance()->showPanel(wanted->type);
    goToState(prevState);
}

}  // namespace Kelmar::inline Hoardkeep
