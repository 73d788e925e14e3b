/*
 * Shows the invasion: a map of the regions in two sizes, one region from near by, a shop, a
 * tutorial and a leaderboard, with goToState switching between them. Changes in the controller's
 * regionRecordMap pass through updateRegion into regionSeq_, from which both maps are drawn, while
 * the near view watches the record of its own region. Animations for newly cleared regions wait in
 * animationQueue_ until a map is on view. When the event timer ends, the data is fetched again. A
 * player without a user name is asked for one on opening.
 */
#include "game/campaigns/invasion_ui_panel.h"

#include "core/format_text.h"
#include "engine/log.h"
#include "game/items/select_dragon_popup_ui_panel.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "game/shell/input_text_popup_ui_panel.h"
#include "game/shell/loading_popup_ui_panel.h"
#include "observable/monitors.h"
#include "rules/flow/receipt_service.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/info_util.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/auto_save_controller.h"
#include "rules/texts/localization.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr char EGG_MODEL[] = "ui_egg";

InvasionController& invasion() { return *InvasionController::instance(); }
InvasionUIPanel& panel() { return *InvasionUIPanel::instance(); }
// Gives null if there is no record for the region, so the result has to be tested before use.
Ref<const RegionRecord> findRegion(int regionIndex) {
    const auto* region = invasion().regionRecordMap->tryGetValue(regionIndex);
    return region ? *region : Ref<const RegionRecord>();
}
void showEgg(UISpineModelElement& egg) {
    egg.setModel(EGG_MODEL);
    // One model serves for every egg; the skin of the current wave makes the difference.
    egg.setSkin(invasion().waveInfo().eggSkin);
}

RegionUIState stateOf(const RegionRecord& region) {
    // The event is asked before the region's own flag. After the end a cleared region is therefore
    // Inactive and not Cleared, and during preparation the cleared flag isn't looked at.
    if (region.state == RegionState::NoInvasion || invasion().invasionEnded()) return RegionUIState::Inactive;
    if (invasion().isPreparation()) return RegionUIState::Preparation;
    return region.cleared ? RegionUIState::Cleared : RegionUIState::Active;
}

}  // namespace

// A region on the map

RegionItemUI::RegionItemUI(const RegionRecord& region) : StateControl(stateOf(region)) {
    using enum RegionUIState;
    // Only the index is kept, because the record is replaced with each update while the index goes
    // on naming the same region.
    regionButton_.setLeftClick([index = region.regionIndex] { panel().setUpRegionDetails(index); });
    const bool waiting = currentState() == Preparation, dragons = !region.dragonList.empty();
    eggFrame_.setCurrentState(region.state);
    // A cleared or inactive region keeps its frame only while dragons are stationed there.
    eggFrame_.setEnabled(waiting || currentState() == Active || dragons);
    bossIcon_.setEnabled(region.state == RegionState::HeavyInvasion && !region.cleared);
    preparationIcon_.setEnabled(waiting && !dragons);
    dragonSpine_.setEnabled(dragons);
    if (dragons) {
        // The first dragon in the list stands for the whole group. It has to be in dragonMap,
        // since at has nothing to give otherwise.
        const auto leader = InventoryController::instance()->dragonMap->at(region.dragonList.front());
        dragonSpine_.setModel(leader->info()->uiModelName);
        dragonSpine_.playAnimation(invasion().activeInvasion() && !region.cleared ? "Attack" : "Idle", true);
    } else if (currentState() == Active) {
        // The egg is seen only where no dragon is: an active region with dragons shows their
        // leader instead.
        showEgg(eggSpine_);
    }
}

// A region from near by

RegionStationedDragonElement::RegionStationedDragonElement(const Guid& dragon) : StateControl(activeIf(dragon)) {
    // setRegion passes an empty Guid for a free place, and then there is no dragon to look up.
    if (!dragon) return;
    icon_.setContent(make<CharacterIconElement>(*InventoryController::instance()->dragonMap->at(dragon)->info()));
}

