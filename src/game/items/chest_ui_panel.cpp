#include "game/items/chest_ui_panel.h"

#include "game/flow/shop_state_param.h"
#include "rules/texts/localization_resolver.h"

namespace Kelmar::inline Hoardkeep {
namespace {

ChestController& chests() { return *ChestController::instance(); }

// The tier that stands so many places to the right.
ChestTier neighbour(ChestTier tier, int places) {
    constexpr int tiers = static_cast<int>(ChestTier::LegendaryChest) + 1;
    return static_cast<ChestTier>((static_cast<int>(tier) + places) % tiers);
}

}  // namespace

void ChestState::physicalBackButton() {
    const auto panel = ChestUIPanel::instance();
    if (!panel->isOpened()) return goToState(HoardkeepState::UI_WorldMap);
    panel->isAnimationFinished() ? panel->onCloseResultClick() : panel->onSkipClick();
}

ChestAccessoriesUI::ChestAccessoriesUI(const ChestResultItem& result, bool levelsUp, int place, bool best)
    : StateControl(result.count > 1 ? ItemAmountState::multiple : ItemAmountState::single) {
    tier_.setCurrentState(static_cast<Rarity>(result.info->tier));
    accessoriesItem_.setContent(
        make<AccessoriesItemElement>(*AccessoriesController::instance()->accessoriesMap->at(result.info->itemId)));
    arrow_.setEnabled(levelsUp);
    getCount_ = result.count;
    best_.setEnabled(best);
    write(BinderProperty::animatorStateProperty, std::to_string(best ? place + 1 : place));
}

ChestUIPanel::ChestUIPanel() {
    cancelBtn_.setLeftClick([] { ChestState::instance()->physicalBackButton(); });
    closeResultBtn_.setLeftClick([this] { onCloseResultClick(); });
    skipBtn_.setLeftClick([this] { onSkipClick(); });
    rightArrow_.setLeftClick([this] { setUpChests(neighbour(selectedChest_, 1)); });
    leftArrow_.setLeftClick([this] { setUpChests(neighbour(selectedChest_, 3)); });
    openButton_.setLeftClick(
        [this] { chests().hasChestTier(selectedChest_) ? onClickOpen(selectedChest_) : goToShop(); });
    onCloseResultClick();
}

void ChestUIPanel::showPanel() {
    resetUI();
    UIPanelElement::showPanel();
}

void ChestUIPanel::hidePanel() {
    onCloseResultClick();
    UIPanelElement::hidePanel();
    accessoriesList_.setSequence(std::vector<Ref<ChestAccessoriesUI>>());
}

void ChestUIPanel::resetUI() {
    isOpened_ = false;
    canvas_.setParameter("Open", false);
    setUpChests(searchNextTier(selectedChest_));
}

// The same one again, unless only others are left.
ChestTier ChestUIPanel::searchNextTier(ChestTier tier) {
    if (chests().hasChestTier(tier)) return tier;
    for (const auto& [other, count] : *chests().chestMap)
        if (count > 0) return other;
    return tier;
}

void ChestUIPanel::setUpChests(ChestTier current) {
    selectedChest_ = current;
    chestTier_ = LocalizationResolver::localizedChest(current);
    frontChest_.setCurrentState(current);
    rightChest_.setCurrentState(neighbour(current, 1));
    backChest_.setCurrentState(neighbour(current, 2));
    leftChest_.setCurrentState(neighbour(current, 3));
    setOpenButton(current);
}

void ChestUIPanel::setOpenButton(ChestTier tier) {
    const int count = chests().chestMap->at(tier);
    frontChestRumble_.setParameter("currentChestCount", count);
    count_ = count;
    openButton_.setCurrentState(activeIf(count > 0));
}

void ChestUIPanel::onClickOpen(ChestTier tier) {
    if (isOpened_ || !chests().hasChestTier(tier)) return;
    isOpened_ = true;
    isAnimationFinished_ = false;
    std::vector<Ref<ChestAccessoriesUI>> views;
    auto& accessories = *AccessoriesController::instance();
    auto results = chests().openChest(tier);
    std::ranges::stable_sort(results, {}, [](const ChestResultItem& result) { return result.info->tier; });
    for (const ChestResultItem& result : results) {
        const auto item = accessories.accessoriesMap->at(result.info->itemId);
        const bool levelsUp = !item->isMaxed() && item->currentAmount + result.count >= item->levelUpAmount();
        accessories.addAccessoriesCount(result.info->itemId, result.count);
        const int place = static_cast<int>(views.size()) + 1;
        views.push_back(make<ChestAccessoriesUI>(result, levelsUp, place, &result == &results.back()));
    }
    accessoriesList_.setSequence(views);
    openedChest_.setCurrentState(tier);
    result_.setEnabled(true);
    closeResultBtn_.setEnabled(true);
    skipBtn_.setEnabled(true);
    canvas_.setParameter("tier", static_cast<int>(tier));
    canvas_.setParameter("Open", true);
    skipBtnSchedule_ = SchedulerFactory::getScheduler()->addFrameTimeSchedule(animationDuration,
                                                                              [this] { skipBtn_.setEnabled(false); });
}

void ChestUIPanel::onSkipClick() {
    canvas_.setTrigger("Skip");
    skipBtn_.setEnabled(false);
    isAnimationFinished_ = true;
}

void ChestUIPanel::onCloseResultClick() {
    resetUI();
    skipBtnSchedule_.dispatch();
    for (UIElement* part : std::initializer_list<UIElement*>{&result_, &closeResultBtn_, &skipBtn_})
        part->setEnabled(false);
}

void ChestUIPanel::goToShop() {
    DevStateMachine::instance()->goToStateIfNotCurrentState(HoardkeepState::UI_Shop,
                                                            std::make_shared<ShopStateParam>(0.0f));
}

}  // namespace Kelmar::inline Hoardkeep
