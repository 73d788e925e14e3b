/*
 * Turns the compiler's type names into readable ones: demangled, with points for the double
 * colons, and in the short form cut down to what follows the last namespace.
 */
#include "core/type_name.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace TorqEngine {

std::string typeName(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    std::string name = status == 0 ? text.get() : type.name();
    constexpr std::string_view longText =
        "std::__cxx11::basic_string<char, std::char_traits<char>, std::allocator<char> >";
    // Has to run before the colons are replaced, as the long text contains them itself; a string
    // ends up as "std.string".
    for (std::size_t at = 0; (at = name.find(longText, at)) != std::string::npos;)
        name.replace(at, longText.size(), "std::string");
    for (std::size_t at = 0; (at = name.find("::", at)) != std::string::npos; ++at) name.replace(at, 2, ".");
    return name;
}

std::string shortTypeName(const std::type_info& type) {
    const std::string name = typeName(type);
    // Searches backwards from the first '<', so that points within template arguments don't count:
    // "A.Box<B.C>" gives "Box<B.C>".
    const std::size_t last = name.rfind('.', name.find('<'));
    return last == std::string::npos ? name : name.substr(last + 1);
}

}  // namespace TorqEngine
