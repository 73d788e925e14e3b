/*
 * Puts dragons and managers in the order that a Sorting asks for, either as a sorted copy of a
 * list or as a sequence built with Observable::sortBy. The dragon overloads handle level and dps
 * themselves and pass the rest to sortedByInfo, which managers use directly. Lists rely on a
 * stable sort for ties, while sequences end their keys with the item id. A new order has to be
 * added to both forms, or one of them logs an error and leaves its input unsorted.
 */
#include "rules/items/dragon_list.h"

#include "engine/log.h"
#include "observable/seq/operators.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Dragon = Ref<const DragonItem>;

int rarity(const auto& character) { return character->info()->rarity; }
int index(const Dragon& dragon) { return dragon->dragonInfo()->dragonIndex; }
int level(const Dragon& dragon) { return dragon->level; }
std::string id(const auto& character) { return character->id; }
// The last key of sorted sequences, which tells all characters apart.
Guid itemID(const auto& character) { return character->itemID; }

// Keeps the order of those whose keys are equal. `compare` may combine several keys.
template <class T, class Key>
std::vector<T> sorted(std::vector<T> list, Key key, int direction = 1) {
    using K = std::decay_t<std::invoke_result_t<Key&, const T&>>;
    // Each key is computed once, before sorting, so a costly one such as the dps isn't worked out
    // again for every comparison.
    std::vector<std::pair<K, T>> keyed;
    // Reading the key beside the move is fine: std::move only casts, and the item is moved inside
    // emplace_back, after key(item) has returned. The list keeps its size and is refilled below.
    for (T& item : list) keyed.emplace_back(key(item), std::move(item));
    // Flipping the sign instead of reversing the result keeps ties in their old order when
    // descending too: levels 3a, 5b, 5c become 5b, 5c, 3a.
    std::stable_sort(keyed.begin(), keyed.end(),
                     [=](const auto& a, const auto& b) { return compare(a.first, b.first) * direction < 0; });
    for (std::size_t i = 0; i < list.size(); ++i) list[i] = std::move(keyed[i].second);
    return list;
}

// For a list this returns a copy, for a sequence the same sequence again.
template <class T>
T unsorted(const T& list, const std::string& message) {
    engine::Log::error(message);
    return list;
}

// The orders that dragons and managers share. `id` is what they go by.
template <class T, class ID>
std::vector<T> sortedByInfo(std::vector<T> characters, Sorting sorting, ID id, const std::string& unknown) {
    // The direction is part of the key, so it turns only the rarity round and ids ascend both
    // ways. With rarity and id of (3, 7), (5, 9) and (5, 2), STARDOWN compares (-3, 7), (-5, 9)
    // and (-5, 2) and gives ids 2, 9, 7.
    const auto stars = [id](int direction) {
        return [=](const T& character) { return Pair{rarity(character) * direction, id(character)}; };
    };
    switch (sorting) {
        case Sorting::STARUP:
            return sorted(std::move(characters), stars(1));
        case Sorting::STARDOWN:
            return sorted(std::move(characters), stars(-1));
        case Sorting::IDUP:  // the other way round, as players know it
            return sorted(std::move(characters), id, -1);
        case Sorting::IDDOWN:
            return sorted(std::move(characters), id);
        default:
            return unsorted(characters, unknown);
    }
}

template <class T, class ID>
Ref<Seq<T>> sortedByInfo(const Ref<Seq<T>>& characters, Sorting sorting, ID id, const std::string& unknown) {
    switch (sorting) {
        case Sorting::STARUP:
        case Sorting::STARDOWN:
            return Observable::sortBy(characters, rarity<T>, id, itemID<T>, sorting == Sorting::STARUP);
        case Sorting::IDUP:
        case Sorting::IDDOWN:
            // The last argument asks for ascending order, and IDDOWN is the ascending one here,
            // just as in the list version.
            return Observable::sortBy(characters, id, itemID<T>, sorting == Sorting::IDDOWN);
        default:
            return unsorted(characters, unknown);
    }
}

}  // namespace

TowerHelper::Dragons TowerHelper::sortBy(Dragons dragons, Sorting sorting) {
    switch (sorting) {
        case Sorting::LVUP:
        case Sorting::LVDOWN:
            return sorted(std::move(dragons), level, sorting == Sorting::LVUP ? 1 : -1);
        case Sorting::DPSUP:
        case Sorting::DPSDOWN:
            return sorted(
                std::move(dragons), [](const Dragon& dragon) { return dragon->getDps(); },
                sorting == Sorting::DPSUP ? 1 : -1);
        default:
            // Both tiers of a dragon have the same index, so they tie here and stay as they came.
            return sortedByInfo(std::move(dragons), sorting, index, "Sorting type not handled: " + toText(sorting));
    }
}

template <class T>
std::vector<Ref<const T>> TowerHelper::sortBy(std::vector<Ref<const T>> characters, Sorting sorting) {
    return sortedByInfo(std::move(characters), sorting, id<Ref<const T>>, "Case not handled");
}

Ref<Seq<Dragon>> TowerHelper::sortBy(const Ref<Seq<Dragon>>& dragons, Sorting sorting) {
    switch (sorting) {
        case Sorting::LVUP:
        case Sorting::LVDOWN:
            return Observable::sortBy(dragons, level, itemID<Dragon>, sorting == Sorting::LVUP);
        case Sorting::DPSUP:
        case Sorting::DPSDOWN:
            // Equal dps falls back on the level and then on the item id, whereas the list version
            // keeps the incoming order.
            return Observable::sortBy(
                dragons, [](const Dragon& dragon) { return dragon->dpsSortKey(); }, level, itemID<Dragon>,
                sorting == Sorting::DPSUP);
        default:
            return sortedByInfo(dragons, sorting, index, "Sorting type not handled: " + toText(sorting));
    }
}

template <class T>
Ref<Seq<Ref<const T>>> TowerHelper::sortBy(const Ref<Seq<Ref<const T>>>& characters, Sorting sorting) {
    return sortedByInfo(characters, sorting, id<Ref<const T>>, "Sorting Case not handled: " + toText(sorting));
}

// The template bodies are in this source file, so each character type that other files sort needs
// its list and sequence versions instantiated here, or linking fails.
template std::vector<Ref<const BankManagerItem>> TowerHelper::sortBy(std::vector<Ref<const BankManagerItem>>, Sorting);
template std::vector<Ref<const ElevatorManagerItem>> TowerHelper::sortBy(std::vector<Ref<const ElevatorManagerItem>>,
                                                                         Sorting);
template Ref<Seq<Ref<const BankManagerItem>>> TowerHelper::sortBy(const Ref<Seq<Ref<const BankManagerItem>>>&, Sorting);
template Ref<Seq<Ref<const ElevatorManagerItem>>> TowerHelper::sortBy(const Ref<Seq<Ref<const ElevatorManagerItem>>>&,
                                                                      Sorting);

}  // namespace Kelmar::inline Hoardkeep
