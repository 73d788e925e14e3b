#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "core/date_time.h"
#include "core/enumeration.h"
#include "core/object.h"
#include "core/ordered_map.h"
#include "core/vectors.h"

namespace TorqEngine {

// What is known of a C++ type at run time, made once from its Boost.Describe description. Files of every kind (saves,
// tables, templates) and log texts are read and written by walking it, so none of that needs templates of its own.
struct Type {
    enum class Kind {
        Bool,
        Integer,
        Float,
        Text,
        BigInteger,
        Date,
        Span,
        Enumeration,
        Record,    // has members
        List,      // has elements
        Map,       // has keys and elements
        Optional,  // an optional value or a shared record: has an element, or none
        Other      // known to whoever reads or writes it, by its `info`
    };
    struct Member {
        std::string_view name;  // as in the class, without a private member's trailing underscore
        const Type& (*type)();
        void* (*at)(void* record);
    };

    Kind kind = Kind::Other;
    const std::type_info* info = nullptr;
    std::size_t size = 0;
    void (*assign)(void* to, const void* from) = nullptr;  // none for what cannot be copied as a whole

    bool isSigned = false;                     // integers
    const Enumeration* enumeration = nullptr;  // enumerations
    bool savedByName = false;                  // and whether saves hold their names, not their numbers
    std::vector<Member> members;               // records, those of the bases first

    const Type& (*element)() = nullptr;
    const Type& (*key)() = nullptr;
    void (*clear)(void* container) = nullptr;
    void* (*append)(void* list) = nullptr;                  // a new element at the end
    void* (*insert)(void* map, const void* key) = nullptr;  // the element of a key, new or not
    void* (*fill)(void* optional) = nullptr;                // makes the element, replacing the old one
    // Calls `visit` with each key (none in a list) and element.
    void (*each)(const void* container, const std::function<void(const void*, const void*)>& visit) = nullptr;
    // For keys, which live for a moment only.
    void (*withNew)(const std::function<void(void*)>& use) = nullptr;

    // Kinds that files hold as one text, such as colours. An empty text is written as null.
    bool (*readText)(void* value, std::string_view text) = nullptr;
    std::string (*writeText)(const void* value) = nullptr;

    struct Extension {
        virtual ~Extension() = default;
    };
    const Extension* extension = nullptr;  // what another library knows of a kind of its own, see `DescribeType`

    std::string name() const { return typeName(*info); }
    const Member* member(std::string_view name, bool ignoreCase = false) const;

