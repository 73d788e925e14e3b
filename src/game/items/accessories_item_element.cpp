/*
 * Copies an accessory's values and picture into a card once, on construction, so showing a later
 * change takes a new card.
 */
#include "game/items/accessories_item_element.h"

namespace Kelmar::inline Hoardkeep {

AccessoriesItemElement::AccessoriesItemElement(const AccessoriesItem& item) {
    const auto info = item.info();
    write("level", item.level);
    write("currentAmount", item.currentAmount);
    write("numToLevelUp", item.levelUpAmount());
    write("tier", info->tier);
    tierFrame_.setCurrentState(static_cast<Rarity>(info->tier));
    type_.setCurrentState(item.type);
    parts_.setSpriteName(info->iconPath);
    // The casts keep the fraction: 3 of 4 fills 0.75 of the bar.
    currentFill_.setFill(static_cast<float>(item.currentAmount) / static_cast<float>(item.levelUpAmount()));
}

}  // namespace Kelmar::inline Hoardkeep
