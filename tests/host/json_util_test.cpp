/*
 * Writes and reads records as JSON and pins down the exact text, since saved games have to stay
 * readable. The described structs and enums at the top are the samples: whole records go through
 * serialize() and deserialize(), while single values are picked out of a parsed document by path.
 * The two ways differ in how they treat letter case, null and absent members, and many checks are
 * about just that.
 */
#include "host/json_util.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/guid.h"
#include "core/localized_exception.h"

namespace Kelmar {
namespace {

using testing::ElementsAre;

enum class Tier { Common, Rare };
BOOST_DESCRIBE_ENUM(Tier, Common, Rare)
constexpr bool savedByName(Tier) { return true; }
// Has no savedByName() overload as Tier has, so it is written as its number: Open becomes 1, where
// Rare becomes "Rare".
enum class Status { Locked, Open };
BOOST_DESCRIBE_ENUM(Status, Locked, Open)

struct Dragon {
    Guid id;
    Tier tier = Tier::Common;
    // A default that is not empty tells a record left as it was from one that was read as empty.
    std::string nick = "none yet";
};
BOOST_DESCRIBE_STRUCT(Dragon, (), (id, tier, nick))

struct World {
    std::string mapID;
    Status status = Status::Locked;
    BigInt money;
    DateTime visited;
    TimeSpan played;
    LocalizationKey title;
    std::vector<int> floors;
    OrderedMap<Guid, int> skills;
    Ref<Dragon> keeper;
};
// Members are written in the order of this list, so reordering it changes the saved text.
BOOST_DESCRIBE_STRUCT(World, (), (mapID, status, money, visited, played, title, floors, skills, keeper))

struct Save {
    std::string Version = "1.4.0";
    OrderedMap<Tier, BigInt> Currency;
    std::vector<Ref<World>> Worlds;
};
BOOST_DESCRIBE_STRUCT(Save, (), (Version, Currency, Worlds))

const Guid guid{0x0f8fad5bd9cb469f, 0xa16570867728950e};

// Builds a save with a value of every kind, plus a second world left at its defaults to show how
// empty values are written.
Save played() {
    Save save;
    // Rare is put in first and is written first, as the map keeps the order of insertion. Its
    // amount does not fit into 64 bits, which is why such numbers are written as text.
    save.Currency = {{Tier::Rare, BigInt("1000000000000000000000000000000")}, {Tier::Common, -42}};
    const auto world = std::make_shared<World>();
    world->mapID = "kuća \"1\"";
    world->status = Status::Open;
    world->visited = DateTime::of(2019, 1, 1);
    world->played = TimeSpan::fromDays(2) + TimeSpan::fromSeconds(3);
    world->title = LocalizationKey("World_1");
    world->floors = {4, 5};
    world->skills = {{guid, 3}};
    world->keeper = std::make_shared<Dragon>(Dragon{guid, Tier::Rare, "Ada"});
    save.Worlds = {world, std::make_shared<World>()};
    return save;
}

TEST(JsonUtil, ASaveReadInAnotherTimeZoneIsWrittenTheSame) {
    // The zone must leave no trace in the text: the date is written as the same number whether the
    // clock runs eight hours ahead or eleven behind.
    TimeZone::set(TimeSpan::fromHours(8));
    const std::string text = JsonUtil::serialize(played());
    EXPECT_EQ(
        text,
        R"({"Version":"1.4.0","Currency":{"Rare":"1000000000000000000000000000000","Common":"-42"},"Worlds":[)"
        R"({"mapID":"kuća \"1\"","status":1,"money":"0","visited":636818976000000000,"played":"2.00:00:03",)"
        R"("title":"World_1","floors":[4,5],"skills":{"0f8fad5b-d9cb-469f-a165-70867728950e":3},)"
        R"("keeper":{"id":"0f8fad5b-d9cb-469f-a165-70867728950e","tier":"Rare","nick":"Ada"}},)"
        R"({"mapID":"","status":0,"money":"0","visited":0,"played":"00:00:00","title":null,"floors":[],"skills":{},)"
        R"("keeper":null}]})");
    TimeZone::set(TimeSpan::fromHours(-11));
    const Save read = JsonUtil::deserialize<Save>(text);
    // Zero has to stay the earliest moment; moving it by the zone's offset would make it another
    // date.
    EXPECT_EQ(read.Worlds.at(1)->visited, DateTime::minimum());
    EXPECT_EQ(JsonUtil::serialize(read), text);
    // The zone is shared by the whole process, so it is put back for the tests that follow.
    TimeZone::followSystem();
}

struct Nest {
    // Starts with an element so that adding to the list and replacing it give different results.
    std::vector<int> eggs{1};
};
BOOST_DESCRIBE_STRUCT(Nest, (), (eggs))

TEST(JsonUtil, ListsThatARecordStartsWithAreAddedTo) {
    EXPECT_THAT(JsonUtil::deserialize<Nest>(R"({"eggs": [2, 3]})").eggs, ElementsAre(1, 2, 3));
    // Null empties the list, whereas an array is added behind what is there.
    EXPECT_THAT(JsonUtil::deserialize<Nest>(R"({"eggs": null})").eggs, ElementsAre());
}

TEST(JsonUtil, AbsentMembersCanBeLeftOut) {
    World world;
    // The value looks like a null member itself, so members must be left out by what they are and
    // not by searching the finished text.
    world.mapID = "\"title\":null";
    // The null title and keeper disappear, while the empty list and the empty map are still
    // written.
    EXPECT_EQ(
        writeJson(world, JsonUtil::nullIgnoreRules()),
        R"({"mapID":"\"title\":null","status":0,"money":"0","visited":0,"played":"00:00:00","floors":[],"skills":{}})");
    world.money = 7;
    // With these rules a null leaves the member as it was, even for status, where reading null is
    // otherwise an error.
    readJson(world, std::string_view(R"({"money": null, "status": null, "floors": [1]})"), JsonUtil::nullIgnoreRules());
    EXPECT_EQ(world.money, 7);
    EXPECT_THAT(world.floors, ElementsAre(1));
}

