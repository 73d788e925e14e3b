#include "core/extensions/list_extension.h"

#include "core/random.h"

namespace TorqEngine {

void ListExtension::trimRight(std::vector<std::string>& list) {
    while (!list.empty() && list.back().empty()) list.pop_back();
}

std::size_t ListExtension::randomIndex(std::size_t count) {
    return static_cast<std::size_t>(Random("ListExtension").below(static_cast<std::int64_t>(count)));
}

}  // namespace TorqEngine
