#include "engine/scene.h"

#include <algorithm>

#include "core/main_thread.h"
#include "core/process_wide.h"
#include "engine/components.h"
#include "engine/log.h"
#include "engine/loop.h"
#include "engine/resources.h"

namespace engine {
namespace {

struct State {
    std::vector<std::shared_ptr<SceneObject>> top;
    int lastId = 0;
};
ProcessWide<State> state;

Link<SceneObject> findBelow(const std::vector<std::shared_ptr<SceneObject>>& objects, std::string_view name) {
    for (const auto& object : objects) {
        if (!object->active()) continue;
        if (object->name() == name) return object.get();
        if (const auto found = findBelow(object->children(), name)) return found;
    }
    return {};
}

}  // namespace

// Copies the tree of a template: first all objects and components with their fields, then the links among them.
class TemplateCopy {
public:
    static std::shared_ptr<SceneObject> of(SceneObject& source, SceneObject* parent) {
        const auto made = copy(source, parent);
        link(source);
        forget(source);
        return made;
    }
    static void begin(const SceneFile& scene, bool additive) {
        if (!additive) Scene::destroyAll(false);
        std::vector<std::shared_ptr<SceneObject>> made;
        for (const auto& object : scene.objects) {
            made.push_back(of(*object, nullptr));
            state->top.push_back(made.back());
        }
        for (const auto& object : made) object->create();
        for (const auto& object : made) object->enable();
    }

private:
    static std::shared_ptr<SceneObject> copy(SceneObject& source, SceneObject* parent) {
        auto made = Scene::make(source.name_);
        source.copy_ = made.get();
        made->tag_ = source.tag_;
        made->layer_ = source.layer_;
        made->activeSelf_ = source.activeSelf_;
        made->localPosition_ = source.localPosition_;
        made->localRotation_ = source.localRotation_;
        made->localScale_ = source.localScale_;
        made->parent_ = parent;
        made->active_ = made->activeSelf_ && (!parent || parent->active_);
        made->components_.reserve(source.components_.size());
        for (const auto& component : source.components_) {
            const ComponentClass& kind = *component->class_;
            auto twin = kind.make();
            twin->class_ = &kind;
            component->copy_ = twin.get();
            void* from = kind.self(component.get());
            void* to = kind.self(twin.get());
            for (const auto& field : kind.type->members) field.type().assign(field.at(to), field.at(from));
            made->adopt(twin);
        }
        made->children_.reserve(source.children_.size());
        for (const auto& child : source.children_) made->children_.push_back(copy(*child, made.get()));
        return made;
    }

    static void link(SceneObject& source) {
        for (const auto& component : source.components_) {
            const ComponentClass& kind = *component->class_;
            auto* twin = static_cast<Component*>(component->copy_);
            for (const Type::Member* field : kind.links) relink(field->type(), field->at(kind.self(twin)));
        }
        for (const auto& child : source.children_) link(*child);
    }

    static void relink(const Type& type, void* value) {
        if (auto kind = dynamic_cast<const LinkKind*>(type.extension)) {
            const Entity* target = kind->get(value);
            if (target && target->copy_) kind->set(value, target->copy_);
        } else if (type.each) {
            type.each(value,
                      [&](const void*, const void* element) { relink(type.element(), const_cast<void*>(element)); });
        } else {
            for (const auto& member : type.members) relink(member.type(), member.at(value));
        }
    }

