#include "core/process_wide.h"

#include <utility>
#include <vector>

namespace TorqEngine {
namespace {

using Forgetting = std::pair<void (*)(void*), void*>;

std::vector<Forgetting>& forgettings() {
    static auto* list = new std::vector<Forgetting>;
    return *list;
}

}  // namespace

std::recursive_mutex& detail::processWideLock() {
    static auto* lock = new std::recursive_mutex;
    return *lock;
}

void detail::onProcessReset(void (*forget)(void*), void* holder) { forgettings().emplace_back(forget, holder); }

void resetProcess() {
    while (!forgettings().empty()) {
        const auto [forget, holder] = forgettings().back();
        forgettings().pop_back();
        forget(holder);
    }
}

}  // namespace TorqEngine
