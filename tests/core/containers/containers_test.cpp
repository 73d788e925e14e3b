/*
 * Pins down how the small containers behave at their edges: lookups that miss, duplicates, empty
 * containers, and refused calls that must leave the contents as they were. Each test builds its
 * own containers. The PropertyList tests also capture the log, because some failures are reported
 * there instead of being thrown.
 */
#include <gmock/gmock.h>

#include "core/containers/approximate_lookup_table.h"
#include "core/containers/bi_dictionary.h"
#include "core/containers/circular_list.h"
#include "core/containers/either.h"
#include "core/containers/mapping.h"
#include "core/containers/masked_list.h"
#include "core/containers/method_cache.h"
#include "core/containers/moving_average.h"
#include "core/containers/new_line_list.h"
#include "core/containers/pluckable_stack.h"
#include "core/containers/property_list.h"
#include "core/containers/reference_count.h"
#include "core/containers/restorable_queue.h"
#include "core/json.h"
#include "tests/core/log_capture.h"

namespace TorqEngine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ApproximateLookupTable, FindsTheNearestKeyOnItsSide) {
    struct Case {
        bool isFloor;
        int asked, found;  // 0 for none
    };
    // A floor table finds the largest key that isn't above the asked one, the other kind the
    // smallest that isn't below it. Between 20 and 30, 25 therefore gives 20 or 30.
    for (const auto& [isFloor, asked, found] : {Case{true, 25, 20},
                                                {true, 30, 30},
                                                {true, 5, 0},
                                                {true, 99, 30},
                                                {false, 25, 30},
                                                {false, 10, 10},
                                                {false, 35, 0},
                                                {false, 1, 10}}) {
        ApproximateLookupTable<int, int> table(isFloor);
        // The keys go in unsorted, so a hit can't depend on the order of adding.
        for (const int key : {20, 10, 30}) table.add(key, key * 2);
        // Starting from -1 shows that a miss sets the key to 0 and doesn't just leave it alone.
        int key = -1;
        EXPECT_EQ(table.tryGetKeyApproximately(asked, key), found != 0);
        EXPECT_EQ(key, found);
        // A miss reads as 0 here; a hit on 20 reads as 40.
        EXPECT_EQ(table[asked], found * 2);
    }
}

TEST(BiDictionary, BothDirectionsAlwaysMirrorEachOther) {
    BiDictionary<int, std::string> pairs;
    pairs.add(1, "b");
    // set replaces the partner, so the way back from "b" has to vanish as well.
    pairs.set(1, "c");
    EXPECT_FALSE(pairs.contains(std::string("b")));
    EXPECT_EQ(pairs[std::string("c")], 1);

    pairs.add(2, "d");
    pairs.set(1, "d");  // both leave their old partners
    // Of the pairs 1-c and 2-d, just 1-d remains.
    EXPECT_FALSE(pairs.contains(2));
    EXPECT_FALSE(pairs.contains(std::string("c")));
    EXPECT_EQ(pairs[1], "d");

    // Unlike set, add refuses when either side is taken. The checks after each throw make sure
    // that no half of the refused pair stays behind.
    EXPECT_THROW(pairs.add(3, "d"), ArgumentError);
    EXPECT_FALSE(pairs.contains(3));
    EXPECT_THROW(pairs.add(1, "e"), ArgumentError);
    EXPECT_FALSE(pairs.contains(std::string("e")));
    EXPECT_THROW(pairs[3], KeyNotFoundError);
}

TEST(CircularList, TheEndIsFollowedByTheBeginning) {
    CircularList<std::string> list({"x", "y", "z"});
    std::string seen = list.currentItem();
    // Three steps from x lead over y and z back to x.
    for (int i = 0; i < 3; ++i) seen += list.nextItem();
    EXPECT_EQ(seen, "xyzx");
    CircularInt three(3);
    EXPECT_EQ(--three, 2);
    EXPECT_THROW(CircularList<int>({}).nextItem(), IndexError);
}

