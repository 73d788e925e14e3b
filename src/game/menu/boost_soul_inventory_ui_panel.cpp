/*
 * Lists the boosts, instant cash and souls a player owns, along with the boosts that are running.
 * showPanel has makeLists derive sorted, observable rows from the inventory, and goToState then
 * picks a page. Boosts and instant cash share one list on screen, so their two sequences are kept
 * as members and swapped in by goToState, which therefore needs makeLists to have run. Followers
 * in listRegs_ keep the empty sign and the overview button in step with the lists. hidePanel drops
 * followers and rows but leaves the page state, which the next opening reads.
 */
#include "game/menu/boost_soul_inventory_ui_panel.h"

#include "core/format_text.h"
#include "core/scheduling/scheduler.h"
#include "game/shell/currency_gain.h"
#include "observable/monitors.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/boosts.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/shop/shop_controller.h"
#include "rules/texts/localization.h"
#include "rules/texts/localization_resolver.h"
#include "rules/texts/sprite_resolver.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Boost = Ref<const BoostMultiplierRecord>;

InventoryController& inventory() { return *InventoryController::instance(); }

// "Boost", "AdBoost" or "PermanentBoost", as the texts' keys end.
std::string localizedBoost(const std::string& key, const BoostMultiplierRecord& boost) {
    const std::string kind = boost.boostType == BoostType::Normal ? "" : toText(boost.boostType);
    // AdBoost already ends in the right word, so nothing is added to it. A normal boost under
    // "BoostSoulInventoryUI_" gives "BoostSoulInventoryUI_ActivatedBoost", a permanent one
    // "BoostSoulInventoryUI_ActivatedPermanentBoost".
    return formatText(LocalizationKey(key + "Activated" + (kind == "AdBoost" ? kind : kind + "Boost")).localized(),
                      boost.multiplier);
}

// Both the running boosts and what the player has bought for good, as if it were one.
Ref<Seq<Boost>> runningBoosts() {
    // A factor of 1 changes nothing, so it gets no card.
    const auto forever = Observable::filterBy(ShopController::instance()->foreverIncomeMultiplier,
                                              [](int factor) { return factor > 1; });
    return Observable::join(Boosts::instance()->activeBoostSeq, Observable::map(forever, [](int factor) {
                                // Purchases have no boost record of their own, so one is made up
                                // with no duration and marked active by hand. Its permanent type
                                // is what keeps startCountdown away from that duration of 0.
                                const auto boost = make<BoostMultiplierRecord>(factor, 0, BoostType::Permanent);
                                boost->active = true;
                                return Boost(boost);
                            }));
}

// Among souls of one kind: the more precious, the later.
int placeOf(const Ref<const DragonSoulItem>& soul) {
    const auto specific = as<const SpecificDragonSoulItem>(soul);
    return specific ? specific->index : static_cast<int>(soul->rarity());
}

// A permanent boost has no end, so its timer is left unstarted and callers decide what to show
// instead.
void startCountdown(CountdownTimer& timer, const BoostMultiplierRecord& boost) {
    if (boost.boostType != BoostType::Permanent) timer.start(boost.remainingSeconds());
}

void showFailure(const Validation<bool>& outcome) {
    if (outcome.hasException()) Service<IPopups>::get().inquireException(outcome.exception());
}

}  // namespace

ActiveBoostItemElement::ActiveBoostItemElement(const BoostMultiplierRecord& boost)
    : SpriteElement(SpriteResolver::getBoostFrameSpriteName(boost.multiplier, boost.boostType)) {
    icon_.setSpriteName(SpriteResolver::getBoostSpriteName(boost.multiplier, boost.boostType));
    write("multiplier", "x" + std::to_string(boost.multiplier));
    write("title", localizedBoost("BoostSoulInventoryUI_", boost));
    startCountdown(timer_, boost);
    timer_.setEnabled(boost.boostType != BoostType::Permanent);
}

BoostOverviewItem::BoostOverviewItem(const BoostMultiplierRecord& boost) {
    write("value", localizedBoost("BoostSoulInventoryUI_Overview_", boost));
    startCountdown(*this, boost);
    const bool permanent = boost.boostType == BoostType::Permanent;
    // No countdown runs for a permanent boost, so a fixed text stands in the timer's place.
    write("timer", permanent ? LocalizationKey("BoostSoulInventoryUI_Overview_Permanent").localized() : "");
}