    // Whole numbers, enumerations and flags by their value, whatever their size.
    std::int64_t integer(const void* value) const;
    bool setInteger(void* value, std::int64_t number) const;  // false when it does not fit
};

template <class T>
const Type& typeOf();

// Specialise to add what a library knows of a type to its description.
template <class T>
struct DescribeType {
    static void describe(Type&) {}
};

// Write `constexpr bool savedByName(MyEnum) { return true; }` beside an enumeration whose names, not numbers, are
// saved.
constexpr bool savedByName(...) { return false; }

template <>
struct DescribeType<Colour> {
    static void describe(Type& type);
};

namespace detail {

template <class T>
void describeMembers(Type& type) {
    using namespace boost::describe;
    using Members = describe_members<T, mod_any_access | mod_inherited>;
    boost::mp11::mp_for_each<Members>([&](auto member) {
        using Pointer = std::remove_cvref_t<decltype(member.pointer)>;
        using Field = std::remove_cvref_t<decltype(std::declval<T&>().*std::declval<Pointer>())>;
        std::string_view name = member.name;
        if (name.ends_with('_')) name.remove_suffix(1);
        type.members.push_back({name, &typeOf<Field>, [](void* record) -> void* {
                                    return &(static_cast<T*>(record)->*decltype(member)::pointer);
                                }});
    });
}

template <class T>
void describeList(Type& type) {
    type.kind = Type::Kind::List;
    type.element = &typeOf<typename T::value_type>;
    type.clear = [](void* list) { static_cast<T*>(list)->clear(); };
    type.append = [](void* list) -> void* { return &static_cast<T*>(list)->emplace_back(); };
    type.each = [](const void* list, const std::function<void(const void*, const void*)>& visit) {
        for (const auto& element : *static_cast<const T*>(list)) visit(nullptr, &element);
    };
}

template <class T>
void describeMap(Type& type) {
    type.kind = Type::Kind::Map;
    type.key = &typeOf<typename T::key_type>;
    type.element = &typeOf<typename T::mapped_type>;
    type.clear = [](void* map) { static_cast<T*>(map)->clear(); };
    type.insert = [](void* map, const void* key) -> void* {
        return &(*static_cast<T*>(map))[*static_cast<const typename T::key_type*>(key)];
    };
    type.each = [](const void* map, const std::function<void(const void*, const void*)>& visit) {
        for (const auto& entry : *static_cast<const T*>(map)) visit(&entry.first, &entry.second);
    };
}

template <class T, class Element>
void describeOptional(Type& type) {
    type.kind = Type::Kind::Optional;
    type.element = &typeOf<Element>;
    type.clear = [](void* optional) { *static_cast<T*>(optional) = T(); };
    type.fill = [](void* optional) -> void* {
        auto& target = *static_cast<T*>(optional);
        if constexpr (requires { target.emplace(); })
            return &target.emplace();
        else
            return const_cast<void*>(static_cast<const void*>((target = std::make_shared<Element>()).get()));
    };
    type.each = [](const void* optional, const std::function<void(const void*, const void*)>& visit) {
        if (const auto& target = *static_cast<const T*>(optional)) visit(nullptr, &*target);
    };
}

template <class T>
struct Shared {
    static constexpr bool record = false;
};
template <class T>
struct Shared<std::shared_ptr<T>> {
    using Element = std::remove_const_t<T>;
    static constexpr bool record = Record<Element> && std::is_default_constructible_v<Element>;
};
template <class T>
struct Shared<Ref<T>> : Shared<std::shared_ptr<T>> {};

template <class T>
Type* describeType() {
    using Kind = Type::Kind;
    auto* type = new Type;
    type->info = &typeid(T);
    type->size = sizeof(T);
    if constexpr (std::is_copy_assignable_v<T>)
        type->assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    if constexpr (std::is_default_constructible_v<T>)
        type->withNew = [](const std::function<void(void*)>& use) {
            T made{};
            use(&made);
        };
    if constexpr (std::is_same_v<T, bool>) {
        type->kind = Kind::Bool;
    } else if constexpr (std::is_enum_v<T>) {
        type->kind = Kind::Enumeration;
        type->isSigned = std::is_signed_v<std::underlying_type_t<T>>;
        type->savedByName = savedByName(T{});
        if constexpr (DescribedEnum<T>) type->enumeration = &enumerationOf<T>();
    } else if constexpr (std::is_integral_v<T>) {
        type->kind = Kind::Integer;
        type->isSigned = std::is_signed_v<T>;
    } else if constexpr (std::is_floating_point_v<T>) {
        type->kind = Kind::Float;
    } else if constexpr (std::is_same_v<T, std::string>) {
        type->kind = Kind::Text;
    } else if constexpr (std::is_same_v<T, BigInt>) {
        type->kind = Kind::BigInteger;
    } else if constexpr (std::is_same_v<T, DateTime>) {
        type->kind = Kind::Date;
    } else if constexpr (std::is_same_v<T, TimeSpan>) {
        type->kind = Kind::Span;
    } else if constexpr (Record<T>) {
        type->kind = Kind::Record;
        describeMembers<T>(*type);
    } else if constexpr (Shared<T>::record) {
        describeOptional<T, typename Shared<T>::Element>(*type);
    } else if constexpr (requires(T t) {
                             t.emplace();
                             typename T::value_type;
                             *t;
                         }) {
        describeOptional<T, typename T::value_type>(*type);
    } else if constexpr (requires { typename T::mapped_type; }) {
        describeMap<T>(*type);
    } else if constexpr (requires(T t) {
                             t.emplace_back();
                             t.clear();
                         }) {
        describeList<T>(*type);
    }
    DescribeType<T>::describe(*type);
    return type;
}

}  // namespace detail

template <class T>
const Type& typeOf() {
    static const Type* const type = detail::describeType<T>();
    return *type;
}

}  // namespace TorqEngine
