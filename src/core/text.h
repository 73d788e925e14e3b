#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/big_int.h"
#include "core/enumeration.h"
#include "core/errors.h"
#include "core/type_name.h"

namespace TorqEngine {

std::string numberText(double value);
std::string numberText(float value);

// The text form of anything, the same in every place that shows one: the player's texts, logs, keys. A type of ours
// joins by having `toString() const`. Absent objects give the empty text.
template <class T>
std::string toText(const T& value) {
    if constexpr (std::same_as<T, bool>)
        return value ? "True" : "False";
    else if constexpr (std::same_as<T, char>)
        return std::string(1, value);
    else if constexpr (std::integral<T>)
        return std::to_string(value);
    else if constexpr (std::floating_point<T>)
        return numberText(value);
    else if constexpr (std::is_enum_v<T>)
        return enumName(value);
    else if constexpr (std::convertible_to<const T&, std::string_view>)
        return std::string(std::string_view(value));
    else if constexpr (std::same_as<T, BigInt>)
        return value.str();
    else if constexpr (requires {
                           { value.toString() } -> std::convertible_to<std::string>;
                       })
        return value.toString();
    else if constexpr (requires {
                           *value;
                           static_cast<bool>(value);
                       })  // pointers, optionals
        return value ? toText(*value) : std::string();
    else if constexpr (std::derived_from<T, std::exception>)
        return Exception(value).trace();
    else
        return typeName<T>();
}

// The hash that saved data and every key of the game agree on: h = h × 31 + unit over the text's 16-bit units.
std::int32_t textHash(std::string_view text);
// The length of a text in 16-bit units, the measure of every rule that counts characters.
std::size_t textLength(std::string_view text);
std::u16string toUnits(std::string_view text);
std::string fromUnits(std::u16string_view units);  // unpaired surrogates become U+FFFD
// The text with everything that is not UTF-8 replaced by U+FFFD.
std::string validText(std::string_view text);

}  // namespace TorqEngine
