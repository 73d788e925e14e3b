/*
 * Implements a value that holds a fixed set of kinds directly and everything else as a shared
 * object. Kinds that the variant doesn't know travel in a box, so naming, hashing and comparing
 * look for a box and ask it before they treat the content as what the variant says it is.
 * Formatting with a pattern tries the numeric kinds in turn and falls back on the plain text.
 */
#include "core/value.h"

#include "core/number_pattern.h"

namespace TorqEngine {

Value::Value() = default;
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;

template <class T>
void Value::set(T value) {
    // A null pointer leaves the value as the constructor made it, so that it counts as empty and
    // equals a value made from nullptr.
    if constexpr (std::same_as<T, std::shared_ptr<Object>>)
        if (!value) return;
    content_ = std::move(value);
}
// The constructor template in the header calls `set` from other source files, which can only link
// against these instances. A kind added to `Storage` needs its line here too.
template void Value::set(bool);
template void Value::set(std::int32_t);
template void Value::set(std::int64_t);
template void Value::set(float);
template void Value::set(double);
template void Value::set(std::string);
template void Value::set(BigInt);
template void Value::set(DateTime);
template void Value::set(TimeSpan);
template void Value::set(Vector2);
template void Value::set(Vector3);
template void Value::set(Colour);
template void Value::set(std::shared_ptr<Object>);

std::string Value::kind() const {
    if (const auto* object = std::get_if<std::shared_ptr<Object>>(&content_)) {
        if (auto box = dynamic_cast<const detail::BoxBase*>(object->get())) return box->kind();
        // Through a reference to a polymorphic class, typeid gives the class of the object itself
        // rather than `Object`.
        const Object& held = **object;
        return typeName(typeid(held));
    }
    return std::visit(
        [](const auto& content) -> std::string {
            using T = std::decay_t<decltype(content)>;
            if constexpr (std::same_as<T, std::monostate>) return "nothing";
            if constexpr (std::same_as<T, std::string>) return "text";
            if constexpr (std::same_as<T, BigInt>) return "BigInt";
            return typeName<T>();
        },
        content_);
}

std::string Value::toString() const {
    return std::visit(
        [](const auto& content) -> std::string {
            if constexpr (std::same_as<std::decay_t<decltype(content)>, std::monostate>)
                return {};
            else
                return toText(content);
        },
        content_);
}

std::string Value::toString(std::string_view pattern) const {
    if (const auto* number = find<std::int32_t>()) return formatNumber(BigInt(*number), pattern);
    if (const auto* number = find<std::int64_t>()) return formatNumber(BigInt(*number), pattern);
    // `Storage` has no unsigned kind, so `find` looks for this one in a box.
    if (const auto* number = find<std::size_t>()) return formatNumber(BigInt(*number), pattern);  // how many there are
    if (const auto* number = find<BigInt>()) return formatNumber(*number, pattern);
    if (const auto* number = find<float>()) return formatNumber(*number, pattern);
    if (const auto* number = find<double>()) return formatNumber(*number, pattern);
    return toString();
}

std::int32_t Value::hash() const {
    // Hashed by its text, so equal boxes share a hash as long as equal contents give equal texts.
    if (const auto* object = std::get_if<std::shared_ptr<Object>>(&content_))
        if (auto box = dynamic_cast<const detail::BoxBase*>(object->get())) return textHash(box->toString());
    return std::visit(
        [](const auto& content) -> std::int32_t {
            if constexpr (std::same_as<std::decay_t<decltype(content)>, std::monostate>)
                return 0;
            else
                return hashOf(content);
        },
        content_);
}

bool operator==(const Value& a, const Value& b) {
    const auto* object = std::get_if<std::shared_ptr<Object>>(&a.content_);
    const auto* other = std::get_if<std::shared_ptr<Object>>(&b.content_);
    // The kinds are compared first because std::get throws when `b` holds another one. An object
    // against a plain value ends here too: their indices differ, so they are unequal.
    if (!object || !other)
        return a.content_.index() == b.content_.index() &&
               std::visit(
                   [&](const auto& content) {
                       return same(content, std::get<std::decay_t<decltype(content)>>(b.content_));
                   },
                   a.content_);
    if (*object == *other) return true;
    // Two separate objects can only be equal as boxes, which compare their contents if both hold
    // the same type.
    auto box = dynamic_cast<const detail::BoxBase*>(object->get());
    return box && box->sameAs(**other);
}

void Value::throwCast(const std::string& wanted) const {
    throw TypeCastError("A value of the kind " + kind() + " was read as " + wanted);
}

}  // namespace TorqEngine