TEST(JsonUtil, EveryKindOfValueHasItsForms) {
    // The flag says whether the text can be read as a World. Big numbers must come as text, where
    // empty text and spaces around the digits are fine, but a bare 42 is refused. Tier takes a
    // name in any case or a number in quotes, not a bare number. An id may be null or empty but
    // not malformed. A date takes neither text nor null, and a second value after the first is an
    // error.
    const std::pair<const char*, bool> cases[] = {
        {R"({"money": "", "skills": null, "title": null, "keeper": null})", true},
        {R"({"MONEY": " 42 ", "status": "open", "unknown": [{}]})", true},
        {R"({"keeper": {"tier": "RARE", "id": ""}})", true},
        {R"({"keeper": {"tier": "1", "id": null}})", true},
        {R"({"money": 42})", false},
        {R"({"visited": "2019-01-01"})", false},
        {R"({"visited": null})", false},
        {R"({"status": null})", false},
        {R"({"keeper": {"tier": 1}})", false},
        {R"({"keeper": {"tier": "Vault"}})", false},
        {R"({"keeper": {"id": "12"}})", false},
        {R"({"title": 5})", false},
        {R"({} {})", false},
        {"", false},
    };
    for (const auto& [text, fine] : cases) {
        if (fine)
            EXPECT_NO_THROW(JsonUtil::deserialize<World>(text)) << text;
        else
            EXPECT_THROW(JsonUtil::deserialize<World>(text), JsonError) << text;
    }
}

TEST(JsonUtil, MembersAreFoundHoweverTheirNamesAreWritten) {
    // Reading into a record ignores the case of member names, unlike the lookups by path in the
    // next test.
    const auto world = JsonUtil::deserialize<World>(R"({"MONEY": " 42 ", "mapId": "meadow"})");
    EXPECT_EQ(world.money, 42);
    EXPECT_EQ(world.mapID, "meadow");
}

