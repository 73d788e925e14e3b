#pragma once

#include "observable/seq/told_seq.h"

namespace TorqEngine {
inline namespace observable {

// Walks a sequence from its end to its start, at each step as it is at that moment. Elements may go once they have been
// visited; what is added at the end is not visited.
template <class T>
class InversedEnumeratorCV final : public IEnumeratorCV<T> {
public:
    explicit InversedEnumeratorCV(Ref<Seq<T>> seq) : seq_(std::move(seq)), currentIdx_(seq_->count()) {}

    bool moveNext() override { return --currentIdx_ >= 0; }
    T current() const override { return seq_->at(currentIdx_); }

private:
    Ref<Seq<T>> seq_;
    int currentIdx_;
};

// A sequence read from its end.
template <class V>
class InversedSeq final : public SeqMutation<V>, private Follower<int, V> {
public:
    explicit InversedSeq(const Ref<Seq<V>>& source) : source_(make<ToldSeq<V>>(source)) {
        registration_ = this->follow(*source_, this);
    }

    int count() const override { return source_->count(); }
    V at(int idx) const override { return source_->at(count() - 1 - idx); }
    Itor<V> itor() const override { return std::make_unique<InversedEnumeratorCV<V>>(source_); }

private:
    void handleAdded(const int& idx, const V& newValue) override { this->events.onAdd(count() - 1 - idx, newValue); }
    void handleRemoved(const int& idx, const V& oldValue) override { this->events.onRemove(count() - idx, oldValue); }
    void handleUpdated(const int& idx, const V& newValue, const V& oldValue) override {
        this->events.onUpdate(count() - 1 - idx, newValue, oldValue);
    }

    Ref<Seq<V>> source_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