TEST(Either, OnlyTheFittingSideIsCalled) {
    using Answer = Either<int, std::string>;
    const auto text = [](const Answer& answer) {
        return answer.match([](int number) { return std::to_string(number); },
                            [](const std::string& text) { return text; });
    };
    EXPECT_EQ(text(Answer::left(4)) + text(Answer::right("x")), "4x");
    // Given a function of an Either, left makes a function of the left value: 7 is wrapped and
    // text turns it into "7".
    EXPECT_EQ(Answer::left<std::string>(text)(7), "7");
    int heard = 0;
    // The empty procedure for the right side does no harm, as the value is a left one.
    Answer::left(3).match(Procedure<int>([&](int number) { heard = number; }), Procedure<std::string>());
    EXPECT_EQ(heard, 3);
}

TEST(Mapping, ReadsFromBothSides) {
    const auto mapping = Mapping<int, std::string>::fromList({"p", "q"});
    EXPECT_EQ(mapping[1], "q");
    EXPECT_EQ(mapping[std::string("q")], 1);
    EXPECT_THAT(mapping.rights(), ElementsAre("p", "q"));
    // A repeated right value would make the way back ambiguous, so it is refused.
    EXPECT_THROW((Mapping<int, std::string>::fromList({"p", "p"})), ArgumentError);
}

TEST(MaskedList, MaskedElementsStillCount) {
    const std::vector<int> numbers = {1, 2, 3};
    const MaskedList<int> odd(numbers, [](int number) { return number % 2 == 1; });
    std::vector<int> seen;
    for (const int number : odd) seen.push_back(number);
    // The masked 2 reads as 0 but keeps its place, so 3 stays at index 2.
    EXPECT_THAT(seen, ElementsAre(1, 0, 3));
    EXPECT_EQ(odd.count(), 3);
    EXPECT_FALSE(odd.contains(2));
    EXPECT_EQ(odd.indexOf(3), 2);
    std::vector<int> copy(4);
    odd.copyTo(copy, 1);
    // copyTo ignores the mask: the 2 that the loop saw as 0 arrives as 2. The offset of 1 leaves
    // the first slot untouched.
    EXPECT_THAT(copy, ElementsAre(0, 1, 2, 3));
}

TEST(MaskedList, CanOnlyBeRead) {
    const std::vector<int> numbers = {1, 2, 3};
    // This mask hides nothing, so the refusals below come from the list being read-only and not
    // from masked elements.
    const MaskedList<int> all(numbers, [](int) { return true; });
    EXPECT_TRUE(all.isReadOnly());
    const std::function<void()> writes[] = {
        [&] { all.update(0, 5); }, [&] { all.add(5); },      [&] { all.insert(0, 5); },
        [&] { all.remove(1); },    [&] { all.removeAt(0); }, [&] { all.clear(); },
    };
    for (const auto& write : writes) EXPECT_THROW(write(), NotSupportedError);
}

TEST(MethodCache, AsksOnceAndRemembersNoFailure) {
    int calls = 0;
    MethodCache<int, int> squares([&](int number) {
        // If the failure were remembered, the second lookup would throw too.
        if (++calls == 1) throw Error("not yet");
        return number * number;
    });
    EXPECT_THROW(squares[3], Error);
    EXPECT_EQ(squares[3] + squares[3], 18);
    // One failed call and one good one; the third lookup is answered from the cache, and 9 + 9
    // gives 18.
    EXPECT_EQ(calls, 2);
}

TEST(MovingAverage, ForgetsWhatLeavesTheWindow) {
    MovingAverage average(2);
    std::vector<float> averages;
    for (const float value : {1.0f, 3.0f, 5.0f}) {
        average.add(value);
        averages.push_back(average);
    }
    // The first average covers a single value, the second is (1 + 3) / 2, and the third (3 + 5) /
    // 2, because 1 has left the window of two.
    EXPECT_THAT(averages, ElementsAre(1, 2, 4));
    EXPECT_THROW(MovingAverage(0).add(1), InvalidOperationError);
}

TEST(PluckableStack, PlucksTheLowestOfEquals) {
    PluckableStack<std::string> stack;
    for (const char* item : {"a", "b", "a"}) stack.push(item);
    // From a, b, a the bottom a is taken, leaving a above b. Had the top one gone, b would be
    // popped first.
    EXPECT_TRUE(stack.pluck("a"));
    EXPECT_FALSE(stack.pluck("c"));
    EXPECT_EQ(stack.pop(), "a");
    EXPECT_EQ(stack.pop(), "b");
    EXPECT_THROW(stack.pop(), InvalidOperationError);
}

