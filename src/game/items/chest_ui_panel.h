#pragma once

#include "core/scheduling/scheduler.h"
#include "game/flow/ui_panel_game_state.h"
#include "game/items/accessories_item_element.h"
#include "game/shell/decorations.h"
#include "rules/items/chest_controller.h"
#include "ui/control_elements.h"
#include "ui/element_collections.h"

namespace Kelmar::inline Hoardkeep {

enum class ItemAmountState { single, multiple };
BOOST_DESCRIBE_ENUM(ItemAmountState, single, multiple)

// An accessory that lay in a chest, once or several times, and whether it gains a level by that. They come out one
// after the other, and the best one lets itself be waited for.
class ChestAccessoriesUI final : public StateControl<ItemAmountState> {
public:
    ChestAccessoriesUI(const ChestResultItem& result, bool levelsUp, int place, bool best);

private:
    Part<StateControl<Rarity>> tier_{*this, "multiple"};
    Part<SubUIElement<AccessoriesItemElement>> accessoriesItem_{*this, "item"};
    Part<SpriteElement> arrow_{*this, "arrow"};
    Part<UIElement> best_{*this, "best"};
    Property<int> getCount_{*this, "getCount"};
};

// A round of four chests, one for each tier. The one in front can be opened while the player has any of its tier;
// what was in it is the player's at once, and is shown until the next tap.
class ChestUIPanel final : public UIPanel<ChestUIPanel> {
public:
    static constexpr float animationDuration = 1.4f;

    ChestUIPanel();
    void showPanel() override;
    void hidePanel() override;
    bool isOpened() const { return isOpened_; }
    bool isAnimationFinished() const { return isAnimationFinished_; }  // only a skip ends it for the back key
    void onClickOpen(ChestTier tier);
    void onSkipClick();
    void onCloseResultClick();

private:
    static ChestTier searchNextTier(ChestTier tier);
    void resetUI();
    void setUpChests(ChestTier current);
    void setOpenButton(ChestTier tier);
    void goToShop();

    Part<AnimatorElement> canvas_{*this, "Canvas"};
    Part<ButtonElement> cancelBtn_{canvas_, "cancelBtn"};
    Part<AutoPlayTweenElement> openChestTween_{canvas_, "rotate_fx", "shine", true};
    Part<UIElement> result_{canvas_, "result"};
    Part<UISequence<ChestAccessoriesUI>> accessoriesList_{result_, "weapon_list"};
    Part<ButtonElement> closeResultBtn_{canvas_, "closeResultBtn"}, skipBtn_{canvas_, "skipBtn"};
    Part<AnimatorElement> frontChestRumble_{canvas_, "chest_front"};
    Part<StateControl<ChestTier>> frontChest_{frontChestRumble_, "chest"}, openedChest_{canvas_, "chest_open"},
        rightChest_{canvas_, "chest_right"}, backChest_{canvas_, "chest_back"}, leftChest_{canvas_, "chest_left"};
    Part<ButtonElement> leftArrow_{canvas_, "arrow_left"}, rightArrow_{canvas_, "arrow_right"};
    Part<StateButtonElement<ActiveInactiveState>> openButton_{canvas_, "open_btn"};
    Property<std::string> chestTier_{canvas_, "chestTier"};
    Property<int> count_{openButton_, "count"};
    ChestTier selectedChest_ = ChestTier::NormalChest;
    bool isOpened_ = false, isAnimationFinished_ = false;
    TaskCancelAction skipBtnSchedule_;
};

// The hall of chests.
class ChestState final : public ScreenState<ChestState, ChestUIPanel, HoardkeepState::UI_Chest> {
public:
    void physicalBackButton() override;
};

}  // namespace Kelmar::inline Hoardkeep
