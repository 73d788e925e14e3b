/*
 * Builds views through the operator functions and compares their content, written as text, with
 * what the sources imply. The first two tests read the finished views, while the last one edits a
 * sequence and checks the events of the keyed set that follows it, up to the moment when the
 * caller gives up the registrations.
 */
#include "observable/map/operators.h"

#include <gtest/gtest.h>

#include "observable/map/mutable_map.h"
#include "observable/seq/operators.h"
#include "tests/observable/change_log.h"

namespace TorqEngine {
namespace {

using Counts = MutableMap<std::string, int>;

Ref<Counts> counts(std::initializer_list<Pair<std::string, int>> entries) {
    const auto map = make<Counts>();
    map->addRange(entries);
    return map;
}
// K and V are deduced from the argument, which does not convert a pointer to a derived map; such a
// result has to be turned into a `Ref<Map<K, V>>` first.
template <class K, class V>
std::string text(const Ref<Map<K, V>>& map) {
    std::string text;
    for (const auto& [key, value] : *map) text += toText(key) + "=" + toText(value) + " ";
    return text;
}

TEST(MapOperators, BuildTheViewsTheyName) {
    const auto map = counts({{"a", 10}, {"b", 25}});
    const auto other = counts({{"b", 3}, {"c", 4}});
    const auto times = [](int a, int b) { return a * b; };
    EXPECT_EQ(text(Observable::filterBy(map, [](int v) { return v > 20; })), "b=25 ");
    EXPECT_EQ(text(Observable::mapValue(map, [](int v) { return toText(v) + "!"; })), "a=10! b=25! ");
    EXPECT_EQ(text(Observable::reIndexBy(map, [](int v) { return v / 10; })), "1=10 2=25 ");
    EXPECT_EQ(text(Observable::fallbackTo(map, other)), "a=10 b=25 c=4 ");
    // Only keys of the first map count, so c is left out and b becomes 25 * 3 = 75. `combine`
    // below takes in keys of both: b is 25 + 3 and c is 4 alone.
    EXPECT_EQ(text(Observable::elementAggregate(map, times, {other})), "a=10 b=75 ");
    EXPECT_EQ(text(Observable::combine(
                  map, [](const std::string&, int a, int b) { return a + b; },
                  [](const std::string&, int a, int b) { return a - b; }, {other})),
              "a=10 b=28 c=4 ");
    // Both entries fall into the group true, whose sum is 10 + 25.
    EXPECT_EQ(text(Observable::consolidate(
                  map, [](const std::string&, int) { return true; }, [](const std::string&, int v) { return v; },
                  [](int sum, const std::string&, int v) { return sum + v; },
                  [](int sum, const std::string&, int v) { return sum - v; })),
              "True=35 ");

    const auto merged = Observable::mergeWithNamespace(map, "p.", other);
    EXPECT_EQ(text(merged), "a=10 b=25 p.b=3 p.c=4 ");
    EXPECT_EQ(merged->at("p.b"), 3);
    EXPECT_FALSE(merged->containsKey("c"));  // no prefix
    EXPECT_FALSE(merged->containsKey("x.c"));
    EXPECT_FALSE(merged->containsKey("p"));
}

TEST(MapOperators, GroupAndIndexASequence) {
    const auto numbers = make<MutableSeq<int>>(std::vector{11, 12});
    const auto lastDigit = [](int v) { return v % 10; };
    EXPECT_EQ(Observable::groupBy(numbers, lastDigit)->count(), 2);
    // Keys given in advance exist from the start: 7 has an empty sequence, and 2 shares its group
    // with 12.
    const auto groups = Observable::groupBy(numbers, lastDigit, {2, 7});
    EXPECT_EQ(text(Ref<Map<int, int>>(Observable::mapValue(groups, [](const Ref<Seq<int>>& g) { return g->count(); }))),
              "1=1 2=1 7=0 ");
    EXPECT_EQ(text(Observable::indexBy(numbers, lastDigit)), "1=11 2=12 ");
}

TEST(MapOperators, AKeyedSetFollowsItsSequenceWhileTheCallerWantsIt) {
    const auto numbers = make<MutableSeq<int>>(std::vector{11, 12});
    std::vector<Ref<Registration>> registrations;
    const auto set = Observable::toKeyedSet(
        numbers, [](int v) { return "n" + toText(v % 10); }, registrations);
    EXPECT_EQ(registrations.size(), 3u);
    ChangeLog log;
    log.follow("", *set);
    // 21 keeps the key n1 and is an update, but 23 moves to n3, which is a removal and an
    // addition. 32 takes n2 over from 12. Removal goes by key, so taking 12 out of the sequence
    // drops 32.
    numbers->update(0, 21), numbers->update(0, 23), numbers->add(32), numbers->removeAt(0), numbers->removeAt(0);
    EXPECT_EQ(log.take(), "=n1 21<11, -n1 21, +n3 23, =n2 32<12, -n3 23, -n2 32");
    numbers->replaceWith({11, 12});
    // The two values swap places, so each key passes through the other's position; neither may get
    // lost.
    numbers->replaceWith({12, 11});
    EXPECT_EQ(set->count(), 2);
    numbers->clear();
    // The registrations keep the set in step. Without them the 44 added next does not arrive.
    registrations.clear();
    numbers->add(44);
    EXPECT_EQ(set->count(), 0);
}

}  // namespace
}  // namespace TorqEngine
