#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"

namespace TorqEngine {

class StringExtensionMethods {
public:
    static bool isNullOrEmpty(std::string_view s) { return s.empty(); }
    static bool notNullOrEmpty(std::string_view s) { return !s.empty(); }

    // The texts in order, with the separator between each two.
    template <class List>
    static std::string join(const List& list, std::string_view separator) {
        return joinString(
            list, [](std::string_view text) { return text; }, separator);
    }
    template <class List, class ToString>
    static std::string joinString(const List& list, const ToString& toString, std::string_view separator) {
        std::string text;
        bool first = true;
        for (const auto& element : list) {
            if (!first) text += separator;
            first = false;
            text += toString(element);
        }
        return text;
    }
    // An absent element fails.
    template <class List>
    static std::string joinString(const List& list, std::string_view separator) {
        return joinString(list, textOf, separator);
    }
    static std::string joinIList(const std::vector<Value>& list, std::string_view separator) {
        return joinString(list, separator);
    }

    // An empty search stands before the first character.
    static std::string replaceFirst(std::string_view text, std::string_view search, std::string_view replace);
    // How often the search occurs, counted from the left without overlaps.
    static int containsCount(std::string_view text, std::string_view search);
    static std::string concatStringBuilder(std::string_view a, std::string_view b);

private:
    static std::string textOf(const Value& element);
};

}  // namespace TorqEngine
