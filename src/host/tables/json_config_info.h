#pragma once

#include "core/process_wide.h"
#include "futures/future.h"
#include "host/json_util.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A table that the backend sends as a text while the game runs, and perhaps again later. Who needs its rows before they
// are there waits for them. TManager is the table itself: there is one of each in the process.
template <class K, class V, class TManager>
class JsonConfigInfoManager : public Object {
public:
    using Rows = std::vector<V>;

    static const Ref<TManager>& instance() { return singleton<TManager>(); }

    const V& get(const K& key) const { return rows_.at(key); }  // fails for a row that isn't there
    int count() const { return static_cast<int>(rows_.size()); }
    bool isInitialized() const { return !rows_.empty(); }
    Ref<Future<Rows>> allValues() {
        if (!isInitialized()) return (waiting_ ? *waiting_ : waiting_.emplace()).future();
        Rows rows;
        for (const auto& [key, row] : rows_) rows.push_back(row);
        return Future<>::success(rows);
    }

    // Replaces all rows. A text that can't be read, or has one key twice, changes nothing.
    void updateDictionaryWithJson(std::string_view json) { updateDictionary(JsonUtil::deserialize<Rows>(json)); }
    void updateDictionary(const Rows& values) {
        OrderedMap<K, V> rows;
        for (const V& row : values) rows.add(keyFn(row), valueFn(row));
        rows_ = std::move(rows);
        if (waiting_) waiting_->resolve(values);  // only the first time counts
    }

protected:
    virtual K keyFn(const V& row) const = 0;
    virtual V valueFn(const V& row) const { return row; }  // what is kept of it

private:
    OrderedMap<K, V> rows_;
    std::optional<Promise<Rows>> waiting_;
};

}  // namespace Kelmar::inline Hoardkeep
