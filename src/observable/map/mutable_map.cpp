#include "observable/map/mutable_map.h"

namespace TorqEngine {
inline namespace observable {

template class StoredMap<std::string, Value>;
template class MutableMap<std::string, Value>;

}  // namespace observable
}  // namespace TorqEngine
