/*
 * Drives a random source and compares what is derived from it with content computed in a simpler
 * way. An entry in the tables `views`, `lists` and `groups` names a case, builds the derived
 * collection and gives a function that returns the expected content at the moment it is called.
 * The parameterized tests at the end hand each case a starting source and a random edit. A
 * separate test stacks random views under a fallback, where one edit of the source reaches both of
 * its maps.
 */
#include <algorithm>
#include <map>

#include "observable/map/cherry_picked_single_seq.h"
#include "observable/map/combined_map.h"
#include "observable/map/consolidated_map.h"
#include "observable/map/element_aggregate_map.h"
#include "observable/map/filtered_map.h"
#include "observable/map/group_impl.h"
#include "observable/map/key_mapped_map.h"
#include "observable/map/map_with_fallback.h"
#include "observable/map/merged_map.h"
#include "observable/map/min_value_map.h"
#include "observable/map/re_indexed_map.h"
#include "observable/map/value_mapped_map.h"
#include "observable/seq/mutable_seq.h"
#include "tests/observable/map/map_mirror.h"

namespace TorqEngine {
namespace {

using Source = MutableMap<int, int>;
using Content = std::map<int, int>;
using Maps = std::vector<Ref<Map<int, int>>>;

// Keys below 10. A value's last digit is its key, so that no two are equal.
std::string edit(Source& source, std::mt19937& random) {
    const int key = static_cast<int>(random() % 10);
    // For key 3 this gives one of 3, 13, up to 73. Views that build a key from a value rely on
    // this, since two entries can then not claim the same key.
    const int value = static_cast<int>(random() % 8) * 10 + key;
    const std::string entry = toText(Pair{key, value});
    // One draw in sixteen clears, one changes two keys, four try to remove, and the other ten add
    // or replace.
    switch (random() % 16) {
        case 0:
            source.clear();
            return "clear";
        case 1:
            // The second key is the next one, with 0 after 9, and its value again ends in its key.
            source.upsertRange({{key, value}, {(key + 1) % 10, 10 + (key + 1) % 10}});
            return "upsertRange " + entry;
        case 2:
        case 3:
        case 4:
        case 5:
            if (!source.containsKey(key)) return "nothing";
            source.remove(key);
            return "remove " + toText(key);
        default:
            source.upsert(key, value);
            return "upsert " + entry;
    }
}

// Like `edit`, with many equal values.
std::string editWithEqualValues(Source& source, std::mt19937& random) {
    const int key = static_cast<int>(random() % 10);
    // The second number is drawn only if the key is there. A seed still gives the same run, as the
    // content depends on the same draws.
    if (source.containsKey(key) && random() % 3 == 0) {
        source.remove(key);
        return "remove " + toText(key);
    }
    if (random() % 20 == 0) {
        source.clear();
        return "clear";
    }
    // Three values for ten keys, so equal ones are frequent.
    const int value = static_cast<int>(random() % 3);
    source.upsert(key, value);
    return "upsert " + toText(Pair{key, value});
}

Ref<Source> makeSource() {
    const auto source = make<Source>();
    // The keys are not in ascending order, so the order of adding differs from the order by key.
    source->addRange({{3, 13}, {1, 21}, {4, 4}});
    return source;
}

// The entries with even keys, or those with odd ones, under half their key: two maps that change one at a time.
class Half final : public StoredMap<int, int>, private Follower<int, int> {
public:
    // Entries go straight into the store, as nobody can listen yet, and following starts after
    // that. Of the source's keys 6 and 7, the even half holds the first and the odd half the
    // second, both as 3.
    Half(const Ref<Map<int, int>>& source, int odd) : odd_(odd) {
        for (const auto& [key, value] : *source)
            if (key % 2 == odd) entries_.add(key / 2, value);
        registration_ = follow(*source, this);
    }

private:
    void handleAdded(const int& key, const int& value) override {
        if (key % 2 == odd_) add(key / 2, value);
    }
    void handleRemoved(const int& key, const int&) override {
        if (key % 2 == odd_) remove(key / 2);
    }
    void handleUpdated(const int& key, const int& value, const int&) override {
        if (key % 2 == odd_) update(key / 2, value);
    }

