#include "host/scene_extension.h"

#include <algorithm>
#include <deque>

namespace TorqStage {
namespace {

using engine::Link;
using engine::SceneObject;

// The first object that `fits`, nearest to the start first.
template <class Fits>
Link<SceneObject> searchBreadthFirst(SceneObject& start, Fits fits) {
    std::deque<SceneObject*> open{&start};
    while (!open.empty()) {
        SceneObject& next = *open.front();
        open.pop_front();
        if (const Link<SceneObject> found = fits(next)) return found;
        for (const auto& child : next.children()) open.push_back(child.get());
    }
    return {};
}

}  // namespace

void TransformHolder::pasteTo(SceneObject& object) const {
    object.setPosition(position_);
    object.setRotation(rotation_);
    object.setLocalScale(localScale_);
}

SceneObjectExtension::Objects SceneObjectExtension::getAllDescendants(const Object& object) {
    Objects all;
    for (const auto& child : object.children()) {
        all.push_back(child);
        const Objects below = getAllDescendants(*child);
        all.insert(all.end(), below.begin(), below.end());
    }
    return all;
}

SceneObjectExtension::Objects SceneObjectExtension::getChildWithTag(const Object& object, std::string_view tag) {
    Objects all = getAllDescendants(object);
    std::erase_if(all, [tag](const auto& each) { return each->tag() != tag; });
    return all;
}

void SceneObjectExtension::setLayerRecursive(Object& object, int layer) {
    object.setLayer(layer);
    for (const auto& child : object.children()) setLayerRecursive(*child, layer);
}

bool SceneObjectExtension::isDescendantOf(const Object& descendant, const Object& ancestor) {
    for (auto parent = descendant.parent(); parent; parent = parent->parent())
        if (parent.get() == &ancestor) return true;
    return false;
}

void SceneObjectExtension::copyPasteTransform(const Object& copyFrom, Object& pasteTo, bool copyLayer) {
    if (copyLayer) pasteTo.setLayer(copyFrom.layer());
    pasteTo.setParent(copyFrom.parent());
    pasteTo.setLocalPosition(copyFrom.localPosition());
    pasteTo.setLocalRotation(copyFrom.localRotation());
    pasteTo.setLocalScale(copyFrom.localScale());
}

Link<SceneObject> TransformExtension::findChildRecursive(Object& parent, std::string_view name) {
    return searchBreadthFirst(parent, [name](Object& each) { return each.find(name); });
}

Link<SceneObject> TransformExtension::findChildContainsName(Object& self, std::string_view name) {
    return searchBreadthFirst(self, [name](Object& each) {
        return each.name().find(name) == std::string::npos ? Link<Object>() : Link<Object>(&each);
    });
}

Link<SceneObject> TransformExtension::getActiveChild(const Object& self, int index) {
    for (const auto& child : self.children())
        if (child->activeSelf() && index-- == 0) return child;
    return {};
}

std::string TransformExtension::fullPath(const Object& self) {
    std::string path = self.path();
    std::replace(path.begin(), path.end(), '/', '\\');
    return path;
}

Link<SceneObject> TransformExtension::addChild(Object& self, const Link<Object>& child) {
    child->setParent(&self);
    child->setLocalPosition({});
    child->setLocalRotation({});
    return child;
}

}  // namespace TorqStage
