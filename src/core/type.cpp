/*
 * Gives run-time type descriptions their colour text hooks, member lookup by name, and integer
 * access for values of differing sizes.
 */
#include "core/type.h"

#include <cstring>

#include "core/parse.h"

namespace TorqEngine {

void DescribeType<Colour>::describe(Type& type) {
    type.readText = [](void* value, std::string_view text) {
        const auto colour = Colour::parse(text);
        // Text that does not parse leaves the old colour in place.
        if (colour) *static_cast<Colour*>(value) = *colour;
        return colour.has_value();
    };
    type.writeText = [](const void* value) { return static_cast<const Colour*>(value)->toString(); };
}

const Type::Member* Type::member(std::string_view name, bool ignoreCase) const {
    for (const Member& member : members)
        if (member.name == name) return &member;
    // Runs only after all exact comparisons failed, so an exact name beats an earlier one
    // differing in case.
    if (ignoreCase)
        for (const Member& member : members)
            if (sameIgnoringCase(member.name, name)) return &member;
    return nullptr;
}

std::int64_t Type::integer(const void* value) const {
    std::uint64_t bits = 0;
    std::memcpy(&bits, value, size);  // little-endian, as every machine that this runs on
    if (isSigned && size < 8) {
        // Moves the sign bit to the top and back: the signed byte 0xFF becomes -1, not 255.
        const int unused = static_cast<int>(64 - 8 * size);
        return static_cast<std::int64_t>(bits << unused) >> unused;
    }
    return static_cast<std::int64_t>(bits);
}

bool Type::setInteger(void* value, std::int64_t number) const {
    std::int64_t stored = 0;
    std::memcpy(&stored, &number, size);
    // Reading back reveals lost bits: 300 in one byte returns as 44, so value stays untouched.
    if (integer(&stored) != number) return false;
    std::memcpy(value, &number, size);
    return true;
}

}  // namespace TorqEngine
