/*
 * Checks what listeners of map views and groups hear when the maps or sequences beneath them
 * change, and in which order. A table pairs a view with starting contents, edits and the expected
 * line of a ChangeLog; one test runs all its rows. The tests after it take single rules: lookups
 * that are refused, mappings that throw, how long lists and views live, and when a group appears,
 * goes or is used again. The order of registration matters in them, since it decides who hears of
 * a change first.
 */
#include "observable/map/combined_map.h"
#include "observable/map/consolidated_map.h"
#include "observable/map/element_aggregate_map.h"
#include "observable/map/filtered_map.h"
#include "observable/map/group_impl.h"
#include "observable/map/key_mapped_map.h"
#include "observable/map/map_with_fallback.h"
#include "observable/map/merged_map.h"
#include "observable/map/min_value_map.h"
#include "observable/map/mutable_map.h"
#include "observable/map/re_indexed_map.h"
#include "observable/map/value_mapped_map.h"
#include "observable/seq/mapped_seq.h"
#include "observable/seq/mutable_seq.h"
#include "tests/core/log_capture.h"
#include "tests/observable/change_log.h"

namespace TorqEngine {
namespace {

using Counts = MutableMap<std::string, int>;
using Maps = std::vector<Ref<Map<std::string, int>>>;

// A view over two maps, what happens to them, and what a listener of the view hears.
struct Case {
    const char* name;
    // Put in before the view is made, so the listener hears nothing of them.
    std::vector<Pair<std::string, int>> a, b;
    // Returns the view, which the test holds while the edits run.
    std::function<std::shared_ptr<Object>(ChangeLog&, const Ref<Counts>& a, const Ref<Counts>& b)> follow;
    std::function<void(Counts& a, Counts& b)> edit;
    const char* heard;
};

// Turns a function that makes a view of two maps into one that also logs the view's changes, under
// an empty name.
template <class Make>
auto view(Make make) {
    return [make](ChangeLog& log, const Ref<Counts>& a, const Ref<Counts>& b) {
        const auto view = make(a, b);
        log.follow("", *view);
        return std::shared_ptr<Object>(view);
    };
}

const auto filtered =
    view([](auto a, auto) { return make<FilteredMap<std::string, int>>(a, [](int v) { return v % 2 == 0; }); });
// Whole division: 10 and 11 both give 1, yet the update is told, as "=a 1<1".
const auto mapped =
    view([](auto a, auto) { return make<ValueMappedMap<std::string, int, int>>(a, [](int v) { return v / 10; }); });
// The key comes from the value. When 11 becomes 30 the entry changes its key, which is heard as
// "-1 11, +3 30".
const auto reIndexed =
    view([](auto a, auto) { return make<ReIndexedMap<std::string, int, int>>(a, [](int v) { return v / 10; }); });
const auto prefixed = view([](auto a, auto) {
    // The second function leads back from the view's key to that of the map; a key without the
    // prefix passes unchanged.
    return make<KeyMappedMap<std::string, std::string, int>>(
        a, [](const std::string& key) { return "p." + key; },
        [](const std::string& key) { return key.substr(0, 2) == "p." ? key.substr(2) : key; });
});
// The sum of the entries whose keys begin alike.
const auto summed = view([](auto a, auto) {
    // Negative values have a group of their own: w1 going from 5 to -2 first takes 5 from "w",
    // then founds "w-". A group whose last element goes stays, with the sum 0.
    return make<ConsolidatedMap<std::string, int, std::string, int>>(
        a, [](const std::string& key, int v) { return key.substr(0, 1) + (v < 0 ? "-" : ""); },
        [](const std::string&, int v) { return v; }, [](int sum, const std::string&, int v) { return sum + v; },
        [](int sum, const std::string&, int v) { return sum - v; });
});
// The second function takes out what the first put in: 2 + 3 = 5, and without the 3 it is 2 again.
// A key that both maps have lost stays, with 0.
const auto combined = view([](auto a, auto b) {
    return make<CombinedMap<std::string, int>>([](const std::string&, int x, int y) { return x + y; },
                                               [](const std::string&, int x, int y) { return x - y; }, a, Maps{b});
});
const auto smallest = view([](auto a, auto b) { return make<MinValueMap<std::string, int>>(Maps{a, b}); });
const auto product = view([](auto a, auto b) {
    return make<ElementAggregateMap<std::string, int>>([](int x, int y) { return x * y; }, a, Maps{b});
});
const auto fallback = view([](auto a, auto b) { return make<MapWithFallback<std::string, int>>(a, b); });
// Both entries of a shared key are told of: after "-a 1" the 2 of the second map is still there
// and changes to 3.
const auto merged = view([](auto a, auto b) { return make<MergedMap<std::string, int>>(a, b); });

const Case cases[] = {
    {"FilteredMap",
     {{"a", 1}, {"b", 2}, {"c", 3}},
     {},
     filtered,
     [](auto& a, auto&) {
         // An update to the same value is told too. 5 is odd, so b leaves; 6 is even, so a enters.
         // c stays odd and is not heard of, and clear() tells of a alone, the one entry still in
         // view.
         a.update("b", 4), a.update("b", 4), a.update("b", 5), a.update("a", 6), a.update("c", 7), a.remove("c"),
             a.clear();
     },
     "=b 4<2, =b 4<4, -b 4, +a 6, -a 6"},
    {"ValueMappedMap",
     {{"a", 10}},
     {},
     mapped,
     [](auto& a, auto&) { a.update("a", 11), a.add("b", 25), a.remove("a"); },
     "=a 1<1, +b 2, -a 1"},
    {"ReIndexedMap",
     {{"a", 10}, {"b", 20}},
     {},
     reIndexed,
     [](auto& a, auto&) { a.update("a", 11), a.update("a", 30), a.remove("b"); },
     "=1 11<10, -1 11, +3 30, -2 20"},
    {"KeyMappedMap",
     {{"a", 1}, {"b", 2}},
     {},
     prefixed,
     [](auto& a, auto&) { a.update("a", 5), a.remove("b"), a.add("c", 3); },
     "=p.a 5<1, -p.b 2, +p.c 3"},
    {"ConsolidatedMap",
     {{"w1", 5}, {"w2", 7}},
     {},
     summed,
     [](auto& a, auto&) { a.update("w2", 9), a.remove("w1"), a.remove("w2"), a.add("w3", 4), a.update("w3", 4); },
     "=w 14<12, =w 9<14, =w 0<9, =w 4<0, =w 4<4"},
    {"ConsolidatedMap, from group to group",
     {{"w1", 5}},
     {},
     summed,
     [](auto& a, auto&) { a.update("w1", -2), a.update("w1", 3); },
     "=w 0<5, +w- -2, =w- 0<-2, =w 3<0"},
    {"CombinedMap",
     {{"k", 2}},
     {{"k", 3}},
     combined,
     [](auto& a, auto& b) { b.remove("k"), a.remove("k"), b.add("k", 4), b.update("k", 6), b.add("n", 1); },
     "=k 2<5, =k 0<2, =k 4<0, =k 6<4, +n 1"},
    {"MinValueMap",
     {{"k", 5}},
     {{"k", 3}},
     smallest,
     [](auto& a, auto& b) {
         // The first edit lifts the smallest value from 3 to 5 and the last takes the key away.
         // The five between leave it at 5, and three of them are told, as 5<5.
         b.update("k", 9), b.update("k", 5), a.remove("k"), b.update("k", 5), a.add("k", 5), b.remove("k"),
             a.remove("k");
     },
     "=k 5<3, =k 5<5, =k 5<5, =k 5<5, -k 5"},
    {"ElementAggregateMap",
     {{"c1", 10}, {"c2", 20}},
     {{"c1", 3}},
     product,
     [](auto& a, auto& b) {
         // The first map decides which keys exist. c3 in the second alone is silent until the
         // first has it, then 4 * 5 = 20. Without a partner the value stands alone: c1 falls from
         // 10 * 3 to 10. Once c2 has left the first map, its removal from the second is silent.
         b.add("c2", 2), b.remove("c1"), b.add("c3", 5), a.add("c3", 4), b.update("c2", 2), a.remove("c2"),
             b.remove("c2");
     },
     "=c2 40<20, =c1 10<30, +c3 20, =c2 40<40, -c2 40"},
    {"MapWithFallback",
     {{"a", 1}},
     {{"a", 10}, {"b", 20}},
     fallback,
     [](auto& a, auto& b) {
         // While the first map has b, the change of the hidden b to 25 is silent; it shows when b
         // leaves the first map, as 25<2. A key is removed when neither map has it.
         a.add("b", 2), a.remove("a"), b.update("b", 25), a.remove("b"), b.remove("a"), a.add("c", 3), a.remove("c");
     },
     "=b 2<20, =a 10<1, =b 25<2, -a 10, +c 3, -c 3"},
    {"MergedMap",
     {{"a", 1}},
     {{"a", 2}},
     merged,
     [](auto& a, auto& b) { a.remove("a"), b.update("a", 3); },
     "-a 1, =a 3<2"},
};

TEST(MapViews, TellTheirChangesInAFixedOrder) {
    for (const Case& row : cases) {
        SCOPED_TRACE(row.name);
        const auto a = make<Counts>(), b = make<Counts>();
        a->addRange(row.a);
        b->addRange(row.b);
        ChangeLog log;
        // Held in a variable so that the view is still there during the edits.
        const auto view = row.follow(log, a, b);
        row.edit(*a, *b);
        EXPECT_EQ(log.take(), row.heard);
    }
}

TEST(MapViews, RefuseWhatTheyCannotAnswer) {
    const auto a = make<Counts>(), b = make<Counts>();
    a->add("x", 1);
    b->addRange({{"x", 2}, {"y", 3}});
    const Ref<Map<std::string, int>> views[] = {make<MergedMap<std::string, int>>(a, b),
                                                make<MapWithFallback<std::string, int>>(a, b)};
    // x is in both maps and the first one wins; y comes from the second.
    for (const auto& view : views) {
        EXPECT_EQ(view->at("x"), 1);
        EXPECT_EQ(view->at("y"), 3);
        EXPECT_THROW(view->at("z"), KeyNotFoundError);
        for (const auto& list :
             {std::function<void()>([&] { view->keys(); }), std::function<void()>([&] { view->pairs(); })}) {
            try {
                list();
                // Reached if the list was given after all; an error of another type leaves the
                // test and fails it as well.
                ADD_FAILURE();
            } catch (const NotSupportedError& error) {
                EXPECT_EQ(error.message(), "Currently not supported, can be implemented if required.");
            }
        }
    }
    EXPECT_EQ(views[0]->count(), 3);  // counts a shared key twice
    EXPECT_EQ(views[1]->count(), 2);
}

TEST(MapViews, AValueThatCannotBeMappedIsLeftOut) {
    const auto map = make<Counts>();
    const auto view = make<ValueMappedMap<std::string, int, int>>(map, [](int value) {
        if (value < 0) throw Error("cannot tell");
        return value * 10;
    });
    ChangeLog log;
    log.follow("", *view);
    // The error reaches whoever changes the map, but the entry is in there: the update of a below
    // finds it, and the view hears it as an addition.
    EXPECT_THROW(map->add("a", -1), Error);
    EXPECT_THROW(map->add("b", -2), Error);
    map->update("a", 3);
    // The log has a single removal of a, although this failing update and the removal of a both
    // follow the addition.
    EXPECT_THROW(map->update("a", -4), Error);
    map->remove("b");
    map->remove("a");
    EXPECT_EQ(log.take(), "+a 30, -a 30");
}

TEST(MapViews, AKeyIsLookedUpWhereItsTranslationLeads) {
    const auto map = make<Counts>();
    map->addRange({{"a", 1}, {"p.a", 2}});
    const auto prefixed = [](const std::string& key) { return "p." + key; };
    // The way back may refuse a key. The view then lacks "a", although the map has one.
    const auto view = make<KeyMappedMap<std::string, std::string, int>>(map, prefixed, [](const std::string& key) {
        return key.starts_with("p.") ? std::optional(key.substr(2)) : std::nullopt;
    });
    EXPECT_EQ(view->at("p.a"), 1);
    EXPECT_FALSE(view->containsKey("a"));
    EXPECT_FALSE(view->containsKey("x.a"));
    const auto anyPrefix = make<KeyMappedMap<std::string, std::string, int>>(
        map, prefixed, [](const std::string& key) { return key.substr(2); });
    // This way back drops two characters whatever they are, and the lookup does not check that the
    // result leads to "x.a" again.
    EXPECT_EQ(anyPrefix->at("x.a"), 1);
    EXPECT_EQ(view->values(), map->values());
    const auto keys = view->keys();
    // Each request makes a new list of keys, while the values are those of the map itself. Even
    // so, the older list follows the map and sees b as its third key.
    EXPECT_NE(view->keys(), keys);
    map->add("b", 3);
    EXPECT_EQ(keys->at(2), "p.b");
}

TEST(MapViews, ValuesKeepAMapWithFallbackGoing) {
    const auto child = make<Counts>(), parent = make<Counts>();
    child->add("a", 1);
    parent->addRange({{"a", 10}, {"b", 20}});
    // The view is a temporary here, so nothing but its values holds on to it.
    const auto values = make<MapWithFallback<std::string, int>>(child, parent)->values();
    ChangeLog log;
    log.follow("", *values);
    parent->add("d", 4);
    child->add("b", 2);
    child->remove("a");
    // The list starts as 1, 20. 4 is added at the end; the child's 2 comes in at 1 before the
    // hidden 20 goes from 2; then 1 goes and the uncovered 10 is added at the end, which leaves 2,
    // 4, 10.
    EXPECT_EQ(log.take(), "+2 4, +1 2, -2 20, -0 1, +2 10");
    EXPECT_EQ(std::vector<int>(values->begin(), values->end()), (std::vector{2, 4, 10}));
}

TEST(MapViews, AFallbackThatComesWhileAnEntryGoesIsSeen) {
    const auto child = make<Counts>(), parent = make<Counts>();
    child->add("a", 1);
    const auto view = make<MapWithFallback<std::string, int>>(child, parent);
    const auto values = view->values();
    // Puts the fallback into the parent in the middle of the child's removal, before the view has
    // told of it.
    const auto adds = values->onRemoved().register_([&](int, int) { parent->add("a", 3); });
    ChangeLog log;
    log.follow("", *view);
    child->remove("a");
    // Heard as a removal and an addition, not as "=a 3<1", because the parent had no a when the
    // removal began.
    EXPECT_EQ(log.take(), "-a 1, +a 3");
    EXPECT_EQ(view->getOrElse("a", 0), 3);
}

// Two values with one key: the first stays, the second is refused where it came from.
TEST(MapViews, ReIndexingRefusesASecondValueForAKey) {
    const auto map = make<Counts>();
    map->addRange({{"a", 10}, {"b", 20}});
    const auto tens = [](int v) { return v / 10; };
    const auto view = make<ReIndexedMap<std::string, int, int>>(map, tens);
    // 21 / 10 gives 2, the key that 20 already has. The map keeps the new entry all the same, and
    // the view keeps 20.
    EXPECT_THROW(map->add("c", 21), ArgumentError);
    EXPECT_EQ(map->count(), 3);
    EXPECT_EQ(view->at(2), 20);
    // A view made over such a map fails at once. The extra parentheses keep the macro from
    // splitting the template arguments at their commas.
    EXPECT_THROW((make<ReIndexedMap<std::string, int, int>>(map, tens)), ArgumentError);
}

// The lists of maps that work out their entries are those of the first request.
TEST(MapViews, ListsOfComputedMapsStayAsTheyWere) {
    const auto a = make<Counts>();
    a->add("x", 1);
    const auto view = make<MinValueMap<std::string, int>>(Maps{a});
    const auto values = view->values();
    a->update("x", 2);
    a->add("y", 3);
    // A lookup is worked out anew, whereas the list still has the one value of its first request
    // and is handed out again.
    EXPECT_EQ(view->at("x"), 2);
    EXPECT_EQ(values->count(), 1);
    EXPECT_EQ(values->at(0), 1);
    EXPECT_EQ(view->values(), values);
}

TEST(Groups, TellOfAGroupAroundItsElements) {
    const auto numbers = make<MutableSeq<int>>(std::vector{11, 21, 12});
    const auto groups = make<NonPersistentGroup<int, int>>(numbers, [](int v) { return v % 10; });
    ChangeLog log;
    // Asked for before anybody listens to the groups; the order of the messages below depends on
    // it.
    log.follow("two ", *groups->at(2));
    const auto telling = BulkChangeExtension::register_(
        *groups,
        [&](int key, const Ref<Seq<int>>& group) { log.note("+" + toText(key) + " of " + toText(group->count())); },
        [&](int key, const Ref<Seq<int>>&) { log.note("-" + toText(key)); },
        [](int, const auto&, const auto&) { ADD_FAILURE(); });
    const auto two = groups->at(2);

    numbers->removeAt(2);
    EXPECT_EQ(log.take(), "-2, two -0 12");  // the group watched the sequence first
    // The empty group is no longer a key, but its sequence is kept and comes back with the next
    // element.
    EXPECT_FALSE(groups->containsKey(2));
    EXPECT_EQ(groups->at(2), two);
    numbers->insert(0, 32);
    // The element is in before the group is announced, so its listeners find a count of 1.
    EXPECT_EQ(log.take(), "two +0 32, +2 of 1");
    numbers->update(0, 42);
    // 32 and 42 have the same last digit, so the groups themselves tell nothing.
    EXPECT_EQ(log.take(), "two =0 42<32");

    // An element moves on: the sequence that is older acts first.
    numbers->update(0, 53);
    // Group 2 is older than group 3, so it loses its element and goes before 3 appears.
    EXPECT_EQ(log.take(), "two -0 42, -2, +3 of 1");
    numbers->update(0, 62);
    // Back again, and group 2 still acts first: now the addition comes before the removal of 3.
    EXPECT_EQ(log.take(), "two +0 62, +2 of 1, -3");
    numbers->update(0, 74);
    EXPECT_EQ(log.take(), "two -0 62, -2, +4 of 1");

    // A sequence that was asked for before its first element becomes the group.
    const auto nine = groups->at(9);
    // Asking creates a sequence but no group, so nothing is told until 99 arrives.
    EXPECT_EQ(log.take(), "");
    EXPECT_FALSE(groups->containsKey(9));
    numbers->add(99);
    EXPECT_EQ(log.take(), "+9 of 1");
    EXPECT_EQ(*groups->tryGetValue(9), nine);
}

TEST(Groups, PersistentGroupsStay) {
    const auto numbers = make<MutableSeq<int>>(std::vector{11});
    const auto groups = make<PersistentGroup<int, int>>(numbers, [](int v) { return v % 10; });
    int added = 0;
    const auto counting = groups->onAdded().register_([&](int, const Ref<Seq<int>>&) { ++added; });
    numbers->removeAt(0);
    EXPECT_TRUE(groups->containsKey(1));
    EXPECT_EQ(groups->at(5)->count(), 0);
    // Asking for 5 made a group, unlike above. Group 1 was there before the listener and is not
    // counted; emptied, it still adds to the count of 2.
    EXPECT_EQ(added, 1);
    EXPECT_EQ(groups->count(), 2);

    const LogCapture log;
    numbers->add(13);  // its group follows nobody who is just telling of it
    EXPECT_EQ(groups->at(3)->count(), 1);
    EXPECT_EQ(log.lines, std::vector<std::string>());
}

TEST(Groups, AGroupThatCannotBeMappedIsLeftOut) {
    const auto numbers = make<MutableSeq<int>>();
    // Captured by reference, so the mapping can be made to work later.
    bool fails = true;
    const auto mapped = make<NonPersistentGroup<int, int>>(numbers, [](int v) {
                            return v % 10;
                        })->mapValue([&](const Ref<Seq<int>>& group) {
        if (fails) throw Error("cannot tell");
        return group;
    });
    EXPECT_THROW(numbers->add(11), Error);
    numbers->clear();
    fails = false;
    // Group 1 comes up a second time and is mapped anew; the failure before has left nothing
    // behind that blocks it.
    numbers->add(21);
    EXPECT_EQ(mapped->at(1)->at(0), 21);
    EXPECT_TRUE(mapped->containsKey(1));
}

TEST(Groups, MappedSequencesAreMadeOnceAndSetAside) {
    const auto lastDigit = [](int v) { return v % 10; };
    for (const bool persistent : {false, true}) {
        const auto numbers = make<MutableSeq<int>>(std::vector{11, 12});
        Ref<Group<int, int>> source = make<NonPersistentGroup<int, int>>(numbers, lastDigit);
        if (persistent) source = make<PersistentGroup<int, int>>(numbers, lastDigit);
        int made = 0;
        const auto mapped = source->mapValue([&](const Ref<Seq<int>>& group) {
            ++made;
            return make<MappedSeq<int, std::string>>(group, [](int, int v) { return toText(v); });
        });
        const auto one = mapped->at(1);
        numbers->removeAt(0);
        // 11 was the only element of group 1, so the key remains just where groups are persistent.
        // The mapped sequence stays usable in both cases.
        EXPECT_EQ(mapped->containsKey(1), persistent);
        EXPECT_EQ(one->count(), 0);
        numbers->insert(0, 21);
        EXPECT_EQ(mapped->at(1), one);
        EXPECT_EQ(one->at(0), "21");
        // One call for each of the groups 1 and 2; the return of group 1 with 21 needs no further
        // one.
        EXPECT_EQ(made, 2);

        const auto five = mapped->at(5);
        EXPECT_EQ(mapped->containsKey(5), persistent);
        numbers->add(55);
        EXPECT_EQ(*mapped->tryGetValue(5), five);
        EXPECT_EQ(five->at(0), "55");
        // Asking for 5 accounts for the third call, and the arrival of 55 fills the same sequence.
        EXPECT_EQ(made, 3);
    }
}

}  // namespace
}  // namespace TorqEngine
