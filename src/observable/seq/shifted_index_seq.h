#pragma once

#include "observable/follower.h"
#include "observable/seq/seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// A sequence that starts at one of the source's elements and goes round. `shift` turns it step by step.
template <class V>
class ShiftedIndexSeq final : public SeqMutation<V>, private Follower<int, V> {
public:
    ShiftedIndexSeq(Ref<Seq<V>> source, int startIdx)
        : source_(std::move(source)), startIdx_(round(startIdx, count())) {
        registration_ = this->follow(*source_, this);
    }

    int count() const override { return source_->count(); }
    V at(int idx) const override {
        if (idx < 0 || idx >= count()) throw IndexError();
        return source_->at(thisIdxToOriginIdx(idx));
    }
    int originIdxToThisIdx(int idx) const { return round(idx - startIdx_, count()); }
    int thisIdxToOriginIdx(int idx) const { return round(idx + startIdx_, count()); }

    // Turns until the source's element `idx` comes first. Each step moves one element from one end to the other.
    void shift(int idx) {
        const int size = count();
        const int target = round(idx, size);
        Failures failures;
        while (startIdx_ < target) {
            const V first = at(0);
            ++startIdx_;
            failures.attempt([&] { this->events.onAdd(size, first); });
            failures.attempt([&] { this->events.onRemove(0, first); });
        }
        while (startIdx_ > target) {
            const V last = at(size - 1);
            --startIdx_;
            failures.attempt([&] { this->events.onRemove(size - 1, last); });
            failures.attempt([&] { this->events.onAdd(0, last); });
        }
        failures.rethrow();
    }

private:
    static int round(int idx, int size) { return size == 0 ? 0 : (idx % size + size) % size; }

    // What stands first stays first, except that a lone element makes way.
    void handleAdded(const int& idx, const V& newValue) override {
        if (idx <= startIdx_ && count() > 2) ++startIdx_;
        this->events.onAdd(originIdxToThisIdx(idx), newValue);
    }
    void handleRemoved(const int& idx, const V& oldValue) override {
        const int place = round(idx - startIdx_, count() + 1);
        if (idx < startIdx_) --startIdx_;
        startIdx_ = round(startIdx_, count());
        this->events.onRemove(place, oldValue);
    }
    void handleUpdated(const int& idx, const V& newValue, const V& oldValue) override {
        this->events.onUpdate(originIdxToThisIdx(idx), newValue, oldValue);
    }

    Ref<Seq<V>> source_;
    int startIdx_;  // the source's index of what stands first
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
