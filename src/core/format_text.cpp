/*
 * Copies a pattern piece by piece and puts the text of an argument where a numbered placeholder
 * stands.
 */
#include "core/format_text.h"

#include <charconv>

namespace TorqEngine {

std::string formatText(std::string_view pattern, std::span<const Value> arguments) {
    std::string text;
    for (std::size_t at = 0; at < pattern.size();) {
        const std::size_t open = pattern.find('{', at);
        // Without a further brace the length is huge, and substr cuts it to what is left.
        text += pattern.substr(at, open - at);
        if (open == std::string_view::npos) break;
        const std::size_t close = pattern.find('}', open);
        if (close == std::string_view::npos) {
            text += pattern.substr(open);
            break;
        }
        const std::string_view inside = pattern.substr(open + 1, close - open - 1);
        std::size_t index = arguments.size();
        const auto [after, error] = std::from_chars(inside.data(), inside.data() + inside.size(), index);
        const std::string_view rest = inside.substr(static_cast<std::size_t>(after - inside.data()));
        if (error != std::errc() || index >= arguments.size() || (!rest.empty() && rest[0] != ':')) {
            // Only the brace is copied and the search goes on right behind it, so "{a{0}" still
            // gets its argument: the result is "{a" and then the first value.
            text += '{';
            at = open + 1;
            continue;
        }
        text += rest.empty() ? arguments[index].toString() : arguments[index].toString(rest.substr(1));
        at = close + 1;
    }
    return text;
}

}  // namespace TorqEngine
