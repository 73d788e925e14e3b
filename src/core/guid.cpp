/*
 * Makes, prints and reads 128-bit identifiers held as two 64-bit halves, and hooks the text form
 * into the type description.
 */
#include "core/guid.h"

#include <fmt/format.h>

#include "core/random.h"

namespace TorqEngine {

Guid Guid::make() {
    static Random random("guids");
    const auto part = [] { return static_cast<std::uint64_t>(random.between(INT64_MIN, INT64_MAX)); };
    const std::uint64_t high = part(), low = part();
    // Sets the version digit to 4 and the top two bits of the low half to binary 10, which leaves
    // 122 random bits.
    return {(high & ~0xF000ull) | 0x4000, (low & ~(3ull << 62)) | 1ull << 63};  // marked as random
}

std::string Guid::toString() const {
    return fmt::format("{:08x}-{:04x}-{:04x}-{:04x}-{:012x}", high >> 32, high >> 16 & 0xFFFF, high & 0xFFFF, low >> 48,
                       low & 0xFFFF'FFFF'FFFFull);
}

std::optional<Guid> Guid::parse(std::string_view text) {
    if (text.size() == 38 &&
        ((text.front() == '{' && text.back() == '}') || (text.front() == '(' && text.back() == ')')))
        text = text.substr(1, 36);
    if (text.size() != 32 && text.size() != 36) return {};
    std::uint64_t parts[2] = {};
    int digits = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Four hyphens at fixed places leave exactly 32 digits of the 36 characters, so parts is
        // never overrun.
        if (text.size() == 36 && (i == 8 || i == 13 || i == 18 || i == 23)) {
            if (text[i] != '-') return {};
            continue;
        }
        // Setting bit 32 turns "A" to "F" into small letters; digits are tested on the unchanged
        // character.
        const char lower = static_cast<char>(text[i] | 32);
        const bool number = text[i] >= '0' && text[i] <= '9';
        if (!number && (lower < 'a' || lower > 'f')) return {};
        // Digits 0 to 15 fill the high half, 16 to 31 the low one.
        std::uint64_t& part = parts[digits++ / 16];
        part = part << 4 | static_cast<std::uint64_t>(number ? text[i] - '0' : lower - 'a' + 10);
    }
    return Guid{parts[0], parts[1]};
}

void DescribeType<Guid>::describe(Type& type) {
    type.readText = [](void* value, std::string_view text) {
        // Empty text reads as all zeros; unreadable text leaves the value as it was and reports
        // false.
        const auto read = text.empty() ? std::optional(Guid()) : Guid::parse(text);
        if (read) *static_cast<Guid*>(value) = *read;
        return read.has_value();
    };
    type.writeText = [](const void* value) { return static_cast<const Guid*>(value)->toString(); };
}

}  // namespace TorqEngine
