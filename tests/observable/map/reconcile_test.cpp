/*
 * Checks the functions that bring a collection into line with given content, by the exact events
 * its listeners hear: what stays is updated in place, what is new is added, and what is left over
 * is removed. The tables pair a change with its expected log. Two further tests cover edits of
 * records held by reference, which must not touch the object that others share, and operations
 * whose listener drops the last reference to the collection while they run.
 */
#include "observable/map/reconcile.h"

#include <gtest/gtest.h>

#include "observable/monitors.h"
#include "observable/seq/operators.h"
#include "observable/seq/shifted_index_seq.h"
#include "tests/observable/change_log.h"

namespace TorqEngine {
namespace {

// Written to the log as name and count together, so b with 2 done reads "b2".
struct Mission {
    std::string name;
    int done = 0;
    std::string toString() const { return name + toText(done); }
    bool operator==(const Mission&) const = default;
};
using Missions = Ref<KeyedSet<std::string, Mission>>;
using Counts = Ref<MutableMap<std::string, int>>;
using Names = Ref<ObservableSet<std::string>>;
using Letters = Ref<MutableSeq<std::string>>;

// What a collection's listeners hear while `change` brings it into line.
template <class Collection>
std::string heard(const Collection& collection, const std::function<void(const Collection&)>& change) {
    ChangeLog log;
    log.follow("", *collection);
    change(collection);
    return log.take();
}
Missions missions(std::initializer_list<Mission> records) {
    return make<KeyedSet<std::string, Mission>>(records, [](const Mission& mission) { return mission.name; });
}
Counts counts(std::initializer_list<Pair<std::string, int>> entries) {
    const auto map = make<MutableMap<std::string, int>>();
    map->addRange(entries);
    return map;
}
// What becomes of a record that the saved data does not mention: it keeps its name and its count
// returns to 0.
const auto fresh = [](const Mission& mission) { return Mission{mission.name, 0}; };

TEST(Reconcile, KeyedSets) {
    // `replaceAll` stores the given records in their order and removes the rest afterwards, so b
    // is updated and c added before a goes. `resetWith` removes nothing: b takes the saved 1, then
    // a and c go through `fresh`. `removeRange` follows the order of the keys it is given, not the
    // order in the set.
    const std::tuple<Missions, std::function<void(const Missions&)>, const char*> cases[] = {
        {missions({{"a", 1}, {"b", 1}}),
         [](auto& set) {
             Observable::replaceAll(set, {{"b", 2}, {"c", 1}});
         },
         "=b b2<b1, +c c1, -a a1"},
        {missions({{"a", 1}, {"b", 1}}), [](auto& set) { Observable::replaceAll(set, {}); }, "-a a1, -b b1"},
        {missions({}),
         [](auto& set) {
             Observable::replaceAll(set, {{"b", 2}, {"a", 1}});
         },
         "+b b2, +a a1"},
        {missions({{"a", 7}, {"b", 8}, {"c", 9}}),
         [](auto& set) {
             Observable::resetWith(set, std::vector<Mission>{{"b", 1}}, fresh);
         },
         "=b b1<b8, =a a0<a7, =c c0<c9"},
        {missions({{"a", 1}}), [](auto& set) { set->update("a", [](Mission& mission) { ++mission.done; }); },
         "=a a2<a1"},
        {missions({{"a", 1}}), [](auto& set) { set->update("a", [](Mission& mission) { mission.name = "b"; }); },
         "+b b1"},
        {missions({{"a", 1}, {"b", 1}}),
         [](auto& set) {
             set->removeRange({"b", "a"});
         },
         "-b b1, -a a1"},
    };
    for (const auto& [set, change, events] : cases) EXPECT_EQ(heard(set, change), events);
    // A key given twice is refused, unlike in `upsertRange`, where the later entry replaces the
    // earlier.
    EXPECT_THROW(Observable::replaceAll(missions({}), {{"a", 1}, {"a", 2}}), ArgumentError);
}

TEST(Reconcile, Maps) {
    const auto start = [] { return counts({{"x", 1}, {"y", 2}, {"z", 3}}); };
    // An equal value is still reported, as in "=z 3<3". With a single key, the entries are passed
    // in their order: x is removed, y updated, z removed. If the key is missing, it is added after
    // the others have gone.
    const std::pair<std::function<void(const Counts&)>, const char*> cases[] = {
        {[](auto& map) {
             Observable::replaceAll(map, {{"z", 3}, {"w", 4}});
         },
         "=z 3<3, +w 4, -x 1, -y 2"},
        {[](auto& map) { Observable::replaceAll(map, "y", 5); }, "-x 1, =y 5<2, -z 3"},
        {[](auto& map) { Observable::replaceAll(map, "w", 5); }, "-x 1, -y 2, -z 3, +w 5"},
        {[](auto& map) {
             // Both halves of a saved pair are converted: 7 becomes the key "7", and "yy" the
             // value 2, its length.
             const std::vector<Pair<int, std::string>> saved = {{7, "x"}, {8, "yy"}};
             Observable::replaceAll(
                 map, saved, [](int key) { return toText(key); }, [](const std::string& text) { return text.size(); });
         },
         "+7 1, +8 2, -x 1, -y 2, -z 3"},
        {[](auto& map) {
             // The default is made from the key. Its first character becomes an int, 120 for x and
             // 122 for z.
             Observable::resetWith(map, std::vector<Pair<std::string, int>>{{"y", 9}},
                                   [](const auto& key) { return key[0]; });
         },
         "=y 9<2, =x 120<1, =z 122<3"},
    };
    // `start` gives a new map for each case, so the cases do not build on one another.
    for (const auto& [change, events] : cases) EXPECT_EQ(heard(start(), change), events);
}

TEST(Reconcile, SetsAndLists) {
    const Names names = make<ObservableSet<std::string>>(std::vector<std::string>{"p", "q"});
    // r is added at index 2 before p is removed from index 0; q is in both and causes no event.
    EXPECT_EQ(heard<Names>(names, [](auto& set) { Observable::replaceAll(set, {"q", "r"}); }), "+2 r, -0 p");
    EXPECT_THROW(Observable::replaceAll(names, {"q", "q"}), ArgumentError);

    const Letters letters = make<MutableSeq<std::string>>(std::vector<std::string>{"a", "b", "c"});
    // A length of 2 first cuts off c, then overwrites what is left. Going to 3 afterwards reports
    // the two equal values again and appends one.
    EXPECT_EQ(heard<Letters>(letters, [](auto& seq) { Observable::replaceAll(seq, 2, "x"); }), "-2 c, =0 x<a, =1 x<b");
    EXPECT_EQ(heard<Letters>(letters, [](auto& seq) { Observable::replaceAll(seq, 3, "x"); }), "=0 x<x, =1 x<x, +2 x");
}

TEST(KeyedSet, EditsACopyOfASharedRecord) {
    struct Floor {
        int row;
        int level;
    };
    const auto floors = make<KeyedSet<int, Ref<Floor>>>([](const Ref<Floor>& floor) { return floor->row; });
    const Ref<Floor> before = std::make_shared<Floor>(Floor{3, 1});
    floors->add(before);
    // The function receives a copy, which then takes the place of the stored record; `before`
    // keeps its level 1.
    floors->update(3, [](Floor& floor) { ++floor.level; });
    EXPECT_EQ(floors->at(3)->level, 2);
    EXPECT_EQ(before->level, 1);
    EXPECT_THROW(floors->update(4, [](Floor&) {}), KeyNotFoundError);
    const Ref<Floor> other = std::make_shared<Floor>(Floor{3, 9});
    // A function that returns a record replaces the stored one by that very object, and the copy
    // it was given is dropped.
    floors->update(3, [&](Floor&) { return other; });
    EXPECT_EQ(floors->at(3), other);

    // An abstract type cannot be copied through its copy constructor, so the set has to use
    // `clone`, which keeps the derived type.
    struct Item {
        virtual ~Item() = default;
        virtual Ref<Item> clone() const = 0;
        int count = 1;
    };
    struct Egg final : Item {
        Ref<Item> clone() const override { return std::make_shared<Egg>(*this); }
    };
    const auto items = make<KeyedSet<int, Ref<Item>>>([](const Ref<Item>&) { return 0; });
    items->add(std::make_shared<Egg>());
    items->update(0, [](Item& item) { ++item.count; });
    EXPECT_TRUE(std::dynamic_pointer_cast<Egg>(items->at(0)));
    EXPECT_EQ(items->at(0)->count, 2);
}

// Nothing else holds what it lets go of.
template <class Collection, class Operation>
void whileAListenerLetsGo(Ref<Collection> collection, Operation operate) {
    // A reference without ownership: the parameter `collection` is the one owner, as the callers
    // pass in temporaries.
    Collection& plain = *collection;
    Ref<Registration> listening;
    // Assigned after its declaration because the listener captures it. On the first event the
    // listener gives up the collection and its own registration, while the code that called it is
    // still running; from then on the operation has to keep alive whatever it needs.
    listening = Observable::onAnyChange(plain, [&] {
        collection = nullptr;
        listening = nullptr;
    });
    operate(plain, collection);
    // Null only if the listener ran, so an operation without any event fails here.
    EXPECT_FALSE(collection);
}

// The operations on maps and sets touch two entries, so there is work left to do when the first
// event has released the collection.
TEST(Reconcile, AListenerMayLetGoOfACollectionInALongOperation) {
    const auto map = [] { return counts({{"a", 1}, {"b", 2}}); };
    whileAListenerLetsGo(map(), [](auto& map, auto&) { map.clear(); });
    // Asking for the keys creates a list that the clear has to tell as well.
    whileAListenerLetsGo(map(), [](auto& map, auto&) { map.keys(), map.clear(); });
    whileAListenerLetsGo(map(), [](auto& map, auto&) { map.addRange({{"c", 1}, {"d", 2}}); });
    whileAListenerLetsGo(map(), [](auto& map, auto&) { map.upsertRange({{"b", 1}, {"c", 2}}); });
    // Gets the owning reference itself, which turns null while `replaceAll` is at work.
    whileAListenerLetsGo(map(), [](auto&, auto& held) { Observable::replaceAll(held, {{"c", 1}, {"d", 2}}); });
    const auto set = [] { return missions({{"a", 1}, {"b", 1}}); };
    whileAListenerLetsGo(set(), [](auto& set, auto&) { set.addRange({{"c", 1}, {"d", 1}}); });
    whileAListenerLetsGo(set(), [](auto& set, auto&) { set.upsertRange({{"a", 2}, {"b", 2}}); });
    whileAListenerLetsGo(set(), [](auto& set, auto&) { set.removeRange({"a", "b"}); });
    whileAListenerLetsGo(set(), [](auto& set, auto&) { set.replace({"a", 1}, {"c", 1}); });
    whileAListenerLetsGo(make<ObservableSet<int>>(), [](auto& set, auto&) { set.addRange({1, 2}); });
    // Stays alive throughout; only the views built on it are let go.
    const Ref<Seq<int>> numbers = make<MutableSeq<int>>(std::vector{1, 2, 3, 4});
    whileAListenerLetsGo(Observable::paged(numbers, 2), [](auto& pages, auto&) { pages.nextPage(); });
    whileAListenerLetsGo(Observable::slice(numbers, 0, 1), [](auto& slice, auto&) { slice.expandTo(4); });
    whileAListenerLetsGo(make<ShiftedIndexSeq<int>>(numbers, 0), [](auto& turned, auto&) { turned.shift(2); });
}

}  // namespace
}  // namespace TorqEngine
