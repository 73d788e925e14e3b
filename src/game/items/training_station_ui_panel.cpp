/*
 * Runs the training screen as a set of pages, with goToState preparing the limit and the
 * candidates for each. picks_ is the shared centre: clicks and auto-select change it, and the
 * icons, the soul slots, the counter and the confirm button follow it through observers.
 * Confirming may first ask about lost levels, then calls transform or awaken, which let the
 * inventory do the work and show the result. awakenCleanUp drops the chosen kind, the picks and
 * the candidates between uses and on leaving.
 */
#include "game/items/training_station_ui_panel.h"

#include "core/format_text.h"
#include "game/items/portrait_popup_ui_panel.h"
#include "game/items/roster_popup_ui_panel.h"
#include "game/shell/audio_controller.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "observable/map/operators.h"
#include "observable/monitors.h"
#include "rules/flow/notify_controller.h"
#include "rules/flow/receipt_service.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

// Both the limit of picks for a transformation and the number of slots that the soul list is
// padded to.
constexpr int MAX_TRANSFORMATION_COUNT = 10;
constexpr float ANIMATION_DURATION = 4.5f;

InventoryController& inventory() { return *InventoryController::instance(); }
void tell(const Exception& error) { ConfirmationPopupUIPanel::instance()->inquireException(error); }

std::vector<Ref<const DragonItem>> available(const Ref<Seq<Ref<const DragonItem>>>& dragons) {
    std::vector<Ref<const DragonItem>> free;
    for (const auto& dragon : *dragons)
        if (dragon->place == Place::None) free.push_back(dragon);
    return free;
}

}  // namespace

SelectDragonUIIcon::SelectDragonUIIcon(const DragonItem& dragon, const Ref<ObservableSet<Guid>>& picks)
    : CharacterIconElement(*dragon.info()), itemID(dragon.itemID) {
    write("level", dragon.level);
    overlay_.setCurrentState(static_cast<Rarity>(dragon.info()->rarity));
    // The number is the position in picks_, so each icon has to look again after any change: when
    // the first of three picks is removed, the third goes from 3 to 2.
    const auto update = [this, picks] {
        setSelected(Observable::firstIndexOf(picks, [this](const Guid& pick) { return pick == itemID; }));
    };
    pickReg_ = Observable::onAnyChange(*picks, update);
    update();
}

void SelectDragonUIIcon::setSelected(int index) {
    overlay_.setEnabled(index >= 0);
    overlay_.write("count", toText(index + 1));
}

// The state tells whether the dragon is in the collection, not whether a kind is set. An empty
// portrait is inactive too; it differs by having neither model nor rarity.
void AwakenPortrait::setupPortrait(const DragonInfo& info) {
    const bool collected = GalleryController::instance()->collectionSet->contains(info.id);
    portraitRarity_.setCurrentState(static_cast<Rarity>(info.rarity));
    portraitRarity_.setEnabled(true);
    uiSpine_.setModel(info.uiModelName);
    setCurrentState(activeIf(collected));
}

void AwakenPortrait::resetPortrait() {
    portraitRarity_.setEnabled(false);
    uiSpine_.clearModel();
    setCurrentState(ActiveInactiveState::inactive);
}

void TrainingStationUIPanel::UseButton::unlock(bool open) {
    setInteractable(open);
    setCurrentState(activeIf(open));
    blocked.setEnabled(!open);
}

