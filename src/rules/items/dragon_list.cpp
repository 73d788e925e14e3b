#include "rules/items/dragon_list.h"

#include "engine/log.h"
#include "observable/seq/operators.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Dragon = Ref<const DragonItem>;

int rarity(const auto& character) { return character->info()->rarity; }
int index(const Dragon& dragon) { return dragon->dragonInfo()->dragonIndex; }
int level(const Dragon& dragon) { return dragon->level; }

// Keeps the order of those whose keys are equal. `compare` may combine several keys.
template <class T, class Key>
std::vector<T> sorted(std::vector<T> list, Key key, int direction = 1) {
    using K = std::decay_t<std::invoke_result_t<Key&, const T&>>;
    std::vector<std::pair<K, T>> keyed;
    for (T& item : list) keyed.emplace_back(key(item), std::move(item));
    std::stable_sort(keyed.begin(), keyed.end(),
                     [=](const auto& a, const auto& b) { return compare(a.first, b.first) * direction < 0; });
    for (std::size_t i = 0; i < list.size(); ++i) list[i] = std::move(keyed[i].second);
    return list;
}

template <class T>
T unsorted(const T& list, const std::string& message) {
    engine::Log::error(message);
    return list;
}

}  // namespace

TowerHelper::Dragons TowerHelper::sortBy(Dragons dragons, Sorting sorting) {
    const auto stars = [](int direction) {
        return [direction](const Dragon& dragon) { return Pair<int, int>{rarity(dragon) * direction, index(dragon)}; };
    };
    const auto dps = [](const Dragon& dragon) { return dragon->getDps(); };
    switch (sorting) {
        case Sorting::LVUP:
            return sorted(std::move(dragons), level);
        case Sorting::LVDOWN:
            return sorted(std::move(dragons), level, -1);
        case Sorting::STARUP:
            return sorted(std::move(dragons), stars(1));
        case Sorting::STARDOWN:
            return sorted(std::move(dragons), stars(-1));
        case Sorting::IDUP:  // the other way round, as players know it
            return sorted(std::move(dragons), index, -1);
        case Sorting::IDDOWN:
            return sorted(std::move(dragons), index);
        case Sorting::DPSUP:
            return sorted(std::move(dragons), dps);
        case Sorting::DPSDOWN:
            return sorted(std::move(dragons), dps, -1);
    }
    return unsorted(dragons, "Sorting type not handled: " + toText(sorting));
}

template <class T>
std::vector<Ref<const T>> TowerHelper::sortBy(std::vector<Ref<const T>> characters, Sorting sorting) {
    const auto id = [](const Ref<const T>& character) { return character->id; };
    const auto stars = [](int direction) {
        return [direction](const Ref<const T>& character) {
            return Pair<int, std::string>{rarity(character) * direction, character->id};
        };
    };
    switch (sorting) {
        case Sorting::STARUP:
            return sorted(std::move(characters), stars(1));
        case Sorting::STARDOWN:
            return sorted(std::move(characters), stars(-1));
        case Sorting::IDUP:
            return sorted(std::move(characters), id, -1);
        case Sorting::IDDOWN:
            return sorted(std::move(characters), id);
        default:
            return unsorted(characters, "Case not handled");
    }
}

// The inventory's own id ends each key, so that no two are the same.
Ref<Seq<Dragon>> TowerHelper::sortBy(const Ref<Seq<Dragon>>& dragons, Sorting sorting) {
    const auto itemID = [](const Dragon& dragon) { return dragon->itemID; };
    const auto dps = [](const Dragon& dragon) { return dragon->dpsSortKey(); };
    switch (sorting) {
        case Sorting::LVUP:
        case Sorting::LVDOWN:
            return Observable::sortBy(dragons, level, itemID, sorting == Sorting::LVUP);
        case Sorting::STARUP:
        case Sorting::STARDOWN:
            return Observable::sortBy(
                dragons, [](const Dragon& dragon) { return rarity(dragon); }, index, itemID,
                sorting == Sorting::STARUP);
        case Sorting::IDUP:
        case Sorting::IDDOWN:
            return Observable::sortBy(dragons, index, itemID, sorting == Sorting::IDDOWN);
        case Sorting::DPSUP:
        case Sorting::DPSDOWN:
            return Observable::sortBy(dragons, dps, level, itemID, sorting == Sorting::DPSUP);
    }
    return unsorted(dragons, "Sorting type not handled: " + toText(sorting));
}

template <class T>
Ref<Seq<Ref<const T>>> TowerHelper::sortBy(const Ref<Seq<Ref<const T>>>& characters, Sorting sorting) {
    using Character = Ref<const T>;
    const auto id = [](const Character& character) { return character->id; };
    const auto itemID = [](const Character& character) { return character->itemID; };
    switch (sorting) {
        case Sorting::STARUP:
        case Sorting::STARDOWN:
            return Observable::sortBy(
                characters, [](const Character& character) { return rarity(character); }, id, itemID,
                sorting == Sorting::STARUP);
        case Sorting::IDUP:
        case Sorting::IDDOWN:
            return Observable::sortBy(characters, id, itemID, sorting == Sorting::IDDOWN);
        default:
            return unsorted(characters, "Sorting Case not handled: " + toText(sorting));
    }
}

template std::vector<Ref<const BankManagerItem>> TowerHelper::sortBy(std::vector<Ref<const BankManagerItem>>, Sorting);
template std::vector<Ref<const ElevatorManagerItem>> TowerHelper::sortBy(std::vector<Ref<const ElevatorManagerItem>>,
                                                                         Sorting);
template Ref<Seq<Ref<const BankManagerItem>>> TowerHelper::sortBy(const Ref<Seq<Ref<const BankManagerItem>>>&, Sorting);
template Ref<Seq<Ref<const ElevatorManagerItem>>> TowerHelper::sortBy(const Ref<Seq<Ref<const ElevatorManagerItem>>>&,
                                                                      Sorting);

}  // namespace Kelmar::inline Hoardkeep
