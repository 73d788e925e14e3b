#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/operation.h"
#include "engine/scene_object.h"

namespace engine {

class SceneFile;

// The tree of everything that is there. It owns all objects and components.
class Scene {
public:
    static Link<SceneObject> create(std::string name, const Link<SceneObject>& parent = {});

    // Copies an object of a loaded template, or the object of one of its components, with everything below it, and
    // returns the copy's counterpart of the source.
    static Link<SceneObject> instantiate(const Link<SceneObject>& source, const Link<SceneObject>& parent = {},
                                         bool keepWorld = false);
    template <class T>
    static Link<T> instantiate(const Link<T>& source, const Link<SceneObject>& parent = {}, bool keepWorld = false) {
        return Link<T>(dynamic_cast<T*>(instantiateComponent(componentOf(source.get()), parent, keepWorld)));
    }

    // An object with everything below it, or one component. Takes effect at once; harmless on none.
    static void destroy(const Link<SceneObject>& object);
    template <class T>
    static void destroy(const Link<T>& component) {
        if (component) destroyComponent(componentOf(component.get()));
    }

    // It and all below it survive the loading of other scenes.
    static void keep(const Link<SceneObject>& object);
    // The first active one of that name, depth first.
    static Link<SceneObject> find(std::string_view name);
    static const std::vector<std::shared_ptr<SceneObject>>& top();

    // Loads `content/scenes/<name>.json`. Unless `additive`, everything that is not kept is destroyed first. Done when
    // every `onCreated` in it has run.
    static Ref<Operation> load(std::string_view name, bool additive);
    static Ref<Operation> load(const Ref<SceneFile>& scene, bool additive);  // that a bundle has brought

private:
    friend class SceneObject;
    friend class TemplateCopy;
    friend class TemplateReader;
    friend class Engine;
    friend class Loop;

    template <class T>
    static Component* componentOf(T* target) {
        if constexpr (std::is_base_of_v<Component, T>)
            return target;
        else
            return dynamic_cast<Component*>(target);
    }
    // Copies a template; `look` sees the copy before anything in it has been called.
    static Link<SceneObject> place(SceneObject& source, const Link<SceneObject>& parent, bool keepWorld,
                                   const std::function<void(SceneObject&)>& look);
    static Component* instantiateComponent(Component* source, const Link<SceneObject>& parent, bool keepWorld);
    static void destroyComponent(Component* component);
    static void destroyAll(bool keptToo);
    static Ref<Operation> begin(std::function<Ref<SceneFile>()> file, bool additive);
    static std::shared_ptr<SceneObject> make(std::string name);
};

}  // namespace engine
