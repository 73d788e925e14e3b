/*
 * Fills the treehouse screen with rooms and a random draw of the player's dragons, and reacts to
 * building work. On opening, rollModels shuffles the dragons' model names and drawModel hands them
 * out one at a time, so a dragon gets one place at most. moveIn appends a drawn model to
 * modelSeq_; one group derived from it counts who lives in a room, a second one feeds the room's
 * element. The room buttons call the controller, and a changed record in treehouseMap yields a new
 * element. hidePanel must empty the lists, because rollModels appends to them.
 */
#include "game/items/treehouse_ui_panel.h"

#include "core/number_pattern.h"
#include "game/items/roster_popup_ui_panel.h"
#include "game/shell/confirm_spending_popup_ui_panel.h"
#include "observable/map/operators.h"
#include "observable/monitors.h"
#include "online/ad_service.h"
#include "rules/flow/notify_controller.h"
#include "rules/flow/shell_service.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/big_int_float.h"
#include "rules/money/user_profile_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr int MAX_DRAGON_PER_ROOM = 4;
constexpr int GALLERY_DRAGONS = 5;
const TimeSpan reduceTime = TimeSpan::fromMinutes(120);  // of one advertisement or one payment

TreehouseController& treehouse() { return *TreehouseController::instance(); }

}  // namespace

// A room

TreehouseRoomElement::TreehouseRoomElement(Ref<const TreehouseRecord> record, const Models& models)
    : record_(std::move(record)) {
    attach(spineList_);
    timer_.attach(timerFill_);
    spineList_.setSequence(models);
    setCurrentState(record_->isActive() ? RoomState::upgrading : RoomState::display);
    roomLevelState_.setCurrentState(record_->currentLevel());
    const auto info = record_->info();
    // A room under work offers skipping, one below its top level offers the upgrade, and one at
    // the top offers neither. So followBalance runs at most once per element, which matters
    // because balanceReg_ holds a single registration.
    if (record_->isActive()) {
        showTimer();
        const BigInt cost = record_->nextLevelInfo().skipCost;
        skipCost_ = BigIntHelper::toDisplayString(cost);
        followBalance(skipButton_, info->skipCurrency, cost);
    } else if (record_->level < info->maxLevel()) {
        followBalance(upgradeButton_, info->buildCurrency, record_->upgradeCost());
    } else {
        upgradeButton_.setActive(false);
    }
    // Until init hears that an advertisement is loaded, the loading sign is shown.
    setWatchButton(false);
    setLeftClick([this] { toggleRoom(); });
    upgradeButton_.setLeftClick([this] { onUpgradeButtonClicked(); });
    skipButton_.setLeftClick([this] { onSkipButtonClicked(); });
    watchButton_.setLeftClick([this] { return onWatchAdButtonClicked(); });
    languageReg_ = LocalizationController::instance()->OnLanguageChanged.register_([this] { updateText(); });
    updateText();
}

void TreehouseRoomElement::init() {
    // The advertisement may arrive after this element has been replaced. The weak reference
    // neither keeps the old room alive nor touches it once it is gone.
    const std::weak_ptr<TreehouseRoomElement> self = refTo(this);
    Service<IAdService>::get().getRewardedAdLoadingProgress()->onSuccess([self](bool loaded) {
        if (const auto room = self.lock()) room->setWatchButton(loaded);
    });
}

void TreehouseRoomElement::showTimer() {
    timer_.setTimerFormatter(LocalizationInfoManager::instance()->getLocalizedTimerSpriteDisplay("clock3"));
    // The whole planned time is the full bar: with 7200 seconds planned and 1800 left, the fill is
    // 0.25.
    const auto total = static_cast<float>(record_->originalTimeSpan.totalSeconds());
    timer_.setTimeChangeCallback([this, total](float left) { timerFill_.setFill(left / total); });
    timer_.start(record_->expiryTime());
}

void TreehouseRoomElement::setWatchButton(bool loaded) {
    watchButton_.setActive(loaded);
    film_.setEnabled(loaded);
    loading_.setEnabled(!loaded);
}

