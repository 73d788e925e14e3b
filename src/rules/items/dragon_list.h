#pragma once

#include "observable/seq/seq.h"
#include "rules/items/inventory_item.h"

namespace Kelmar::inline Hoardkeep {

// The orders in which characters can be listed, by the state of the button that selects them.
enum class Sorting { LVUP, LVDOWN, STARUP, STARDOWN, IDUP, IDDOWN, DPSUP, DPSDOWN };
BOOST_DESCRIBE_ENUM(Sorting, LVUP, LVDOWN, STARUP, STARDOWN, IDUP, IDDOWN, DPSUP, DPSDOWN)

enum class SortState { Up, Down, Off };
BOOST_DESCRIBE_ENUM(SortState, Up, Down, Off)

// Sorts dragons and managers: a list once, a sequence for as long as it is watched. Managers know only the orders by
// stars and by id. A list whose order isn't known stays as it is.
struct TowerHelper {
    using Dragons = std::vector<Ref<const DragonItem>>;

    static Dragons sortBy(Dragons dragons, Sorting sorting);
    template <class T>
    static std::vector<Ref<const T>> sortBy(std::vector<Ref<const T>> characters, Sorting sorting);

    static Ref<Seq<Ref<const DragonItem>>> sortBy(const Ref<Seq<Ref<const DragonItem>>>& dragons, Sorting sorting);
    template <class T>
    static Ref<Seq<Ref<const T>>> sortBy(const Ref<Seq<Ref<const T>>>& characters, Sorting sorting);
};

}  // namespace Kelmar::inline Hoardkeep
