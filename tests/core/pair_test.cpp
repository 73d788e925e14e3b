/*
 * Checks hashes, order and text of the pair types. The hashes are compared with fixed numbers, so
 * a new way of mixing the parts fails here even if it is consistent in itself. Order and text are
 * read through the free functions compare and toText.
 */
#include "core/pair.h"

#include <gtest/gtest.h>

#include <limits>

#include "core/object.h"

namespace TorqEngine {
namespace {

TEST(Pair, HashesAreFixed) {
    using Ints = Pair<int, int>;
    // The numbers fit a 64-bit sum, first * 2^32 + second, whose halves are xored. For (2, -3) the
    // halves are 1 and 0xFFFFFFFD, which gives -4.
    const std::pair<Ints, std::int32_t> cases[] = {
        {{1, 2}, 3}, {{1, -1}, -1}, {{2, -3}, -4}, {{0, -1}, 0}, {{-1, -1}, 1}};
    for (const auto& [pair, hash] : cases) EXPECT_EQ(hashOf(pair), hash) << toText(pair);

    EXPECT_EQ(hashOf(Triplet(1, 2, 3)), 1632);
    // Equal hashes do not make equal triplets; the parts decide.
    EXPECT_EQ(hashOf(Triplet(1, 0, 23)), hashOf(Triplet(12, 0, 3)));
    EXPECT_NE(Triplet(1, 0, 23), Triplet(12, 0, 3));

    EXPECT_EQ(hashOf(IntPair{1, 2}), 3);
    EXPECT_NE((IntPair{1, 2}), (IntPair{2, 1}));
    // The text "w" hashes to 119, and 119 xor 1 is 118.
    EXPECT_EQ(hashOf(StringIntPair{"w", 1}), 118);
    EXPECT_EQ(hashOf(StringIntPair{"", 5}), 5);
}

TEST(Pair, TheFirstPartsDecideTheOrderUnlessTheyAreEqual) {
    EXPECT_GT(compare(Pair{1, 5}, Pair{1, 3}), 0);
    EXPECT_LT(compare(Pair{0, 9}, Pair{1, 0}), 0);
    EXPECT_EQ(compare(Pair{1, 3}, Pair{1, 3}), 0);
    EXPECT_GT(compare(Pair{true, 0}, Pair{false, 7}), 0);
    EXPECT_GT(compare(Triplet(1, 3, 0), Triplet(1, 2, 9)), 0);
    EXPECT_GT(compare(Triplet(1, 2, 5), Triplet(1, 2, 3)), 0);

    const auto comparer = Pair<int, int>::getComparer();
    EXPECT_GT(comparer({1, 5}, {1, 3}), 0);
    EXPECT_LT(comparer({0, 9}, {1, 0}), 0);

    // NaN must count as equal to NaN here, otherwise the second parts, 2 and 1, would not be
    // reached.
    const float nan = std::numeric_limits<float>::quiet_NaN();
    EXPECT_GT(compare(Pair{nan, 2}, Pair{nan, 1}), 0);
}

TEST(Pair, ShowsItsParts) {
    EXPECT_EQ(toText(Pair{1, 2}), "(1, 2)");
    EXPECT_EQ(toText(Pair{Ref<Object>(), 1}), "(, 1)");
    EXPECT_EQ(toText(Triplet(1, 2, 3)), "((1, 2), 3)");
    EXPECT_EQ(toText(IntPair{1, 2}), "[IntPair: value1=1, value2=2]");
    EXPECT_EQ(toText(StringPair{"k", ""}), "[StringPair: key=k, value=]");
}

}  // namespace
}  // namespace TorqEngine
