#include "core/localized_exception.h"

namespace TorqEngine {

std::string LocalizationKey::localized() const { return Service<ITextLookup>::get().text(key); }

void DescribeType<LocalizationKey>::describe(Type& type) {
    type.readText = [](void* value, std::string_view text) {
        static_cast<LocalizationKey*>(value)->key = text;
        return true;
    };
    type.writeText = [](const void* value) { return static_cast<const LocalizationKey*>(value)->key; };
}

}  // namespace TorqEngine
