/*
 * Lets the player browse accessories by type, inspect one and put it on. Choosing a tab builds a
 * fresh card for each item of that type and shows the details of the active one. A tap on a card
 * goes to the panel's select, which shows its details and publishes its id; the cards listen to
 * that id and to the controller's map of active items to set their own state. Putting one on only
 * tells the controller, and the cards follow the map.
 */
#include "game/items/accessories_selection_ui_panel.h"

#include "core/extensions/enum_extension.h"
#include "core/number_pattern.h"
#include "observable/monitors.h"

namespace Kelmar::inline Hoardkeep {
namespace {

AccessoriesController& accessories() { return *AccessoriesController::instance(); }

// Only the gain is shown: a multiplier of 1.25 becomes "25%".
std::string effectOf(const AccessoriesItem& item) { return formatNumber(asWritten(item.multiplier()) - 1, "0%"); }

}  // namespace

AccessoriesItemSelectableUI::AccessoriesItemSelectableUI(const Ref<const AccessoriesItem>& item) {
    subUIItem_.setContent(make<AccessoriesItemElement>(*item));
    write("multiplier", item->multiplier());
    write("amount", effectOf(*item));
    setCurrentState(AccessoriesItemState::locked);
    // A locked card stops here: it gets no clicks and follows neither the active nor the selected
    // item.
    if (item->isLocked()) return;
    setCurrentState(item->isActive() ? AccessoriesItemState::activated : AccessoriesItemState::unlocked);
    setLeftClick([item] { AccessoriesSelectionUIPanel::instance()->select(*item); });
    activateButton_.setLeftClick([item] { accessories().setActiveAccessories(item->type, item->id); });
    activeReg_ = Observable::monitorNewValue(
        *accessories().activeAccessoriesMap, item->type, [this, id = item->id](const std::string& active) {
            // When another item of this type is put on, this card falls back to unlocked, even if
            // it was the selected one.
            setCurrentState(active == id ? AccessoriesItemState::activated : AccessoriesItemState::unlocked);
        });
    selectedReg_ = AccessoriesSelectionUIPanel::instance()->selectedItemId().explicitHandle(
        [this, id = item->id](const std::string& selected) {
            // Being active outranks being selected, so looking at the active item doesn't change
            // its card.
            if (currentState() == AccessoriesItemState::activated) return;
            setCurrentState(selected == id ? AccessoriesItemState::selected : AccessoriesItemState::unlocked);
        });
}

AccessoriesSelectionUIPanel::AccessoriesSelectionUIPanel() {
    cancelBtn_.setLeftClick([] { AccessoriesSelectionState::instance()->physicalBackButton(); });
    for (const AccessoriesType type : EnumExtension::getValuesAs<AccessoriesType>()) {
        const auto& button = categoryButtonState_[type] = make<StateButtonElement<ActiveInactiveState>>();
        // The click holds a plain pointer to its own button, which the map keeps alive; a Ref
        // would make the button own itself.
        button->setLeftClick([this, type, tab = button.get()] {
            if (tab->interactable()) selectCategory(type);  // the chosen one is switched off, but isn't drawn pale
        });
        attach(*button, toText(type));
    }
}

void AccessoriesSelectionUIPanel::showPanel() {
    // The cards and details are in place before the panel opens, and it starts with the same tab
    // each time.
    selectCategory(AccessoriesType::Elevator);
    AnimatedUIPanelElement::showPanel();
}

void AccessoriesSelectionUIPanel::hidePanel() {
    AnimatedUIPanelElement::hidePanel();
    accessoriesList_.clearSequence();
}

void AccessoriesSelectionUIPanel::selectCategory(AccessoriesType type) {
    const auto& group = *accessories().accessoriesGroup->at(type);
    std::vector<Ref<const AccessoriesItem>> items(group.begin(), group.end());
    // Owned items come first, then higher tiers: owned tiers 1 and 3 with a locked 5 give 3, 1, 5.
    // Items equal in both have no fixed order.
    std::sort(items.begin(), items.end(), [](const auto& a, const auto& b) {
        return std::pair(!a->isLocked(), a->tier) > std::pair(!b->isLocked(), b->tier);
    });
    std::vector<Ref<AccessoriesItemSelectableUI>> cards;
    for (const auto& item : items) cards.push_back(make<AccessoriesItemSelectableUI>(item));
    accessoriesList_.setSequence(cards);
    for (const auto& [other, button] : categoryButtonState_) {
        button->setCurrentState(activeIf(other == type));
        button->setInteractable(other != type);
    }
    // This relies on every type having an active item, as the result is dereferenced at once.
    setDisplayInfo(*accessories().getActiveAccessories(type));
}

void AccessoriesSelectionUIPanel::select(const AccessoriesItem& item) {
    setDisplayInfo(item);
    selectedItemId_->setValue(item.id);
}

void AccessoriesSelectionUIPanel::setDisplayInfo(const AccessoriesItem& item) {
    selectedItem_.setContent(make<AccessoriesItemElement>(item));
    name_ = item.info()->name.localized();
    tier_ = item.tier;
    level_ = item.level;
    multiplier_ = item.multiplier();
    amount_ = effectOf(item);
    // The level is raised on a copy, to ask for the next effect without touching the player's
    // item. At the highest level the text is still set, but its part is hidden.
    AccessoriesItem next = item;
    ++next.level;
    nextAmount_ = effectOf(next);
    nextLevel_.setEnabled(!item.isMaxed());
    selectedInfo_.setCurrentState(item.type);
}

}  // namespace Kelmar::inline Hoardkeep
