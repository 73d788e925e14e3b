/*
 * Builds each result in a new string, so the views passed in are only read.
 */
#include "core/extensions/string_extension_methods.h"

namespace TorqEngine {

std::string StringExtensionMethods::textOf(const Value& element) {
    return element.empty() ? throw NullReferenceError() : element.toString();
}

std::string StringExtensionMethods::replaceFirst(std::string_view text, std::string_view search,
                                                 std::string_view replace) {
    std::string replaced(text);
    // An empty search is found at 0, so "ab" with the replacement "x" becomes "xab".
    const std::size_t at = text.find(search);
    if (at != std::string_view::npos) replaced.replace(at, search.size(), replace);
    return replaced;
}

int StringExtensionMethods::containsCount(std::string_view text, std::string_view search) {
    if (search.empty()) throw ArgumentError("An empty text cannot be counted");
    int count = 0;
    // Stepping over the whole match keeps matches apart: "aaa" holds "aa" once. An empty search
    // would step by 0 and loop forever, hence the check above.
    for (std::size_t at = 0; (at = text.find(search, at)) != std::string_view::npos; at += search.size()) ++count;
    return count;
}

std::string StringExtensionMethods::concatStringBuilder(std::string_view a, std::string_view b) {
    std::string text;
    text.reserve(a.size() + b.size());
    return text.append(a).append(b);
}

}  // namespace TorqEngine