// A balance equal to the cost is enough. The direct call to update sets the button from the
// present balance, and the registration takes care of later changes. The button is captured by
// reference, so it has to live as long as the registration does.
void TreehouseRoomElement::followBalance(ActiveButton& button, CurrencyType currency, const BigInt& cost) {
    const auto update = [&button, cost](const BigInt& balance) { button.setActive(balance >= cost); };
    const auto& balances = UserProfileController::instance()->currencyMap;
    balanceReg_ = Observable::monitorNewValue(*balances, currency, update);
    update(balances->at(currency));
}

void TreehouseRoomElement::updateText() {
    const auto info = record_->info();
    const bool unlocked = record_->isUnlocked();
    upgradeButton_.write("upgrade",
                         LocalizationKey(unlocked ? "TreehouseUI_LevelUp" : "TreehouseUI_Unlock").localized());
    // The price appears under the same condition under which the constructor lets the upgrade
    // button follow the balance; at the top level a text takes its place.
    upgradeButton_.write("cost", record_->level < info->maxLevel()
                                     ? CurrencyHelper::setRichSpritePrefix(
                                           info->buildCurrency, BigIntHelper::toDisplayString(record_->upgradeCost()))
                                     : LocalizationKey("TreehouseUI_MaxLevel").localized());
    // Some rooms make a number smaller, others larger: what counts is by how much.
    write("multiplier", formatNumber(std::abs(treehouse().getTreehouseRoomBuff(record_->type) - 1), "P0"));
}

void TreehouseRoomElement::toggleRoom() {
    // Building work cannot be tapped away; otherwise a tap swaps the dragons for the board and
    // back.
    if (currentState() == RoomState::upgrading) return;
    setCurrentState(currentState() == RoomState::display ? RoomState::normal : RoomState::display);
}

void TreehouseRoomElement::onUpgradeButtonClicked() { tellFailure(treehouse().startUpgrade(record_->type)); }

void TreehouseRoomElement::onSkipButtonClicked() {
    ConfirmSpendingPopupUIPanel::instance()
        ->inquire(record_->info()->skipCurrency, record_->nextLevelInfo().skipCost)
        ->onSuccess([type = record_->type](bool spend) {
            if (spend) tellFailure(treehouse().skipUpgradeTimeWithCurrency(type, reduceTime));
        });
}

// Failures are told here, while the future itself goes back to the button through its click
// handler.
Ref<Future<bool>> TreehouseRoomElement::onWatchAdButtonClicked() {
    const auto film = treehouse().skipUpgradeTimeWithAd(record_->type, reduceTime);
    film->onFailure(tellFailure);
    return film;
}

// The tree

TreehouseUIPanel::TreehouseUIPanel() {
    attach(bgTween_);
    cancelButton_.setLeftClick([] { TreehouseState::instance()->physicalBackButton(); });
    rosterButton_.setLeftClick([] { RosterPopupUIPanel::instance()->inspect(); });
    rosterButton_.attach(galleryModelList_);
    galleryModelList_.setSequence(galleryRoomModels_);
    // Grouping works on pairs of room type and model; mapValue then drops the type, so that a
    // group holds models alone.
    modelOriGroup_ = Observable::groupBy(
                         modelSeq_, [](const auto& model) { return model.a; }, true)
                         ->mapValue([](const auto& models) {
                             return Observable::map(models, [](const auto& model) { return model.b; });
                         });
    // Two dragons in a room become a row of four with two empty models, and the shuffle keeps the
    // empty beds from always coming last. Free beds must be counted in modelOriGroup_, since the
    // padding hides how many dragons there are.
    modelGroup_ = modelOriGroup_->mapValue([](const Models& models) {
        const auto emptyBed = [] {
            auto model = make<UISpineModelElement>();
            model->clearModel();
            return model;
        };
        return Observable::shuffle(Observable::padRight(models, emptyBed, MAX_DRAGON_PER_ROOM));
    });
    // The rooms are keyed by the text of their type, and followWork must use the same text to find
    // a row again.
    const auto records = Observable::reIndexBy(
        treehouse().treehouseMap, [](const Ref<const TreehouseRecord>& room) { return toText(room->type); });
    rooms_.setMap(Observable::mapValue(records, [this](const Ref<const TreehouseRecord>& room) {
        // A record that changes while the panel is open may bring more beds, which are filled here
        // from the dragons still waiting. While the panel is closed ownedDragons_ is empty, so
        // moveIn returns false and the loop ends at once.
        while (hasFreeBed(*room) && moveIn(*room)) {
        }
        return make<TreehouseRoomElement>(room, modelGroup_->at(room->type));
    }));
}