InvasionRegionUI::InvasionRegionUI() {
    cancelBtn_.setLeftClick([this] { onClickClose(); });
    deployBtn_.setLeftClick([this] { onClickDeploy(); });
    progressTimer_.setTimerFormatter(LocalizationInfoManager::instance()->getLocalizedTimerSpriteDisplay("clock2"));
    // Between two updates of the record this callback keeps the egg figures moving; the next one
    // puts them at their end.
    progressTimer_.setTimeChangeCallback([this](float secondsLeft) { onProgressTimerChange(secondsLeft); });
    progressTimer_.setTimeUpCallback([this] { onProgressTimerUp(); });
}

void InvasionRegionUI::showRegion(int regionIndex) {
    // The contents are set before the tween starts, so the region shown before isn't seen moving
    // in.
    setupPanel(regionIndex);
    tween_.startTween(AnimatedUIPanelElement::SHOW_PANEL_TWEEN);
}

void InvasionRegionUI::setupPanel(int regionIndex) {
    // The timer callbacks and both buttons work on this index, so it is set before anything below
    // can lead to them.
    currentRegionIndex_ = regionIndex;
    const InvasionRegionInfo& info = InvasionRegionInfoManager::instance()->get(regionIndex);
    regionName_ = info.regionName.localized();
    // Hidden first and shown again only in the last line. Quiet and cleared regions return before
    // that and so show no reward.
    reward_.setEnabled(false);
    const bool invaded = findRegion(regionIndex) && !invasion().invasionEnded();
    dragonUIList_.setEnabled(invaded);
    // The assignment replaces the registration for the region shown before. Were both kept,
    // updates of the former region would be drawn into this view.
    onRegionRecordUpdated_ = Observable::monitorUpdateOnly(
        *invasion().regionRecordMap, regionIndex,
        [this](const Ref<const RegionRecord>& record, const Ref<const RegionRecord>&) { setRegion(*record); });
    if (!invaded) return setUpQuietRegion();
    // The damage is settled before the record is fetched for display, since the controller may put
    // a new record in place of the one just tested.
    invasion().dealEggDamage(regionIndex);
    const auto region = findRegion(regionIndex);
    showEgg(eggSpine_);
    egg_.setEnabled(true);
    setRegion(*region);
    // A cleared region goes straight to the picture that the countdown ends with: egg dead, bar
    // full, all eggs hatched.
    if (region->cleared) return onProgressTimerUp();
    std::vector<std::string> arguments;
    InfoUtil::parseCommand<RewardType>(invasion().waveInfo().reward(region->state), arguments);
    // The second argument of the reward command is the amount, and at throws if the command has
    // fewer than two. An amount of 10 with a multiplier of 2 is shown as 20.
    rewardAmount_ = InfoUtil::parseAmount(arguments.at(1)) * InvasionController::getRewardMultiplier();
    reward_.setEnabled(true);
}

void InvasionRegionUI::setUpQuietRegion() {
    const auto& texts = *LocalizationInfoManager::instance();
    eggDetails_.setCurrentState(ActiveInactiveState::active);
    for (auto* figure : {&totalDps_, &eggHatchPerHour_, &eggHealth_, &eggHatched_, &eggCount_}) *figure = "0";
    dragonCount_ = formatText(texts.getString("InvasionUI_Region_DragonCount"), 0);
    // There is no egg count to divide by here, so the bar is filled directly.
    currentFill_.setFill(1);
    currentEggCount_ = 0;
    egg_.setEnabled(false);
    // The clock may still be counting for the region shown before, and its callbacks would write
    // over the figures set here.
    progressTimer_.pause();
    progressTimer_.setEnabled(false);
    progressTimerText_ = texts.getString("InvasionUI_Region_NoInvasion");
    deployBtn_.setInteractable(false);
}

