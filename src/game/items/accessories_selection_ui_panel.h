#pragma once

#include "events/variable.h"
#include "game/flow/ui_panel_game_state.h"
#include "game/items/accessories_item_element.h"
#include "ui/control_elements.h"
#include "ui/element_collections.h"

namespace Kelmar::inline Hoardkeep {

enum class AccessoriesItemState { locked, unlocked, selected, activated };
BOOST_DESCRIBE_ENUM(AccessoriesItemState, locked, unlocked, selected, activated)

// An accessory to look at and to put on. One that the player doesn't own only shows what it will be.
class AccessoriesItemSelectableUI final : public StateButtonElement<AccessoriesItemState> {
public:
    explicit AccessoriesItemSelectableUI(const Ref<const AccessoriesItem>& item);

private:
    Part<SubUIElement<AccessoriesItemElement>> subUIItem_{*this, "item"};
    Part<ButtonElement> activateButton_{*this, "activateButton"};
    Ref<Registration> activeReg_, selectedReg_;
};

// What the four kinds of wearers can put on, one kind at a time, and what it does for them.
class AccessoriesSelectionUIPanel final : public AnimatedPanel<AccessoriesSelectionUIPanel> {
public:
    AccessoriesSelectionUIPanel();
    void showPanel() override;
    void hidePanel() override;
    void select(const AccessoriesItem& item);
    IVariable<std::string>& selectedItemId() const { return *selectedItemId_; }

private:
    void selectCategory(AccessoriesType type);
    void setDisplayInfo(const AccessoriesItem& item);

    Part<ButtonElement> cancelBtn_{*this, "cancel"};
    OrderedMap<AccessoriesType, Ref<StateButtonElement<ActiveInactiveState>>> categoryButtonState_;
    Part<StateControl<AccessoriesType>> selectedInfo_{*this, "selectedInfo"};
    Part<SubUIElement<AccessoriesItemElement>> selectedItem_{selectedInfo_, "item"};
    Property<std::string> name_{selectedInfo_, "name"}, amount_{selectedInfo_, "amount"};
    Property<int> tier_{selectedInfo_, "tier"}, level_{selectedInfo_, "level"};
    Property<float> multiplier_{selectedInfo_, "multiplier"};
    Part<UIElement> nextLevel_{selectedInfo_, "nextLevel"};  // hidden at the highest one
    Property<std::string> nextAmount_{nextLevel_, "amount"};
    Part<UISequence<AccessoriesItemSelectableUI>> accessoriesList_{*this, "accessoriesList"};
    const Ref<Variable<std::string>> selectedItemId_ = make<Variable<std::string>>();
};

// The wardrobe.
class AccessoriesSelectionState final : public ScreenState<AccessoriesSelectionState, AccessoriesSelectionUIPanel,
                                                           HoardkeepState::UI_AccessoriesSelection> {
public:
    void physicalBackButton() override { goToState(HoardkeepState::UI_WorldMap); }
};

}  // namespace Kelmar::inline Hoardkeep
