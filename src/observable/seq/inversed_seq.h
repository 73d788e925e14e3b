#pragma once

#include "observable/follower.h"
#include "observable/seq/seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// A sequence read from its end. It holds no elements: it reads its source and passes the source's changes on.
template <class V>
class InversedSeq final : public SeqMutation<V>, private Follower<int, V> {
public:
    explicit InversedSeq(Ref<Seq<V>> source) : source_(std::move(source)), told_(count()) {
        registration_ = this->follow(*source_, this);
    }

    int count() const override { return source_->count(); }
    V at(int idx) const override { return source_->at(count() - 1 - idx); }
    Itor<V> itor() const override { return std::make_unique<Walk>(source_); }

private:
    // From what is the last element now down to the first.
    class Walk final : public IEnumeratorCV<V> {
    public:
        explicit Walk(const Ref<Seq<V>>& source) : source_(source), idx_(source->count()) {}
        bool moveNext() override { return idx_ >= 0 && --idx_ >= 0; }
        V current() const override { return source_->at(idx_); }

    private:
        Ref<Seq<V>> source_;
        int idx_;
    };

    void handleAdded(const int& idx, const V& newValue) override { this->events.onAdd(told_++ - idx, newValue); }
    void handleRemoved(const int& idx, const V& oldValue) override { this->events.onRemove(--told_ - idx, oldValue); }
    void handleUpdated(const int& idx, const V& newValue, const V& oldValue) override {
        this->events.onUpdate(told_ - 1 - idx, newValue, oldValue);
    }

    Ref<Seq<V>> source_;
    int told_;  // the number of elements that the source's events have told of
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
