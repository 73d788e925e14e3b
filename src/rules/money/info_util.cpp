#include "rules/money/info_util.h"

#include "core/parse.h"

namespace Kelmar::inline Hoardkeep {

InfoUtil::Command InfoUtil::parseCommand(std::string_view text) {
    Command command;
    std::string token;
    int depth = 0;
    for (const char c : text) {
        if (c == ' ') continue;
        if (c == '(' && depth == 0) {
            command.name = std::exchange(token, {});
        } else if ((c == ',' || c == ')') && depth == 1) {
            command.arguments.push_back(std::exchange(token, {}));
            if (c == ')') break;
        } else {
            token += c;
        }
        depth += c == '(' ? 1 : c == ')' ? -1 : 0;
    }
    return command;
}

BigInt InfoUtil::parseAmount(std::string_view text) {
    constexpr int mostZeros = 10'000;  // a slip of the pen must not fill the memory
    const std::size_t e = std::min(text.find_first_of("eE"), text.size());
    const std::size_t point = std::min(text.find('.'), e);
    std::string digits(text.substr(0, point));
    int exponent = 0;
    bool valid = e == text.size() || e + 1 < text.size();
    if (e + 1 < text.size()) {
        const auto written = parseInt(text.substr(e + 1));
        valid = written && std::abs(*written) <= mostZeros;
        exponent = written.value_or(0);
    }
    if (point < e) {
        digits += text.substr(point + 1, e - point - 1);
        exponent -= static_cast<int>(e - point - 1);
    }
    valid = valid && !digits.empty() && digits.find_first_not_of("0123456789") == std::string::npos;
    while (exponent < 0 && digits.ends_with('0')) digits.pop_back(), ++exponent;
    if (!valid || (exponent < 0 && !digits.empty())) throw FormatError("This is no whole amount: " + std::string(text));
    const std::size_t first = digits.find_first_not_of('0');  // zeros in front would make it octal
    if (first == std::string::npos) return 0;
    return BigInt(digits.substr(first) + std::string(static_cast<std::size_t>(exponent), '0'));
}

std::vector<std::string> InfoUtil::extractKey(std::string_view key) {
    std::vector<std::string> parts(1);
    for (const char c : key) {
        if (c == '_')
            parts.emplace_back();
        else
            parts.back() += c;
    }
    return parts;
}

}  // namespace Kelmar::inline Hoardkeep