TEST(ReferenceCount, PurgesWhatNobodyUses) {
    ReferenceCount<int, std::string> count;
    count.makeReference(1, {"row", "tile"});
    count.makeReference(2, {"tile"});
    // Owner 2 still holds "tile", so just "row" becomes unused. Removing a name that was never
    // referenced is ignored.
    count.removeReference(1, {"row", "tile", "unknown"});
    EXPECT_EQ(count.purgeCount(), 1);
    count.purge([&](const std::vector<std::string>& unused) {
        EXPECT_THAT(unused, ElementsAre("row"));
        EXPECT_EQ(count.getReferenceCount("tile"), 1);  // asked under the lock
    });
    count.removeAllReferences();
    // "tile" has now lost its last owner; "row" was purged before and isn't counted again.
    EXPECT_EQ(count.purgeCount(), 1);
}

TEST(RestorableQueue, StartsAgain) {
    RestorableQueue<int> queue({1, 2});
    EXPECT_EQ(queue.dequeue(), 1);
    EXPECT_EQ(queue.dequeue(), 2);
    EXPECT_THROW(queue.dequeue(), InvalidOperationError);
    // Brings back the elements that were taken out, in their first order.
    queue.restore();
    EXPECT_EQ(queue.peek(), 1);
}

TEST(NewLineList, IsReadLikeAnyList) {
    std::vector<NewLineList<std::string>> costs;
    // Each inner array becomes one list, so the rows keep their lengths of 1 and 2.
    readJson(costs, R"json([["Soul(1)"], ["Soul(2)", "Soft0(5)"]])json", JsonRules());
    EXPECT_THAT(costs, ElementsAre(ElementsAre("Soul(1)"), ElementsAre("Soul(2)", "Soft0(5)")));
}

TEST(PropertyList, ReadsItsLinesAsADictionary) {
    const LogCapture log;
    // A line without a colon has no key, and in "a:b:c" the value ends at the second colon. "k:"
    // is a key with an empty value.
    PropertyList list({"speed:2.5", "note", "count:7", "a:b:c", "k:", " blank: 3", "x:x", "big:1,250.5e1"});
    EXPECT_EQ(list.getFloat("speed"), 2.5f);
    // The comma groups digits and the exponent counts: 1250.5 times 10.
    EXPECT_EQ(list.getFloat("big"), 12505.0f);
    EXPECT_EQ(list.getInt("count"), 7);
    EXPECT_EQ(list.getString("a"), "b");
    EXPECT_TRUE(list.containsKey("k"));
    EXPECT_FALSE(list.containsKey("note"));
    // Spaces belong to key and value alike; reading the value as a number skips them.
    EXPECT_EQ(list.getString(" blank"), " 3");
    EXPECT_EQ(list.getInt(" blank"), 3);
    EXPECT_EQ(list.getInt("x", 5), 5);
    EXPECT_EQ(list.getInt("missing"), 0);
    list.push_back("late:1");
    // The lines were made into a dictionary by the earlier reads, so one that is added later isn't
    // found and the default comes back.
    EXPECT_EQ(list.getInt("late", -1), -1);
    EXPECT_THAT(log.lines, IsEmpty());
    // Without a default, a value that is no number gives 0 and a log line. The same read with a
    // default of 5 logged nothing, nor did the missing key.
    EXPECT_EQ(list.getInt("x"), 0);
    EXPECT_THAT(log.lines, ElementsAre("property key not found: x"));
}

TEST(PropertyList, TwoLinesWithOneKeyCannotBeRead) {
    LogCapture log;
    const PropertyList list({"k:1", "k:2"});
    EXPECT_EQ(list.asDictionary(), nullptr);
    EXPECT_THAT(log.take(), ElementsAre("k:1\tk:2"));
    EXPECT_EQ(list.getString("k"), "");
    // A failed reading isn't remembered: the next access logs the lines again before it reports
    // the key.
    EXPECT_THAT(log.take(), ElementsAre("k:1\tk:2", "property key not found: k"));
    // Where getString falls back to an empty text, containsKey throws, as it can't tell whether
    // the key is there.
    EXPECT_THROW(list.containsKey("k"), InvalidOperationError);

    const PropertyBlock block{{"n", "4"}};
    // "n" gives 4 and the missing "m" its default 2, hence 42.
    EXPECT_EQ(block.getInt("n") * 10 + block.getInt("m", 2), 42);
}

}  // namespace
}  // namespace TorqEngine
