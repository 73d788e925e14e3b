#pragma once

#include "rules/items/chest_controller.h"
#include "ui/control_elements.h"
#include "ui/element_collections.h"
#include "ui/panel_elements.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// One rarity of accessories, and how often it lies in the chest.
class ChestInfoItemElement final : public StateControl<Rarity> {
public:
    explicit ChestInfoItemElement(const ChestRewardList& row);
};

// What a chest can hold.
class ChestInformationPopupUIPanel final : public AnimatedPopupPanel<ChestInformationPopupUIPanel> {
public:
    ChestInformationPopupUIPanel();
    void inquire(ChestTier tier);

private:
    Part<StateControl<ChestTier>> state_{*this, ""};
    Part<ButtonElement> confirmButton_{*this, "confirmButton"};
    Part<ScrollRectElement> scrollRect_{*this, ""};
    Part<UISequence<ChestInfoItemElement>> infoList_{*this, ""};
    Property<int> count_{*this, "count"};
};

}  // namespace Kelmar::inline Hoardkeep
