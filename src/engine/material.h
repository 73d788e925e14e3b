#pragma once

#include <map>
#include <string>
#include <string_view>

#include "core/value.h"
#include "engine/texture.h"

namespace engine {

// How something is drawn: a named bag of properties. `grey` (0 to 1), `outline`, `outlineColour`, `shadow` and
// `shadowColour` have an effect; all others are only kept.
class Material final : public Object {
public:
    explicit Material(std::string name = {}) : name_(std::move(name)) {}

    const std::string& name() const { return name_; }
    bool has(std::string_view property) const { return properties_.find(property) != properties_.end(); }
    template <class T>
    T get(std::string_view property, T fallback = {}) const {
        const auto at = properties_.find(property);
        return at == properties_.end() ? fallback : at->second.template getOr<T>(fallback);
    }
    void set(std::string_view property, Value value) {
        properties_.insert_or_assign(std::string(property), std::move(value));
    }
    Ref<Material> copy() const { return std::make_shared<Material>(*this); }

    Vector2 tiling{1, 1}, offset;  // of a texture

    static Ref<Material> parse(std::string name, std::string_view json);

private:
    std::string name_;
    std::map<std::string, Value, std::less<>> properties_;
};

}  // namespace engine
