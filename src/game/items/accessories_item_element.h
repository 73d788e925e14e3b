#pragma once

#include "rules/items/accessories_controller.h"
#include "ui/display_elements.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// An accessory as it was when this was made: `UIDragon/Accessories/accessory_card`, or `worn` by who wears it.
class AccessoriesItemElement final : public UIElement {
public:
    explicit AccessoriesItemElement(const AccessoriesItem& item);

private:
    Part<StateControl<Rarity>> tierFrame_{*this, "tierFrame"};
    Part<StateControl<AccessoriesType>> type_{*this, "type"};
    Part<SpriteElement> parts_{type_, "parts"}, currentFill_{*this, "currentFill"};
};

}  // namespace Kelmar::inline Hoardkeep
