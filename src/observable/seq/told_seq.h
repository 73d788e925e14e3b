#pragma once

#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// A copy of a sequence that is never ahead of its events. The source is, when a listener changes it while others have
// not heard of the last change yet: so views that read more of it than an event tells read this.
template <class V>
class ToldSeq final : public StoredSeq<V>, private Follower<int, V> {
public:
    explicit ToldSeq(const Ref<Seq<V>>& source) {
        for (const V& value : *source) this->add(value);
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const int& idx, const V& newValue) override { this->insert(idx, newValue); }
    void handleRemoved(const int& idx, const V&) override { this->removeAt(idx); }
    void handleUpdated(const int& idx, const V& newValue, const V&) override { this->update(idx, newValue); }

    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
