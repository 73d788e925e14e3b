#pragma once

#include <mutex>
#include <vector>

#include "core/callback.h"
#include "core/containers/hash_set.h"
#include "core/ordered_map.h"

namespace TorqEngine {
inline namespace datastructure {

// Who uses what. Targets that nobody uses any more stay on record until they are purged. Any thread may call.
template <class Client, class Target>
class ReferenceCount {
public:
    void makeReference(const Client& client, const std::vector<Target>& targets) {
        const std::lock_guard lock(writeLock_);
        for (const Target& target : targets) record_[target].insert(client);
    }
    void removeReference(const Client& client, const std::vector<Target>& targets) {
        const std::lock_guard lock(writeLock_);
        for (const Target& target : targets)
            if (auto* clients = record_.find(target)) clients->erase(client);
    }
    void removeAllReferences() {
        const std::lock_guard lock(writeLock_);
        for (const auto& [target, clients] : record_) clients.clear();
    }
    // Forgets the targets that nobody uses and hands them over, in the order in which they were first used.
    void purge(const Procedure<std::vector<Target>>& onPurge) {
        const std::lock_guard lock(writeLock_);
        const std::vector<Target> targets = unused();
        for (const Target& target : targets) record_.remove(target);
        onPurge(targets);
    }
    int purgeCount() const {
        const std::lock_guard lock(writeLock_);
        return static_cast<int>(unused().size());
    }
    int getReferenceCount(const Target& target) const {
        const std::lock_guard lock(writeLock_);
        const auto* clients = record_.find(target);
        return clients ? static_cast<int>(clients->size()) : 0;
    }

private:
    std::vector<Target> unused() const {
        std::vector<Target> targets;
        for (const auto& [target, clients] : record_)
            if (clients.empty()) targets.push_back(target);
        return targets;
    }

    mutable std::recursive_mutex writeLock_;  // `onPurge` may ask for counts
    OrderedMap<Target, HashSet<Client>> record_;
};

}  // namespace datastructure
}  // namespace TorqEngine
