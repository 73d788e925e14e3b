#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace TorqEngine {

// The text without the white space around it.
std::string_view trimmed(std::string_view text);
// What a person has typed, without the blanks of any script around it.
std::string withoutBlanksAround(std::string_view text);
bool sameIgnoringCase(std::string_view a, std::string_view b);  // A to Z only

// Numbers as tables and files write them, whatever the machine's language; white space around them is allowed.
// None when the text is anything else or doesn't fit.
std::optional<std::int64_t> parseInteger(std::string_view text);
std::optional<std::int32_t> parseInt(std::string_view text);
std::optional<float> parseFloat(std::string_view text);  // commas may group the digits before the point

}  // namespace TorqEngine
