/*
 * Shows the bounty missions as posters beside the tickets that a fight costs, and leads from a
 * poster to the fight. A tap checks for a ticket and lets the player choose dragons; only then is
 * the ticket spent and the combat state entered with the dragons and the difficulty. Ticket count,
 * maximum and countdown are read anew on opening, when the daily limit changes and when the
 * countdown ends. If a ticket or a refresh can't be had, an advertisement is offered.
 */
#include "game/campaigns/bounty_mission_ui_panel.h"

#include "game/account/request_ad_popup_ui_panel.h"
#include "game/campaigns/bounty_combat_states.h"
#include "game/items/select_dragon_popup_ui_panel.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "observable/monitors.h"
#include "rules/items/inventory_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr auto tickets = DailyLimitType::BountyMission_tickets;

BountyMissionController& bounties() { return *BountyMissionController::instance(); }
DailyLimitController& limits() { return *DailyLimitController::instance(); }

void offerAdvertisement(DailyLimitType type) {
    RequestAdPopupUIPanel::instance()->inquire(type)->onFailure(
        [](const Exception& error) { ConfirmationPopupUIPanel::instance()->inquireException(error); });
}

}  // namespace

BountyMissionItemUI::BountyMissionItemUI(const BountyMissionRecord& record) {
    const BountyMissionItemInfo mission = record.missionInfo();
    // Difficulty and dragon limit are copied into the callback, since mission ends with this
    // constructor and the button is clicked long after.
    startButton_.setLeftClick(
        [difficulty = record.difficulty, maxAgent = mission.maxAgent] { onClickStartButton(difficulty, maxAgent); });
    eggSprite_.setSpriteName(mission.spriteName);
    flag_.setCurrentState(record.difficulty);
    flag_.write("difficulty", record.info()->displayDifficulty.localized());
    write("mission", mission.displayMissionName.localized());
    write("duration",
          LocalizationInfoManager::instance()->localizedTimerFormatter(TimeSpan::fromSeconds(mission.fightDuration)));
    write("diffVal", BountyMissionController::getEggHP(mission).toString());
    std::vector<Ref<RewardItemElement>> rewards;
    for (const auto& reward : record.getRewards()) rewards.push_back(make<RewardItemElement>(reward));
    rewardList_.setSequence(rewards);
}

void BountyMissionItemUI::onClickStartButton(Difficulty difficulty, int maxAgent) {
    // The ticket is only looked at here and not yet spent, so backing out of the dragon choice
    // costs nothing.
    if (limits().dailyLimitMap->at(tickets) < 1) return offerAdvertisement(DailyLimitType::BountyMission_ticketsAds);
    const auto all = InventoryController::instance()->dragonMap->values();
    SelectDragonPopupUIPanel::instance()
        ->inquire(maxAgent, {}, {all->begin(), all->end()}, true, false)
        ->onSuccess(
            [difficulty](const SelectDragonPopupUIPanel::Dragons& dragons) { startMission(difficulty, dragons); });
}

void BountyMissionItemUI::startMission(Difficulty difficulty, const std::vector<Ref<const DragonItem>>& dragons) {
    // The order matters: with no dragons chosen, useTicket isn't called and no ticket is lost. A
    // refused ticket ends the same way, with the popup closed and no fight begun.
    if (dragons.empty() || bounties().useTicket().hasException())
        return SelectDragonPopupUIPanel::instance()->cleanUpAndHide();
    BountyMissionState::instance()->goToState(HoardkeepState::BountyCombatInitialization,
                                              make<BountyCombatInitializationStateParam>(dragons, difficulty));
}

BountyMissionUIPanel::BountyMissionUIPanel() {
    refreshBtn_.setLeftClick([] { onClickRefreshBtn(); });
    backBtn_.setLeftClick([] { BountyMissionState::instance()->physicalBackButton(); });
    bountyTicketTimer_.setTimerFormatter(LocalizationInfoManager::instance()->getLocalizedTimerSpriteDisplay("clock"));
    // The end of one countdown leads to the next: countTickets settles what is due, then
    // showTickets starts the clock again or stops it at the maximum.
    bountyTicketTimer_.setTimeUpCallback([this] { countTickets(); });
    dailyLimitReg_ += Observable::monitorNewValue(*limits().dailyLimitMap, DailyLimitType::BountyMission_resetList,
                                                  [this](int left) { refreshCount_ = left; });
    dailyLimitReg_ += Observable::monitorNewValue(*limits().dailyLimitMap, tickets, [this](int) { showTickets(); });
}

void BountyMissionUIPanel::showPanel() {
    countTickets();
    bountyMissionList_.setSequence(Observable::map(
        bounties().bountyMissionRecordMap->values(),
        [](const Ref<const BountyMissionRecord>& record) { return make<BountyMissionItemUI>(*record); }));
    UIPanelElement::showPanel();
}

void BountyMissionUIPanel::hidePanel() {
    UIPanelElement::hidePanel();
    // An empty list takes the place of the mapped one and lets the posters go; showPanel makes
    // them anew from the records.
    bountyMissionList_.setSequence(std::vector<Ref<BountyMissionItemUI>>());
}

void BountyMissionUIPanel::countTickets() {
    // What the elapsed time has earned must be settled before the counts are read, or the older
    // number would be shown.
    bounties().calculateCountDownReward();
    showTickets();
}

void BountyMissionUIPanel::showTickets() {
    remaining_ = limits().dailyLimitMap->at(tickets);
    max_ = DailyLimitInfoManager::instance()->getBuffedDailyLimit(tickets);
    const bool full = limits().isDailyLimitMaxed(tickets);
    bountyTicketTimer_.setEnabled(!full);
    // At the maximum there is no next ticket to wait for, so the clock is hidden and paused. Below
    // it, the clock gets the seconds from the synchronized time to the next ticket.
    if (full)
        bountyTicketTimer_.pause();
    else
        bountyTicketTimer_.start(SynchronizedTime::timeUntil(BountyMissionController::nextTicketTime()).totalSeconds());
}

void BountyMissionUIPanel::onClickRefreshBtn() {
    // A refresh that comes back with an exception leads to the advertisement; one that works needs
    // nothing more here.
    if (bounties().refreshBountyMission().hasException())
        offerAdvertisement(DailyLimitType::BountyMission_resetListAds);
}

void BountyMissionState::showPanel(const Ref<StateParam>& param, HoardkeepState prevState) {
    UIPanelGameState::showPanel(param, prevState);
    // Opening the screen is enough to settle the notifier, whether or not a fight follows.
    NotifyController::instance()->deactivateNotifier(NotifyController::BOUNTY_MISSION);
}

}  // namespace Kelmar::inline Hoardkeep
