#pragma once

#include <memory>
#include <string>
#include <type_traits>
#include <utility>

#include "core/errors.h"

namespace TorqEngine {

// Anything that others can hold, listen to or keep in a `Value`. Always made with `make<T>(…)` or `std::make_shared`.
class Object : public std::enable_shared_from_this<Object> {
public:
    virtual ~Object() = default;
    // What logs and texts show of it; the type's name unless a class knows better.
    virtual std::string toString() const;
};

// A shared pointer that throws a `NullReferenceError` instead of crashing when it is used while empty.
template <class T>
class Ref : public std::shared_ptr<T> {
public:
    using Base = std::shared_ptr<T>;
    using Base::Base;
    Ref() = default;
    Ref(Base pointer) : Base(std::move(pointer)) {}

    T& operator*() const { return *operator->(); }
    T* operator->() const {
        if (T* target = this->get()) return target;
        throw NullReferenceError();
    }
};

// Makes an object and then calls its `init()`, if it has one: the place for what a constructor cannot do, such as
// calling its own virtual functions or handing itself out.
template <class T, class... Args>
Ref<T> make(Args&&... args) {
    auto object = std::make_shared<T>(std::forward<Args>(args)...);
    if constexpr (requires { object->init(); }) object->init();
    return object;
}

// The shared pointer to an object that only knows itself as `this`.
template <class T>
Ref<T> refTo(T* object) {
    if (!object) return {};
    return std::static_pointer_cast<T>(
        std::const_pointer_cast<std::conditional_t<std::is_const_v<T>, const Object, Object>>(
            object->shared_from_this()));
}

// The target as a T, or none when it is something else.
template <class T, class U>
Ref<T> as(const std::shared_ptr<U>& object) {
    return std::dynamic_pointer_cast<T>(object);
}

}  // namespace TorqEngine

template <class T>
struct std::hash<TorqEngine::Ref<T>> : std::hash<std::shared_ptr<T>> {};
