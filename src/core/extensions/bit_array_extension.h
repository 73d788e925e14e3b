#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace TorqEngine {

// Bits and bytes of whole numbers. Bit 0 comes first, and so does the lowest byte.
class BitArrayExtension {
public:
    static std::int32_t getInt(const std::vector<bool>& bitArray);   // 32 bits at most
    static std::int64_t getLong(const std::vector<bool>& bitArray);  // 64 bits at most
    static void toBytes(std::int32_t intValue, std::span<std::uint8_t> bytes, std::size_t offset);
};

}  // namespace TorqEngine
