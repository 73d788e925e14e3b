/*
 * Compiles the string-keyed `Value` map templates that the header's includers link to.
 */
#include "observable/map/mutable_map.h"

namespace TorqEngine {

// A type declared `extern template` in the header but missing here can fail to link.
template class OrderedMap<std::string, Value>;
template class SmartEvent<std::string, Value>;
template class SmartEvent<std::string, Value, Value>;
template class Map<std::string, Value>;
template class Announcing<Map<std::string, Value>>;
template class StoredMap<std::string, Value>;
template class MutableMap<std::string, Value>;

}  // namespace TorqEngine
