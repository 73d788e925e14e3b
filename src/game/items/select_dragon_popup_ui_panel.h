#pragma once

#include "game/items/character_views.h"
#include "game/items/sort_buttons.h"
#include "game/shell/question.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

// A line of the list. `count` is how many were chosen when it was made.
struct SelectDragonItem {
    Ref<const DragonItem> dragonItem;
    bool selected = false;
    int count = 0;
    bool operator==(const SelectDragonItem&) const = default;
};

class SelectDragonItemUI final : public ButtonElement {
public:
    explicit SelectDragonItemUI(const SelectDragonItem& row);

private:
    Part<UIElement> checkmark_{*this, "checkmark"};
    Part<CharacterStateIconElement> characterIconButton_{*this, "characterStateIcon"};
};

// Asks the player for a few of some dragons: whoever goes on a mission.
class SelectDragonPopupUIPanel final : public AnimatedPopupPanel<SelectDragonPopupUIPanel> {
public:
    using Dragons = std::vector<Ref<const DragonItem>>;

    SelectDragonPopupUIPanel();
    // Fails when the player leaves without an answer. Whoever asked closes the popup after one, when the next screen is
    // there. `selected` are chosen from the start. With `preventUsingAllDragons` one of the player's has to stay.
    Ref<Future<Dragons>> inquire(int maxCount, const Dragons& selected, const Dragons& dragonItems,
                                 bool displaySelectedOnTop, bool preventUsingAllDragons);
    void cleanUp() override;

private:
    void changeSorting();
    void refreshDragonSeq();
    void onClickTower(const SelectDragonItem& row);
    void onClickAutoSelectBtn();
    void onClickUnselectAllBtn();
    void onClickConfirmBtn();
    void select(const SelectDragonItem& row, bool selected);
    void showCount() { selected_ = static_cast<int>(dragonItemSet_.size()); }

    Part<ButtonElement> cancelBtn_{*this, "cancelBtn"}, unselectAllBtn_{*this, "unselectAllBtn"},
        autoSelectBtn_{*this, "autoSelectBtn"}, confirmBtn_{*this, "confirmBtn"};
    Ref<MutableSeq<SelectDragonItem>> dragonItemSeq_ = make<MutableSeq<SelectDragonItem>>();
    Part<AutoExpandingUISequence<SelectDragonItemUI>> dragonItemList_{*this, "dragonItemList"};
    SortButtons sortButtons_;
    Property<int> max_{*this, "max"}, selected_{*this, "selected"};

    Dragons dragonItemSet_;  // the choice, in the order in which it was made
    Dragons showSet_;        // everybody on offer
    int maxUnitCount_ = 0;
    bool displaySelectedFirst_ = false, preventUsingAllDragons_ = false;
    Question<Dragons> question_;
};

}  // namespace Kelmar::inline Hoardkeep
