/*
 * Flips each bit of a chosen stretch of bytes. The final-block call allocates its result and has
 * the block call fill it, and both check their stretches first.
 */
#include "core/toolbox/bit_invert_crypto_transform.h"

#include <algorithm>

#include "core/errors.h"

namespace TorqEngine {
namespace {

template <class T>
std::span<T> range(std::span<T> buffer, std::size_t offset, std::size_t count) {
    // The offset is tested first, so the subtraction cannot wrap, whereas the sum of offset and
    // count could.
    if (offset > buffer.size() || count > buffer.size() - offset) throw IndexError();
    return buffer.subspan(offset, count);
}

}  // namespace

std::size_t BitInvertCryptoTransform::transformBlock(std::span<const std::uint8_t> inputBuffer, std::size_t inputOffset,
                                                     std::size_t inputCount, std::span<std::uint8_t> outputBuffer,
                                                     std::size_t outputOffset) const {
    // Both stretches are checked before a byte is written, so an IndexError leaves the output
    // untouched.
    const auto input = range(inputBuffer, inputOffset, inputCount);
    const auto output = range(outputBuffer, outputOffset, inputCount);
    std::transform(input.begin(), input.end(), output.begin(),
                   [](std::uint8_t byte) { return static_cast<std::uint8_t>(~byte); });
    return inputCount;
}

Bytes BitInvertCryptoTransform::transformFinalBlock(std::span<const std::uint8_t> inputBuffer, std::size_t inputOffset,
                                                    std::size_t inputCount) const {
    // Asking range for the size makes a bad count throw before memory is allocated.
    Bytes output(range(inputBuffer, inputOffset, inputCount).size());
    transformBlock(inputBuffer, inputOffset, inputCount, output, 0);
    return output;
}

}  // namespace TorqEngine
