#pragma once

#include <algorithm>
#include <mutex>
#include <vector>

namespace TorqEngine {
inline namespace pooling {

// Lists whose memory is used again, for work that needs one for a moment. Any thread may claim and release.
template <class T>
class ListPool {
public:
    static std::vector<T> claim() {
        const std::lock_guard lock(state().lock);
        auto& pool = state().pool;
        if (pool.empty()) return {};
        return take(pool.size() - 1);
    }
    // A list with room for `capacity` elements.
    static std::vector<T> claim(std::size_t capacity) {
        const std::lock_guard lock(state().lock);
        auto& pool = state().pool;
        const std::size_t last = pool.size() - std::min(pool.size(), MaxCapacitySearchLength);
        for (std::size_t i = pool.size(); i-- > last;) {
            if (pool[i].capacity() < capacity) continue;
            auto list = std::move(pool[i]);
            pool.erase(pool.begin() + static_cast<std::ptrdiff_t>(i));
            return list;
        }
        std::vector<T> list;
        if (!pool.empty()) list = take(last);
        list.reserve(capacity);
        return list;
    }
    // Makes sure that `count` idle lists have room for `size` elements.
    static void warmup(int count, std::size_t size) {
        const std::lock_guard lock(state().lock);
        std::vector<std::vector<T>> claimed;
        for (int i = 0; i < count; ++i) claimed.push_back(claim(size));
        for (auto& list : claimed) release(std::move(list));
    }
    static void release(std::vector<T>&& list) {
        list.clear();
        const std::lock_guard lock(state().lock);
        state().pool.push_back(std::move(list));
    }
    static void clear() {
        const std::lock_guard lock(state().lock);
        state().pool.clear();
    }
    static int getSize() {
        const std::lock_guard lock(state().lock);
        return static_cast<int>(state().pool.size());
    }

private:
    static constexpr std::size_t MaxCapacitySearchLength = 8;

    struct State {
        std::recursive_mutex lock;
        std::vector<std::vector<T>> pool;
    };
    static State& state() {
        static auto* const made = new State;
        return *made;
    }
    // The last idle list moves into the gap.
    static std::vector<T> take(std::size_t index) {
        auto& pool = state().pool;
        std::swap(pool[index], pool.back());
        auto list = std::move(pool.back());
        pool.pop_back();
        return list;
    }
};

class ListPoolExtension {
public:
    template <class T>
    static void recycle(std::vector<T>&& list) {
        ListPool<T>::release(std::move(list));
    }
};

}  // namespace pooling
}  // namespace TorqEngine
