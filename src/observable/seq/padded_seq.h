#pragma once

#include "observable/follower.h"
#include "observable/seq/seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// A sequence filled up to a length: while the source is shorter, paddings stand after its elements or before them.
template <class V>
class PaddedSeq final : public SeqMutation<V>, private Follower<int, V> {
public:
    PaddedSeq(Ref<Seq<V>> source, Function<V> createPaddingFn, int padToCount, bool padLeft)
        : source_(std::move(source)),
          createPaddingFn_(std::move(createPaddingFn)),
          padToCount_(padToCount),
          padLeft_(padLeft) {
        while (count() < padToCount_) paddings_.push_back(createPaddingFn_());
        registration_ = this->follow(*source_, this);
    }

    int count() const override { return source_->count() + paddingCount(); }
    V at(int idx) const override {
        const int padding = padLeft_ ? idx : idx - source_->count();
        if (padding >= 0 && padding < paddingCount()) return paddings_[padding];
        return source_->at(padLeft_ ? idx - paddingCount() : idx);
    }

private:
    int paddingCount() const { return static_cast<int>(paddings_.size()); }

    // A new element takes the place of the padding next to the source. The elements between the two move by one.
    void handleAdded(const int& idx, const V& newValue) override {
        const int before = padLeft_ ? paddingCount() : 0;
        if (paddings_.empty()) return this->events.onAdd(idx, newValue);

        const auto gone = padLeft_ ? paddings_.end() - 1 : paddings_.begin();
        const V padding = *gone;
        paddings_.erase(gone);
        const int first = padLeft_ ? before - 1 : idx;
        const int last = padLeft_ ? before - 1 + idx : source_->count() - 1;
        const int next = padLeft_ ? -1 : 1;  // where the element at an index stands now that stood there before
        const int replaced = padLeft_ ? first : last;
        Failures failures;
        for (int i = first; i <= last; ++i)
            failures.attempt([&] { this->events.onUpdate(i, at(i), i == replaced ? padding : at(i + next)); });
        failures.rethrow();
    }
    // A new padding comes next to the source.
    void handleRemoved(const int& idx, const V& oldValue) override {
        Failures failures;
        failures.attempt([&] { this->events.onRemove(padLeft_ ? paddingCount() + idx : idx, oldValue); });
        while (count() < padToCount_) {
            const V padding = createPaddingFn_();
            const int at = padLeft_ ? paddingCount() : source_->count();
            paddings_.insert(padLeft_ ? paddings_.end() : paddings_.begin(), padding);
            failures.attempt([&] { this->events.onAdd(at, padding); });
        }
        failures.rethrow();
    }
    void handleUpdated(const int& idx, const V& newValue, const V& oldValue) override {
        this->events.onUpdate(padLeft_ ? paddingCount() + idx : idx, newValue, oldValue);
    }

    Ref<Seq<V>> source_;
    Function<V> createPaddingFn_;
    int padToCount_;
    bool padLeft_;
    std::vector<V> paddings_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
