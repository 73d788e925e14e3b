#pragma once

#include <iterator>
#include <memory>
#include <utility>

namespace TorqEngine {
inline namespace observable {

// A walk over the entries of any map: `for (const auto& [key, value] : *map)`.
template <class K, class V>
class MapWalk {
public:
    struct Entry {
        const K& key;
        const V& value;
    };
    // How one kind of map steps through its entries. It starts on the first one.
    class Steps {
    public:
        virtual ~Steps() = default;
        virtual bool atEnd() const = 0;
        virtual Entry entry() const = 0;
        virtual void next() = 0;
    };

    explicit MapWalk(std::unique_ptr<Steps> steps) : steps_(std::move(steps)) {}
    bool atEnd() const { return steps_->atEnd(); }
    Entry operator*() const { return steps_->entry(); }
    MapWalk& operator++() {
        steps_->next();
        return *this;
    }
    bool operator==(std::default_sentinel_t) const { return atEnd(); }

private:
    std::unique_ptr<Steps> steps_;
};

// The entries of two maps, one after the other.
template <class K, class V>
MapWalk<K, V> chained(MapWalk<K, V> first, MapWalk<K, V> second) {
    struct Steps final : MapWalk<K, V>::Steps {
        Steps(MapWalk<K, V> first, MapWalk<K, V> second) : first(std::move(first)), second(std::move(second)) {}
        MapWalk<K, V>& current() { return first.atEnd() ? second : first; }
        const MapWalk<K, V>& current() const { return first.atEnd() ? second : first; }
        bool atEnd() const override { return current().atEnd(); }
        typename MapWalk<K, V>::Entry entry() const override { return *current(); }
        void next() override { ++current(); }

        MapWalk<K, V> first, second;
    };
    return MapWalk<K, V>(std::make_unique<Steps>(std::move(first), std::move(second)));
}

}  // namespace observable
}  // namespace TorqEngine