TEST(JsonUtil, PartsOfASaveAreReadByTheirPath) {
    const auto data = JsonUtil::deserialize(
        R"({"version": "1.2", "count": "12", "half": 2.5, "odd": 3.5, "huge": 1e30, "none": null, "list": [4, 5],
        "empty": [], "Currency": {"common": "7", "Rare": "8"}, "deep": {"list": [{"name": "egg"}]}, "on": true})");
    EXPECT_EQ(JsonUtil::getString(data, "version", "0.0.0"), "1.2");
    // Paths are matched by exact case, so this counts as absent and gives the default.
    EXPECT_EQ(JsonUtil::getString(data, "Version", "0.0.0"), "0.0.0");
    // A member that is null is present: as text it gives an empty string and not the default.
    EXPECT_EQ(JsonUtil::getString(data, "none", "0.0.0"), "");
    EXPECT_EQ(JsonUtil::getString(data, "half", ""), "2.5");
    EXPECT_EQ(JsonUtil::getString(data, "on", ""), "True");
    EXPECT_EQ(JsonUtil::getString(data, "deep.list[0].name", ""), "egg");
    // An index past the end of a list counts as absent too and does not throw.
    EXPECT_EQ(JsonUtil::getString(data, "deep.list[1].name", "no"), "no");
    EXPECT_EQ(JsonUtil::getInt(data, "count", 0), 12);
    // Halves go to the even neighbour: 2.5 becomes 2 here, and 3.5 becomes 4 below.
    EXPECT_EQ(JsonUtil::getInt(data, "half", 0), 2);
    EXPECT_EQ(JsonUtil::getLong(data, "odd", 0), 4);
    EXPECT_EQ(JsonUtil::getLong(data, "missing", 9), 9);
    EXPECT_EQ(JsonUtil::getDouble(data, "half", 0), 2.5);
    // The default covers absent members alone. Null, a list, an object and a number too large for
    // an int are all errors.
    for (const char* path : {"none", "list", "deep", "huge"}) EXPECT_ANY_THROW(JsonUtil::getInt(data, path, 0)) << path;
    EXPECT_THROW(JsonUtil::getString(data, "list", ""), TypeCastError);

    // Keys are read as Tier names without regard to case, so "common" is found although the path
    // itself must match exactly.
    const auto currency =
        JsonUtil::getDictionary<Tier, BigInt>(data, "Currency", [] { return OrderedMap<Tier, BigInt>(); });
    EXPECT_EQ(currency.at(Tier::Common), 7);
    EXPECT_EQ(currency.at(Tier::Rare), 8);

    // The fallback is a function that builds the list, and its 1 shows up just where the path is
    // missing; an empty list that is present stays empty.
    const auto one = [] { return std::vector<int>{1}; };
    EXPECT_THAT(JsonUtil::getList<int>(data, "list", one), ElementsAre(4, 5));
    EXPECT_THAT(JsonUtil::getList<int>(data, "missing", one), ElementsAre(1));
    EXPECT_THAT(JsonUtil::getList<int>(data, "empty", one), ElementsAre());
    EXPECT_THAT(JsonUtil::getList<int>(
                    data, "list", [](const JsonUtil::Json& each) { return -JsonUtil::convert<int>(each); }, one),
                ElementsAre(-4, -5));
    // Null is not the same as missing: it throws for lists and objects, where a missing member
    // gives the default.
    EXPECT_THROW(JsonUtil::getList<int>(data, "none", one), TypeCastError);
    EXPECT_THROW(JsonUtil::getObject<Dragon>(data, "none", Dragon()), TypeCastError);
    EXPECT_EQ(JsonUtil::getObject<Dragon>(data, "missing", Dragon()).nick, "none yet");
    // The document must be an object at the top; a list is refused although it is valid JSON.
    EXPECT_THROW(JsonUtil::deserialize("[1,2]"), JsonError);
}

}  // namespace
}  // namespace Kelmar