void InvasionRegionUI::setRegion(const RegionRecord& record) {
    const auto& texts = *LocalizationInfoManager::instance();
    const bool preparation = invasion().isPreparation();
    eggDetails_.setCurrentState(preparation ? ActiveInactiveState::inactive : ActiveInactiveState::active);
    // Stops the former countdown while the figures change. A new one starts at the end of this
    // method, and only if the region is being fought over and can be won.
    progressTimer_.pause();
    totalDps_ = record.totalDps.toString();
    dragonCount_ = formatText(texts.getString("InvasionUI_Region_DragonCount"), record.dragonList.size());
    std::vector<Ref<RegionStationedDragonElement>> places;
    for (const Guid& dragon : record.dragonList) places.push_back(make<RegionStationedDragonElement>(dragon));
    // Free places fill the row up to the region's limit: 3 dragons with a limit of 5 give 3 icons
    // and 2 free places. Dragons beyond the limit would still be shown.
    const int maxDragon = InvasionRegionInfoManager::instance()->get(record.regionIndex).maxDragon;
    while (static_cast<int>(places.size()) < maxDragon) places.push_back(make<RegionStationedDragonElement>(Guid()));
    dragonUIList_.setSequence(places);
    deployBtn_.setInteractable(true);
    // The eggs left are the remaining hit points divided by those of one egg: 900 by 100 gives 9.
    // An egg with 0 hit points gives 0 and avoids the division. The initial count stays as the
    // base for the countdown, while the current one shrinks.
    initialEggCount_ = currentEggCount_ = record.eggHp > 0 ? BigInt(record.currentTotalEggHp / record.eggHp) : 0;
    // Before the invasion begins the strength of the eggs is kept back behind question marks. The
    // return skips the real figures and the countdown.
    if (preparation) {
        for (auto* figure : {&eggHatchPerHour_, &eggHealth_}) *figure = "?";
        for (auto* figure : {&eggHatched_, &eggCount_}) *figure = "";
        return progressTimer_.setEnabled(false);
    }
    eggHealth_ = BigIntHelper::toDisplayString(record.eggHp);
    eggHatchPerHour_ = record.eggHatchPerHour().toString();
    eggCount_ = BigIntHelper::toDisplayString(record.eggCount);
    showHatched(record);
    const bool fighting = !record.totalDps.isZero() && !record.cleared;
    progressTimer_.setEnabled(fighting);
    if (!fighting) return;
    // The maximum date marks a region that the present dragons won't clear. There is no end to
    // count down to, so a text is shown and the timer isn't started.
    if (record.expectedClearTime == DateTime::maximum()) {
        progressTimerText_ = texts.getString("InvasionUI_Region_InsufficientForce");
        return;
    }
    // onProgressTimerChange divides by this value, so it is set before the timer starts, and the
    // timer starts only if it is above 0. With no time left the end is shown at once.
    totalTimerSeconds_ = record.timeUntilWin().totalSeconds();
    totalTimerSeconds_ > 0 ? progressTimer_.start(totalTimerSeconds_) : onProgressTimerUp();
}

void InvasionRegionUI::showHatched(const RegionRecord& record) {
    // Counts the eggs that are no longer left. With 50 eggs in all and 20 left, 30 are hatched and
    // the bar stands at 0.6.
    const BigInt hatched = record.eggCount - currentEggCount_;
    currentFill_.setFill(BigIntFloat::divideToFloat01(hatched, record.eggCount));
    eggHatched_ = BigIntHelper::toDisplayString(hatched);
}

void InvasionRegionUI::onProgressTimerChange(float secondsLeft) {
    const auto region = findRegion(currentRegionIndex_);
    // The record may be gone or cleared while the clock still runs. The clock is then paused, so
    // that it doesn't call again, and the end is shown early.
    if (!region || region->cleared) {
        progressTimer_.pause();
        return onProgressTimerUp();
    }
    // The eggs left shrink evenly with the time: of 40 eggs at the start, with 15 of 60 seconds
    // left, the share is 0.25 and 10 remain. The clamp keeps the share from leaving 0 to 1 if the
    // timer overshoots. Only the display changes, not the record.
    const double left = std::clamp(secondsLeft / totalTimerSeconds_, 0.0, 1.0);
    currentEggCount_ = BigInt(BigIntFloat(initialEggCount_) * BigIntFloat(left));
    showHatched(*region);
}

