#include "engine/material.h"

#include <boost/json/object.hpp>

#include "core/json.h"

namespace engine {

Ref<Material> Material::parse(std::string name, std::string_view json) {
    auto material = std::make_shared<Material>(std::move(name));
    const auto file = parseJson(json);
    for (const auto& [key, value] : file.as_object()) {
        if (value.is_number())
            material->set(key, value.to_number<float>());
        else if (value.is_bool())
            material->set(key, value.get_bool() ? 1.0f : 0.0f);
        else if (const auto colour = Colour::parse(std::string_view(value.as_string())))
            material->set(key, *colour);
        else
            throw FormatError(std::string(key) + " is neither a number nor a colour");
    }
    return material;
}

}  // namespace engine
