/*
 * Builds the list of missions and lets the player claim the present one. Opening the panel fills
 * the rows from the controller's current mission, and later changes of that value go through the
 * same showMissions, which adds missing rows and tells each one how far it is from the present
 * mission. A claim only calls the controller; the rows follow when the current mission changes.
 * Closing drops the registration and the rows, so the next opening makes them anew.
 */
#include "game/goals/main_mission_ui_panel.h"

#include "core/format_text.h"
#include "core/scheduling/scheduler.h"
#include "rules/flow/receipt_service.h"

namespace Kelmar::inline Hoardkeep {
namespace {

const std::vector<Ref<const MainMissionInfo>>& allMissions() { return MainMissionInfoManager::instance()->allValues(); }

// An UnlockWorld text gets the parameter as its first argument; other texts get the value first
// and the parameter second.
std::string describe(const MainMissionInfo& mission) {
    const std::string text = mission.description.localized();
    // Which world it is about, in place of the target or after it.
    if (mission.type == MainMissionType::UnlockWorld) return formatText(text, mission.parameter());
    return formatText(text, mission.value, mission.parameter());
}

}  // namespace

MainMissionItemElement::MainMissionItemElement(const MainMissionInfo& mission) : missionId_(mission.missionId) {
    number_ = mission.missionId;
    title_ = mission.title.localized();
    description_ = describe(mission);
    reward_.setContent(make<RewardItemElement>(mission.getReward()));
    setCurrentState(ClaimState::Normal);
    nextMissionLine_.setEnabled(false);
    claimButton_.setActive(false);
    claimButton_.setLeftClick([this] { onClaimButtonClicked(); });
}

// The button is set before the early return, because a mission can become cleared while its row
// stays Current. True means that the state changed, and with it the template that the list picks
// for the row.
bool MainMissionItemElement::updateMissionState(int ahead, bool cleared) {
    const bool claimable = ahead == 0 && cleared;
    if (claimable != claimButton_.active()) claimButton_.setActive(claimable);
    const ClaimState state = ahead < 0 ? ClaimState::Claimed : ahead == 0 ? ClaimState::Current : ClaimState::Normal;
    if (state == currentState()) return false;
    // The last mission has no line to a next one. A new row that stays Normal has returned above
    // and keeps its line off.
    nextMissionLine_.setEnabled(missionId_ < static_cast<int>(allMissions().size()));
    setCurrentState(state);
    return true;
}

void MainMissionItemElement::onClaimButtonClicked() {
    if (!claimButton_.active()) return;  // a second tap would claim the next mission
    const auto claimed = MainMissionController::instance()->claimReward();
    if (claimed.hasException())
        Service<IPopups>::get().inquireException(claimed.exception());
    else
        Service<IReceipts>::get().showQueue();
}

MainMissionUIPanel::MainMissionUIPanel() {
    backButton_.setLeftClick([] { MainMissionState::instance()->physicalBackButton(); });
    missionList_.setSequence(missions_);
}

void MainMissionUIPanel::showPanel() {
    AnimatedUIPanelElement::showPanel();
    const auto& current = MainMissionController::instance()->currentMission;
    showMissions(current->getValue());
    currentReg_ = current->explicitHandle([this](const auto& mission) { showMissions(mission); });
}

// Nobody sees the rows until the screen opens again, and then perhaps in another language.
void MainMissionUIPanel::hidePanel() {
    // The registration goes first, so that no change of mission refills the emptied list.
    currentReg_ = {};
    missions_->clear();
    AnimatedUIPanelElement::hidePanel();
}

void MainMissionUIPanel::showMissions(const Ref<const MainMissionRecord>& current) {
    const int last = static_cast<int>(allMissions().size());
    // With 10 missions and number 4 present, 5 rows are shown. With no present mission it counts
    // as 11, so all 10 are shown and all end up Claimed.
    const int present = current ? current->missionId : last + 1, shown = std::min(present + 1, last);
    const bool cleared = current && current->cleared();
    if (missions_->count() < shown || !current)  // the present one is in view, once the rows have their heights
        SchedulerFactory::getScheduler()->addFrameTimeSchedule(0.1f, [this] { scrollRect_.scrollToBottom(); });
    top_.setEnabled(!current);
    while (missions_->count() < shown)
        missions_->add(make<MainMissionItemElement>(*allMissions()[static_cast<std::size_t>(missions_->count())]));
    // Row i stands for mission i + 1, so ids have to run from 1 without gaps. With 4 present,
    // index 2 gives -1, index 3 gives 0 and index 4 gives 1.
    for (int i = 0; i < missions_->count(); ++i)
        if (const auto mission = missions_->at(i); mission->updateMissionState(i + 1 - present, cleared))
            missions_->update(i, mission);
}

}  // namespace Kelmar::inline Hoardkeep
