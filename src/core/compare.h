#pragma once

#include <bit>
#include <boost/describe.hpp>
#include <cmath>
#include <compare>
#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>

#include "core/big_int.h"
#include "core/text.h"

namespace TorqEngine {

// How the containers and keys of the game compare, order and hash their elements: one answer for every type. A type
// of ours joins with `operator==`, `operator<=>` and `std::int32_t hash() const`.

template <class T>
concept Record = std::is_class_v<T> && boost::describe::has_describe_members<T>::value;

template <class T>
bool equals(const T& a, const T& b) {
    static_assert(std::equality_comparable<T>,
                  "records are found and compared by ==: bool operator==(const Record&) const = default;");
    return a == b;
}

// Equality for single values, where nothing changes when a NaN is replaced by a NaN.
template <class T>
bool same(const T& a, const T& b) {
    if constexpr (std::floating_point<T>)
        return a == b || (std::isnan(a) && std::isnan(b));
    else
        return equals(a, b);
}

// Negative, zero or positive. NaN comes before every number; texts are ordinal.
template <class T>
int compare(const T& a, const T& b) {
    if constexpr (std::floating_point<T>) {
        if (std::isnan(a) || std::isnan(b)) return static_cast<int>(std::isnan(b)) - static_cast<int>(std::isnan(a));
        return a < b ? -1 : b < a ? 1 : 0;
    } else if constexpr (requires {
                             { a.compareTo(b) } -> std::convertible_to<int>;
                         }) {
        return a.compareTo(b);
    } else if constexpr (requires {
                             *a;
                             static_cast<bool>(a);
                             compare(*a, *b);
                         }) {  // absent comes first
        return a && b ? compare(*a, *b)
                      : static_cast<int>(static_cast<bool>(a)) - static_cast<int>(static_cast<bool>(b));
    } else {
        return a < b ? -1 : b < a ? 1 : 0;
    }
}

// The 32-bit hash that the game's composite keys are built from. Its values are part of the rules: keep them.
template <class T>
std::int32_t hashOf(const T& value) {
    if constexpr (requires {
                      { value.hash() } -> std::convertible_to<std::int32_t>;
                  })
        return value.hash();
    else if constexpr (std::convertible_to<const T&, std::string_view>)
        return textHash(value);
    else if constexpr (std::floating_point<T>) {
        if (value == 0) return 0;
        if (std::isnan(value)) return 0x7FC00000;
        const auto bits = std::bit_cast<std::uint64_t>(static_cast<double>(value));
        return static_cast<std::int32_t>(bits ^ bits >> 32);
    } else if constexpr (std::is_enum_v<T>)
        return static_cast<std::int32_t>(value);
    else if constexpr (std::integral<T> && sizeof(T) == 8)
        return static_cast<std::int32_t>(static_cast<std::uint64_t>(value) ^ static_cast<std::uint64_t>(value) >> 32);
    else if constexpr (std::integral<T>)
        return static_cast<std::int32_t>(value);
    else if constexpr (requires { value.ticks; })
        return hashOf(value.ticks);
    else if constexpr (requires {
                           value.get();
                           *value;
                       }) {  // an object: its own hash, or its identity
        if constexpr (requires { value->hash(); })
            return value ? static_cast<std::int32_t>(value->hash()) : 0;
        else
            return hashOf(reinterpret_cast<std::uintptr_t>(value.get()));
    } else if constexpr (Record<T>) {
        std::int32_t hash = 0;
        boost::mp11::mp_for_each<
            boost::describe::describe_members<T, boost::describe::mod_any_access | boost::describe::mod_inherited>>(
            [&](auto member) { hash ^= hashOf(value.*member.pointer); });
        return hash;
    } else {
        const std::size_t wide = std::hash<T>{}(value);
        return hashOf(static_cast<std::uint64_t>(wide));
    }
}

// For hash maps: quick for texts, well spread for everything else, and never visible.
template <class T>
struct Hash {
    std::size_t operator()(const T& value) const {
        if constexpr (std::convertible_to<const T&, std::string_view>)
            return std::hash<std::string_view>{}(value);
        else
            return static_cast<std::size_t>(static_cast<std::uint32_t>(hashOf(value)) * 0x9E3779B97F4A7C15ull >> 7);
    }
};
template <class T>
struct Equal {
    bool operator()(const T& a, const T& b) const { return same(a, b); }
};

}  // namespace TorqEngine
