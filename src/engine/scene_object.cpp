/*
 * Keeps the tree of objects consistent: which are active, where they stand in the world, and when
 * their components are called. A change of the own flag or of the parent first settles the flags
 * of the whole subtree through updateActive, then calls components through awaken or disable.
 * awaken walks the subtree twice, once for onCreated and once for onEnabled. World transforms are
 * cached: moved marks them old, and world works them out when next asked.
 */
#include "engine/scene_object.h"

#include <algorithm>

#include "core/main_thread.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/rect.h"
#include "engine/scene.h"

namespace engine {
namespace {

// Visits each element for as long as the object is active, or inactive. Callbacks may add and remove some meanwhile:
// none is passed over, and one that comes twice takes no notice.
template <class T, class Visit>
void visitWhile(const bool& active, bool wanted, const std::vector<std::shared_ptr<T>>& list, Visit visit) {
    for (std::size_t i = 0; active == wanted && i < list.size();) {
        // The copied pointer keeps the element alive if its callback removes it. The index moves
        // on only while the slot still holds it: when B leaves A, B, C, then C slides into slot 1
        // and comes next.
        const auto each = list[i];
        visit(*each);
        if (i < list.size() && list[i] == each) ++i;
    }
}

}  // namespace

void SceneObject::setActive(bool active) {
    assertMainThread();
    if (activeSelf_ == active) return;
    activeSelf_ = active;
    const bool was = active_;
    updateActive(!parent_ || parent_->active_);
    if (active_ == was || inert_) return;
    active_ ? awaken() : disable();
}

// Sets flags and calls nothing, so that later callbacks find the whole subtree settled. It may
// stop where nothing changes, since children depend on nothing higher up.
void SceneObject::updateActive(bool parentActive) {
    const bool active = activeSelf_ && parentActive && !destroyed();
    if (active == active_) return;
    active_ = active;
    for (const auto& child : children_) child->updateActive(active);
}

void SceneObject::awaken() {
    if (inert_) return;
    create();
    enable();
}

void SceneObject::create() {
    visitWhile(active_, true, components_, [](Component& component) {
        // created_ is set before the call, so an onCreated that switches the object off and on
        // again is not called twice.
        if (!std::exchange(component.created_, true)) guarded(&component, [&] { component.onCreated(); });
    });
    visitWhile(active_, true, children_, [](SceneObject& child) { child.create(); });
}

void SceneObject::enable() {
    // An onCreated may have switched the object off. This is set before the visit, so that attach
    // enables at once what an onEnabled adds.
    awake_ = active_;
    visitWhile(active_, true, components_, [this](Component& component) { enable(component); });
    visitWhile(active_, true, children_, [](SceneObject& child) { child.enable(); });
}

void SceneObject::enable(Component& component) {
    if (!component.created_ || !component.enabled_ || component.running_) return;
    component.running_ = true;
    guarded(&component, [&] { component.onEnabled(); });
    Loop::enabled(component);
}

void SceneObject::disable() {
    awake_ = false;
    visitWhile(active_, false, components_, [](Component& component) {
        if (std::exchange(component.hasRoutines_, false)) Routines::stop(component);
        if (std::exchange(component.running_, false)) guarded(&component, [&] { component.onDisabled(); });
    });
    visitWhile(active_, false, children_, [](SceneObject& child) { child.disable(); });
}

void SceneObject::attach(std::shared_ptr<Component> component) {
    if (destroyed()) throw InvalidOperationError("The object has been destroyed");
    adopt(component);
    if (!active_ || inert_) return;
    component->created_ = true;
    guarded(component.get(), [&] { component->onCreated(); });
    if (awake_) enable(*component);  // else it follows with everything else that is being made
}

void SceneObject::adopt(const std::shared_ptr<Component>& component) {
    component->object_ = this;
    if (Rect* rect = component->asRect()) rect_ = rect;
    components_.push_back(component);
    if (!inert_) Loop::born(*component);
}

std::vector<std::shared_ptr<SceneObject>>& SceneObject::siblings() const {
    return parent_ ? parent_->children_ : const_cast<std::vector<std::shared_ptr<SceneObject>>&>(Scene::top());
}

void SceneObject::setParent(const Link<SceneObject>& parent, bool keepWorld) {
    SceneObject* target = parent.get();
    if (target == parent_ || destroyed()) return;
    for (const SceneObject* above = target; above; above = above->parent_)
        if (above == this) throw ArgumentError("An object cannot become a part of itself");
    // Read while the old parent still counts, as all three are worked out through it.
    const Vector3 worldPosition = position();
    const Quaternion worldRotation = rotation();
    const Transform worldBefore = world();
    // Keeps the object alive between the two lists. siblings() goes by parent_, so it must be
    // called once before the change and once after.
    const auto self = std::static_pointer_cast<SceneObject>(shared_from_this());
    std::erase(siblings(), self);
    parent_ = target;
    siblings().push_back(self);
    if (keepWorld) {
        if (parent_) {
            // The lengths of the axes as seen from the new parent are the new scale: world scale 1
            // under a parent of scale 2 gives 0.5.
            const Transform inside = parent_->world().inverse() * worldBefore;
            localScale_ = {inside.x.length(), inside.y.length(), inside.z.length()};
        } else {
            localScale_ = {worldBefore.x.length(), worldBefore.y.length(), worldBefore.z.length()};
        }
        moved();
        setRotation(worldRotation);
        setPosition(worldPosition);
    }
    moved();
    const bool was = active_;
    updateActive(!parent_ || parent_->active_);
    // A copy, since callbacks may add or remove components. The flags are already the new ones.
    for (const auto& component : std::vector(components_))
        if (component->created_ && !component->destroyed())
            guarded(component.get(), [&] { component->onParentChanged(); });
    if (active_ != was && !inert_) active_ ? awaken() : disable();
}

int SceneObject::childIndex() const {
    const auto& all = siblings();
    const auto at = std::find_if(all.begin(), all.end(), [&](const auto& each) { return each.get() == this; });
    return static_cast<int>(at - all.begin());
}

void SceneObject::setChildIndex(int index) {
    auto& all = siblings();
    const auto at = all.begin() + childIndex();
    // A place out of range becomes the nearest end. In A B C D, A moved to 2 gives B C A D, and D
    // moved to 1 gives A D B C.
    const auto to = all.begin() + std::clamp(index, 0, static_cast<int>(all.size()) - 1);
    if (at < to)
        std::rotate(at, at + 1, to + 1);
    else
        std::rotate(to, at, at + 1);
    moved();  // the place among its siblings counts for lists and for drawing
}

void SceneObject::setPosition(Vector3 position) {
    // With an unturned parent at x = 10 and scale 2, world x = 14 becomes local x = 2.
    setLocalPosition(parent_ ? parent_->world().inverse() * position : position);
}

Quaternion SceneObject::rotation() const { return parent_ ? parent_->rotation() * localRotation_ : localRotation_; }

void SceneObject::setRotation(const Quaternion& rotation) {
    setLocalRotation(parent_ ? parent_->rotation().inverse() * rotation : rotation);
}

void SceneObject::setLocalPosition(Vector3 position) {
    localPosition_ = position;
    if (rect_) rect_->followPlace();
    moved();
}

void SceneObject::setLocalRotation(const Quaternion& rotation) {
    localRotation_ = rotation;
    moved();
}

void SceneObject::setLocalScale(Vector3 scale) {
    localScale_ = scale;
    moved();
}

// The walk may stop at an old cache because world() refreshes the parents before the object
// itself, so nothing fresh lies below.
void SceneObject::moved() {
    if (worldIsOld_) return;  // and so is everything below
    worldIsOld_ = true;
    for (const auto& child : children_) child->moved();
}

const Transform& SceneObject::world() const {
    if (worldIsOld_) {
        const Transform local = Transform::of(localPosition_, localRotation_, localScale_);
        world_ = parent_ ? parent_->world() * local : local;
        worldIsOld_ = false;
    }
    return world_;
}

Link<SceneObject> SceneObject::find(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : children_) {
        // Names need not be unique: if the rest of the path is not found below this child, the
        // next of that name is tried.
        if (child->name_ != first) continue;
        if (slash == std::string_view::npos) return child.get();
        if (const Link<SceneObject> found = child->find(path.substr(slash + 1))) return found;
    }
    return {};
}

std::string SceneObject::path() const { return parent_ ? parent_->path() + "/" + name_ : name_; }

}  // namespace engine