    int odd_;
    // Ends the calls to this object when it goes away.
    Ref<Registration> registration_;
};
Ref<Map<int, int>> evenHalf(const Ref<Source>& source) { return make<Half>(source, 0); }
Ref<Map<int, int>> oddHalf(const Ref<Source>& source) { return make<Half>(source, 1); }
// The values that the two halves hold for a key.
std::vector<int> both(const Content& source, int key) {
    std::vector<int> values;
    for (const int half : {0, 1})
        if (const auto found = source.find(key * 2 + half); found != source.end()) values.push_back(found->second);
    return values;
}

// What the view must hold, computed afresh from the source.
template <class F>
auto fresh(F compute) {
    return [compute](const Ref<Source>& source) {
        return [source, compute] { return compute(Mirror<Map<int, int>>::read(*source)); };
    };
}
// The same, entry by entry: `entry` adds what becomes of one entry of the source.
template <class F>
auto freshEntries(F entry) {
    return fresh([entry](const Content& source) {
        Content view;
        for (const auto& [key, value] : source) entry(view, key, value);
        return view;
    });
}
// The same for views of both halves, key by key.
template <class F>
auto freshOfBoth(F fold) {
    return fresh([fold](const Content& source) {
        Content view;
        // Source keys stay below 10, so half of one is below 5. Keys held by neither half are left
        // out, and the last argument of `fold` tells whether the even half has the key.
        for (int key = 0; key < 5; ++key)
            if (const auto values = both(source, key); !values.empty())
                fold(view, key, values, source.contains(key * 2));
        return view;
    });
}

template <class Make, class Expect>
auto view(std::string name, Make make, Expect expect) {
    return viewCase<Map<int, int>, Source>(std::move(name), make, expect);
}

// Of the eight tens a value can have, four reach 40, so updates often carry an entry across the
// limit.
const auto isLarge = [](int value) { return value >= 40; };
const auto sum = [](int a, int b) { return a + b; };

// The indexed cases use `v / 40 * 10 + v % 10` as key: 33 goes to 3 and 53 to 13. Because the last
// digit is the source key, no two collide. An update from 43 to 53 stays at 13, while one from 33
// to 43 has to move the entry. The expectations write the source key in place of the last digit.
const ViewCase<Source> views[] = {
    view(
        "FilteredMap", [](auto s) { return make<FilteredMap<int, int>>(s, isLarge); },
        freshEntries([](auto& v, int key, int value) {
            if (isLarge(value)) v[key] = value;
        })),
    view(
        "ValueMappedMap", [](auto s) { return make<ValueMappedMap<int, int, int>>(s, [](int v) { return v / 20; }); },
        freshEntries([](auto& v, int key, int value) { v[key] = value / 20; })),
    view(
        "ReIndexedMap",
        [](auto s) { return make<ReIndexedMap<int, int, int>>(s, [](int v) { return v / 40 * 10 + v % 10; }); },
        freshEntries([](auto& v, int key, int value) { v[value / 40 * 10 + key] = value; })),
    view(
        "IndexedSeqImpl",
        [](auto s) { return make<IndexedSeqImpl<int, int>>(s->values(), [](int v) { return v / 40 * 10 + v % 10; }); },
        freshEntries([](auto& v, int key, int value) { v[value / 40 * 10 + key] = value; })),
    view(
        "KeyMappedMap",
        [](auto s) {
            // Takes the way back as well as the way there, and the two must undo each other.
            return make<KeyMappedMap<int, int, int>>(
                s, [](int key) { return key + 100; }, [](int key) { return key - 100; });
        },
        freshEntries([](auto& v, int key, int value) { v[key + 100] = value; })),
    view(
        "ConsolidatedMap",
        [](auto s) {
            // Values up to 77 divided by 20 give the groups 0 to 3. The last two functions add and
            // take away, so a sum can follow a change without being counted again.
            return make<ConsolidatedMap<int, int, int, int>>(
                s, [](int, int value) { return value / 20; }, [](int, int value) { return value; },
                [](int sum, int, int value) { return sum + value; },
                [](int sum, int, int value) { return sum - value; });
        },
        [](const Ref<Source>& source) {  // a group that was once there stays
            // Groups that have lost their entries stay with the sum 0. The source no longer shows
            // them, so the expectation has to remember them.
            const auto groups = std::make_shared<Content>();
            const auto noting = BulkChangeExtension::registerNewValue(
                *source, [groups](int, int value, int) { groups->try_emplace(value / 20); });
            // Holding the registration in the closure keeps the noting alive for as long as the
            // expectation is used.
            return [source, groups, noting] {
                // The sums start from 0 on each call, but the keys stay; the loop then adds up
                // what the source holds now.
                for (auto& [group, sum] : *groups) sum = 0;
                for (const auto& [key, value] : *source) (*groups)[value / 20] += value;
                return *groups;
            };
        }),
    view(
        "CombinedMap",
        [](auto s) {
            return make<CombinedMap<int, int>>([](int, int a, int b) { return a + b; },
                                               [](int, int a, int b) { return a - b; }, evenHalf(s), Maps{oddHalf(s)});
        },
        [](const Ref<Source>& source) {  // a key that was once there stays
            // Works like the groups above, with half the source key: 6 and 7 add to the sum under
            // 3, which stays at 0 after both are gone.
            const auto sums = std::make_shared<Content>();
            const auto noting =
                BulkChangeExtension::registerAddedOnly(*source, [sums](int key, int) { sums->try_emplace(key / 2); });
            return [source, sums, noting] {
                for (auto& [key, sum] : *sums) sum = 0;
                for (const auto& [key, value] : *source) (*sums)[key / 2] += value;
                return *sums;
            };
        }),
    view(
        "MinValueMap",
        [](auto s) {
            return make<MinValueMap<int, int>>(Maps{evenHalf(s), oddHalf(s)});
        },
        freshOfBoth([](auto& v, int key, const auto& values, bool) {
            v[key] = *std::min_element(values.begin(), values.end());
        })),
    view(
        "MinValueMap of a map and its own view",
        [](auto s) {
            // One change of the source reaches this view twice, directly and through the filter.
            // Both give the same value for a key, so the minimum is the source's own.
            return make<MinValueMap<int, int>>(Maps{s, make<FilteredMap<int, int>>(s, isLarge)});
        },
        freshEntries([](auto& v, int key, int value) { v[key] = value; })),
    view(
        "ElementAggregateMap",
        [](auto s) { return make<ElementAggregateMap<int, int>>(sum, evenHalf(s), Maps{oddHalf(s)}); },
        freshOfBoth([](auto& v, int key, const auto& values, bool inBase) {
            // The base alone decides which keys exist; the odd half adds its value if it has one.
            if (inBase) v[key] = values[0] + (values.size() > 1 ? values[1] : 0);
        })),
    view(
        "MapWithFallback", [](auto s) { return make<MapWithFallback<int, int>>(evenHalf(s), oddHalf(s)); },
        freshOfBoth([](auto& v, int key, const auto& values, bool) { v[key] = values[0]; })),
    view(
        "MapWithFallback over a part of the same map",
        [](auto s) { return make<MapWithFallback<int, int>>(make<FilteredMap<int, int>>(s, isLarge), s); },
        freshEntries([](auto& v, int key, int value) { v[key] = value; })),
    view(
        "MapWithFallback to a part of the same map",
        [](auto s) {
            // The two filters exclude each other and together cover the source. An entry that
            // crosses 40 leaves one part and enters the other, so in between both or neither may
            // hold it; the result must equal the source again afterwards.
            const auto large = make<FilteredMap<int, int>>(s, isLarge);
            return make<MapWithFallback<int, int>>(
                make<FilteredMap<int, int>>(s, [](int value) { return !isLarge(value); }), large);
        },
        freshEntries([](auto& v, int key, int value) { v[key] = value; })),
    view(
        "MergedMap",
        [](auto s) {
            // Moves the odd half out of the way, since the merged maps must not share keys: 6 is
            // found under 3 and 7 under 103.
            const auto plus100 = make<KeyMappedMap<int, int, int>>(
                oddHalf(s), [](int key) { return key + 100; }, [](int key) { return key - 100; });
            return make<MergedMap<int, int>>(evenHalf(s), plus100);
        },
        freshEntries([](auto& v, int key, int value) { v[key / 2 + key % 2 * 100] = value; })),
};

// A view of `source` at random, or a fallback from one to another.
Ref<Map<int, int>> randomView(const Ref<Map<int, int>>& source, std::mt19937& random) {
    switch (random() % 6) {
        case 0:
            return make<FilteredMap<int, int>>(source, isLarge);
        case 1:
            return make<FilteredMap<int, int>>(source, [](int value) { return value % 20 < 10; });
        case 2:
            // Gives other values than the source under the same keys, so that it matters which map
            // an entry is taken from.
            return make<ValueMappedMap<int, int, int>>(source, [](int value) { return 90 - value; });
        case 3: {
            // Reached once in six draws and asks for two more views, so the nesting soon comes to
            // an end.
            const auto parent = randomView(source, random);
            return make<MapWithFallback<int, int>>(randomView(random() % 2 ? parent : source, random), parent);
        }
        default:
            // With the source itself as a result, child and parent can even be the same map.
            return source;
    }
}

TEST(MapWithFallback, TellsEachChangeRightWhereBothMapsGoBackToOne) {
    const auto read = &Mirror<Map<int, int>>::read;
    // Stops at the first bad seed. The mirror's own checks do not leave this function, so the loop
    // has to look for them.
    for (unsigned seed = 0; seed < 500 && !::testing::Test::HasFailure(); ++seed) {
        std::mt19937 random(seed);
        const Ref<Source> source = makeSource();
        const auto first = randomView(source, random), second = randomView(random() % 2 ? first : source, random);
        // Swaps the roles by seed, so that a view built on the other one may serve as the child or
        // as the parent.
        const auto child = seed % 2 ? first : second, parent = seed % 2 ? second : first;
        const auto view = make<MapWithFallback<int, int>>(child, parent);
        const Mirror<Map<int, int>> mirror(*view);
        std::string edits;
        for (int step = 0; step < 40; ++step) {
            edits += edit(*source, random) + "; ";
            // `merge` keeps entries already there, so the child's value wins and the parent fills
            // the gaps.
            Content expected = read(*child);
            expected.merge(read(*parent));
            // The first check reads the view itself, the second what its events have built up. A
            // wrong or missing event can show in the second alone.
            ASSERT_EQ(read(*view), expected) << "seed " << seed << " after " << edits;
            ASSERT_EQ(mirror.content, expected) << "seed " << seed << " after " << edits;
        }
    }
}

// The live lists of a map, while nobody holds the map itself. `step` is what one event of the map does to the list.
template <class T, class Added, class Removed, class Updated>
auto model(std::vector<T> (*read)(Source&), Added added, Removed removed, Updated updated) {
    // The order of such a list depends on the changes that led to it and cannot be read from the
    // map later. So the map is read once, and the events then change that copy. The handlers and
    // the returned function share one vector, and the function holds the registration too.
    return [=](const Ref<Source>& source) {
        const auto list = std::make_shared<std::vector<T>>(read(*source));
        const Ref<Registration> registration = BulkChangeExtension::register_(
            *source, [=](int key, int value) { added(*list, key, value); },
            [=](int key, int old) { removed(*list, key, old); },
            [=](int key, int value, int old) { updated(*list, key, value, old); });
        return [list, registration] { return *list; };
    };
}
// The element has to be in the list, as the end is not checked for.
template <class List, class T>
auto& firstEqual(List& list, const T& element) {
    return *std::find(list.begin(), list.end(), element);
}
template <class List, class T>
void eraseFirst(List& list, const T& element) {
    list.erase(std::find(list.begin(), list.end(), element));
}

using Entry = Pair<int, int>;
// A view that lets everything through. The table keeps only the list taken from it, so the list
// must go on following the source by itself.
const auto everything = [](const Ref<Source>& s) { return make<FilteredMap<int, int>>(s, [](int) { return true; }); };

// In the values, an update changes the first equal one: with 1, 1 under the keys 3 and 1, setting
// key 1 to 2 gives 2, 1. The model for the keys does nothing on an update, and the one for the
// pairs looks for the key and old value together.
const ViewCase<Source> lists[] = {
    viewCase<Seq<int>, Source>(
        "cherryPick", [](auto s) { return make<CherryPickedSingleSeq<int, int>>(s, 3); },
        [](auto s) {
            return [s] {
                // Null while key 3 is missing, which stands for an empty list.
                const int* value = s->tryGetValue(3);
                return value ? std::vector{*value} : std::vector<int>{};
            };
        }),
    viewCase<Seq<int>, Source>(
        "keys", [](auto s) { return everything(s)->keys(); },
        model<int>([](Source& s) { return s.getKeys(); }, [](auto& list, int key, int) { list.push_back(key); },
                   [](auto& list, int key, int) { eraseFirst(list, key); }, [](auto&, int, int, int) {})),
    viewCase<Seq<int>, Source>(
        "values", [](auto s) { return everything(s)->values(); },
        model<int>(
            [](Source& s) {
                std::vector<int> values;
                for (const auto& [key, value] : s) values.push_back(value);
                return values;
            },
            [](auto& list, int, int value) { list.push_back(value); },
            [](auto& list, int, int old) { eraseFirst(list, old); },
            [](auto& list, int, int value, int old) { firstEqual(list, old) = value; })),
    viewCase<Seq<Entry>, Source>(
        "pairs", [](auto s) { return everything(s)->pairs(); },
        model<Entry>(
            [](Source& s) {
                std::vector<Entry> pairs;
                for (const auto& [key, value] : s) pairs.push_back({key, value});
                return pairs;
            },
            [](auto& list, int key, int value) {
                list.push_back({key, value});
            },
            [](auto& list, int key, int old) {
                eraseFirst(list, Entry{key, old});
            },
            [](auto& list, int key, int value, int old) {
                firstEqual(list, Entry{key, old}).b = value;
            })),
};

// Groups of a sequence by the last digit, and what is made of them.
using Numbers = MutableSeq<int>;
using Groups = std::map<int, std::vector<int>>;

std::string editNumbers(Numbers& numbers, std::mt19937& random) {
    const int value = static_cast<int>(random() % 500);
    // May equal the count, which means adding at the end and is the one possible result for an
    // empty sequence. The last two branches therefore have an element at `idx`.
    const int idx = static_cast<int>(random() % static_cast<unsigned>(numbers.count() + 1));
    // From twelve numbers on, only a draw of the end inserts, which keeps the sequence short.
    if (idx == numbers.count() || (numbers.count() < 12 && random() % 3 == 0)) {
        numbers.insert(idx, value);
        return "insert " + toText(idx) + " " + toText(value);
    }
    if (random() % 2) {
        numbers.update(idx, value);
        return "update " + toText(idx) + " " + toText(value);
    }
    numbers.removeAt(idx);
    return "remove " + toText(idx);
}
// Gives 0 to 4 for the numbers used here, so 7, 12 and 22 all land under 2 and groups hold several
// elements.
const auto lastDigit = [](int value) { return value % 5; };
// Elements keep the order of the sequence, and a key without numbers does not appear.
Groups groupsOf(const Numbers& numbers) {
    Groups groups;
    for (const int value : numbers) groups[lastDigit(value)].push_back(value);
    return groups;
}
const auto halves = [](const Ref<Seq<int>>& numbers) {
    return make<MappedSeq<int, int>>(numbers, [](int, int value) { return value / 2; });
};

const ViewCase<Numbers> groups[] = {
    viewCase<Group<int, int>, Numbers>(
        "NonPersistentGroup", [](auto s) { return make<NonPersistentGroup<int, int>>(s, lastDigit); },
        [](auto s) { return [s] { return groupsOf(*s); }; }),
    viewCase<Group<int, int>, Numbers>(
        "PersistentGroup", [](auto s) { return make<PersistentGroup<int, int>>(s, lastDigit); },
        [](auto s) {
            // This group keeps a key whose last number has gone, so the keys met so far are
            // remembered and given an empty list.
            const auto seen = std::make_shared<Groups>();
            const auto noting = BulkChangeExtension::registerNewValue(
                *s, [seen](int, int value, int) { seen->try_emplace(lastDigit(value)); });
            return [s, seen, noting] {
                for (auto& [key, group] : *seen) group.clear();
                for (const auto& [key, group] : groupsOf(*s)) (*seen)[key] = group;
                return *seen;
            };
        }),
    viewCase<Group<int, int>, Numbers>(
        "two value-mapped groups",
        [](auto s) { return make<NonPersistentGroup<int, int>>(s, lastDigit)->mapValue(halves)->mapValue(halves); },
        [](auto s) {
            return [s] {
                // Halving twice equals dividing by 4 for these numbers, which are not negative: 7
                // gives 3 and then 1.
                Groups mapped = groupsOf(*s);
                for (auto& [key, group] : mapped)
                    for (int& value : group) value /= 4;
                return mapped;
            };
        }),
};

template <class Info>
std::string nameOf(const Info& info) {
    // Test names may contain letters, digits and underscores only, so spaces and hyphens are
    // replaced. Case names within a table must still differ after that.
    std::string name = info.param.name;
    std::replace_if(
        name.begin(), name.end(), [](char c) { return !std::isalnum(static_cast<unsigned char>(c)); }, '_');
    return name;
}

class MapViews : public ::testing::TestWithParam<ViewCase<Source>> {};
TEST_P(MapViews, followTheirSource) { GetParam().check({makeSource, edit}); }
INSTANTIATE_TEST_SUITE_P(All, MapViews, ::testing::ValuesIn(views), [](const auto& info) { return nameOf(info); });

class MapLists : public ::testing::TestWithParam<ViewCase<Source>> {};
// Uses the edit with equal values, because then a list has to choose which of several equal
// elements an event means.
TEST_P(MapLists, followTheirMap) { GetParam().check({makeSource, editWithEqualValues}); }
INSTANTIATE_TEST_SUITE_P(All, MapLists, ::testing::ValuesIn(lists), [](const auto& info) { return nameOf(info); });

class GroupViews : public ::testing::TestWithParam<ViewCase<Numbers>> {};
TEST_P(GroupViews, followTheirSource) {
    // 7, 12 and 22 start in one group and 3 in another, so the first edits can already empty a
    // group or shift positions within one.
    GetParam().check({[] { return make<Numbers>(std::vector{7, 12, 3, 22}); }, editNumbers});
}
INSTANTIATE_TEST_SUITE_P(All, GroupViews, ::testing::ValuesIn(groups), [](const auto& info) { return nameOf(info); });

}  // namespace
}  // namespace TorqEngine
