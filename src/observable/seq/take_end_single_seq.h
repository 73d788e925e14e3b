/*
 * Holds the first or last element of a source sequence as a single value. The constructor takes
 * the element once, then again on any change of the source, so the flag is the one difference
 * between the two public classes.
 */
#pragma once

#include "observable/monitors.h"
#include "observable/seq/single_seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// The element at one end of a sequence; none while the sequence is empty.
template <class V>
class TakeEndSingleSeq : public SingleSeqMutation<V> {
protected:
    TakeEndSingleSeq(Ref<Seq<V>> source, bool last) : source_(std::move(source)), last_(last) {
        take();
        registration_ = Observable::onAnyChange(*source_, [this] { take(); });
    }

private:
    void take() {
        const int count = source_->count();
        // An emptied source clears the content; at() is then never asked for index -1 or 0.
        if (count == 0) return this->unSet();
        // With three elements the last is at index 2, the first at 0.
        this->setContent(source_->at(last_ ? count - 1 : 0));
    }

    Ref<Seq<V>> source_;
    bool last_;
    Ref<Registration> registration_;
};

template <class V>
class TakeFirstSingleSeq final : public TakeEndSingleSeq<V> {
public:
    explicit TakeFirstSingleSeq(Ref<Seq<V>> source) : TakeEndSingleSeq<V>(std::move(source), false) {}
};

template <class V>
class TakeLastSingleSeq final : public TakeEndSingleSeq<V> {
public:
    explicit TakeLastSingleSeq(Ref<Seq<V>> source) : TakeEndSingleSeq<V>(std::move(source), true) {}
};

}  // namespace observable
}  // namespace TorqEngine
