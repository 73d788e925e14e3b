/*
 * Checks what a mutable map, a keyed set and a set tell their listeners, in what order, and what
 * they hold afterwards. Tests fill a collection, attach a log or listeners, make a change and
 * compare the events as text. The later map tests let listeners throw or change the map in the
 * middle of a change, when some lists have heard of it and others have not, and require that the
 * lists and views still end up equal to the map.
 */
#include "observable/map/mutable_map.h"

#include <cmath>
#include <map>

#include "observable/map/filtered_map.h"
#include "observable/map/keyed_set.h"
#include "observable/map/observable_set.h"
#include "tests/observable/change_log.h"
#include "tests/observable/map/map_mirror.h"

namespace TorqEngine {
namespace {

using Counts = MutableMap<std::string, int>;

struct Step {
    const char* name;
    std::vector<Pair<std::string, int>> entries;
    std::function<void(Counts&)> edit;
    // Events as the log writes them: a prefix for the list, a sign, the index or key, then the
    // value, with "new<old" for an update. So "v=0 2<1" says that index 0 of the values went from
    // 1 to 2, and "+b 2" that the map itself gained b.
    const char* heard;
    const char* values;
};

TEST(MutableMap, TellsItsListsFirstAndThenItsOwnListeners) {
    // With a and b both 1, updating b changes the first 1 in the values, at index 0, although b is
    // at index 1 in the keys and pairs. The later removal of a therefore finds its 1 at index 1,
    // hence "v-1 1". A clear empties the lists from the back, but the map's own listeners hear the
    // entries from the front.
    const Step steps[] = {
        {"add", {{"a", 1}}, [](Counts& m) { m.add("b", 2); }, "k+1 b, v+1 2, p+1 (b, 2), +b 2", "1 2"},
        {"remove", {{"a", 1}, {"b", 2}}, [](Counts& m) { m.remove("a"); }, "k-0 a, v-0 1, p-0 (a, 1), -a 1", "2"},
        {"an equal value", {{"a", 1}}, [](Counts& m) { m.upsert("a", 1); }, "v=0 1<1, p=0 (a, 1)<(a, 1), =a 1<1", "1"},
        {"the first of equal values",
         {{"a", 1}, {"b", 1}},
         [](Counts& m) { m.update("b", 2), m.remove("a"); },
         "v=0 2<1, p=1 (b, 2)<(b, 1), =b 2<1, k-0 a, v-1 1, p-0 (a, 1), -a 1",
         "2"},
        {"clear",
         {{"a", 1}, {"b", 2}},
         [](Counts& m) { m.clear(); },
         "k-1 b, k-0 a, v-1 2, v-0 1, p-1 (b, 2), p-0 (a, 1), -a 1, -b 2",
         ""},
        {"clear of nothing", {}, [](Counts& m) { m.clear(); }, "", ""},
        {"upsertRange",
         {},
         [](Counts& m) {
             // A key repeated in the range is no error here: the second a is an update of the
             // first.
             m.upsertRange({{"a", 1}, {"a", 2}});
         },
         "k+0 a, v+0 1, p+0 (a, 1), +a 1, v=0 2<1, p=0 (a, 2)<(a, 1), =a 2<1",
         "2"},
    };
    for (const Step& step : steps) {
        SCOPED_TRACE(step.name);
        const auto map = make<Counts>();
        // Done before the log follows anything, so the starting entries are not in the events.
        map->addRange(step.entries);
        ChangeLog log;
        log.follow("k", *map->keys());
        log.follow("v", *map->values());
        log.follow("p", *map->pairs());
        log.follow("", *map);
        step.edit(*map);
        EXPECT_EQ(log.take(), step.heard);
        EXPECT_EQ(text(*map->values()), step.values);
    }
}

TEST(MutableMap, MisuseChangesNothing) {
    const auto map = make<Counts>();
    map->addRange({{"a", 1}, {"b", 2}});
    const auto keys = map->keys();
    ChangeLog log;
    log.follow("", *map);
    EXPECT_THROW(map->add("a", 3), ArgumentError);
    EXPECT_THROW(map->remove("c"), KeyNotFoundError);
    EXPECT_THROW(map->update("c", 3), KeyNotFoundError);
    EXPECT_THROW(map->at("c"), KeyNotFoundError);
    EXPECT_EQ(map->tryGetValue("c"), nullptr);
    EXPECT_EQ(map->getOrElse("c", 7), 7);
    EXPECT_EQ(log.take(), "");
    EXPECT_EQ(text(*keys), "a b");
    // Asking again gives the same list object, so those who share it see the same changes.
    EXPECT_EQ(map->keys(), keys);

    // The range is added one by one: c 3 stays and is heard, the second c throws, and d is not
    // reached.
    EXPECT_THROW(map->addRange({{"c", 3}, {"c", 4}, {"d", 5}}), ArgumentError);
    EXPECT_EQ(log.take(), "+c 3");

    // An iterator from before a change throws when it is advanced, instead of walking entries that
    // have moved.
    auto walk = map->begin();
    map->remove("b");
    EXPECT_THROW(++walk, InvalidOperationError);
}

TEST(MutableMap, AListenerThatThrowsDoesNotCutAChangeShort) {
    const auto map = make<Counts>();
    map->addRange({{"a", 1}, {"b", 2}});
    const auto pairs = map->pairs();
    const auto copy = make<FilteredMap<std::string, int>>(map, [](int) { return true; });
    // Throws while the keys are being told, before the pairs and the map's own listeners have
    // heard of the new entry.
    const auto failing = map->keys()->onAdded().register_([](int, const std::string&) { throw Error("keys"); });
    const auto removing = map->onRemoved().register_([](const std::string& key, int) { throw Error(key); });

    try {
        map->add("c", 3);
        FAIL();
    } catch (const Error& error) {
        // A single failure comes out as the exception that was thrown; several are gathered in an
        // EventFireException, as below.
        EXPECT_EQ(error.message(), "keys");
    }
    EXPECT_EQ(text(*pairs), "(a, 1) (b, 2) (c, 3)");
    EXPECT_EQ(copy->count(), 3);

    try {
        map->clear();
        FAIL();
    } catch (const EventFireException& error) {
        // One from the `onRemoved` listener for each of a, b and c. The listener of the keys hears
        // additions only and adds none.
        EXPECT_EQ(error.exceptions.size(), 3u);
    }
    EXPECT_EQ(pairs->count(), 0);
    EXPECT_EQ(copy->count(), 0);
}

// A listener of one list changes the map while the other lists and the map's own listeners have not heard of the first
// change yet.
TEST(MutableMap, EverybodyStaysInStepWhenAListsListenerChangesTheMap) {
    // An edit of c has an effect only after the edit that adds c; for the other edits the check of
    // `containsKey` turns it into nothing, since `remove` and `update` throw for a missing key.
    const std::pair<const char*, std::function<void(Counts&)>> nested[] = {
        {"add",
         [](Counts& m) {
             if (!m.containsKey("z")) m.add("z", 9);
         }},
        {"remove",
         [](Counts& m) {
             if (m.containsKey("c")) m.remove("c");
         }},
        {"update",
         [](Counts& m) {
             if (m.containsKey("c")) m.update("c", 8);
         }},
        {"clear", [](Counts& m) { m.clear(); }},
        {"the first look at a list", [](Counts& m) { m.pairs(); }},
    };
    const std::function<void(Counts&)> edits[] = {
        [](Counts& m) { m.add("c", 3); },
        [](Counts& m) { m.update("b", 3); },
        [](Counts& m) { m.remove("a"); },
        [](Counts& m) { m.clear(); },
    };
    for (const auto& [name, change] : nested) {
        for (const auto& edit : edits) {
            SCOPED_TRACE(name);
            const auto map = make<Counts>();
            map->addRange({{"a", 1}, {"b", 2}});
            const auto values = map->values();
            const auto everything = [](int) { return true; };
            // Built before the listeners below, so this view follows the map through both the
            // outer and the nested change, while `late` starts in the middle.
            const Ref<Map<std::string, int>> view = make<FilteredMap<std::string, int>>(map, everything);
            Ref<Map<std::string, int>> late;
            RegistrationGroup listening;
            // The flag is shared because the callable is registered twice and may be copied. It is
            // set before the change is made, so events of the nested change return at once instead
            // of starting another.
            const auto once = [&, &change = change, done = std::make_shared<bool>()] {
                if (std::exchange(*done, true)) return;
                // A view made now reads a map that has changed already, while the event for that
                // change may still be on its way. It must not count the change twice.
                late = make<FilteredMap<std::string, int>>(map, everything);
                change(*map);
            };
            listening += Observable::onAnyChange(*map->keys(), once);
            listening += Observable::onAnyChange(*values, once);
            edit(*map);

            std::vector<Pair<std::string, int>> entries;
            // The values may stand in another order than the map's entries, since an update looks
            // for an equal value, so only their number and content are compared. Keys and pairs
            // must match in order too.
            std::multiset<int> held;
            for (const auto& [key, value] : *map) entries.push_back({key, value}), held.insert(value);
            const std::vector<Pair<std::string, int>> pairs(map->pairs()->begin(), map->pairs()->end());
            EXPECT_EQ(pairs, entries);
            EXPECT_EQ(std::vector<std::string>(map->keys()->begin(), map->keys()->end()), map->getKeys());
            EXPECT_EQ(std::multiset<int>(values->begin(), values->end()), held);
            // Reading through the mirror also compares `at` and `count` with the iteration.
            const auto read = &Mirror<Map<std::string, int>>::read;
            EXPECT_EQ(read(*view), read(*map));
            EXPECT_EQ(read(*late), read(*map));
        }
    }
}

// Two listeners work against each other during one `add`: the one on the keys replaces 1 by 2, and
// the one on the values removes the entry on hearing 1. The replacement has to win, so the map
// ends with 2 even if the entry went in between. The values listener ignores 2, so the entry then
// stays.
TEST(MutableMap, AnEntryThatGoesWhileItIsReplacedIsAddedAgain) {
    const auto map = make<Counts>();
    const auto keys = map->keys();
    const auto values = map->values();
    const auto replaces = keys->onAdded().register_([&](int, const std::string& key) { map->upsert(key, 2); });
    const auto removes = values->onAdded().register_([&](int, int value) {
        if (value == 1) map->remove("a");
    });
    map->add("a", 1);
    EXPECT_EQ(map->at("a"), 2);
}

TEST(MutableMap, AListenerThatAddsDuringClearKeepsItsEntry) {
    const auto map = make<Counts>();
    map->addRange({{"a", 1}, {"b", 2}});
    const auto listening = map->onRemoved().register_([&](const std::string& key, int) {
        // The key is gone from the map by the time its removal is told.
        EXPECT_FALSE(map->containsKey(key));
        // Added for one key only, as a second `add` of the same key would throw. The clear goes on
        // to b after this, yet must leave the new entry alone.
        if (key == "a") map->add("new", 3);
    });
    map->clear();
    EXPECT_EQ(map->getKeys(), std::vector<std::string>{"new"});
}

// NaN differs from itself, so a search with == would not find it in the values or the pairs. The
// test replaces a NaN by a number, then a number by a NaN, and removes that entry again.
TEST(MutableMap, ListsFindValuesThatEqualNothing) {
    const auto map = make<MutableMap<int, float>>();
    map->add(1, std::nanf(""));
    map->add(2, 2.0f);
    const auto values = map->values();
    const auto pairs = map->pairs();
    map->update(1, 1.0f);
    EXPECT_EQ(text(*values), "1 2");
    map->update(2, std::nanf(""));
    map->remove(2);
    EXPECT_EQ(text(*values), "1");
    EXPECT_EQ(text(*pairs), "(1, 1)");
}

// `id` can be changed after a record is stored, which the test of the keyed set makes use of;
// `toString` puts the name into the log.
struct Worker : Object {
    Worker(int id, std::string name) : id(id), name(std::move(name)) {}
    std::string toString() const override { return name; }
    int id;
    std::string name;
};

TEST(KeyedSet, FindsRecordsByTheirOwnKey) {
    const auto ann = make<Worker>(1, "Ann"), bob = make<Worker>(2, "Bob"), bea = make<Worker>(2, "Bea");
    const auto set =
        make<KeyedSet<int, Ref<Worker>>>(std::vector{ann, bob}, [](const Ref<Worker>& w) { return w->id; });
    ChangeLog log;
    log.follow("v", *set->values());
    log.follow("", *set);

    // Bea has the key 2, which Bob holds already.
    EXPECT_THROW(set->add(bea), ArgumentError);
    set->update(bob);
    EXPECT_EQ(log.take(), "v=1 Bob<Bob, =2 Bob<Bob");
    set->remove(bea);  // whoever is stored under its key
    EXPECT_EQ(log.take(), "v-1 Bob, -2 Bob");
    set->upsert(bea);
    set->remove(1);
    EXPECT_EQ(log.take(), "v+1 Bea, +2 Bea, v-0 Ann, -1 Ann");
    EXPECT_THROW(set->remove(1), KeyNotFoundError);

    // `at` goes by the key kept at storing, 2, while `keyOf` computes it from the record as it is
    // now, 5.
    bea->id = 5;  // edited in place: stays where it was stored
    EXPECT_EQ(set->at(2), bea);
    EXPECT_EQ(set->keyOf(bea), 5);
    EXPECT_THROW((make<KeyedSet<int, Ref<Worker>>>(std::vector{ann, ann}, [](const Ref<Worker>& w) { return w->id; })),
                 ArgumentError);
}

// Two listeners edit the same record during one `add`, one after hearing the name and one after
// hearing the value. Both edits must add up to one egg and one straw. Each edits the record
// through a function and uses no more than the name from its event, because the value it was
// handed may be out of date.
TEST(KeyedSet, KeepsWhatListenersOfTwoListsChangeInARecord) {
    struct Nest {
        std::string name;
        int eggs = 0, straw = 0;
        bool operator==(const Nest&) const = default;
    };
    const auto nests = make<KeyedSet<std::string, Nest>>(&Nest::name);
    const auto names = nests->keys();
    const auto values = nests->values();
    const auto lays = names->onAdded().register_(
        [&](int, const std::string& name) { nests->update(name, [](Nest& nest) { ++nest.eggs; }); });
    const auto pads = values->onAdded().register_(
        [&](int, const Nest& nest) { nests->update(nest.name, [](Nest& nest) { ++nest.straw; }); });
    nests->add({"a"});
    EXPECT_EQ(nests->at("a"), (Nest{"a", 1, 1}));
}

TEST(ObservableSet, HoldsEachValueOnceInTheOrderOfAdding) {
    const auto set = make<ObservableSet<std::string>>();
    ChangeLog log;
    log.follow("", *set);
    set->addRange({"a", "b", "c"});
    set->remove("b");
    EXPECT_EQ(log.take(), "+0 a, +1 b, +2 c, -1 b");
    EXPECT_EQ(text(*set), "a c");
    try {
        // x is added before a is refused, and y is not reached, so the set now holds a, c, x.
        set->addRange({"x", "a", "y"});
        FAIL();
    } catch (const ArgumentError& error) {
        EXPECT_EQ(error.message(), "Value already exist in set: a");
    }
    try {
        set->remove("b");
        FAIL();
    } catch (const KeyNotFoundError& error) {
        EXPECT_EQ(error.message(), "Value not found in set: b");
    }
    // Discards the event for x.
    log.take();
    // The set is empty before the first removal is told: `contains("a")` is false even while x is
    // reported, although a comes last.
    const auto listening =
        set->onRemoved().register_([&](int, const std::string&) { EXPECT_FALSE(set->contains("a")); });
    set->clear();
    EXPECT_EQ(log.take(), "-2 x, -1 c, -0 a");
}

}  // namespace
}  // namespace TorqEngine
