/*
 * Fills a character's row and passes its taps on to the portrait popup and the inventory. The
 * clicks read the stored character when they run, so updateItem can put another one into the same
 * row without wiring it again. The variant for an assigned character builds on the default
 * constructor, which sets up the face but neither the sale nor the tap on the row.
 */
#include "game/items/character_item_element.h"

#include "game/items/inventory_ui_panel.h"
#include "game/items/portrait_popup_ui_panel.h"
#include "rules/flow/hoardkeep_event_manager.h"
#include "rules/flow/shell_service.h"

namespace Kelmar::inline Hoardkeep {

CharacterItemElement::CharacterItemElement() {
    setCurrentState(ActiveInactiveState::active);
    characterIconButton_.setLeftClick([this] {
        PortraitPopupUIPanel::instance()->showPortrait(charItem_->info());
        if (Service<IShellService>::get().tutorialActive())
            HoardkeepEventManager::instance()->triggerEvent(HoardkeepTutorialEventID::onPortraitSelected);
    });
}

CharacterItemElement::CharacterItemElement(const Ref<const CharacterItem>& item) : CharacterItemElement() {
    const bool isDragon = item->type() == InventoryItemType::Dragon;
    sellButton_.setCurrentState(isDragon ? CurrencyType::HardCurrency
                                         : AwakenExtension::toCurrencyType(item->info()->awaken));
    sellButton_.setLeftClick([this] { InventoryUIPanel::instance()->onClickSellButton(charItem_); });
    if (isDragon) {
        // The present value is applied by hand and the registration brings later changes. Managers
        // skip this, so their button doesn't depend on the dragon rule.
        const auto& canSell = InventoryUIPanel::instance()->canSellDragons;
        sellButton_.setInteractable(canSell->getValue());
        sellable_ = canSell->explicitHandle([this](const bool& can) { sellButton_.setInteractable(can); });
    }
    setLeftClick([this] { onCharacterSelected(); });
    // Virtual calls don't reach a derived class during construction; the qualified name makes
    // plain that this version runs.
    CharacterItemElement::updateItem(item);
}

void CharacterItemElement::updateItem(const Ref<const CharacterItem>& item) {
    charItem_ = item;
    const auto info = item->info();
    characterState_.setCurrentState(item->characterType());
    characterIconButton_.setInfo(*info);
    name_ = info->displayName.localized();
    awakenState_.setCurrentState(info->awaken);
    stars_.setCurrentState(static_cast<Rarity>(info->rarity));
    // A manager fails this cast and shows "0" and level 0.
    const auto* dragon = dynamic_cast<const DragonItem*>(item.get());
    value_ = dragon ? dragon->getDps().toString() : "0";
    level_ = dragon ? dragon->level : 0;
    skillPanel_.updateItem(item);
}

// While a new player is shown the portrait, the row waits.
void CharacterItemElement::onCharacterSelected() {
    if (Service<IShellService>::get().tutorialStep() == TutorialID::T5A_ClickPortrait) return;
    InventoryState::instance()->onCharacterSelected(charItem_->characterType(), charItem_->itemID);
    HoardkeepEventManager::instance()->triggerEvent(HoardkeepTutorialEventID::onTowerSelectedToEquip);
}

// With nobody assigned only the state changes to inactive. The base version must not run then,
// since it dereferences the item; the previous character stays stored.
void AssignedCharacterItemElement::updateItem(const Ref<const CharacterItem>& item) {
    setCurrentState(activeIf(item));
    if (item) CharacterItemElement::updateItem(item);
}

}  // namespace Kelmar::inline Hoardkeep
