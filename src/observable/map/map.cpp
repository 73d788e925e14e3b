/*
 * One shared throw for map templates that cannot list keys or pairs.
 */
#include "observable/map/map.h"

namespace TorqEngine {
inline namespace observable {

void throwListNotSupported() { throw NotSupportedError("Currently not supported, can be implemented if required."); }

}  // namespace observable
}  // namespace TorqEngine
