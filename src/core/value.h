#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "core/compare.h"
#include "core/date_time.h"
#include "core/object.h"
#include "core/vectors.h"

namespace TorqEngine {

namespace detail {

template <class T>
struct IsObjectPointer : std::false_type {};
template <class T>
struct IsObjectPointer<std::shared_ptr<T>> : std::is_base_of<Object, std::remove_const_t<T>> {};
template <class T>
struct IsObjectPointer<Ref<T>> : std::is_base_of<Object, std::remove_const_t<T>> {};

// How a value keeps a kind that it doesn't know by itself: callbacks, enumerations, links, small records.
struct BoxBase : Object {
    virtual bool sameAs(const Object& other) const = 0;
    virtual std::string kind() const = 0;
};
template <class T>
struct Box final : BoxBase {
    explicit Box(T held) : value(std::move(held)) {}
    bool sameAs(const Object& other) const override {
        auto box = dynamic_cast<const Box*>(&other);
        return box && equals(value, box->value);
    }
    std::string kind() const override { return typeName<T>(); }
    std::string toString() const override { return toText(value); }
    T value;
};

}  // namespace detail

// A value of any kind, as the properties of a screen hold them. Reads are strict: a value is only ever read as the
// kind that was written. Two values are equal when kind and content are; shared objects are compared by identity.
class Value {
    using Storage = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string, BigInt,
                                 DateTime, TimeSpan, Vector2, Vector3, Colour, std::shared_ptr<Object>>;
    template <class T>
    static constexpr bool plain = boost::mp11::mp_contains<Storage, T>::value;
    template <class T>
    static constexpr bool text = std::is_convertible_v<const T&, std::string_view>;

public:
    Value();
    Value(std::nullptr_t) : Value() {}
    template <class T>
        requires(!std::same_as<std::remove_cvref_t<T>, Value>)
    Value(T&& value) : Value() {
        using Kind = std::remove_cvref_t<T>;
        if constexpr (plain<Kind>)
            set(Kind(std::forward<T>(value)));
        else if constexpr (text<Kind>)
            set(std::string(std::string_view(value)));
        else if constexpr (detail::IsObjectPointer<Kind>::value)
            set(std::static_pointer_cast<Object>(
                std::const_pointer_cast<std::remove_const_t<typename Kind::element_type>>(value)));
        else
            set(std::static_pointer_cast<Object>(
                std::make_shared<detail::Box<std::decay_t<T>>>(std::forward<T>(value))));
    }
    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;
    ~Value();

    bool empty() const { return content_.index() == 0; }
    // The kind's name for error texts.
    std::string kind() const;

    // The content as a T, or none when it is of another kind. Not for shared objects, see `get`.
    template <class T>
    const T* find() const {
        if constexpr (plain<T>) {
            return std::get_if<T>(&content_);
        } else {
            const auto* object = std::get_if<std::shared_ptr<Object>>(&content_);
            const auto* box = object ? dynamic_cast<const detail::Box<T>*>(object->get()) : nullptr;
            return box ? &box->value : nullptr;
        }
    }
    template <class T>
    bool is() const {
        if constexpr (detail::IsObjectPointer<T>::value) {
            const auto* object = std::get_if<std::shared_ptr<Object>>(&content_);
            return object && std::dynamic_pointer_cast<typename T::element_type>(*object) != nullptr;
        } else {
            return find<T>() != nullptr;
        }
    }
    // Throws a `TypeCastError` for another kind. An empty value reads as an empty pointer.
    template <class T>
    T get() const {
        if constexpr (detail::IsObjectPointer<T>::value) {
            if (empty()) return {};
            if (const auto* object = std::get_if<std::shared_ptr<Object>>(&content_))
                if (auto target = std::dynamic_pointer_cast<typename T::element_type>(*object)) return target;
        } else if (const T* content = find<T>()) {
            return *content;
        }
        throwCast(typeName<T>());
    }
    template <class T>
    T getOr(T fallback) const {
        return is<T>() ? get<T>() : fallback;
    }

    std::string toString() const;
    // The text form with a pattern for numbers: "F2", "N0", "D3", "0.#", "#,##0", "0%".
    std::string toString(std::string_view pattern) const;
    std::int32_t hash() const;
    friend bool operator==(const Value& a, const Value& b);

private:
    // For each kind of `Storage`. They and the special members stand in the source file: what a variant of this many
    // kinds is made of takes long to compile.
    template <class T>
    void set(T value);
    [[noreturn]] void throwCast(const std::string& wanted) const;

    Storage content_;
};

}  // namespace TorqEngine
