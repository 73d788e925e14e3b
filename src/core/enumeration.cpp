#include "core/enumeration.h"

namespace TorqEngine {

std::string Enumeration::nameOf(std::int64_t value) const {
    for (const Member& member : members)
        if (member.value == value) return std::string(member.name);
    return std::to_string(value);
}

std::optional<std::int64_t> Enumeration::valueOf(std::string_view name) const {
    for (const Member& member : members)
        if (member.name == name) return member.value;
    return {};
}

}  // namespace TorqEngine
