#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/enumeration.h"
#include "core/random.h"

namespace TorqEngine {

// Members of enumerations by their names, as tables and saves write them.
class EnumExtension {
public:
    // Throws for anything but a member's name or a decimal number.
    template <DescribedEnum E>
    static E parseAsEnum(std::string_view str, bool ignoreCase = false) {
        return static_cast<E>(parse(enumerationOf<E>(), str, ignoreCase));
    }
    // Tells whether it is a member's name; the value is 0 when it is not.
    template <DescribedEnum E>
    static bool tryParse(std::string_view value, E& parsedValue, bool ignoreCase = false) {
        const auto member = find(enumerationOf<E>(), value, ignoreCase);
        parsedValue = static_cast<E>(member.value_or(0));
        return member.has_value();
    }
    template <DescribedEnum E>
    static std::vector<E> getValuesAs() {
        std::vector<E> values;
        for (const auto& member : enumerationOf<E>().members) values.push_back(static_cast<E>(member.value));
        return values;
    }
    template <DescribedEnum E>
    static std::vector<E> getShuffledValuesAs() {
        std::vector<E> values = getValuesAs<E>();
        Random("EnumExtension").shuffle(values);
        return values;
    }

private:
    static std::int64_t parse(const Enumeration& enumeration, std::string_view text, bool ignoreCase);
    static std::optional<std::int64_t> find(const Enumeration& enumeration, std::string_view name, bool ignoreCase);
};

}  // namespace TorqEngine
