/*
 * Lets the player pick an expedition, follow it and collect its finds on one panel. Which of the
 * three states is shown follows from the active expedition and its remaining time, through
 * stateOf. updateExpedition redraws the panel from that whenever the active expedition changes, so
 * starting one only has to call the controller. The refresh and confirm buttons ask for the state
 * on display before they act. Until the expedition is finished, its finds appear as blanks.
 */
#include "game/campaigns/expedition_ui_panel.h"

#include "core/format_text.h"
#include "game/account/request_ad_popup_ui_panel.h"
#include "observable/monitors.h"
#include "online/synchronized_time.h"
#include "rules/flow/receipt_service.h"
#include "rules/flow/shell_service.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

ExpeditionController& expeditions() { return *ExpeditionController::instance(); }

// Makes one blank element for each reward, which tells how many finds there are but not which. A
// record with 3 rewards gives 3 blanks.
std::vector<Ref<RewardStateItemElement>> unknownFinds(const ExpeditionRecord& record) {
    std::vector<Ref<RewardStateItemElement>> finds(record.rewards.size());
    for (auto& find : finds) find = make<RewardStateItemElement>();
    return finds;
}

}  // namespace

ExpeditionUIState stateOf(const std::optional<Ref<const ExpeditionRecord>>& expedition) {
    if (!expedition) return ExpeditionUIState::Selection;
    // Exactly 0 seconds left already counts as finished.
    return (*expedition)->remainingSeconds() > 0 ? ExpeditionUIState::InProgress : ExpeditionUIState::Finish;
}

ExpeditionItemElement::ExpeditionItemElement(const Ref<const ExpeditionRecord>& record) {
    setCurrentState(record->rarity);
    duration_ = toTimerString(record->duration);
    list_.setSequence(unknownFinds(*record));
    setLeftClick([record] {
        // tellFailure returns true if there was a failure to tell, so the sound is heard only
        // after a start that worked.
        if (!tellFailure(expeditions().startExpedition(*record)))
            WidgetAudioManager::playOneShot("event:/Expedition/Leaves");
    });
}

std::string ExpeditionItemElement::toTimerString(TimeSpan span) {
    const auto& texts = *LocalizationInfoManager::instance();
    // Below one hour the hours are left out: 45 minutes and 30 seconds fill the short format with
    // 45 and 30, while 90 minutes fill the long one with 1, 30 and 0.
    if (span.totalHours() < 1) return formatText(texts.getTimerFormatString("MmSs"), span.minutes(), span.seconds());
    return formatText(texts.getTimerFormatString("HhMmSs"), span.hours(), span.minutes(), span.seconds());
}

ExpeditionUIPanel::ExpeditionUIPanel() {
    backButton_.setLeftClick([] { ExpeditionState::instance()->physicalBackButton(); });
    refreshButton_.setLeftClick([this] { onClickRefresh(); });
    confirmButton_.setLeftClick([this] { onConfirmButtonClicked(); });
    expeditionSelectionList_.setSequence(
        Observable::map(expeditions().expeditionRecordsSeq,
                        [](const Ref<const ExpeditionRecord>& record) { return make<ExpeditionItemElement>(record); }));
    timer_.setTimerFormatter(LocalizationInfoManager::instance()->getLocalizedTimerSpriteDisplay("clock3"));
    const auto& limits = *DailyLimitController::instance()->dailyLimitMap;
    const auto showRefreshes = [this](int left) { refreshCount_ = toText(left); };
    onDailyLimitChangeReg_ = Observable::monitorNewValue(limits, DailyLimitType::Expedition_resetList, showRefreshes);
    // Puts in the count for the start, with 0 if the map has no entry yet; the registration above
    // takes care of later changes.
    showRefreshes(limits.getOrElse(DailyLimitType::Expedition_resetList, 0));
    onExpeditionChangeReg_ =
        Observable::onAnyChange(*expeditions().activeExpeditionSeq, [this] { updateExpedition(); });
    updateExpedition();
    hidePanel();
}

void ExpeditionUIPanel::updateExpedition() {
    using enum ExpeditionUIState;
    const auto current = expeditions().activeExpeditionSeq->tryGetContent();
    const ExpeditionUIState state = stateOf(current);
    state_.setCurrentState(state);
    timerState_.setCurrentState(state);
    confirmButton_.setCurrentState(state);
    refreshButton_.setEnabled(state == Selection);
    // Speed 0 makes the land stand still instead of hiding it, so it passes by only while the
    // expedition is under way.
    bgAnimator_.setSpeed(state == InProgress ? 1 : 0);
    dragonModel_.setEnabled(state != Selection);
    dragonModel_.setAnimation(state == Selection ? "Idle" : state == InProgress ? "Move" : "Happy");
    // Without an expedition there is no rarity to go by, so the common land is shown.
    updateBackground(current ? (*current)->rarity : ExpeditionRarity::common);
    // Past this line current holds a record, which the double dereference below relies on.
    if (!current) return timer_.reset();
    const ExpeditionRecord& expedition = **current;
    info_.setCurrentState(expedition.rarity);
    if (state == InProgress) {
        // The clock is given the moment of expiry and not a number of seconds, so redrawing midway
        // doesn't lengthen the wait.
        timer_.start(expedition.expiryTime());
        return rewardList_.setSequence(unknownFinds(expedition));
    }
    timer_.reset();
    std::vector<Ref<RewardStateItemElement>> finds;
    for (const auto& reward : expedition.getRewards()) finds.push_back(make<RewardStateItemElement>(reward));
    rewardList_.setSequence(finds);
}

void ExpeditionUIPanel::updateBackground(ExpeditionRarity rarity) {
    Ref<const ExpeditionInfo> info;
    // A rarity without an entry leaves the previous pictures in place.
    if (!ExpeditionInfoManager::instance()->tryGetValue(rarity, info)) return;
    bgTexture_.setTexture(info->bgTexturePath);
    frontImage_.setSpriteName(info->fgSpriteName);
}

void ExpeditionUIPanel::onClickRefresh() {
    if (state_.currentState() != ExpeditionUIState::Selection) return;
    // The daily limit is charged first, and the routes are exchanged only if that worked. If it
    // didn't, an advertisement is offered.
    if (DailyLimitController::instance()->useDailyLimit(DailyLimitType::Expedition_resetList).hasException())
        RequestAdPopupUIPanel::instance()->inquire(DailyLimitType::Expedition_resetListAds)->onFailure(tellFailure);
    else
        tellFailure(expeditions().refreshExpedition());
}

void ExpeditionUIPanel::onConfirmButtonClicked() {
    // The controller takes seconds: 120 minutes times 60 make 7200.
    if (state_.currentState() == ExpeditionUIState::InProgress)
        expeditions().speedupExpedition(watchAdReduceTimeMins * 60)->onFailure(tellFailure);
    if (state_.currentState() != ExpeditionUIState::Finish) return;
    WidgetAudioManager::playOneShot("event:/Expedition/Returns");
    // Redeeming comes before showQueue, so that receipts it adds can be shown at once. Its outcome
    // is kept and a failure told after that.
    const auto redeemed = expeditions().redeemExpedition();
    Service<IReceipts>::get().showQueue();
    tellFailure(redeemed);
}

void ExpeditionState::showPanel(const Ref<StateParam>& param, HoardkeepState prevState) {
    UIPanelGameState::showPanel(param, prevState);
    // Looking at the screen settles the notifier, whatever state the expedition is in.
    NotifyController::instance()->deactivateNotifier(NotifyController::EXPEDITION);
}

}  // namespace Kelmar::inline Hoardkeep