void InvasionRegionUI::onProgressTimerUp() {
    progressTimer_.setEnabled(false);
    eggSpine_.playAnimation("Dead", false);
    // All eggs count as hatched now, without waiting for the record to say so. If there is no
    // record, the last number stays.
    if (const auto region = findRegion(currentRegionIndex_))
        eggHatched_ = BigIntHelper::toDisplayString(region->eggCount);
    currentFill_.setFill(1);
}

void InvasionRegionUI::clearModels() {
    eggSpine_.clearModel();
    egg_.setEnabled(false);
    // Ends the watch on the region, so that later updates don't redraw a view that has been left.
    onRegionRecordUpdated_ = {};
}

void InvasionRegionUI::onClickClose() {
    // The watch is dropped before the damage is dealt, so an update that this causes no longer
    // reaches the closing view. The map behind it still gets the newer record.
    clearModels();
    if (findRegion(currentRegionIndex_)) invasion().dealEggDamage(currentRegionIndex_);
    panel().onClickCancel();
}

void InvasionRegionUI::onClickDeploy() {
    const auto region = findRegion(currentRegionIndex_);
    if (!region) return;
    const auto& inventory = *InventoryController::instance();
    SelectDragonPopupUIPanel::Dragons there, free;
    // The dragons already stationed here go in as the present choice, those from
    // availableDragonMap as the ones that can be added.
    for (const Guid& dragon : region->dragonList) there.push_back(inventory.dragonMap->at(dragon));
    for (const auto& [id, dragon] : *inventory.availableDragonMap) free.push_back(dragon);
    const int maxDragon = InvasionRegionInfoManager::instance()->get(currentRegionIndex_).maxDragon;
    auto& picker = *SelectDragonPopupUIPanel::instance();
    // The index is copied into the callback, so the choice goes to the region it was made for even
    // if another is shown by then.
    picker.inquire(maxDragon, there, free, true, false)
        ->onSuccess([&picker, index = currentRegionIndex_](const SelectDragonPopupUIPanel::Dragons& chosen) {
            invasion().regionSelectTower(index, chosen);
            picker.cleanUpAndHide();
        });
}

// The whole screen

InvasionUIPanel::InvasionUIPanel() {
    using enum InvasionUIState;
    cancelBtn_.setLeftClick([this] { onClickCancel(); });
    tutorialBtn_.setLeftClick([this] { goToState(tutorial); });
    shopButton_.setLeftClick([this] { goToState(shop); });
    leaderboardButton_.setLeftClick([this] { goToState(leaderboard); });
    overview_.mapButton.setLeftClick([this] { goToState(expanded); });
    // Both maps draw on the same regionSeq_, so an index means the same region in either list.
    // playRewardAnimations relies on that.
    for (auto* list : {&overview_.list, &expanded_.list})
        list->setSequence(Observable::map(
            regionSeq_, [](const Ref<const RegionRecord>& region) { return make<RegionItemUI>(*region); }));

    // Each kind of change leads to updateRegion. It looks the record up by itself, so it also
    // copes with a region whose record is gone.
    regs_ += BulkChangeExtension::register_(
        *invasion().regionRecordMap, [this](int index, const Ref<const RegionRecord>&) { updateRegion(index); },
        [this](int index, const Ref<const RegionRecord>&) { updateRegion(index); },
        [this](int index, const Ref<const RegionRecord>& now, const Ref<const RegionRecord>& before) {
            updateRegion(index);
            // Only the step from uncleared to cleared counts. Otherwise each later update of a
            // cleared region would play the animation again.
            if (now->cleared && !before->cleared) enqueueInvasionRewardAnimation(index);
        });
    const auto showEvent = [this] {
        // All regions are drawn anew, because stateOf also asks whether the event is in
        // preparation or over, and that can change without any change to a region's record.
        for (int index = 0; index < InvasionRegionInfoManager::instance()->count(); ++index) updateRegion(index);
        score_ = invasion().invasionRecordSeq->content()->score;
        setUpTimer();
    };
    regs_ += Observable::onAnyChange(*invasion().invasionRecordSeq, showEvent);
    // The registrations answer to changes, so the first contents are filled in by hand, here and
    // for the two displays below.
    showEvent();
    const auto showCleared = [this] { cleared_ = invasion().clearedRegionCountSeq->content(); };
    regs_ += Observable::onAnyChange(*invasion().clearedRegionCountSeq, showCleared);
    showCleared();
    const auto showTokens = [this](const BigInt& tokens) { token_ = BigIntHelper::toDisplayString(tokens); };
    const auto& balances = *UserProfileController::instance()->currencyMap;
    regs_ += Observable::monitorNewValue(balances, CurrencyType::InvasionToken, showTokens);
    showTokens(balances.getOrElse(CurrencyType::InvasionToken, 0));
    hidePanel();
}