TrainingStationUIPanel::TrainingStationUIPanel() : sortButtons_(sortings_, Sorting::LVDOWN, [this] { onClickSort(); }) {
    const std::tuple<UIState, UseButton*, ButtonElement*> uses[] = {
        {UIState::awaken, &awakenButton_, &awakenPageButton_},
        {UIState::transformation, &transformationButton_, &transformationPageButton_},
        {UIState::talent, &talentButton_, &talentPageButton_}};
    const auto unlocked = GalleryController::instance()->unlockedAwakenVar;
    const auto unlock = [this](Awaken tier) {
        for (UseButton* use : {&awakenButton_, &transformationButton_, &talentButton_})
            use->unlock(tier > Awaken::Awaken0);
    };
    unlockReg_ = unlocked->explicitHandle(unlock);
    unlock(unlocked->getValue());
    // The array is gone after the constructor, so the handlers copy the state. The card opens the
    // real page, the page button just turns to that page of the tutorial.
    for (const auto& [state, use, page] : uses) {
        use->setLeftClick([this, state = state] { goToState(state); });
        page->setLeftClick([this, state = state] { goToTutorialState(state); });
    }
    tutorialButton_.setLeftClick([this] { goToState(UIState::tutorial); });
    cancelButton_.setLeftClick([this] { cancel(); });
    tutorialState_.attach(cancelButton_, "cancel");

    selectDragonPortrait_.setLeftClick([this] { selectAwakenDragon(); });
    autoSelectButton_.setLeftClick([this] { onClickAutoSelect(); });
    clearButton_.setLeftClick([this] { picks_->clear(); });
    confirmButton_.setLeftClick([this] { onClickConfirm(); });
    dragonList_.setSequence(dragonSeq_, [this](const Ref<const DragonItem>& dragon) {
        auto icon = make<SelectDragonUIIcon>(*dragon, picks_);
        icon->setLeftClick([this, id = icon->itemID] { onClickDragon(id); });
        return icon;
    });
    // Empty ids fill the row up to ten: three picks give three soul elements and seven
    // placeholders from setSoulSlot.
    const auto slots = Observable::padRight(
        picks_, [] { return Guid(); }, MAX_TRANSFORMATION_COUNT);
    soulList_.setSequence(
        Observable::enforceOrder(Observable::map(slots, [this](const Guid& dragon) { return setSoulSlot(dragon); })));
    picksReg_ = Observable::onAnyChange(*picks_, [this] { onPicksChanged(); });

    skipBtn_.setEnabled(false);
    awakenCleanUp();
}

// Pages

void TrainingStationUIPanel::showPanel() {
    UIPanelElement::showPanel();
    auto& notifiers = *NotifyController::instance();
    // Has to be read before the notifier is deactivated below. That happens even while the station
    // is still locked, when the player gets the selection page instead of the tutorial.
    const bool isNew = notifiers.notifierSet()->contains(NotifyController::TRAINING_STATION);
    const bool open = GalleryController::instance()->unlockedAwakenVar->getValue() > Awaken::Awaken0;
    goToState(isNew && open ? UIState::tutorial : UIState::selection);
    notifiers.deactivateNotifier(NotifyController::TRAINING_STATION);
}

void TrainingStationUIPanel::hidePanel() {
    // Cancels the timer of a running animation; otherwise showAwakenResult would bring up a
    // portrait after the player has left.
    skipBtnSchedule_.dispatch();
    dragonTalent_.resetPanel();  // or it would follow talents that another profile may not have
    UIPanelElement::hidePanel();
    awakenCleanUp();  // whoever was picked may be at work by the next time
}

void TrainingStationUIPanel::goToState(UIState state) {
    // Comes before the switch because setCandidates and, by way of setMaxDragonCount,
    // onPicksChanged read the current state to choose the hint and the rule for confirming.
    uiState_.setCurrentState(state);
    confirmButton_.setCurrentState(state);
    switch (state) {
        case UIState::awaken:
            setMaxDragonCount(inventory().awakenRequiredTowerCount());
            return setCandidates({});  // until the player has chosen a kind
        case UIState::transformation:
            setMaxDragonCount(MAX_TRANSFORMATION_COUNT);
            return setCandidates(available(inventory().dragonMap->values()));
        case UIState::talent:
            return dragonTalent_.resetPanel();
        case UIState::tutorial:
            goToTutorialState(UIState::awaken);
            return tween_.startTween(AnimatedUIPanelElement::SHOW_PANEL_TWEEN);
        case UIState::selection:
        case UIState::awakenAnimation:
            return;
    }
}

void TrainingStationUIPanel::goToTutorialState(UIState state) {
    tutorialState_.setCurrentState(state);
    scrollRect_.scrollToTop();
}

void TrainingStationUIPanel::cancel() {
    const UIState state = uiState_.currentState();
    // The animation is left through the skip button or its timer, both of which end in
    // showAwakenResult.
    if (state == UIState::awakenAnimation) return;
    if (state == UIState::selection) return DevStateMachine::instance()->goToState(HoardkeepState::UI_WorldMap);
    awakenCleanUp();
    goToState(UIState::selection);
}

