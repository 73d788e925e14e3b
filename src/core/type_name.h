#pragma once

#include <string>
#include <typeinfo>

namespace TorqEngine {

// A type's name as logs and messages show it: its namespaces and its own name with points between them, such as
// "Kelmar.Hoardkeep.FloorRecord".
std::string typeName(const std::type_info& type);

template <class T>
std::string typeName() {
    return typeName(typeid(T));
}

// The same without namespaces: "FloorRecord".
std::string shortTypeName(const std::type_info& type);

}  // namespace TorqEngine
