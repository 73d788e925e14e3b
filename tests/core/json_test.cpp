/*
 * Checks that values survive the trip to JSON and back, that the rules decide how they are
 * spelled, and that errors say where they happened. The types below are described to the library,
 * which writes and reads their members in the described order. Most tests share the rules named
 * saves; a few use others to show the difference.
 */
#include "core/json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/vectors.h"

namespace TorqEngine {
namespace {

// Under saves an enum is written as its number, as Large becomes 5 below, unless a savedByName
// overload like the one for Tier marks it as written by name.
enum class Size { Small = 1, Large = 5 };
BOOST_DESCRIBE_ENUM(Size, Small, Large)
enum class Tier { Common, Rare };
BOOST_DESCRIBE_ENUM(Tier, Common, Rare)
constexpr bool savedByName(Tier) { return true; }

struct Egg {
    std::string name = "egg";
    int hits = 3;
    bool operator==(const Egg&) const = default;
};
BOOST_DESCRIBE_STRUCT(Egg, (), (name, hits))

struct Floor {
    BigInt money;
    std::vector<Egg> eggs;
    OrderedMap<Tier, int> chests;
    Size size = Size::Small;
    Tier tier = Tier::Common;
    DateTime opened;
    TimeSpan rest;
    std::optional<int> guests;
    Ref<Egg> golden;
    Vector2 place;
    double rate = 0;
    std::uint64_t seed = 0;
};
BOOST_DESCRIBE_STRUCT(Floor, (), (money, eggs, chests, size, tier, opened, rest, guests, golden, place, rate, seed))

const JsonRules saves{.enums = JsonRules::Enums::Marked,
                      .dates = JsonRules::Dates::Ticks,
                      .unknownMembers = JsonRules::Unknown::Ignored,
                      .ignoreCase = true,
                      .quotedBigIntegers = true};

TEST(Json, WhatWasWrittenReadsBackTheSame) {
    Floor floor;
    floor.money = BigInt("-1000000000000000000000000000000");
    floor.eggs = {{"a \"quoted\"\n\x01 \xE3\x81\x82", 1}, {}};
    floor.chests = {{Tier::Rare, 2}, {Tier::Common, 1}};
    floor.size = Size::Large;
    floor.tier = Tier::Rare;
    floor.opened = DateTime::of(2019, 1, 1);
    floor.rest = TimeSpan::fromMinutes(90);
    floor.golden = std::make_shared<Egg>(Egg{"gold", 9});
    floor.place = {0.1f, -2};
    floor.rate = 0.1;
    // A double cannot hold this number exactly, so it must not pass through one on the way.
    floor.seed = UINT64_MAX;

    const std::string text = writeJson(floor, saves);
    EXPECT_EQ(text,
              R"({"money":"-1000000000000000000000000000000","eggs":[{"name":"a \"quoted\"\n\u0001 あ","hits":1},)"
              R"({"name":"egg","hits":3}],"chests":{"Rare":2,"Common":1},"size":5,"tier":"Rare",)"
              R"("opened":636818976000000000,"rest":"01:30:00","guests":null,"golden":{"name":"gold","hits":9},)"
              R"("place":{"x":0.1,"y":-2},"rate":0.1,"seed":18446744073709551615})");
    Floor read;
    readJson(read, text, saves);
    // Floor has no equality operator, so the two are compared by writing the second one again.
    EXPECT_EQ(writeJson(read, saves), text);
    Floor walked;
    // Reads from a parsed tree instead of straight from the text; both ways have to agree.
    readJson(walked, parseJson(text), saves);
    EXPECT_EQ(writeJson(walked, saves), text);
}

TEST(Json, MembersMatchExactlyThenIgnoringCaseAndKeepWhatIsNotNamed) {
    Egg egg{"kept", 1};
    // HITS is matched by ignoring case, and the quoted number is accepted for an int. The unknown
    // member is skipped with everything inside it, so the inner hits of 5 must not reach the egg.
    readJson(egg, R"({"HITS": "12", "colour": {"deep": [1, {"hits": 5}]}})", saves);
    EXPECT_EQ(egg, (Egg{"kept", 12}));
}

