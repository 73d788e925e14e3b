#include "host/json_util.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/guid.h"
#include "core/localized_exception.h"

using namespace Kelmar;

namespace {

enum class Chest { Wood, Gold };
BOOST_DESCRIBE_ENUM(Chest, Wood, Gold)
constexpr bool savedByName(Chest) { return true; }

struct Save {
    Guid id;
    BigInt money;
    DateTime seen;
    LocalizationKey title;
    Chest best = Chest::Wood;
    std::vector<int> eggs{1};
};
BOOST_DESCRIBE_STRUCT(Save, (), (id, money, seen, title, best, eggs))

}  // namespace

TEST(JsonUtil, ASaveReadsBackWhateverItHeld) {
    const std::string text =
        R"({"id":"0a1b2c3d-0000-4000-8000-0123456789ab","money":"1000000000000000000000000000000","seen":636818976000000000,"title":"Exception_DiskFull","best":"Gold","eggs":[1,2,3]})";
    EXPECT_EQ(JsonUtil::Serialize(JsonUtil::Deserialize<Save>(R"({"ID": "{0A1B2C3D-0000-4000-8000-0123456789AB}", "money": "1000000000000000000000000000000",
        "seen": 636818976000000000, "title": "Exception_DiskFull", "best": "gold", "eggs": [2, 3], "later": {"version": 2}})")), text);
    const auto empty = JsonUtil::Deserialize<Save>(R"({"id": "", "money": "", "seen": 863999999999, "title": null})");
    EXPECT_FALSE(empty.id);
    EXPECT_EQ(empty.money, 0);
    EXPECT_EQ(empty.seen, DateTime::minimum());  // "never", whatever zone wrote it
    EXPECT_NE(Guid::make(), Guid::make());
    for (const char* wrong : {R"({"money": 42})", R"({"id": "12"})", R"({"best": "Vault"})", R"({"seen": null})", R"({"money": "1"} x)", "[1]"})
        EXPECT_ANY_THROW(JsonUtil::Deserialize<Save>(wrong)) << wrong;
}

TEST(JsonUtil, ValuesAreFoundByTheirPath) {
    const auto data = JsonUtil::Deserialize(R"({"Version": "1.2.0", "rate": 2.5, "big": "12", "none": null, "Worlds": [{"level": 3}, {"level": 4}], "Chest": {"Gold": 2}})");
    EXPECT_EQ(JsonUtil::getString(data, "Version", "0.0.0"), "1.2.0");
    EXPECT_EQ(JsonUtil::getString(data, "Other", "0.0.0"), "0.0.0");
    EXPECT_EQ(JsonUtil::getString(data, "none", "x"), "");
    EXPECT_EQ(JsonUtil::getString(data, "rate", ""), "2.5");
    EXPECT_EQ(JsonUtil::getInt(data, "rate", 0), 2);  // to the even neighbour
    EXPECT_EQ(JsonUtil::getInt(data, "big", 0), 12);
    EXPECT_EQ(JsonUtil::getInt(data, "Worlds[1].level", 0), 4);
    EXPECT_EQ(JsonUtil::getInt(data, "Worlds[7].level", -1), -1);
    EXPECT_THROW(JsonUtil::getInt(data, "none", 0), TypeCastError);
    const auto chests = JsonUtil::getDictionary<Chest, int>(data, "Chest", [] { return OrderedMap<Chest, int>(); });
    EXPECT_EQ(chests.at(Chest::Gold), 2);
    const auto levels = JsonUtil::getList<int>(data, "Worlds", [](const JsonUtil::Json& world) { return JsonUtil::getInt(world, "level", 0); }, [] { return std::vector<int>(); });
    EXPECT_THAT(levels, testing::ElementsAre(3, 4));
    EXPECT_THROW(JsonUtil::getJArray(data, "Chest"), TypeCastError);
    EXPECT_THROW(JsonUtil::Deserialize("[1]"), JsonError);
}