// Picking dragons

void TrainingStationUIPanel::selectAwakenDragon() {
    // Without tabs the roster stays on the tier it is opened with, so the player can choose a kind
    // of Awaken0 alone. There is no handler for failure: closing the roster keeps the earlier kind
    // and picks.
    RosterPopupUIPanel::instance()
        ->inquire(1, Awaken::Awaken0, false)
        ->onSuccess([this](const Ref<const DragonInfo>& info) {
            // First, since it would wipe the new kind. dragonInfo_ in turn is set before
            // setCandidates, which reads it for the hint.
            awakenCleanUp();
            dragonInfo_ = info;
            selectDragonPortrait_.setupPortrait(*info);
            setCandidates(available(inventory().dragonIdGroup->at(info->id)));
        });
}

void TrainingStationUIPanel::setCandidates(const std::vector<Ref<const DragonItem>>& dragons) {
    dragonSeq_->replaceWith(dragons);
    // An empty list has two meanings: no kind chosen yet, which can be so on the awaken page
    // alone, or nobody of those asked for is free. The hint sits on emptyIcon_, so it is unseen
    // while there are candidates.
    const bool kindIsMissing = !dragonInfo_ && uiState_.currentState() == UIState::awaken;
    emptyHint_ = LocalizationKey(kindIsMissing ? "TrainingUI_ChooseKind" : "TrainingUI_NobodyFree").localized();
    emptyIcon_.setEnabled(dragons.empty());
    sortings_.setEnabled(!dragons.empty());
    autoSelectButton_.setInteractable(!dragons.empty());
    clearButton_.setInteractable(!dragons.empty());
}

void TrainingStationUIPanel::setMaxDragonCount(int count) {
    maxDragonCount_ = count;
    max_ = toText(count);
    // The confirm button depends on the limit as well, and picksReg_ reports changes of the picks
    // alone.
    onPicksChanged();
}

void TrainingStationUIPanel::onClickDragon(Guid dragon) {
    if (picks_->contains(dragon)) return picks_->remove(dragon);
    if (picks_->count() < maxDragonCount_) picks_->add(dragon);
}

void TrainingStationUIPanel::onClickAutoSelect() {
    for (const auto& dragon : *dragonSeq_) {
        // Earlier picks count towards the limit: with 3 of 10 taken, up to 7 more are added, in
        // the order shown.
        if (picks_->count() >= maxDragonCount_) return;
        if (!picks_->contains(dragon->itemID)) picks_->add(dragon->itemID);
    }
}

// Those that are picked stay in front, as they stand.
void TrainingStationUIPanel::onClickSort() {
    std::vector<Ref<const DragonItem>> picked, others;
    // Picked dragons keep their order in the list, which may differ from their pick numbers. With
    // A B C D shown and C picked, C leads and just A, B and D are sorted.
    for (const auto& dragon : *dragonSeq_) (picks_->contains(dragon->itemID) ? picked : others).push_back(dragon);
    others = TowerHelper::sortBy(std::move(others), sortButtons_.sortingMethod());
    picked.insert(picked.end(), others.begin(), others.end());
    dragonSeq_->replaceWith(picked);
}

void TrainingStationUIPanel::onPicksChanged() {
    const int count = picks_->count();
    const bool transforming = uiState_.currentState() == UIState::transformation;
    count_ = toText(count);
    // Transforming takes any number from 1 up, awakening exactly the required one: of 5 needed, 4
    // keep the button closed. The test for more than 0 matters while the limit is still 0, as 0 ==
    // 0 would open it.
    confirmButton_.setInteractable(transforming ? count > 0 : count > 0 && count == maxDragonCount_);
}

// A slot without a dragon keeps its place, unseen.
Ref<UIElement> TrainingStationUIPanel::setSoulSlot(Guid id) const {
    if (id == Guid()) {
        auto placeholder = make<UIElement>();
        placeholder->write("count", "");
        placeholder->setEnabled(false);
        return placeholder;
    }
    const auto& dragon = inventory().dragonMap->at(id);
    auto souls = make<SoulItemElement>(*dragon, dragon->dragonInfo()->soulCount());
    souls->rarity.setCurrentState(static_cast<Rarity>(dragon->info()->rarity));
    return souls;
}

