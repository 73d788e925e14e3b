#pragma once

#include <boost/json/value.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/type.h"
#include "engine/scene_object.h"

namespace engine {

// A class of components, as templates know it.
struct ComponentClass {
    std::string name;
    const Type* type = nullptr;  // the fields that templates may set
    std::shared_ptr<Component> (*make)() = nullptr;
    void* (*self)(Component*) = nullptr;     // where the fields lie
    std::vector<const Type::Member*> links;  // fields with links in them

    template <class T>
    static ComponentClass of() {
        static_assert(TorqEngine::Record<T>, "describe the fields with BOOST_DESCRIBE_CLASS, even if there are none");
        return {shortTypeName(typeid(T)), &typeOf<T>(),
                [] { return std::shared_ptr<Component>(std::make_shared<T>()); },
                [](Component* component) -> void* { return static_cast<T*>(component); }};
    }
};

// The classes that templates can name. Each library registers its own in one function that `main` calls.
class Components {
public:
    template <class... T>
    static void add() {
        (addClass(ComponentClass::of<T>(), typeid(T)), ...);
    }
    static const ComponentClass* find(std::string_view name);
    static const ComponentClass* find(const Component& component);

private:
    static void addClass(ComponentClass made, const std::type_info& type);
};

// How templates read a kind of field that plain JSON rules don't know: an asset by its path, a curve by its keys.
struct FieldKind : Type::Extension {
    explicit FieldKind(void (*read)(void* field, const boost::json::value& from)) : read(read) {}
    void (*read)(void* field, const boost::json::value& from);
};

// How templates read and copy links to objects and components.
struct LinkKind : Type::Extension {
    Entity* (*get)(const void* link);
    void (*set)(void* link, Entity* target);
    bool (*find)(void* link, SceneObject& object);  // what it wants of an object; false when that isn't there
};

}  // namespace engine

template <class T>
struct TorqEngine::DescribeType<engine::Link<T>> {
    static void describe(Type& type) {
        static const engine::LinkKind* const kind = [] {
            auto* made = new engine::LinkKind;
            made->get = [](const void* link) -> engine::Entity* {
                return dynamic_cast<engine::Entity*>(static_cast<const engine::Link<T>*>(link)->get());
            };
            made->set = [](void* link, engine::Entity* target) {
                *static_cast<engine::Link<T>*>(link) = dynamic_cast<T*>(target);
            };
            made->find = [](void* link, engine::SceneObject& object) {
                auto& found = *static_cast<engine::Link<T>*>(link);
                if constexpr (std::is_same_v<T, engine::SceneObject>)
                    found = &object;
                else
                    found = object.get<T>();
                return static_cast<bool>(found);
            };
            return made;
        }();
        type.kind = Type::Kind::Other;
        type.extension = kind;
    }
};
