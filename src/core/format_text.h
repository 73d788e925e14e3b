#pragma once

#include <span>
#include <string>
#include <string_view>

#include "core/value.h"

namespace TorqEngine {

// Fills "{0}", "{1:F2}" … of a pattern that arrives at run time, such as a translated text. Never throws: a placeholder
// without an argument stays as it stands.
std::string formatText(std::string_view pattern, std::span<const Value> arguments);

template <class... A>
std::string formatText(std::string_view pattern, const A&... arguments) {
    const Value values[] = {Value(arguments)..., Value()};
    return formatText(pattern, std::span(values, sizeof...(A)));
}

}  // namespace TorqEngine
