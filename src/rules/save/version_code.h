#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace Kelmar::inline Hoardkeep {

// A version of the game: three numbers up to 255.
struct VersionCode {
    std::uint8_t a = 0, b = 0, c = 0;

    VersionCode() = default;
    // "1.2.3"; what follows the third number is passed over. Anything else is a format error.
    VersionCode(std::string_view text);

    std::string toString() const;  // "1.2.3"
    auto operator<=>(const VersionCode&) const = default;
};

}  // namespace Kelmar::inline Hoardkeep
