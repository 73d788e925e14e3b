#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/type.h"

namespace TorqEngine {

// The name of a thing that exists once, such as one egg in an inventory. All zeros means none.
struct Guid {
    std::uint64_t high = 0, low = 0;

    static Guid make();  // a new one
    // "01234567-89ab-cdef-0123-456789abcdef"
    std::string toString() const;
    // The same with or without hyphens, in braces or parentheses, in either case.
    static std::optional<Guid> parse(std::string_view text);

    explicit operator bool() const { return high || low; }
    auto operator<=>(const Guid&) const = default;
    std::int32_t hash() const { return static_cast<std::int32_t>(high ^ high >> 32 ^ low ^ low >> 32); }
};

template <>
struct DescribeType<Guid> {
    static void describe(Type& type);
};

}  // namespace TorqEngine
