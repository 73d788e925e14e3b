#pragma once

#include "observable/follower.h"
#include "observable/seq/stored_seq.h"

namespace TorqEngine {
inline namespace observable {

// Walks a sequence from one of its elements to the end, and then from the beginning up to that element.
template <class V>
class ShiftedIndexEnumeratorCV final : public IEnumeratorCV<V> {
public:
    ShiftedIndexEnumeratorCV(Ref<Seq<V>> seq, int startIndex) : seq_(std::move(seq)), startIndex_(startIndex) {}

    bool moveNext() override { return idx_ < seq_->count() && ++idx_ < seq_->count(); }
    V current() const override { return seq_->at((startIndex_ + idx_) % seq_->count()); }

private:
    Ref<Seq<V>> seq_;
    int startIndex_;
    int idx_ = -1;
};

// A sequence that starts at one of the source's elements and goes round. `shift` turns it step by step.
template <class V>
class ShiftedIndexSeq final : public StoredSeq<V>, private Follower<int, V> {
public:
    ShiftedIndexSeq(const Ref<Seq<V>>& source, int startIdx) : startIdx_(round(startIdx, source->count())) {
        ShiftedIndexEnumeratorCV<V> walk(source, startIdx_);
        while (walk.moveNext()) this->add(walk.current());
        registration_ = this->follow(*source, this);
    }

    int originIdxToThisIdx(int idx) const { return round(idx - startIdx_, this->count()); }
    int thisIdxToOriginIdx(int idx) const { return round(idx + startIdx_, this->count()); }

    // Turns until the source's element `idx` comes first. Each step moves one element from one end to the other.
    void shift(int idx) {
        this->events.together([&] {
            const int last = this->count() - 1, target = round(idx, this->count());
            for (; startIdx_ < target; ++startIdx_) {
                this->add(this->at(0));
                this->removeAt(0);
            }
            for (; startIdx_ > target; --startIdx_) {
                const V moving = this->at(last);
                this->removeAt(last);
                this->insert(0, moving);
            }
        });
    }

private:
    static int round(int idx, int size) { return size == 0 ? 0 : (idx % size + size) % size; }

    // What stands first stays first, except that a lone element makes way.
    void handleAdded(const int& idx, const V& newValue) override {
        const int size = this->count() + 1;
        if (idx <= startIdx_ && size > 2) ++startIdx_;
        this->insert(round(idx - startIdx_, size), newValue);
    }
    void handleRemoved(const int& idx, const V&) override {
        const int place = originIdxToThisIdx(idx);
        if (idx < startIdx_) --startIdx_;
        startIdx_ = round(startIdx_, this->count() - 1);
        this->removeAt(place);
    }
    void handleUpdated(const int& idx, const V& newValue, const V&) override {
        this->update(originIdxToThisIdx(idx), newValue);
    }

    int startIdx_;  // the source's index of what stands first
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
