#pragma once

#include "core/ordered_map.h"
#include "core/type_name.h"
#include "engine/log.h"

namespace TorqEngine {

// The rows of one table, each found by a key of its own, in the order of the file. V is how a row is held: a `Ref`, or
// the row itself where rows are copied.
template <class K, class V>
class InfoManager : public Object {
public:
    using Row = V;

    explicit InfoManager(Function<V, K> keyFn) : keyFn_(std::move(keyFn)) {}

    // A missing row is reported, and none is returned.
    V get(const K& id) const {
        if (const V* row = infos.find(id)) return *row;
        engine::Log::error(typeName(typeid(*this)) + " Key: " + toText(id) + " not found.");
        return {};
    }
    bool containsKey(const K& id) const { return infos.contains(id); }
    bool tryGetValue(const K& id, V& v) const {
        const V* row = infos.find(id);
        v = row ? *row : V{};
        return row;
    }
    // The first row of a key stays; one without a key is dropped too.
    void add(const V& value) {
        const K key = keyFn_(value);
        const bool taken = infos.contains(key);
        if (taken || toText(key).empty()) {
            engine::Log::error("Exception at data with key: " + toText(key));
            return engine::Log::exception(ArgumentError(
                taken ? "An item with the same key has already been added. Key: " + toText(key) : "A row needs a key"));
        }
        infos.add(key, value);
        infoList.push_back(value);
    }
    const std::vector<V>& allValues() const { return infoList; }
    V getFirst() const { return infoList.at(0); }
    K keyOf(const V& row) const { return keyFn_(row); }

protected:
    OrderedMap<K, V> infos;
    std::vector<V> infoList;

private:
    Function<V, K> keyFn_;
};

}  // namespace TorqEngine
