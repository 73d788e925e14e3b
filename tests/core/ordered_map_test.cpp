/*
 * Checks a map that walks its entries in the order in which their keys were first set. The tests
 * change a small stock of names and numbers and read the order back through shown, which joins
 * keys and values into one string. Copying, moving, comparing, failed lookups and changes made
 * during a walk follow.
 */
#include "core/ordered_map.h"

#include <gmock/gmock.h>

namespace TorqEngine {
namespace {

using Stock = OrderedMap<std::string, int>;

std::string shown(const Stock& stock) {
    std::string text;
    for (const auto& [key, value] : stock) text += key + std::to_string(value);
    return text;
}

// Writing to a present key keeps its place, so a stays second with 5. Once removed and set again
// it goes to the end.
TEST(OrderedMap, KeepsTheOrderInWhichKeysCameIn) {
    Stock stock = {{"c", 1}, {"a", 2}, {"b", 3}};
    stock.set("a", 5);
    stock["d"] = 4;
    EXPECT_EQ(shown(stock), "c1a5b3d4");
    EXPECT_TRUE(stock.remove("a"));
    EXPECT_FALSE(stock.remove("a"));
    stock["a"] = 6;
    EXPECT_EQ(shown(stock), "c1b3d4a6");
    // These take the first entry, the last, and then the one that has become last.
    for (const char* key : {"c", "a", "d"}) stock.remove(key);
    EXPECT_EQ(shown(stock), "b3");
    stock.clear();
    stock["z"] = 1;
    EXPECT_EQ(shown(stock), "z1");
}

TEST(OrderedMap, CopiesAndMovesWhole) {
    Stock stock = {{"b", 1}, {"a", 2}};
    Stock copy = stock;
    copy["b"] = 7;
    EXPECT_EQ(shown(stock), "b1a2");
    // The pointer must still hold after the move: entries change owner without changing their
    // address.
    const int* place = stock.find("a");
    Stock moved = std::move(stock);
    EXPECT_EQ(moved.find("a"), place);
    moved["c"] = 3;
    EXPECT_EQ(shown(moved), "b1a2c3");
    copy = std::move(moved);
    EXPECT_EQ(shown(copy), "b1a2c3");
    EXPECT_EQ(copy, (Stock{{"b", 1}, {"a", 2}, {"c", 3}}));
    // Same keys and values in another order make an unequal map.
    EXPECT_NE(copy, (Stock{{"a", 2}, {"b", 1}, {"c", 3}}));
}

TEST(OrderedMap, SaysWhatIsWrongWithAKey) {
    Stock stock = {{"a", 1}};
    EXPECT_THROW(stock.add("a", 2), ArgumentError);
    EXPECT_EQ(stock.at("a"), 1);
    try {
        stock.at("dragon");
        FAIL();
    } catch (const KeyNotFoundError& error) {
        EXPECT_EQ(error.message(), "The given key 'dragon' was not present in the dictionary.");
    }
}

TEST(OrderedMap, AWalkNoticesThatItsMapHasChanged) {
    Stock stock = {{"a", 1}, {"b", 2}};
    for (auto&& [key, value] : stock) value *= 2;  // writing is no change of the map
    EXPECT_EQ(shown(stock), "a2b4");
    const auto walk = [&](const auto& change) {
        for (const auto& entry : stock) change(entry.first);
    };
    // The key is copied before the removal, as the reference points into the entry that is about
    // to go.
    EXPECT_THROW(walk([&](const std::string& key) { stock.remove(std::string(key)); }), InvalidOperationError);
    EXPECT_THROW(walk([&](const std::string&) { stock["new"] = 1; }), InvalidOperationError);
}

}  // namespace
}  // namespace TorqEngine
