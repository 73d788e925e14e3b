#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace TorqEngine {

// The members of an enumeration that was described with BOOST_DESCRIBE_ENUM, ordered by their values taken as
// unsigned numbers.
struct Enumeration {
    struct Member {
        std::string_view name;
        std::int64_t value;
    };
    std::vector<Member> members;

    // The name of a value; its decimal number when it has none.
    std::string nameOf(std::int64_t value) const;
    std::optional<std::int64_t> valueOf(std::string_view name, bool ignoreCase = false) const;
    void sort();
};

template <class E>
concept DescribedEnum = std::is_enum_v<E> && boost::describe::has_describe_enumerators<E>::value;

template <DescribedEnum E>
const Enumeration& enumerationOf() {
    static const Enumeration* const table = [] {
        auto* made = new Enumeration;
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<E>>([&](auto d) {
            made->members.push_back({d.name, static_cast<std::int64_t>(d.value)});
        });
        made->sort();
        return made;
    }();
    return *table;
}

template <class E>
    requires(std::is_enum_v<E>)
std::string enumName(E value) {
    if constexpr (DescribedEnum<E>)
        return enumerationOf<E>().nameOf(static_cast<std::int64_t>(value));
    else
        return std::to_string(static_cast<std::int64_t>(value));
}

}  // namespace TorqEngine
