#include "core/extensions/enum_extension.h"

#include "core/errors.h"
#include "core/parse.h"

namespace TorqEngine {

std::optional<std::int64_t> EnumExtension::find(const Enumeration& enumeration, std::string_view name,
                                                bool ignoreCase) {
    return enumeration.valueOf(trimmed(name), ignoreCase);
}

std::int64_t EnumExtension::parse(const Enumeration& enumeration, std::string_view text, bool ignoreCase) {
    if (const auto member = find(enumeration, text, ignoreCase)) return *member;
    if (const auto number = parseInteger(text)) return *number;
    throw ArgumentError("Requested value '" + std::string(text) + "' was not found.");
}

}  // namespace TorqEngine
