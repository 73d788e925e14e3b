#include "game/goals/achievement_ui_panel.h"

#include "core/format_text.h"
#include "observable/monitors.h"
#include "online/synchronized_time.h"
#include "rules/flow/receipt_service.h"

namespace Kelmar::inline Hoardkeep {
namespace {

template <class T>
void change(Property<T>& property, const T& value) {
    if (property.value() != value) property = value;
}

// What can be claimed comes first, what has been claimed last.
int place(const AchievementRecord& achievement) { return achievement.canClaim() ? 2 : 1; }
int place(const DailyMissionRecord& mission) { return mission.canClaim() ? 2 : mission.claimed ? 0 : 1; }
int order(const AchievementRecord& achievement) { return achievement.info()->order; }
int order(const DailyMissionRecord& mission) { return mission._type; }

// A row for each record, which it keeps.
template <class Record>
Ref<Seq<Ref<GoalElement>>> rowsOf(const Ref<Seq<Ref<const Record>>>& records) {
    const auto sorted = Observable::sortBy(
        records, [](const auto& record) { return place(*record); }, [](const auto& record) { return order(*record); },
        false);
    const auto rows = std::make_shared<std::map<int, Ref<GoalElement>>>();
    return Observable::map(sorted, [rows](const Ref<const Record>& record) {
        const auto row = rows->try_emplace(order(*record), nullptr).first;
        if (!row->second) row->second = make<GoalElement>();
        row->second->show(*record);
        return row->second;
    });
}

}  // namespace

GoalElement::GoalElement() {
    setCurrentState(ClaimState::Normal);
    setInteractable(false);
    setLeftClick([this] {
        if (canClaim() && claimReward()) Service<IReceipts>::get().showQueue();
    });
}

void GoalElement::show(const AchievementRecord& achievement) {
    const auto& level = achievement.levelInfo();
    showText(level.display.localized(),
             formatText(achievement.info()->description.localized(), BigIntHelper::toDisplayString(level.value)),
             level.reward);
    showProgress(achievement.progressValue, level.value, false);
    claim_ = [key = achievement.key()] { return AchievementController::instance()->claimReward(key); };
}

void GoalElement::show(const DailyMissionRecord& mission) {
    const auto info = mission.info();
    showText(info->title.localized(), formatText(info->description.localized(), info->value), info->reward);
    showProgress(mission.progressValue, info->value, mission.claimed);
    claim_ = [type = mission.type()] { return DailyMissionController::instance()->claimReward(type); };
}

void GoalElement::showText(const std::string& title, const std::string& description, const std::string& reward) {
    change(title_, title);
    change(description_, description);
    if (std::exchange(shownReward_, reward) != reward)
        reward_.setContent(make<RewardItemElement>(RewardDispatcher::decodeReward(reward)));
}

void GoalElement::showProgress(const BigIntFloat& progress, const BigInt& target, bool claimed) {
    const bool reached = progress >= target;
    const ClaimState state = claimed ? ClaimState::Claimed : reached ? ClaimState::Current : ClaimState::Normal;
    change(fillPercent_, BigIntFloat::divideToFloat01(progress, target));
    change(progress_, reached ? LocalizationKey("AchievementUI_Completed").localized()
                              : progress.toString() + "/" + BigIntHelper::toDisplayString(target));
    if (state == currentState()) return;
    setInteractable(state == ClaimState::Current);
    setCurrentState(state);
}

bool GoalElement::claimReward() {
    const Validation<Ref<const IReward>> given(claim_);
    if (given.hasException()) Service<IPopups>::get().inquireException(given.exception());
    return !given.hasException();
}

AchievementUIPanel::AchievementUIPanel() {
    cancelButton_.setLeftClick([] { AchievementState::instance()->physicalBackButton(); });
    achievementButton_.setLeftClick([this] { goToState(AchievementTab::Achievement); });
    dailyMissionButton_.setLeftClick([this] { goToState(AchievementTab::DailyMission); });
    claimAllButton_.setActive(false);
    claimAllButton_.setLeftClick([this] { onClaimAllButtonClicked(); });
}

void AchievementUIPanel::showPanel() {
    AnimatedUIPanelElement::showPanel();
    const bool isSync = SynchronizedTime::isSync();
    dailyMissionButton_.setInteractable(isSync);
    warning_ = LocalizationKey("AchievementUI_DailyMission_Warning").localized();
    dailyMissionWarningText_.setEnabled(!isSync);
    (isSync ? dailyMissionButton_ : achievementButton_).selectElement();
    goToState(isSync ? AchievementTab::DailyMission : AchievementTab::Achievement);
}

// Nobody sees the rows until the screen opens again, and then perhaps in another language.
void AchievementUIPanel::hidePanel() {
    listReg_ = {};
    list_.setSequence(std::vector<Ref<GoalElement>>());
    AnimatedUIPanelElement::hidePanel();
}

void AchievementUIPanel::goToState(AchievementTab tab) {
    state_.setCurrentState(tab);
    for (auto* button : {&achievementButton_, &dailyMissionButton_}) button->setCurrentState(tab);
    list_.setSequence(makeRows(tab));
    listReg_ = Observable::onAnyChange(*list_.sequence(), [this] { updateClaimAllButton(); });
    NotifyController::instance()->deactivateNotifier(
        tab == AchievementTab::DailyMission ? NotifyController::DAILY_MISSION : NotifyController::ACHIEVEMENT);
    updateClaimAllButton();
    // Once the rows have their places.
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(0.2f, [this] { scrollRect_.scrollToTop(); });
}

AchievementUIPanel::Rows AchievementUIPanel::makeRows(AchievementTab tab) {
    if (tab == AchievementTab::Achievement) return rowsOf(AchievementController::instance()->unclearedAchievementSeq);
    return rowsOf(DailyMissionController::instance()->dailyMissionMap->values());
}

void AchievementUIPanel::updateClaimAllButton() {
    const bool claimable = list_.count() > 0 && list_.sequence()->at(0)->canClaim();
    if (claimable != claimAllButton_.active()) claimAllButton_.setActive(claimable);
}

// What was claimed moves down or leaves, so the next one is first then.
void AchievementUIPanel::onClaimAllButtonClicked() {
    while (claimAllButton_.active() && list_.sequence()->at(0)->claimReward()) {
    }
    Service<IReceipts>::get().showQueue();
}

}  // namespace Kelmar::inline Hoardkeep
