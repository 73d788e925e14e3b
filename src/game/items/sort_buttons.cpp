/*
 * Holds one sorting method for four buttons and derives the look of each from it. A tap changes
 * the method, redraws the buttons and calls onSort_; the owner then reads sortingMethod() and
 * orders its own list, which this class never touches.
 */
#include "game/items/sort_buttons.h"

namespace Kelmar::inline Hoardkeep {

SortButtons::SortButtons(Element& screen, Sorting sorting, Procedure<> onSort)
    : orders_{Order{{screen, "lvSort"}, Sorting::LVUP, Sorting::LVDOWN},
              Order{{screen, "starSort"}, Sorting::STARUP, Sorting::STARDOWN},
              Order{{screen, "idSort"}, Sorting::IDUP, Sorting::IDDOWN},
              Order{{screen, "dpsSort"}, Sorting::DPSUP, Sorting::DPSDOWN}},
      sortingMethod_(sorting),
      onSort_(std::move(onSort)) {
    // The handlers point into orders_, so this object has to stay where it was built.
    for (Order& order : orders_) order.button.setLeftClick([this, &order] { sortBy(order); });
    update();
}

void SortButtons::show(CharacterType type, Sorting sorting) {
    for (Order& order : orders_)
        if (order.up == Sorting::LVUP || order.up == Sorting::DPSUP)
            order.button.setEnabled(type == CharacterType::Dragon);
    sortingMethod_ = sorting;
    update();
}

void SortButtons::sortBy(const Order& order) {
    // Goes by what the button shows, not by the method: Down turns to up, while Up and Off turn to
    // down. After reset() the first tap therefore sorts downwards again.
    sortingMethod_ = order.button.currentState() == SortState::Down ? order.up : order.down;
    update();
    onSort_();
}

void SortButtons::update() {
    for (Order& order : orders_)
        order.button.setCurrentState(sortingMethod_ == order.up     ? SortState::Up
                                     : sortingMethod_ == order.down ? SortState::Down
                                                                    : SortState::Off);
}

void SortButtons::reset() {
    for (Order& order : orders_) order.button.setCurrentState(SortState::Off);
}

}  // namespace Kelmar::inline Hoardkeep
