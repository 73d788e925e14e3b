/*
 * Fills a table of rows from JSON and reads it back by key and as a whole. Rows asked for before
 * the first load come as an open future, which that load completes. Later loads replace the whole
 * table or, if they fail, leave it as it was.
 */
#include "host/tables/json_config_info.h"

#include <gtest/gtest.h>

using namespace Kelmar;

namespace {

struct Wave {
    int wave = 0;
    std::string skin;
};
BOOST_DESCRIBE_STRUCT(Wave, (), (wave, skin))

struct Waves final : JsonConfigInfoManager<int, Wave, Waves> {
    int keyFn(const Wave& row) const override { return row.wave; }
};

std::string skins(const std::vector<Wave>& rows) {
    std::string all;
    for (const Wave& row : rows) all += row.skin + " ";
    return all;
}

}  // namespace

TEST(JsonConfigInfo, RowsArriveLateAndAreReplacedAsAWhole) {
    const auto table = make<Waves>();
    const auto waiting = table->allValues();
    EXPECT_EQ(table->allValues(), waiting);
    EXPECT_FALSE(waiting->isCompleted());
    EXPECT_THROW(table->get(1), KeyNotFoundError);
    table->updateDictionaryWithJson(R"([{"wave": 1, "skin": "blue"}, {"wave": 0, "skin": "red"}])");
    // Rows keep the order of the text, not of their keys: 1 comes before 0.
    EXPECT_EQ(skins(waiting->value()), "blue red ");
    table->updateDictionaryWithJson(R"([{"wave": 2, "skin": "green"}])");
    EXPECT_EQ(skins(table->allValues()->value()), "green ");
    EXPECT_THROW(table->get(1), KeyNotFoundError);
    // A key used twice, broken text and an object in place of the array: each throws before the
    // present rows are touched.
    for (const char* wrong : {R"([{"wave": 3}, {"wave": 3}])", "[{", "{}"}) {
        EXPECT_ANY_THROW(table->updateDictionaryWithJson(wrong)) << wrong;
        EXPECT_EQ(table->get(2).skin, "green");
    }
    // An empty load puts the table back to uninitialised, so allValues() returns the very first
    // future again, with its old rows.
    table->updateDictionary({});
    EXPECT_FALSE(table->isInitialized());
    EXPECT_EQ(table->allValues(), waiting);  // that first answer stays
}
