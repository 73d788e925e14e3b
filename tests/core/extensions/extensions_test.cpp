/*
 * Exercises the helpers for sequences, lists, dictionaries, strings, enums, callbacks, bits and
 * numbers, mostly at their edges: empty input, ties, limits and bad arguments. Several
 * expectations fold two results into one number or text, such as 1 * 10 + 2 = 12, so a wrong value
 * in either place shows. Other tests let a callback change the list being walked, or look at what
 * is left behind after a call has thrown. Log lines are caught with LogCapture where a helper
 * reports instead of throwing.
 */
#include <gmock/gmock.h>

#include "core/extensions/action_extension.h"
#include "core/extensions/bit_array_extension.h"
#include "core/extensions/collection_extensions.h"
#include "core/extensions/enum_extension.h"
#include "core/extensions/enumerable_extension.h"
#include "core/extensions/list_extension.h"
#include "core/extensions/math_extension.h"
#include "core/extensions/string_extension_methods.h"
#include "tests/core/log_capture.h"

namespace TorqEngine {

// The values are declared out of order and one is negative, so the tests can tell value order from
// declaration order.
enum class Fruit { Pear = 2, Apple = 0, Plum = 1, Rotten = -1 };
BOOST_DESCRIBE_ENUM(Fruit, Pear, Apple, Plum, Rotten)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// The default row, with an empty name and key 0, is what searches for an extreme give back for an
// empty list.
struct Row {
    std::string name;
    int key = 0;
    bool operator==(const Row&) const = default;
};
constexpr auto keyOf = [](const Row& row) { return row.key; };

TEST(EnumerableExtension, FindsExtremesAndPositions) {
    using E = EnumerableExtension;
    // Both extremes occur twice: y and z share key 1, x and w share key 2. The answer "yx"
    // therefore shows that the first of equals wins.
    const std::vector<Row> rows = {{"x", 2}, {"y", 1}, {"z", 1}, {"w", 2}};
    EXPECT_EQ(E::firstMinElement(rows, keyOf).name + E::firstMaxElement(rows, keyOf).name, "yx");
    EXPECT_EQ(ListExtension::minElement(rows, keyOf).name + ListExtension::maxElement(rows, keyOf).name, "yx");
    // These two return the key itself, not the row that has it.
    EXPECT_EQ(E::minOrDefault(rows, keyOf) * 10 + E::maxOrDefault(rows, keyOf), 12);
    EXPECT_EQ(E::firstMaxElement(std::vector<Row>(), keyOf), Row());
    EXPECT_EQ(E::indexOf(rows, 1, keyOf), 1);
    EXPECT_EQ(E::indexOf(rows, Row{"z", 1}), 2);
    const auto near = [](int a, int b) { return std::abs(a - b) <= 1; };
    EXPECT_EQ(E::indexOf(rows, 0, keyOf, near), 1);
    EXPECT_EQ(E::indexOf(std::vector{9, 4, 5}, 6, near), 2);
    EXPECT_EQ(E::firstIndexOf(rows, [](const Row& row) { return row.key > 2; }), -1);
    EXPECT_FALSE(E::isDistinct(rows, keyOf));
    EXPECT_TRUE(E::isDistinct(std::vector{3, 1, 2}));
    EXPECT_THAT(E::toListWhere(
                    rows, [](const Row& row) { return row.key == 1; }, [](const Row& row) { return row.name; }),
                ElementsAre("y", "z"));
    EXPECT_THAT(E::toSet(rows, keyOf), UnorderedElementsAre(1, 2));
    std::vector<int> even, odd;
    E::partition(
        std::vector{1, 2, 3, 4}, [](int i) { return i % 2 == 0; }, even, odd);
    EXPECT_THAT(even, ElementsAre(2, 4));
    EXPECT_THAT(odd, ElementsAre(1, 3));
}

TEST(EnumerableExtension, ZipsLazilyAndAnew) {
    const std::vector<int> numbers = {1, 2, 3};
    std::vector<std::string> names = {"x", "y"};
    const auto join = [](int number, const std::string& name) { return std::to_string(number) + name; };
    std::string text;
    // The zip ends with the shorter side, so the 3 has no partner and is left out.
    for (const auto& both : EnumerableExtension::zipWith(numbers, names, join)) text += both;
    EXPECT_EQ(text, "1x2y");

    auto indexed = EnumerableExtension::zipWithIndex(names);
    // The zip refers to the list and holds no copy of it, so the name added after its creation
    // appears, and both walks start from the beginning.
    names.push_back("z");
    for (int walk = 0; walk < 2; ++walk) {
        text.clear();
        for (const auto& [index, name] : indexed) text += std::to_string(index) + name;
        EXPECT_EQ(text, "0x1y2z");
    }
    const auto nameOf = [](const auto& both) { return both.b; };
    EXPECT_EQ(EnumerableExtension::toList(indexed, nameOf), names);
    EXPECT_EQ(EnumerableExtension::firstMaxElement(indexed, nameOf).a, 2);
    // Here b is itself a pair of index and name, so a zip can serve as the source of another.
    EXPECT_EQ(EnumerableExtension::toList(EnumerableExtension::zipWithIndex(indexed), nameOf).size(), 3u);
    std::vector<std::string> list;
    ListExtension::addRange(list, EnumerableExtension::zipWith(numbers, names, join));
    EXPECT_THAT(list, ElementsAre("1x", "2y", "3z"));
}

TEST(EnumerableExtension, AZipTakesNoMoreOfTheSecondThanOfTheFirst) {
    struct Source {
        struct Walk {
            int number, *taken;
            int operator*() const { return number; }
            // Records how far the walk has been moved, which lets the test see steps that produce
            // no visible item.
            Walk& operator++() { return *taken = ++number, *this; }
            bool operator==(const Walk& other) const { return number == other.number; }
        };
        Walk begin() const { return {1, taken}; }
        Walk end() const { return {9, taken}; }
        int* taken;
    };
    int taken = 0, sum = 0;
    for (const int product :
         EnumerableExtension::zipWith(std::vector{5, 6}, Source{&taken}, [](int a, int b) { return a * b; }))
        sum += product;
    EXPECT_EQ(sum, 5 * 1 + 6 * 2);
    // The walk starts at 1 and is moved once, to 2. When the first sequence ends, the second must
    // not be moved again, or a source that yields its items once would lose one; that extra step
    // would leave 3 here.
    EXPECT_EQ(taken, 2);
}

TEST(ListExtension, TakesOverItemsOfAMoreGeneralType) {
    struct Dragon : Object {};
    std::vector<Ref<Dragon>> dragons;
    const Ref<Object> dragon = make<Dragon>();
    // The items are cast down one by one, and a null reference passes the cast.
    ListExtension::addRange(dragons, std::vector<Ref<Object>>{dragon, nullptr});
    EXPECT_THAT(dragons, ElementsAre(dragon, nullptr));
    // The first item is already appended when the second fails its cast, and it stays: 2 + 1 = 3
    // items.
    EXPECT_THROW(ListExtension::addRange(dragons, std::vector<Ref<Object>>{dragon, make<Object>()}), TypeCastError);
    EXPECT_EQ(dragons.size(), 3u);
}

TEST(ListExtension, LoopsSeeWhatTheyAdd) {
    std::vector<int> list = {1, 2};
    std::vector<int> seen;
    ListExtension::forLoop(list, [&](int item) {
        seen.push_back(item);
        // Adding during the loop is allowed because the size is looked at again on each step; the
        // item comes in by value, so it survives the list moving its storage.
        if (item == 1) list.push_back(3);
    });
    EXPECT_THAT(seen, ElementsAre(1, 2, 3));
    EXPECT_THAT(ListExtension::mapWithIndex(list, [](int index, int item) { return index * item; }),
                ElementsAre(0, 2, 6));
    // The result says whether something was removed. Here 1 and 3 go.
    EXPECT_TRUE(ListExtension::removeWhere(list, [](int item) { return item != 2; }));
    EXPECT_THAT(list, ElementsAre(2));
    EXPECT_EQ(ListExtension::removeLast(list), 2);
    EXPECT_THROW(ListExtension::removeLast(list), IndexError);
    EXPECT_THROW(ListExtension::last(list), IndexError);

    std::vector<std::string> texts = {"x", "", "y", "", ""};
    // Blank texts are dropped from the end up to the first that is not blank, so the one between x
    // and y stays.
    ListExtension::trimRight(texts);
    EXPECT_THAT(texts, ElementsAre("x", "", "y"));
}

TEST(ListExtension, CallbacksMayEmptyTheList) {
    // The first text has 37 characters, too many for the space that common string implementations
    // keep inside the object. It lives on the heap, where reading it after its release is likely
    // to be noticed.
    const std::vector<std::string> full = {"a name too long to be stored in place", "another one", "x"};
    std::vector<std::string> list;
    const auto lengthOf = [&](const std::string& text) {
        // Destroys the list's own items before the text is read. The argument therefore has to be
        // a copy kept by the calling method, not a reference into the list.
        list = {};
        return text.size();
    };
    const auto refill = [&]() -> std::vector<std::string>& { return list = full; };
    EXPECT_TRUE(ListExtension::any(refill(), [&](const std::string& text) { return lengthOf(text) == 37; }));
    // The first call empties the list, so the mapping ends after one item.
    EXPECT_THAT(ListExtension::map(refill(), lengthOf), ElementsAre(37u));
    // The best item so far must be a copy as well, since the list is empty by the time it is
    // returned.
    EXPECT_EQ(ListExtension::maxElement(refill(), lengthOf), full[0]);
    // The length counts as true, but the list is already empty and nothing remains to be removed,
    // hence false.
    EXPECT_FALSE(ListExtension::removeWhere(refill(), lengthOf));
}

TEST(ListExtension, RandomPicksDrawWithoutReplacement) {
    const std::vector<int> all = {1, 2, 3, 4, 5};
    // Whatever the random order, drawing until the list is empty has to yield each number once.
    std::vector<int> left = all, drawn;
    while (!left.empty()) drawn.push_back(ListExtension::removeRandom(left));
    EXPECT_THAT(drawn, testing::UnorderedElementsAreArray(all));
    EXPECT_THROW(ListExtension::removeRandom(left), IndexError);
    EXPECT_THROW(ListExtension::random(left), IndexError);
}

TEST(ExtendedListExtension, StepsRoundTheEnd) {
    const std::vector<std::string> list = {"x", "y", "z"};
    EXPECT_EQ(ExtendedListExtension::circularNext(list, std::string("z")), "x");
    EXPECT_THROW(ExtendedListExtension::circularNext(list, std::string("w")), ArgumentError);
    std::string asked;
    // The comma operator notes the item before testing it. From x the search asks y, z and finally
    // x itself, so the starting item can be its own successor.
    const auto onlyX = [&](const std::string& item) { return asked += item, item == "x"; };
    EXPECT_EQ(ExtendedListExtension::circularNext(list, std::string("x"), onlyX), "x");
    EXPECT_EQ(asked, "yzx");
    // If nothing satisfies the condition, the starting item comes back.
    EXPECT_EQ(ExtendedListExtension::circularNext(list, std::string("y"), [](const std::string&) { return false; }),
              "y");
}

TEST(DictionaryExtension, ReadsAndFillsDictionaries) {
    using D = DictionaryExtension;
    OrderedMap<std::string, int> stock = {{"egg", 3}, {"coin", 3}};
    // The fallback may be a value or a function that makes one: 3 * 10 + 7 = 37.
    EXPECT_EQ(D::getOrElse(stock, "egg", 9) * 10 + D::getOrElse(stock, "gem", [] { return 7; }), 37);
    // An existing entry keeps its value, so egg stays 3 and gem starts at 0.
    D::ensureKey(stock, "egg", 1);
    D::ensureKey(stock, "gem");
    EXPECT_EQ(stock.at("egg") + stock.at("gem"), 3);
    std::string key;
    // Two keys hold 3; the one inserted first is returned.
    EXPECT_TRUE(D::keyOf(stock, 3, key));
    EXPECT_EQ(key, "egg");
    EXPECT_FALSE(D::keyOf(stock, 8, key));
    // A failed search also clears the key, so the "egg" of the earlier call does not linger.
    EXPECT_EQ(key, "");

    OrderedMap<int, std::vector<int>> lists;
    // The first append creates the list for its key.
    D::listAppend(lists, 1, 5);
    D::listAppend(lists, 1, 6);
    EXPECT_THAT(lists.at(1), ElementsAre(5, 6));

    LogCapture log;
    const OrderedMap<int, OrderedMap<int, int>> nested = {{1, {{1, 10}, {2, 20}}}, {2, {{1, 30}}}};
    std::vector<int> buffer = {99};
    // A buffer that is not empty is reported in the log, then cleared and filled anyway, so the 99
    // is gone.
    D::flattenValuesNonAlloc(nested, buffer);
    EXPECT_THAT(buffer, ElementsAre(10, 20, 30));
    EXPECT_THAT(log.take(), ElementsAre("Error: Expected empty collection buffer"));
}

TEST(LinkedListExtension, SearchesBothWays) {
    std::list<int> list = {1, 2, 3, 4};
    const auto even = [](int i) { return i % 2 == 0; };
    EXPECT_EQ(*LinkedListExtension::firstWhere(list, even) * 10 + *LinkedListExtension::lastWhere(list, even), 24);
    // No match gives the end iterator, which must be ruled out before dereferencing, unlike in the
    // line above, where matches are certain.
    EXPECT_EQ(LinkedListExtension::lastWhere(list, [](int i) { return i > 4; }), list.end());
}

TEST(ArrayExtension, CopiesWhatFits) {
    int slots[3] = {7, 7, 7};
    ArrayExtension::addRange(std::span<int>(slots), std::vector{1, 2});
    EXPECT_THAT(slots, ElementsAre(1, 2, 7));
    // Four items do not fit into three slots. The first three are written before the error and
    // stay there.
    EXPECT_THROW(ArrayExtension::addRange(std::span<int>(slots), std::vector{4, 5, 6, 8}), IndexError);
    EXPECT_THAT(slots, ElementsAre(4, 5, 6));
}

TEST(StringExtensionMethods, JoinsReplacesAndCounts) {
    using S = StringExtensionMethods;
    // An empty text still gets its separators.
    EXPECT_EQ(S::join(std::vector<std::string>{"x", "", "y"}, "-"), "x--y");
    EXPECT_EQ(S::joinString(std::vector{true, false}, "\n"), "True\nFalse");
    EXPECT_EQ(S::joinString(std::vector<int>(), ","), "");
    EXPECT_EQ(S::joinIList({1, "x", 0.5, true}, ", "), "1, x, 0.5, True");
    EXPECT_THROW(S::joinIList({1, Value()}, ","), NullReferenceError);
    EXPECT_THROW(S::joinString(std::vector<Ref<Object>>{nullptr}, ","), NullReferenceError);
    EXPECT_EQ(S::replaceFirst("a.b.c", ".", "/"), "a/b.c");
    EXPECT_EQ(S::replaceFirst("abc", "x", "/"), "abc");
    // An empty search text is found at the very start.
    EXPECT_EQ(S::replaceFirst("abc", "", "/"), "/abc");
    EXPECT_EQ(S::containsCount("abcabc", "bc"), 2);
    // Matches do not overlap: after the first "aa" a single "a" is left. An empty search text
    // would match without moving on, so it is refused.
    EXPECT_EQ(S::containsCount("aaa", "aa"), 1);
    EXPECT_THROW(S::containsCount("aaa", ""), ArgumentError);
}

TEST(EnumExtension, ParsesNamesAndNumbers) {
    EXPECT_EQ(EnumExtension::parseAsEnum<Fruit>(" Pear\t"), Fruit::Pear);
    EXPECT_EQ(EnumExtension::parseAsEnum<Fruit>("pLUM", true), Fruit::Plum);
    // Digits are accepted here, while tryParse below turns them down.
    EXPECT_EQ(EnumExtension::parseAsEnum<Fruit>("2"), Fruit::Pear);
    for (const char* text : {"", "pear", "Peach", "2x"})
        EXPECT_THROW(EnumExtension::parseAsEnum<Fruit>(text), ArgumentError) << text;

    Fruit fruit = Fruit::Pear;
    EXPECT_FALSE(EnumExtension::tryParse("2", fruit));
    // A failed attempt overwrites the old value with the one numbered 0, which is Apple.
    EXPECT_EQ(fruit, Fruit::Apple);
    EXPECT_TRUE(EnumExtension::tryParse(" plum ", fruit, true));
    EXPECT_EQ(fruit, Fruit::Plum);

    // The values are sorted as unsigned numbers, which puts -1 behind 2.
    EXPECT_THAT(EnumExtension::getValuesAs<Fruit>(),
                ElementsAre(Fruit::Apple, Fruit::Plum, Fruit::Pear, Fruit::Rotten));
    EXPECT_THAT(EnumExtension::getShuffledValuesAs<Fruit>(),
                UnorderedElementsAre(Fruit::Apple, Fruit::Plum, Fruit::Pear, Fruit::Rotten));
}

TEST(ActionExtension, RunsAtMostOnceAlsoFromWithinOrAfterAFailure) {
    ActionExtension::dispatch(Procedure<int>(), 1);
    int runs = 0;
    // Declared before it is assigned because the procedure calls it from within.
    Procedure<> once;
    once = ActionExtension::onceOnly(Procedure<>([&] {
        ++runs;
        // Does nothing, because the call is marked as spent before the procedure starts. For the
        // same reason the error thrown next does not make it available again.
        once();
        throw Error("broken");
    }));
    EXPECT_THROW(once(), Error);
    once();
    EXPECT_EQ(runs, 1);
    once = {};
}

TEST(BitArrayExtension, TurnsBitsIntoNumbers) {
    EXPECT_EQ(BitArrayExtension::getInt(std::vector<bool>(32, true)), -1);
    EXPECT_EQ(BitArrayExtension::getInt({}), 0);
    // The first bit is the lowest: 1 + 4 = 5. With 32 bits set, the sign bit is among them and the
    // result is -1.
    EXPECT_EQ(BitArrayExtension::getInt({true, false, true}), 5);
    std::vector<bool> high(40);
    high[39] = true;
    EXPECT_EQ(BitArrayExtension::getLong(high), std::int64_t{1} << 39);
    EXPECT_THROW(BitArrayExtension::getInt(high), ArgumentError);
    std::uint8_t bytes[6] = {};
    // Writes four bytes from index 2, the lowest first. From index 3 they would need seven places,
    // and there are six.
    BitArrayExtension::toBytes(0x01020304, bytes, 2);
    EXPECT_THAT(bytes, ElementsAre(0, 0, 4, 3, 2, 1));
    EXPECT_THROW(BitArrayExtension::toBytes(1, bytes, 3), IndexError);
}

TEST(MathExtension, FloorsWithAHairOfPatience) {
    // Values a hair below a whole number are lifted to it: 2.99999999995 gives 3 and -1e-11 gives
    // 0, where a plain floor would give 2 and -1. A gap of 0.0001 is too wide for that. Results
    // beyond int stop at its limits, and NaN becomes 0.
    const std::pair<double, int> floors[] = {{2.99999999995, 3},
                                             {3, 3},
                                             {2.9999, 2},
                                             {2.5, 2},
                                             {-0.5, -1},
                                             {-1e-11, 0},
                                             {-2.5, -3},
                                             {1e20, 2147483647},
                                             {-1e20, -2147483647 - 1},
                                             {NAN, 0},
                                             {INFINITY, 2147483647}};
    for (const auto& [value, floor] : floors) EXPECT_EQ(MathExtension::floorToInt(value), floor) << value;
    // 2.9999998f is the float next to 3 and still does not count as whole, whereas the tiny 1e-44f
    // passes for 0.
    const std::pair<float, bool> wholes[] = {{3, true},           {-2, true},   {1e-44f, true},   {3.5f, false},
                                             {2.9999998f, false}, {NAN, false}, {INFINITY, false}};
    for (const auto& [value, whole] : wholes) EXPECT_EQ(MathExtension::isWholeNumber(value), whole) << value;
}

TEST(MathExtension, KnowsWhatAByteHoldsAndWhatLiesSideBySide) {
    for (const auto& [value, byte] : {std::pair(-1, 0), std::pair(0, 0), std::pair(255, 255), std::pair(256, 255)})
        EXPECT_EQ(IntExtension::toByteSafe(value), byte) << value;
    // The deviations of the axes are taken together: 0.03 on one axis passes, but 0.02 on all
    // three, a distance of about 0.035, does not.
    const std::pair<Vector3, bool> places[] = {
        {{1, 2, 3}, true}, {{1.03f, 2, 3}, true}, {{1.02f, 2.02f, 3.02f}, false}, {{0.96f, 2, 3}, false}};
    for (const auto& [place, near] : places)
        EXPECT_EQ(MathHelper::isApproximatelyEqual(place, {1, 2, 3}), near) << place.toString();
}

}  // namespace
}  // namespace TorqEngine
