#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace TorqEngine {
inline namespace crypto {

using Bytes = std::vector<std::uint8_t>;

// Changes a stream of bytes block by block. Whoever drives it hands over whole blocks and then the rest.
class BlockTransform {
public:
    virtual ~BlockTransform() = default;
    virtual bool canReuseTransform() const = 0;
    virtual bool canTransformMultipleBlocks() const = 0;
    virtual int inputBlockSize() const = 0;
    virtual int outputBlockSize() const = 0;
    // Returns how many bytes it wrote. Both buffers may be the same.
    virtual std::size_t transformBlock(std::span<const std::uint8_t> inputBuffer, std::size_t inputOffset,
                                       std::size_t inputCount, std::span<std::uint8_t> outputBuffer,
                                       std::size_t outputOffset) const = 0;
    virtual Bytes transformFinalBlock(std::span<const std::uint8_t> inputBuffer, std::size_t inputOffset,
                                      std::size_t inputCount) const = 0;
};

// Turns every bit round, so that nobody reads the bytes by accident. Twice gives them back; it keeps no secret.
class BitInvertCryptoTransform final : public BlockTransform {
public:
    bool canReuseTransform() const override { return true; }
    bool canTransformMultipleBlocks() const override { return true; }
    int inputBlockSize() const override { return BLOCKSIZE; }
    int outputBlockSize() const override { return BLOCKSIZE; }
    std::size_t transformBlock(std::span<const std::uint8_t> inputBuffer, std::size_t inputOffset,
                               std::size_t inputCount, std::span<std::uint8_t> outputBuffer,
                               std::size_t outputOffset) const override;
    Bytes transformFinalBlock(std::span<const std::uint8_t> inputBuffer, std::size_t inputOffset,
                              std::size_t inputCount) const override;

private:
    static constexpr int BLOCKSIZE = 65536;
};

}  // namespace crypto
}  // namespace TorqEngine
