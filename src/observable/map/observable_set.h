#pragma once

#include <unordered_set>

#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// A live set as its readers see it: a sequence of distinct values that can be asked for one at once.
template <class T>
class Set : public Seq<T> {
public:
    virtual bool contains(const T& value) const = 0;
};

// The set that its owner changes. The values stand in the order in which they were added.
template <class T>
class ObservableSet final : public StoredSeq<T, Set<T>> {
    using Base = StoredSeq<T, Set<T>>;

public:
    ObservableSet() = default;
    template <class Values = std::initializer_list<T>>
    explicit ObservableSet(const Values& values) {
        addRange(values);
    }

    bool contains(const T& value) const override { return members_.contains(value); }
    void add(const T& value) {
        if (!members_.insert(value).second) throw ArgumentError("Value already exist in set: " + toText(value));
        Base::add(value);
    }
    // Ends at the first value that is there already.
    template <class Values = std::initializer_list<T>>
    void addRange(const Values& values) {
        const auto pin = this->weak_from_this().lock();
        for (const T& value : values) add(value);
    }
    void remove(const T& value) {
        if (!members_.erase(value)) throw KeyNotFoundError("Value not found in set: " + toText(value));
        Base::remove(value);
    }
    void clear() {
        members_.clear();
        Base::clear();
    }

private:
    std::unordered_set<T, Hash<T>, Equal<T>> members_;
};

}  // namespace observable
}  // namespace TorqEngine
