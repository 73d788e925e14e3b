#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/text.h"

namespace TorqEngine {

class Value;

class StringExtensionMethods {
public:
    static bool isNullOrEmpty(std::string_view s) { return s.empty(); }
    static bool notNullOrEmpty(std::string_view s) { return !s.empty(); }

    // The texts in order, with the separator between each two.
    template <class List>
    static std::string join(const List& list, std::string_view seperator) {
        return joinString(
            list, [](std::string_view text) { return text; }, seperator);
    }
    template <class List, class ToString>
    static std::string joinString(const List& list, const ToString& toString, std::string_view seperator) {
        std::string text;
        bool first = true;
        for (const auto& element : list) {
            if (!first) text += seperator;
            first = false;
            text += toString(element);
        }
        return text;
    }
    template <class List>
    static std::string joinString(const List& list, std::string_view seperator) {
        return joinString(
            list, [](const auto& element) { return toText(element); }, seperator);
    }
    // Of any kinds together; an empty one fails.
    static std::string joinIList(const std::vector<Value>& list, std::string_view seperator);

    // An empty search stands before the first character.
    static std::string replaceFirst(std::string_view text, std::string_view search, std::string_view replace);
    // How often the search occurs, counted from the left without overlaps.
    static int containsCount(std::string_view text, std::string_view search);
    static std::string concatStringBuilder(std::string_view a, std::string_view b);
};

}  // namespace TorqEngine
