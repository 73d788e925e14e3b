#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/bundle.h"
#include "engine/components.h"
#include "engine/scene_object.h"

namespace engine {

// The assets that the game ships, by their path without folder and ending: "LocalUI/UIRoot". What has been loaded is
// kept until `unloadUnused`.
class Resources {
public:
    // None for a missing asset and for one of another kind.
    template <class T>
    static Ref<T> load(std::string_view path) {
        return as<T>(loadAny(path, typeid(T)));
    }
    template <class T>
    static Ref<Load<T>> loadAsync(std::string_view path) {
        auto load = std::make_shared<Load<T>>();
        Arrivals::add([load, path = std::string(path)] { load->finishWith(Resources::load<T>(path)); });
        return load;
    }
    // Drops what nobody else holds.
    static void unloadUnused();
    // The whole names of everything there is, for checks.
    static std::vector<std::string> names();
    static Ref<Object> whole(std::string_view name);  // by its whole name

private:
    friend class Engine;
    static Ref<Object> loadAny(std::string_view path, std::type_index type);
    static void open(const std::string& file);
};

// A text as it was written.
class TextAsset final : public Object {
public:
    explicit TextAsset(std::string text) : text(std::move(text)) {}
    std::string text;
};

// Kept by name, nothing more: pictures are drawn without shaders.
class Shader final : public Object {
public:
    explicit Shader(std::string name) : name(std::move(name)) {}
    std::string name;
};

// The objects of a scene, as templates.
class SceneFile final : public Object {
public:
    std::vector<std::shared_ptr<SceneObject>> objects;
};

}  // namespace engine

// A field that holds an asset names it by its path, a sprite by "atlas/name".
template <class T>
    requires(std::is_base_of_v<TorqEngine::Object, T> && !TorqEngine::Record<T>)
struct TorqEngine::DescribeType<TorqEngine::Ref<T>> {
    static void describe(Type& type) {
        static const auto* const kind = new engine::FieldKind([](void* field, const boost::json::value& from) {
            const std::string path(std::string_view(from.as_string()));
            auto& asset = *static_cast<Ref<T>*>(field);
            if constexpr (requires { T::named(path); })
                asset = path.empty() ? Ref<T>() : T::named(path);
            else
                asset = engine::Resources::load<T>(path);
            if (!asset && !path.empty()) throw ArgumentError("there is no asset \"" + path + "\"");
        });
        type.extension = kind;
    }
};
