/*
 * Translates bytes to Base64 text and back; both directions rest on one digit string, from which
 * the table for decoding is computed at compile time.
 */
#include "core/base64.h"

#include <array>
#include <cstdint>

#include "core/errors.h"

namespace TorqEngine {
namespace {

constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

// Indexed by the character as unsigned, since a plain char may be negative; -1 marks whatever is
// no digit.
constexpr auto values = [] {
    std::array<std::int8_t, 256> table{};
    table.fill(-1);
    for (std::size_t i = 0; i < digits.size(); ++i)
        table[static_cast<unsigned char>(digits[i])] = static_cast<std::int8_t>(i);
    return table;
}();

}  // namespace

std::string toBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::size_t count = std::min<std::size_t>(bytes.size() - i, 3);
        std::uint32_t bits = 0;
        for (std::size_t j = 0; j < 3; ++j)
            bits = bits << 8 | (j < count ? static_cast<unsigned char>(bytes[i + j]) : 0);
        // A group of n bytes gives n + 1 digits: the single byte 77 becomes the values 19 and 16,
        // then two fillers, "TQ==".
        for (std::size_t j = 0; j < 4; ++j) text += j <= count ? digits[bits >> (18 - 6 * j) & 63] : '=';
    }
    return text;
}

std::string fromBase64(std::string_view text) {
    const auto fail = [] { throw FormatError("The text is no Base64"); };
    if (text.size() % 4 != 0) fail();
    // Only the last two places may hold "="; one further forward stays in the text and fails at
    // the lookup.
    const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    text.remove_suffix(padding);
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3 + 2);
    std::uint32_t bits = 0;
    int held = 0;  // bits that wait for a whole byte
    for (const char c : text) {
        const int value = values[static_cast<unsigned char>(c)];
        if (value < 0) fail();
        // Old bits run out at the top harmlessly, because fewer than 8 are still waiting.
        bits = bits << 6 | static_cast<std::uint32_t>(value);
        held += 6;
        if (held < 8) continue;
        held -= 8;
        bytes += static_cast<char>(bits >> held);
    }
    return bytes;
}

}  // namespace TorqEngine
