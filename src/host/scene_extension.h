#pragma once

#include "engine/scene.h"

namespace TorqStage {

using namespace TorqEngine;

// Where an object stood, to put another one there.
class TransformHolder {
public:
    explicit TransformHolder(const engine::SceneObject& object)
        : position_(object.position()), rotation_(object.rotation()), localScale_(object.localScale()) {}
    void pasteTo(engine::SceneObject& object) const;

private:
    Vector3 position_;
    Quaternion rotation_;
    Vector3 localScale_;
};

// Ways through the scene that its objects don't offer themselves.
class SceneObjectExtension {
public:
    using Object = engine::SceneObject;
    using Objects = std::vector<engine::Link<Object>>;

    static Objects getAllDescendants(const Object& object);  // depth first
    static Objects getChildWithTag(const Object& object, std::string_view tag);
    static void setLayerRecursive(Object& object, int layer);
    static bool isDescendantOf(const Object& descendant, const Object& ancestor);
    // Puts an object into another one's place, below the same parent.
    static void copyPasteTransform(const Object& copyFrom, Object& pasteTo, bool copyLayer);
    // The component of an object or else of its parent, but of nobody further up.
    template <class T>
    static engine::Link<T> getComponentInSelfOrParent(const Object& object) {
        const auto own = object.get<T>();
        const auto parent = object.parent();
        return own || !parent ? own : parent->template get<T>();
    }
    // The first of a kind on each way down: nothing below one that was found.
    template <class T>
    static std::vector<engine::Link<T>> getFirstGenDescendantComponents(const Object& object) {
        std::vector<engine::Link<T>> found;
        for (const auto& child : object.children()) {
            if (const auto component = child->template get<T>()) {
                found.push_back(component);
                continue;
            }
            const auto below = getFirstGenDescendantComponents<T>(*child);
            found.insert(found.end(), below.begin(), below.end());
        }
        return found;
    }
};

class TransformExtension {
public:
    using Object = engine::SceneObject;

    // The nearest one below, by name or path.
    static engine::Link<Object> findChildRecursive(Object& parent, std::string_view name);
    // The nearest one whose name contains the text, the object itself first.
    static engine::Link<Object> findChildContainsName(Object& self, std::string_view name);
    static engine::Link<Object> getActiveChild(const Object& self, int index);  // or none
    static std::string fullPath(const Object& self);                            // "top\middle\self"
    static engine::Link<Object> addChild(Object& self, const engine::Link<Object>& child);
};

}  // namespace TorqStage
