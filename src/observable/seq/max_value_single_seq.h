/*
 * Holds the element with the largest selected value and compares each change with it, so that the
 * whole source is searched only when the held element may have gone or dropped.
 */
#pragma once

#include "observable/follower.h"
#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// The element whose selected value is the largest. Among equals the one that is held stays, and a search of the whole
// sequence finds the first.
template <class V, class J>
class MaxValueSingleSeq final : public SingleSeqMutation<V>, private Follower<int, V> {
public:
    MaxValueSingleSeq(Ref<Seq<V>> source, Function<V, J> selectorFn)
        : source_(std::move(source)), selectorFn_(std::move(selectorFn)) {
        search();
        registration_ = this->follow(*source_, this);
    }

private:
    void search() {
        std::optional<V> best;
        // Only a strictly larger value replaces `best`, which is why the first among equals wins.
        for (const V& value : *source_)
            if (!best || rank(value, *best) > 0) best = value;
        if (best)
            this->setContent(std::move(*best));
        else
            this->unSet();
    }
    int rank(const V& a, const V& b) const { return compare(selectorFn_(a), selectorFn_(b)); }

    void handleAdded(const int&, const V& newValue) override {
        if (!this->hasContent() || rank(newValue, this->content()) > 0) this->setContent(newValue);
    }
    void handleRemoved(const int&, const V& oldValue) override {
        // An equal element may be the held one, so a tie searches too; removing a smaller one
        // can't change the result.
        if (!this->hasContent() || rank(oldValue, this->content()) >= 0) search();
    }
    void handleUpdated(const int&, const V& newValue, const V& oldValue) override {
        if (!this->hasContent()) return search();
        const V held = this->content();
        const int now = rank(newValue, held);
        // An equal replacement is taken over only if it replaces the held element itself. If 7 is
        // held and becomes 5 while a 6 exists, `now` is negative and the old value ties, so the
        // search finds 6.
        if (now > 0 || (now == 0 && same(oldValue, held)))
            this->setContent(newValue);
        else if (now < 0 && rank(oldValue, held) == 0)
            search();
    }

    Ref<Seq<V>> source_;
    Function<V, J> selectorFn_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
