#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/component.h"
#include "engine/transform.h"

namespace engine {

class Rect;

// A name, a place and components. Made by `Scene` only, and owned by it; everybody else holds links.
class SceneObject final : public Entity {
public:
    int id() const { return id_; }  // never used twice
    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }
    const std::string& tag() const { return tag_; }
    void setTag(std::string tag) { tag_ = std::move(tag); }
    int layer() const { return layer_; }
    void setLayer(int layer) { layer_ = layer; }

    // The own flag, and the own flag together with those of all parents.
    bool activeSelf() const { return activeSelf_; }
    bool active() const { return active_; }
    void setActive(bool active);

    Link<SceneObject> parent() const { return parent_; }
    // Without a parent it becomes a top object of the scene.
    void setParent(const Link<SceneObject>& parent, bool keepWorld = true);
    const std::vector<std::shared_ptr<SceneObject>>& children() const { return children_; }
    int childIndex() const;
    void setChildIndex(int index);

    Vector3 position() const { return world().origin; }
    void setPosition(Vector3 position);
    Quaternion rotation() const;
    void setRotation(const Quaternion& rotation);
    Vector3 angles() const { return rotation().angles(); }
    void setAngles(Vector3 degrees) { setRotation(Quaternion::fromAngles(degrees)); }
    Vector3 localPosition() const { return localPosition_; }
    void setLocalPosition(Vector3 position);
    const Quaternion& localRotation() const { return localRotation_; }
    void setLocalRotation(const Quaternion& rotation);
    Vector3 localAngles() const { return localRotation_.angles(); }
    void setLocalAngles(Vector3 degrees) { setLocalRotation(Quaternion::fromAngles(degrees)); }
    Vector3 localScale() const { return localScale_; }
    void setLocalScale(Vector3 scale);
    // From its own space to the world's; on screens the world is the window, in pixels.
    const Transform& world() const;

    // A child by its name or a path such as "panel/list", inactive ones too.
    Link<SceneObject> find(std::string_view path) const;

    template <class T>
    Link<T> add() {
        auto component = std::make_shared<T>();
        T* added = component.get();
        attach(std::move(component));
        return added;
    }
    // The first that fits: on this object, then (with `inChildren`) depth first, or upwards.
    template <class T>
    Link<T> get() const {
        for (const auto& component : components_)
            if (auto found = dynamic_cast<T*>(component.get())) return found;
        return {};
    }
    template <class T>
    Link<T> getOrAdd() {
        const Link<T> found = get<T>();
        return found ? found : add<T>();
    }
    template <class T>
    Link<T> getInParents(bool self = true) const {
        for (const SceneObject* object = self ? this : parent_; object; object = object->parent_)
            if (const Link<T> found = object->get<T>()) return found;
        return {};
    }
    template <class T>
    Link<T> getInChildren(bool inactive = false) const {
        if (!active_ && !inactive) return {};
        if (const Link<T> found = get<T>()) return found;
        for (const auto& child : children_)
            if (const Link<T> found = child->getInChildren<T>(inactive)) return found;
        return {};
    }
    template <class T>
    std::vector<Link<T>> getAll() const {
        std::vector<Link<T>> all;
        collect(all);
        return all;
    }
    template <class T>
    std::vector<Link<T>> getAllInChildren(bool inactive = false) const {
        std::vector<Link<T>> all;
        collectBelow(all, inactive);
        return all;
    }
    const std::vector<std::shared_ptr<Component>>& components() const { return components_; }
    // The rectangle of a widget; none in the scene.
    Rect* rect() const { return rect_; }

    // "screen/panel/button"
    std::string path() const;
    std::string toString() const override { return path(); }

private:
    friend class Component;
    friend class Scene;
    friend class Loop;
    friend class Rect;
    friend class Layout;
    friend class TemplateCopy;
    friend class TemplateReader;

    template <class T>
    void collect(std::vector<Link<T>>& all) const {
        for (const auto& component : components_)
            if (auto found = dynamic_cast<T*>(component.get())) all.push_back(found);
    }
    template <class T>
    void collectBelow(std::vector<Link<T>>& all, bool inactive) const {
        if (!active_ && !inactive) return;
        collect(all);
        for (const auto& child : children_) child->collectBelow(all, inactive);
    }

    void attach(std::shared_ptr<Component> component);
    void adopt(const std::shared_ptr<Component>& component);  // without calling it
    std::vector<std::shared_ptr<SceneObject>>& siblings() const;
    void moved();  // the cached world transforms of this object and all below it are old
    void updateActive(bool parentActive);
    // What becomes active or has just been made: every onCreated, then every onEnabled.
    void awaken();
    void create();
    void enable();
    void enable(Component& component);
    void disable();

    std::string name_, tag_;
    int id_ = 0;
    int layer_ = 0;
    bool activeSelf_ = true;
    bool active_ = true;
    bool awake_ = false;  // active, and everything made together with it has been created
    bool inert_ = false;  // part of a loaded template: no callbacks
    bool kept_ = false;
    mutable bool worldIsOld_ = true;
    SceneObject* parent_ = nullptr;
    Rect* rect_ = nullptr;
    std::vector<std::shared_ptr<SceneObject>> children_;
    std::vector<std::shared_ptr<Component>> components_;
    Vector3 localPosition_;
    Quaternion localRotation_;
    Vector3 localScale_{1, 1, 1};
    mutable Transform world_;
};

}  // namespace engine
