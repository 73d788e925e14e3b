#pragma once

#include <array>

#include "rules/items/dragon_list.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// The buttons that order a list of dragons, as parts of the screen that they stand on. The first tap on one sorts
// downwards, each further one turns the order round.
class SortButtons {
public:
    SortButtons(Element& screen, Sorting sorting, Procedure<> onSort);
    Sorting sortingMethod() const { return sortingMethod_; }
    // Another list with an order of its own. Managers have neither levels nor damage.
    void show(CharacterType type, Sorting sorting);
    void update();  // shows the order
    void reset();   // shows none; the order itself stays

private:
    struct Order {
        Part<StateButtonElement<SortState>> button;
        Sorting up, down;
    };
    void sortBy(const Order& order);

    std::array<Order, 4> orders_;
    Sorting sortingMethod_;
    Procedure<> onSort_;
};

}  // namespace Kelmar::inline Hoardkeep