BoostInventoryItemElement::BoostInventoryItemElement(const BoostItem& item) {
    show(item);
    // The title names the duration of a boost, so the icon's own text is blanked.
    icon_.write("duration", "");
    write("title", LocalizationResolver::localizeDuration(item.duration()));
    // The key is copied, because the handler may run long after the reference to the item has
    // ended.
    setLeftClick([key = item.key] { showFailure(inventory().useBoost(key.value1, key.value2)); });
}

BoostInventoryItemElement::BoostInventoryItemElement(const InstantCashItem& item) {
    show(item);
    icon_.write("duration", LocalizationResolver::localizeDuration(item.duration));
    setLeftClick([duration = item.duration] {
        // A failure ends the handler before the effect, so coins fly only for cash that was really
        // gained.
        const auto outcome = inventory().useInstantCash(duration);
        if (outcome.hasException()) return showFailure(outcome);
        const std::string& mapID = UserProfileController::instance()->mapID();
        CurrencyGainPool::play(currencyOf(mapID));
    });
    // The value on the row depends on the currency on display, the idle cash and the running
    // boosts, so a change in any of the three computes it anew. The handlers capture this element,
    // hence their registrations are kept in its own regs_. The call at the end writes the first
    // value.
    const auto update = [this, duration = item.duration] { updateInstantCash(duration); };
    regs_ += inventory().currencyDisplayVar->explicitHandle([update](CurrencyType) { update(); });
    regs_ += Observable::onAnyChange(*IdleCashController::instance()->totalMultipliedIdleCash, update);
    regs_ += Observable::onAnyChange(*Boosts::instance()->totalActiveBoostMultiplierSeq, update);
    update();
}

// Both kinds of item fit as long as they have type() and quantity and SpriteResolver accepts them.
// The body is in this source file, so the template can be used from here alone.
template <class Item>
void BoostInventoryItemElement::show(const Item& item) {
    setCurrentState(item.type());
    frame_.setSpriteName(SpriteResolver::getFrameSpriteName(item));
    icon_.setSpriteName(SpriteResolver::getSpriteName(item));
    write("amount", "x" + std::to_string(item.quantity));
}

void BoostInventoryItemElement::updateInstantCash(int duration) {
    const CurrencyType currency = inventory().currencyDisplayVar->getValue();
    write("currencyType", toText(currency));
    write("value", inventory().calculateInstantCash(duration, currency).toString());
}

SoulInventoryItemElement::SoulInventoryItemElement(const DragonSoulItem& item)
    : SubUIElement(make<DragonSoulItemElement>(item)) {
    write("amount", "x" + std::to_string(item.quantity));
}

BoostSoulInventoryUIPanel::BoostSoulInventoryUIPanel() {
    cancelButton_.setLeftClick([] { BoostSoulInventoryState::instance()->physicalBackButton(); });
    overviewButton_.setLeftClick([this] {
        goToState(BoostSoulState::Overview);
        // This has to follow goToState, which turns the back button off for whichever page it
        // opens.
        backButton_.setEnabled(true);
    });
    for (ButtonElement* button : std::initializer_list<ButtonElement*>{&backButton_, &boostsButton_})
        button->setLeftClick([this] { goToState(BoostSoulState::Boosts); });
    instantCashButton_.setLeftClick([this] { goToState(BoostSoulState::InstantCash); });
    soulsButton_.setLeftClick([this] { goToState(BoostSoulState::Souls); });
}