    static void forget(SceneObject& source) {
        source.copy_ = nullptr;
        for (const auto& component : source.components_) component->copy_ = nullptr;
        for (const auto& child : source.children_) forget(*child);
    }
};

std::shared_ptr<SceneObject> Scene::make(std::string name) {
    assertMainThread();
    auto object = std::make_shared<SceneObject>();
    object->id_ = ++state->lastId;
    object->name_ = std::move(name);
    return object;
}

Link<SceneObject> Scene::create(std::string name, const Link<SceneObject>& parent) {
    const auto object = make(std::move(name));
    object->parent_ = parent.get();
    object->active_ = !parent || parent->active_;
    object->awake_ = !parent || parent->awake_;
    object->siblings().push_back(object);
    return object.get();
}

Link<SceneObject> Scene::instantiate(const Link<SceneObject>& source, const Link<SceneObject>& parent, bool keepWorld) {
    return place(*source, parent, keepWorld, [](SceneObject&) {});
}

Link<SceneObject> Scene::place(SceneObject& source, const Link<SceneObject>& parent, bool keepWorld,
                               const std::function<void(SceneObject&)>& look) {
    if (!source.inert_) throw ArgumentError("Only objects of loaded templates can be copied, not " + source.path());
    const auto object = TemplateCopy::of(source, parent.get());
    object->siblings().push_back(object);
    if (keepWorld && parent) object->setPosition(source.localPosition());
    look(*object);
    object->awaken();
    return object.get();
}

Component* Scene::instantiateComponent(Component* source, const Link<SceneObject>& parent, bool keepWorld) {
    if (!source) throw NullReferenceError();
    const auto& siblings = source->object_->components_;
    const auto index =
        std::find_if(siblings.begin(), siblings.end(), [&](const auto& each) { return each.get() == source; }) -
        siblings.begin();
    Component* twin = nullptr;
    place(*source->object_, parent, keepWorld,
          [&](SceneObject& copy) { twin = copy.components_[static_cast<std::size_t>(index)].get(); });
    return twin;
}

void Scene::destroy(const Link<SceneObject>& link) {
    assertMainThread();
    if (!link) return;
    SceneObject& object = *link;
    const auto self = std::static_pointer_cast<SceneObject>(object.shared_from_this());
    std::erase(object.siblings(), self);
    const auto end = [](const auto& each, SceneObject& ended) -> void {
        ended.lifeline_->over = true;
        for (const auto& component : ended.components_) component->lifeline_->over = true;
        for (const auto& child : ended.children_) each(each, *child);
    };
    end(end, object);
    if (object.inert_) return;
    Loop::gone(self);
    object.updateActive(false);
    object.disable();
}

void Scene::destroyComponent(Component* component) {
    if (!component || component->destroyed()) return;
    SceneObject& object = *component->object_;
    const auto self = std::static_pointer_cast<Component>(component->shared_from_this());
    component->lifeline_->over = true;
    std::erase(object.components_, self);
    if (object.rect_ == component->asRect()) object.rect_ = nullptr;
    Loop::gone(self);
    Routines::stop(*component);
    if (std::exchange(component->running_, false)) guarded(component, [&] { component->onDisabled(); });
}

void Scene::keep(const Link<SceneObject>& object) {
    if (object->parent_) object->setParent({});
    object->kept_ = true;
}

Link<SceneObject> Scene::find(std::string_view name) { return findBelow(state->top, name); }
const std::vector<std::shared_ptr<SceneObject>>& Scene::top() { return state->top; }

void Scene::destroyAll(bool keptToo) {
    for (const auto& object : std::vector(state->top))
        if (keptToo || !object->kept_) destroy(object.get());
}

Ref<Operation> Scene::load(std::string_view name, bool additive) {
    return begin(
        [name = std::string(name)] {
            const auto scene = Resources::load<SceneFile>("scenes/" + name);
            return scene ? scene : throw ArgumentError("There is no scene " + name);
        },
        additive);
}

Ref<Operation> Scene::load(const Ref<SceneFile>& scene, bool additive) {
    return begin([scene] { return scene; }, additive);
}

Ref<Operation> Scene::begin(std::function<Ref<SceneFile>()> file, bool additive) {
    auto operation = std::make_shared<Operation>();
    operation->arrive([operation = operation.get(), file = std::move(file), additive] {
        TemplateCopy::begin(*file(), additive);
        operation->finish();
    });
    return operation;
}

}  // namespace engine