// Keeps a region's place in regionSeq_ equal to its index: region 3 in an empty list first adds
// blanks for 0 to 3 and then fills the last. A region without a record gets a blank one, so the
// places after it don't move.
void InvasionUIPanel::updateRegion(int regionIndex) {
    while (regionSeq_->count() <= regionIndex) regionSeq_->add(std::make_shared<RegionRecord>(regionSeq_->count()));
    const auto region = findRegion(regionIndex);
    regionSeq_->update(regionIndex, region ? region : Ref<const RegionRecord>(make<RegionRecord>(regionIndex)));
}

void InvasionUIPanel::showPanel() {
    // Opening begins with the overview, whichever view was left, and plays the animations still
    // waiting.
    goToState(InvasionUIState::overview);
    const auto& statistics = *StatisticController::instance();
    if (statistics.getStatistic<std::string>(StatisticController::USERNAME).empty()) requestUsername();
    UIPanelElement::showPanel();
}

void InvasionUIPanel::goToState(InvasionUIState state) {
    switch (state) {
        case InvasionUIState::overview:
            playRewardAnimations(overview_.list);
            break;
        case InvasionUIState::expanded:
            playRewardAnimations(expanded_.list);
            break;
        // Nothing is played here, as no map is on view; what is waiting stays in the queue until
        // one is opened.
        case InvasionUIState::region:
            break;
        case InvasionUIState::shop:
            shop_.showShop();
            break;
        case InvasionUIState::tutorial:
            tutorial_.showTutorial();
            break;
        case InvasionUIState::leaderboard:
            leaderboard_.refresh();
            leaderboard_.showLeaderBoard();
            break;
    }
    // Set last, so that the new view is prepared before it appears.
    state_.setCurrentState(state);
}

void InvasionUIPanel::setUpRegionDetails(int regionIndex) {
    goToState(InvasionUIState::region);
    region_.showRegion(regionIndex);
}

void InvasionUIPanel::onClickCancel() {
    // Goes back one view at a time: from a region to the expanded map, from there and from shop,
    // tutorial or leaderboard to the overview, and from the overview out of the screen. The close
    // button of a region ends up here too.
    if (state_.currentState() == InvasionUIState::overview) return InvasionState::instance()->physicalBackButton();
    goToState(state_.currentState() == InvasionUIState::region ? InvasionUIState::expanded : InvasionUIState::overview);
}

void InvasionUIPanel::enqueueInvasionRewardAnimation(int regionIndex) {
    // A region waits in the queue only once, however often it is reported before a map is opened.
    if (std::ranges::find(animationQueue_, regionIndex) == animationQueue_.end())
        animationQueue_.push_back(regionIndex);
    if (state_.currentState() == InvasionUIState::overview) playRewardAnimations(overview_.list);
    if (state_.currentState() == InvasionUIState::expanded) playRewardAnimations(expanded_.list);
}

void InvasionUIPanel::playRewardAnimations(UISequence<RegionItemUI>& list) {
    // The exchange empties the queue before the first animation plays, so a region reported
    // meanwhile joins a fresh queue and doesn't disturb the loop.
    for (const int regionIndex : std::exchange(animationQueue_, {}))
        list.sequence()->at(regionIndex)->playTokenAnimation();
    // Runs even if no animation was waiting, so opening a map also brings up receipts from
    // elsewhere.
    Service<IReceipts>::get().showQueue();
}

