#include "core/enumeration.h"

#include <algorithm>

#include "core/parse.h"

namespace TorqEngine {

std::string Enumeration::nameOf(std::int64_t value) const {
    for (const Member& member : members)
        if (member.value == value) return std::string(member.name);
    return std::to_string(value);
}

std::optional<std::int64_t> Enumeration::valueOf(std::string_view name, bool ignoreCase) const {
    for (const Member& member : members)
        if (member.name == name) return member.value;
    if (ignoreCase)
        for (const Member& member : members)
            if (sameIgnoringCase(member.name, name)) return member.value;
    return {};
}

void Enumeration::sort() {
    std::stable_sort(members.begin(), members.end(), [](const Member& a, const Member& b) {
        return static_cast<std::uint64_t>(a.value) < static_cast<std::uint64_t>(b.value);
    });
}

}  // namespace TorqEngine
