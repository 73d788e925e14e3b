/*
 * Names an object by its dynamic type, not by `Object`.
 */
#include "core/object.h"

#include "core/type_name.h"

namespace TorqEngine {

std::string Object::toString() const { return typeName(typeid(*this)); }

}  // namespace TorqEngine
