#pragma once

#include <boost/smart_ptr/intrusive_ptr.hpp>
#include <boost/smart_ptr/intrusive_ref_counter.hpp>
#include <functional>
#include <type_traits>

#include "core/object.h"

namespace engine {

using namespace TorqEngine;

// What links know of their target. Outlives it for as long as somebody holds a link.
struct Life : boost::intrusive_ref_counter<Life, boost::thread_unsafe_counter> {
    bool over = false;
};

// Whatever the scene owns: objects and their components.
class Entity : public Object {
public:
    Entity() : lifeline_(new Life) {}
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;
    ~Entity() override { lifeline_->over = true; }  // templates end without being destroyed

    bool destroyed() const { return lifeline_->over; }

private:
    template <class T>
    friend class Link;
    friend class SceneObject;
    friend class Scene;
    friend class TemplateCopy;

    boost::intrusive_ptr<Life> lifeline_;
    Entity* copy_ = nullptr;  // while a template is being copied
};

// A pointer to something that the scene owns. It keeps nothing alive: from the moment its target is destroyed it tests
// as none and throws when it is used, yet it still equals other links to the same target.
template <class T>
class Link {
public:
    using element_type = T;

    Link() = default;
    Link(std::nullptr_t) {}
    Link(T* target) : target_(target) {
        if (!target) return;
        if constexpr (std::is_base_of_v<Entity, T>)
            life_ = target->lifeline_;
        else if (auto entity = dynamic_cast<const Entity*>(target))  // T is an interface
            life_ = entity->lifeline_;
    }
    template <class U>
        requires(std::is_convertible_v<U*, T*>)
    Link(const std::shared_ptr<U>& target) : Link(static_cast<T*>(target.get())) {}
    template <class U>
        requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
    Link(const Link<U>& other) : target_(other.target_), life_(other.life_) {}

    T* get() const { return life_ && !life_->over ? target_ : nullptr; }
    T* operator->() const {
        if (T* target = get()) return target;
        throw NullReferenceError();
    }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return get() != nullptr; }

    friend bool operator==(const Link& a, const Link& b) { return a.life_ == b.life_; }
    friend bool operator==(const Link& a, std::nullptr_t) { return !a; }
    std::int32_t hash() const { return static_cast<std::int32_t>(reinterpret_cast<std::uintptr_t>(life_.get()) >> 4); }

    // The same target seen as another class or interface, or none.
    template <class U>
    Link<U> as() const {
        return Link<U>(dynamic_cast<U*>(get()));
    }

private:
    template <class U>
    friend class Link;

    T* target_ = nullptr;
    boost::intrusive_ptr<Life> life_;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Link<T>> {
    std::size_t operator()(const engine::Link<T>& link) const { return static_cast<std::size_t>(link.hash()); }
};