void BoostSoulInventoryUIPanel::makeLists() {
    const auto element = [](const auto& item) { return make<BoostInventoryItemElement>(*item); };
    // The multiplier counts first and the duration second: x2 for one hour, x2 for four hours,
    // then x3 for one hour.
    boostUISeq_ =
        Observable::map(Observable::sortBy(
                            inventory().boostItemMap->values(), [](const auto& item) { return item->multiplier(); },
                            [](const auto& item) { return item->duration(); }),
                        element);
    instantCashUISeq_ = Observable::map(
        Observable::sortBy(inventory().instantCashItemMap->values(), [](const auto& item) { return item->duration; }),
        element);
    // The item ID settles the order of souls that agree in type and place.
    soulItemList_.setSequence(
        Observable::map(Observable::sortBy(
                            inventory().dragonSoulItemMap->values(), [](const auto& soul) { return soul->soulType(); },
                            placeOf, [](const auto& soul) { return soul->itemID; }),
                        [](const auto& soul) { return make<SoulInventoryItemElement>(*soul); }));
    const auto running = runningBoosts();
    activeBoostList_.setSequence(
        Observable::map(running, [](const Boost& boost) { return make<ActiveBoostItemElement>(*boost); }));
    // The overview runs through the same boosts as the cards, in the opposite order.
    overviewList_.setSequence(Observable::map(Observable::inverse(running),
                                              [](const Boost& boost) { return make<BoostOverviewItem>(*boost); }));

    // Lists made anew need new followers. Dropping the old ones first keeps a repeated showPanel
    // from following twice.
    listRegs_.unregister();
    const auto follow = [this](const auto& list, void (BoostSoulInventoryUIPanel::*act)()) {
        listRegs_ += Observable::onAnyChange(*list, [this, act] { (this->*act)(); });
    };
    follow(boostUISeq_, &BoostSoulInventoryUIPanel::updateEmptyIcon);
    follow(instantCashUISeq_, &BoostSoulInventoryUIPanel::updateEmptyIcon);
    follow(soulItemList_.sequence(), &BoostSoulInventoryUIPanel::updateEmptyIcon);
    follow(activeBoostList_.sequence(), &BoostSoulInventoryUIPanel::updateRunning);
    // The followers speak up on changes, so the first state is set here.
    updateRunning();
}

void BoostSoulInventoryUIPanel::showPanel() {
    makeLists();
    AnimatedUIPanelElement::showPanel();
    const BoostSoulState last = state_.currentState();
    // The sequences must exist before this call, since goToState binds one of them. The overview
    // is not reopened; the boosts page takes its place.
    goToState(last == BoostSoulState::Overview ? BoostSoulState::Boosts : last);
    // Once the rows have their places.
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(0.2f, [this] { scrollRect_.scrollToTop(); });
}

void BoostSoulInventoryUIPanel::hidePanel() {
    AnimatedUIPanelElement::hidePanel();
    listRegs_.unregister();
    // Both the members and the lists on screen hold on to the rows, so both are emptied.
    boostUISeq_ = instantCashUISeq_ = {};
    boostItemList_.setSequence(std::vector<Ref<BoostInventoryItemElement>>());
    soulItemList_.setSequence(std::vector<Ref<SoulInventoryItemElement>>());
    activeBoostList_.setSequence(std::vector<Ref<ActiveBoostItemElement>>());
    overviewList_.setSequence(std::vector<Ref<BoostOverviewItem>>());
}

// Souls and the overview have lists of their own and leave boostItemList_ as it was. The state is
// set before updateEmptyIcon, which reads the page from it.
void BoostSoulInventoryUIPanel::goToState(BoostSoulState next) {
    if (next == BoostSoulState::Boosts) boostItemList_.setSequence(boostUISeq_);
    if (next == BoostSoulState::InstantCash) boostItemList_.setSequence(instantCashUISeq_);
    state_.setCurrentState(next);
    backButton_.setEnabled(false);
    for (auto* button : {&boostsButton_, &instantCashButton_, &soulsButton_}) button->setCurrentState(next);
    updateEmptyIcon();
    scrollRect_.scrollToTop();
}

void BoostSoulInventoryUIPanel::updateRunning() {
    // Without a running boost there is nothing to look at in the overview, so its button
    // disappears.
    const bool running = activeBoostList_.count() > 0;
    activeBoostState_.setCurrentState(activeIf(running));
    overviewButton_.setEnabled(running);
}

void BoostSoulInventoryUIPanel::updateEmptyIcon() {
    const BoostSoulState page = state_.currentState();
    emptyIcon_.setCurrentState(page);
    // On the souls page with no souls and three boosts the sign is shown, because just the list of
    // the open page is counted. The overview never has it.
    emptyIcon_.setEnabled(page != BoostSoulState::Overview &&
                          (page == BoostSoulState::Souls ? soulItemList_.count() : boostItemList_.count()) == 0);
}

void BoostSoulInventoryState::showPanel(const Ref<StateParam>& param, HoardkeepState) {
    const auto& panel = BoostSoulInventoryUIPanel::instance();
    panel->showPanel();
    // The page asked for comes after showPanel, which makes the lists and would otherwise choose
    // the page itself. A missing parameter or one of another type leaves that choice in place.
    if (const auto wanted = as<BoostSoulInventoryStateParam>(param)) panel->goToState(wanted->state);
}

}  // namespace Kelmar::inline Hoardkeep
