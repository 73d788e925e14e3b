#pragma once

#include "observable/follower.h"
#include "observable/map/map.h"
#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// The value that a map holds under one key; none while the key is absent.
template <class K, class V>
class CherryPickedSingleSeq final : public SingleSeqMutation<V>, private Follower<K, V> {
public:
    CherryPickedSingleSeq(const Ref<Map<K, V>>& source, K key) : key_(std::move(key)) {
        if (const V* value = source->tryGetValue(key_)) this->setContent(*value);
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const K& key, const V& newValue) override {
        if (same(key, key_)) this->setContent(newValue);
    }
    void handleRemoved(const K& key, const V&) override {
        if (same(key, key_)) this->unSet();
    }
    void handleUpdated(const K& key, const V& newValue, const V&) override { handleAdded(key, newValue); }

    K key_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
