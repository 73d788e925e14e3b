#include "engine/components.h"

#include <typeindex>
#include <unordered_map>

namespace engine {
namespace {

struct Registry {
    std::unordered_map<std::string, std::unique_ptr<ComponentClass>> byName;
    std::unordered_map<std::type_index, const ComponentClass*> byType;
};

Registry& registry() {
    static auto* made = new Registry;
    return *made;
}

bool holdsLinks(const Type& type, int depth = 0) {
    if (depth > 8) return false;  // records that hold themselves
    if (dynamic_cast<const LinkKind*>(type.extension)) return true;
    if (type.element && holdsLinks(type.element(), depth + 1)) return true;
    for (const auto& member : type.members)
        if (holdsLinks(member.type(), depth + 1)) return true;
    return false;
}

}  // namespace

void Components::addClass(ComponentClass made, const std::type_info& type) {
    if (registry().byType.contains(type)) return;
    for (const auto& member : made.type->members)
        if (holdsLinks(member.type())) made.links.push_back(&member);
    auto& entry = registry().byName[made.name];
    if (entry) throw ArgumentError("Two component classes are called " + made.name);
    entry = std::make_unique<ComponentClass>(std::move(made));
    registry().byType[type] = entry.get();
}

const ComponentClass* Components::find(std::string_view name) {
    const auto at = registry().byName.find(std::string(name));
    return at == registry().byName.end() ? nullptr : at->second.get();
}

const ComponentClass* Components::find(const Component& component) {
    const auto at = registry().byType.find(typeid(component));
    return at == registry().byType.end() ? nullptr : at->second;
}

}  // namespace engine