void InvasionUIPanel::setUpTimer() {
    constexpr double shortest = 60;  // when the next event is late, the backend isn't asked again and again
    // A countdown of 5 seconds, or one that has already passed, becomes 60; 300 stays 300.
    const double seconds = std::max(invasion().getCountDownDate().totalSeconds(), shortest);
    engine::Log::warning(formatText("Setup Timer calling: ts: {0}", seconds));
    timerState_.setCurrentState(invasion().activeInvasion() ? ActiveInactiveState::active
                                                            : ActiveInactiveState::inactive);
    timer_.setTimeUpCallback([this] { onTimerUp(); });
    timer_.start(seconds);
}

void InvasionUIPanel::onTimerUp() {
    engine::Log::warning("OnTimerUp calling:");
    invasion().refreshInvasionData()->onComplete([this](const Validation<bool>& newer) {
        // The timer is set again here only if the refresh failed or brought nothing newer. With
        // newer data, the change of invasionRecordSeq calls setUpTimer through showEvent. The
        // exception is tested first, as there is no value to read after a failure.
        if (newer.hasException() || !newer.value()) setUpTimer();
    });
}

void InvasionUIPanel::requestUsername() {
    constexpr int maxLength = 25;
    const auto& texts = *LocalizationInfoManager::instance();
    const auto name =
        InputTextPopupUIPanel::instance()->inquire(maxLength, texts.getString("InvasionUI_UserName_Title"),
                                                   texts.getString("InvasionUI_UserName_Description"), false);
    // Leaving the input without a name leaves the invasion as well.
    name->onFailure([](const Exception&) { InvasionState::instance()->physicalBackButton(); });
    name->onSuccess([this](const std::string& text) {
        // This popup stays up through both the renaming and the saving, so each way to an end has
        // to close it: the refusal below and saveUsername.
        LoadingPopupUIPanel::instance()->inquire("LoadingLabel_Connecting");
        const auto accepted = PlayFabController::instance()->updatePlayerDisplayName(text);
        accepted->onSuccess([this](const std::string& accepted) { saveUsername(accepted); });
        accepted->onFailure([this](const Exception& error) {
            constexpr int taken = 1058, unfit = 1234;
            LoadingPopupUIPanel::instance()->cleanUpAndHide();
            const auto* refusal = error.as<TorqPlayFabException>();
            // An error of another kind gets code 0, which matches neither constant and so leads to
            // the general message.
            const int code = refusal ? refusal->errorCode : 0;
            ConfirmationPopupUIPanel::instance()
                ->inquire(code == taken   ? "Message_ErrorDuplicatedUsername"
                          : code == unfit ? "Message_ErrorInvalidUsername"
                                          : "Message_ServerErrorInternalError",
                          "OK", ConfirmationType::Error)
                ->onSuccess([this](ConfirmationResponse) { requestUsername(); });
        });
    });
}

void InvasionUIPanel::saveUsername(const std::string& name) {
    // Reached only after the name was accepted, and it stores the name as it came back, not as it
    // was typed. From now on showPanel finds it and doesn't ask again.
    StatisticController::instance()->setStatistic(StatisticController::USERNAME, name);
    AutoSaveController::instance()->save(false)->onComplete([this](const Validation<bool>& saved) {
        LoadingPopupUIPanel::instance()->cleanUpAndHide();
        if (!tellFailure(saved)) engine::Log::warning("saving worked");
        // The tutorial follows even if saving failed: the failure has been told, and the name is
        // already in the statistics.
        goToState(InvasionUIState::tutorial);
    });
}

void InvasionState::showPanel(const Ref<StateParam>& param, HoardkeepState prevState) {
    UIPanelGameState::showPanel(param, prevState);
    // The schedule begins anew each time the screen is shown, once the panel is up.
    InvasionController::instance()->restartDamageSchedule();
}

}  // namespace Kelmar::inline Hoardkeep
