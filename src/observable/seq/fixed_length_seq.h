/*
 * Fills a fixed number of places once, then follows the source and only rewrites places, so its
 * own length doesn't change with the source's.
 */
#pragma once

#include "observable/seq/told_seq.h"

namespace TorqEngine {
inline namespace observable {

// Always the same number of places. A place that the source doesn't reach holds what `defaultFn` makes of its index.
template <class V>
class FixedLengthSeq final : public StoredSeq<V>, private Follower<int, V> {
public:
    FixedLengthSeq(const Ref<Seq<V>>& source, int length, Function<int, V> defaultFn)
        : source_(make<ToldSeq<V>>(source)), defaultFn_(std::move(defaultFn)) {
        for (int i = 0; i < length; ++i) this->add(valueAt(i));
        registration_ = this->follow(*source_, this);
    }

private:
    V valueAt(int idx) const { return idx < source_->count() ? source_->at(idx) : defaultFn_(idx); }
    // Every place is tried even if `defaultFn_` throws for one of them; the failures come out
    // together afterwards. `end` may lie beyond the fixed length, so it is cut to `count()`.
    void rewrite(int first, int end) {
        Failures failures;
        for (int i = first; i < std::min(end, this->count()); ++i)
            failures.attempt([&] { this->update(i, valueAt(i)); });
        failures.rethrow();
    }

    void handleAdded(const int& idx, const V&) override { rewrite(idx, source_->count()); }
    // The source is already shorter, so the + 1 reaches the place it has just left. With a, b, c
    // and b removed, places 1 and 2 are rewritten: c, then the default for 2.
    void handleRemoved(const int& idx, const V&) override { rewrite(idx, source_->count() + 1); }
    void handleUpdated(const int& idx, const V&, const V&) override { rewrite(idx, idx + 1); }

    Ref<Seq<V>> source_;
    Function<int, V> defaultFn_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