void TrainingStationUIPanel::awakenCleanUp() {
    dragonInfo_ = {};
    selectDragonPortrait_.resetPortrait();
    picks_->clear();
    // Turns the buttons off but keeps the method, as new candidates come in the order of the
    // inventory until something sorts them.
    sortButtons_.reset();
    setCandidates({});
}

// Growing

// Nobody who has learned something goes unasked.
void TrainingStationUIPanel::onClickConfirm() {
    // A copy, because the reply to the question below may come later and transform clears picks_.
    const std::vector<Guid> dragons(picks_->begin(), picks_->end());
    const auto grow = [this, dragons] {
        if (uiState_.currentState() == UIState::awaken) awaken(dragons);
        // Cannot follow the line above in the same call: awaken moves on to awakenAnimation or, on
        // failure, stays where it is.
        if (uiState_.currentState() == UIState::transformation) transform(dragons);
    };
    // Ends up as the highest level among the picks, the earliest one on a tie. Levels 1, 7 and 4
    // ask about the 7; if all are at level 1, nothing is lost and grow runs at once.
    Ref<const DragonItem> best;
    for (const Guid& id : dragons)
        if (const auto& dragon = inventory().dragonMap->at(id); !best || dragon->level > best->level) best = dragon;
    if (!best || best->level == 1) return grow();
    const std::string question = LocalizationKey("Message_ConfirmLoseLevels").localized();
    ConfirmationPopupUIPanel::instance()
        ->inquireCustomMessage(introduction(*best->info()) + formatText(question, best->level), "Confirm",
                               ConfirmationType::Warning)
        ->onSuccess([grow](ConfirmationResponse response) {
            if (response == ConfirmationResponse::Confirm) grow();
        });
}

void TrainingStationUIPanel::transform(const std::vector<Guid>& dragons) {
    const auto souls = inventory().transformDragons(dragons);
    // A failure leaves the picks as they are, so the player can change them and try again.
    if (souls.hasException()) return tell(souls.exception());
    picks_->clear();
    setCandidates(available(inventory().dragonMap->values()));
    // With no picks left, this sorts the whole fresh list by the last method used.
    onClickSort();
    AudioController::instance()->playOneShot("event:/Moment/Rise");
    Service<IReceipts>::get().showQueue();
}

void TrainingStationUIPanel::awaken(const std::vector<Guid>& dragons) {
    const auto awakened = inventory().awakenDragon(dragons);
    if (awakened.hasException()) return tell(awakened.exception());
    // Before the cleanup, because the animation takes the old model from dragonInfo_, which
    // awakenCleanUp resets.
    playAwakenAnimation(awakened.value(), static_cast<int>(dragons.size()));
    awakenCleanUp();
}

void TrainingStationUIPanel::playAwakenAnimation(const Ref<const DragonInfo>& awakened, int copies) {
    awakenItem_.setModel(dragonInfo_->uiModelName);
    awakened_.setModel(awakened->uiModelName);
    awakenAniElement_.setAnimatorState("start");  // a skipped one would go on where it stopped
    awakenAniElement_.setParameter("towerCount", copies);
    // The button and the timer below lead to the same result. Whichever comes first shuts off the
    // other in showAwakenResult, so the dragon is introduced once.
    skipBtn_.setLeftClick([this, awakened] { showAwakenResult(awakened); });
    skipBtn_.setEnabled(true);
    skipBtnSchedule_ = SchedulerFactory::getScheduler()->addFrameTimeSchedule(
        ANIMATION_DURATION, [this, awakened] { showAwakenResult(awakened); });
    goToState(UIState::awakenAnimation);
}

void TrainingStationUIPanel::showAwakenResult(const Ref<const DragonInfo>& awakened) {
    skipBtnSchedule_.dispatch();
    skipBtn_.setEnabled(false);
    // dragonInfo_ is already empty by now, so the page behind the portrait asks for the next kind.
    goToState(UIState::awaken);
    PortraitPopupUIPanel::instance()->introduce(awakened);
}

}  // namespace Kelmar::inline Hoardkeep
