#pragma once

#include "observable/follower.h"
#include "observable/map/map.h"
#include "observable/seq/concated_seq.h"

namespace TorqEngine {
inline namespace observable {

// Two maps seen as one; the first wins every lookup. It stores nothing and passes on every event of both, so a key that
// both hold is counted and told twice.
template <class K, class V>
class MergedMap final : public MapMutation<K, V>, private Follower<K, V> {
public:
    MergedMap(Ref<Map<K, V>> first, Ref<Map<K, V>> second) : first_(std::move(first)), second_(std::move(second)) {
        registrations_ += this->follow(*first_, this);
        registrations_ += this->follow(*second_, this);
    }

    const V* tryGetValue(const K& key) const override {
        const V* value = first_->tryGetValue(key);
        return value ? value : second_->tryGetValue(key);
    }
    int count() const override { return first_->count() + second_->count(); }
    MapWalk<K, V> begin() const override { return chained(first_->begin(), second_->begin()); }

protected:
    Ref<Object> entryList(EntryPart part, MakeEntryList<K, V>) override {
        if (part != EntryPart::values) throwListNotSupported();
        return make<ConcatedSeq<V>>(std::vector<Ref<Seq<V>>>{first_->values(), second_->values()});
    }

private:
    void handleAdded(const K& key, const V& newValue) override { this->events.onAdd(key, newValue); }
    void handleRemoved(const K& key, const V& oldValue) override { this->events.onRemove(key, oldValue); }
    void handleUpdated(const K& key, const V& newValue, const V& oldValue) override {
        this->events.onUpdate(key, newValue, oldValue);
    }

    Ref<Map<K, V>> first_;
    Ref<Map<K, V>> second_;
    RegistrationGroup registrations_;
};

}  // namespace observable
}  // namespace TorqEngine
