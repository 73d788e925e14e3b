#pragma once

#include "core/pair.h"
#include "core/process_wide.h"
#include "observable/seq/mutable_single_seq.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// What the running skill of a dragon changes on its floor.
struct DragonModifier {
    float attackDamageMultiplier = 1;
    float upgradeCostMultiplier = 1;
    float attackSpeedMultiplier = 1;
    float eggRespawnTimeMultiplier = 1;
    float eggDropMultiplier = 1;
    int maxEggCountInc = 0;
    bool instantCash = false;  // money of eggs goes straight to the player

    bool operator==(const DragonModifier&) const = default;
};

// What the running skill of an elevator manager changes on the cage.
struct ElevatorModifier {
    float movingSpeedMultiplier = 1;
    float loadingSpeedMultiplier = 1;
    float maxLoadMultiplier = 1;

    bool operator==(const ElevatorModifier&) const = default;
};

// What the same skill changes on the price of the elevator's levels.
struct WarehouseModifier {
    float upgradeCostMultiplier = 1;

    bool operator==(const WarehouseModifier&) const = default;
};

// What the running skill of a bank manager changes on the price of the bank's levels.
struct BankModifier {
    float upgradeCostMultiplier = 1;

    bool operator==(const BankModifier&) const = default;
};

// The modifiers that prices depend on. Whoever works in the tower sets them as skills begin and end; prices and screens
// follow them. There is always one, and where nobody has set it, it changes nothing.
class TowerModifiers final : public Object {
public:
    template <class Modifier>
    using Current = Ref<MutableSingleSeq<Modifier>>;

    static const Ref<TowerModifiers>& instance() { return singleton<TowerModifiers>(); }

    // By world, and for dragons by world and floor.
    const Current<DragonModifier>& dragon(const StringIntPair& floor) { return current(dragons_, floor); }
    const Current<WarehouseModifier>& warehouse(const std::string& mapID) { return current(warehouses_, mapID); }
    const Current<BankModifier>& bank(const std::string& mapID) { return current(banks_, mapID); }

private:
    template <class K, class Modifier>
    static const Current<Modifier>& current(OrderedMap<K, Current<Modifier>>& all, const K& key) {
        auto& found = all[key];
        if (!found) found = make<MutableSingleSeq<Modifier>>(Modifier());
        return found;
    }

    OrderedMap<StringIntPair, Current<DragonModifier>> dragons_;
    OrderedMap<std::string, Current<WarehouseModifier>> warehouses_;
    OrderedMap<std::string, Current<BankModifier>> banks_;
};

}  // namespace Kelmar::inline Hoardkeep