void TreehouseUIPanel::showPanel() {
    // The set starts from the rooms at work now, so whatever began or ended while the panel was
    // closed makes no sound.
    building_.clear();
    for (const auto& [type, room] : *treehouse().treehouseMap)
        if (room->isActive()) building_.insert(type);
    builtReg_ = treehouse().treehouseMap->onUpdated().register_(
        [this](TreehouseType type, const auto& room, const auto&) { followWork(type, *room); });
    rollModels();
    UIPanelElement::showPanel();
    bgTween_.startTween("bg_move");
}

// Records also change without work beginning or ending, and building_ tells these cases apart. If
// a room already in the set is updated and still active, insert reports nothing new and all stays
// quiet. Once it is no longer active, erase returns 1, and the room is celebrated; a further
// update finds nothing to erase.
void TreehouseUIPanel::followWork(TreehouseType type, const TreehouseRecord& room) {
    const bool begun = room.isActive() && building_.insert(type).second,
               done = !room.isActive() && building_.erase(type);
    if (begun || done) TorqStage::UI::WidgetAudioManager::playOneShot("event:/Game/Built");
    if (done) rooms_.rows()->at(toText(type))->celebrate();
}

void TreehouseUIPanel::hidePanel() {
    builtReg_.reset();
    galleryRoomModels_->clear();
    modelSeq_->clear();
    ownedDragons_.clear();
    UIPanelElement::hidePanel();
}

// The gallery is served first, then the rooms. With eight dragons, five go to the gallery; if two
// rooms have two free beds each, the first room gets two of the other three and the second gets
// one. With five dragons or fewer the rooms stay empty.
void TreehouseUIPanel::rollModels() {
    for (const auto& [id, dragon] : *InventoryController::instance()->dragonMap)
        ownedDragons_.push_back(dragon->info()->uiModelName);
    random_.shuffle(ownedDragons_);
    for (int i = 0; i < GALLERY_DRAGONS; ++i) {
        const auto model = drawModel();
        if (!model) return;
        galleryRoomModels_->add(model);
    }
    std::vector<Ref<const TreehouseRecord>> rooms;
    for (const auto& [type, room] : *treehouse().treehouseMap)
        if (room->isUnlocked() && !room->isActive()) rooms.push_back(room);
    // The order of rooms is mixed because the last round may run out of dragons partway.
    random_.shuffle(rooms);
    // Beds form the outer loop, so a room gets its second dragon only after the other rooms had
    // their turn for a first.
    for (int bed = 0; bed < MAX_DRAGON_PER_ROOM; ++bed)
        for (const auto& room : rooms)
            if (hasFreeBed(*room) && !moveIn(*room)) return;
}

// Taking names from the back is cheap and still random, as the list was shuffled beforehand.
Ref<UISpineModelElement> TreehouseUIPanel::drawModel() {
    if (ownedDragons_.empty()) return {};
    auto model = make<UISpineModelElement>();
    model->setModel(ownedDragons_.back());
    ownedDragons_.pop_back();
    return model;
}

bool TreehouseUIPanel::hasFreeBed(const TreehouseRecord& room) const {
    // A room that could display six dragons still counts as full with four.
    return modelOriGroup_->at(room.type)->count() < std::min(room.dragonDisplayCount(), MAX_DRAGON_PER_ROOM);
}

bool TreehouseUIPanel::moveIn(const TreehouseRecord& room) {
    const auto model = drawModel();
    if (model) modelSeq_->add({room.type, model});
    return static_cast<bool>(model);
}

void TreehouseState::showPanel(const Ref<StateParam>& param, HoardkeepState prevState) {
    UIPanelGameState::showPanel(param, prevState);
    // Opening the screen counts as having seen its news.
    NotifyController::instance()->deactivateNotifier(NotifyController::TREEHOUSE);
}

}  // namespace Kelmar::inline Hoardkeep
