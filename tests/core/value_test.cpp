#include "core/value.h"

#include <gmock/gmock.h>

#include "core/callback.h"
#include "core/format_text.h"

namespace TorqEngine {

enum class Rarity { Common, Epic = 4 };
BOOST_DESCRIBE_ENUM(Rarity, Common, Epic)

namespace {

struct Dragon : Object {
    std::string toString() const override { return "a dragon"; }
};

TEST(Value, ReadsOnlyAsWhatWasWritten) {
    EXPECT_EQ(Value(3).get<int>(), 3);
    EXPECT_THROW(Value(3).get<float>(), TypeCastError);
    EXPECT_THROW(Value(3).get<std::int64_t>(), TypeCastError);
    EXPECT_THROW(Value().get<int>(), TypeCastError);
    EXPECT_EQ(Value(3).getOr(2.5f), 2.5f);
    EXPECT_EQ(Value("egg").get<std::string>(), "egg");
    EXPECT_EQ(Value(Rarity::Epic).get<Rarity>(), Rarity::Epic);

    const auto dragon = make<Dragon>();
    EXPECT_EQ(Value(dragon).get<Ref<Dragon>>(), dragon);
    EXPECT_EQ(Value(dragon).get<Ref<Object>>(), dragon);
    EXPECT_EQ(Value().get<Ref<Dragon>>(), nullptr);
    EXPECT_TRUE(Value(Ref<Dragon>()).empty());
    EXPECT_THROW(Value("dragon").get<Ref<Dragon>>(), TypeCastError);
}

TEST(Value, EqualMeansTheSameKindAndContent) {
    const auto dragon = make<Dragon>();
    const Procedure<> press = [] {};
    const Value values[] = {{},
                            1,
                            std::int64_t{1},
                            1.0f,
                            1.0,
                            true,
                            "1",
                            BigInt(1),
                            DateTime{1},
                            TimeSpan{1},
                            Vector2{1, 1},
                            Colour{},
                            dragon,
                            make<Dragon>(),
                            press,
                            Procedure<>([] {}),
                            Rarity::Epic,
                            Rarity::Common,
                            NAN};
    const Value copies[] = {{},        1,           std::int64_t{1}, 1.0f,           1.0,      true,   std::string("1"),
                            BigInt(1), DateTime{1}, TimeSpan{1},     Vector2{1, 1},  Colour{}, dragon, values[13],
                            press,     values[15],  Rarity::Epic,    Rarity::Common, NAN};
    for (std::size_t i = 0; i < std::size(values); ++i)
        for (std::size_t j = 0; j < std::size(copies); ++j)
            EXPECT_EQ(values[i] == copies[j], i == j) << i << " and " << j;
    for (std::size_t i = 0; i < std::size(values); ++i) EXPECT_EQ(values[i].hash(), copies[i].hash()) << i;
}

TEST(Value, HasATextForm) {
    const std::pair<Value, std::string> cases[] = {
        {{}, ""},
        {-5, "-5"},
        {true, "True"},
        {0.1f, "0.1"},
        {2.5, "2.5"},
        {1e300, "1e+300"},
        {Rarity::Epic, "Epic"},
        {static_cast<Rarity>(9), "9"},
        {BigInt("123456789012345678901234567890"), "123456789012345678901234567890"},
        {make<Dragon>(), "a dragon"},
        {DateTime::of(2024, 5, 1), "2024-05-01T00:00:00"},
        {Colour{1, 0, 0, 1}, "#FF0000"}};
    for (const auto& [value, text] : cases) EXPECT_EQ(value.toString(), text);
}

TEST(FormatText, FillsPatternsAndNeverFails) {
    const std::pair<const char*, const char*> cases[] = {
        {"{0} of {1}", "3 of egg"},
        {"{1}{0}{1}", "egg3egg"},
        {"{0:D3}", "003"},
        {"{2:F1}%", "12.5%"},
        {"{3:N0}", "1,234,567"},
        {"{9} {x} {} {0", "{9} {x} {} {0"},
        {"{0x}", "{0x}"},
        {"{-1}", "{-1}"},
        {"}{0}{", "}3{"},
        {"", ""},
        {"{99999999999999999999}", "{99999999999999999999}"},
    };
    for (const auto& [pattern, text] : cases)
        EXPECT_EQ(formatText(pattern, 3, "egg", 12.49999, std::size_t{1234567}), text) << pattern;
    EXPECT_EQ(formatText("{0}"), "{0}");
}

}  // namespace
}  // namespace TorqEngine