// The byte FF cannot occur in UTF-8 and is replaced by the character U+FFFD, written here as its
// three bytes.
TEST(Json, TextsThatAreNotUtf8AreMended) { EXPECT_EQ(writeJson(std::string("a\xFF b"), saves), "\"a\xEF\xBF\xBD b\""); }

TEST(Json, ListsMayStandForRecordsWhereTheRulesSaySo) {
    JsonRules templates;
    templates.positional = true;
    Vector2 place;
    // The list items go to the members in described order, 40 to x and 2.5 to y.
    readJson(place, "[40, 2.5]", templates);
    EXPECT_EQ(place, (Vector2{40, 2.5f}));
    Colour colour;
    readJson(colour, "\"#FF0000\"", templates);
    EXPECT_EQ(colour, (Colour{1, 0, 0, 1}));
}

TEST(Json, ErrorsNameTheirPlace) {
    struct Case {
        const char* text;
        const char* message;
    };
    // The path leads to the failing member, with list indexes from 0. Under saves a big integer
    // has to be quoted and a date must not be. 18446744073709551616 is one more than 64 bits can
    // hold, and 3000000000 exceeds the int maximum of 2147483647.
    const Case cases[] = {
        {R"({"eggs": [{}, {"hits": null}]})", "eggs[1].hits: null cannot be read as int"},
        {R"({"money": 42})", "money: 42 cannot be read as"},
        {R"({"seed": 18446744073709551616})", "18446744073709551616 is beyond 64 bits"},
        {R"({"tier": 1})", "tier: 1 cannot be read as"},
        {R"({"opened": "636818976000000000"})", "opened: 636818976000000000 cannot be read as"},
        {R"({"tier": "Vault"})", "tier: Vault cannot be read as"},
        {R"({"eggs": [{"hits": 3000000000}]})", "eggs[0].hits: 3000000000 does not fit"},
        {R"({"rate": 1e999})", "rate: "},
        {R"({"rate": "inf"})", "rate: Infinity does not fit"},
        {R"({"rate": "NaN"})", "rate: NaN does not fit"},
        {R"({"place": {"x": 1e300}})", "place.x: 1e+300 does not fit"},
        {"{} {}", "there is more text after the value"},
        {"{\n\n\"a\" 1}", "line 3"},
        {"{\"eggs\": [", "incomplete"},
    };
    for (const auto& [text, message] : cases) {
        Floor floor;
        try {
            readJson(floor, text, saves);
            // Reached when the text was read without an error, which would otherwise pass
            // unnoticed.
            ADD_FAILURE() << text;
        } catch (const JsonError& error) {
            EXPECT_THAT(error.message(), testing::HasSubstr(message)) << text;
        }
    }
}

TEST(Json, MapsMayBeKeyedByDatesAndFlags) {
    JsonRules tables;
    const OrderedMap<DateTime, int> dates = {{DateTime::of(2024, 5, 1, 12), 1}, {DateTime::minimum(), 2}};
    const OrderedMap<bool, int> flags = {{true, 1}, {false, 2}};
    // JSON keys are texts, so dates and flags have to be turned into text and back, under saves as
    // well as under the default rules.
    for (const auto& rules : {saves, tables}) {
        OrderedMap<DateTime, int> readDates;
        readJson(readDates, writeJson(dates, rules), rules);
        EXPECT_EQ(readDates, dates);
        OrderedMap<bool, int> readFlags;
        readJson(readFlags, writeJson(flags, rules), rules);
        EXPECT_EQ(readFlags, flags);
    }
}

TEST(Json, DatesBeforeTheFirstDayHasPassedMeanNever) {
    DateTime date = DateTime::of(2024, 1, 1);
    // A day has 864000000000 ticks, and this is one less, so it is read as the minimum. Writing
    // treats such dates alike: 5 ticks become 0.
    readJson(date, "863999999999", saves);
    EXPECT_EQ(date, DateTime::minimum());
    EXPECT_EQ(writeJson(DateTime{5}, saves), "0");
}

}  // namespace
}  // namespace TorqEngine
