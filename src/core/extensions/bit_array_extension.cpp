#include "core/extensions/bit_array_extension.h"

#include <cstring>

#include "core/errors.h"

namespace TorqEngine {
namespace {

std::uint64_t numberOf(const std::vector<bool>& bits) {
    std::uint64_t number = 0;
    for (std::size_t i = 0; i < bits.size(); ++i) number |= std::uint64_t{bits[i]} << i;
    return number;
}

}  // namespace

std::int32_t BitArrayExtension::getInt(const std::vector<bool>& bitArray) {
    if (bitArray.size() > 32) throw ArgumentError("Argument length shall be at most 32 bits.");
    return static_cast<std::int32_t>(numberOf(bitArray));
}

std::int64_t BitArrayExtension::getLong(const std::vector<bool>& bitArray) {
    if (bitArray.size() > 64) throw ArgumentError("Argument length shall be at most 64 bits.");
    return static_cast<std::int64_t>(numberOf(bitArray));
}

void BitArrayExtension::toBytes(std::int32_t intValue, std::span<std::uint8_t> bytes, std::size_t offset) {
    if (offset > bytes.size() || bytes.size() - offset < sizeof intValue) throw IndexError();
    std::memcpy(bytes.data() + offset, &intValue, sizeof intValue);
}

}  // namespace TorqEngine
