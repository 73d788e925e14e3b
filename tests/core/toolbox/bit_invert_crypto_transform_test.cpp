/*
 * Checks a transform that flips every bit of a byte range, so that 0x01 becomes 0xFE and a second
 * pass restores it. One method returns a new block, the other writes into a given buffer. Both
 * check their ranges before writing.
 */
#include "core/toolbox/bit_invert_crypto_transform.h"

#include <gmock/gmock.h>

#include "core/errors.h"

namespace TorqEngine {
namespace {

using testing::ElementsAre;

TEST(BitInvertCryptoTransform, TurnsExactlyTheBytesItIsGiven) {
    const BitInvertCryptoTransform transform;
    const Bytes plain = {0x00, 0x01, 0x7F, 0x80, 0xFF};
    EXPECT_THAT(transform.transformFinalBlock(plain, 0, 5), ElementsAre(0xFF, 0xFE, 0x80, 0x7F, 0x00));
    // Takes the last count bytes; count 0 starts right at the end, which is still a valid, empty
    // range.
    for (std::size_t count = 0; count <= 5; ++count) {
        const Bytes turned = transform.transformFinalBlock(plain, 5 - count, count);
        EXPECT_EQ(transform.transformFinalBlock(turned, 0, count),
                  Bytes(plain.end() - static_cast<int>(count), plain.end()));
    }
    Bytes same = plain;
    // Input and output may be the same buffer, and the bytes around the range stay as they were.
    EXPECT_EQ(transform.transformBlock(same, 1, 3, same, 1), 3u);
    EXPECT_THAT(same, ElementsAre(0x00, 0xFE, 0x80, 0x7F, 0xFF));
}

TEST(BitInvertCryptoTransform, WritesNothingWhenARangeLiesOutside) {
    const BitInvertCryptoTransform transform;
    const Bytes input(8, 1);
    Bytes output(4, 7);
    EXPECT_THROW(transform.transformBlock(input, 0, 5, output, 0), IndexError);
    EXPECT_THROW(transform.transformBlock(input, 6, 3, output, 0), IndexError);
    EXPECT_THROW(transform.transformBlock(input, 0, 1, output, 5), IndexError);
    EXPECT_THROW(transform.transformFinalBlock(input, 9, 0), IndexError);
    // Start plus count wraps round to 0 here, so a check of the sum alone would let it pass.
    EXPECT_THROW(transform.transformFinalBlock(input, 1, static_cast<std::size_t>(-1)), IndexError);
    EXPECT_THAT(output, ElementsAre(7, 7, 7, 7));
}

}  // namespace
}  // namespace TorqEngine
