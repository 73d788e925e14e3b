#pragma once

#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// A sequence read from its end.
template <class V>
class InversedSeq final : public StoredSeq<V>, private Follower<int, V> {
public:
    explicit InversedSeq(const Ref<Seq<V>>& source) {
        for (int i = source->count() - 1; i >= 0; --i) this->add(source->at(i));
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const int& idx, const V& newValue) override { this->insert(this->count() - idx, newValue); }
    void handleRemoved(const int& idx, const V&) override { this->removeAt(this->count() - 1 - idx); }
    void handleUpdated(const int& idx, const V& newValue, const V&) override {
        this->update(this->count() - 1 - idx, newValue);
    }

    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
